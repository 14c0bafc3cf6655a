#include "data/ObjectCommands.h"
#include "data/ProjectData.h"
#include "data/RunningGame.h"
#include "data/SceneData.h"
#include "Lib/action/ObjectAction.h"
#include "Lib/display/ParticleManager.h"
#include "Lib/object/Object.h"
#include "Lib/object/ObjectWalk.h"
#include "Lib/scene/Scene.h"
#include "Lib/scene/SceneLayer.h"
#include "Lib/values/Ticks.h"
#include "Lib/values/ValueTimers.h"
#include "manager/GameManager.h"

#include <vector>

using namespace cocos2d;

namespace norv {

namespace {

// Menus slide in by the whole screen, and leave in the same direction.
enum EffectType { none = -1, upwards = 0, downwards = 1, leftwards = 2, rightwards = 3 };

Vec2 startOfSlide(int effectType) {
    const Size size = data::project()->getSceneSize(data::project()->getMenuSceneData());
    switch (effectType) {
    case upwards:
        return {0, -size.height};
    case downwards:
        return {0, size.height};
    case leftwards:
        return {size.width, 0};
    case rightwards:
        return {-size.width, 0};
    }
    return {};
}

} // namespace

// --- the scene and its layers ---

void ObjectAction::execActionSceneTerminate(data::ObjectCommandSceneTerminateData*) {
    GameManager::getInstance()->setNeedTerminateScene(true);
    // An object of a menu doesn't count: it may have saved the game on the way to the title, and each load would lead
    // there again.
    getScene()->setEnder({});
    if (getSceneLayer()->getType() == SceneLayer::scene) getScene()->setEnder(mOwner);
}

std::vector<SceneLayer*> ObjectAction::chooseLayers(const data::ObjectCommandLayerData* command) const {
    std::vector<SceneLayer*> chosen;
    for (SceneLayer* layer : walk<SceneLayer>(getScene()->getSceneLayerList())) {
        const bool isNamed = layer->getLayerId() - 1 == command->getLayerIndex();
        if (isNamed != command->getExceptFlag()) chosen.push_back(layer);
    }
    return chosen;
}

void ObjectAction::setLayerVisible(const data::ObjectCommandLayerData* command, bool visible) {
    for (SceneLayer* layer : chooseLayers(command)) {
        layer->setIsVisible(visible);
        ParticleManager::getInstance()->setVisible(layer->getLayerId(), visible);
    }
}

// Effects, particles and bullets on an inactive layer stand still, too.
void ObjectAction::setLayerActive(const data::ObjectCommandLayerData* command, bool active) {
    if (command->getLayerIndex() < 0) return;
    for (SceneLayer* layer : chooseLayers(command)) layer->setActiveFlg(active);
}

void ObjectAction::execActionLayerHide(data::ObjectCommandLayerHide* command) { setLayerVisible(command, false); }
void ObjectAction::execActionLayerShow(data::ObjectCommandLayerShow* command) { setLayerVisible(command, true); }
void ObjectAction::execActionLayerDisable(data::ObjectCommandLayerDisable* command) { setLayerActive(command, false); }
void ObjectAction::execActionLayerEnable(data::ObjectCommandLayerEnable* command) { setLayerActive(command, true); }

// --- menus ---

void ObjectAction::execActionMenuShow(data::ObjectCommandMenuShowData* command) {
    const data::SceneData* menuScene = data::project()->getMenuSceneData();
    if (command->getLayerId() < 0 || !menuScene || !menuScene->getLayer(command->getLayerId())) return;
    const RefPtr<SceneLayer> ownLayer = getSceneLayer(); // a full list of menus may close this very layer
    SceneLayer* layer = getScene()->showMenuLayer(command->getLayerId());
    layer->setOpener(ownLayer->getType() == SceneLayer::scene ? mOwner : ownLayer->getOpener());
    getScene()->chooseSingleInstances(layer);
    const float seconds = toSeconds(command->getDuration300());
    if (command->getUseEffect()) {
        TimerVec2* place = layer->getPositionValue();
        place->setValue(startOfSlide(command->getEffectType()), 0);
        place->update(0); // sets the value at once
        layer->setPosition(place->getValue());
        place->setValue({}, seconds);
    }
    if (command->getFadein()) {
        layer->setFade(0, 0);
        layer->updateAlpha(0);
        layer->setFade(255, seconds);
    }
    // The menu's objects take their places in one update, and stand still until the menu has arrived. They may show
    // other menus, and these the first one again, so the depth is limited.
    const bool arrives = command->getUseEffect() || command->getFadein();
    static int openingMenus = 0;
    constexpr int mostOpeningMenus = 8;
    if (!arrives || layer == ownLayer || openingMenus == mostOpeningMenus) return;
    ++openingMenus;
    layer->update(0);
    for (Object* object : ObjectWalk(layer->getObjectList())) object->lateUpdate(0); // shows their own effects
    --openingMenus;
}

void ObjectAction::execActionMenuHide(data::ObjectCommandMenuHideData* command) {
    const int initialLayer = getScene()->getSceneData()->getInitialMenuLayerId();
    std::vector<SceneLayer*> closing;
    for (SceneLayer* layer : walk<SceneLayer>(getScene()->getMenuLayerList())) {
        const int id = layer->getLayerId();
        const bool isKept = id == Scene::hudLayerId || id == Scene::topMostLayerId ||
                            (command->getHideExceptInitial() && id == initialLayer);
        if (!isKept && layer->isDisplay() && !layer->isSlideout()) closing.push_back(layer);
    }
    if (!command->getHideExceptInitial() && closing.size() > 1) closing = {closing.back()};

    const float seconds = toSeconds(command->getDuration300());
    const bool slides = command->getUseEffect() && command->getEffectType() != none;
    for (SceneLayer* layer : closing) {
        if (slides) layer->getPositionValue()->setValue(-startOfSlide(command->getEffectType()), seconds);
        if (command->getFadeout()) {
            layer->setFade(0, seconds);
        } else if (!slides) {
            layer->setFade(0, 0);
            layer->updateAlpha(0); // a second command in this frame hides the next menu
        }
        layer->setMenuWorkMargin(command->getDisableObjects() ? 2 : -1);
        layer->end();
    }
}

} // namespace norv
