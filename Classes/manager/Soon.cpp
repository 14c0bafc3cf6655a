#include "manager/Soon.h"

#include "data/PlayData.h"
#include "Lib/Scene.h"
#include "manager/GameManager.h"

// What start-up can't do without, until the real functions are there. Those win over these without any change here.
#define UNTIL_WRITTEN __attribute__((weak))

UNTIL_WRITTEN void GameManager::calcMoveBgmEffect(float, int, bool, const std::vector<BgmInfo>&, bool) {}
UNTIL_WRITTEN void GameManager::initPlugins() {}
UNTIL_WRITTEN void GameManager::finalPlugins() {}
UNTIL_WRITTEN std::string GameManager::getSaveFilePath(int) const { return ""; }
UNTIL_WRITTEN void GameManager::loadConfig() {}
UNTIL_WRITTEN void GameManager::updateLoadResources() {}
UNTIL_WRITTEN const char* GameManager::tr(const char* text, const char*) { return text; }

UNTIL_WRITTEN void GameManager::preloadSceneData(norv::data::SceneData*) {}
UNTIL_WRITTEN void GameManager::updatePhysics(float) {}
UNTIL_WRITTEN void GameManager::visitScene(cocos2d::Renderer*, norv::Scene*, cocos2d::RenderTexture*) {}
UNTIL_WRITTEN void norv::Scene::updateSceneRenderTextureList(float, bool, int) {}

#if !__has_include("scene/GameScene.h")
GameScene* GameScene::create(int) {
    auto* scene = new GameScene;
    scene->scheduleUpdateWithPriority(2);
    return cocos2d::autoreleaseIf(scene->init(), scene);
}

void GameScene::update(float) {
    GameManager* game = GameManager::getInstance();
    if (game->getPlayData()->getCommonSwitchData(norv::data::ProjectSwitchQuitGame)->getValue() || ++mTurns > 60) {
        cocos2d::Director::getInstance()->end();
    } else if (norv::Scene* scene = game->getCurrentScene()) {
        scene->update(cocos2d::Director::getInstance()->getAnimationInterval());
    } else if (!mStarted) {
        mStarted = true;
        game->startProjectData(-1);
    }
}
#endif
