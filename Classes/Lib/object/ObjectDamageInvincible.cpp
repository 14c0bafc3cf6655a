#include "Lib/object/ObjectDamageInvincible.h"

#include "data/PlayObjectData.h"
#include "debug/DebugManager.h"
#include "Lib/object/Object.h"
#include "Lib/object/ObjectInvincible.h"
#include "Lib/object/ObjectVisible.h"
#include "Lib/values/Clock.h"
#include "Lib/values/Ticks.h"
#include "manager/GameManager.h"
#include "platform/Platform.h"

#include <cmath>
#include <limits>

using namespace cocos2d;

namespace norv {

ObjectDamageInvincible* ObjectDamageInvincible::create(Object* owner) {
    auto* part = new ObjectDamageInvincible;
    return autoreleaseIf(part->init(owner), part);
}

ObjectDamageInvincible::ObjectDamageInvincible() = default;
ObjectDamageInvincible::~ObjectDamageInvincible() { forgetSwitches(); }

bool ObjectDamageInvincible::init(Object* owner) {
    mOwner = owner;
    mObjectData = owner->getObjectData();
    return true;
}

bool ObjectDamageInvincible::isSwitchOn() const { return mOwner->isOn(data::ObjectSwitchInvincible); }

void ObjectDamageInvincible::setSwitch(bool on) {
    if (isSwitchOn() != on) mOwner->getPlayObjectData()->setSystemSwitchData(data::ObjectSwitchInvincible, on);
}

// --- when commands and scripts write the switches ---

void ObjectDamageInvincible::initCallback(ObjectVisible* visible) {
    forgetSwitches();
    mRecord = mOwner->getPlayObjectData();
    mRecord->setInvincibleListener(this);
    for (const auto* part : walk<norv::ObjectInvincible>(visible->getObjectInvincibleList())) {
        const auto* setting = part->getInvincibleSettingData();
        listenTo(mOwner->findSwitch(setting), !setting->getObjectSwitch());
    }
}

void ObjectDamageInvincible::listenTo(data::PlaySwitchData* data, bool isCommonSwitch) {
    if (!data) return;
    const auto notice = [this, isCommonSwitch](int id, bool value, void*) { switchChanged(isCommonSwitch, id, value); };
    mRegistrations.push_back({data, data->registerChangeCallback(notice, this)});
}

void ObjectDamageInvincible::forgetSwitches() {
    for (const Registration& registration : mRegistrations) {
        registration.data->unregisterChangeCallback(registration.handle);
    }
    mRegistrations.clear();
    if (mRecord && mRecord->getInvincibleListener() == this) mRecord->setInvincibleListener(nullptr);
    mRecord = nullptr;
}

// Turning off the switch "Invincible" or the switch of the setting in effect ends the invincible time with the next
// update. If the switch "Invincible" is on again by then, the time begins anew.
void ObjectDamageInvincible::switchChanged(bool isCommonSwitch, int id, bool value) {
    // The path and the number are fixed words of this message; they name no file of today.
    constexpr const char* line = "Classes\\Lib\\Object, norv::ObjectDamageInvincible::switchChanged, 208: %d, %d, %d";
    GameManager::actionLog(true, line, isCommonSwitch, id, value);
    if (DebugManager::isForAuthors()) log(line, isCommonSwitch, id, value);
    if (!mStarted || value) return;
    mOwner->wakeVisible();
    if (isCommonSwitch && id == data::ObjectSwitchInvincible) {
        mRestartRequested = true;
        return;
    }
    if (!mObjectInvincible) return;
    const data::ObjectInvincibleSettingData* setting = mObjectInvincible->getInvincibleSettingData();
    const int settingId = isCommonSwitch ? setting->getSystemSwitchId() : setting->getObjectSwitchId();
    if (setting->getObjectSwitch() == isCommonSwitch || settingId != id) return;
    mRestartRequested = true;
    setSwitch(false);
}

// --- the invincible time ---

ObjectInvincible* ObjectDamageInvincible::chooseSetting() const {
    for (auto* part : walk<norv::ObjectInvincible>(mOwner->getObjectVisible()->getObjectInvincibleList())) {
        if (mOwner->isSwitchedOn(part->getInvincibleSettingData())) return part;
    }
    return nullptr;
}

bool ObjectDamageInvincible::start(bool) {
    if (mRestartRequested) end();
    if (isInvincible()) return false;
    norv::ObjectInvincible* setting = chooseSetting();
    if (mObjectInvincible && mObjectInvincible != setting) mObjectInvincible->end();
    mObjectInvincible = setting;
    if (!setting && !mObjectData->getInvincibleOnDamaged()) {
        setSwitch(false);
        return true;
    }
    mCounter = 0;
    mStarted = mBlink = true;
    mOwner->wakeVisible();
    mCounted = false;
    setSwitch(true);
    if (setting) setting->start();
    return true;
}

void ObjectDamageInvincible::end() {
    if (mObjectInvincible) mObjectInvincible->end();
    mObjectInvincible = nullptr;
    mStarted = mCounted = false;
    mOwner->wakeVisible();
    setSwitch(false);
    mRestartRequested = false;
}

double ObjectDamageInvincible::getDuration300() const {
    if (!mObjectInvincible) return mOwner->getLiveVariable(data::liveInvincibleDuration) * 300;
    const data::ObjectInvincibleSettingData* setting = mObjectInvincible->getInvincibleSettingData();
    return setting->getInfinite() ? std::numeric_limits<double>::infinity() : setting->getDuration300();
}

void ObjectDamageInvincible::setElapsed300(double elapsed300) {
    if (!mStarted) return;
    mCounter = elapsed300;
    mCounted = true;
    if (mObjectInvincible) mObjectInvincible->setElapsed(elapsed300 / 300);
}

// Takes the rest of the other object's time. An endless setting has no rest: this object begins its own time.
void ObjectDamageInvincible::takeOver(ObjectDamageInvincible* other) {
    if (!other->mStarted) return;
    const double rest = other->getDuration300() - other->mCounter;
    other->end(); // first, so that its music ends before this object's begins
    start(true);
    if (std::isfinite(rest) && std::isfinite(getDuration300())) {
        mStarted = true;
        mOwner->wakeVisible();
        mCounter = static_cast<float>(getDuration300() - rest);
        if (mObjectInvincible) mObjectInvincible->setElapsed(mCounter / 300);
        setSwitch(true);
    }
    mCounted = mStarted;
}

void ObjectDamageInvincible::update(float dt) {
    if (!mStarted) return;
    const bool isOn = isSwitchOn();
    if (mRestartRequested || !isOn) {
        const bool restarts = mRestartRequested && isOn;
        end();
        if (restarts) start(true);
        return;
    }
    if (isPast(getDuration300(), mCounter)) return end();
    if (mObjectInvincible) {
        if (!mOwner->isSwitchedOn(mObjectInvincible->getInvincibleSettingData())) return end();
    } else if (mObjectData->getWinkWhenInvincible()) {
        const int interval = mObjectData->getWinkInterval300();
        mBlink = (interval ? std::abs(static_cast<int>(mCounter)) % interval : 0) < interval / 2;
    }
    mCounted = true;
    addFrame(mCounter, dt * 300);
}

} // namespace norv
