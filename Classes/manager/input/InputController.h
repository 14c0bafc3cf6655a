#pragma once

#include "Lib/values/Property.h"
#include "manager/input/InputDataRaw.h"

#include <vector>

namespace cocos2d {
class __Dictionary;
}
namespace norv::data {
class InputMapping;
class InputMappingData;
} // namespace norv::data

// The operation keys of one controller: which ones are held, went down or went up in this frame. Controller 0 is
// keyboard and mouse, 1 to 16 are the gamepads. The project's input mapping says which inputs are bound to a key, and
// may change at any time. Every object asks in every frame.
class InputController : public cocos2d::Ref {
public:
    enum EnumController : int { // the families of gamepads are those of InputGamepadData
        noController = -1,      // the pad is not connected
        xbox360Controller = 0,
        wirelessController = 1,
        otherController = 2,
        keyboardAndMouse = 3,
    };
    using EnumMove = int; // a direction as on a numeric keypad

    static InputController* create(int id, norv::data::InputMappingData* mapping, InputDataRaw* raw);
    InputController();
    ~InputController() override;
    void setGamepad(int number); // a negative number stands for keyboard and mouse
    void update(float dt);       // once a frame, after the devices

    // For a missing controller or binding, a key is not pressed, but releasing.
    bool isPressed(int key) const;
    bool isTriggered(int key) const;
    bool isReleased(int key) const;
    bool isReleasing(int key) const;                       // the key is neither pressed, triggered nor released
    bool isNonePressedAll() const { return mNonePressed; } // at the last update, all keys were releasing
    // For a mouse button, the pointer must also lie in that direction from the position (scene coordinates).
    bool isPressed(EnumMove move, cocos2d::Vec2 position, int key) const;
    bool isPressedOr(bool ignoreCancel) const; // whether any key is pressed, except the system's keys
    float getOperationKeyValue(int key) const; // -1 to 1

    // Functions for inputs: those of a gamepad, or PC codes
    bool isKeyPressed(int code) const;
    float getValue(int code) const;
    static int getBoundInput(const norv::data::InputMapping* row, EnumController type); // negative for none
    static const char* getKeyCodeNamePc(int pcCode) { return getPcCodeName(pcCode); }

    bool calcSceneMousePoint(cocos2d::Vec2& point) const; // false, and (-1, -1), outside the scene

    NORV_PROPERTY(int, Id, 0)
    NORV_PROPERTY(EnumController, Controller, noController)
    NORV_PROPERTY(int, GamepadNo, -1)
    NORV_PROPERTY(bool, ContainSystemKey, true) // whether isReleasing() looks at the system's keys
    NORV_RETAINED(norv::data::InputMappingData, InputMappingData)
    NORV_RETAINED(InputDataRaw, InputDataRaw)
    NORV_RETAINED(InputGamepadData, InputGamepadData) // of a gamepad
    NORV_RETAINED(InputKeyboardData, InputKeyboardData)
    NORV_RETAINED(InputMouseData, InputMouseData)

public:
    // --- only for plug-ins: no part of the program calls these ---
    bool isTriggeredOr(bool ignoreCancel) const;
    static const auto& getReservedKeyCodePcBase() { return reservedKeyCodes; }

private:
    struct Reading {
        bool pressed = false, triggered = false, released = false;
        // Any of the three; a move of the mouse doesn't count, because the pointer may rest anywhere.
        bool active = false;
    };
    struct Binding {
        int key;
        const norv::data::InputMapping* row;
    };

    bool isIdle() const;
    Reading read(int input) const;
    bool pointsTo(EnumMove move, cocos2d::Vec2 position) const;
    float getInputValue(int input) const;
    const std::vector<Binding>& getBindings() const;
    template<class Test>
    bool isAnyInput(int key, bool withSystemKeys, Test test) const;
    template<class Test>
    bool isAnyKey(bool ignoreCancel, Test test) const;

    bool mNonePressed = true;
    mutable std::vector<Binding> mBindings; // by operation key
    mutable cocos2d::RefPtr<cocos2d::__Dictionary> mBoundList;
    mutable unsigned int mBoundChanges = 0; // the list's number of changes when the bindings were made
};
