#include "data/SwitchVariableConditionData.h"

namespace norv::data {

namespace {

const Field fields[] = {
    field<&SwitchVariableConditionData::mSwtch>("swtch", required),
    field<&SwitchVariableConditionData::mSwitchObjectId>("switchObjectId", required),
    field<&SwitchVariableConditionData::mSwitchQualifierId>("switchQualifierId", required),
    field<&SwitchVariableConditionData::mSwitchId>("switchId", required),
    field<&SwitchVariableConditionData::mSwitchValue>("switchValue", required),
    field<&SwitchVariableConditionData::mVariableObjectId>("variableObjectId", required),
    field<&SwitchVariableConditionData::mVariableQualifierId>("variableQualifierId", required),
    field<&SwitchVariableConditionData::mVariableId>("variableId", required),
    field<&SwitchVariableConditionData::mCompareOperator>("compareOperator", required),
    field<&SwitchVariableConditionData::mCompareValueType>("compareValueType", required),
    field<&SwitchVariableConditionData::mComparedValue>("comparedValue", required),
    field<&SwitchVariableConditionData::mComparedVariableObjectId>("comparedVariableObjectId", required),
    field<&SwitchVariableConditionData::mComparedVariableQualifierId>("comparedVariableQualifierId", required),
    field<&SwitchVariableConditionData::mComparedVariableId>("comparedVariableId", required),
};

} // namespace

FieldTable SwitchVariableConditionData::getFields() { return fields; }
bool SwitchVariableConditionData::init(const json::Value& json) { return readAllFields(this, fields, json); }

} // namespace norv::data
