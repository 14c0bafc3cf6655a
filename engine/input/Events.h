#pragma once

#include "base/Vec2.h"
#include "input/EventDispatcher.h"

#include <functional>

namespace cocos2d {

class Controller;

struct EventKeyboard {
    enum class Type { Pressed, Released, Repeated, Character };
    Type type;
    int code; // 0 to 165 for a key, the same with and without shift; the code point for a character
    int scanCode = 0;
};

class EventListenerKeyboard : public EventListener {
public:
    static EventListenerKeyboard* create() { return autoreleaseIf(true, new EventListenerKeyboard); }

    std::function<void(int keyCode)> onKeyPressed;
    std::function<void(int keyCode)> onKeyReleased;
    std::function<void(int keyCode, int scanCode)> onRawKeyPressed;
    std::function<void(int keyCode, int scanCode)> onRawKeyReleased;
    std::function<void(int keyCode, int scanCode)> onRawKeyRepeated;
    std::function<void(int codePoint)> onCharacterInput;
};

struct EventMouse {
    enum class Type { Down, Up, Move, Scroll };
    Type type;
    int button = -1; // 0 left, 1 right, 2 middle
    float x = 0;     // design units, y upward; outside the design resolution on the black bars
    float y = 0;
    float scrollX = 0; // whole notches
    float scrollY = 0; // positive downward
};

class EventListenerMouse : public EventListener {
public:
    static EventListenerMouse* create() { return autoreleaseIf(true, new EventListenerMouse); }

    std::function<void(const EventMouse&)> onMouseDown;
    std::function<void(const EventMouse&)> onMouseUp;
    std::function<void(const EventMouse&)> onMouseMove;
    std::function<void(const EventMouse&)> onMouseScroll;
};

struct EventController {
    enum class Type { Connected, Disconnected, ButtonDown, ButtonUp, Axis };
    Type type;
    Controller* controller;
    int code = -1; // the button or the axis
};

class EventListenerController : public EventListener {
public:
    static EventListenerController* create() { return autoreleaseIf(true, new EventListenerController); }

    std::function<void(Controller*)> onConnected;
    std::function<void(Controller*)> onDisconnected;
    std::function<void(Controller*, int button)> onButtonDown;
    std::function<void(Controller*, int button)> onButtonUp;
    std::function<void(Controller*, int button)> onButtonRepeat; // never called: pads do not repeat
    std::function<void(Controller*, int axis)> onAxis;
};

} // namespace cocos2d
