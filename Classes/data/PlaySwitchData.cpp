#include "data/PlaySwitchData.h"

#include "data/SavedPlay.h"

#include <algorithm>

namespace norv::data {

PlaySwitchData* PlaySwitchData::create(data::SwitchData* definition) {
    return createRecord<PlaySwitchData>(definition);
}
PlaySwitchData* PlaySwitchData::create(const json::Value& entry) { return createRecord<PlaySwitchData>(entry); }

bool PlaySwitchData::init(data::SwitchData* definition) {
    mId = definition->getId();
    mSwitchData = definition;
    startWith(definition->getInitialValue());
    return true;
}

bool PlaySwitchData::init(const json::Value& entry) {
    load(read<SavedValue<bool>>(entry));
    return true;
}

json::Value PlaySwitchData::json(json::Allocator& allocator) const { return write(save(), allocator); }

bool PlaySwitchData::setValue(bool value) {
    const bool before = getValue();
    if (mReadOnly) return before;
    store(value);
    if (value != before && !mCallbacks.empty()) notify(value);
    return before;
}

void PlaySwitchData::notify(bool value) {
    const cocos2d::RefPtr<PlaySwitchData> alive = this; // a callback may drop the record
    const int end = mNextCallbackHandle;
    for (int next = 0;;) {
        const auto found = std::find_if(mCallbacks.begin(), mCallbacks.end(),
                                        [next](const Callback& callback) { return callback.handle >= next; });
        if (found == mCallbacks.end() || found->handle >= end) return;
        const Callback callback = *found; // the callback may unregister itself
        callback.function(mId, value, callback.userData);
        next = callback.handle + 1;
    }
}

void PlaySwitchData::reset() { resetTo(mSwitchData && mSwitchData->getInitialValue()); }

PlaySwitchData::EnumState PlaySwitchData::isState() const {
    if (!checkChangeValue()) return Unchanged;
    return getValue() ? TurnedOn : TurnedOff;
}

int PlaySwitchData::registerChangeCallback(ChangeCallback callback, void* userData) {
    mCallbacks.push_back({std::move(callback), userData, mNextCallbackHandle});
    return mNextCallbackHandle++;
}

void PlaySwitchData::unregisterChangeCallback(int handle) {
    std::erase_if(mCallbacks, [handle](const Callback& callback) { return callback.handle == handle; });
}

} // namespace norv::data
