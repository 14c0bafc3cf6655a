#include "manager/input/InputMouseData.h"

#include <algorithm>
#include <utility>

using namespace cocos2d;

// The pointer stays where it is, because a mouse only reports moves.
void InputMouseData::reset() {
    mInputList = {};
    mOldPoint = mMovePoint = mStartPoint = mScrollPoint = mOldScrollPoint = {};
    mMove = mMoveChecked = mWheelTrigger = mScrollChecked = false;
    mWheelRelease = 0;
}

void InputMouseData::update() {
    for (InputState& button : mInputList) button.update();
    mMove = mMove && !mMoveChecked;
    mMoveChecked = true;
    if (std::exchange(mScrollChecked, true)) stopWheel();
}

// A turn of the wheel is visible for one frame. The next frame shows that it stopped.
void InputMouseData::stopWheel() {
    const bool turned = mWheelRelease == 0 && mScrollPoint.y != 0;
    mWheelRelease = !turned ? 0 : mScrollPoint.y > 0 ? 1 : -1;
    mOldScrollPoint = turned ? mScrollPoint : Vec2::ZERO;
    mScrollPoint = {};
    mWheelTrigger = false;
}

InputState* InputMouseData::getInputData(int button) {
    return button >= 0 && button < buttonCount ? &mInputList[button] : nullptr;
}

bool InputMouseData::isPressOr() const {
    return std::any_of(mInputList.begin(), mInputList.end(), [](const InputState& b) { return b.getPressed(); });
}

Vec2 InputMouseData::setPoint(Vec2 point) { return mOldPoint = std::exchange(mPoint, point); }

Vec2 InputMouseData::setScrollPoint(Vec2 notches) {
    const bool startsOrTurns = notches.y < 0 ? mScrollPoint.y >= 0 : notches.y > 0 && mScrollPoint.y <= 0;
    mWheelTrigger = startsOrTurns || (mWheelTrigger && !mScrollChecked);
    mWheelRelease = 0;
    mScrollChecked = false;
    return mOldScrollPoint = std::exchange(mScrollPoint, notches);
}

void InputMouseData::setMove(bool move) {
    mMove = move;
    mMoveChecked = false;
}

Vec2 InputMouseData::CalcTransLeftUp(Vec2 point, Size from, Size to) {
    return {point.x * to.width / from.width, to.height - point.y * to.height / from.height};
}
