#include "audio/AudioEngine.h"
#include "base/Director.h"
#include "data/Json.h"
#include "data/ObjectActionLinkData.h"
#include "data/PlayData.h"
#include "data/ProjectData.h"
#include "data/SceneData.h"
#include "debug/DebugManager.h"
#include "debug/DebugSwitches.h"
#include "files/FileUtils.h"
#include "graph/Layer.h"
#include "Lib/display/PrimitiveManager.h"
#include "Lib/geometry/OverlapMargin.h"
#include "Lib/object/ObjectTakeoverStatesData.h"
#include "Lib/scene/Absentees.h"
#include "Lib/scene/Camera.h"
#include "Lib/scene/Scene.h"
#include "manager/AudioManager.h"
#include "manager/DebugExecuteLogWindow.h"
#include "manager/GameManager.h"
#include "manager/input/InputManager.h"
#include "manager/ThreadManager.h"
#include "platform/Platform.h"
#include "render/Renderer.h"
#include "scene/GameScene.h"

using namespace cocos2d;
using norv::DebugManager;
using norv::data::FlowLinkData;
using norv::data::ProjectData;
using norv::data::SceneData;

namespace {

int firstSceneOfProject(const ProjectData* project) {
    for (SceneData* scene : walk<SceneData>(project->getSceneList())) {
        if (!scene->getFolder()) return static_cast<int>(scene->getId());
    }
    return -1;
}

} // namespace

// --- loading ---

std::string GameManager::getProjectPathFromProjectFile(const std::string& path) {
    const size_t last = path.rfind('/');
    if (last == std::string::npos || last == 0) return "";
    const size_t secondToLast = path.rfind('/', last - 1);
    return secondToLast == std::string::npos ? "" : path.substr(0, secondToLast + 1);
}

void GameManager::loadJsonFile(const std::string& path) {
    setProjectFilePath(__String::create(path));
    std::string text = FileUtils::getInstance()->getStringFromFile(path);
    actionLog(true, "projectFilePath:");
    actionLog(true, "%s", path.c_str());
    norv::data::json::Allocator allocator = norv::data::json::allocatorFor(text);
    rapidjson::Document document(&allocator);
    if (!norv::data::json::parse(document, text)) return;
    if (!mProjectData) setProjectData(ProjectData::create(document, getProjectPathFromProjectFile(path)));
    if (!mProjectData) return;
    setPlayData(norv::data::PlayData::create(mProjectData));
    updateFileExistSwitch();
    loadConfig();
}

void GameManager::loadProjectData(const std::string& path) {
    FileUtils::clearFileExistCache();
    loadJsonFile(path);
}

void GameManager::loadAndStartProjectData(const std::string& path, int sceneId) {
    stopProjectData();
    loadProjectData(path);
    startProjectData(sceneId);
}

// --- stopping, starting, restarting ---

void GameManager::stopProjectData() {
    if (!mProjectData) return;
    endCurrentScene();
    removeLoadingScene();
    DebugManager::closeAllWindows(); // the windows change the project's settings
    setProjectData(nullptr);
    finalPlugins();
    InputManager::getInstance()->setInputMappingData(nullptr);
    clearObjectLists();
    // Links of the old flow must not start a scene that no longer exists.
    if (GameScene* canvas = getCanvas()) canvas->getCurSceneLinkDataList()->removeAllObjects();
}

void GameManager::startProjectData(int sceneId) {
    if (!mProjectData) return;
    applyProjectSettings();
    endCurrentScene();
    if (sceneId < 0) sceneId = mProjectData->getTransitionFlow()->getFirstScene();
    if (sceneId < 0) sceneId = firstSceneOfProject(mProjectData);
    if (sceneId < 0) return;

    if (!mLoadingScene) createLoadingScene();
    initPlugins();
    resetPlay();
    enterScene(sceneId, true);
    DebugManager::getInstance()->setDisplayMenuBar(mProjectData->getDisplayMenuBar());
    setCursorVisible(mProjectData->getDisplayMousePointer());
    if (GameScene* canvas = getCanvas()) canvas->initCurSceneLinkDataList(sceneId);
}

void GameManager::restartProjectData() {
    if (!mProjectData || !mCurrentScene) return;
    int sceneId = static_cast<int>(mCurrentScene->getSceneData()->getId());
    endCurrentScene();
    if (const int first = mProjectData->getTransitionFlow()->getFirstScene(); first >= 0) sceneId = first;

    finalPlugins();
    if (auto* layer = dynamic_cast<norv::BaseLayer*>(getCurrentLayer())) layer->reset();
    if (GameScene* canvas = getCanvas()) canvas->initCurSceneLinkDataList(sceneId);
    norv::DebugExecuteLogWindow::clear();
    PrimitiveManager::getInstance()->clear();
    clearObjectLists();

    initPlugins();
    resetPlay();
    enterScene(sceneId, false);
    const FlowLinkData* link =
        // The game begins again as it did the first time.
        mProjectData->getTransitionFlow()->getFirstLink();
    if (!link || !link->getPostMoveChangeSwitchVariable()) return;
    calcSwichVariableChange(link->getPostMoveSwitchVariableAssignList(), placeLink, link->getId(), -1, -1);
    updateObjectVariableAndSwitch();
}

void GameManager::endCurrentScene() {
    if (!mCurrentScene) return;
    const RefPtr<norv::Scene> scene = mCurrentScene; // its end clears the member
    scene->end(true);
    setCurrentScene(nullptr);
}

void GameManager::clearObjectLists() {
    for (__Array* list : {getPortalTouchedPlayerList(), getSceneEndTakeoverStatesObjectList()}) {
        if (list) list->removeAllObjects();
    }
    mAbsentees->clear();
}

void GameManager::applyProjectSettings() {
    InputManager::getInstance()->setInputMappingData(mProjectData->getInputMapping());
    wallDetectionOverlapMargin = mProjectData->getWallDetectionOverlapMargin();
    usedThreadCount = mProjectData->getMultithreading() ? 2 : 1;
}

// Resets everything that the game has changed since its start.
void GameManager::resetPlay() {
    InputManager::getInstance()->reset(true);
    mPlayData->reset(false);
    callOffBgmChange();
    AudioManager* audio = AudioManager::getInstance();
    audio->stopAllBgmNonObject(0);
    audio->stopAllSe(0);
    audio->stopAllVoice(0);
    experimental::AudioEngine::uncacheAll();
}

void GameManager::enterScene(int sceneId, bool immediate) {
    SceneData* record = mProjectData->getSceneData(sceneId);
    norv::Scene* scene = record ? norv::Scene::create(record, 0, norv::Scene::createStarted) : nullptr;
    if (scene) {
        getCurrentLayer()->addChild(scene, GameScene::sceneZOrder, GameScene::sceneZOrder);
        scene->start(getCurrentLayer(), immediate);
        getCurrentLayer()->onEnter();
        if (!norv::debugSwitches.disableSkipDuringSceneGeneration) warmUp(scene, !immediate);
    } else {
        cocos2d::log("Scene %d can't be started: the project has no such scene", sceneId);
    }

    const auto* volumes = mProjectData->getSoundSetting();
    AudioManager* audio = AudioManager::getInstance();
    audio->setBgmVolume(volumes->getBgmVolume() * 0.01f, 0);
    audio->setSeVolume(volumes->getSeVolume() * 0.01f, 0);
    audio->setVoiceVolume(volumes->getVoiceVolume() * 0.01f, 0);
    if (record) calcMoveBgmEffect(0, 2, false, {{record->getBgmId(), record->getLoopBgmFlag(), 0, 0, 0}}, false);
}

// Runs two frames without time, so that connected objects, the camera and the first animations are in place when the
// player sees the scene. Neither the camera's slow follow nor the waking of physics bodies may begin here. A key that
// has just gone down was meant for the scene before.
void GameManager::warmUp(norv::Scene* scene, bool skipFrame) {
    norv::Camera* camera = scene->getCamera();
    const float moveDuration = camera->getMoveDuration();
    const bool alivePhysicsObj = mAlivePhysicsObj;
    InputManager* input = InputManager::getInstance();
    const bool ignoresInput = input->getIgnoreInput();
    camera->setMoveDuration(0);
    input->setIgnoreInput(true);
    if (skipFrame) scene->setSceneCreateSkipFrameFlag(true);
    for (int i = 0; i < 2; ++i) {
        scene->update(0);
        Director::getInstance()->getRenderer()->render();
    }
    if (skipFrame) scene->setSceneCreateSkipFrameFlag(false);
    camera->setMoveDuration(moveDuration);
    input->setIgnoreInput(ignoresInput);
    mAlivePhysicsObj = alivePhysicsObj;
}

// --- requests ---

void GameManager::startScene(int sceneId) {
    mSceneRequest = requestStart;
    mRequestSceneId = sceneId;
}

void GameManager::restartScene() { mSceneRequest = requestRestart; }
void GameManager::stopScene() { mSceneRequest = requestStop; }

void GameManager::loadAndStartScene(const std::string& path, int sceneId) {
    mSceneRequest = requestLoad;
    mRequestProjectFile = path;
    mRequestSceneId = sceneId;
}

void GameManager::updateSceneState() {
    if (mSceneRequest == requestNone && mProjectData) updateSystemKeys();
    if (mSceneRequest == requestNone) return;
    // During a scene change the effect still needs both scenes, so the request waits. The canvas knows of every change,
    // even of one that doesn't lock the input.
    const GameScene* canvas = getCanvas();
    if (isSceneChanging() || (canvas && canvas->getSceneChangeState() != GameScene::notChanging)) return;
    switch (std::exchange(mSceneRequest, requestNone)) {
    case requestNone:
        break;
    case requestStart:
        startProjectData(mRequestSceneId);
        break;
    case requestRestart:
        restartProjectData();
        break;
    case requestStop:
        stopProjectData();
        break;
    case requestLoad:
        loadAndStartProjectData(mRequestProjectFile, mRequestSceneId);
        break;
    }
}

// Handles the soft reset, and the keys that change the number of threads.
void GameManager::updateSystemKeys() {
    constexpr int plusKey = 71; // of the keyboard
    constexpr int minusKey = 73;
    const InputManager* input = InputManager::getInstance();
    if (input->isTriggered(resetChord)) return restartScene();
    if (!mProjectData->getMultithreading()) return;
    if (input->isTriggeredKeyboard(plusKey)) changeUsedThreadCount(1);
    if (input->isTriggeredKeyboard(minusKey)) changeUsedThreadCount(-1);
}

void GameManager::removeTakeoverStatesObject(int sceneId, int layerId) {
    __Array* states = mSceneEndTakeoverStatesObjectList;
    for (int i = states->count() - 1; i >= 0; --i) {
        const auto* state = static_cast<norv::ObjectTakeoverStatesData*>(states->getObjectAtIndex(i));
        if (state->getSceneId() == sceneId && state->getSceneLayerId() == layerId) states->removeObjectAtIndex(i);
    }
}
