#pragma once

#include "data/ObjectSettings.h"
#include "Lib/values/Property.h"

namespace norv {

class Object;

// One way in which an object is invincible: what is seen and heard meanwhile. ObjectDamageInvincible starts and ends
// it.
class ObjectInvincible : public cocos2d::Ref {
public:
    static ObjectInvincible* create(Object* owner, data::ObjectInvincibleSettingData* setting);
    virtual bool init(Object* owner, data::ObjectInvincibleSettingData* setting);
    void start();
    void end();
    void update(float dt);
    bool isActive() const { return mActive; }
    bool isWallAreaAttack() const { return mActive && mInvincibleSettingData->getWallAreaAttack(); }

    NORV_RETAINED(data::ObjectInvincibleSettingData, InvincibleSettingData)
    NORV_PROPERTY(double, Elapsed, 0)          // seconds
    NORV_PROPERTY(bool, Visible, true)         // false in the dark half of its blinking
    NORV_RETAINED(cocos2d::__Array, BgmIdList) // __Integer: the music that its own has silenced

private:
    void startBgm();
    void endBgm();

    Object* mOwner = nullptr;
    bool mActive = false;
    bool mWaitsForMusic = false; // of a game that is being loaded
};

} // namespace norv
