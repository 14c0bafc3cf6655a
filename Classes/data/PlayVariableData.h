#pragma once

#include "data/PlayValueData.h"
#include "data/SwitchVariableData.h"
#include "Lib/object/ObjectRef.h"

namespace norv::data {

// A live variable of the game or of one object.
class PlayVariableData : public PlayValueData<double, PlayVariableData> {
public:
    static PlayVariableData* create(VariableData* definition);
    static PlayVariableData* create(const json::Value& entry); // from a save; without definition
    virtual bool init(VariableData* definition);
    virtual bool init(const json::Value& entry);

    int getIntValue() const;       // cut towards zero; 0 for a value outside the range of int
    double setValue(double value); // returns the value before; refused when read-only
    // Sets the result of an assignment (SwitchVariableAssignData::Assign and so on). A sum for an object's X or Y
    // counts from the object's place when the sum takes effect. Otherwise the object would lose its own step.
    void setAssigned(int assignOperator, double value);
    bool isAdded() const { return mIsAdded; } // a sum waits to take effect
    double setExternalValue(double value);
    void reset(); // to the definition's value; a read-only instance id to its first value
    norv::Object* getObject() const { return mObject.get(); } // the object that has this variable
    void setObject(const norv::Object* object) { mObject = object; }

    // For save slots. Loading keeps the definition and the object.
    SavedValue<double> save() const { return saveWith(getVariableData()); }
    void load(const SavedValue<double>& saved);
    json::Value json(json::Allocator& allocator) const;

    NORV_REF(data::VariableData, VariableData) // the definition, or null
    NORV_FIELD(double, ValueFirst, 0)          // the first value written, until then the definition's

    // --- only for plug-ins: no part of the program calls these ---
    bool isSetValue() const { return mValueSet; } // written since it was made

private:
    void noteFirstValue() {
        if (!mValueSet) mValueFirst = getValue();
        mValueSet = true;
    }
    bool mIsAdded = false; // the external value is a sum's addend for the owner's next value
    ObjectRef mObject;
};

} // namespace norv::data
