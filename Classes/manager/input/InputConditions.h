#pragma once

namespace cocos2d {
class __Array;
}

// Whether a player's input is what one group of conditions asks for (norv::data::ObjectInputConditionData; see
// groupConditions). An object that asks, by its instance id, may do so some frames after the event, as the conditions
// say, and always one frame after it when it couldn't ask then; without one (-1) only what happens now counts.
bool isInput(const cocos2d::__Array* conditionGroups, int player, int instanceId, bool missedLastFrame = false);
