#pragma once

#include "manager/input/InputController.h"

#include <span>
#include <vector>

namespace norv {

// How players know the inputs of a device, in the order of the lists in which they choose one.
struct InputName {
    const char* name;
    int code;
    bool isStickAxis = false; // never at rest, so nobody presses it
};
std::span<const InputName> getInputNames(InputController::EnumController device);
const char* getInputName(InputController::EnumController device, int code); // empty for one without name

} // namespace norv
