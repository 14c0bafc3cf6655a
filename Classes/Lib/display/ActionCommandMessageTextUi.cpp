#include "Lib/display/ActionCommandMessageTextUi.h"

#include "data/ObjectCommands_show.h"
#include "data/PlayObjectData.h"
#include "data/ProjectData.h"
#include "data/RunningGame.h"
#include "data/TextData.h"
#include "Lib/action/ObjectAction.h"
#include "Lib/display/MessageWindowNode.h"
#include "Lib/object/Object.h"
#include "Lib/scene/Scene.h"
#include "Lib/scene/SceneLayer.h"
#include "Lib/text/NumberText.h"
#include "Lib/text/TextGui.h"
#include "manager/input/InputManager.h"
#include "render/Renderer.h"

#include <utility>

using namespace cocos2d;

namespace norv {

using Command = data::ObjectCommandMessageShowData;

ActionCommandMessageTextUi* ActionCommandMessageTextUi::create(Object* object, Object* lockObject, Command* command) {
    auto* window = new ActionCommandMessageTextUi(object, lockObject, command);
    return autoreleaseIf(window->init(), window);
}

ActionCommandMessageTextUi::ActionCommandMessageTextUi(Object* object, Object* lockObject, Command* command)
    : ActionCommandTextUi(object, lockObject, command), mData(command),
      mRest300(static_cast<float>(command->getDuration300())) {}
ActionCommandMessageTextUi::~ActionCommandMessageTextUi() = default;

bool ActionCommandMessageTextUi::init() {
    const data::TextData* text = data::project()->getTextData(mData->getTextId());
    if (mData->getTextFlag() && !text) return false;
    const int fontId = mData->getTextFlag() ? static_cast<int>(text->getFontId()) : mData->getFontId();
    const int align = mData->getVertAlign();
    const float alignY = align == Command::AlignTop ? -0.5f : align == Command::AlignBottom ? 0.5f : 0;
    if (!open(MessageWindowNode::create(mData), fontId, alignY)) return false;
    if (mData->getTextFlag()) showText(text);
    return true;
}

SceneLayer* ActionCommandMessageTextUi::getFrontLayer() const {
    constexpr int frontId = 1;
    if (!isOfMenu()) return ActionCommandTextUi::getFrontLayer();
    SceneLayer* front = getTargetObject()->getScene()->getMenuLayer(frontId);
    return front ? front : getTargetObject()->getSceneLayer();
}

void ActionCommandMessageTextUi::update(float dt) {
    Vec2 place;
    if (!findPlace(&place)) return;
    updateContent();
    putAt(Renderer::toPixel(place));
    updateEnd(dt);
}

void ActionCommandMessageTextUi::updateContent() {
    const bool isOutdated = changeHolder();
    if (mData->getTextFlag()) {
        const data::TextData* text = data::project()->getTextData(mData->getTextId());
        if (isOutdated && text) showText(text);
        return;
    }
    const data::PlayVariableData* variable = getPlayVariableData();
    const double value = variable ? variable->getValue() : std::numeric_limits<double>::quiet_NaN();
    if (!isOutdated && isSameNumber(value, mShownValue)) return;
    mShownValue = value;
    const NumberFormat format = {mData->getDigitFlag(), mData->getDigits(), mData->getZeroPadding(), mData->getComma(),
                                 mData->getWithoutDecimalPlaces()};
    showText(formatNumber(value, format), getTextBox());
}

const data::PlayVariableData* ActionCommandMessageTextUi::getPlayVariableData() const {
    const Object* object = getTargetObject();
    const int id = mData->getVariableId();
    if (mData->getVariableObjectId() != lockedByOwner) {
        return findVariable(mData->getVariableObjectId(), mData->getVariableQualifierId(), id);
    }
    const data::PlayVariableData* found = nullptr;
    object->getScene()->anyLocked(object->getSceneLayer()->getType(), [&](const Object* other) {
        const bool isLocked = other->getPlayObjectData()->isLocked(object->getInstanceId());
        if (isLocked) found = other->getPlayObjectData()->getVariableData(id);
        return isLocked;
    });
    return found;
}

void ActionCommandMessageTextUi::updateEnd(float dt) {
    if (!mData->getDurationUnlimited()) {
        mRest300 -= dt * 300;
        if (mRest300 <= 0) mIsDelete = true;
    }
    const bool wasNew = std::exchange(mIsNew, false);
    if (mIsDelete || wasNew || !mData->getCloseByKey()) return;
    mIsDelete = InputManager::getInstance()->isTriggered(mData->getKeyId());
    if (mIsDelete && getObjectStop()) InputManager::getInstance()->forgetEvents();
}

} // namespace norv
