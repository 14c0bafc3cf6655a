#pragma once

#include "base/Values.h"
#include "collision/LayerDetectors.h"
#include "graph/Node.h"

// A game object that is a single rectangle for the detectors. Its scene and engine coordinates are the same.
struct ObjectStandIn : cocos2d::Node, CollidingObject {
    cocos2d::Rect rect;
    bool hasAreas = true;
    cocos2d::Vec2 move;
    int group = 0;
    unsigned int groupsInTheWay = 1;
    PortalArrival arrival;
    bool portalTouched = false;
    std::vector<CollidingObject*> walls;
    std::vector<cocos2d::Node*> portals;

    static cocos2d::RefPtr<ObjectStandIn> create(const cocos2d::Rect& rect) {
        auto object = cocos2d::RefPtr<ObjectStandIn>::adopt(new ObjectStandIn);
        object->rect = rect;
        return object;
    }
    bool getCollisionRect(int, cocos2d::Rect* out) override {
        *out = rect;
        return hasAreas;
    }
    cocos2d::Vec2 getCollisionPosition() override { return rect.origin; }
    cocos2d::Vec2 getCollisionMove() override { return move; }
    int getCollisionGroup() const override { return group; }
    unsigned int getCollideWithObjectGroupBits() const override { return groupsInTheWay; }
    void noteNearWalls(CollidingObject* other) override { walls.push_back(other); }
    std::vector<cocos2d::Node*>& getPortalList() override { return portals; }
    void setPortalTouched() override { portalTouched = true; }
    PortalArrival getPortalArrival() override { return arrival; }
    void endPortalArrival() override { arrival.portalId = -1; }
};

struct PortalStandIn : cocos2d::Node, TouchablePortal {
    Terms getPortalTerms() const override { return {7, true, 1 << 6}; }
};

// A running layer with three groups of objects.
struct LayerStandIn : cocos2d::Node, LayerDetectors {
    cocos2d::RefPtr<cocos2d::__Array> groups = cocos2d::__Array::create();
    cocos2d::RefPtr<cocos2d::__Array> portals = cocos2d::__Array::create();
    std::vector<cocos2d::Node*> walls;

    explicit LayerStandIn(cocos2d::Size size) {
        setContentSize(size);
        for (const char* name : {"player", "enemy", "item"}) groups->addObject(cocos2d::__String::create(name));
        createGroupCollisionDetections(true);
        createGroupRoughWallCollisionDetections();
        createGroupWallCollisionDetections();
        onEnter();
    }
    cocos2d::Node* getDetectionLayer() override { return this; }
    void listObjects(std::vector<CollidingObject*>& objects) const override {
        for (cocos2d::Node* child : getChildren()) {
            if (auto* object = dynamic_cast<CollidingObject*>(child)) objects.push_back(object);
        }
    }
    const cocos2d::__Array* getPortals() const override { return portals; }
    const cocos2d::__Array* getObjectGroupNames() const override { return groups; }
    void callbackDetectionWallCollision(CollisionNode* other, CollisionNode*) override {
        walls.push_back(other->getOwner());
    }
};
