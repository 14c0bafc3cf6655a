#pragma once

#include "data/ObjectSettings.h"
#include "Lib/display/EffectAnimation.h"
#include "Lib/display/ParticleGroup.h"
#include "Lib/values/Property.h"

namespace norv {

// An effect or a particle group that an object shows while a switch is on.
class ObjectEffect : public cocos2d::Ref {
public:
    static ObjectEffect* create(data::ObjectEffectSettingData* setting) {
        auto* effect = new ObjectEffect;
        return cocos2d::autoreleaseIf(effect->init(setting), effect);
    }
    virtual bool init(data::ObjectEffectSettingData* setting) {
        mEffectSettingData = setting;
        return true;
    }

    NORV_RETAINED(data::ObjectEffectSettingData, EffectSettingData)
    NORV_PROPERTY(bool, SwitchValueOld, false)
    NORV_PROPERTY(bool, SwitchValue, false)
    NORV_RETAINED(norv::EffectAnimation, EffectAnimation)
    NORV_RETAINED(norv::ParticleGroup, ParticleGroup)
};

} // namespace norv
