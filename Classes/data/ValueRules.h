#pragma once

#include <optional>

// What conditions on switches and variables and changes of them mean, alike for objects' programs, tiles, courses,
// portals and links between scenes.
namespace norv {

// Who is meant, in place of an object's definition, whose ids begin with 1. Not every record knows all of them.
enum ObjectReference : int {
    commonOnes = 0, // the switches and variables of the game, which belong to nobody
    nobody = -1,
    ownerItself = -2, // of the program
    anyOther = -3,
    childrenOfOwner = -4,
    lockedByOwner = -5,
    objectsAtTile = -6,
    parentOfOwner = -7
};

namespace data {

class PlaySwitchData;

// Whether a switch is as the condition says (SwitchVariableConditionData::On and so on), one that isn't there never.
// Nothing for an unknown condition, which some records take as met.
std::optional<bool> holds(int condition, bool value, int state);
std::optional<bool> holds(int condition, const PlaySwitchData* data);

// What the variable holds after an assignment (SwitchVariableAssignData::Assign and so on); nothing for an unknown
// operator. Without a result, as after a division by 0, it holds not-a-number.
std::optional<double> assignedValue(int assignOperator, double value, double operand);

// Any whole number from one to the other, the bounds included, whichever is the greater one.
double randomBetween(int a, int b);

} // namespace data
} // namespace norv
