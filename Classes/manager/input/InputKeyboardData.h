#pragma once

#include "Lib/values/Property.h"
#include "manager/input/InputState.h"
#include "manager/input/KeyCodes.h"

#include <array>

// The keyboard in this frame, by key code.
class InputKeyboardData : public cocos2d::Ref {
public:
    class InputData : public InputState {
        NORV_PROPERTY(int, KeyCode, -1)
        NORV_PROPERTY(int, KeyValue, -1) // tells apart the physical keys that share a key code
    };

    static InputKeyboardData* create() { return cocos2d::autoreleaseIf(true, new InputKeyboardData); }
    InputKeyboardData() { reset(true); }
    void reset(bool all); // else what is held or has just changed stays
    void update();

    // Each gives the key that it touched, or null.
    InputData* setPressData(int keyCode, int keyValue);
    InputData* setReleaseData(int keyCode, int keyValue);
    InputData* setRepeatData(int keyCode, int keyValue);
    InputData* setCharInputData(int character); // the key pressed longest ago whose character is still to come

    const InputData& getInputData(int keyCode) const; // idle for a number that no key has
    const std::array<InputData, keyCodeCount>& getInputList() const { return mInputList; }
    static int upperKeyCode(int keyCode) { return ::upperKeyCode(keyCode); }

    NORV_PROPERTY(bool, Ignored, false)
    NORV_LIST(InputData*, PressDataList) // in the order of pressing; auto-repeat enters a key again

private:
    std::array<InputData, keyCodeCount> mInputList;
};
