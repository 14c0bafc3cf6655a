#include "manager/input/InputGamepadData.h"

#include <cmath>
#include <utility>

namespace {

constexpr float deadZone = 0.05f;
constexpr float directionThreshold = 0.4f; // of a stick's way

// Up is positive for one family and negative for the other. The second family's vertical directions take their value
// from the opposite half of the axis, because games were made with that.
constexpr InputGamepadData::StickDirection xboxSticks[] = {
    {25, 18, 1, 1}, {27, 18, -1, -1}, {24, 19, 1, 1}, {26, 19, -1, -1},
    {29, 20, 1, 1}, {31, 20, -1, -1}, {28, 21, 1, 1}, {30, 21, -1, -1},
};
constexpr InputGamepadData::StickDirection wirelessSticks[] = {
    {25, 18, 1, 1}, {27, 18, -1, -1}, {24, 19, -1, 1}, {26, 19, 1, -1},
    {29, 20, 1, 1}, {31, 20, -1, -1}, {28, 23, -1, 1}, {30, 23, 1, -1},
};

// 1 or -1 when the axis is pushed to that side, else 0
float pushed(float value, int side) { return value * side > directionThreshold ? static_cast<float>(side) : 0; }

} // namespace

// --- one input ---

bool InputGamepadData::InputData::changeValue(float value) {
    const float old = std::exchange(mValue, value);
    return std::exchange(mValueSet, true) && value != old;
}

void InputGamepadData::InputData::setValue(float value) {
    if (!changeValue(value)) return;
    if (std::abs(value) > 0.5f) {
        press();
    } else {
        release();
    }
}

void InputGamepadData::InputData::setTriggerValue(float value) {
    if (!changeValue(value)) return;
    const bool pulled = value > -0.5f;
    if (pulled && !getPressed()) press();
    if (!pulled && getPressed()) release();
}

// --- the pad ---

InputGamepadData::EnumGamepadType InputGamepadData::getGamepadType(const std::string& name) {
    if (name.find("Xbox 360 Controller") != std::string::npos) return xbox360;
    if (name.find("Wireless Controller") != std::string::npos) return wireless;
    return otherGamepad;
}

std::span<const InputGamepadData::StickDirection> InputGamepadData::getStickDirections(EnumGamepadType type) {
    if (type == xbox360) return xboxSticks;
    if (type == wireless) return wirelessSticks;
    return {};
}

void InputGamepadData::connect(const std::string& name) {
    if (mConnected) return;
    mConnected = true;
    mName = name;
    mGamepadType = getGamepadType(name);
    setup(mGamepadType);
}

void InputGamepadData::setup(EnumGamepadType type) {
    for (int id = 0; id < inputCount; ++id) {
        const bool isAxis = type != otherGamepad && id < firstDirection;
        mInputList[id].setType(id < firstAxis ? InputData::button : isAxis ? InputData::axis : InputData::direction);
    }
}

void InputGamepadData::reset(bool all) {
    for (InputData& input : mInputList) {
        if (!all && input.isValueSet()) continue;
        const auto type = input.getType();
        input = {};
        input.setType(type);
    }
    mName.clear();
    mGamepadType = otherGamepad;
    mConnected = mIgnored = false;
}

void InputGamepadData::update() {
    for (int id = 0; id < firstDirection; ++id) mInputList[id].update();
    for (const StickDirection& direction : getStickDirections(mGamepadType)) {
        mInputList[direction.input].setValue(pushed(mInputList[direction.axisInput].getValue(), direction.side));
    }
    for (int id = firstDirection; id < inputCount; ++id) mInputList[id].update();
}

void InputGamepadData::setAxis(int axis, float value) {
    if (std::abs(value) <= deadZone) value = 0;
    if (mGamepadType == otherGamepad) {
        const int negative = firstAxis + 2 * axis;
        if (axis < 0 || negative + 1 >= inputCount) return;
        mInputList[negative].setValue(pushed(value, -1));
        mInputList[negative + 1].setValue(pushed(value, 1));
        return;
    }
    if (axis < 0 || firstAxis + axis >= firstDirection) return;
    const int firstTrigger = mGamepadType == xbox360 ? 4 : 3;
    InputData& input = mInputList[firstAxis + axis];
    if (axis == firstTrigger || axis == firstTrigger + 1) {
        input.setTriggerValue(value);
    } else {
        input.setValue(value);
    }
}
