#include "base/Numbers.h"
#include "data/PlayData.h"
#include "data/ProjectData.h"
#include "data/RunningGame.h"
#include "input/Controller.h"
#include "manager/input/InputManager.h"

#include <algorithm>

// Each player has a variable with the id of the player's controller, or a negative number for none. The list of
// selected controllers follows these variables.

namespace {

using norv::data::PlayVariableData;

constexpr int firstVariable = norv::data::ProjectVariableController1;

PlayVariableData* variableOf(int player) {
    return norv::data::play()->getCommonVariableData(firstVariable + player - 1);
}

} // namespace

int InputManager::getPlayerCount() const {
    if (!norv::data::play() || !norv::data::project()) return 0;
    return std::clamp(norv::data::project()->getPlayerCount(), 0, maxPlayers);
}

// A gamepad that was pulled out doesn't count. During a scene change, the controllers themselves aren't up to date.
bool InputManager::hasController(int player) const {
    const InputController* selected = getSelectController(player);
    if (!selected || selected->getController() == InputController::keyboardAndMouse) return selected;
    const auto& pads = cocos2d::Controller::s_allController;
    return std::any_of(pads.begin(), pads.end(),
                       [=](const auto* pad) { return pad->getDeviceId() == selected->getGamepadNo(); });
}

bool InputManager::haveAllControllers() const {
    for (int player = 1; player <= getPlayerCount(); ++player) {
        if (!hasController(player)) return false;
    }
    return true;
}

InputController* InputManager::getController(int id) const {
    return id >= 0 && id < static_cast<int>(mInputControllerList.size()) ? mInputControllerList[id].get() : nullptr;
}

InputController* InputManager::getSelectController(int player) const {
    return player >= 1 && player <= maxPlayers ? mSelectInputControllerList[player - 1].get() : nullptr;
}

// Also null while the gamepad isn't connected.
InputController* InputManager::findByVariable(int player) const {
    const double value = variableOf(player)->getValue();
    InputController* controller = value >= 0 ? getController(cocos2d::truncateToInt(value, -1)) : nullptr;
    return controller && controller->getController() != InputController::noController ? controller : nullptr;
}

bool InputManager::isTaken(const InputController* controller, int exceptPlayer) const {
    for (int player = 1; player <= getPlayerCount(); ++player) {
        if (player == exceptPlayer) continue;
        const bool selected = variableOf(player)->getValue() < 0 && getSelectController(player) == controller;
        if (selected || findByVariable(player) == controller) return true;
    }
    return false;
}

// When all players have a controller, only commands can change it.
void InputManager::updatePlayers() {
    if (haveAllControllers()) return;
    for (int player = 1; player <= getPlayerCount(); ++player) {
        auto& selected = mSelectInputControllerList[player - 1];
        // A player keeps a disconnected gamepad until the player takes another controller.
        if (!selected || selected->getId() != variableOf(player)->getValue()) selected = findByVariable(player);
    }
}

void InputManager::afterUpdate(float) {
    for (int player = 1; player <= getPlayerCount(); ++player) {
        if (hasController(player) || findByVariable(player)) continue;
        for (const auto& controller : mInputControllerList) {
            if (controller->isPressedOr(true) && !isTaken(controller, player)) {
                variableOf(player)->setValue(controller->getId());
            }
        }
    }
}

void InputManager::setupController(int variableId) {
    const int player = variableId - firstVariable + 1;
    if (!norv::data::play() || player < 1 || player > maxPlayers) return;
    PlayVariableData* variable = variableOf(player);
    const double value = variable->getValue();
    if (value < 0 && value != -1) return;
    mSelectInputControllerList[player - 1] = nullptr;
    const InputController* controller = value >= 0 ? getController(cocos2d::truncateToInt(value, -1)) : nullptr;
    if (controller && !isTaken(controller, player)) variable->setValue(value);
}

int InputManager::getPlayControllerId(int controllerId) {
    for (int player = 1; player <= maxPlayers; ++player) {
        const InputController* selected = getSelectController(player);
        if (selected && selected->getId() == controllerId) return player;
    }
    InputController* controller = getController(controllerId);
    if (!controller) return -1;
    const int count = getPlayerCount();
    for (int player = 1; player <= count; ++player) {
        if (getSelectController(player) || variableOf(player)->getValue() >= 0) continue;
        bool isWanted = false;
        for (int other = 1; other <= count; ++other) {
            isWanted = isWanted || (other != player && findByVariable(other) == controller);
        }
        if (isWanted) continue;
        mSelectInputControllerList[player - 1] = controller;
        variableOf(player)->setValue(controllerId);
        return player;
    }
    return -1;
}
