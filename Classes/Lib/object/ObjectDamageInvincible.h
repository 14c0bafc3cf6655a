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
// The time after damage in which an object can't be hurt again. The object's switch "Invincible" is on meanwhile;
// writing that switch starts and ends the time. Further hits in its first frame still hurt.
class ObjectDamageInvincible : public cocos2d::Ref,
                               public cocos2d::InLineMemory,
                               private data::PlayObjectData::InvincibleListener {
public:
    static ObjectDamageInvincible* create(Object* owner);
    ObjectDamageInvincible();
    ~ObjectDamageInvincible() override;
    virtual bool init(Object* owner);
    void initCallback(ObjectVisible* visible); // again for each new play record of the object
    void forgetSwitches();
    bool start(bool); // false while the object is already invincible
    void end();
    void takeOver(ObjectDamageInvincible* other); // takes the rest of the other object's time, which ends
    double getElapsed300() const { return mCounter; }
    void setElapsed300(double elapsed300); // does nothing before start()
    void update(float dt);
    Object* getOwner() const { return mOwner; }
    bool hasStarted() const { return mStarted; }
    bool isInvincible() const { return mStarted && mCounted; }
    bool isBlink() const { return !mStarted || mBlink; }
    bool isRestartRequested() const { return mRestartRequested; }
    void switchChanged(bool isCommonSwitch, int id, bool value); // the switch "Invincible" counts as a common one

private:
    // Fields that every frame reads stand first, in one cache line.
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
    double getDuration300() const; // of the setting in effect, else of the object

    struct Registration {
        cocos2d::RefPtr<data::PlaySwitchData> data;
        int handle;
    };
    std::vector<Registration> mRegistrations;
    cocos2d::RefPtr<data::PlayObjectData> mRecord; // the record whose switch "Invincible" it listens to
};

} // namespace norv
