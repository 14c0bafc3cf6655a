#pragma once

#include "base/LineMemory.h"
#include "data/LiveValues.h"
#include "data/PlayNotes.h"
#include "data/RecordFields.h"
#include "data/SystemIds.h"

#include <type_traits>
#include <utility>

namespace norv::data {

// What a save slot holds of one switch or variable. Its table is in data/SavedPlay.h.
template<class T>
struct SavedValue {
    unsigned int id = 0;
    T value{};
    int type = 0;
    bool readOnly = false;
    bool operator==(const SavedValue&) const = default;
};

// The common part of live switches and variables; Data is one of these two classes.
//
// The old value is the value before the last write, whenever that was. The owner of a driven value (ExternallyDriven),
// such as an object's position, writes it with setExternalValue. A value that other code has given with setValue in
// between wins once over the owner's.
template<class T, class Data>
class PlayValueData : public cocos2d::Ref, public cocos2d::InLineMemory {
public:
    enum EnumType : int { Ordinary = 0, ExternallyDriven = 1 };

    // All writes return the value before.
    T forceValue(T value); // like setValue, but also writes read-only values
    T setExternalValue(T value);
    void resetExternalValue();
    void requestValue(T value, float delay); // seconds; a second request replaces the first
    void update(float dt);

    T getValue() const { return mValue->value; }
    T getOldValue() const { return mValue->old; }
    bool checkChangeValue() const { return !(getValue() == getOldValue()); } // not-a-number always counts as a change
    bool isExternalValue() const { return mExternalValueSet; }
    bool isRequestPending() const { return mRequestPending; }
    // The value that a delayed write leaves. Saves and other objects take it over, because the write stays behind.
    T getLastingValue() const { return mRequestPending ? mRequestedValue : getValue(); }
    void setNotes(PlayNotes* notes) { // the notes of its record; not retained, may be null
        mNotes = notes;
        noteValue(getValue());
    }
    void setPlace(PlayValue<T>* place) { // where the value stands from now on; null: in this object
        if (!place) place = &mOwnValue;
        *place = *mValue;
        mValue = place;
    }
    void joinPlace(PlayValue<T>* place) { mValue = place; } // takes over the value that stands there

    // --- only for plug-ins: no part of the program calls these ---
    T getExternalValue() const { return mExternalValue; }

protected:
    void store(T value); // the part of setValue that both classes share
    void startWith(T value);
    void resetTo(T value) { // drops a delayed write as well
        startWith(value);
        mRequestPending = false;
    }
    template<class Definition>
    SavedValue<T> saveWith(const Definition* definition) const;
    void restore(const SavedValue<T>& saved);

private:
    void noteValue(T before);
    void noteWrite() {
        if (!mNotes) return;
        if constexpr (std::is_same_v<T, bool>) {
            mNotes->hasNewSwitches = true;
        } else if (mValue != &mOwnValue || mId == ObjectVariableFixedAnimationFrame) {
            mNotes->hasNewVariables = true;
        }
    }

    // These members are used in every frame, so they stand together.
    bool mExternalValueSet = false; // the value waits for the owner's next write
    bool mRequestPending = false;

protected:
    bool mValueSet = false; // written since it was made
    T mExternalValue{};

private:
    PlayValue<T>* mValue = &mOwnValue;
    PlayValue<T> mOwnValue;

    NORV_FIELD(EnumType, Type, Ordinary)
    NORV_FIELD(unsigned int, Id, 0)
    NORV_FIELD(bool, ReadOnly, false)

private:
    PlayNotes* mNotes = nullptr;
    T mRequestedValue{};
    float mRequestDelay = 0;
    float mRequestElapsed = 0;
};

// A value that isn't to be saved goes into the slot as its initial value.
template<class T, class Data>
template<class Definition>
SavedValue<T> PlayValueData<T, Data>::saveWith(const Definition* definition) const {
    if (!definition) return {mId, getLastingValue()};
    return {mId, definition->getToBeSaved() ? getLastingValue() : definition->getInitialValue(), mType, mReadOnly};
}

template<class T, class Data>
void PlayValueData<T, Data>::restore(const SavedValue<T>& saved) {
    mId = saved.id;
    mType = saved.type == ExternallyDriven ? ExternallyDriven : Ordinary;
    mReadOnly = saved.readOnly;
    resetTo(saved.value);
}

template<class T, class Data>
T PlayValueData<T, Data>::forceValue(T value) {
    const bool readOnly = std::exchange(mReadOnly, false);
    const T before = static_cast<Data*>(this)->setValue(value);
    mReadOnly = readOnly;
    return before;
}

template<class T, class Data>
T PlayValueData<T, Data>::setExternalValue(T value) {
    const bool waiting = mType == ExternallyDriven && mExternalValueSet;
    const T before = getValue();
    mValue->write(waiting ? mExternalValue : value);
    noteValue(before);
    if (waiting) resetExternalValue();
    return mValue->old;
}

template<class T, class Data>
void PlayValueData<T, Data>::resetExternalValue() {
    if (mType != ExternallyDriven) return;
    mExternalValue = T();
    mExternalValueSet = false;
}

template<class T, class Data>
void PlayValueData<T, Data>::requestValue(T value, float delay) {
    mRequestPending = true;
    if (mNotes) mNotes->hasRequests = true;
    mRequestedValue = value;
    mRequestDelay = delay;
    mRequestElapsed = 0;
}

template<class T, class Data>
void PlayValueData<T, Data>::update(float dt) {
    if (!mRequestPending) return;
    if (mRequestElapsed < mRequestDelay) { // tested before adding: a delay of 0 ends in the next update
        mRequestElapsed += dt;
        return;
    }
    mRequestPending = false; // comes first, as a callback may request another write
    static_cast<Data*>(this)->setValue(mRequestedValue);
}

template<class T, class Data>
void PlayValueData<T, Data>::noteValue(T before) {
    if constexpr (std::is_same_v<T, bool>) {
        if (mNotes && mId < PlayNotes::switchCount)
            mNotes->switches = (mNotes->switches & ~(1u << mId)) | unsigned(getValue()) << mId;
    } else {
        if (mId == ObjectVariableDisplayPriority && before != getValue()) ++PlayNotes::priorityChanges;
    }
}

template<class T, class Data>
void PlayValueData<T, Data>::store(T value) {
    noteWrite();
    const T before = getValue();
    mValue->write(value);
    noteValue(before);
    if (mType != ExternallyDriven) return;
    mExternalValue = value;
    mExternalValueSet = true;
}

template<class T, class Data>
void PlayValueData<T, Data>::startWith(T value) {
    noteWrite();
    const T before = getValue();
    *mValue = {value, value};
    noteValue(before);
    mExternalValue = T();
    mExternalValueSet = false;
}

} // namespace norv::data
