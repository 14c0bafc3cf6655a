#include "manager/input/InputEventListener.h"

#include "input/Controller.h"
#include "input/Events.h"
#include "manager/input/InputManager.h"
#include "render/ImGuiLayer.h"

#include <cmath>
#include <map>

using namespace cocos2d;

// The callbacks only store events. The game gets them at the start of its next frame.
namespace {
InputDataRaw* raw() { return InputManager::getInstance()->getInputDataRaw(); }

// Keys that are typed into a debug window don't reach the game, unless the window asks for a key of the game. Releases
// always reach it, because the key may have been pressed before.
bool isTypedElsewhere() { return CCIMGUI::wantsKeyboard() && !InputManager::getInstance()->getIgnoreInput(); }

// By mouse button: whether it went down in a debug window. The game isn't told of its release either.
std::map<int, bool> isClickElsewhere;

// A place is given as the pixel that contains it, counted from the upper left corner of the picture.
int columnOf(const EventMouse& event) { return static_cast<int>(std::floor(event.x)); }
int rowOf(const EventMouse& event) { return static_cast<int>(std::ceil(event.y)); } // y goes upward
} // namespace

void InputEventListener::registerInputListener(EventDispatcher* dispatcher, Node* node) {
    registerGamepadListener(dispatcher, node);
    registerMouseListener(dispatcher, node);
    registerKeyboardListener(dispatcher, node);
    Controller::startDiscoveryController();
}

void InputEventListener::registerGamepadListener(EventDispatcher* dispatcher, Node* node) {
    auto* listener = EventListenerController::create();
    listener->onConnected = [](Controller* pad) { raw()->registerConnected(pad->getDeviceId(), pad->getDeviceName()); };
    listener->onDisconnected = [](Controller* pad) {
        raw()->registerDisconnected(pad->getDeviceId(), pad->getDeviceName());
    };
    listener->onButtonDown = [](Controller* pad, int button) {
        raw()->registerButtonDown(pad->getDeviceId(), pad->getDeviceName(), button);
    };
    listener->onButtonUp = [](Controller* pad, int button) {
        raw()->registerButtonUp(pad->getDeviceId(), pad->getDeviceName(), button);
    };
    listener->onButtonRepeat = [](Controller* pad, int button) {
        raw()->registerButtonRepeat(pad->getDeviceId(), pad->getDeviceName(), button);
    };
    listener->onAxis = [](Controller* pad, int axis) {
        raw()->registerAxis(pad->getDeviceId(), axis, pad->getAxisRawStatus(axis));
    };
    dispatcher->addEventListenerWithSceneGraphPriority(listener, node);
}

void InputEventListener::registerMouseListener(EventDispatcher* dispatcher, Node* node) {
    auto* listener = EventListenerMouse::create();
    listener->onMouseDown = [](const EventMouse& event) {
        const bool isElsewhere = isClickElsewhere[event.button] = CCIMGUI::wantsMouse();
        if (!isElsewhere) raw()->registerMouseDown(event.button, columnOf(event), rowOf(event));
    };
    listener->onMouseMove = [](const EventMouse& event) { raw()->registerMouseMove(columnOf(event), rowOf(event)); };
    listener->onMouseUp = [](const EventMouse& event) {
        if (isClickElsewhere[event.button]) return;
        raw()->registerMouseUp(event.button, columnOf(event), rowOf(event));
    };
    listener->onMouseScroll = [](const EventMouse& event) {
        if (!CCIMGUI::wantsMouse()) raw()->registerMouseScroll(event.scrollX, event.scrollY);
    };
    dispatcher->addEventListenerWithSceneGraphPriority(listener, node);
}

void InputEventListener::registerKeyboardListener(EventDispatcher* dispatcher, Node* node) {
    auto* listener = EventListenerKeyboard::create();
    listener->onRawKeyPressed = [](int code, int value) {
        if (!isTypedElsewhere()) raw()->registerKeyPressed(code, value);
    };
    listener->onRawKeyReleased = [](int code, int value) { raw()->registerKeyReleased(code, value); };
    listener->onRawKeyRepeated = [](int code, int value) {
        if (!isTypedElsewhere()) raw()->registerKeyRepeat(code, value);
    };
    listener->onCharacterInput = [](int character) {
        if (!isTypedElsewhere()) raw()->registerCharInput(character);
    };
    dispatcher->addEventListenerWithSceneGraphPriority(listener, node);
}
