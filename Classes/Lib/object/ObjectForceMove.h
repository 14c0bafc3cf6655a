#pragma once

#include "base/Containers.h"
#include "base/Vec2.h"
#include "Lib/values/Property.h"

namespace norv {

class Object;

// What such a way is and how much of it is done, as saves hold it.
struct ForceMoveProgress {
    enum Kind { byItself, byTime, byPush };

    int mKind = byItself;
    bool mIsMoving = false;
    bool mAbsorbToTileCorners = false; // snaps to the tile grid at the end
    bool mFollowsCamera = false;
    cocos2d::Vec2 mStart;
    cocos2d::Vec2 mEnd;
    cocos2d::Vec2 mScreenPoint;
    cocos2d::Vec2 mSlidTo; // how far time has carried it
    float mWayPerFrame = 0;
    float mDistance = 0;
    float mMovedDistance = 0;
    float mElapsed = 0;
    NORV_PROPERTY(float, Duration, 0) // seconds that it may walk; endless for one that cannot get there by itself
    NORV_PROPERTY(float, ChangeMoveSpeed, 100)
    NORV_PROPERTY(bool, KeepMoving, false) // walks on when it has arrived
};

// A way that somebody else imposes on an object: it walks to a place by itself, it is carried there in a given time, or
// it is pushed at once. A player who presses a direction gets out of the first two.
//
// The movement asks for each frame's way after it has found its own; what comes out stands there. Engine axes and
// coordinates.
class ObjectForceMove : public cocos2d::Ref, private ForceMoveProgress {
public:
    static ObjectForceMove* create(Object* object);
    // The movement has to have the direction already. Along the axes the way takes longer than straight on. The speed
    // is a percentage of the object's own.
    void startParam(cocos2d::Vec2 from, cocos2d::Vec2 to, cocos2d::Vec2 direction, bool alongAxes, float speed,
                    bool absorb);
    void startTime(cocos2d::Vec2 from, cocos2d::Vec2 to, float wayPerFrame, bool absorb); // at 60 frames a second
    void startPushPull(cocos2d::Vec2 from, cocos2d::Vec2 to);
    void followCamera(cocos2d::Vec2 screenPoint); // the end stays there on the screen; y downward

    // Who walks to a place keeps straight on, whatever acceleration and his action make of the two axes of his step.
    cocos2d::Vec2 straighten(cocos2d::Vec2 step) const;
    void takeAlong(cocos2d::Vec2 way); // its start and its end, with the object
    // Before the movement finds its own way: one that walks to a place turns to it again after walls or others have
    // taken it off its line, and the walk ends when another command has turned it round. Seconds as for update().
    void aim(float dt);
    void turnToEnd();      // from where the object stands now
    void update(float dt); // seconds, scaled by the object's time
    void end();
    bool isMoving() const { return mIsMoving; }
    const ForceMoveProgress& getProgress() const { return *this; }
    void setProgress(const ForceMoveProgress& progress) { static_cast<ForceMoveProgress&>(*this) = progress; }
    using ForceMoveProgress::getDuration;
    using ForceMoveProgress::setChangeMoveSpeed;
    using ForceMoveProgress::setKeepMoving;

    NORV_PROPERTY(bool, HasJumped, false) // walls between its last place and the next one don't count

private:
    void start(Kind kind, cocos2d::Vec2 from, cocos2d::Vec2 to);
    void moveEndWithCamera();
    void walk(float dt);
    cocos2d::Vec2 getWayAhead() const;
    void stopWalking(cocos2d::Vec2 way);
    void slide(float dt);
    void push();
    cocos2d::Vec2 getPlace() const;
    void setWay(cocos2d::Vec2 way);

    Object* mObject = nullptr; // its owner
};

} // namespace norv
