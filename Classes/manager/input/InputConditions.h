#pragma once

#include <vector>

namespace cocos2d {
class __Array;
}

// Whether a player's input meets one group of conditions (norv::data::ObjectInputConditionData; see groupConditions).
// An object gives its instance id. For it, an event counts for as many frames as the conditions say. Without an object
// (-1), only the present frame counts. Of the keys that were held when the object last asked, those that are up now
// count as released, however long it couldn't ask.
bool isInput(const cocos2d::__Array* conditionGroups, int player, int instanceId,
             const std::vector<int>& heldBefore = {});

// Adds the keys that are held and for whose release the conditions wait.
void addHeldKeys(const cocos2d::__Array* conditionGroups, int player, std::vector<int>& keys);

// Whether a key for whose press or release the conditions wait has just gone down or up.
bool isInputNew(const cocos2d::__Array* conditionGroups, int player);
