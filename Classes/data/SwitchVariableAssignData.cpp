#include "data/SwitchVariableAssignData.h"

namespace norv::data {

namespace {

const Field fields[] = {
    field<&SwitchVariableAssignData::mSwtch>("swtch", required),
    field<&SwitchVariableAssignData::mSwitchId>("switchId", required),
    field<&SwitchVariableAssignData::mSwitchObjectId>("switchObjectId", required),
    field<&SwitchVariableAssignData::mSwitchQualifierId>("switchQualifierId", required),
    field<&SwitchVariableAssignData::mSwitchValue>("switchValue", required),
    field<&SwitchVariableAssignData::mVariableId>("variableId", required),
    field<&SwitchVariableAssignData::mVariableObjectId>("variableObjectId", required),
    field<&SwitchVariableAssignData::mVariableQualifierId>("variableQualifierId", required),
    field<&SwitchVariableAssignData::mVariableAssignValueType>("variableAssignValueType", required),
    field<&SwitchVariableAssignData::mVariableAssignOperator>("variableAssignOperator", required),
    field<&SwitchVariableAssignData::mAssignValue>("assignValue", required),
    field<&SwitchVariableAssignData::mAssignVariableId>("assignVariableId", required),
    field<&SwitchVariableAssignData::mAssignVariableObjectId>("assignVariableObjectId", required),
    field<&SwitchVariableAssignData::mAssignVariableQualifierId>("assignVariableQualifierId", required),
    field<&SwitchVariableAssignData::mRandomMin>("randomMin", required),
    field<&SwitchVariableAssignData::mRandomMax>("randomMax", required),
    field<&SwitchVariableAssignData::mAssignScript>("assignScript", required),
};

} // namespace

FieldTable SwitchVariableAssignData::getFields() { return fields; }
bool SwitchVariableAssignData::init(const json::Value& json) { return readAllFields(this, fields, json); }

} // namespace norv::data
