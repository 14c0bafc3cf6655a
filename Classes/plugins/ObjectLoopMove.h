#pragma once

#include "base/Vec2.h"
#include "Lib/values/Property.h"

namespace norv {

class Object;
class OthersLoopCourse;

// An object's way round a looping. On some loopings it runs by itself until the end, on others only while the player
// steers along. Objects get this part when they first enter a looping.
class ObjectLoopMove : public cocos2d::Ref {
public:
    static ObjectLoopMove* create(Object* object);
    ~ObjectLoopMove() override;
    static cocos2d::Vec2 getSpeed(const Object* object); // the way of this frame, per 1/60 s; engine axes

    void startMove(OthersLoopCourse* course, bool reverse); // reverse: from the exit to the entry
    void update(float dt);
    void finishMove();
    bool getMoving() const { return mCourse != nullptr; }
    bool getMovingAuto() const; // by itself

    NORV_PROPERTY(float, MoveDist, 0) // from the looping's entry
    NORV_PROPERTY(int, CurrentPointIdx, 0)
    NORV_PROPERTY(bool, ReverseMove, false)
    NORV_PROPERTY(cocos2d::Vec2, CurrentPos, {})   // engine coordinates
    NORV_PROPERTY(cocos2d::Vec2, MoveVelocity, {}) // of the object's own movement at the entry
    NORV_PROPERTY(float, HeightAboveTrack, 0)      // of the object's position while its feet are on the track

private:
    explicit ObjectLoopMove(Object* object);
    bool isSteeredAlong() const;

    Object* const mObject; // its owner
    cocos2d::RefPtr<OthersLoopCourse> mCourse;
    float mSpeed = 0;
    float mStartRotation = 0;
    bool mRunsToRight = false;
};

} // namespace norv
