#include "data/PlaySwitchData.h"

#include "data/Json.h"

#include <algorithm>

namespace norv::data {

PlaySwitchData* PlaySwitchData::create(data::SwitchData* definition) {
    return createRecord<PlaySwitchData>(definition);
}
PlaySwitchData* PlaySwitchData::create(const json::Value& entry) { return createRecord<PlaySwitchData>(entry); }

bool PlaySwitchData::init(data::SwitchData* definition) {
    mId = definition->getId();
    mSwitchData = definition;
    initValue(definition->getInitialValue());
    return true;
}

bool PlaySwitchData::init(const json::Value& entry) {
    mId = json::getInt(entry, "id");
    mType = static_cast<EnumType>(json::getInt(entry, "type"));
    mReadOnly = json::getBool(entry, "readOnly");
    initValue(json::getBool(entry, "value"));
    return true;
}

json::Value PlaySwitchData::json(json::Allocator& allocator) const {
    json::Value entry(rapidjson::kObjectType);
    entry.AddMember("id", mId, allocator);
    entry.AddMember("value", mSwitchData && !mSwitchData->getToBeSaved() ? mSwitchData->getInitialValue() : mValue,
                    allocator);
    if (mSwitchData && mType == ExternallyDriven) entry.AddMember("type", static_cast<int>(mType), allocator);
    if (mSwitchData && mReadOnly) entry.AddMember("readOnly", true, allocator);
    return entry;
}

bool PlaySwitchData::setValue(bool value) {
    if (mReadOnly) return mValue;
    if (mNotes) ++mNotes->writes;
    const bool before = mValue;
    mOldValue = before;
    mValue = value;
    if (mType == ExternallyDriven) {
        mExternalValue = value;
        mExternalValueSet = true;
    }
    if (value != before && !mCallbacks.empty()) notify(value);
    return before;
}

void PlaySwitchData::notify(bool value) {
    const cocos2d::RefPtr<PlaySwitchData> alive = this; // a callback may drop the record
    const std::vector<Callback> callbacks = mCallbacks;
    for (const Callback& callback : callbacks) {
        const auto isSame = [&](const Callback& other) { return other.handle == callback.handle; };
        if (std::any_of(mCallbacks.begin(), mCallbacks.end(), isSame)) callback.function(mId, value, callback.userData);
    }
}

bool PlaySwitchData::forceValue(bool value) {
    const bool readOnly = std::exchange(mReadOnly, false);
    const bool before = setValue(value);
    mReadOnly = readOnly;
    return before;
}

bool PlaySwitchData::setExternalValue(bool value) {
    mOldValue = mValue;
    const bool waiting = mType == ExternallyDriven && mExternalValueSet;
    mValue = waiting ? mExternalValue : value;
    if (waiting) resetExternalValue();
    return mOldValue;
}

void PlaySwitchData::resetExternalValue() {
    if (mType != ExternallyDriven) return;
    mExternalValue = false;
    mExternalValueSet = false;
}

void PlaySwitchData::initValue(bool value) {
    mValue = mOldValue = value;
    mExternalValue = mExternalValueSet = false;
}

void PlaySwitchData::reset() {
    if (mNotes) ++mNotes->writes;
    initValue(mSwitchData && mSwitchData->getInitialValue());
    mRequestPending = mRequestedValue = false;
    mRequestDelay = mRequestElapsed = 0;
}

PlaySwitchData::EnumState PlaySwitchData::isState() const {
    if (mValue == mOldValue) return Unchanged;
    return mValue ? TurnedOn : TurnedOff;
}

void PlaySwitchData::requestValue(bool value, float delay) {
    mRequestPending = true;
    if (mNotes) mNotes->hasRequests = true;
    mRequestedValue = value;
    mRequestDelay = delay;
    mRequestElapsed = 0;
}

void PlaySwitchData::update(float dt) {
    if (!mRequestPending) return;
    if (mRequestElapsed < mRequestDelay) { // tested before adding: a delay of 0 ends in the next update
        mRequestElapsed += dt;
        return;
    }
    mRequestPending = false; // first, as a callback may ask for another write
    setValue(mRequestedValue);
}

int PlaySwitchData::registerChangeCallback(ChangeCallback callback, void* userData) {
    mCallbacks.push_back({std::move(callback), userData, mNextCallbackHandle});
    return mNextCallbackHandle++;
}

void PlaySwitchData::unregisterChangeCallback(int handle) {
    std::erase_if(mCallbacks, [handle](const Callback& callback) { return callback.handle == handle; });
}

} // namespace norv::data
