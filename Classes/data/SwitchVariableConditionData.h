#pragma once

#include "data/RecordFields.h"

namespace norv::data {

// A condition on one switch or one variable.
//
// Everywhere in the project the triple object, qualifier, id names a switch or variable. Object 0: the common ones.
// Else the qualifier says which instances of the object: -1 the single one, -2 all, else the one with that instance id.
// For tiles, -2 is the object that overlaps the tile.
class SwitchVariableConditionData : public cocos2d::Ref {
public:
    enum EnumSwitchValueType : int { On = 0, Off = 1, TurnedOn = 2, TurnedOff = 3 };
    enum EnumCompareOperator : int {
        Less = 0,
        LessOrEqual = 1,
        Equal = 2,
        GreaterOrEqual = 3,
        Greater = 4,
        NotEqual = 5
    };
    enum EnumCompareValueType : int { Constant = 0, Variable = 1, NotANumber = 2 };

    static SwitchVariableConditionData* create(const json::Value& json) {
        return createRecord<SwitchVariableConditionData>(json);
    }
    virtual bool init(const json::Value& json);
    static FieldTable getFields();

    NORV_FIELD(bool, Swtch, false) // a switch; else a variable
    NORV_FIELD(int, SwitchObjectId, 0)
    NORV_FIELD(int, SwitchQualifierId, 0)
    NORV_FIELD(int, SwitchId, 0)
    NORV_FIELD(EnumSwitchValueType, SwitchValue, On)
    NORV_FIELD(int, VariableObjectId, 0)
    NORV_FIELD(int, VariableQualifierId, 0)
    NORV_FIELD(int, VariableId, 0)
    NORV_FIELD(EnumCompareOperator, CompareOperator, Equal) // the variable stands on the left
    NORV_FIELD(EnumCompareValueType, CompareValueType, Constant)
    NORV_FIELD(double, ComparedValue, 0)
    NORV_FIELD(int, ComparedVariableObjectId, 0)
    NORV_FIELD(int, ComparedVariableQualifierId, 0)
    NORV_FIELD(int, ComparedVariableId, 0)
};

} // namespace norv::data
