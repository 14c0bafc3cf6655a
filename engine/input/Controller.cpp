#include "input/Controller.h"

#include "base/Director.h"
#include "input/Events.h"
#include "platform/GLView.h"

#include <GLFW/glfw3.h>

#include <algorithm>
#include <cstring>

namespace cocos2d {

std::vector<Controller*> Controller::s_allController;

namespace {

constexpr size_t maxButtons = 18; // of pads without a known layout
constexpr size_t maxAxes = 7;

// Beside GLFW's 15 buttons, the triggers pressed beyond half, and a place that is never pressed.
constexpr int leftTrigger = 15, rightTrigger = 16, none = 17;

constexpr int xboxButtons[] = {
    GLFW_GAMEPAD_BUTTON_A,           GLFW_GAMEPAD_BUTTON_B,           GLFW_GAMEPAD_BUTTON_X,
    GLFW_GAMEPAD_BUTTON_Y,           GLFW_GAMEPAD_BUTTON_LEFT_BUMPER, GLFW_GAMEPAD_BUTTON_RIGHT_BUMPER,
    GLFW_GAMEPAD_BUTTON_BACK,        GLFW_GAMEPAD_BUTTON_START,       GLFW_GAMEPAD_BUTTON_LEFT_THUMB,
    GLFW_GAMEPAD_BUTTON_RIGHT_THUMB, GLFW_GAMEPAD_BUTTON_DPAD_UP,     GLFW_GAMEPAD_BUTTON_DPAD_RIGHT,
    GLFW_GAMEPAD_BUTTON_DPAD_DOWN,   GLFW_GAMEPAD_BUTTON_DPAD_LEFT,
};
constexpr int wirelessButtons[] = {
    GLFW_GAMEPAD_BUTTON_X,
    GLFW_GAMEPAD_BUTTON_A,
    GLFW_GAMEPAD_BUTTON_B,
    GLFW_GAMEPAD_BUTTON_Y,
    GLFW_GAMEPAD_BUTTON_LEFT_BUMPER,
    GLFW_GAMEPAD_BUTTON_RIGHT_BUMPER,
    leftTrigger,
    rightTrigger,
    GLFW_GAMEPAD_BUTTON_BACK,
    GLFW_GAMEPAD_BUTTON_START,
    GLFW_GAMEPAD_BUTTON_LEFT_THUMB,
    GLFW_GAMEPAD_BUTTON_RIGHT_THUMB,
    GLFW_GAMEPAD_BUTTON_GUIDE,
    none,
    GLFW_GAMEPAD_BUTTON_DPAD_UP,
    GLFW_GAMEPAD_BUTTON_DPAD_RIGHT,
    GLFW_GAMEPAD_BUTTON_DPAD_DOWN,
    GLFW_GAMEPAD_BUTTON_DPAD_LEFT,
};

// The vendor stands in the GUID's fifth and sixth byte, the low one first.
bool isWirelessFamily(int id) {
    const char* guid = glfwGetJoystickGUID(id);
    return guid && std::strlen(guid) >= 12 && std::strncmp(guid + 8, "4c05", 4) == 0;
}

bool read(int id, Controller::Reading& reading) {
    if (!glfwJoystickPresent(id)) return false;
    GLFWgamepadstate state;
    if (glfwGetGamepadState(id, &state)) {
        Controller::Gamepad gamepad;
        std::copy(std::begin(state.buttons), std::end(state.buttons), gamepad.buttons);
        std::copy(std::begin(state.axes), std::end(state.axes), gamepad.axes);
        Controller::translate(gamepad, isWirelessFamily(id), reading);
        return true;
    }
    int buttonCount = 0, axisCount = 0;
    const unsigned char* buttons = glfwGetJoystickButtons(id, &buttonCount); // hats last
    const float* axes = glfwGetJoystickAxes(id, &axisCount);
    const char* name = glfwGetJoystickName(id);
    if (!buttons || !axes || !name) return false; // it went just now
    reading.name = name;
    reading.buttons.assign(buttons, buttons + std::min<size_t>(buttonCount, maxButtons));
    reading.axes.assign(axes, axes + std::min<size_t>(axisCount, maxAxes));
    return true;
}

void send(EventController::Type type, Controller* controller, size_t code = 0) {
    Director::getInstance()->getEventDispatcher()->dispatch(EventController{type, controller, static_cast<int>(code)});
}

} // namespace

void Controller::translate(const Gamepad& gamepad, bool isWirelessFamily, Reading& reading) {
    unsigned char buttons[18] = {};
    std::copy(std::begin(gamepad.buttons), std::end(gamepad.buttons), buttons);
    buttons[leftTrigger] = gamepad.axes[GLFW_GAMEPAD_AXIS_LEFT_TRIGGER] > 0;
    buttons[rightTrigger] = gamepad.axes[GLFW_GAMEPAD_AXIS_RIGHT_TRIGGER] > 0;

    reading.buttons.clear();
    const auto [leftX, leftY, rightX, rightY, left, right] = gamepad.axes;
    if (isWirelessFamily) {
        reading.name = "Wireless Controller";
        for (int button : wirelessButtons) reading.buttons.push_back(buttons[button]);
        reading.axes = {leftX, leftY, rightX, left, right, rightY};
    } else {
        reading.name = "Xbox 360 Controller";
        for (int button : xboxButtons) reading.buttons.push_back(buttons[button]);
        reading.axes = {leftX, -leftY, rightX, -rightY, left, right};
    }
}

void Controller::startDiscoveryController() {
    for (Controller* controller : s_allController) controller->mReported = false;
}

float Controller::getAxisRawStatus(int axis) const {
    return axis >= 0 && axis < static_cast<int>(mAxes.size()) ? mAxes[axis] : 0;
}

void Controller::poll() {
    if (GLView::isHeadless()) return;
    static Reading reading; // keeps its memory
    for (int id = 0; id < maxControllers; ++id) report(id, read(id, reading) ? &reading : nullptr);
}

void Controller::report(int deviceId, const Reading* reading) {
    static Controller controllers[maxControllers];
    Controller& controller = controllers[deviceId];
    controller.mDeviceId = deviceId;

    const bool isSame = reading && controller.mDeviceName == reading->name &&
                        controller.mButtons.size() == reading->buttons.size() &&
                        controller.mAxes.size() == reading->axes.size();
    if (controller.mConnected && !isSame) controller.disconnect();
    if (!reading) return;
    if (!controller.mConnected) controller.connect(*reading);
    controller.compare(*reading);
}

void Controller::connect(const Reading& reading) {
    mConnected = true;
    mReported = false;
    mDeviceName = reading.name;
    mButtons.assign(reading.buttons.size(), 0);
    mAxes.assign(reading.axes.size(), 0);
    s_allController.push_back(this);
}

void Controller::disconnect() {
    mConnected = false;
    std::erase(s_allController, this);
    send(EventController::Type::Disconnected, this);
}

void Controller::compare(const Reading& reading) {
    if (!mReported) send(EventController::Type::Connected, this);
    mReported = true;
    for (size_t i = 0; i < mButtons.size(); ++i) {
        if (mButtons[i] == reading.buttons[i]) continue;
        mButtons[i] = reading.buttons[i];
        send(mButtons[i] ? EventController::Type::ButtonDown : EventController::Type::ButtonUp, this, i);
    }
    for (size_t i = 0; i < mAxes.size(); ++i) {
        if (mAxes[i] == reading.axes[i]) continue;
        mAxes[i] = reading.axes[i];
        send(EventController::Type::Axis, this, i);
    }
}

} // namespace cocos2d
