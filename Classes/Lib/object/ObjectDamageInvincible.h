#pragma once

#include "base/LineMemory.h"
#include "data/ObjectData.h"
#include "data/PlayObjectData.h"
#include "Lib/values/Property.h"

#include <vector>

namespace norv {

class Object;
class ObjectInvincible;
class ObjectVisible;
// The time after damage in which an object can't be hurt again. Its switch "Invincible" is on meanwhile; writing that
// switch starts and ends it. Hits of the frame in which it starts still hurt.
class ObjectDamageInvincible : public cocos2d::Ref,
                               public cocos2d::InLineMemory,
                               private data::PlayObjectData::InvincibleListener {
public:
    static ObjectDamageInvincible* create(Object* owner);
    ObjectDamageInvincible();
    ~ObjectDamageInvincible() override;
    virtual bool init(Object* owner);
    void initCallback(ObjectVisible* visible); // anew when the object gets another play record
    void forgetSwitches();
    bool start(bool); // false while it lasts: no damage then
    void end();
    void takeOver(ObjectDamageInvincible* other); // what is left of its time, which ends there
    double getElapsed300() const { return mCounter; }
    void setElapsed300(double elapsed300); // of the time that has begun
    void update(float dt);
    Object* getOwner() const { return mOwner; }
    bool hasStarted() const { return mStarted; }
    bool isInvincible() const { return mStarted && mCounted; }
    bool isBlink() const { return !mStarted || mBlink; }
    bool isRestartRequested() const { return mRestartRequested; }
    void switchChanged(bool isCommonSwitch, int id, bool value); // the switch "Invincible" counts as a common one

private:
    // What every frame touches stands first.
    bool mBlink = true;
    bool mStarted = false;
    bool mCounted = false; // an update has passed since the start
    bool mRestartRequested = false;
    double mCounter = 0; // 1/300 s
    Object* mOwner = nullptr;
    NORV_RETAINED(norv::ObjectInvincible, ObjectInvincible) // the setting in effect
    NORV_RETAINED(data::ObjectData, ObjectData)

private:
    ObjectInvincible* chooseSetting() const;
    void switchMade(data::PlaySwitchData* data) override { listenTo(data, true); }
    void listenTo(data::PlaySwitchData* data, bool isCommonSwitch);
    bool isSwitchOn() const;
    void setSwitch(bool on);
    double getDuration300() const; // of the setting in effect, else that of the object

    struct Registration {
        cocos2d::RefPtr<data::PlaySwitchData> data;
        int handle;
    };
    std::vector<Registration> mRegistrations;
    cocos2d::RefPtr<data::PlayObjectData> mRecord; // whose switch "Invincible" it listens to
};

} // namespace norv
