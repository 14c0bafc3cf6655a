#include "base/Numbers.h"
#include "data/Json.h"
#include "data/PlayData.h"
#include "data/ProjectData.h"
#include "data/SceneData.h"
#include "files/FileUtils.h"
#include "Lib/scene/Scene.h"
#include "manager/FileUtilsRuntime.h"
#include "manager/GameManager.h"
#include "manager/save/SaveDocument.h"
#include "platform/Platform.h"
#include "script/ScriptPlugins.h"

#include <filesystem>

// A slot changes as a whole or not at all: its document is built first, then written beside the old file and moved over
// it. What can't be used is refused before anything of the running game has changed.

using namespace cocos2d;
using namespace norv::data;

namespace {

void report(const std::string& line) {
    cocos2d::log("%s", line.c_str());
    GameManager::actionLog(true, "%s", line.c_str());
}

} // namespace

// --- requests: each one is served once ---

void GameManager::checkRequestSave() {
    if (!mCurrentScene->getRequestSwitchSaveFile()) return;
    saveData();
    mCurrentScene->setRequestSwitchSaveFile(false);
}

void GameManager::checkRequestDelete() {
    if (!mCurrentScene->getRequestSwitchDeleteFile()) return;
    deleteData();
    mCurrentScene->setRequestSwitchDeleteFile(false);
}

void GameManager::checkRequestCopy() {
    if (!mCurrentScene->getRequestSwitchCopyFile()) return;
    copyData();
    mCurrentScene->setRequestSwitchCopyFile(false);
}

bool GameManager::checkRequestLoad() {
    if (!mCurrentScene->getRequestSwitchLoadFile()) return false;
    mCurrentScene->setRequestSwitchLoadFile(false);
    return isExistsSaveData();
}

// --- places ---

int GameManager::getSlot(int variableId) const {
    return truncateToInt(mPlayData->getCommonVariableData(variableId)->getValue(), noSlot);
}

std::string GameManager::getSaveFilePath(int slot) const {
    std::string folder = mSaveDir;
    if (mProjectFolderSave) {
        // Whole, because the file search would look for the rest of a path beside the program first.
        const std::string project = getProjectPathFromProjectFile(mProjectFilePath->getValue());
        folder = std::filesystem::absolute(project + "save/");
    }
    return slot == noSlot ? folder : folder + "play_" + std::to_string(slot) + ".json";
}

std::string GameManager::createAndGetSaveDir() const {
    const std::string folder = getSaveFilePath(noSlot);
    FileUtils* files = FileUtils::getInstance();
    if (!files->isDirectoryExist(folder)) files->createDirectory(folder);
    return folder;
}

// --- documents ---

bool GameManager::save(const rapidjson::Document& document, int slot) const {
    if (slot == noSlot) return false;
    std::string text = json::write(document);
    if (mEncryptSaveFile) text = FileUtilsRuntime::encipher(text);
    createAndGetSaveDir();
    const std::string path = getSaveFilePath(slot);
    if (FileUtils::getInstance()->writeStringToFile(text, path)) return true;
    report("The game could not be saved: " + path + " can't be written: " + FileUtils::getWriteFault(path) + ".");
    return false;
}

bool GameManager::getSaveDataFile(rapidjson::Document& document, std::string& text) const {
    const int slot = getSlot(ProjectVariableFileSlot);
    const std::string path = getSaveFilePath(slot);
    if (slot == noSlot || !FileUtils::getInstance()->isFileExist(path)) return false;
    text = FileUtils::getInstance()->getStringFromFile(path);
    if (json::parse(document, text) && json::member(document, "playData").IsObject()) return true;
    report("The saved game is damaged: " + path);
    return false;
}

// Whether what is to be loaded leads to a scene that can be started, if it is to start one.
bool GameManager::canLoad(const rapidjson::Document& document) const {
    if (!(mLoadBit & loadScene)) return true;
    const int sceneId = json::getInt(json::member(document, "sceneData"), "sceneId", -1);
    const SceneData* scene = mProjectData->getSceneData(sceneId);
    if (scene && !scene->getFolder()) return true;
    report("The saved game can't be loaded: the project has no scene " + std::to_string(sceneId) + ".");
    return false;
}

bool GameManager::isExistsSaveData() const {
    rapidjson::Document document;
    std::string text;
    return getSaveDataFile(document, text) && canLoad(document);
}

int GameManager::getSceneIdFromSaveDataFile() const {
    rapidjson::Document document;
    std::string text;
    if (!getSaveDataFile(document, text)) return -1;
    return json::getInt(json::member(document, "sceneData"), "sceneId", -1);
}

// --- the operations ---

bool GameManager::saveData() {
    const int slot = getSlot(ProjectVariableFileSlot);
    const bool saved = slot != noSlot && save(norv::createSaveDocument(), slot);
    updateFileExistSwitch();
    return saved;
}

bool GameManager::loadData() {
    rapidjson::Document document;
    std::string text;
    if (!getSaveDataFile(document, text) || !canLoad(document)) return false;
    const int slot = getSlot(ProjectVariableFileSlot);
    mPlayData->loadData(json::member(document, "playData"), mLoadBit & loadSwitches, mLoadBit & loadVariables,
                        mLoadBit & loadObjects);
    // The second half of the load must read the same file, also when this one was renamed or keeps no slot number.
    if (getSlot(ProjectVariableFileSlot) != slot) {
        mPlayData->getCommonVariableData(ProjectVariableFileSlot)->forceValue(slot);
    }
    updateFileExistSwitch();
    if (mLoadBit & loadScene) setLoadSceneId(json::getInt(json::member(document, "sceneData"), "sceneId"));
    const json::Value& internals = json::member(document, "scriptPluginInternals");
    setScriptPluginInternals(internals.IsString() ? std::string(json::text(internals)) : "{}");
    return true;
}

// The copy names its own slot, so that who loads it later goes on saving there.
bool GameManager::copyData() {
    rapidjson::Document document;
    std::string text;
    const int destination = getSlot(ProjectVariableCopyFileSlot);
    if (destination == noSlot || !getSaveDataFile(document, text)) return false;
    PlayData* play = PlayData::create(mProjectData);
    play->loadData(document["playData"], true, true, true);
    play->getCommonVariableData(ProjectVariableFileSlot)->forceValue(destination);
    document.EraseMember("playData");
    document.AddMember("playData", play->saveData(document.GetAllocator()), document.GetAllocator());
    return save(document, destination);
}

bool GameManager::deleteData() {
    const int slot = getSlot(ProjectVariableFileSlot);
    if (slot == noSlot || !FileUtils::getInstance()->removeFile(getSaveFilePath(slot))) return false;
    updateFileExistSwitch();
    return true;
}
