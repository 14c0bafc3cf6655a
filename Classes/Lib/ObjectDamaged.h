#pragma once

#include "data/ObjectSettings.h"
#include "Lib/Property.h"

namespace norv {

class Object;

namespace data {
class PlayObjectData;
}

// One way in which an object takes damage: when it applies, how much it hurts, and what is seen and heard.
class ObjectDamaged : public cocos2d::Ref {
public:
    static ObjectDamaged* create(Object* owner, data::ObjectDamagedSettingData* setting);
    virtual bool init(Object* owner, data::ObjectDamagedSettingData* setting);

    bool checkIgnored(Object* attacker) const; // it does not apply
    bool checkAttribute(int attribute) const;
    bool getDamage(Object* attacker, double& damage, bool& critical, data::PlayObjectData* rateData, bool takenOver);
    void start(Object* attacker);
    void end();
    void update(float dt);
    void dioStart(Object* attacker);

    NORV_RETAINED(data::ObjectDamagedSettingData, DamagedSettingData)
    NORV_PROPERTY(bool, Visible, true) // false in the dark half of its blinking

private:
    void setFilterEffect();
    void resetFilterEffect();

    Object* mOwner = nullptr;
    bool mActive = false;
    float mElapsed = 0;
};

} // namespace norv
