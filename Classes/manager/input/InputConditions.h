#pragma once

namespace cocos2d {
class __Array;
}

// Whether a player's input meets one group of conditions (norv::data::ObjectInputConditionData; see groupConditions).
// An object gives its instance id. For it, an event counts for as many frames as the conditions say, and with
// `missedLastFrame` at least one frame longer. Without an object (-1), only the present frame counts.
bool isInput(const cocos2d::__Array* conditionGroups, int player, int instanceId, bool missedLastFrame = false);

// For an object that can't ask in this frame: the events of the conditions are remembered until the next frame.
void listenForInput(const cocos2d::__Array* conditionGroups, int player, int instanceId);
