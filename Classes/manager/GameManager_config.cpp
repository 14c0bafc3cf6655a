#include "data/Json.h"
#include "data/ProjectData.h"
#include "files/FileUtils.h"
#include "manager/GameManager.h"

// The player's settings lie beside the save slots, as plain text.

using namespace cocos2d;

std::string GameManager::getSaveConfigPath() const { return createAndGetSaveDir() + "config.json"; }
bool GameManager::isExistConfigData() const { return FileUtils::getInstance()->isFileExist(getSaveConfigPath()); }

void GameManager::loadConfig() {
    if (!isExistConfigData()) return;
    std::string text = FileUtils::getInstance()->getStringFromFile(getSaveConfigPath());
    rapidjson::Document document;
    if (norv::data::json::parse(document, text)) mProjectData->deserializeConfig(document);
}

void GameManager::saveConfig() const {
    const std::string path = getSaveConfigPath();
    const std::string text = norv::data::json::write(mProjectData->serializeConfig());
    if (!FileUtils::getInstance()->writeStringToFile(text, path)) {
        actionLog(true, "The settings could not be saved: %s can't be written.", path.c_str());
    }
}
