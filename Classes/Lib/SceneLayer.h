#pragma once

#include "base/Containers.h"
#include "graph/Layer.h"
#include "Lib/Property.h"

namespace norv {

class Object;
class RenderTextureCtrl;
class Scene;
class TimerFloat;
class TimerVec2;

namespace data {
class LayerData;
class SceneData;
} // namespace data

// One layer of the scene: tile maps, objects, slopes, portals and collision detectors, and the nodes they are drawn in.
// Menu layers are layers too. Layer id 1 is the front-most layer.
class SceneLayer : public cocos2d::Layer {
public:
    enum EnumType { scene = 0, menu = 1 };

    static SceneLayer* create(data::LayerData* record, data::SceneData* sceneRecord, Scene* scene);
    static SceneLayer* createMenu(data::LayerData* record, data::SceneData* menuScene, cocos2d::Size menuSize,
                                  Scene* scene);
    SceneLayer();
    ~SceneLayer() override;
    void initTileMapList();
    void initObject();
    void update(float dt) override;
    void end();

    // --- objects (SceneLayer_objects.cpp) ---
    void addObject(Object* object);
    void insertObject(Object* object, Object* nextTo);
    void removeObject(Object* object, bool keepReappear, unsigned int finalizeFlags, bool fromList);
    void reappearObjectByAction(int objectId);
    void enableObjectByAction(int objectId);
    Object* addOtherSceneObject(Object* old, cocos2d::Vec2 position, Object* parent);
    void registerObject(Object* object); // what every creator does with a new object
    void updateObjectDispPriority();
    unsigned int publishObjectId() { return mObjectId++; }
    void addCollisionDetaction(Object* object);

    void setIsVisible(bool visible);
    bool getIsVisible() const { return mIsVisible; }
    void setActiveFlg(bool active);
    bool getActiveFlg() const { return mActiveFlg; }
    void setFade(float alpha, float seconds);
    void updateAlpha(float dt);
    void addPhysicsNode();
    Scene* getScene() const { return mScene; }

    // Collision queries over tiles, slopes and loop courses stand in SceneLayer_walls.cpp, their group is added there.

    NORV_PROPERTY(EnumType, Type, scene)
    NORV_PROPERTY(int, LayerId, -1)
    NORV_RETAINED(data::SceneData, SceneData)
    NORV_RETAINED(cocos2d::__Array, ObjectList)       // live objects in update order
    NORV_RETAINED(cocos2d::__Array, CreateObjectList) // the same in the order of their creation
    NORV_RETAINED(cocos2d::__Array, UncreateObjectList)
    NORV_RETAINED(cocos2d::__Array, DeleteObjectList)
    NORV_RETAINED(cocos2d::__Array, TileMapList)
    NORV_RETAINED(cocos2d::__Array, SlopeList)
    NORV_RETAINED(cocos2d::__Array, LoopCourseList)
    NORV_RETAINED(cocos2d::__Array, PortalList)
    NORV_RETAINED(cocos2d::__Array, PhysicsObjectList)
    NORV_RETAINED(RenderTextureCtrl, RenderTexture)
    NORV_PROPERTY(bool, WallCollisionInit, false)

    cocos2d::Node* getTileMapNode() const { return mTileMapNode; }
    cocos2d::Node* getObjectSetNode() const { return mObjectSetNode; }
    cocos2d::Node* getObjectFrontNode() const { return mObjectFrontNode; }

private:
    Scene* mScene = nullptr;
    unsigned int mObjectId = 0;
    bool mIsVisible = true;
    bool mActiveFlg = true;
    cocos2d::RefPtr<cocos2d::Node> mTileMapNode;
    cocos2d::RefPtr<cocos2d::Node> mObjectSetNode;
    cocos2d::RefPtr<cocos2d::Node> mObjectFrontNode;
};

} // namespace norv
