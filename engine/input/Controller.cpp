#include "input/Controller.h"

#include "base/Director.h"
#include "input/Events.h"

#include <SDL2/SDL.h>

#include <algorithm>
#include <array>
#include <string_view>

namespace cocos2d {

std::vector<Controller*> Controller::s_allController;

namespace {

constexpr int maxButtons = 18; // of a pad without a known layout
constexpr int maxAxes = 7;

// After SDL's buttons come the triggers, which count as pressed when pulled beyond half.
constexpr int leftTrigger = SDL_CONTROLLER_BUTTON_MAX, rightTrigger = leftTrigger + 1;

constexpr int xboxButtons[] = {
    SDL_CONTROLLER_BUTTON_A,
    SDL_CONTROLLER_BUTTON_B,
    SDL_CONTROLLER_BUTTON_X,
    SDL_CONTROLLER_BUTTON_Y,
    SDL_CONTROLLER_BUTTON_LEFTSHOULDER,
    SDL_CONTROLLER_BUTTON_RIGHTSHOULDER,
    SDL_CONTROLLER_BUTTON_BACK,
    SDL_CONTROLLER_BUTTON_START,
    SDL_CONTROLLER_BUTTON_LEFTSTICK,
    SDL_CONTROLLER_BUTTON_RIGHTSTICK,
    SDL_CONTROLLER_BUTTON_DPAD_UP,
    SDL_CONTROLLER_BUTTON_DPAD_RIGHT,
    SDL_CONTROLLER_BUTTON_DPAD_DOWN,
    SDL_CONTROLLER_BUTTON_DPAD_LEFT,
};
constexpr int wirelessButtons[] = {
    SDL_CONTROLLER_BUTTON_X,
    SDL_CONTROLLER_BUTTON_A,
    SDL_CONTROLLER_BUTTON_B,
    SDL_CONTROLLER_BUTTON_Y,
    SDL_CONTROLLER_BUTTON_LEFTSHOULDER,
    SDL_CONTROLLER_BUTTON_RIGHTSHOULDER,
    leftTrigger,
    rightTrigger,
    SDL_CONTROLLER_BUTTON_BACK,
    SDL_CONTROLLER_BUTTON_START,
    SDL_CONTROLLER_BUTTON_LEFTSTICK,
    SDL_CONTROLLER_BUTTON_RIGHTSTICK,
    SDL_CONTROLLER_BUTTON_GUIDE,
    SDL_CONTROLLER_BUTTON_TOUCHPAD,
    SDL_CONTROLLER_BUTTON_DPAD_UP,
    SDL_CONTROLLER_BUTTON_DPAD_RIGHT,
    SDL_CONTROLLER_BUTTON_DPAD_DOWN,
    SDL_CONTROLLER_BUTTON_DPAD_LEFT,
};

struct Device {
    SDL_Joystick* joystick = nullptr;     // null: no pad has this number
    SDL_GameController* layout = nullptr; // null: SDL doesn't know the pad's layout
    std::string name;
};
std::array<Device, Controller::maxControllers> devices;

constexpr const char* xboxName = "Xbox 360 Controller";
constexpr const char* wirelessName = "Wireless Controller";

bool startLibrary() {
    SDL_SetHint(SDL_HINT_NO_SIGNAL_HANDLERS, "1"); // Ctrl+C ends the program
    if (SDL_InitSubSystem(SDL_INIT_GAMECONTROLLER) != 0) return false;
    SDL_JoystickEventState(SDL_IGNORE); // poll() reads the pads instead; events would pile up
    return true;
}

// A pad without a known layout belongs to no family. When its own name contains the word of a family, the word is
// replaced.
std::string getName(const Device& device) {
    if (!device.layout) {
        constexpr std::string_view familyWord = "Controller";
        const char* own = SDL_JoystickName(device.joystick);
        std::string name = own ? own : "";
        for (size_t place; (place = name.find(familyWord)) != name.npos;) {
            name.replace(place, familyWord.size(), "Gamepad");
        }
        return name;
    }
    switch (SDL_GameControllerGetType(device.layout)) {
    case SDL_CONTROLLER_TYPE_PS3:
    case SDL_CONTROLLER_TYPE_PS4:
    case SDL_CONTROLLER_TYPE_PS5:
        return wirelessName;
    default:
        return xboxName;
    }
}

// A pad keeps its number as long as it is connected. A new pad gets the first free number.
void findDevices() {
    for (Device& device : devices) {
        if (!device.joystick || SDL_JoystickGetAttached(device.joystick)) continue;
        if (device.layout) SDL_GameControllerClose(device.layout);
        SDL_JoystickClose(device.joystick);
        device = {};
    }
    for (int i = 0; i < SDL_NumJoysticks(); ++i) {
        if (SDL_JoystickFromInstanceID(SDL_JoystickGetDeviceInstanceID(i))) continue;
        const auto free = std::find_if(devices.begin(), devices.end(), [](const Device& d) { return !d.joystick; });
        if (free == devices.end()) return;
        free->joystick = SDL_JoystickOpen(i);
        if (!free->joystick) continue;
        free->layout = SDL_GameControllerOpen(i);
        free->name = getName(*free);
    }
}

float toUnits(Sint16 position) { return std::max(position / 32767.0f, -1.0f); }

void readKnown(const Device& device, bool isHeard, Controller::Reading& reading) {
    const auto axis = [&](SDL_GameControllerAxis axis) {
        return isHeard ? toUnits(SDL_GameControllerGetAxis(device.layout, axis)) : 0;
    };
    const float leftX = axis(SDL_CONTROLLER_AXIS_LEFTX), leftY = axis(SDL_CONTROLLER_AXIS_LEFTY);
    const float rightX = axis(SDL_CONTROLLER_AXIS_RIGHTX), rightY = axis(SDL_CONTROLLER_AXIS_RIGHTY);
    const float left = 2 * axis(SDL_CONTROLLER_AXIS_TRIGGERLEFT) - 1;
    const float right = 2 * axis(SDL_CONTROLLER_AXIS_TRIGGERRIGHT) - 1;
    const auto isDown = [&](int button) {
        if (button == leftTrigger) return left > 0;
        if (button == rightTrigger) return right > 0;
        return isHeard && SDL_GameControllerGetButton(device.layout, static_cast<SDL_GameControllerButton>(button));
    };
    if (device.name == wirelessName) {
        for (const int button : wirelessButtons) reading.buttons.push_back(isDown(button));
        reading.axes = {leftX, leftY, rightX, left, right, rightY};
    } else {
        for (const int button : xboxButtons) reading.buttons.push_back(isDown(button));
        reading.axes = {leftX, -leftY, rightX, -rightY, left, right};
    }
}

void readUnknown(SDL_Joystick* pad, bool isHeard, Controller::Reading& reading) {
    const auto addButton = [&](bool isDown) {
        if (reading.buttons.size() < maxButtons) reading.buttons.push_back(isHeard && isDown);
    };
    for (int i = 0; i < SDL_JoystickNumButtons(pad); ++i) addButton(SDL_JoystickGetButton(pad, i));
    for (int i = 0; i < SDL_JoystickNumHats(pad); ++i) {
        for (const int way : {SDL_HAT_UP, SDL_HAT_RIGHT, SDL_HAT_DOWN, SDL_HAT_LEFT}) {
            addButton(SDL_JoystickGetHat(pad, i) & way);
        }
    }
    reading.axes.clear();
    for (int i = 0; i < std::min(SDL_JoystickNumAxes(pad), maxAxes); ++i) {
        reading.axes.push_back(isHeard ? toUnits(SDL_JoystickGetAxis(pad, i)) : 0);
    }
}

void send(EventController::Type type, Controller* controller, size_t code = 0) {
    Director::getInstance()->getEventDispatcher()->dispatch(EventController{type, controller, static_cast<int>(code)});
}

} // namespace

void Controller::startDiscoveryController() {
    for (Controller* controller : s_allController) controller->mReported = false;
}

float Controller::getAxisRawStatus(int axis) const {
    return axis >= 0 && axis < static_cast<int>(mAxes.size()) ? mAxes[axis] : 0;
}

void Controller::poll(bool isHeard) {
    static const bool isStarted = startLibrary();
    if (!isStarted) return;
    SDL_JoystickUpdate();
    findDevices();
    static Reading reading; // static to keep its memory
    for (int id = 0; id < maxControllers; ++id) {
        const Device& device = devices[id];
        reading.name = device.name;
        reading.buttons.clear();
        if (device.layout) {
            readKnown(device, isHeard, reading);
        } else if (device.joystick) {
            readUnknown(device.joystick, isHeard, reading);
        }
        report(id, device.joystick ? &reading : nullptr);
    }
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
