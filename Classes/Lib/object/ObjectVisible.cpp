#include "Lib/object/ObjectVisible.h"

#include "data/ObjectData.h"
#include "Lib/object/Object.h"
#include "Lib/object/ObjectDamageInvincible.h"
#include "Lib/object/ObjectInvincible.h"

#include <algorithm>
#include <cmath>
#include <utility>

using namespace cocos2d;

namespace norv {

namespace {

// The interval at the slow end of a gradual start or stop.
float getSlowInterval(float interval) { return std::max(4 * interval, 1.0f); }

} // namespace

ObjectVisible::VisibleTimer* ObjectVisible::VisibleTimer::create() {
    auto* timer = new VisibleTimer;
    return autoreleaseIf(timer->init(), timer);
}

bool ObjectVisible::VisibleTimer::init() {
    mValue = mRestoreValue = true;
    return EventTimer::init();
}

void ObjectVisible::VisibleTimer::end() {
    EventTimer::end();
    mValue = mRestoreValue;
}

ObjectVisible* ObjectVisible::create(bool visible, Object* owner) {
    auto* part = new ObjectVisible;
    return autoreleaseIf(part->init(visible, owner), part);
}

ObjectVisible::ObjectVisible() = default;
ObjectVisible::~ObjectVisible() = default;

bool ObjectVisible::init(bool visible, Object* owner) {
    mVisible = visible;
    mObjectDamageInvincible = ObjectDamageInvincible::create(owner);
    const data::ObjectData* definition = owner->getObjectData();
    if (definition->getInvincibleSettingFlag()) {
        mObjectInvincibleList = __Array::create();
        for (auto* setting : walk<data::ObjectInvincibleSettingData>(definition->getInvincibleSettingList())) {
            mObjectInvincibleList->addObject(ObjectInvincible::create(owner, setting));
        }
    }
    mObjectDamageInvincible->initCallback(this);
    return true;
}

ObjectVisible::VisibleTimer* ObjectVisible::getVisibleTimer() {
    if (!mVisibleTimer) setVisibleTimer(VisibleTimer::create());
    return mVisibleTimer;
}

float ObjectVisible::getHidingSecondsLeft() const {
    return mVisibleTimer && !mVisibleTimer->getValue() ? mVisibleTimer->getSecondsLeft() : 0;
}

void ObjectVisible::setVisibleTimer(VisibleTimer* timer) {
    mVisibleTimer = timer;
    mObjectDamageInvincible->getOwner()->wakeVisible();
}

void ObjectVisible::start(bool visible, float seconds) {
    VisibleTimer* timer = getVisibleTimer();
    if (!timer->isProcessing()) timer->setRestoreValue(mVisible); // the value before the first run
    timer->setValue(visible);
    timer->start(seconds, nullptr);
}

void ObjectVisible::update(float dt) {
    if (mVisibleTimer) mVisibleTimer->update(dt);
    mObjectDamageInvincible->update(dt);
    mVisible = mObjectDamageInvincible->isBlink() && (!mVisibleTimer || mVisibleTimer->getValue());
    if (mBlink.runs && !updateBlink(dt)) mVisible = false;
    if (ObjectInvincible* setting = mObjectDamageInvincible->getObjectInvincible()) {
        setting->update(dt);
        if (!setting->getVisible()) mVisible = false;
    }
}

void ObjectVisible::end() {
    if (mVisibleTimer) mVisibleTimer->end();
    mObjectDamageInvincible->end();
    for (ObjectInvincible* setting : walk<ObjectInvincible>(mObjectInvincibleList)) setting->end();
}

void ObjectVisible::leaveScene() {
    mObjectDamageInvincible->forgetSwitches();
    for (ObjectInvincible* setting : walk<ObjectInvincible>(mObjectInvincibleList)) setting->end();
}

bool ObjectVisible::rests() const {
    return !mVisibleTimer && !mBlink.runs && !mObjectInvincibleList && !mObjectDamageInvincible->hasStarted();
}

bool ObjectVisible::isInvincible() const {
    if (mObjectDamageInvincible->isInvincible()) return true;
    if (!mObjectInvincibleList) return false;
    for (const ObjectInvincible* setting : walk<ObjectInvincible>(mObjectInvincibleList)) {
        if (setting->isActive()) return true;
    }
    return false;
}

bool ObjectVisible::canBeHurt() const { return !isInvincible() || mObjectDamageInvincible->isRestartRequested(); }

bool ObjectVisible::isWallAreaAttackWhenInvincible() const {
    if (!mObjectInvincibleList) return false;
    const ObjectInvincible* setting = mObjectDamageInvincible->getObjectInvincible();
    return setting && setting->isWallAreaAttack();
}

// --- the free blinking ---

bool ObjectVisible::updateBlink(float dt) {
    float phase = mBlink.phase + dt;
    if (mBlink.easeSeconds > 0 && !ease(dt, phase)) return true;
    if (mBlink.isHeld) {
        mBlink.shows = true;
    } else {
        mBlink.phase = std::fmod(phase, 2 * mBlink.interval);
        mBlink.shows = mBlink.phase >= mBlink.interval;
    }
    return mBlink.shows;
}

// The interval changes only where a half of the period ends. False when the blinking is over.
bool ObjectVisible::ease(float dt, float& phase) {
    const float elapsed = mBlink.easeElapsed + dt;
    if (elapsed >= mBlink.easeSeconds) {
        mBlink.interval = mBlink.targetInterval;
        mBlink.easeSeconds = -1;
        if (mBlink.endsAfterEase) {
            mBlink.runs = false;
            mBlink.shows = true;
            mBlink.interval = 1;
            return false;
        }
        if (mBlink.holdsAfterEase) {
            mBlink.holdsAfterEase = false;
            mBlink.isHeld = true;
            mBlink.interval = 1;
        }
        return true;
    }
    mBlink.easeElapsed = elapsed;
    const float middle = mBlink.interval, end = 2 * mBlink.interval;
    const bool passesMiddle = mBlink.phase < middle && phase >= middle;
    if (!passesMiddle && !(mBlink.phase < end && phase >= end)) return true;
    const float share = elapsed / mBlink.easeSeconds;
    mBlink.interval = (1 - share) * mBlink.interval + share * mBlink.targetInterval;
    mBlink.easeSeconds -= elapsed;
    mBlink.easeElapsed = 0;
    phase = passesMiddle ? mBlink.interval : 0;
    return true;
}

void ObjectVisible::easeTo(float interval, float seconds) {
    mBlink.targetInterval = interval;
    mBlink.easeSeconds = seconds;
    mBlink.easeElapsed = 0;
    mBlink.endsAfterEase = false;
}

void ObjectVisible::startBlink(float interval, float seconds) {
    const bool wasRunning = std::exchange(mBlink.runs, true);
    mObjectDamageInvincible->getOwner()->wakeVisible();
    mBlink.holdsAfterEase = false;
    if (interval == 0 && wasRunning && seconds != 0) { // slows down until the object is shown for good
        if (!mBlink.isHeld) {
            easeTo(getSlowInterval(mBlink.interval), seconds);
            mBlink.holdsAfterEase = true;
        }
        return;
    }
    if (!wasRunning) {
        mBlink.phase = 0;
        mBlink.interval = 1;
    }
    mBlink.isHeld = interval == 0;
    if (mBlink.isHeld) {
        mBlink.shows = true;
        mBlink.easeSeconds = -1;
    } else if (seconds == 0) {
        mBlink.interval = interval;
        mBlink.easeSeconds = -1;
    } else {
        if (!wasRunning) mBlink.interval = getSlowInterval(interval);
        easeTo(interval, seconds);
    }
}

void ObjectVisible::endBlink(float seconds) {
    if (!mBlink.runs) return;
    if (seconds == 0 || mBlink.isHeld) {
        mBlink.runs = false;
        mBlink.shows = mBlink.isHeld = true;
    } else if (mBlink.easeSeconds <= 0 || !mBlink.endsAfterEase) {
        easeTo(getSlowInterval(mBlink.interval), seconds);
        mBlink.endsAfterEase = true;
    }
}

void ObjectVisible::setBlink(const Blink& blink) {
    if (!mBlink.runs && !blink.runs) return;
    mBlink = blink;
    mObjectDamageInvincible->getOwner()->wakeVisible();
}

void ObjectVisible::takeOverBlink(const ObjectVisible* other) {
    const bool holds = mBlink.holdsAfterEase;
    mBlink = other->mBlink;
    mBlink.holdsAfterEase = holds;
    mObjectDamageInvincible->getOwner()->wakeVisible();
}

} // namespace norv
