#include "input/WindowInput.h"

#include "input/Events.h"

#include <GLFW/glfw3.h>

#include <algorithm>
#include <cmath>

namespace cocos2d {

namespace {

struct KeyRow {
    int key; // the first key of a row of keys
    int count;
    int code; // of the first key; the codes of the others follow
};
constexpr KeyRow keyRows[] = {
    {GLFW_KEY_PAUSE, 1, 1},
    {GLFW_KEY_SCROLL_LOCK, 1, 2},
    {GLFW_KEY_PRINT_SCREEN, 1, 3},
    {GLFW_KEY_ESCAPE, 1, 6},
    {GLFW_KEY_BACKSPACE, 1, 7},
    {GLFW_KEY_TAB, 1, 8},
    {GLFW_KEY_ENTER, 1, 10},
    {GLFW_KEY_CAPS_LOCK, 1, 11},
    {GLFW_KEY_LEFT_SHIFT, 1, 12},
    {GLFW_KEY_RIGHT_SHIFT, 1, 13},
    {GLFW_KEY_LEFT_CONTROL, 1, 14},
    {GLFW_KEY_RIGHT_CONTROL, 1, 15},
    {GLFW_KEY_LEFT_ALT, 1, 16},
    {GLFW_KEY_RIGHT_ALT, 1, 17},
    {GLFW_KEY_MENU, 1, 18},
    {GLFW_KEY_INSERT, 1, 20},
    {GLFW_KEY_HOME, 1, 21},
    {GLFW_KEY_PAGE_UP, 1, 22},
    {GLFW_KEY_DELETE, 1, 23},
    {GLFW_KEY_END, 1, 24},
    {GLFW_KEY_PAGE_DOWN, 1, 25},
    {GLFW_KEY_LEFT, 1, 26},
    {GLFW_KEY_RIGHT, 1, 27},
    {GLFW_KEY_UP, 1, 28},
    {GLFW_KEY_DOWN, 1, 29},
    {GLFW_KEY_NUM_LOCK, 1, 30},
    {GLFW_KEY_KP_ADD, 1, 31},
    {GLFW_KEY_KP_SUBTRACT, 1, 32},
    {GLFW_KEY_KP_MULTIPLY, 1, 33},
    {GLFW_KEY_KP_DIVIDE, 1, 34},
    {GLFW_KEY_KP_ENTER, 1, 35},
    {GLFW_KEY_F1, 12, 47},
    {GLFW_KEY_SPACE, 1, 59},
    {GLFW_KEY_APOSTROPHE, 1, 67},
    {GLFW_KEY_COMMA, 4, 72}, // , - . /
    {GLFW_KEY_0, 10, 76},
    {GLFW_KEY_SEMICOLON, 1, 87},
    {GLFW_KEY_EQUAL, 1, 89},
    {GLFW_KEY_LEFT_BRACKET, 3, 119}, // [ \ ]
    {GLFW_KEY_GRAVE_ACCENT, 1, 123},
    {GLFW_KEY_A, 26, 124},
};

// The codes of the keypad's digits and of its point, with Num Lock on and off.
constexpr int keypadDigits[] = {76, 77, 78, 79, 80, 81, 82, 83, 84, 85, 74};
constexpr int keypadMoves[] = {45, 42, 43, 44, 39, 40, 41, 36, 37, 38, 46};

// Takes the whole notches out of a sum. A sum of fractions may fall short of a notch by a hair.
int takeWhole(double& sum) {
    const double whole = std::trunc(sum + std::copysign(1e-6, sum));
    sum -= whole;
    return static_cast<int>(whole);
}

} // namespace

int WindowInput::keyCode(int key, bool numLock) {
    if (key >= GLFW_KEY_KP_0 && key <= GLFW_KEY_KP_DECIMAL) {
        return (numLock ? keypadDigits : keypadMoves)[key - GLFW_KEY_KP_0];
    }
    for (const KeyRow& row : keyRows) {
        if (key >= row.key && key < row.key + row.count) return row.code + key - row.key;
    }
    return -1;
}

void WindowInput::key(int key, int scanCode, int action, int modifiers) {
    int code = keyCode(key, (modifiers & GLFW_MOD_NUM_LOCK) != 0);
    const auto held = std::find_if(mHeldKeys.begin(), mHeldKeys.end(),
                                   [&](const HeldKey& other) { return other.scanCode == scanCode; });
    if (held != mHeldKeys.end()) {
        code = held->code;
        if (action == GLFW_RELEASE) mHeldKeys.erase(held);
    } else if (action != GLFW_RELEASE && code >= 0) {
        mHeldKeys.push_back({scanCode, code});
    }
    if (code < 0) return;
    using Type = EventKeyboard::Type;
    const Type type = action == GLFW_PRESS ? Type::Pressed : action == GLFW_REPEAT ? Type::Repeated : Type::Released;
    mDispatcher->dispatch(EventKeyboard{type, code, scanCode});
}

void WindowInput::character(unsigned int codePoint) {
    mDispatcher->dispatch(EventKeyboard{EventKeyboard::Type::Character, static_cast<int>(codePoint)});
}

void WindowInput::mouseMove(Vec2 designPoint) {
    mMouse = designPoint;
    mDispatcher->dispatch(EventMouse{EventMouse::Type::Move, -1, mMouse.x, mMouse.y});
}

void WindowInput::mouseButton(int button, int action) {
    const auto type = action == GLFW_PRESS ? EventMouse::Type::Down : EventMouse::Type::Up;
    mDispatcher->dispatch(EventMouse{type, button, mMouse.x, mMouse.y});
}

void WindowInput::scroll(double x, double y) {
    mScrollX += x;
    mScrollY -= y; // the game counts a notch down as positive
    const int wholeX = takeWhole(mScrollX);
    const int wholeY = takeWhole(mScrollY);
    if (wholeX == 0 && wholeY == 0) return;
    mDispatcher->dispatch(EventMouse{EventMouse::Type::Scroll, -1, mMouse.x, mMouse.y, static_cast<float>(wholeX),
                                     static_cast<float>(wholeY)});
}

} // namespace cocos2d
