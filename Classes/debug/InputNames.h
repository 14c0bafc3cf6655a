#pragma once

#include "manager/input/InputController.h"

#include <span>
#include <vector>

namespace norv {

// An input of a device by the name that players know, in the order of the lists from which they choose.
struct InputName {
    const char* name;
    int code;
    bool isStickAxis = false; // a stick axis is never quite at rest, so it doesn't count as pressed
};
std::span<const InputName> getInputNames(InputController::EnumController device);
const char* getInputName(InputController::EnumController device, int code); // empty when the input has no name

} // namespace norv
