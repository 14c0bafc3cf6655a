#include "manager/input/InputConditions.h"

#include "data/ObjectActionLinkData.h"
#include "manager/input/InputManager.h"

#include <algorithm>

using namespace cocos2d;

namespace {

using Condition = norv::data::ObjectInputConditionData;

// There are three sets of operation keys for directions, each in the order up, down, left, right.
constexpr int directionKeys = 4;
int getUpKey(int set) { return 9 + directionKeys * set; }

// A question about an event uses the event up, even when it comes some frames late. So all conditions are checked in
// every frame, whatever the other results are.
class Test {
public:
    Test(const Condition* condition, int player, int instanceId, const std::vector<int>& heldBefore)
        : mCondition(condition), mPlayer(player), mInstanceId(instanceId), mHeldBefore(heldBefore) {}

    bool holds() const {
        if (mCondition->getUseKey()) return isKeyInput(mCondition->getOperationKeyId());
        const int set = mCondition->getDirectionInputType();
        if (set < Condition::DirectionKeys || set > Condition::RightStick) return false;
        bool isFound = false;
        for (const int direction : {1, 2, 3, 4, 6, 7, 8, 9}) {
            if (mCondition->getDirectionBit() >> direction & 1) isFound |= isDirectionInput(set, direction);
        }
        return isFound;
    }

private:
    // Diagonals need two keys.
    bool isDirectionInput(int set, int direction) const {
        const int up = getUpKey(set), down = up + 1, left = up + 2, right = up + 3;
        return (direction % 3 != 1 || isKeyInput(left)) && (direction % 3 != 0 || isKeyInput(right)) &&
               (direction < 7 || isKeyInput(up)) && (direction > 3 || isKeyInput(down));
    }

    bool isKeyInput(int key) const {
        InputManager* input = InputManager::getInstance();
        const Condition::EnumTriggerType trigger = mCondition->getTriggerType();
        const int acceptFrames = mInstanceId < 0 ? 1 : static_cast<int>(mCondition->getAcceptFrameCount());
        switch (trigger) {
        case Condition::Pressed:
            return input->isPressed(key, mPlayer);
        case Condition::Triggered:
            return input->isTriggered(key, mPlayer, trigger, mInstanceId, acceptFrames);
        case Condition::Released:
            return input->isReleased(key, mPlayer, trigger, mInstanceId, acceptFrames) || isUpAgain(key);
        case Condition::Releasing:
            return input->isReleasing(key, mPlayer);
        case Condition::Never:
            break;
        }
        return false;
    }

    bool isUpAgain(int key) const {
        const bool wasHeld = std::find(mHeldBefore.begin(), mHeldBefore.end(), key) != mHeldBefore.end();
        return wasHeld && InputManager::getInstance()->isReleasing(key, mPlayer);
    }

    const Condition* mCondition;
    int mPlayer;
    int mInstanceId;
    const std::vector<int>& mHeldBefore;
};

// Calls function(trigger, key) for the events for which the conditions wait.
template<class Function>
void forEachEvent(const __Array* conditionGroups, Function function) {
    for (const __Array* group : walk<__Array>(conditionGroups)) {
        for (const Condition* condition : walk<Condition>(group)) {
            const Condition::EnumTriggerType trigger = condition->getTriggerType();
            if (trigger != Condition::Triggered && trigger != Condition::Released) continue;
            const bool isKey = condition->getUseKey();
            const int first = isKey ? condition->getOperationKeyId() : getUpKey(condition->getDirectionInputType());
            for (int i = 0; i < (isKey ? 1 : directionKeys); ++i) function(trigger, first + i);
        }
    }
}

} // namespace

bool isInput(const __Array* conditionGroups, int player, int instanceId, const std::vector<int>& heldBefore) {
    bool isFound = false;
    for (const __Array* group : walk<__Array>(conditionGroups)) {
        bool allHold = true;
        for (const Condition* condition : walk<Condition>(group)) {
            allHold &= Test(condition, player, instanceId, heldBefore).holds();
        }
        isFound |= allHold;
    }
    return isFound;
}

bool isInputNew(const __Array* conditionGroups, int player) {
    const InputManager* input = InputManager::getInstance();
    bool isNew = false;
    forEachEvent(conditionGroups, [&](int trigger, int key) { isNew |= input->isEvent(trigger, key, player); });
    return isNew;
}

void addHeldKeys(const __Array* conditionGroups, int player, std::vector<int>& keys) {
    forEachEvent(conditionGroups, [&](int trigger, int key) {
        const bool isHeld = trigger == Condition::Released && InputManager::getInstance()->isPressed(key, player);
        if (isHeld) keys.push_back(key);
    });
}
