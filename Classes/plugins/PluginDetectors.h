#pragma once

#include "plugins/CollisionDetaction.h"

class CollidingObject;

// Finds objects and portals of a layer for native plug-ins. A game without plug-ins makes no detectors:
//
//     common        portals, and the hit areas of objects without a group
//     for each group of objects:
//         group       their hit areas
//         rough wall  their wall areas
//         wall        the way that their wall areas took in this frame
class PluginDetectors {
public:
    virtual ~PluginDetectors();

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
    virtual cocos2d::Node* getDetectionLayer() = 0;                  // this object
    virtual const cocos2d::__Array* getObjectGroupNames() const = 0; // texts; a group's number is its place in the list
    virtual void callbackDetectionWallCollision(CollisionNode* a, CollisionNode* b) = 0;
    void addToDetectors(cocos2d::Node* object, const CollidingObject* colliding);
    void removeFromDetectors(cocos2d::Node* object);

private:
    CollisionDetaction* makeDetector(const std::string& name, const CollisionDetaction::PairCallback& callback);
    cocos2d::__Array* makeDetectors(const std::string& prefix, const CollisionDetaction::PairCallback& callback);
    template<class Act>
    void forAll(Act act, bool withWalls) const;

    cocos2d::RefPtr<CollisionDetaction> mCommon;
    cocos2d::RefPtr<cocos2d::__Array> mGroups;
    cocos2d::RefPtr<cocos2d::__Array> mRoughWalls;
    cocos2d::RefPtr<cocos2d::__Array> mWalls;
};
