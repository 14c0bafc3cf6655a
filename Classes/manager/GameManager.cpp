#include "manager/GameManager.h"

#include "base/Director.h"
#include "base/Scheduler.h"
#include "data/PlayData.h"
#include "data/ProjectData.h"
#include "data/SceneData.h"
#include "data/TransitionData.h"
#include "debug/DebugManager.h"
#include "external/spriteanimation/ResourceManager.h"
#include "files/FileUtils.h"
#include "graph/Layer.h"
#include "graph/Scene.h"
#include "Lib/bullet/BulletManager.h"
#include "Lib/display/EffectManager.h"
#include "Lib/display/GuiManager.h"
#include "Lib/display/ImageManager.h"
#include "Lib/display/MovieManager.h"
#include "Lib/display/ParticleManager.h"
#include "Lib/display/PrimitiveManager.h"
#include "Lib/effects/Shader.h"
#include "Lib/object/Object.h"
#include "Lib/scene/Absentees.h"
#include "Lib/scene/Scene.h"
#include "Lib/scene/SceneLayer.h"
#include "Lib/text/FontManager.h"
#include "Lib/values/Timer.h"
#include "manager/AudioManager.h"
#include "manager/input/InputManager.h"
#include "manager/PluginManager.h"
#include "manager/ThreadManager.h"
#include "manager/Translations.h"
#include "physics/PhysicsWorld.h"
#include "platform/Application.h"
#include "platform/GLView.h"
#include "platform/Platform.h"
#include "plugins/LoadingScene.h"
#include "render/RenderTexture.h"
#include "save/SaveSlots.h"
#include "scene/GameScene.h"
#include "script/ScriptEngineManager.h"
#include "script/ScriptingCore.h"
#include "script/ScriptPlugins.h"

#include <ctime>
#include <string_view>
#include <utility>

using namespace cocos2d;

GameManager* GameManager::_gameManager = nullptr;

namespace {

constexpr int updatePriority = 1; // after the input, before the canvas

double wallClock() { return static_cast<double>(std::time(nullptr)); }

} // namespace

GameManager* GameManager::getInstance() {
    if (!_gameManager) {
        _gameManager = new GameManager;
        RunningGame::set(_gameManager);
        Director::getInstance()->getScheduler()->scheduleUpdate(_gameManager, updatePriority, false);
        threadLog("_gameManager: %p", static_cast<void*>(_gameManager));
    }
    return _gameManager;
}

GameManager::GameManager() {
    norv::frameRate = {};
    mLastTime = wallClock();
    mSceneEndTakeoverStatesObjectList = __Array::create();
    mIgnoreCreatePlayerList = __Array::create();
    mTimer = norv::Timer::create();
    mTimer->start();
    mLoadingTimer = norv::Timer::create();
    mAbsentees = std::make_unique<norv::Absentees>();
    mSaveSlots = std::make_unique<norv::SaveSlots>();
}

GameManager::~GameManager() = default;

void GameManager::purge() {
    if (!_gameManager) return;
    if (norv::Scene* scene = _gameManager->getCurrentScene()) scene->end(false);
    _gameManager->finalPlugins();
    _gameManager->setCurrentLayer(nullptr);
    Director::getInstance()->leaveScene(); // what its nodes call as they go would otherwise come to life again
    AutoreleasePool::getInstance().clear();

    ParticleManager::purge();
    EffectManager::purge();
    BulletManager::purge();
    ImageManager::purge();
    MovieManager::purge();
    norv::DebugManager::purge();
    PrimitiveManager::purge();
    InputManager::purge();
    GuiManager::purge();
    FontManager::purge();
    DllPluginManagerWin32::purge();
    ThreadManager::purge();
    AudioManager::purge();
    norv::Shader::purgePrograms();
    ss::ResourceManager::purge();

    if (ScriptingCore* scripts = ScriptEngineManager::getInstance()->getScriptEngine()) {
        scripts->cleanup();
        ScriptEngineManager::getInstance()->setScriptEngine(nullptr);
    }
    Director::getInstance()->getScheduler()->unscheduleUpdate(_gameManager);
    RunningGame::set(nullptr);
    std::exchange(_gameManager, nullptr)->release();
}

void GameManager::update(float dt) {
    const double now = wallClock();
    mTimer->laptime();
    mLoadingTimer->laptime();
    updateSceneState();
    updateLoadResources();
    mCurrentTime += now - mLastTime; // goes on while the debug tools hold the game
    mLastTime = now;
    DllPluginManagerWin32::getInstance()->updatePlugins(dt);
    updateScriptPlugins(dt);
    if (!isSceneChanging()) ++mFrame;
}

// --- the canvas ---

Scene* GameManager::createCanvas(int sceneId, bool loading) {
    Scene* canvas = Scene::createWithPhysics();
    mPhysicsWorld = canvas->getPhysicsWorld();
    mPhysicsWorld->setIterations(30);
    mPhysicsWorld->setGravity(Vec2::ZERO);
    mPhysicsWorld->setAutoStep(false);
    addContactListener(canvas);

    Layer* layer = nullptr;
    if (loading) {
        layer = LoadingScene::create();
        canvas->addChild(layer);
    } else {
        GameScene* game = GameScene::create(sceneId);
        layer = game;
        canvas->addChild(layer);
        if (game->getRenderTexture()) canvas->addChild(game->getRenderTexture());
    }
    callOffBgmChange(); // the layer on which it runs will go
    setCurrentLayer(layer);
    createLoadingScene();
    return canvas;
}

void GameManager::startCanvas(bool loading) {
    setNextSceneId(0);
    Director::getInstance()->runWithScene(createCanvas(0, loading));
}

void GameManager::restartCanvas(bool loading) {
    setNextSceneId(0);
    Scene* canvas = createCanvas(0, loading);
    Director* director = Director::getInstance();
    director->stopAnimation();
    director->replaceScene(canvas);
    director->startAnimation();
}

void GameManager::changeCanvas(int sceneId, bool loading) {
    setNextSceneId(sceneId);
    // Shown at once: the manager points into the canvas without holding it.
    Director::getInstance()->replaceScene(createCanvas(sceneId, loading));
    InputManager::getInstance()->reset(false);
}

void GameManager::changeCanvas() {
    Director::getInstance()->replaceScene(createCanvas(mNextSceneId, false));
    InputManager::getInstance()->reset(false);
}

void GameManager::createLoadingScene() {
    const int id = mProjectData ? mProjectData->getLoadingSceneId() : -1;
    if (id < 0) return;
    if (auto* record = mProjectData->getSceneData(id)) {
        setLoadingScene(norv::Scene::create(record, -1, norv::Scene::createLoading));
    }
}

GameScene* GameManager::getCanvas() const { return dynamic_cast<GameScene*>(mCurrentLayer.get()); }

void GameManager::removeLoadingScene() {
    if (!mLoadingScene) return;
    if (auto* layer = dynamic_cast<norv::BaseLayer*>(getCurrentLayer())) layer->detachScene(mLoadingScene);
    setLoadingScene(nullptr);
}

// --- small services ---

int GameManager::setNextSceneId(int id) {
    mPrevSceneId = mNextSceneId;
    mNextSceneId = id;
    return mPrevSceneId;
}

void GameManager::setCursorVisible(bool visible) {
    if (GLView* view = Director::getInstance()->getOpenGLView()) view->setCursorVisible(visible);
}

__Array* GameManager::getSceneChangeReappearObjectList() const { return mAbsentees->getNextVisit(); }
__Array* GameManager::getNotReappearObjectList() const { return mAbsentees->getGoneForGood(); }
__Array* GameManager::getCommandReappearObjectList() const { return mAbsentees->getByCommand(); }
void GameManager::setSceneChangeReappearObjectList(__Array* records) { mAbsentees->setNextVisit(records); }
void GameManager::setNotReappearObjectList(__Array* records) { mAbsentees->setGoneForGood(records); }
void GameManager::setCommandReappearObjectList(__Array* records) { mAbsentees->setByCommand(records); }

void GameManager::removeCommandReappearObjectList(bool onlyUnplaced) {
    onlyUnplaced ? mAbsentees->forgetMadeObjects() : mAbsentees->getByCommand()->removeAllObjects();
}

void GameManager::restoreWallCollisionPass() {
    setPassIndex(mSavedPass.index);
    setPassCount(mSavedPass.count);
    setLastPass(mSavedPass.last);
}

std::string GameManager::getFilePath() const {
    return FileUtils::getInstance()->getApplicationPath() + "game_data.json";
}

const char* GameManager::tr(const char* text, const char* context) {
    const bool isMenu = std::string_view(context) == "Menu"; // has no texts of its own
    return isMenu ? text : norv::translateInterfaceText(text, getInstance()->mEditorLocale);
}

// --- what the records ask of the running game ---

// Any language a game may have; the editor locale is one of the three that this program itself speaks.
std::string GameManager::getUserLocale() const { return cocos2d::platform::userLocale(); }
std::string GameManager::getUserLanguage() const { return cocos2d::Application::getCurrentLanguageShortName(); }

void GameManager::visitObjects(int objectId, const ObjectVisitor& visit) const {
    if (!mCurrentScene) return;
    for (const LayerType type : {SceneLayers, MenuLayers}) {
        norv::ObjectWalk objects;
        mCurrentScene->addInstances(objectId, type, objects);
        for (norv::Object* object : objects) visit(object->getPlayObjectData(), type);
    }
}

bool GameManager::hasObject(int objectId, int instanceId) const {
    return instanceId >= 0 && mCurrentScene &&
           mCurrentScene->getObjectInstance(objectId, instanceId, norv::Scene::allLayers);
}

norv::data::PlayObjectData* GameManager::getObjectByName(const char* name) const {
    const norv::Object* object = mCurrentScene ? mCurrentScene->getObjectInstanceByName(-1, name) : nullptr;
    return object ? object->getPlayObjectData() : nullptr;
}

void GameManager::updateFixedFrame(norv::Object* object, int frame) const { object->updateFixedFrame(frame); }
