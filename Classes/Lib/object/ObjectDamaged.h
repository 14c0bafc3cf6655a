#pragma once

#include "data/ObjectSettings.h"
#include "Lib/values/Property.h"

namespace norv {

class Object;

namespace data {
class PlayObjectData;
}

// One damaged setting of an object: when it applies, how much it hurts, and what is seen and heard.
class ObjectDamaged : public cocos2d::Ref {
public:
    static ObjectDamaged* create(Object* owner, data::ObjectDamagedSettingData* setting);
    virtual bool init(Object* owner, data::ObjectDamagedSettingData* setting);

    bool checkIgnored(Object* attacker) const; // the setting doesn't apply to this attack
    bool checkAttribute(int attribute) const;
    // False when the setting doesn't apply. With takenOver, rateData belongs to a child that passes its damage on, and
    // the setting's own rate doesn't count. Sets critical, but never clears it.
    bool getDamage(Object* attacker, double& damage, bool& critical, data::PlayObjectData* rateData, bool takenOver);
    void start(Object* attacker);
    void end();
    void update(float dt);
    const data::FilterEffect* getShownFilter() const { // null: none
        return mActive && mDamagedSettingData->getFilterEffectFlag() ? mDamagedSettingData->getFilterEffect() : nullptr;
    }
    void dioStart(Object* attacker); // hit stop: attacker and victim go on slowly for a moment

    // The attacker's roll, in percent of its strength. The chance of a critical hit is in percent, too.
    static double rollAttack(const Object* attacker, double criticalChance, bool& critical);
    // The share of an attack that hurts, in percent.
    static double rollDamageRatio(const data::PlayObjectData* rateData);

    NORV_RETAINED(data::ObjectDamagedSettingData, DamagedSettingData)
    NORV_PROPERTY(bool, Visible, true) // false in the dark half of its blinking

private:
    double getRate() const;

    Object* mOwner = nullptr;
    bool mActive = false;
    float mElapsed = 0; // seconds
};

} // namespace norv
