#include "data/PlayVariableData.h"

#include "base/Numbers.h"
#include "data/Json.h"
#include "data/RunningGame.h"
#include "data/SystemIds.h"

#include <cmath>
#include <limits>

namespace norv::data {

PlayVariableData* PlayVariableData::create(data::VariableData* definition) {
    return createRecord<PlayVariableData>(definition);
}
PlayVariableData* PlayVariableData::create(const json::Value& entry) { return createRecord<PlayVariableData>(entry); }

bool PlayVariableData::init(data::VariableData* definition) {
    mId = definition->getId();
    mVariableData = definition;
    mValue = mOldValue = mValueFirst = definition->getInitialValue();
    return true;
}

// Divisions by zero and failed scripts leave numbers in variables that JSON has no notation for: they are saved as null
// and come back as not-a-number.
bool PlayVariableData::init(const json::Value& entry) {
    mId = json::getInt(entry, "id");
    mType = static_cast<EnumType>(json::getInt(entry, "type"));
    mReadOnly = json::getBool(entry, "readOnly");
    const json::Value* value = json::find(entry, "value");
    mValue = value && value->IsNull() ? std::numeric_limits<double>::quiet_NaN() : json::getDouble(entry, "value");
    mOldValue = mValueFirst = mValue;
    return true;
}

json::Value PlayVariableData::json(json::Allocator& allocator) const {
    const double value = mVariableData && !mVariableData->getToBeSaved() ? mVariableData->getInitialValue() : mValue;
    json::Value entry(rapidjson::kObjectType);
    entry.AddMember("id", mId, allocator);
    entry.AddMember("value", std::isfinite(value) ? json::Value(value) : json::Value(), allocator);
    if (mVariableData && mType == ExternallyDriven) entry.AddMember("type", static_cast<int>(mType), allocator);
    if (mVariableData && mReadOnly) entry.AddMember("readOnly", true, allocator);
    return entry;
}

int PlayVariableData::getIntValue() const { return cocos2d::truncateToInt(mValue); }

double PlayVariableData::setValue(double value) {
    if (mReadOnly) return mValue;
    if (mNotes) ++mNotes->writes;
    const double before = mValue;
    mOldValue = before;
    mValue = value;
    if (mType == ExternallyDriven) {
        mExternalValue = value;
        mExternalValueSet = true;
    }
    if (!mValueSet) mValueFirst = value;
    mValueSet = true;
    if (mId == ObjectVariableFixedAnimationFrame && mObject) {
        RunningGame::get().updateFixedFrame(mObject, cocos2d::truncateToInt(value, -1)); // -1: plays on
    }
    return before;
}

double PlayVariableData::setExternalValue(double value) {
    mOldValue = mValue;
    const bool waiting = mType == ExternallyDriven && mExternalValueSet;
    mValue = waiting ? mExternalValue : value;
    if (waiting) resetExternalValue();
    if (!mValueSet) mValueFirst = mValue;
    mValueSet = true;
    return mOldValue;
}

double PlayVariableData::forceValue(double value) {
    const bool readOnly = std::exchange(mReadOnly, false);
    const double before = setValue(value);
    mReadOnly = readOnly;
    return before;
}

void PlayVariableData::resetExternalValue() {
    if (mType != ExternallyDriven) return;
    mExternalValue = 0;
    mExternalValueSet = false;
}

void PlayVariableData::reset() {
    if (mNotes) ++mNotes->writes;
    if (mReadOnly && (mId == ObjectVariableInstanceId || mId == ObjectVariableSingleInstanceId)) {
        mValue = mValueFirst;
    } else {
        mValue = mVariableData ? mVariableData->getInitialValue() : 0;
    }
    mOldValue = mValue;
    mExternalValue = mRequestedValue = 0;
    mExternalValueSet = mRequestPending = false;
    mRequestDelay = mRequestElapsed = 0;
}

void PlayVariableData::requestValue(double value, float delay) {
    mRequestPending = true;
    if (mNotes) mNotes->hasRequests = true;
    mRequestedValue = value;
    mRequestDelay = delay;
    mRequestElapsed = 0;
}

void PlayVariableData::update(float dt) {
    if (!mRequestPending) return;
    if (mRequestElapsed < mRequestDelay) { // tested before adding: a delay of 0 ends in the next update
        mRequestElapsed += dt;
        return;
    }
    mRequestPending = false;
    setValue(mRequestedValue);
}

} // namespace norv::data
