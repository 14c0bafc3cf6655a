#include "manager/input/InputController.h"

#include "data/InputMappingData.h"
#include "Lib/geometry/Direction.h"
#include "Lib/scene/Camera.h"
#include "Lib/scene/Scene.h"
#include "manager/GameManager.h"
#include "manager/input/KeyCodes.h"
#include "render/Camera.h"

#include <algorithm>
#include <cmath>

using namespace cocos2d;
using norv::data::InputMapping;

namespace {

bool isSystemKey(int key) { return norv::data::InputMappingData::checkSystemKey(key); }

} // namespace

InputController* InputController::create(int id, norv::data::InputMappingData* mapping, InputDataRaw* raw) {
    auto* controller = new InputController;
    controller->mId = id;
    controller->mInputMappingData = mapping;
    controller->mInputDataRaw = raw;
    return autoreleaseIf(true, controller);
}

InputController::InputController() = default;
InputController::~InputController() = default;

void InputController::setGamepad(int number) {
    if (number < 0) {
        mInputGamepadData = nullptr;
        mInputKeyboardData = mInputDataRaw->getKeyboard();
        mInputMouseData = mInputDataRaw->getMouse();
        mController = keyboardAndMouse;
        return;
    }
    mInputGamepadData = mInputDataRaw->getGamepad(number);
    mInputKeyboardData = nullptr;
    mInputMouseData = nullptr;
    mGamepadNo = number;
    update(0);
}

void InputController::update(float) {
    if (mInputGamepadData) {
        mController =
            mInputGamepadData->getConnected() ? EnumController(mInputGamepadData->getGamepadType()) : noController;
    }
    mNonePressed = isIdle();
}

// --- bindings ---

int InputController::getBoundInput(const InputMapping* row, EnumController type) {
    switch (type) {
    case xbox360Controller:
        return row->mCustom1Input;
    case wirelessController:
        return row->mCustom2Input;
    case otherController:
        return row->mDiInput;
    case keyboardAndMouse:
        return row->mPcInput;
    case noController:
        break;
    }
    return -1;
}

// The rows themselves are read at each query, because the game changes them in place. Rows may be added and removed at
// any time, and the configuration brings a new list.
const std::vector<InputController::Binding>& InputController::getBindings() const {
    __Dictionary* list = mInputMappingData ? mInputMappingData->mInputMappingList.get() : nullptr;
    const unsigned int changes = list ? list->getChanges() : 0;
    if (list == mBoundList && changes == mBoundChanges) return mBindings;
    mBoundList = list;
    mBoundChanges = changes;
    mBindings.clear();
    for (const InputMapping* row : walk<InputMapping>(list)) mBindings.push_back({row->mKeyId, row});
    std::stable_sort(mBindings.begin(), mBindings.end(),
                     [](const Binding& a, const Binding& b) { return a.key < b.key; });
    return mBindings;
}

template<class Test>
bool InputController::isAnyInput(int key, bool withSystemKeys, Test test) const {
    if (mController == noController || (!withSystemKeys && isSystemKey(key))) return false;
    const std::vector<Binding>& bindings = getBindings();
    auto binding = std::lower_bound(bindings.begin(), bindings.end(), key,
                                    [](const Binding& binding, int key) { return binding.key < key; });
    for (; binding != bindings.end() && binding->key == key; ++binding) {
        if (test(getBoundInput(binding->row, mController))) return true;
    }
    return false;
}

// --- operation keys ---

bool InputController::isPressed(int key) const {
    return isAnyInput(key, true, [this](int input) { return read(input).pressed; });
}

bool InputController::isTriggered(int key) const {
    return isAnyInput(key, true, [this](int input) { return read(input).triggered; });
}

bool InputController::isReleased(int key) const {
    return isAnyInput(key, true, [this](int input) { return read(input).released; });
}

bool InputController::isReleasing(int key) const {
    return !isAnyInput(key, mContainSystemKey, [this](int input) { return read(input).active; });
}

bool InputController::isIdle() const {
    if (mController == noController) return true;
    const std::vector<Binding>& bindings = getBindings();
    return std::none_of(bindings.begin(), bindings.end(), [this](const Binding& binding) {
        return read(getBoundInput(binding.row, mController)).active;
    });
}

bool InputController::isPressed(EnumMove move, Vec2 position, int key) const {
    return isAnyInput(key, false, [&](int input) {
        if (!read(input).pressed) return false;
        const int code = mController == keyboardAndMouse ? resolvePcCode(input) : 0;
        const bool isPointer = code < 0 && code >= mouseMove; // any move of the mouse, but not the wheel
        return !isPointer || pointsTo(move, position);
    });
}

bool InputController::pointsTo(EnumMove move, Vec2 position) const {
    Vec2 mouse;
    if (!calcSceneMousePoint(mouse)) return false;
    const Vec2 way =
        norv::Scene::getPositionCocos2dFromScene(mouse) - norv::Scene::getPositionCocos2dFromScene(position);
    return getDirectionFromDegree(getDegreeFromVector(way)) == move;
}

// When several keys are active, the last one in the mapping's order decides, because games rely on it.
template<class Test>
bool InputController::isAnyKey(bool ignoreCancel, Test test) const {
    bool found = false;
    if (mController == noController || !mInputMappingData) return false;
    for (const InputMapping* row : walk<InputMapping>(mInputMappingData->mInputMappingList.get())) {
        if (isAnyInput(row->mKeyId, false, test)) found = !ignoreCancel || row->mKeyId != cancelKey;
    }
    return found;
}

bool InputController::isPressedOr(bool ignoreCancel) const {
    return isAnyKey(ignoreCancel, [this](int input) { return read(input).active; });
}

bool InputController::isTriggeredOr(bool ignoreCancel) const {
    return isAnyKey(ignoreCancel, [this](int input) { return read(input).triggered; });
}

float InputController::getOperationKeyValue(int key) const {
    if (mController == keyboardAndMouse) return isPressed(key);
    float greatest = 0;
    isAnyInput(key, true, [&](int input) {
        const float value = getInputValue(input);
        if (std::abs(value) > std::abs(greatest)) greatest = value;
        return false;
    });
    return greatest;
}

// --- inputs ---

InputController::Reading InputController::read(int input) const {
    const auto readState = [](const InputState& state) {
        return Reading{state.getPressed(), state.getTriggered(), state.getReleased(), !state.isIdle()};
    };
    if (mController != keyboardAndMouse) {
        const auto* state = mInputGamepadData ? mInputGamepadData->getInput(input) : nullptr;
        return state ? readState(*state) : Reading{};
    }
    const int code = resolvePcCode(input);
    if (code > 0) return readState(mInputKeyboardData->getInputData(code));
    const float wheel = mInputMouseData->getScrollPoint().y;
    const bool wheelStarted = mInputMouseData->getWheelTrigger();
    switch (code) {
    case mouseLeft:
    case mouseRight:
    case mouseMiddle:
        return readState(*mInputMouseData->getInputData(mouseLeft - code));
    case mouseMove:
        return {mInputMouseData->getMove(), mInputMouseData->getMove(), !mInputMouseData->getMove(), false};
    case wheelUp:
        return {wheel < 0, wheelStarted && wheel < 0, mInputMouseData->getWheelRelease() < 0 && wheel >= 0, wheel < 0};
    case wheelDown:
        return {wheel > 0, wheelStarted && wheel > 0, mInputMouseData->getWheelRelease() > 0 && wheel <= 0, wheel > 0};
    }
    return {};
}

bool InputController::isKeyPressed(int code) const { return mController != noController && read(code).pressed; }

float InputController::getValue(int code) const {
    if (mController == keyboardAndMouse) return isKeyPressed(code);
    const auto* input = mController != noController ? mInputGamepadData->getInput(code) : nullptr;
    return input ? input->getValue() : 0;
}

// The value of a stick's direction is its half of the axis.
float InputController::getInputValue(int input) const {
    const auto type = static_cast<InputGamepadData::EnumGamepadType>(mController);
    for (const auto& direction : InputGamepadData::getStickDirections(type)) {
        if (direction.input != input) continue;
        const float value = getValue(direction.axisInput);
        return value * direction.valueSide > 0 ? value : 0;
    }
    return getValue(input);
}

// --- the mouse in the scene ---

// The pixel below the pointer shows a small area of the scene. The upper left corner of this area is the mouse's place,
// which works for turned and flipped views, too.
bool InputController::calcSceneMousePoint(Vec2& point) const {
    const norv::Scene* scene = GameManager::getInstance()->getCurrentScene();
    if (!scene) return true;
    const Mat4 toScene = scene->getCamera()->getCamera()->getViewMatrix().getInversed();
    const Vec2 pixel = mInputDataRaw->getMouse()->getPoint();
    const Vec2 corner = toScene.transformPoint(pixel), opposite = toScene.transformPoint(pixel + Vec2(1, -1));
    const auto withoutError = [](float value) { return std::round(value * 256) / 256; }; // rounding errors of sines
    point = norv::Scene::getPositionSceneFromCocos2d(
        {withoutError(std::min(corner.x, opposite.x)), withoutError(std::max(corner.y, opposite.y))}, scene);
    const Vec2 size = scene->getSceneSize();
    const bool isInside = point.x >= 0 && point.x < size.x && point.y >= 0 && point.y < size.y;
    if (!isInside) point = {-1, -1};
    return isInside;
}
