#include "data/PlayVariableData.h"

#include "base/Numbers.h"
#include "data/RunningGame.h"
#include "data/SavedPlay.h"
#include "data/SwitchVariableAssignData.h"
#include "data/SystemIds.h"

#include <utility>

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

bool PlayVariableData::init(const json::Value& entry) {
    load(read<SavedValue<double>>(entry));
    return true;
}

void PlayVariableData::load(const SavedValue<double>& saved) {
    restore(saved);
    mValueFirst = saved.value;
    mValueSet = false;
}

json::Value PlayVariableData::json(json::Allocator& allocator) const { return write(save(), allocator); }

int PlayVariableData::getIntValue() const { return cocos2d::truncateToInt(getValue()); }

double PlayVariableData::setValue(double value) {
    const double before = getValue();
    if (mReadOnly) return before;
    store(value);
    mIsAdded = false;
    noteFirstValue();
    if (norv::Object* object = mId == ObjectVariableFixedAnimationFrame ? getObject() : nullptr) {
        RunningGame::get().updateFixedFrame(object, cocos2d::truncateToInt(value, -1)); // -1: plays on
    }
    return before;
}

void PlayVariableData::setAssigned(int assignOperator, double value) {
    const bool isSum =
        assignOperator == SwitchVariableAssignData::Add || assignOperator == SwitchVariableAssignData::Subtract;
    const bool isPlace = mId == ObjectVariableX || mId == ObjectVariableY;
    const bool isAdded = isSum && isPlace && (mIsAdded || !isExternalValue()); // else from a place set before
    const double added = value - getValue() + (mIsAdded ? mExternalValue : 0);
    setValue(value);
    if (!isAdded || !isExternalValue()) return;
    mExternalValue = added;
    mIsAdded = true;
}

double PlayVariableData::setExternalValue(double value) {
    if (std::exchange(mIsAdded, false)) mExternalValue += value;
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
