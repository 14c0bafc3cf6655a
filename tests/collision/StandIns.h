#pragma once

#include "base/Values.h"
#include "collision/LayerDetectors.h"
#include "graph/Node.h"

// A game object that is one rectangle, as far as the detectors can tell. Scene and engine coordinates are the same.
struct ObjectStandIn : cocos2d::Node, CollidingObject {
    cocos2d::Rect rect;
    bool hasAreas = true;
    bool attacks = true;
    cocos2d::Vec2 move;
    cocos2d::Vec2 beforePortal;
    int group = 0;
    unsigned int groupsToHit = 1;
    unsigned int groupsInTheWay = 1;
    int warpedPortal = -1;
    int moveDirections = 0;
    bool portalTouched = false;
    cocos2d::RefPtr<cocos2d::__Array> hits = cocos2d::__Array::create();
    cocos2d::RefPtr<cocos2d::__Array> walls = cocos2d::__Array::create();
    cocos2d::RefPtr<cocos2d::__Array> portals = cocos2d::__Array::create();

    static cocos2d::RefPtr<ObjectStandIn> create(const cocos2d::Rect& rect) {
        auto object = cocos2d::RefPtr<ObjectStandIn>::adopt(new ObjectStandIn);
        object->rect = rect;
        return object;
    }
    bool getWallRect(cocos2d::Rect* out) const override {
        *out = rect;
        return hasAreas;
    }
    bool getSweepRect(cocos2d::Rect* out) const override { return getWallRect(out); }
    bool getHitRect(cocos2d::Rect* out) const override { return getWallRect(out); }
    bool getAttackRect(cocos2d::Rect* out) const override { return getWallRect(out) && attacks; }
    cocos2d::Vec2 getCollisionPosition() const override { return rect.origin; }
    cocos2d::Vec2 getCollisionMove() const override { return move; }
    cocos2d::Vec2 getCollisionPositionBeforePortal() const override { return beforePortal; }
    int getCollisionGroup() const override { return group; }
    unsigned int getHitObjectGroupBits() const override { return groupsToHit; }
    unsigned int getCollideWithObjectGroupBits() const override { return groupsInTheWay; }
    cocos2d::__Array* getHitObjectList() const override { return hits; }
    cocos2d::__Array* getWallObjectList() const override { return walls; }
    cocos2d::__Array* getPortalList() const override { return portals; }
    bool getIsPortalWarped() const override { return warpedPortal >= 0; }
    void setIsPortalWarped(bool warped) override {}
    int getWarpedTransitionPortalId() const override { return warpedPortal; }
    void setWarpedTransitionPortalId(int id) override { warpedPortal = id; }
    int getPortalMoveDispBit() override { return moveDirections; }
    void setPortalTouched() override { portalTouched = true; }
};

struct PortalStandIn : cocos2d::Node, TouchablePortal {
    int getId() const override { return 7; }
    bool getIsMovable() const override { return true; }
    int getRePortalDirectionBit() const override { return 1 << 6; }
};

// A layer that runs, with three groups of objects.
struct LayerStandIn : cocos2d::Node, LayerDetectors {
    cocos2d::RefPtr<cocos2d::__Array> groups = cocos2d::__Array::create();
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
    const cocos2d::__Array* getObjectGroupNames() const override { return groups; }
    void callbackDetectionWallCollision(CollisionNode* other, CollisionNode*) override {
        walls.push_back(other->getOwner());
    }
};
