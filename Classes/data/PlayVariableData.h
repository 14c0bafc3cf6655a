#pragma once

#include "data/PlayNotes.h"
#include "data/SwitchVariableData.h"

namespace norv {
class Object;
}

namespace norv::data {

// A live variable of the game or of one object. Old value and external values work as those of a switch.
class PlayVariableData : public cocos2d::Ref {
public:
    enum EnumType : int { Ordinary = 0, ExternallyDriven = 1 };

    static PlayVariableData* create(VariableData* definition);
    static PlayVariableData* create(const json::Value& entry); // from a save; without definition
    virtual bool init(VariableData* definition);
    virtual bool init(const json::Value& entry);

    double getValue() const { return mValue; }
    int getIntValue() const; // cut towards zero; 0 for what no int can hold
    double getOldValue() const { return mOldValue; }
    double getExternalValue() const { return mExternalValue; }
    double setValue(double value);         // the value before; refused when read-only
    double setExternalValue(double value); // the value before
    double forceValue(double value);       // setValue that a read-only variable takes too
    void resetExternalValue();
    void reset(); // to the definition's value; a read-only instance id to the first one it was given
    bool isExternalValue() const { return mExternalValueSet; }
    bool isSetValue() const { return mValueSet; } // written since it was made
    bool checkChangeValue() const { return !(mValue == mOldValue); }

    void requestValue(double value, float delay); // seconds; a second request replaces the first
    bool isRequestPending() const { return mRequestPending; }
    void setNotes(PlayNotes* notes) { mNotes = notes; } // of its record; not retained, may be null
    void update(float dt);

    json::Value json(json::Allocator& allocator) const;

private:
    // What objects use every frame stands together.
    bool mExternalValueSet = false; // waits for the owner's next write
    bool mValueSet = false;
    double mValue = 0;
    double mOldValue = 0;

    NORV_FIELD(EnumType, Type, Ordinary)
    NORV_FIELD(unsigned int, Id, 0)
    NORV_FIELD(bool, ReadOnly, false)
    NORV_REF(data::VariableData, VariableData) // the definition, or null
    NORV_FIELD(norv::Object*, Object, nullptr) // whose variable this is; not retained
    NORV_FIELD(double, ValueFirst, 0)          // the first value written, until then the definition's

private:
    double mExternalValue = 0;
    double mRequestedValue = 0;
    float mRequestDelay = 0;
    float mRequestElapsed = 0;
    bool mRequestPending = false;
    PlayNotes* mNotes = nullptr;
};

} // namespace norv::data
