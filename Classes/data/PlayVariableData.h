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

    int getIntValue() const;       // cut towards zero; 0 for what no int can hold
    double setValue(double value); // the value before; refused when read-only
    // The result of an assignment (SwitchVariableAssignData::Assign and so on). A sum for an object's X or Y counts
    // from where the object stands when it takes effect, or the object would lose its own step.
    void setAssigned(int assignOperator, double value);
    bool isAdded() const { return mIsAdded; } // by such a sum, which hasn't taken effect yet
    double setExternalValue(double value);
    void reset(); // to the definition's value; a read-only instance id to the first one it was given
    bool isSetValue() const { return mValueSet; }             // written since it was made
    norv::Object* getObject() const { return mObject.get(); } // whose variable this is
    void setObject(const norv::Object* object) { mObject = object; }

    // For save slots. Loading keeps the definition, and whose variable it is.
    SavedValue<double> save() const { return saveWith(getVariableData()); }
    void load(const SavedValue<double>& saved);
    json::Value json(json::Allocator& allocator) const;

    NORV_REF(data::VariableData, VariableData) // the definition, or null
    NORV_FIELD(double, ValueFirst, 0)          // the first value written, until then the definition's

private:
    void noteFirstValue() {
        if (!mValueSet) mValueFirst = getValue();
        mValueSet = true;
    }
    bool mIsAdded = false; // to the owner's next value; the external value holds how much
    ObjectRef mObject;
};

} // namespace norv::data
