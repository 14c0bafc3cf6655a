#include "manager/input/InputEventListener.h"

#include "input/Controller.h"
#include "input/Events.h"
#include "manager/input/InputManager.h"
#include "render/ImGuiLayer.h"

#include <cmath>

using namespace cocos2d;

// The callbacks only take events down: the game hears of them at the start of its next frame.
namespace {
InputDataRaw* raw() { return InputManager::getInstance()->getInputDataRaw(); }

// What is typed into a debug window is not for the game, unless the window asks for a key by way of the game. Whatever
// is let go always counts: it may have been pressed before.
bool isTypedElsewhere() { return CCIMGUI::wantsKeyboard() && !InputManager::getInstance()->getIgnoreInput(); }

// A place is that of the pixel in which it lies, counted from the upper left corner of the picture.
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
        if (!CCIMGUI::wantsMouse()) raw()->registerMouseDown(event.button, columnOf(event), rowOf(event));
    };
    listener->onMouseMove = [](const EventMouse& event) { raw()->registerMouseMove(columnOf(event), rowOf(event)); };
    listener->onMouseUp = [](const EventMouse& event) {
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
