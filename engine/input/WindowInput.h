#pragma once

#include "base/Vec2.h"

#include <vector>

namespace cocos2d {

class EventDispatcher;

// Turns the window's reports, in GLFW's numbers, into the events that the input settings of stored projects were made
// for. The window's callbacks pass everything on as it comes. Keypad codes need the lock keys' state, so the window
// sets the input mode GLFW_LOCK_KEY_MODS.
class WindowInput {
public:
    explicit WindowInput(EventDispatcher* dispatcher) : mDispatcher(dispatcher) {}

    void key(int key, int scanCode, int action, int modifiers);
    void character(unsigned int codePoint);
    void mouseMove(Vec2 designPoint);
    void mouseButton(int button, int action);
    void scroll(double x, double y);

    // The code of a physical key, 0 to 165; -1 for a key without one. Keypad digits depend on Num Lock.
    static int keyCode(int key, bool numLock);

private:
    struct HeldKey {
        int scanCode;
        int code;
    };
    EventDispatcher* mDispatcher;
    std::vector<HeldKey> mHeldKeys; // a release gets the code of its press, even when Num Lock has changed since
    Vec2 mMouse;
    double mScrollX = 0; // fractions of notches not sent yet
    double mScrollY = 0;
};

} // namespace cocos2d
