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

// What an object touches, a part of Object. Sides are bits: 1 up, 2 left, 4 right, 8 down.
class ObjectTouches {
public:
    ObjectTouches();
    ~ObjectTouches();
    struct HitPhysicsObjData {
        cocos2d::Vec2 normal; // the way towards the body
        cocos2d::RefPtr<cocos2d::PhysicsBody> body;
    };

    // Found by the wall step.
    NORV_PROPERTY(int, TileWallBit, 0)
    NORV_PROPERTY(int, ObjectWallBit, 0) // objects on any layer
    NORV_PROPERTY(int, ObjectSameLayerWallBit, 0)
    NORV_PROPERTY(int, SlopeBit, 0)
    NORV_PROPERTY(int, AheadSlopeBit, 0)
    NORV_VALUE(ObjectList, LeftWallObjectList)
    NORV_VALUE(ObjectList, RightWallObjectList)
    NORV_VALUE(ObjectList, UpWallObjectList)
    NORV_VALUE(ObjectList, DownWallObjectList)
    NORV_PROPERTY(bool, HasNewTouches, false)      // another object's step has found this one, which hasn't taken note
    NORV_PROPERTY(bool, ObjectMoveLiftFlag, false) // it carries others
    NORV_LIST(HitTileWall, LinkConditionTileWall)  // tiles that links ask for
    NORV_PROPERTY(int, LinkConditionTileSides, 0)  // of all of these
    NORV_LIST(Slope*, SlopeTouchedList)
    NORV_PROPERTY(float, SlopeTouchedFrame, 0)             // 1/300 s on slopes without a break
    NORV_PROPERTY(cocos2d::Vec2, CollisionPushBackVec, {}) // out of walls, for an object that has a body
    NORV_LIST(HitPhysicsObjData, HitPhysicsObjList)        // disks, rectangles and ropes

    // Found by hit detection.
    NORV_VALUE(ObjectList, AttackObjectList)          // its attack areas touch these, hurt or not
    NORV_VALUE(ObjectHitList, CollisionAttackHitList) // its attacks hit these
    NORV_VALUE(ObjectHitList, CollisionHitAttackList) // attacks of these hit it
    NORV_VALUE(cocos2d::LineVector<int>, AttackerObjectInstanceIdList)
    NORV_PROPERTY(bool, HitThisFrame, false)      // its attack hit something, or it touched a portal
    NORV_VALUE(ObjectList, CollisionWallWallList) // wall areas of these meet its own; found on demand
    NORV_PROPERTY(bool, CollisionWallWallChecked, false)
    NORV_LIST(Portal*, CollisionPortalHitList)

protected:
    bool mHasCollisionNotes = false; // there is something to clear
    bool mKeepCollision = false;     // hits outlive the next clearing

    // Tiles that act: those of the last wall step that met any, and of the last frame that did.
    std::vector<Tile*> mTouchedTiles, mTouchedGimmicks;
    bool mTouchesTiles = false;
    bool mFeelsGround = false; // tiles or slopes have changed what the movement reads

    // Tiles that would stop it next, found on demand.
    std::vector<HitTileWall> mAheadTileWall;
    cocos2d::Vec2 mWayAhead; // of the frame that counts for them
    bool mAheadIsStale = false;
};

} // namespace norv
