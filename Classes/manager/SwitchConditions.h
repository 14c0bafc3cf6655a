#pragma once

namespace norv::data {
class SwitchVariableConditionData;
}

// Whether a switch or variable meets the condition. When the condition names several instances, one of them is enough.
bool holds(const norv::data::SwitchVariableConditionData* condition);
