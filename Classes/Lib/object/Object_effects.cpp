#include "data/PlayData.h"
#include "data/ProjectData.h"
#include "data/RunningGame.h"
#include "Lib/display/EffectManager.h"
#include "Lib/display/ParticleManager.h"
#include "Lib/object/Object.h"
#include "Lib/object/ObjectEffect.h"

using namespace cocos2d;

namespace norv {

// Effects and particles come and go with their switches. Without a switch they are always there.
void Object::updateEffects() {
    for (ObjectEffect* effect : walk<ObjectEffect>(mRare->effectList)) {
        const data::ObjectEffectSettingData* setting = effect->getEffectSettingData();
        effect->setSwitchValueOld(effect->getSwitchValue());
        if (const data::PlaySwitchData* data = findSwitch(setting)) {
            effect->setSwitchValue(data->getValue());
        } else if (!hasSwitch(setting)) {
            effect->setSwitchValue(true);
        }
        if (effect->getSwitchValue() == effect->getSwitchValueOld()) continue;
        if (effect->getSwitchValue() && getDisabled()) {
            effect->setSwitchValue(false); // the effect waits until the object can be seen
        } else if (effect->getSwitchValue()) {
            showEffect(effect);
        } else {
            EffectManager::getInstance()->stopEffect(effect->getEffectAnimation());
            ParticleManager::getInstance()->stopGroup(effect->getParticleGroup());
        }
    }
}

// Called before particles are removed. Endless particles whose switch stays on begin again in a later frame.
void Object::renewParticles() {
    for (ObjectEffect* own : walk<ObjectEffect>(mRare->effectList)) {
        const ParticleGroup* group = own->getParticleGroup();
        if (group && group->isEndless()) own->setSwitchValue(false);
    }
}

void Object::showEffect(ObjectEffect* effect) {
    using Setting = data::ObjectEffectSettingData;
    const Setting* setting = effect->getEffectSettingData();
    const float duration = setting->getDispDurationUnlimited() ? -1 : static_cast<float>(setting->getDispDuration300());
    const int connectionId = setting->getPositionType() == Setting::AtConnectionPoint ? setting->getConnectionId() : -1;
    Vec2 offset(static_cast<float>(setting->getAdjustX()), static_cast<float>(setting->getAdjustY()));
    if (setting->getAnimationType() ==
        Setting::ShowEffect) { // effects count from the centre, particles from the object
        data::AnimationData* animation = data::project()->getAnimationData(setting->getEffectId());
        if (!animation) return;
        if (setting->getPositionType() == Setting::AtFoot) offset += getFootPosition() - getCenterPosition();
        effect->setEffectAnimation(EffectManager::getInstance()->addEffectAnimation(
            this, offset, connectionId, static_cast<int>(duration), animation, false));
    } else if (setting->getAnimationType() == Setting::ShowParticle && setting->getParticleId() >= 0) {
        if (setting->getPositionType() == Setting::AtCentre) offset += getCenterPosition() - getPosition();
        if (setting->getPositionType() == Setting::AtFoot) offset += getFootPosition() - getPosition();
        effect->setParticleGroup(
            ParticleManager::getInstance()->addParticle(this, {setting->getParticleId(), offset, connectionId, duration,
                                                               setting->getDispDurationUnlimited(), false}));
    }
}

} // namespace norv
