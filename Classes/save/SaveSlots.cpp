#include "save/SaveSlots.h"

#include "files/FileUtils.h"
#include "manager/FileUtilsRuntime.h"
#include "manager/GameManager.h"
#include "platform/GLView.h"

#include <chrono>
#include <filesystem>
#include <utility>

using namespace cocos2d;

namespace norv {

namespace json = data::json;

namespace {

// The folder's parent, or its own name; both with "/" at their end.
std::string parentOf(const std::string& folder) { return folder.substr(0, folder.rfind('/', folder.size() - 2) + 1); }
std::string nameOf(const std::string& folder) { return folder.substr(parentOf(folder).size()); }

// Returns the fault; empty when there is none.
std::string writeFile(const std::string& path, const rapidjson::Document& document, bool enciphers) {
    std::string text = json::write(document);
    if (enciphers) text = FileUtilsRuntime::encipher(text);
    if (FileUtils::getInstance()->writeStringToFile(text, path)) return "";
    return path + " can't be written: " + FileUtils::getWriteFault(path);
}

bool isWritten(const std::string& fault) {
    if (!fault.empty()) GameManager::report("The game could not be saved: " + fault + ".");
    return fault.empty();
}

} // namespace

SaveSlots::SaveSlots() {
    FileUtils* files = FileUtils::getInstance();
    mUserFolder = parentOf(files->getWritablePath()) + nameOf(files->getApplicationPath()) + "save/";
}

SaveSlots::~SaveSlots() { finishWriting(); }

std::string SaveSlots::getPath(int slot) const {
    const GameManager* game = GameManager::getInstance();
    std::string folder = mUserFolder;
    if (game->getProjectFolderSave()) {
        // An absolute path, because the file search would look for a relative one beside the program first.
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

bool SaveSlots::exists(int slot) const {
    const std::string path = getPath(slot);
    return (mWriting.valid() && path == mPathInWork) || FileUtils::getInstance()->isFileExist(path);
}

bool SaveSlots::write(const rapidjson::Document& document, int slot) {
    finishWriting();
    if (slot == none) return false;
    createFolder();
    return isWritten(writeFile(getPath(slot), document, GameManager::getInstance()->getEncryptSaveFile()));
}

bool SaveSlots::writeInBackground(rapidjson::Document document, int slot) {
    if (slot == none || GLView::isHeadless()) return write(document, slot); // a virtual clock waits for the disk
    finishWriting();
    createFolder();
    mPathInWork = getPath(slot);
    mWriting = std::async(std::launch::async, [document = std::move(document), path = mPathInWork,
                                               enciphers = GameManager::getInstance()->getEncryptSaveFile()] {
        return writeFile(path, document, enciphers);
    });
    return true;
}

bool SaveSlots::finishWriting() { return !mWriting.valid() || isWritten(mWriting.get()); }

bool SaveSlots::hasFailed() {
    const bool hasEnded = mWriting.valid() && mWriting.wait_for(std::chrono::seconds(0)) == std::future_status::ready;
    return hasEnded && !finishWriting();
}

bool SaveSlots::remove(int slot) {
    finishWriting();
    return slot != none && FileUtils::getInstance()->removeFile(getPath(slot));
}

bool SaveSlots::read(int slot, rapidjson::Document& document, std::string& text) {
    finishWriting();
    const std::string path = getPath(slot);
    if (slot == none || !FileUtils::getInstance()->isFileExist(path)) return false;
    text = FileUtils::getInstance()->getStringFromFile(path);
    if (json::parse(document, text) && json::member(document, "playData").IsObject()) return true;
    GameManager::report("The saved game is damaged: " + path);
    return false;
}

} // namespace norv
