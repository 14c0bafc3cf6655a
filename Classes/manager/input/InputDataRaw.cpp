#include "manager/input/InputDataRaw.h"

#include "manager/GameManager.h"
#include "platform/Platform.h"

using namespace cocos2d;

InputDataRaw::InputDataRaw() : mMouse(InputMouseData::create()), mKeyboard(InputKeyboardData::create()) {
    for (auto& gamepad : mGamepadList) gamepad = InputGamepadData::create();
}

void InputDataRaw::update() {
    for (const auto& gamepad : mGamepadList) gamepad->update();
    mKeyboard->update();
    mMouse->update();
}

void InputDataRaw::reset(bool all) {
    mMouse->reset();
    mKeyboard->reset(all);
    for (const auto& gamepad : mGamepadList) gamepad->reset(all);
}

// --- events ---

// One of the events can restart the game, whose plug-ins may send new events. Those are for the next frame.
void InputDataRaw::applyRegisteredData() {
    mApplied.swap(mQueue);
    for (const DeviceData& event : mApplied) apply(event);
    mApplied.clear();
}

void InputDataRaw::apply(const DeviceData& event) {
    switch (event.type) {
    case DeviceData::Connected:
        return connected(event);
    case DeviceData::Disconnected:
        return disconnected(event);
    case DeviceData::ButtonDown:
    case DeviceData::ButtonUp:
    case DeviceData::ButtonRepeat:
        return applyButton(event);
    case DeviceData::Axis:
        if (InputGamepadData* gamepad = getGamepad(event.deviceId); gamepad && gamepad->getConnected()) {
            gamepad->setAxis(event.code, event.axisValue);
        }
        return;
    case DeviceData::MouseDown:
    case DeviceData::MouseMove:
    case DeviceData::MouseUp:
    case DeviceData::MouseScroll:
        return applyMouse(event);
    case DeviceData::KeyPressed:
    case DeviceData::KeyReleased:
    case DeviceData::KeyRepeat:
        return applyKey(event);
    case DeviceData::CharInput:
        mKeyboard->setCharInputData(event.code);
        return;
    case DeviceData::RandomSeed:
        return platform::seedRandom(event.code);
    case DeviceData::Restart:
        if (event.code > 0) GameManager::getInstance()->restartProjectData();
        return;
    }
}

void InputDataRaw::connected(const DeviceData& event) {
    if (InputGamepadData* gamepad = getGamepad(event.deviceId)) gamepad->connect(event.deviceName);
}

// Held inputs are released, because the pad can't report their release any more.
void InputDataRaw::disconnected(const DeviceData& event) {
    if (InputGamepadData* gamepad = getGamepad(event.deviceId)) gamepad->reset(true);
}

void InputDataRaw::applyButton(const DeviceData& event) {
    connected(event); // a button event may come before the pad's connection is reported
    InputGamepadData* gamepad = getGamepad(event.deviceId);
    InputGamepadData::InputData* button = gamepad ? gamepad->getInput(event.code) : nullptr;
    if (!button) return;
    if (event.type == DeviceData::ButtonRepeat) return button->setPressed(true);
    const bool down = event.type == DeviceData::ButtonDown;
    if (down) {
        button->press();
    } else {
        button->release();
    }
    button->setValue(down);
}

void InputDataRaw::applyMouse(const DeviceData& event) {
    if (event.type == DeviceData::MouseScroll) {
        mMouse->setScrollPoint(Vec2(event.scrollX, event.scrollY));
        return;
    }
    const Vec2 point(event.x, event.y);
    if (event.type == DeviceData::MouseMove) {
        mMouse->setPoint(point);
        mMouse->setMove(true);
        if (mMouse->isPressOr()) mMouse->setMovePoint(point);
        return;
    }
    InputState* button = mMouse->getInputData(event.button);
    if (!button) return;
    mMouse->setMovePoint(point);
    if (event.type == DeviceData::MouseDown) {
        button->press();
        mMouse->setStartPoint(point);
    } else {
        button->release();
    }
}

void InputDataRaw::applyKey(const DeviceData& event) {
    const int keyCode = getKeyCode(event.code);
    if (keyCode < 0) return;
    if (event.type == DeviceData::KeyPressed) {
        mKeyboard->setPressData(keyCode, event.keyValue);
    } else if (event.type == DeviceData::KeyReleased) {
        mKeyboard->setReleaseData(keyCode, event.keyValue);
    } else {
        mKeyboard->setRepeatData(keyCode, event.keyValue);
    }
}
