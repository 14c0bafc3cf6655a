#pragma once

#include "base/Vec2.h"
#include "Lib/Property.h"

#include <vector>

namespace norv {

class Object;
class ObjectForceMove;

// Turns an object's direction, its action's speeds, gravity, water and the ground it touches into the way of each
// frame.
//
// Engine axes (y upward). A move is what a frame at 60 frames a second takes; speeds of actions are percent.
class ObjectMovement : public cocos2d::Ref {
public:
    // Set by the tile or slope underfoot until it is left.
    struct Value {
        float base = 0;
        float current = 0;
        bool hold = false;
        bool resetPending = false;
        void init(float value) { *this = {value, value}; }
        void reset() { resetPending = true; }
    };

    // A percentage that goes evenly to that of the next action. A new target starts from the last target, not from
    // where the value has got to.
    class TimerFloat {
    public:
        float getValue() const { return mValue; }
        float getTarget() const { return mTarget; }
        float set(float target, float seconds); // at once with 0 seconds
        void update(float dt);
        bool isRunning() const { return mRunning; }
        void setSeconds(float seconds) { mSeconds = seconds; }
        float getSeconds() const { return mSeconds; }

    private:
        float mValue = 0;
        float mTarget = 0;
        float mStart = 0;
        float mElapsed = 0;
        float mSeconds = 0;
        bool mRunning = false;
    };

    static ObjectMovement* create(Object* object);
    ObjectMovement();
    ~ObjectMovement() override;
    bool init(Object* object);
    void update(float dt); // seconds, scaled by the object's time
    void reset();          // stands still, without any direction
    void resetX();         // a wall stops it on one axis
    void resetY();

    // Who sets a new direction keeps the one before in getDirectionOld.
    cocos2d::Vec2 getDirection() const { return mDirectionForceFlag ? mDirectionForce : mDirection; }
    cocos2d::Vec2 getDirectionDirect() const { return mDirection; }
    void setDirectionDirect(cocos2d::Vec2 direction) { mDirection = direction; } // without any of what follows
    void setDirection(cocos2d::Vec2 direction);
    void setDirectionForce(cocos2d::Vec2 direction, bool keep); // wins over the other; keep: walls don't end it
    void resetDirectionForce();
    bool getDirectionForceFlag() const { return mDirectionForceFlag; }
    bool getDirectionForceKeep() const { return mDirectionForceKeep; }
    cocos2d::Vec2 getDirectionOld() const { return mDirectionOld; }
    void setDisplayDistanceMove(cocos2d::Vec2 direction, float distance);

    cocos2d::Vec2 getInputDirection() const {
        return mInputDirectionForceFlag ? mInputDirectionForce : mInputDirection;
    }
    void setInputDirection(cocos2d::Vec2 direction);
    void setInputDirectionForce(cocos2d::Vec2 direction);
    void resetInputDirectionForce();
    bool isInputDirectionForceFlag() const { return mInputDirectionForceFlag; }

    cocos2d::Vec2 getMoveXy() const { return {mMoveX, mMoveY}; }
    bool isMoveLift(const std::vector<Object*>* objects) const; // carries one of them; null: anyone

    Value& getWallMoveSpeed() { return mWallMoveSpeed; }
    Value& getWallJump() { return mWallJump; }
    Value& getWallSlip() { return mWallSlip; }
    Value& getWallGravityEffect() { return mWallGravityEffect; }
    Value& getWallFriction() { return mWallFriction; }
    TimerFloat& getMoveSpeed() { return mMoveSpeed; }
    TimerFloat& getUpDownMoveSpeed() { return mUpDownMoveSpeed; }
    TimerFloat& getTurnSpeed() { return mTurnSpeed; }

    NORV_RETAINED(ObjectForceMove, ForceMove)
    NORV_PROPERTY(float, MoveX, 0) // the way of this frame
    NORV_PROPERTY(float, MoveY, 0)
    NORV_PROPERTY(cocos2d::Vec2, MoveVelocity, {})
    NORV_PROPERTY(cocos2d::Vec2, VertVelocity, {}) // of jumps and falls
    NORV_PROPERTY(cocos2d::Vec2, SlipAcceleration, {})
    NORV_PROPERTY(cocos2d::Vec2, SlipVelocity, {})
    NORV_PROPERTY(cocos2d::Vec2, SlipVelocityMax, {})
    NORV_PROPERTY(bool, IgnoredJump, false)
    NORV_PROPERTY(bool, IgnoredGravity, false)
    NORV_PROPERTY(float, WallMoveX, 0) // of a conveyor underfoot
    NORV_PROPERTY(float, WallMoveY, 0)
    NORV_PROPERTY(bool, CanMoveLift, false)
    NORV_LIST(Object*, ObjectMoveLiftList) // whom it carries
    NORV_PROPERTY(cocos2d::Vec2, Gravity, {})
    NORV_PROPERTY(int, FixedJumpDirectionId, 0)
    NORV_PROPERTY(float, PreTimeScale, 1)
    NORV_PROPERTY(bool, TimeScaleZeroFlag, false)
    NORV_PROPERTY(float, ZeroPreTimeScale, 1)
    NORV_PROPERTY(float, JumpDuration, 0) // seconds
    NORV_PROPERTY(bool, JumpStartFloor, false)
    NORV_PROPERTY(bool, KeepJumping, false) // goes on with KeepVertVelocity once
    NORV_PROPERTY(cocos2d::Vec2, KeepVertVelocity, {})
    NORV_PROPERTY(int, MoveSideBit, 0)
    NORV_PROPERTY(float, DistanceMax, -1) // of a forced direction; negative: none
    NORV_PROPERTY(float, MovedDistance, 0)

private:
    Object* mObject = nullptr;
    cocos2d::Vec2 mDirection;
    cocos2d::Vec2 mDirectionForce;
    cocos2d::Vec2 mDirectionOld;
    cocos2d::Vec2 mInputDirection;
    cocos2d::Vec2 mInputDirectionForce;
    bool mDirectionForceFlag = false;
    bool mDirectionForceKeep = false;
    bool mInputDirectionForceFlag = false;
    Value mWallMoveSpeed;
    Value mWallJump;
    Value mWallSlip;
    Value mWallGravityEffect{100, 100};
    Value mWallFriction;
    TimerFloat mMoveSpeed;
    TimerFloat mUpDownMoveSpeed;
    TimerFloat mTurnSpeed;
};

} // namespace norv
