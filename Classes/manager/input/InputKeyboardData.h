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
    void reset(bool all); // without `all`, keys that are held or have just changed stay so
    void update();

    // Each gives the key that it changed, or null.
    InputData* setPressData(int keyCode, int keyValue);
    InputData* setReleaseData(int keyCode, int keyValue);
    InputData* setRepeatData(int keyCode, int keyValue);
    // Gives the character to the key that has waited for its character the longest.
    InputData* setCharInputData(int character);

    const InputData& getInputData(int keyCode) const; // an idle key for numbers without a key
    const std::array<InputData, keyCodeCount>& getInputList() const { return mInputList; }
    static int upperKeyCode(int keyCode) { return ::upperKeyCode(keyCode); }

    NORV_PROPERTY(bool, Ignored, false)
    NORV_LIST(InputData*, PressDataList) // in the order of pressing; auto-repeat enters a key again

private:
    std::array<InputData, keyCodeCount> mInputList;
};
