#include "Lib/display/ActionCommandTextUi.h"

#include "data/ObjectCommands_show.h"
#include "data/ProjectData.h"
#include "data/RunningGame.h"
#include "data/TextData.h"
#include "data/TimelineInfoData.h"
#include "Lib/action/ObjectAction.h"
#include "Lib/display/MessageWindowNode.h"
#include "Lib/display/ShownPlace.h"
#include "Lib/geometry/Vertex4.h"
#include "Lib/object/Object.h"
#include "Lib/scene/Camera.h"
#include "Lib/scene/Scene.h"
#include "Lib/scene/SceneBackground.h"
#include "Lib/scene/SceneLayer.h"
#include "Lib/scene/SceneShake.h"
#include "Lib/text/TextGui.h"
#include "render/ClippingRectangleNode.h"

#include <cmath>

using namespace cocos2d;

namespace norv {

namespace {

using Command = data::ObjectCommandTextData;

constexpr int inFront = 1001; // of everything else on a layer

float alignmentOf(Command::EnumHorzAlign align) {
    return align == Command::AlignLeft ? 0.5f : align == Command::AlignRight ? -0.5f : 0;
}

} // namespace

ActionCommandTextUi::ActionCommandTextUi(Object* object, Object* lockObject, Command* command)
    : Gui(object), mCommand(command), mLockObject(lockObject) {
    setCascadeOpacityEnabled(true);
}
ActionCommandTextUi::~ActionCommandTextUi() = default;

bool ActionCommandTextUi::open(MessageWindowNode* window, int fontId, float alignY) {
    const Color3B color(mCommand->getColorR(), mCommand->getColorG(), mCommand->getColorB());
    mText = TextGui::create(fontId, color, static_cast<uint8_t>(mCommand->getColorA()));
    if (!mText) return false;
    mAlign = {alignmentOf(mCommand->getHorzAlign()), alignY};
    mText->setAlign(mAlign.x, mAlign.y);
    mWindow = window;
    addChild(window);
    addChild(mText);
    changeHolder();
    mActionId = getActionId();
    findParent();
    return true;
}

void ActionCommandTextUi::findParent() {
    enum { background, frontLayer, overEverything };
    mLiesInScene = !isOfMenu();
    if (!mCommand->getPriority()) return getTargetObject()->addChild(this);
    const Scene* scene = getTargetObject()->getScene();
    SceneLayer* layer = nullptr;
    switch (mCommand->getPriorityType()) {
    case background:
        mLiesInScene = true;
        return scene->getSceneBackground()->addChild(this);
    case frontLayer:
        layer = getFrontLayer();
        break;
    case overEverything:
        layer = scene->getMenuLayer(Scene::topMostLayerId);
        break;
    }
    if (!layer) return; // the window runs unseen
    mLiesInScene = layer->getType() == SceneLayer::scene || layer->getLayerId() == Scene::topMostLayerId;
    layer->addChild(this, inFront);
}

SceneLayer* ActionCommandTextUi::getFrontLayer() const { return getTargetObject()->getScene()->getSceneLayerFront(); }

bool ActionCommandTextUi::getObjectStop() const { return getGameStop() || mCommand->getObjectStop(); }
bool ActionCommandTextUi::getGameStop() const { return mCommand->getGameStop(); }

// --- the text ---

const Size& ActionCommandTextUi::getWindowSize() const { return mWindow->getContentSize(); }

TextBox ActionCommandTextUi::getTextBox(int letterSpace, int lineSpace) const {
    const Size& size = getWindowSize();
    return {size.width,  size.height, mCommand->getLeftRightMargin(), mCommand->getTopBottomMargin(),
            letterSpace, lineSpace};
}

void ActionCommandTextUi::showText(const std::string& text, const TextBox& box) {
    mClipping ? mText->updateText(text, box) : mText->updateTextRender(text, box);
}

void ActionCommandTextUi::showText(const data::TextData* text) {
    std::list<int> usedTextIds = {mCommand->getTextId()};
    const data::ProjectData* project = data::project();
    showText(project->getExpandedText(nullptr, text->getText(nullptr), usedTextIds),
             getTextBox(text->getLetterSpacing(), text->getLineSpacing()));
}

void ActionCommandTextUi::scrollText(const TextBox& box, float shift) {
    mClipping ? mText->scrollText(box, shift) : mText->scrollTextRender(box, shift);
}

bool ActionCommandTextUi::changeHolder() {
    if (isUseClipping() == (mClipping != nullptr)) return false;
    mText->dropHolder();
    mText->removeFromParent();
    if (mClipping) {
        mClipping->removeFromParent();
        mClipping = nullptr;
        addChild(mText);
    } else {
        mClipping = ClippingRectangleNode::create();
        mClipping->setCascadeOpacityEnabled(true);
        mClipping->addChild(mText);
        addChild(mClipping);
    }
    return true;
}

// --- the place ---

bool ActionCommandTextUi::isOfMenu() const {
    const SceneLayer* layer = getTargetObject()->getSceneLayer();
    return layer->getType() == SceneLayer::menu && layer->getLayerId() != Scene::topMostLayerId;
}

bool ActionCommandTextUi::findPlace(Vec2* place) {
    const Object* object = getTargetObject();
    const bool isAtOther = mCommand->getPositionType() == Command::AtLockedObjects;
    mIsDelete = !object || (isAtOther && !mLockObject);
    if (mIsDelete) return false;
    if (mCommand->getPositionType() == Command::InScene) {
        *place = getScreenCorner();
    } else if (isAtOther) {
        *place = getPositionTransform(mLockObject.get()->getCenterPosition());
    } else if (mCommand->getUseConnect() && mCommand->getConnectId() >= 0) {
        Vertex4 area;
        const int id = mCommand->getConnectId();
        if (object->getTimeline(data::TimelineInfoData::Connection, id, area)) *place = area[0];
        setVisible(object->existsArea(id));
    } else {
        *place = getPositionTransform(object->getCenterPosition());
    }
    *place += Vec2(static_cast<float>(mCommand->getAdjustX()), -static_cast<float>(mCommand->getAdjustY()));
    return true;
}

const SceneLayer* ActionCommandTextUi::getLayerOfPlace() const {
    if (mCommand->getPositionType() == Command::InScene) return nullptr; // on the screen
    return (mLockObject ? mLockObject.get() : getTargetObject())->getSceneLayer();
}

// The screen's upper left corner.
Vec2 ActionCommandTextUi::getScreenCorner() const {
    const Camera* camera = getTargetObject()->getScene()->getCamera();
    const Size& screen = camera->getScreenSize();
    if (isOfMenu()) return {0, screen.height};
    return camera->getPosition() + Vec2(-screen.width / 2, screen.height / 2);
}

// The frame lies round the place, and the text in the frame. The clipping rectangle stands on the screen, not in the
// scene. So does the place of a menu's object, whose window may lie in the scene.
void ActionCommandTextUi::putAt(Vec2 place) {
    const Scene* scene = getTargetObject()->getScene();
    const Size& window = getWindowSize();
    getTargetObject()->getSceneLayer()->fade(this);
    if (mLiesInScene && isOfMenu()) place += scene->getCamera()->getNodePosition();
    place = getPlaceInHolder(getParent(), place, getLayerOfPlace());
    mWindow->setPosition(place);
    mText->setPosition(place - Vec2(mAlign.x * window.width, mAlign.y * window.height));
    if (!mClipping) return;
    Rect seen = mText->getBox();
    if (mLiesInScene) seen.origin += scene->getShake()->getMoveXY() - scene->getCamera()->getNodePosition();
    mClipping->setClippingRegion(seen);
}

bool ActionCommandTextUi::liesOn(const ActionCommandTextUi* other) const {
    const auto getMiddle = [](const ActionCommandTextUi* window) {
        return window->convertToWorldSpace(window->mWindow->getPosition());
    };
    const Vec2 way = getMiddle(this) - getMiddle(other);
    const Size &size = getWindowSize(), &otherSize = other->getWindowSize();
    return std::abs(way.x) * 2 < size.width + otherSize.width && std::abs(way.y) * 2 < size.height + otherSize.height;
}

// --- the end ---

int ActionCommandTextUi::getActionId() const {
    const ObjectAction* action = getTargetObject()->getCurrentObjectAction();
    return action ? action->getId() : -1;
}

bool ActionCommandTextUi::isOutdated() const {
    return mCommand->getActionChangeHide() && getTargetObject() && getActionId() != mActionId;
}

} // namespace norv
