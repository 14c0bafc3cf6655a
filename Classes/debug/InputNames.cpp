#include "debug/InputNames.h"

#include "debug/DebugWindow.h"

#include <algorithm>
#include <array>
#include <imgui.h>
#include <iterator>
#include <string>

namespace norv {

namespace {

constexpr InputName stickWays[] = {
    {"Left stick(Up)", 24},  {"Left stick(Right)", 25},  {"Left stick(Down)", 26},  {"Left stick(Left)", 27},
    {"Right stick(Up)", 28}, {"Right stick(Right)", 29}, {"Right stick(Down)", 30}, {"Right stick(Left)", 31},
};

// Adds the ways of the sticks at the end of the list. Both families have the same names for them.
template<size_t count>
constexpr auto withStickWays(const InputName (&own)[count]) {
    std::array<InputName, count + std::size(stickWays)> names{};
    std::copy(std::begin(stickWays), std::end(stickWays), std::copy(std::begin(own), std::end(own), names.begin()));
    return names;
}

constexpr auto xbox360Names = withStickWays({
    {"A", 0},
    {"B", 1},
    {"X", 2},
    {"Y", 3},
    {"LB", 4},
    {"RB", 5},
    {"SELECT", 6},
    {"START", 7},
    {"Left stick(Press)", 8},
    {"Right stick(Press)", 9},
    {"Up", 10},
    {"Right", 11},
    {"Down", 12},
    {"Left", 13},
    {"Left stick(X)", 18, true},
    {"Left stick(Y)", 19, true},
    {"Right stick(X)", 20, true},
    {"Right stick(Y)", 21, true},
    {"LT", 22},
    {"RT", 23},
});

constexpr auto wirelessNames = withStickWays({
    {"Square", 0},
    {"Cross", 1},
    {"Circle", 2},
    {"Triangle", 3},
    {"L1", 4},
    {"R1", 5},
    {"L2", 6},
    {"R2", 7},
    {"SHARE", 8},
    {"OPTIONS", 9},
    {"Left stick(Press)", 10},
    {"Right stick(Press)", 11},
    {"Touch pad(Press)", 13},
    {"Up", 14},
    {"Right", 15},
    {"Down", 16},
    {"Left", 17},
    {"Left stick(X)", 18, true},
    {"Left stick(Y)", 19, true},
    {"Right stick(X)", 20, true},
    {"Right stick(Y)", 23, true},
});

// "Button1" to "Button18", then both ways of seven axes: "Axis1(-)", "Axis1(+)", ...
std::vector<InputName> makeNumberedNames() {
    static std::array<std::string, InputGamepadData::inputCount> texts;
    std::vector<InputName> names;
    for (int code = 0; code < InputGamepadData::inputCount; ++code) {
        const int direction = code - InputGamepadData::firstAxis;
        texts[code] = direction < 0 ? "Button" + std::to_string(code + 1)
                                    : "Axis" + std::to_string(direction / 2 + 1) + (direction % 2 == 0 ? "(-)" : "(+)");
        names.push_back({texts[code].c_str(), code});
    }
    return names;
}

constexpr auto pcNames = [] {
    std::array<InputName, reservedKeyCodes.size()> names{};
    for (size_t i = 0; i < names.size(); ++i) names[i] = {reservedKeyCodes[i].name, reservedKeyCodes[i].pcCode};
    return names;
}();

} // namespace

std::span<const InputName> getInputNames(InputController::EnumController device) {
    static const std::vector<InputName> numberedNames = makeNumberedNames();
    switch (device) {
    case InputController::xbox360Controller:
        return xbox360Names;
    case InputController::wirelessController:
        return wirelessNames;
    case InputController::otherController:
        return numberedNames;
    case InputController::keyboardAndMouse:
        return pcNames;
    case InputController::noController:
        break;
    }
    return {};
}

const char* getInputName(InputController::EnumController device, int code) {
    const bool isPc = device == InputController::keyboardAndMouse;
    // The names of some keys are arrows, which Dear ImGui's own font lacks. Without these letters, the names of the
    // list are used, which has the same keys.
    if (isPc && ImGui::GetFont()->FindGlyphNoFallback(0x2190)) return InputController::getKeyCodeNamePc(code);
    for (const InputName& input : getInputNames(device)) {
        if (isPc ? resolvePcCode(input.code) == resolvePcCode(code) : input.code == code) return tr(input.name);
    }
    return isPc ? InputController::getKeyCodeNamePc(code) : "";
}

} // namespace norv
