#include "Lib/object/ObjectDamaged.h"

#include "data/ObjectData.h"
#include "data/PlayObjectData.h"
#include "Lib/object/Object.h"
#include "Lib/object/ObjectFilter.h"
#include "manager/AudioManager.h"
#include "manager/DebugExecuteLogWindow.h"
#include "manager/ExpressionResult.h"
#include "platform/Platform.h"
#include "script/ScriptingCore.h"

#include <algorithm>

using namespace cocos2d;

namespace norv {

ObjectDamaged* ObjectDamaged::create(Object* owner, data::ObjectDamagedSettingData* setting) {
    auto* part = new ObjectDamaged;
    return autoreleaseIf(part->init(owner, setting), part);
}

bool ObjectDamaged::init(Object* owner, data::ObjectDamagedSettingData* setting) {
    mOwner = owner;
    mDamagedSettingData = setting;
    return true;
}

// --- whether the setting applies ---

bool ObjectDamaged::checkIgnored(Object* attacker) const {
    return !mOwner->isSwitchedOn(mDamagedSettingData) || !checkAttribute(attacker->getAttackAttribute());
}

bool ObjectDamaged::checkAttribute(int attribute) const {
    enum { any, preset, value };
    switch (mDamagedSettingData->getAttributeType()) {
    case any:
        return true;
    case preset:
        return attribute == mDamagedSettingData->getAttributePresetId();
    case value:
        return (attribute == mDamagedSettingData->getAttributeValue()) == mDamagedSettingData->getAttributeEqual();
    }
    return false;
}

// --- the damage ---

double ObjectDamaged::rollDamageRatio(const data::PlayObjectData* rateData) {
    const double ratio = rateData->getSystemVariable(data::ObjectVariableDamageRatio);
    const double variation = rateData->getSystemVariable(data::ObjectVariableDamageVariation);
    const double low = std::max(ratio - variation, 0.0);
    return low + platform::random15() / 32768.0 * (ratio + variation - low);
}

double ObjectDamaged::rollAttack(const Object* attacker, double criticalChance, bool& critical) {
    const data::PlayObjectData* play = attacker->getPlayObjectData();
    const int64_t least = truncateToInt(play->getSystemVariable(data::ObjectVariableMinAttack));
    const int64_t most = truncateToInt(play->getSystemVariable(data::ObjectVariableMaxAttack));
    const int64_t base = least + platform::random15() * (most - least + 1) / 32768;
    const double damage = static_cast<double>(base) * attacker->getVariableAttackRate() / 100;
    if (!(criticalChance > 0) || criticalChance < platform::random15() / 32768.0 * 100) return damage;
    critical = true;
    return damage * play->getSystemVariable(data::ObjectVariableCriticalRatio) * 0.01;
}

bool ObjectDamaged::getDamage(Object* attacker, double& damage, bool& critical, data::PlayObjectData* rateData,
                              bool takenOver) {
    if (checkIgnored(attacker)) return false;
    const double rate = getRate();
    double chance = 0;
    if (attacker->getObjectData()->getCritical()) {
        chance = mDamagedSettingData->getCritical()
                     ? mDamagedSettingData->getCriticalRate()
                     : attacker->getPlayObjectData()->getSystemVariable(data::ObjectVariableCriticalIncidence);
    }
    const double attack = rollAttack(attacker, chance, critical);
    damage = rollDamageRatio(rateData) * 0.01 * attack;
    if (!takenOver) damage *= rate * 0.01;
    return true;
}

// Percent. A script that fails or gives no number leaves the object unhurt.
double ObjectDamaged::getRate() const {
    if (mDamagedSettingData->getDamagedRateFlag()) return mDamagedSettingData->getDamagedRate();
    const char* script = mDamagedSettingData->getDamagedScript();
    if (!*script) return 0;
    const int objectId = static_cast<int>(mOwner->getObjectData()->getId());
    const int damagedId = static_cast<int>(mDamagedSettingData->getId());
    ScriptValue result;
    if (!ScriptingCore::getInstance()->callFunction("Norv.scriptFunctions", "execObjectDamaged", {objectId, damagedId},
                                                    &result)) {
        DebugExecuteLogWindow::addLog("Runtime error in objectDamaged(objectId: %d, damagedId: %d, script: %s).",
                                      objectId, damagedId, script);
        return 0;
    }
    return getExpressionNumber(result, script).value_or(0);
}

// --- what is seen and heard ---

void ObjectDamaged::start(Object* attacker) {
    end();
    if (checkIgnored(attacker)) return;
    mActive = true;
    mElapsed = 0;
    showFilter(mOwner, ofHit, getShownFilter());
    if (mDamagedSettingData->getPlaySe()) AudioManager::getInstance()->playSe(mDamagedSettingData->getSeId());
}

void ObjectDamaged::end() {
    if (!mActive) return;
    removeFilter(mOwner, ofHit, getShownFilter());
    mActive = false;
    mVisible = true;
}

void ObjectDamaged::update(float dt) {
    if (!mActive) return;
    const float elapsed300 = mElapsed * 300;
    if (elapsed300 > mDamagedSettingData->getDuration300()) return end();
    const int ticks = static_cast<int>(elapsed300);
    const int interval = mDamagedSettingData->getWink() && mDamagedSettingData->getDuration300() > ticks
                             ? mDamagedSettingData->getWinkInterval300()
                             : 0;
    mVisible = interval == 0 || ticks % interval < interval / 2;
    mElapsed += dt;
}

// --- hit stop ---

namespace {

struct HitStop {
    float speed, duration;
    bool parents, children;

    // An object that is already in a hit stop passes none on to its relatives.
    bool mark(Object* object) const { return object->beginHitStop(speed, duration, parents, children); }
    void markUp(Object* object) const {
        while (object && mark(object)) object = object->getOwnParentObject();
    }
    void markDown(Object* object) const {
        if (!mark(object) || !children) return;
        for (Object* child : walk<Object>(object->getChildrenObjectList())) markDown(child);
    }
    void stop(Object* object) const {
        if (parents) markUp(object->getOwnParentObject());
        markDown(object);
    }
};

} // namespace

void ObjectDamaged::dioStart(Object* attacker) {
    const data::ObjectDamagedSettingData* setting = mDamagedSettingData;
    const auto speed = static_cast<float>(setting->getDioGameSpeed() / 100);
    const auto duration = static_cast<float>(setting->getDioEffectDuration());
    if (setting->getDioReceiving()) {
        HitStop{speed, duration, setting->getDioRecvParent(), setting->getDioRecvChild()}.stop(mOwner);
    }
    if (setting->getDioDealing() && attacker) {
        HitStop{speed, duration, setting->getDioDealParent(), setting->getDioDealChild()}.stop(attacker);
    }
}

} // namespace norv
