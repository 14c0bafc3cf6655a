#pragma once

#include "base/Containers.h"
#include "base/Vec2.h"
#include "Lib/values/Property.h"

namespace norv {

class Object;

// The goal and progress of an ObjectForceMove, as saved games hold them.
struct ForceMoveProgress {
    enum Kind { byItself, byTime, byPush };

    int mKind = byItself;
    bool mIsMoving = false;
    bool mAbsorbToTileCorners = false; // snaps to the tile grid at the end
    bool mFollowsCamera = false;
    cocos2d::Vec2 mStart;
    cocos2d::Vec2 mEnd;
    cocos2d::Vec2 mScreenPoint;
    cocos2d::Vec2 mSlidTo; // the place that a way by time has reached
    float mWayPerFrame = 0;
    float mDistance = 0;
    float mMovedDistance = 0;
    float mElapsed = 0;
    NORV_PROPERTY(float, Duration, 0) // the longest walk in seconds; infinite if it can't reach the goal
    NORV_PROPERTY(float, ChangeMoveSpeed, 100)
    NORV_PROPERTY(bool, KeepMoving, false) // the object walks on after it has arrived
};

// A way that a command or another object imposes on an object. The object walks to a place by itself, is carried there
// in a given time, or is pushed there at once. Pressing a direction key ends the first two kinds. A push only
// interrupts a walk; any other way takes its place.
//
// The movement calls update() after it has found the object's own way of a frame. update() replaces that way. Engine
// axes and coordinates.
class ObjectForceMove : public cocos2d::Ref, private ForceMoveProgress {
public:
    static ObjectForceMove* create(Object* object);
    // The movement must have its direction already. alongAxes: the object goes along one axis after the other, which
    // takes longer. speed: percent of the object's own.
    void startParam(cocos2d::Vec2 from, cocos2d::Vec2 to, cocos2d::Vec2 direction, bool alongAxes, float speed,
                    bool absorb);
    void startTime(cocos2d::Vec2 from, cocos2d::Vec2 to, float wayPerFrame, bool absorb); // way in 1/60 s
    void startPushPull(cocos2d::Vec2 from, cocos2d::Vec2 to);
    void followCamera(cocos2d::Vec2 screenPoint); // keeps the goal at this point of the screen; y downward

    // Turns the step of an object that walks to a place into the straight way there. Acceleration and actions may
    // change its two axes differently.
    cocos2d::Vec2 straighten(cocos2d::Vec2 step) const;
    void takeAlong(cocos2d::Vec2 way); // moves start and goal along with the object
    // Called before the movement finds its own way. Walls or other objects may have pushed a walking object off its
    // line, so it turns to the goal again. The walk ends when another command has turned the object round. dt as for
    // update().
    void aim(float dt);
    void turnToEnd();      // from where the object stands now
    void update(float dt); // seconds, scaled by the object's time
    void end();
    void giveWay(); // to keys or another command
    bool isMoving() const { return mIsMoving; }
    bool isWalking() const { return mIsMoving && mKind == byItself; }
    const ForceMoveProgress& getProgress() const { return *this; }
    void setProgress(const ForceMoveProgress& progress) { static_cast<ForceMoveProgress&>(*this) = progress; }
    using ForceMoveProgress::getDuration;
    using ForceMoveProgress::setChangeMoveSpeed;
    using ForceMoveProgress::setKeepMoving;

    NORV_PROPERTY(bool, HasJumped, false) // the next way is a leap: walls in between don't count

private:
    void start(Kind kind, cocos2d::Vec2 from, cocos2d::Vec2 to);
    void moveEndWithCamera();
    void walk(float dt);
    cocos2d::Vec2 getWayAhead() const;
    void head(cocos2d::Vec2 way);
    void stopWalking(cocos2d::Vec2 way);
    void stand();
    void pushWalker();
    void slide(float dt);
    void push();
    cocos2d::Vec2 getPlace() const;
    void setWay(cocos2d::Vec2 way);

    Object* mObject = nullptr; // its owner
    cocos2d::Vec2 mPush;       // takes the place of the next step of a walk
};

} // namespace norv
