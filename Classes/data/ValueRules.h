#pragma once

#include <optional>

// The meaning of conditions on switches and variables, and of changes to them. It is the same for objects' programs,
// tiles, courses, portals and links between scenes.
namespace norv {

// Special numbers in place of an object's definition, whose ids begin with 1. Not every record knows all of them.
enum ObjectReference : int {
    commonValues = 0, // the game's own switches and variables, which belong to no object
    noObject = -1,
    ownerItself = -2, // the object that runs the program
    anyOther = -3,
    childrenOfOwner = -4,
    lockedByOwner = -5,
    objectsAtTile = -6,
    parentOfOwner = -7
};

namespace data {

class PlaySwitchData;

// Whether a switch is as the condition says (SwitchVariableConditionData::On and so on); false for a missing switch.
// Empty for an unknown condition, which some records take as met.
std::optional<bool> holds(int condition, bool value, int state);
std::optional<bool> holds(int condition, const PlaySwitchData* data);

// Whether two numbers are as a SwitchVariableConditionData::EnumCompareOperator says. Values that differ by no more
// than the tolerance are equal. Not-a-number equals itself and has no place among the numbers.
bool compares(int compareOperator, double value, double other, double tolerance = 0);

// The variable's value after an assignment (SwitchVariableAssignData::Assign and so on); empty for an unknown operator.
// An assignment without result, such as a division by 0, gives not-a-number.
std::optional<double> assignedValue(int assignOperator, double value, double operand);

// Any whole number between the two, bounds included, in whichever order they come.
double randomBetween(int a, int b);

} // namespace data
} // namespace norv
