#pragma once

#include <optional>

// How commands, courses, portals and tiles give values to variables.
namespace norv::data {

// What the variable holds after an assignment (SwitchVariableAssignData::Assign and so on); nothing for an unknown
// operator. Without a result, as after a division by 0, it holds not-a-number.
std::optional<double> assignedValue(int assignOperator, double value, double operand);

// Any whole number from one to the other, the bounds included, whichever is the greater one.
double randomBetween(int a, int b);

} // namespace norv::data
