#pragma once

#include "data/PlayNotes.h"
#include "data/SwitchVariableData.h"

#include <functional>
#include <vector>

namespace norv::data {

// A live switch of the game or of one object.
//
// Its old value is the one before the last write, whenever that was. A switch whose owner drives it (ExternallyDriven)
// is written with setExternalValue; a value that others gave it with setValue in between wins once.
class PlaySwitchData : public cocos2d::Ref {
public:
    enum EnumType : int { Ordinary = 0, ExternallyDriven = 1 };
    enum EnumState : int { TurnedOn = 0, TurnedOff = 1, Unchanged = 2 }; // by the last write
    using ChangeCallback = std::function<void(int id, bool value, void* userData)>;

    static PlaySwitchData* create(SwitchData* definition);
    static PlaySwitchData* create(const json::Value& entry); // from a save; without definition
    virtual bool init(SwitchData* definition);
    virtual bool init(const json::Value& entry);

    bool getValue() const { return mValue; }
    bool getOldValue() const { return mOldValue; }
    bool setValue(bool value);         // the value before; refused when read-only
    bool forceValue(bool value);       // setValue that a read-only switch takes too
    bool setExternalValue(bool value); // the value before; runs no callbacks
    void resetExternalValue();
    void initValue(bool value); // without callbacks
    void reset();               // to the definition's value; without callbacks
    bool checkChangeValue() const { return mValue != mOldValue; }
    EnumState isState() const;

    void requestValue(bool value, float delay); // seconds; a second request replaces the first
    bool isRequestPending() const { return mRequestPending; }
    void setNotes(PlayNotes* notes) { mNotes = notes; } // of its record; not retained, may be null
    void update(float dt);

    // Callbacks run inside setValue when the value changes, in the order of registration. They may register and
    // unregister others: those added wait for the next change, those removed don't run any more.
    int registerChangeCallback(ChangeCallback callback, void* userData);
    void unregisterChangeCallback(int handle);

    json::Value json(json::Allocator& allocator) const;

private:
    bool mValue = false; // in front: asked for every frame
    bool mOldValue = false;

    NORV_FIELD(unsigned int, Id, 0)
    NORV_FIELD(EnumType, Type, Ordinary)
    NORV_FIELD(bool, ReadOnly, false)
    NORV_REF(data::SwitchData, SwitchData) // the definition, or null

private:
    struct Callback {
        ChangeCallback function;
        void* userData;
        int handle;
    };
    void notify(bool value);
    bool mExternalValue = false;
    bool mExternalValueSet = false; // waits for the owner's next write
    bool mRequestPending = false;
    bool mRequestedValue = false;
    float mRequestDelay = 0;
    float mRequestElapsed = 0;
    PlayNotes* mNotes = nullptr;
    std::vector<Callback> mCallbacks;
    int mNextCallbackHandle = 0;
};

} // namespace norv::data
