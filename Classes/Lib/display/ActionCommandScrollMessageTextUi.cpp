#include "Lib/display/ActionCommandScrollMessageTextUi.h"

#include "data/ObjectCommands_show.h"
#include "data/ProjectData.h"
#include "data/RunningGame.h"
#include "data/TextData.h"
#include "Lib/display/MessageWindowNode.h"
#include "manager/input/InputManager.h"

#include <utility>

using namespace cocos2d;

namespace norv {

using Command = data::ObjectCommandScrollMessageShowData;

ActionCommandScrollMessageTextUi* ActionCommandScrollMessageTextUi::create(Object* object, Object* lockObject,
                                                                           Command* command) {
    auto* window = new ActionCommandScrollMessageTextUi(object, lockObject, command);
    return autoreleaseIf(window->init(), window);
}

ActionCommandScrollMessageTextUi::ActionCommandScrollMessageTextUi(Object* object, Object* lockObject, Command* command)
    : ActionCommandTextUi(object, lockObject, command), mData(command) {}
ActionCommandScrollMessageTextUi::~ActionCommandScrollMessageTextUi() = default;

// The text begins and ends just outside the window.
bool ActionCommandScrollMessageTextUi::init() {
    const data::TextData* text = data::project()->getTextData(mData->getTextId());
    if (!text || !open(MessageWindowNode::create(mData), static_cast<int>(text->getFontId()), 0)) return false;
    showText(text);
    mBox = getTextBox(text->getLetterSpacing(), text->getLineSpacing());
    const auto margin = static_cast<float>(mData->getTopBottomMargin());
    mShift = margin - getWindowSize().height;
    mEnd = margin + static_cast<float>(getText()->getRealHeight());
    if (!mData->getScrollUp()) std::swap(mShift, mEnd);
    scrollText(mBox, mShift);
    mWasReleased = !InputManager::getInstance()->isPressed(mData->getKeyId(), InputManager::anyPlayer);
    return true;
}

void ActionCommandScrollMessageTextUi::update(float) {
    Vec2 place;
    if (!findPlace(&place)) return;
    changeHolder();
    const float step = getStep();
    mShift += mData->getScrollUp() ? step : -step;
    scrollText(mBox, mShift);
    putAt(place);
    mIsDelete = mData->getScrollUp() ? mShift >= mEnd : mShift <= mEnd;
}

bool ActionCommandScrollMessageTextUi::isMoving() const { return mData->getScrollSpeed() >= 0.001; }

float ActionCommandScrollMessageTextUi::getStep() {
    const double speed = mData->getScrollSpeed();
    InputManager* input = InputManager::getInstance();
    const int key = mData->getKeyId();
    if (!mData->getSpeedUpByKey() || key < 0) return static_cast<float>(speed);
    const bool isFaster = mWasReleased && input->isPressed(key, InputManager::anyPlayer);
    if (!mWasReleased) mWasReleased = input->isReleased(key, -1, 2, -1, 1);
    return static_cast<float>(isFaster ? speed * 2 : speed);
}

} // namespace norv
