#pragma once

#include "data/ObjectData.h"
#include "Lib/Property.h"

#include <vector>

namespace norv {

class Object;
class ObjectInvincible;
class ObjectVisible;

// The time after damage in which an object can't be hurt again. Its switch "Invincible" is on meanwhile; writing that
// switch starts and ends it.
class ObjectDamageInvincible : public cocos2d::Ref {
public:
    static ObjectDamageInvincible* create(Object* owner);
    ~ObjectDamageInvincible() override;
    virtual bool init(Object* owner);
    void initCallback(ObjectVisible* visible);
    bool start(bool); // false while it lasts: no damage then
    void end();
    void update(float dt);
    bool isInvincible() const { return mStarted && mRunning && mCounted; }
    bool isBlink() const { return !mStarted || mBlink; }
    bool isRestartRequested() const { return mRestartRequested; }

    NORV_RETAINED(norv::ObjectInvincible, ObjectInvincible) // the setting in effect

private:
    Object* mOwner = nullptr;
    float mCounter = 0; // 1/300 s
    bool mRunning = false;
    bool mBlink = true;
    bool mStarted = false;
    bool mCounted = false;
    bool mRestartRequested = false;
};

} // namespace norv
