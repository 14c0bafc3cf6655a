#pragma once

#include "base/ShortList.h"
#include "base/Vec2.h"
#include "Lib/geometry/Box.h"
#include "Lib/values/Property.h"

namespace norv {

// Where an object was, a part of Object. In the order of a frame, scene coordinates:
//
//     shown          on the screen, as the last frame left it; velocities are the way from there
//     atFrameStart   before anything moved it in this frame
//     beforeMove     where the way begins that walls look at; whatever puts the object elsewhere at once puts this
//     there beforeWalls    after its own move, before walls corrected it halfWay        between the two wall passes of
//     a long frame: attacks hit there, too
//
// Object::placeAnew sets them all for an object that is put elsewhere.
class PastPlaces {
public:
    cocos2d::Vec2 getOldDispPos() const { return mShown; }
    void setOldDispPos(cocos2d::Vec2 place) { mShown = place; }
    cocos2d::Vec2 getPremoveObjectPosition() const { return mAtFrameStart; }
    void setPremoveObjectPosition(cocos2d::Vec2 place) { mAtFrameStart = place; }
    cocos2d::Vec2 getOldPosition() const { return mBeforeMove; }
    void setOldPosition(cocos2d::Vec2 place) { mBeforeMove = place; }
    cocos2d::Vec2 getOldPosition2() const { return mBeforeWalls; }
    void setOldPosition2(cocos2d::Vec2 place) { mBeforeWalls = place; }
    cocos2d::Vec2 getPassedFramePosition() const { return mHalfWay; }
    void setPassedFramePosition(cocos2d::Vec2 place) { mHalfWay = place; }
    int getPassedFrameCount() const { return mHalfWayFrame; }
    void setPassedFrameCount(int frame) { mHalfWayFrame = frame; }
    cocos2d::ShortList<Box, 1>& getLastWallAreas() { return mLastWallAreas; }

protected:
    cocos2d::Vec2 mShown, mAtFrameStart, mBeforeMove, mBeforeWalls, mHalfWay;
    int mHalfWayFrame = -1;                    // the object's frame in which it was half-way
    cocos2d::Vec2 mMoveEnd, mRestOfMove;       // of a frame with two wall passes: its goal, and the second one's share
    cocos2d::ShortList<Box, 1> mLastWallAreas; // its wall areas at the end of the last frame
    NORV_PROPERTY(cocos2d::Vec2, ReturnedPos, {})            // set by plug-ins: by how much walls pushed it back
    NORV_PROPERTY(cocos2d::Vec2, PhysicsNodeOldPosition, {}) // its body, before the physics step
};

} // namespace norv
