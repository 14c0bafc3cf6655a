#pragma once

#include "data/RecordFields.h"

namespace norv::data {

// An assignment to one switch or one variable, named as in SwitchVariableConditionData.
class SwitchVariableAssignData : public cocos2d::Ref {
public:
    enum EnumSwitchAssignValue : int { On = 0, Off = 1, Toggle = 2, Keep = 3 };
    enum EnumVariableAssignValueType : int { Constant = 0, Variable = 1, Random = 2, Script = 3 };
    enum EnumVariavleAssignValue : int { Assign = 0, Add = 1, Subtract = 2, Multiply = 3, Divide = 4, Remainder = 5 };

    static SwitchVariableAssignData* create(const json::Value& json) {
        return createRecord<SwitchVariableAssignData>(json);
    }
    virtual bool init(const json::Value& json);
    static FieldTable getFields();

    NORV_FIELD(bool, Swtch, false) // a switch; else a variable
    NORV_FIELD(int, SwitchId, 0)
    NORV_FIELD(int, SwitchObjectId, 0)
    NORV_FIELD(int, SwitchQualifierId, 0)
    NORV_FIELD(EnumSwitchAssignValue, SwitchValue, Keep)
    NORV_FIELD(int, VariableId, 0)
    NORV_FIELD(int, VariableObjectId, 0)
    NORV_FIELD(int, VariableQualifierId, 0)
    NORV_FIELD(EnumVariableAssignValueType, VariableAssignValueType, Constant)
    NORV_FIELD(EnumVariavleAssignValue, VariableAssignOperator, Add)
    NORV_FIELD(double, AssignValue, 0)
    NORV_FIELD(int, AssignVariableId, 0)
    NORV_FIELD(int, AssignVariableObjectId, 0)
    NORV_FIELD(int, AssignVariableQualifierId, 0)
    NORV_FIELD(int, RandomMin, 0) // both bounds can come out
    NORV_FIELD(int, RandomMax, 0)
    NORV_TEXT(AssignScript)
};

} // namespace norv::data
