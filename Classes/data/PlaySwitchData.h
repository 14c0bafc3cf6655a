#pragma once

#include "data/PlayValueData.h"
#include "data/SwitchVariableData.h"

#include <functional>
#include <vector>

namespace norv::data {

// A live switch of the game or of one object.
class PlaySwitchData : public PlayValueData<bool, PlaySwitchData> {
public:
    enum EnumState : int { TurnedOn = 0, TurnedOff = 1, Unchanged = 2 }; // by the last write
    using ChangeCallback = std::function<void(int id, bool value, void* userData)>;

    static PlaySwitchData* create(SwitchData* definition);
    static PlaySwitchData* create(const json::Value& entry); // from a save; without definition
    virtual bool init(SwitchData* definition);
    virtual bool init(const json::Value& entry);

    bool setValue(bool value); // returns the value before; refused when read-only
    void reset();              // to the definition's value; without callbacks
    EnumState isState() const;

    // Callbacks run inside setValue when the value changes, in the order of registration. They may register and
    // unregister callbacks: added ones wait for the next change, removed ones don't run any more.
    int registerChangeCallback(ChangeCallback callback, void* userData);
    void unregisterChangeCallback(int handle);

    // For save slots. Loading keeps definition and callbacks, and calls none.
    SavedValue<bool> save() const { return saveWith(getSwitchData()); }
    void load(const SavedValue<bool>& saved) { restore(saved); }
    json::Value json(json::Allocator& allocator) const;

    NORV_REF(data::SwitchData, SwitchData) // the definition, or null

    // --- only for plug-ins: no part of the program calls these ---
    void initValue(bool value) { startWith(value); } // without callbacks

private:
    struct Callback {
        ChangeCallback function;
        void* userData;
        int handle;
    };
    void notify(bool value);

    std::vector<Callback> mCallbacks; // by handle
    int mNextCallbackHandle = 0;
};

} // namespace norv::data
