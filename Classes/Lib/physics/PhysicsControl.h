#pragma once

#include "manager/GameManager.h"
#include "manager/input/InputManager.h"

namespace norv {

// What turns an axis or a force field on: a switch, a key on any controller, or either.
struct PhysicsControl {
    bool bySwitch, byKey;
    int switchId, objectId, qualifierId, keyId;

    bool isOn() const {
        GameManager* game = GameManager::getInstance();
        return (bySwitch && game->getSwitchValue(objectId, qualifierId, switchId) == 1) ||
               (byKey && InputManager::getInstance()->isPressed(keyId, 0));
    }
};

} // namespace norv
