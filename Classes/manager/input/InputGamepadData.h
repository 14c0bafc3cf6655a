#pragma once

#include "Lib/values/Property.h"
#include "manager/input/InputState.h"

#include <array>
#include <span>
#include <string>

// One game controller in this frame. Its inputs are the buttons, 0 to 17, the axes, from 18 on, and the directions of
// its sticks, 24 to 31. Pads outside the two known families have directions only: two for each axis, from 18 on.
class InputGamepadData : public cocos2d::Ref {
public:
    enum EnumGamepadType : int { xbox360 = 0, wireless = 1, otherGamepad = 2 };
    static EnumGamepadType getGamepadType(const std::string& name);

    class InputData : public InputState {
    public:
        enum EnumType : int { button = 0, axis = 1, direction = 2 };
        float getValue() const { return mValue; }
        void setValue(float value);        // a value beyond half of the way presses the input, one below releases it
        void setTriggerValue(float value); // the same for an axis that rests at -1
        bool isValueSet() const { return mValueSet; }

    private:
        bool changeValue(float value);
        float mValue = 0;
        bool mValueSet = false; // the first value is the input's resting place

        NORV_PROPERTY(EnumType, Type, button)
    };
    static constexpr int inputCount = 32;
    static constexpr int firstAxis = 18;
    static constexpr int firstDirection = 24;
    static constexpr int maxAxes = 7;

    // A direction of a stick and the axis it belongs to. Pushing the axis to that side presses it.
    struct StickDirection {
        int input;
        int axisInput;
        int side;      // 1 or -1
        int valueSide; // the half of the axis that gives the direction's value
    };
    static std::span<const StickDirection> getStickDirections(EnumGamepadType type); // empty for other pads

    static InputGamepadData* create() { return cocos2d::autoreleaseIf(true, new InputGamepadData); }
    InputGamepadData() { setup(otherGamepad); }
    void connect(const std::string& name);
    void setup(EnumGamepadType type);
    // `all` when the pad was disconnected; otherwise inputs keep their values, so that held inputs stay held.
    void reset(bool all);
    void update();

    void setAxis(int axis, float value);
    const char* getName() const { return mName.empty() ? nullptr : mName.c_str(); }
    EnumGamepadType getGamepadType() const { return mGamepadType; }
    InputData* getInput(int id) { return id >= 0 && id < inputCount ? &mInputList[id] : nullptr; }
    const std::array<InputData, inputCount>& getInputList() const { return mInputList; }

    NORV_PROPERTY(bool, Connected, false)
    NORV_PROPERTY(bool, Ignored, false)

private:
    std::string mName;
    EnumGamepadType mGamepadType = otherGamepad;
    std::array<InputData, inputCount> mInputList;
};
