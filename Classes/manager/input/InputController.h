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

// Answers for one controller, 0 keyboard and mouse, 1 to 16 the gamepads: which of the game's operation keys are held,
// went down or went up in this frame. The project's input mapping says which inputs are bound to a key; it may change
// at any time. Queries come from every object in every frame.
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
    void setGamepad(int number); // negative: keyboard and mouse
    void update(float dt);       // once a frame, after the devices

    // Operation keys. Without controller or binding: not pressed, but releasing.
    bool isPressed(int key) const;
    bool isTriggered(int key) const;
    bool isReleased(int key) const;
    bool isReleasing(int key) const;                       // nothing goes on with it
    bool isNonePressedAll() const { return mNonePressed; } // nothing went on with any key at the last update
    // With the mouse, only when it points that way from the position (scene coordinates).
    bool isPressed(EnumMove move, cocos2d::Vec2 position, int key) const;
    bool isPressedOr(bool ignoreCancel) const; // any key; not the system's
    bool isTriggeredOr(bool ignoreCancel) const;
    float getOperationKeyValue(int key) const; // -1 to 1

    // Inputs: those of a gamepad, or PC codes
    bool isKeyPressed(int code) const;
    float getValue(int code) const;
    static int getBoundInput(const norv::data::InputMapping* row, EnumController type); // negative: none
    static const char* getKeyCodeNamePc(int pcCode) { return getPcCodeName(pcCode); }
    static const auto& getReservedKeyCodePcBase() { return reservedKeyCodes; }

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

private:
    struct Reading {
        bool pressed = false, triggered = false, released = false;
        bool active = false; // any of them, but for the mouse, which may rest anywhere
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
    mutable unsigned int mBoundChanges = 0; // of that list
};
