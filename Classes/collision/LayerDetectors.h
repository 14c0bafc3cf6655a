#pragma once

#include "collision/AreaGrid.h"
#include "collision/CollisionDetaction.h"

// The part of a scene layer that finds out what may touch what. norv::SceneLayer derives from it.
//
//     common        portals, and the hit areas of objects without a group
//     for each group of objects:
//         group       their hit areas
//         rough wall  their wall areas
//         wall        the way that their wall areas took in this frame
//
// What is found is exact for rectangles; the areas themselves are tested by those who read the objects' lists. Hits are
// found by norv::HitSearch.
class LayerDetectors {
public:
    virtual ~LayerDetectors();

    // All three before the first object is registered.
    void createGroupCollisionDetections(bool withCommon);
    void createGroupRoughWallCollisionDetections();
    void createGroupWallCollisionDetections();

    // Ties the object or portal to the layer's detectors while it runs; nothing when it is tied already.
    void addCollisionDetaction(cocos2d::Node* object);
    void addPortalDetaction(cocos2d::Node* portal);

    // Every frame, when all objects stand where they stay: first the rebuild, then the searches, which tell
    // the object what portals it touches and whose walls are near.
    void rebuildCollisionDetections();
    bool hasPortals() const { return mCommon && mHasPortals; }
    void findPortals(CollidingObject* object);
    void findNearWalls(CollidingObject* object);

    // For the wall step: reports to callbackDetectionWallCollision whose walls lie near the way of the object. Who has
    // moved farther than a small push must have been refreshed since, with all others or by itself.
    void refreshWallCollisionDetections() { mWays.setOutdated(); }
    void refreshWalls(CollidingObject* object);
    void findWalls(CollidingObject* object);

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
    virtual cocos2d::Node* getDetectionLayer() = 0;                  // itself
    virtual const cocos2d::__Array* getObjectGroupNames() const = 0; // texts; a group's number is its place
    virtual void callbackDetectionWallCollision(CollisionNode* a, CollisionNode* b) = 0;

private:
    CollisionDetaction* makeDetector(const std::string& name, const CollisionDetaction::PairCallback& callback);
    cocos2d::__Array* makeDetectors(const std::string& prefix, const CollisionDetaction::PairCallback& callback);
    template<class Act>
    void forAll(Act act, bool withWalls) const;

    cocos2d::RefPtr<CollisionDetaction> mCommon;
    cocos2d::RefPtr<cocos2d::__Array> mGroups;
    cocos2d::RefPtr<cocos2d::__Array> mRoughWalls;
    cocos2d::RefPtr<cocos2d::__Array> mWalls;
    bool mHasPortals = false;

    // The areas of all nodes of a set of detectors, for searches. Taken in when the first search of a frame asks for
    // them, and again when a node has gone.
    class Areas {
    public:
        void setOutdated() { mOutdated = true; }
        const AreaGrid<CollisionNode*>& get(const cocos2d::__Array* detectors, cocos2d::Size layer);
        void addLate(const norv::Box& area, int group, CollisionNode* node);

    private:
        bool isUpToDate() const { return !mOutdated && mDepartures == CollisionNode::departures; }

        AreaGrid<CollisionNode*> mGrid;
        bool mOutdated = true;
        unsigned int mDepartures = 0;
    };
    Areas mWallAreas;
    Areas mWays; // of the walls in this frame
};
