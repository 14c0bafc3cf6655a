#pragma once

#include "base/LineMemory.h"
#include "base/Ref.h"
#include "base/Vec2.h"
#include "Lib/object/ObjectList.h"
#include "Lib/values/Property.h"

#include <vector>

namespace cocos2d {
class PhysicsBody;
}

namespace norv {

class Portal;
class Slope;
class Tile;
struct HitTileWall;

// The part of Object that notes what the object touches. Sides are those of geometry/Box.h.
class ObjectTouches {
public:
    ObjectTouches();
    ~ObjectTouches();
    struct HitPhysicsObjData {
        cocos2d::Vec2 normal; // towards the body
        cocos2d::RefPtr<cocos2d::PhysicsBody> body;
    };

    void takeOverTouchedTiles(const ObjectTouches* other) { mTouchedInFrame = other->mTouchedInFrame; }

    // Found by the wall step.
    NORV_PROPERTY(int, TileWallBit, 0)
    NORV_PROPERTY(int, ObjectWallBit, 0) // objects on any layer
    NORV_PROPERTY(int, ObjectSameLayerWallBit, 0)
    NORV_PROPERTY(int, SlopeBit, 0)
    NORV_PROPERTY(int, AheadSlopeBit, 0) // only plug-ins set it
    NORV_VALUE(ObjectList, LeftWallObjectList)
    NORV_VALUE(ObjectList, RightWallObjectList)
    NORV_VALUE(ObjectList, UpWallObjectList)
    NORV_VALUE(ObjectList, DownWallObjectList)
    NORV_PROPERTY(bool, HasNewTouches, false)      // found by another object's wall step since the own one
    NORV_PROPERTY(bool, ObjectMoveLiftFlag, false) // it carries other objects
    NORV_LIST(HitTileWall, LinkConditionTileWall)  // touched tiles, for the conditions of links
    NORV_PROPERTY(int, LinkConditionTileSides, 0)  // the sides of all tiles in LinkConditionTileWall
    NORV_LIST(Slope*, SlopeTouchedList)
    NORV_PROPERTY(float, SlopeTouchedFrame, 0)             // unbroken time on slopes, in 1/300 s
    NORV_PROPERTY(cocos2d::Vec2, CollisionPushBackVec, {}) // the push out of walls, for a body
    NORV_LIST(HitPhysicsObjData, HitPhysicsObjList)        // disks, rectangles and ropes

    // Found by hit detection.
    NORV_VALUE(ObjectList, AttackObjectList)          // objects that its attack areas touch, hurt or not
    NORV_VALUE(ObjectHitList, CollisionAttackHitList) // objects that its attacks hit
    NORV_VALUE(ObjectHitList, CollisionHitAttackList) // objects whose attacks hit it
    NORV_VALUE(cocos2d::LineVector<int>, AttackerObjectInstanceIdList)
    NORV_PROPERTY(bool, HitThisFrame, false)      // its attack hit something, or it touched a portal
    NORV_VALUE(ObjectList, CollisionWallWallList) // objects whose wall areas meet its own; found on demand
    NORV_PROPERTY(bool, CollisionWallWallChecked, false)
    NORV_LIST(Portal*, CollisionPortalHitList)

protected:
    bool mHasCollisionNotes = false; // the lists of hits may not be empty

    // Tiles that change the object or react to it: from the last wall step that met any, and from all wall steps of the
    // object's last frame.
    std::vector<Tile*> mTouchedTiles, mTouchedInFrame;
    bool mTouchesTiles = false;
    bool mFeelsGround = false; // tiles or slopes have changed speed, jump, slip, gravity or friction

    // Tiles that would stop the object next, found on demand.
    std::vector<HitTileWall> mAheadTileWall;
    cocos2d::Vec2 mWayAhead; // the object's way in the frame from which they are found
    bool mAheadIsStale = false;
    bool mKnowsOldWalls = false; // those of the frame before, as its action has just begun
};

} // namespace norv
