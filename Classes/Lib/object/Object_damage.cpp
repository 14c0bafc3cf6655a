#include "base/Director.h"
#include "data/ObjectData.h"
#include "data/PlayObjectData.h"
#include "debug/DebugSwitches.h"
#include "Lib/object/Object.h"
#include "Lib/object/ObjectDamaged.h"
#include "Lib/values/Clock.h"

#include <cmath>

using namespace cocos2d;

namespace norv {

// An attack has hit. A child may pass the damage on to its parent, with the child's damage ratio or without. rateData
// holds that ratio; null means the ratio of the object that takes the damage.
void Object::damaged(Object* attacker, data::PlayObjectData* rateData) {
    const RefPtr<Object> alive = this; // scripts run meanwhile
    Object* target = this;
    while (true) {
        const data::ObjectData* definition = target->mObjectData;
        if (definition->isGroupPlayer() && debugSwitches.invincibleMode) return;
        if (!target->mOwnParentObject || definition->getChildDamageType() != data::ObjectData::DamageParent) break;
        if (!definition->getTakeOverDamageRateToParent()) {
            rateData = nullptr;
        } else if (!rateData) {
            rateData = target->mPlayObjectData;
        }
        target = target->getOwnParentObject();
    }
    target->takeDamage(attacker, rateData);
}

// Every damaged setting that applies deals its own damage; when none does, the plain attack hurts.
void Object::takeDamage(Object* attacker, data::PlayObjectData* takenOverRate) {
    const RefPtr<data::PlayObjectData> rateData = takenOverRate ? takenOverRate : mPlayObjectData.get();
    bool isCritical = false, isAnswered = false;
    for (ObjectDamaged* setting : walk<ObjectDamaged>(mRare->damagedList)) {
        if (!setting->checkIgnored(attacker)) isAnswered = true;
    }
    if (!isAnswered) {
        const bool canBeCritical = attacker->mObjectData->getCritical();
        const double chance =
            canBeCritical ? attacker->mPlayObjectData->getSystemVariable(data::ObjectVariableCriticalIncidence) : 0;
        const double attack = ObjectDamaged::rollAttack(attacker, chance, isCritical);
        return loseHp(ObjectDamaged::rollDamageRatio(rateData) * 0.01 * attack, isCritical);
    }
    for (ObjectDamaged* setting : walk<ObjectDamaged>(mRare->damagedList)) {
        double damage = 0;
        if (!setting->getDamage(attacker, damage, isCritical, rateData, takenOverRate)) continue;
        loseHp(damage, isCritical);
        setting->start(attacker);
        if (setting->getDamagedSettingData()->getDioEffectDuration() > 0) setting->dioStart(attacker);
    }
}

void Object::loseHp(double damage, bool isCritical) {
    if (std::isnan(damage)) damage = 0; // such a value in a variable must not make the object immortal
    data::PlayVariableData* hp = mPlayObjectData->getVariableData(data::ObjectVariableHp);
    hp->setValue(hp->getValue() - damage);
    mPlayObjectData->getVariableData(data::ObjectVariableDamageValue)->setValue(damage);
    if (isCritical) { // for three frames
        const float frame = Director::getInstance()->getDeltaTime() / frameRate.steps;
        data::PlaySwitchData* data = mPlayObjectData->getSwitchData(data::ObjectSwitchCriticalDamaged);
        data->setValue(true);
        data->requestValue(false, 3 * frame);
    }
    mPlayObjectData->adjustVariableData(hp);
}

} // namespace norv
