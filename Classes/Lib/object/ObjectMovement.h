#pragma once

#include "base/LineMemory.h"
#include "base/Vec2.h"
#include "data/PlayNotes.h"
#include "Lib/object/ObjectList.h"
#include "Lib/values/Property.h"

#include <cmath>
#include <vector>

namespace norv {

class Object;
class ObjectForceMove;

// The side of an object on which it stands, with 1 up, 2 left, 4 right, 8 down. Games count on gravity that leans a
// little to the right of down as down, even beyond 45 degrees. 0 without gravity.
inline int getFloorSide(cocos2d::Vec2 gravity) {
    if (gravity == cocos2d::Vec2()) return 0;
    if (std::abs(gravity.y) >= std::abs(gravity.x)) return gravity.y > 0 ? 1 : 8;
    return gravity.x < 0 ? 2 : gravity.y < 0 ? 8 : 4;
}

// What accelerated movement loses in a frame. The ground's slip is 0 to 1: at 0 all speed at once, at 0.5 as much as
// the object says, at 1 nothing.
double getDeceleration(double fullSpeed, double decel, double slip);

// Turns an object's direction, its action's speeds, gravity, water and the ground it touches into the way of each
// frame.
//
// Engine axes (y upward). A move is what a frame at 60 frames a second takes; speeds of actions are percent. In the
// 30-frames mode a frame consists of two such steps, so that games run alike in both.
class ObjectMovement : public cocos2d::Ref, public cocos2d::InLineMemory {
public:
    // Set by the tile or slope underfoot; an attribute that the wall step doesn't set again ends with the next frame.
    struct Value {
        float base = 0;
        float current = 0;
        bool hold = false;
        bool resetPending = false;
        void init(float value) { *this = {value, value}; }
        void reset() { resetPending = true; }
        void update() {
            if (!resetPending || hold) return;
            current = base;
            resetPending = false;
        }
    };

    // A percentage that goes evenly to that of the next action. A new target starts from the last target, not from
    // where the value has got to.
    class TimerFloat {
    public:
        float getValue() const { return mValue; }
        float getTarget() const { return mTarget; }
        float set(float target, float seconds); // at once with 0 seconds
        void update(float dt) {
            if (mRunning) advance(dt);
        }
        void setSeconds(float seconds) { mSeconds = seconds; } // also of the run under way

    private:
        void advance(float dt);

        float mValue = 0;
        float mTarget = 0;
        float mStart = 0;
        float mElapsed = 0;
        float mSeconds = 0;
        bool mRunning = false;
    };

    // A push that a tank or a car got: what is left of it, forward (y > 0) or backward, and the heading it had then, in
    // radians. So a car drifts on the old way while it turns.
    struct MoveElement {
        cocos2d::Vec2 velocity;
        float angle;
    };

    // A direction that wins over the object's own, and how much of its way is done.
    struct ForcedWay {
        bool isForced = false;
        bool keeps = false; // walls don't end it
        bool hasDisplayDistance = false;
        float most = -1, moved = 0; // units; negative: without end
        cocos2d::Vec2 direction;
        float displayDistance = 0;
        cocos2d::Vec2 displayMoved;
    };

    static ObjectMovement* create(Object* object);
    ObjectMovement();
    ~ObjectMovement() override;
    bool init(Object* object);
    void update(float dt); // seconds, scaled by the object's time
    void reset();          // stands still, without any direction
    void resetX();         // a wall stops it on one axis
    void resetY();
    // What the object's own movement takes for a step of dt seconds. Speeds change by asking.
    cocos2d::Vec2 move(float dt);
    // What a frame would find out about gravity; for who comes from a save and stands on a lift already.
    cocos2d::Vec2 feelGravity();

    // Who sets a new direction keeps the one before in getDirectionOld.
    cocos2d::Vec2 getDirection() const { return mForcedWay.isForced ? mForcedWay.direction : mDirection; }
    cocos2d::Vec2 getDirectionDirect() const { return mDirection; }
    void setDirectionDirect(cocos2d::Vec2 direction) { mDirection = direction; } // without any of what follows
    void setDirection(cocos2d::Vec2 direction);
    void setDirectionForce(cocos2d::Vec2 direction, bool keep); // wins over the other; keep: walls don't end it
    void resetDirectionForce();
    const ForcedWay& getForcedWay() const { return mForcedWay; }
    void setForcedWay(const ForcedWay& way) { mForcedWay = way; }
    bool getDirectionForceFlag() const { return mForcedWay.isForced; }
    bool isStoppedByWall() const { // on an axis of the forced direction, since that was set
        return mForcedWay.isForced && (mDirectionOldXSet || mDirectionOldYSet);
    }
    bool getDirectionForceKeep() const { return mForcedWay.keeps; }
    void setDirectionForceKeep(bool keep) { mForcedWay.keeps = keep; }
    void setDistanceMax(float most) { mForcedWay.most = most; } // of a forced direction; negative: none
    void setMovedDistance(float moved) { mForcedWay.moved = moved; }
    cocos2d::Vec2 getDirectionOld() const { return mDirectionOld; }
    void setDisplayDistanceMove(cocos2d::Vec2 direction, float distance); // ends after it; negative: never

    cocos2d::Vec2 getInputDirection() const {
        return mInputDirectionForceFlag ? mInputDirectionForce : mInputDirection;
    }
    void setInputDirection(cocos2d::Vec2 direction);
    void setInputDirectionForce(cocos2d::Vec2 direction);
    void resetInputDirectionForce();
    bool isInputDirectionForceFlag() const { return mInputDirectionForceFlag; }

    cocos2d::Vec2 getMoveXy() const { return {mMoveX, mMoveY}; }
    bool isMoveLift(const ObjectList* objects) const; // carries one of them; null: anyone

    Value& getWallMoveSpeed() { return mWallMoveSpeed; }
    Value& getWallJump() { return mWallJump; }
    Value& getWallSlip() { return mWallSlip; }
    Value& getWallGravityEffect() { return mWallGravityEffect; }
    Value& getWallFriction() { return mWallFriction; }
    TimerFloat& getMoveSpeed() { return mMoveSpeed; }
    TimerFloat& getUpDownMoveSpeed() { return mUpDownMoveSpeed; }
    TimerFloat& getTurnSpeed() { return mTurnSpeed; }

    // --- ways that others impose; engine coordinates (ObjectMovement_force.cpp) ---
    using ForceMove = ObjectForceMove;
    ForceMove* getForceMove(); // made when somebody first asks: few objects are ever moved by force
    void startForceMoveTime(cocos2d::Vec2 from, cocos2d::Vec2 to, float wayPerFrame, bool absorb);
    void startForceMoveParam(cocos2d::Vec2 from, cocos2d::Vec2 to, float speed, bool absorb, bool alongAxes,
                             cocos2d::Vec2 direction); // no direction: straight to the end
    void startForceMovePushPull(cocos2d::Vec2 from, cocos2d::Vec2 to);
    void setForceMoveChangeMoveSpeed(float speed); // of the one under way, in percent
    void endForceMove();
    bool isForced() const;
    bool takeHasJumped(); // by force

private:
    struct Frame;

    void keepOldDirection();
    bool isStoppedByWalls() const;
    bool bouncesOffWalls() const;
    bool losesDirection(int backSide) const;

    // --- the frame (ObjectMovement_frame.cpp) ---
    void takeSteps(Frame& frame, float dt);
    void takeSecondStep(Frame& frame, float dt);
    float water() const;
    void followTimeScale(float timeScale, bool isUnderWay);
    void limitFall(Frame& frame) const;
    void bounceOffCeiling(Frame& frame) const;
    void stopFallingSideways(Frame& frame) const;
    void findJumpTop(Frame& frame);
    void findFloor(Frame& frame);
    void pushBodies(Frame& frame) const;
    void followOthers(Frame& frame, float dt);

    // --- the parts of a step (ObjectMovement_steps.cpp) ---
    bool isAcceleration() const;
    // Scale: the step in frames at 60 a second.
    cocos2d::Vec2 moveNormal(float scale);
    cocos2d::Vec2 moveAccelerated(float scale);
    cocos2d::Vec2 slip(cocos2d::Vec2 velocity, bool hasInput);
    float getPhysicsFriction() const;
    float getBulletSpeed() const;
    double getVariable(int id) const; // of the object
    double getSpeed(data::LiveVariable which) const;
    static float getRate(const TimerFloat& speed) { return static_cast<float>(speed.getValue() * 0.01); }
    void limitToDisplayDistance(cocos2d::Vec2& way);
    void limitToDistance(cocos2d::Vec2& way);
    void endForcedDirection();
    cocos2d::Vec2 jump(float dt);
    cocos2d::Vec2 kick(float dt);
    bool isJumpOver() const;
    bool isJumpHeld(float dt) const;
    cocos2d::Vec2 gravity(float dt) const;

    // --- tanks, cars and diagonal steps (ObjectMovement_vehicles.cpp) ---
    cocos2d::Vec2 moveVehicle(float scale); // accelerated ones: of a whole frame
    void turnVehicle(float side, float scale);
    cocos2d::Vec2 getVehicleLimits(bool accelerated) const; // forward and backward
    void calcForwardBackwardMoveLength(float& forward, float& backward) const;
    void accelTankAndCarMoveVelocity(cocos2d::Vec2 push, float angle, bool accelerated);
    void decelTankAndCarMoveVelocity(bool accelerated, float scale);
    void updateMoveVelocity();
    cocos2d::Vec2 calcTankAndCarMoveVelocity(bool accelerated);
    static cocos2d::Vec2 calcDiagonalMoveWithPolar(cocos2d::Vec2 way, cocos2d::Vec2 direction);

    // --- fields ---
    // What every frame touches stands first.
    bool mFlies = false; // in this frame, like a ghost
    Object* mObject = nullptr;
    cocos2d::RefPtr<ObjectForceMove> mForceMove;
    cocos2d::Vec2 mDirection;
    NORV_PROPERTY(bool, IgnoredJump, false)
    NORV_PROPERTY(bool, IgnoredGravity, false)
    NORV_PROPERTY(bool, CanMoveLift, false)    // gravity points downward: it can carry others
    NORV_PROPERTY(bool, JumpStartFloor, false) // jumped off and still touching the floor
    NORV_PROPERTY(bool, KeepJumping, false)    // goes on with KeepVertVelocity once
    NORV_PROPERTY(int, MoveSideBit, 0)         // where this frame's move leads, as sides
    NORV_PROPERTY(float, MoveX, 0)             // the way of this frame
    NORV_PROPERTY(float, MoveY, 0)
    NORV_PROPERTY(float, WallMoveX, 0) // of a conveyor underfoot
    NORV_PROPERTY(float, WallMoveY, 0)
    NORV_PROPERTY(float, PreTimeScale, 1)          // of the object in its last frame
    NORV_PROPERTY(cocos2d::Vec2, MoveVelocity, {}) // without jumps and falls; goes on with acceleration
    NORV_PROPERTY(cocos2d::Vec2, VertVelocity, {}) // of jumps and falls
    NORV_PROPERTY(cocos2d::Vec2, Gravity, {})      // of the last frame
    NORV_PROPERTY(cocos2d::Vec2, SlipVelocity, {})
    NORV_PROPERTY(cocos2d::Vec2, SlipVelocityMax, {})

private:
    Value mWallMoveSpeed;
    Value mWallJump;
    Value mWallSlip;
    Value mWallGravityEffect{100, 100};
    Value mWallFriction;
    TimerFloat mMoveSpeed;
    TimerFloat mUpDownMoveSpeed;
    TimerFloat mTurnSpeed;

    ForcedWay mForcedWay; // its first half

    // All the rest.
    cocos2d::Vec2 mDirectionOld;
    cocos2d::Vec2 mInputDirection;
    cocos2d::Vec2 mInputDirectionForce;
    bool mDirectionOldXSet = false; // taken since the last new direction
    bool mDirectionOldYSet = false;
    bool mInputDirectionForceFlag = false;
    NORV_PROPERTY(cocos2d::Vec2, SlipAcceleration, {})
    NORV_LIST(MoveElement, MoveVelocityList)   // of tanks and cars, the oldest first
    NORV_VALUE(ObjectList, ObjectMoveLiftList) // whom it carries
    NORV_PROPERTY(int, FixedJumpDirectionId, 0)
    NORV_PROPERTY(float, JumpDuration, 0) // seconds
    NORV_PROPERTY(cocos2d::Vec2, KeepVertVelocity, {})
};

} // namespace norv
