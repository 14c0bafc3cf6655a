#pragma once

#include <vector>

namespace cocos2d {
class __Array;
}

// Whether a player's input meets one group of conditions (norv::data::ObjectInputConditionData; see groupConditions).
// An object gives its instance id. For it, an event counts for as many frames as the conditions say, and with
// `missedLastFrame` at least one frame longer. Without an object (-1), only the present frame counts. Of the keys that
// were held when the object last asked, those that are up now count as released, however long it couldn't ask.
bool isInput(const cocos2d::__Array* conditionGroups, int player, int instanceId, bool missedLastFrame = false,
             const std::vector<int>& heldBefore = {});

// Adds the keys that are held and for whose release the conditions wait.
void addHeldKeys(const cocos2d::__Array* conditionGroups, int player, std::vector<int>& keys);

// For an object that can't ask in this frame: the events of the conditions are remembered until the next frame.
void listenForInput(const cocos2d::__Array* conditionGroups, int player, int instanceId);
