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
    mValueFirst = definition->getInitialValue();
    startWith(mValueFirst);
    return true;
}

// Divisions by zero and failed scripts leave numbers in variables that JSON has no notation for: they are saved as null
// and come back as not-a-number.
bool PlayVariableData::init(const json::Value& entry) {
    mId = json::getInt(entry, "id");
    mType = static_cast<EnumType>(json::getInt(entry, "type"));
    mReadOnly = json::getBool(entry, "readOnly");
    const json::Value* value = json::find(entry, "value");
    mValueFirst = value && value->IsNull() ? std::numeric_limits<double>::quiet_NaN() : json::getDouble(entry, "value");
    startWith(mValueFirst);
    return true;
}

json::Value PlayVariableData::json(json::Allocator& allocator) const {
    const bool saved = !mVariableData || mVariableData->getToBeSaved();
    const double value = saved ? getValue() : mVariableData->getInitialValue();
    json::Value entry(rapidjson::kObjectType);
    entry.AddMember("id", mId, allocator);
    entry.AddMember("value", std::isfinite(value) ? json::Value(value) : json::Value(), allocator);
    if (mVariableData && mType == ExternallyDriven) entry.AddMember("type", static_cast<int>(mType), allocator);
    if (mVariableData && mReadOnly) entry.AddMember("readOnly", true, allocator);
    return entry;
}

int PlayVariableData::getIntValue() const { return cocos2d::truncateToInt(getValue()); }

double PlayVariableData::setValue(double value) {
    const double before = getValue();
    if (mReadOnly) return before;
    store(value);
    noteFirstValue();
    if (norv::Object* object = mId == ObjectVariableFixedAnimationFrame ? getObject() : nullptr) {
        RunningGame::get().updateFixedFrame(object, cocos2d::truncateToInt(value, -1)); // -1: plays on
    }
    return before;
}

double PlayVariableData::setExternalValue(double value) {
    const double before = PlayValueData::setExternalValue(value);
    noteFirstValue();
    return before;
}

void PlayVariableData::reset() {
    if (mReadOnly && (mId == ObjectVariableInstanceId || mId == ObjectVariableSingleInstanceId)) {
        resetTo(mValueFirst);
    } else {
        resetTo(mVariableData ? mVariableData->getInitialValue() : 0);
    }
}

} // namespace norv::data
