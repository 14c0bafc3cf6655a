#include "Lib/display/ShownPicture.h"

#include "data/ObjectCommands_show.h"
#include "data/ProjectData.h"
#include "data/RunningGame.h"
#include "Lib/action/ObjectAction.h"
#include "Lib/animation/Player.h"
#include "Lib/display/GuiManager.h"
#include "Lib/display/ShownPlace.h"
#include "Lib/object/Object.h"
#include "Lib/scene/Scene.h"
#include "Lib/scene/SceneBackground.h"
#include "Lib/scene/SceneLayer.h"
#include "render/Sprite.h"

using namespace cocos2d;

namespace norv {

using Command = data::ObjectCommandPictureData;

ShownPicture::ShownPicture() = default;
ShownPicture::~ShownPicture() = default;

bool ShownPicture::init(Object* object, Command* command, Size size) {
    mObject = object;
    mObjectLayer = object->getSceneLayer();
    mCommand = command;
    mSize = command->getDefaultSize()
                ? size
                : Size(static_cast<float>(command->getWidth()), static_cast<float>(command->getHeight()));
    if (!choosePlace(object) || !findPosition(object, &mStart)) return false;
    mObjectAtStart = object->getCenterPosition();
    if (const ObjectAction* action = object->getCurrentObjectAction()) mActionId = action->getId();
    return true;
}

// The picture lies on its object's layer, unless the command lays it under or over everything in the scene.
bool ShownPicture::choosePlace(Object* object) {
    const Scene* scene = object->getScene();
    const Player* player = object->getPlayer();
    const bool isBehind = player && player->getTimelineBackside(mCommand->getConnectId());
    const bool isOfMenu = mObjectLayer->getType() == SceneLayer::menu;
    mLocalZ = isBehind ? -6 : 3;
    mIsOnMenu = isOfMenu && (belongsToObjectOfMenu() || !mCommand->getPriority());
    mPlace = mIsOnMenu && belongsToObjectOfMenu() ? static_cast<Node*>(object) : mObjectLayer.get();
    if (mIsOnMenu || !mCommand->getPriority()) return true;
    enum { background, frontLayer, overEverything };
    switch (mCommand->getPriorityType()) {
    case background:
        mPlace = scene->getSceneBackground();
        mLocalZ = 0;
        break;
    case frontLayer:
        mPlace = scene->getSceneLayerFront();
        break;
    case overEverything:
        mPlace = scene->getMenuLayer(Scene::topMostLayerId);
        mLocalZ = 1000;
        break;
    }
    return mPlace != nullptr;
}

// False while the object's animation lacks the picture's connection point.
bool ShownPicture::findPosition(const Object* object, Vec2* position) const {
    const Size screen = data::project()->getScreenSize();
    Vec2 place;
    if (mCommand->getPositionType() == Command::InScene) {
        const Vec2 area = mIsOnMenu ? Vec2(screen.width, screen.height) : object->getScene()->getSceneSize();
        const auto align = [](int alignment, float length, float size) {
            if (alignment == Command::AlignLeft) return size / 2;
            return alignment == Command::AlignRight ? length - size / 2 : length / 2;
        };
        place = {align(mCommand->getHorzAlign(), area.x, mSize.width),
                 align(mCommand->getVertAlign(), area.y, mSize.height)};
    } else {
        place = object->getCenterPosition();
        const bool isAtPoint = mCommand->getPositionType() == Command::AtThisObject && mCommand->getUseConnect() &&
                               mCommand->getConnectId() >= 0;
        if (isAtPoint && !object->findConnectionPoint(mCommand->getConnectId(), &place)) return false;
    }
    place += Vec2(static_cast<float>(mCommand->getAdjustX()), static_cast<float>(mCommand->getAdjustY()));
    *position = mIsOnMenu ? Vec2(place.x, screen.height - place.y)
                          : Scene::getPositionCocos2dFromScene(place, object->getScene());
    return true;
}

void ShownPicture::place(Sprite* sprite) {
    mSprite = sprite;
    sprite->setContentSize(mSize);
    sprite->setPosition(mStart);
}

bool ShownPicture::stopsGame() const { return mCommand->getStopGame(); }

void ShownPicture::showAtPlace(Node* node) const {
    mPlace->addChild(node, mLocalZ);
    node->setCameraMask(mPlace->getCameraMask());
}

void ShownPicture::show() {
    showAtPlace(mSprite);
    setWaits(-1);
}

void ShownPicture::remove(bool isDrawnOnceMore) {
    GuiManager::getInstance()->takeOff(mSprite, isDrawnOnceMore);
    setWaits(0);
}

void ShownPicture::setWaits(int duration300) const {
    Scene* scene = mObjectLayer->getScene();
    if (mCommand->getStopObject()) {
        scene->forEachObject(mObjectLayer->getType(),
                             [duration300](Object* object) { object->setWaitDuration300(duration300); });
    }
    if (mCommand->getStopGame()) scene->setWaitDuration300(duration300);
}

// The picture goes with its object, so that it stays beside it.
void ShownPicture::changeLayer(SceneLayer* layer) {
    if (mPlace == mObjectLayer) {
        mPlace = layer;
        mSprite->removeFromParent();
        showAtPlace(mSprite);
    }
    mObjectLayer = layer;
}

void ShownPicture::update(float) {
    const Object* object = mObject.get();
    if (!object || mCommand->getPositionType() == Command::InScene) return;
    if (object->getSceneLayer() != mObjectLayer) changeLayer(object->getSceneLayer());
}

void ShownPicture::follow() {
    const Object* object = mObject.get();
    if (!object || mCommand->getPositionType() == Command::InScene) return;
    const Vec2 way = object->getCenterPosition() - mObjectAtStart;
    mSprite->setPosition(getPlaceInHolder(mPlace, mStart + Vec2(way.x, -way.y), object->getSceneLayer()));
}

bool ShownPicture::hasActionChanged() const {
    if (!mCommand->getHideOnObjectActionChange()) return false;
    const Object* object = mObject.get();
    const ObjectAction* action = object ? object->getCurrentObjectAction() : nullptr;
    return !action || action->getId() != mActionId;
}

} // namespace norv
