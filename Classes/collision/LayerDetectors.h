#pragma once

#include "collision/AreaGrid.h"
#include "collision/CollisionDetaction.h"

// The part of a scene layer that finds out what may touch what. norv::SceneLayer derives from it; hits are found by
// norv::HitSearch, in the same way.
//
// The detectors serve native plug-ins only, and need not be made for a game without any:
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
    // What is found is exact for rectangles; the areas themselves are tested by those who read the objects' lists.

    // Every frame, when all objects stand where they stay: first the refresh, then the searches, which tell the object
    // what portals it touches and whose walls are near.
    void refreshTouches();
    void findPortals(CollidingObject* object);
    void findNearWalls(CollidingObject* object);

    // For the wall step: reports to callbackDetectionWallCollision whose walls lie near the way of the object. Who has
    // moved farther than a small push must have been refreshed since, with all others or by itself.
    void refreshWalls() { mWays.isOutdated = true; }
    void refreshWalls(CollidingObject* object);
    void findWalls(CollidingObject* object);

    void addCollisionDetaction(cocos2d::Node* object); // also to the detectors, while it runs; once
    void removeCollisionDetaction(cocos2d::Node* object);

    // --- detectors ---
    // All three before the first object is added.
    void createGroupCollisionDetections(bool withCommon);
    void createGroupRoughWallCollisionDetections();
    void createGroupWallCollisionDetections();
    void addPortalDetaction(cocos2d::Node* portal);
    void clearCollisionDetections(bool withWalls);

    CollisionDetaction* getGroupCollisionDetection(int group) const; // -1: the common one
    CollisionDetaction* getGroupRoughWallCollisionDetection(int group) const;
    CollisionDetaction* getGroupWallCollisionDetection(int group) const; // null for a group that isn't there, as above

    CollisionDetaction* getCommonCollisionDetection() const { return mCommon; }
    void setCommonCollisionDetection(CollisionDetaction* detector) { mCommon = detector; }
    cocos2d::__Array* getGroupCollisionDetections() const { return mGroups; }
    void setGroupCollisionDetections(cocos2d::__Array* detectors) { mGroups = detectors; }
    cocos2d::__Array* getGroupRoughWallCollisionDetections() const { return mRoughWalls; }
    void setGroupRoughWallCollisionDetections(cocos2d::__Array* detectors) { mRoughWalls = detectors; }
    cocos2d::__Array* getGroupWallCollisionDetections() const { return mWalls; }
    void setGroupWallCollisionDetections(cocos2d::__Array* detectors) { mWalls = detectors; }

protected:
    virtual cocos2d::Node* getDetectionLayer() = 0;                             // itself
    virtual void listObjects(std::vector<CollidingObject*>& objects) const = 0; // adds all that are there
    virtual const cocos2d::__Array* getPortals() const = 0;
    virtual const cocos2d::__Array* getObjectGroupNames() const = 0; // texts; a group's number is its place
    virtual void callbackDetectionWallCollision(CollisionNode* a, CollisionNode* b) = 0;

private:
    CollisionDetaction* makeDetector(const std::string& name, const CollisionDetaction::PairCallback& callback);
    cocos2d::__Array* makeDetectors(const std::string& prefix, const CollisionDetaction::PairCallback& callback);
    template<class Act>
    void forAll(Act act, bool withWalls) const;

    // Of all objects with a group. Taken in when the first search of a frame asks for them.
    struct Areas {
        AreaGrid<CollidingObject*> grid;
        bool isOutdated = true;
    };
    template<class GetArea>
    const AreaGrid<CollidingObject*>& bringUpToDate(Areas& areas, GetArea getArea);

    bool hasGroup(const CollidingObject* object) const;

    Areas mWallAreas;
    Areas mWays; // of the walls in this frame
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
