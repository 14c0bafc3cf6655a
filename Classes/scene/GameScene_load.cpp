#include "base/Director.h"
#include "data/ProjectData.h"
#include "debug/DebugSwitches.h"
#include "graph/Actions.h"
#include "Lib/scene/Camera.h"
#include "Lib/scene/Scene.h"
#include "Lib/values/Sequence.h"
#include "manager/AudioManager.h"
#include "manager/GameManager.h"
#include "manager/input/InputManager.h"
#include "render/RenderTexture.h"
#include "save/SaveSlots.h"
#include "scene/GameScene.h"

#include <algorithm>

using namespace cocos2d;

// A load is seen like a scene change: the running scene is hidden, the saved one takes its place and is shown.

namespace {

struct Effect {
    bool fades;
    Color3B color;
    float x, y; // the way of the picture, in screens
};

// By their number in the project; with any other one nothing is seen.
constexpr Effect effects[] = {
    {true, Color3B::BLACK, 0, 0},   // 0 fade through black
    {true, Color3B::WHITE, 0, 0},   // 1 fade through white
    {false, Color3B::BLACK, 0, 1},  // 2 slide up
    {false, Color3B::BLACK, 0, -1}, // 3 slide down
    {false, Color3B::BLACK, -1, 0}, // 4 slide left
    {false, Color3B::BLACK, 1, 0},  // 5 slide right
};

const Effect* getEffect() {
    const int type = GameManager::getInstance()->getLoadEffectType();
    return type >= 0 && type < static_cast<int>(std::size(effects)) ? &effects[type] : nullptr;
}

} // namespace

// The save is read now: whatever happens to its file meanwhile, the game that is left is replaced by a whole one.
void GameScene::calcLoadDataEffect() {
    GameManager* game = GameManager::getInstance();
    const std::shared_ptr<const norv::SaveFile> save = game->readSaveData();
    if (!save) return;
    if (!game->startsScene(*save)) {
        mLayerColor->runAction(CallFunc::create([game, save] {
            game->loadData(*save);
            game->attachLoadData(*save);
        }));
        return;
    }
    const float half = getEffect() ? static_cast<float>(std::max(game->getLoadEffectDuration300(), 0)) / 300 / 2 : 0;
    mSceneChangeState = loadingData;
    game->setIsSceneMoving(true); // a request to stop or restart the game waits
    takeLoadPicture();
    const auto show = [this, half] {
        const auto end = [this, half] { endLoad(half); };
        mLayerColor->runAction(norv::Sequence::create(createLoadEffect(false, half), CallFunc::create(end)));
    };
    const auto enter = [this, save, show] {
        enterSavedScene(*save);
        show();
    };
    mLayerColor->runAction(norv::Sequence::create(createLoadEffect(true, half), CallFunc::create(enter)));
}

void GameScene::takeLoadPicture() {
    constexpr int withMenus = 0;
    if (norv::Scene* scene = getScene()) RenderSceneToFadeSprite(mFadeSpriteBefore, nullptr, -1, scene, withMenus);
    for (Node* node : std::initializer_list<Node*>{this, mLayerColor, mFadeSpriteBefore}) node->setVisible(true);
}

FiniteTimeAction* GameScene::createLoadEffect(bool leaving, float seconds) {
    const Effect* effect = getEffect();
    mLayerColor->setOpacity(0);
    if (!effect) return DelayTime::create(0);
    mLayerColor->setColor(effect->color);
    if (effect->fades) {
        if (leaving) return FadeIn::create(seconds);
        mLayerColor->setOpacity(255);
        return FadeOut::create(seconds);
    }
    const Size screen = Director::getInstance()->getVisibleSize();
    const Vec2 way(effect->x * screen.width, effect->y * screen.height);
    mFadeSpriteBefore->setPosition(leaving ? Vec2::ZERO : -way);
    return TargetedAction::create(mFadeSpriteBefore, MoveBy::create(seconds, way));
}

void GameScene::enterSavedScene(const norv::SaveFile& save) {
    GameManager* game = GameManager::getInstance();
    InputManager::getInstance()->reset(true);
    if (const RefPtr<norv::Scene> old = getScene()) old->end(true);
    game->getSceneChangeReappearObjectList()->removeAllObjects();

    game->loadData(save);
    norv::Scene* scene = norv::Scene::create(game->getProjectData()->getSceneData(game->getLoadSceneId()),
                                             mStartPointGroupIdx, norv::Scene::createLoaded);
    addChild(scene, sceneZOrder, sceneZOrder);
    scene->start(this, false);
    game->attachLoadData(save);
    game->setNextSceneId(game->getLoadSceneId());
    scene->setIgnoredUpdateActionFlag(true); // without any input, who runs would stop
    if (!norv::debugSwitches.disableSkipDuringSceneGeneration) game->warmUp(scene, true);
    scene->setIgnoredUpdateActionFlag(false);
    scene->getCamera()->updateAtOnce(cameraSettleTime);
    takeLoadPicture();
    mCurFlowSceneId = game->getNextSceneId();
    updateCurSceneLinkDataList();
    game->setIsSceneMoving(false); // keys count from the first frame on
}

void GameScene::endLoad(float seconds) {
    GameManager* game = GameManager::getInstance();
    hidePictures();
    mSceneChangeState = notChanging;
    AudioManager::getInstance()->stopAllBgm(0);
    const std::vector<GameManager::BgmInfo> music = game->getLoadedBgm();
    if (!music.empty()) game->calcMoveBgmEffect(seconds, norv::data::PlayBgm, false, music, false);
}
