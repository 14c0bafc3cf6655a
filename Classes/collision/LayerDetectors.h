#pragma once

#include "collision/AreaGrid.h"
#include "collision/CollisionDetaction.h"

// The part of a scene layer that finds objects and portals that may touch. norv::SceneLayer derives from it.
// norv::HitSearch finds hits in the same way.
//
// The detectors serve native plug-ins only. A game without plug-ins needs none:
//
//     common        portals, and the hit areas of objects without a group
//     for each group of objects:
//         group       their hit areas
//         rough wall  their wall areas
//         wall        the way that their wall areas took in this frame
class LayerDetectors {
public:
    virtual ~LayerDetectors();

    // --- searches ---
    // Searches compare rectangles. Callers test the areas themselves.

    // Called every frame after all objects have moved: first the refresh, then the searches. These tell the object
    // which portals it touches and which objects' walls are near.
    void refreshTouches();
    void findPortals(CollidingObject* object);
    void findNearWalls(CollidingObject* object);

    // For the wall step: calls callbackDetectionWallCollision for each object whose walls lie near the way of the given
    // one. An object that has moved farther than a small push must have been refreshed since, together with all others
    // or alone.
    void refreshWalls() { mWays.isOutdated = true; }
    void refreshWalls(CollidingObject* object);
    void findWalls(CollidingObject* object);

    void addCollisionDetaction(cocos2d::Node* object); // also adds a running object to the detectors, once
    void removeCollisionDetaction(cocos2d::Node* object);

    // --- detectors ---
    // All three must be called before the first object is added.
    void createGroupCollisionDetections(bool withCommon);
    void createGroupRoughWallCollisionDetections();
    void createGroupWallCollisionDetections();
    void addPortalDetaction(cocos2d::Node* portal);
    void clearCollisionDetections(bool withWalls);

    CollisionDetaction* getGroupCollisionDetection(int group) const; // -1: the common one
    CollisionDetaction* getGroupRoughWallCollisionDetection(int group) const;
    // Null for a group that doesn't exist, as the two above.
    CollisionDetaction* getGroupWallCollisionDetection(int group) const;

    CollisionDetaction* getCommonCollisionDetection() const { return mCommon; }
    void setCommonCollisionDetection(CollisionDetaction* detector) { mCommon = detector; }
    cocos2d::__Array* getGroupCollisionDetections() const { return mGroups; }
    void setGroupCollisionDetections(cocos2d::__Array* detectors) { mGroups = detectors; }
    cocos2d::__Array* getGroupRoughWallCollisionDetections() const { return mRoughWalls; }
    void setGroupRoughWallCollisionDetections(cocos2d::__Array* detectors) { mRoughWalls = detectors; }
    cocos2d::__Array* getGroupWallCollisionDetections() const { return mWalls; }
    void setGroupWallCollisionDetections(cocos2d::__Array* detectors) { mWalls = detectors; }

protected:
    virtual cocos2d::Node* getDetectionLayer() = 0;                             // this object
    virtual void listObjects(std::vector<CollidingObject*>& objects) const = 0; // adds all objects of the layer
    virtual const cocos2d::__Array* getPortals() const = 0;
    virtual const cocos2d::__Array* getObjectGroupNames() const = 0; // texts; a group's number is its place in the list
    virtual void callbackDetectionWallCollision(CollisionNode* a, CollisionNode* b) = 0;

private:
    CollisionDetaction* makeDetector(const std::string& name, const CollisionDetaction::PairCallback& callback);
    cocos2d::__Array* makeDetectors(const std::string& prefix, const CollisionDetaction::PairCallback& callback);
    template<class Act>
    void forAll(Act act, bool withWalls) const;

    // The areas of all objects that have a group. They are collected when the first search of a frame needs them.
    struct Areas {
        AreaGrid<CollidingObject*> grid;
        bool isOutdated = true;
    };
    template<class GetArea>
    const AreaGrid<CollidingObject*>& bringUpToDate(Areas& areas, GetArea getArea);

    bool hasGroup(const CollidingObject* object) const;

    Areas mWallAreas;
    Areas mWays; // the ways that walls took in this frame
    struct MovablePortal {
        cocos2d::Node* node;
        TouchablePortal::Terms terms;
    };
    AreaGrid<MovablePortal> mPortals;

    cocos2d::RefPtr<CollisionDetaction> mCommon;
    cocos2d::RefPtr<cocos2d::__Array> mGroups;
    cocos2d::RefPtr<cocos2d::__Array> mRoughWalls;
    cocos2d::RefPtr<cocos2d::__Array> mWalls;
};
