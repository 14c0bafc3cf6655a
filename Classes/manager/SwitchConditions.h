#pragma once

namespace norv::data {
class SwitchVariableConditionData;
}

// Whether a switch or variable is as the condition says; when it names several instances, one of them is enough.
bool holds(const norv::data::SwitchVariableConditionData* condition);
