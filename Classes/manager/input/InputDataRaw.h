#pragma once

#include "Lib/values/Property.h"
#include "manager/input/InputGamepadData.h"
#include "manager/input/InputKeyboardData.h"
#include "manager/input/InputMouseData.h"

#include <array>
#include <string>
#include <vector>

// The state of all input devices. Events may arrive at any time. They wait here, in order, until the input manager
// applies them at the start of a frame.
class InputDataRaw : public cocos2d::Ref {
public:
    static constexpr int MAX_GAMEPAD = 16;

    struct DeviceData { // one event
        enum Kind {
            Connected,
            Disconnected,
            ButtonDown,
            ButtonUp,
            ButtonRepeat,
            Axis,
            MouseDown,
            MouseMove,
            MouseUp,
            MouseScroll,
            KeyPressed,
            KeyReleased,
            KeyRepeat,
            CharInput,
            RandomSeed,
            Restart,
        };
        Kind type;
        int deviceId = -1; // of a gamepad
        std::string deviceName{};
        int code = -1; // by the type: a button, an axis, an engine key code, a character or a seed of random numbers
        float axisValue = 0;
        int button = 0; // of the mouse
        int x = 0;
        int y = 0;
        int scrollX = 0;
        int scrollY = 0;
        int keyValue = -1;
    };

    static InputDataRaw* create() { return cocos2d::autoreleaseIf(true, new InputDataRaw); }
    InputDataRaw();

    void registerConnected(int deviceId, const std::string& name) { add({DeviceData::Connected, deviceId, name}); }
    void registerDisconnected(int deviceId, const std::string& name) {
        add({DeviceData::Disconnected, deviceId, name});
    }
    void registerButtonDown(int deviceId, const std::string& name, int button) {
        add({DeviceData::ButtonDown, deviceId, name, button});
    }
    void registerButtonUp(int deviceId, const std::string& name, int button) {
        add({DeviceData::ButtonUp, deviceId, name, button});
    }
    void registerButtonRepeat(int deviceId, const std::string& name, int button) {
        add({DeviceData::ButtonRepeat, deviceId, name, button});
    }
    void registerAxis(int deviceId, int axis, float value) { add({DeviceData::Axis, deviceId, "", axis, value}); }
    void registerMouseDown(int button, int x, int y) {
        add({.type = DeviceData::MouseDown, .button = button, .x = x, .y = y});
    }
    void registerMouseMove(int x, int y) { add({.type = DeviceData::MouseMove, .x = x, .y = y}); }
    void registerMouseUp(int button, int x, int y) {
        add({.type = DeviceData::MouseUp, .button = button, .x = x, .y = y});
    }
    void registerMouseScroll(int x, int y) { add({.type = DeviceData::MouseScroll, .scrollX = x, .scrollY = y}); }
    void registerKeyPressed(int engineCode, int value) { addKey(DeviceData::KeyPressed, engineCode, value); }
    void registerKeyReleased(int engineCode, int value) { addKey(DeviceData::KeyReleased, engineCode, value); }
    void registerKeyRepeat(int engineCode, int value) { addKey(DeviceData::KeyRepeat, engineCode, value); }
    void registerCharInput(int character) { addKey(DeviceData::CharInput, character, -1); }

    void applyRegisteredData();
    void update(); // ends the state "triggered" or "released" of the last frame
    void reset(bool all);

    void connected(const DeviceData& event);
    void disconnected(const DeviceData& event);
    InputGamepadData* getGamepad(int id) const {
        return id >= 0 && id < MAX_GAMEPAD ? mGamepadList[id].get() : nullptr;
    }

    NORV_RETAINED(InputMouseData, Mouse)
    NORV_RETAINED(InputKeyboardData, Keyboard)

public:
    // --- only for plug-ins: no part of the program calls these ---
    void registerRandomSeed(int seed) { addKey(DeviceData::RandomSeed, seed, -1); }
    void registerRestart(bool restart) { addKey(DeviceData::Restart, restart, -1); }
    const auto& getGamepadList() const { return mGamepadList; }

private:
    void add(DeviceData event) { mQueue.push_back(std::move(event)); }
    void addKey(DeviceData::Kind kind, int code, int value) { add({.type = kind, .code = code, .keyValue = value}); }
    void apply(const DeviceData& event);
    void applyButton(const DeviceData& event);
    void applyMouse(const DeviceData& event);
    void applyKey(const DeviceData& event);

    std::array<cocos2d::RefPtr<InputGamepadData>, MAX_GAMEPAD> mGamepadList;
    std::vector<DeviceData> mQueue;
    std::vector<DeviceData> mApplied; // a member to keep its memory
};
