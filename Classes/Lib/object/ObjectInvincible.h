#pragma once

#include "data/ObjectSettings.h"
#include "Lib/values/Property.h"

namespace norv {

class Object;

// One invincible setting of an object: the filter, blinking and music while it is invincible. ObjectDamageInvincible
// starts and ends it.
class ObjectInvincible : public cocos2d::Ref {
public:
    static ObjectInvincible* create(Object* owner, data::ObjectInvincibleSettingData* setting);
    virtual bool init(Object* owner, data::ObjectInvincibleSettingData* setting);
    void start();
    void end();
    void update(float dt);
    bool isActive() const { return mActive; }
    const data::FilterEffect* getShownFilter() const { // null: none
        return mActive && mInvincibleSettingData->getFilterEffectFlag() ? mInvincibleSettingData->getFilterEffect()
                                                                        : nullptr;
    }
    bool isWallAreaAttack() const { return mActive && mInvincibleSettingData->getWallAreaAttack(); }

    NORV_RETAINED(data::ObjectInvincibleSettingData, InvincibleSettingData)
    NORV_PROPERTY(double, Elapsed, 0)          // seconds
    NORV_PROPERTY(bool, Visible, true)         // false in the dark half of its blinking
    NORV_RETAINED(cocos2d::__Array, BgmIdList) // __Integer: music that the setting's own music has silenced

private:
    void startBgm();
    void endBgm();

    Object* mOwner = nullptr;
    bool mActive = false;
    bool mWaitsForMusic = false; // its own music begins after the music of a loaded game
};

} // namespace norv
