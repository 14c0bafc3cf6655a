#include "save/SaveSlots.h"

#include "files/FileUtils.h"
#include "manager/FileUtilsRuntime.h"
#include "manager/GameManager.h"

#include <filesystem>

using namespace cocos2d;

namespace norv {

namespace json = data::json;

namespace {

// The folder's parent, or its own name; both with "/" at their end.
std::string parentOf(const std::string& folder) { return folder.substr(0, folder.rfind('/', folder.size() - 2) + 1); }
std::string nameOf(const std::string& folder) { return folder.substr(parentOf(folder).size()); }

} // namespace

SaveSlots::SaveSlots() {
    FileUtils* files = FileUtils::getInstance();
    mUserFolder = parentOf(files->getWritablePath()) + nameOf(files->getApplicationPath()) + "save/";
}

std::string SaveSlots::getPath(int slot) const {
    const GameManager* game = GameManager::getInstance();
    std::string folder = mUserFolder;
    if (game->getProjectFolderSave()) {
        // Whole, because the file search would look for the rest of a path beside the program first.
        const std::string project = GameManager::getProjectPathFromProjectFile(game->getProjectFilePath()->getValue());
        folder = std::filesystem::absolute(project + "save/");
    }
    return slot == none ? folder : folder + "play_" + std::to_string(slot) + ".json";
}

std::string SaveSlots::createFolder() const {
    const std::string folder = getPath(none);
    FileUtils* files = FileUtils::getInstance();
    if (!files->isDirectoryExist(folder)) files->createDirectory(folder);
    return folder;
}

bool SaveSlots::write(const rapidjson::Document& document, int slot) const {
    if (slot == none) return false;
    std::string text = json::write(document);
    if (GameManager::getInstance()->getEncryptSaveFile()) text = FileUtilsRuntime::encipher(text);
    createFolder();
    const std::string path = getPath(slot);
    if (FileUtils::getInstance()->writeStringToFile(text, path)) return true;
    GameManager::report("The game could not be saved: " + path +
                        " can't be written: " + FileUtils::getWriteFault(path) + ".");
    return false;
}

bool SaveSlots::read(int slot, rapidjson::Document& document, std::string& text) const {
    const std::string path = getPath(slot);
    if (slot == none || !FileUtils::getInstance()->isFileExist(path)) return false;
    text = FileUtils::getInstance()->getStringFromFile(path);
    if (json::parse(document, text) && json::member(document, "playData").IsObject()) return true;
    GameManager::report("The saved game is damaged: " + path);
    return false;
}

} // namespace norv
