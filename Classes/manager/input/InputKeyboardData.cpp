#include "manager/input/InputKeyboardData.h"

void InputKeyboardData::reset(bool all) {
    mIgnored = false;
    mPressDataList.clear();
    if (!all) return;
    for (int code = 0; code < keyCodeCount; ++code) {
        mInputList[code] = {};
        mInputList[code].setKeyCode(code);
    }
}

void InputKeyboardData::update() {
    for (InputData& key : mInputList) key.update();
}

InputKeyboardData::InputData* InputKeyboardData::setPressData(int keyCode, int keyValue) {
    InputData* key = setRepeatData(keyCode, keyValue);
    key->press();
    return key;
}

// A key that was pressed before the last reset isn't released, because the game doesn't know of the press any more.
InputKeyboardData::InputData* InputKeyboardData::setReleaseData(int keyCode, int keyValue) {
    InputData* key = &mInputList[keyCode];
    if (!key->getPressed()) return nullptr;
    key->release();
    std::erase(mPressDataList, key);
    return key;
}

InputKeyboardData::InputData* InputKeyboardData::setRepeatData(int keyCode, int keyValue) {
    InputData* key = &mInputList[keyCode];
    key->setPressed(true);
    key->setKeyValue(keyValue);
    mPressDataList.push_back(key);
    return key;
}

InputKeyboardData::InputData* InputKeyboardData::setCharInputData(int character) {
    if (mPressDataList.empty()) return nullptr;
    InputData* key = mPressDataList.front();
    mPressDataList.erase(mPressDataList.begin());
    return key;
}

const InputKeyboardData::InputData& InputKeyboardData::getInputData(int keyCode) const {
    static const InputData none;
    return keyCode >= 0 && keyCode < keyCodeCount ? mInputList[keyCode] : none;
}
