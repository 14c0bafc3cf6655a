#pragma once

#include "base/Color.h"
#include "base/Containers.h"
#include "Lib/values/Property.h"
#include "render/DrawNode.h"

namespace norv {
class Object;
class PolygonShape;
class SceneLayer;
} // namespace norv

// A plain shape on the scene. It stays until its time is over or until it is removed.
class PrimitiveNode : public cocos2d::DrawNode {
public:
    enum EnumType : int { plate = 0, line = 1, polygon = 2 };

    static PrimitiveNode* createWithType(int type); // an empty shape

    NORV_PROPERTY(int, Type, plate)
    NORV_PROPERTY(float, Remaining, -1) // seconds; below 0: without end
};

// Makes plain shapes and keeps a list of them. Players only see the plate behind a movie; the other shapes show authors
// what a command does. The caller adds a new shape to a node. Engine coordinates.
class PrimitiveManager : public cocos2d::Ref {
public:
    static PrimitiveManager* getInstance();
    static void purge();

    PrimitiveNode* createPlate(float x, float y, float width, float height, cocos2d::Color4F color);
    PrimitiveNode* createLine(float x1, float y1, float x2, float y2, cocos2d::Color4F color);
    PrimitiveNode* createPolygon(const norv::PolygonShape* shape, cocos2d::Color4F fill, cocos2d::Color4F outline);
    static void setTimer(PrimitiveNode* node, float seconds) { node->setRemaining(seconds); }
    void update(float dt);
    void clear();

    // For authors: shapes over a layer for a while. `fill` is the opacity of the filling, as a share of the colour's.
    void show(norv::SceneLayer* layer, const norv::PolygonShape* shape, cocos2d::Color4F color, float fill,
              float seconds);
    void showLine(norv::SceneLayer* layer, cocos2d::Vec2 from, cocos2d::Vec2 to, cocos2d::Color4F color, float seconds);
    void showArea(const norv::Object* object, cocos2d::Color4F color, float seconds);

    NORV_RETAINED(cocos2d::__Array, PrimList) // PrimitiveNode

private:
    PrimitiveManager();
    PrimitiveNode* add(int type);
    static void place(PrimitiveNode* node, norv::SceneLayer* layer, float seconds);
};
