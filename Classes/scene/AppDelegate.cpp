#include "scene/AppDelegate.h"

#include "base/Director.h"
#include "data/Json.h"
#include "data/ProjectData.h"
#include "debug/DebugManager.h"
#include "external/twofish/Twofish.h"
#include "files/FileUtils.h"
#include "graph/Scene.h"
#include "Lib/text/FontManager.h"
#include "manager/AudioManager.h"
#include "manager/FileUtilsRuntime.h"
#include "manager/GameManager.h"
#include "manager/input/InputManager.h"
#include "platform/Configuration.h"
#include "platform/GLView.h"
#include "platform/Platform.h"
#include "render/Font.h"
#include "render/Image.h"
#include "render/Label.h"
#include "scene/GameScene.h"
#include "scene/LogoScene.h"
#include "script/ScriptEngineManager.h"
#include "script/ScriptingCore.h"
#include "script/ScriptObjects.h"
#include "video/VideoStream.h"

#include <algorithm>
#include <array>
#include <cerrno>
#include <chrono>
#include <cstdlib>
#include <cstring>
#include <filesystem>

using namespace cocos2d;
using norv::DebugManager;
using norv::data::ProjectData;

namespace {

GameManager* game() { return GameManager::getInstance(); }

const std::string authorsOption = "-debug"; // without a value

// Of the other options only the project file has an effect. The rest are taken with their values, so that no value is
// mistaken for the project file. An argument without option counts by its place among all: the second one is the
// project file.
std::string projectFileFromCommandLine(std::string projectFile) {
    const std::array<std::string, 5> options = {"-port", "-projectFile", "-autotest", "-locale", "-log"};
    constexpr size_t projectFilePlace = 2;
    const std::vector<std::string>& arguments = platform::commandLine();
    std::string option;
    for (size_t i = 1; i < arguments.size(); ++i) {
        const std::string& argument = arguments[i];
        if (argument == authorsOption) continue;
        if (!option.empty()) {
            if (option == "-projectFile") projectFile = argument;
            option.clear();
        } else if (std::find(options.begin(), options.end(), argument) != options.end()) {
            option = argument;
        } else if (i == projectFilePlace) {
            projectFile = argument;
        }
    }
    return projectFile;
}

void readExecutableVersionInfo() {
    const platform::VersionTexts texts = platform::versionTexts();
    const std::string& version = texts.fileVersion.ends_with(".0") ? texts.productVersion : texts.fileVersion;
    game()->setAppVersion(__String::create(version));
    game()->setAppName(__String::create(texts.productName));
}

void installFileReader() {
    FileUtils::setDelegate(FileUtilsRuntime::create());
    FileUtils::getInstance()->addSearchPath("Resources");
}

// The key of enciphered files, itself enciphered and written as letters.
void readResourceKey(const std::string& letters) {
    unsigned char* bytes = nullptr;
    const int length = base64Decode(reinterpret_cast<const unsigned char*>(letters.data()), letters.size(), &bytes);
    std::vector<uint8_t> key;
    if (bytes && decryptData("vqz", bytes, length, &key)) {
        FileUtilsRuntime::setResourceKey(std::string(key.begin(), key.end()));
    }
    std::free(bytes);
}

std::string folderOf(const std::string& path) { return path.substr(0, path.rfind('/') + 1); }

// Reads options that lie beside the project document. A bad file changes nothing.
void readInfoFile(const std::string& projectFile) {
    std::string text = FileUtils::getInstance()->getStringFromFile(folderOf(projectFile) + "info.json");
    rapidjson::Document info;
    if (!norv::data::json::parse(info, text)) return;
    if (const auto& key = norv::data::json::member(info, "key"); key.IsString()) {
        readResourceKey(std::string(norv::data::json::text(key)));
    }
    if (norv::data::json::getBool(info, "projectFolderSave")) game()->setProjectFolderSave(true);
}

void chooseLanguageAndFont() {
    constexpr const char *usualFont = "mplus-1m-regular", *chineseFont = "SourceHanSansCN-Regular";
    const std::string locale = platform::userLocale();
    // Without the font, English says more than question marks.
    const bool isChinese = locale == "zh_CN" && Font::exists(std::string("fonts/") + chineseFont + ".ttf");
    game()->setEditorLocale(locale.starts_with("ja") ? "ja_JP" : isChinese ? "zh_CN" : "en_US");
    const std::string font = isChinese ? chineseFont : usualFont;
    MenuItemFont::setFontName(font);
    ui::RichText::setFontName(font);
    DebugManager::setFontName(font);
}

bool fail(const std::string& message) {
    cocos2d::log("%s", message.c_str());
    GameManager::actionLog(true, "%s", message.c_str());
    return false;
}

// A relative path is looked for like every file of a game. The result is a whole path, because the pictures lie beside
// the project file.
std::string findProjectFile() {
    const std::string named = projectFileFromCommandLine("data/project.json");
    const std::string found = FileUtils::getInstance()->fullPathForFilename(named);
    if (found.empty()) return named;
    return found.starts_with('/') ? found : std::filesystem::absolute(found).lexically_normal().string();
}

// Why an existing document gave no game; empty when the log has told it already.
std::string findFault(const std::string& path) {
    std::string text;
    ResizableBufferAdapter buffer(&text);
    errno = 0;
    if (FileUtils::getInstance()->getContents(path, &buffer) != FileUtils::Status::OK) {
        return errno ? std::strerror(errno) : "it can't be read";
    }
    if (text.empty()) return "it is empty";
    if (FileUtilsRuntime::isEnciphered(text)) return "it is enciphered, and info.json beside it has no fitting key";
    return norv::data::json::findFault(text);
}

bool loadProject(const std::string& path) {
    FileUtils* files = FileUtils::getInstance();
    if (files->isDirectoryExist(path)) return fail("The game can't be played: " + path + " is a folder.");
    if (!files->isFileExist(path)) {
        return fail("There is no game to play: the project document " + path + " is missing.");
    }
    game()->loadJsonFile(path);
    if (game()->getProjectData()) return true;
    const std::string fault = findFault(path);
    return fail("The game can't be played: " + path + " is no usable project document" +
                (fault.empty() ? "." : ": " + fault + "."));
}

bool openWindow(const ProjectData* project) {
    GameManager::actionLog(true, "# Director GetInstance");
    Director* director = Director::getInstance();
    GameManager::actionLog(true, "# GetOpenGLView");
    if (director->getOpenGLView()) return true;
    GameManager::actionLog(true, "# IMGUIGLViewImpl CreateWithRect");
    const int magnification = project->getMagnifyWindow() ? std::max(1, project->getWindowMagnification()) : 1;
    auto* view = IMGUIGLViewImpl::createWithRect(project->getGameInformation()->getTitle(),
                                                 Rect(Vec2::ZERO, project->getScreenSize()), magnification, true);
    if (!view) return fail("The game can't be shown: no window could be opened.");
    director->setOpenGLView(view);
    return true;
}

void writeBanner() {
    const std::string separator(92, '#');
    const GLView* view = Director::getInstance()->getOpenGLView();
    for (const std::string& line :
         {separator, std::string("# Action log "), separator, std::string("# OpenGL"),
          "Vender : " + view->getGraphicsText("vendor"), "GPU    : " + view->getGraphicsText("renderer"),
          "OpenGL ver." + view->getGraphicsText("version"), separator, std::string("# GLFW"),
          view->getGraphicsText("glfw"), separator, std::string("# cocos2d Configuration"), Configuration::getInfo(),
          separator, "# Language:" + std::to_string(Application::getCurrentLanguage()), separator}) {
        GameManager::actionLog(true, "%s", line.c_str());
    }
}

// Without a window the same input gives the same game in every run.
unsigned int randomSeed() {
    using namespace std::chrono;
    if (GLView::isHeadless()) return 1;
    return static_cast<unsigned int>(duration_cast<microseconds>(system_clock::now().time_since_epoch()).count());
}

// Shows the game's own icon, or else the player's.
void showIcon(IMGUIGLViewImpl* view, const std::string& icon, const std::string& folder) {
    FileUtils* files = FileUtils::getInstance();
    const bool isThere = !icon.empty() && files->isFileExist(folder + icon);
    const std::string path = isThere ? folder + icon : files->fullPathForFilename("img/icon.png");
    const auto picture = cocos2d::RefPtr<Image>::adopt(new Image);
    if (!path.empty() && picture->initWithImageFile(path)) view->setIcon(*picture);
}

void setUpView(ProjectData* project, const std::string& folder) {
    auto* view = static_cast<IMGUIGLViewImpl*>(Director::getInstance()->getOpenGLView());
    showIcon(view, project->getGameIcon(), folder);
    view->setDesignResolutionSize(project->getScreenWidth(), project->getScreenHeight(), ResolutionPolicy::SHOW_ALL);
    view->setCursorVisible(project->getDisplayMousePointer());
    const bool full = project->getScreenSettings() != 0;
    if (full == view->isFullScreen()) return;
    GameManager::actionLog(true, "# ChangeScreen:%d", project->getScreenSettings());
    DebugManager::changeScreen(full);
}

void startScripts() {
    ScriptingCore* scripts = ScriptingCore::getInstance();
    ScriptEngineManager::getInstance()->setScriptEngine(scripts);
    scripts->addRegisterCallback(registerEngineBindings);
    GameManager::actionLog(true, "# ScriptingCore Start");
    scripts->start();
    scripts->runScript("script/jsb_boot.js");
    scripts->runScript("script/jsb.js");
}

void showFirstLayer() {
    if (LogoScene* logo = LogoScene::create(game()->getEditorLocale())) {
        Scene* scene = Scene::create();
        scene->addChild(logo);
        Director::getInstance()->runWithScene(scene);
        return;
    }
    GameManager::actionLog(true, "# GameManager StartCanvas");
    game()->startCanvas(false);
}

} // namespace

int AppDelegate::getLogNumber() {
    const std::vector<std::string>& arguments = platform::commandLine();
    return arguments.size() < 2 ? 0 : std::atoi(arguments[1].c_str());
}

void AppDelegate::initGLContextAttrs() { GLView::setGLContextAttrs({8, 8, 8, 8, 24, 8, 0}); }

bool AppDelegate::applicationDidFinishLaunching() {
    FileUtils::getInstance()->addSearchPath("Resources");
    const std::string projectFile = findProjectFile();
    GameManager::setLogNumber(getLogNumber());
    readExecutableVersionInfo();
    // This is read before the deciphering reader is installed: the saves of an enciphered game are enciphered, too.
    Data start = FileUtils::getInstance()->getStart(projectFile, 3);
    if (FileUtilsRuntime::isEnciphered({start.bytes().begin(), start.bytes().end()})) game()->setEncryptSaveFile(true);
    installFileReader();
    readInfoFile(projectFile);
    chooseLanguageAndFont();
    DebugManager::setForAuthors(std::ranges::count(platform::commandLine(), authorsOption) > 0);
    if (!loadProject(projectFile)) return false;

    ProjectData* project = game()->getProjectData();
    GameManager::actionLog(true, "# InputManager Init");
    InputManager::getInstance()->init(project->getInputMapping());
    GameManager::actionLog(true, "# AudioManager Init");
    AudioManager::getInstance()->init(project->getSoundSetting());
    if (project->getMovieList()->count() > 0) VideoStream::prepare();
    if (!openWindow(project)) return false;
    writeBanner();
    Director::getInstance()->setAnimationInterval(1 / 60.0f);
    platform::seedRandom(randomSeed());
    setUpView(project, folderOf(projectFile));
    startScripts();
    GameManager::actionLog(true, "# FontManager GetInstance");
    FontManager::getInstance();
    showFirstLayer();
    GameManager::actionLog(true, "# DebugManager GetInstance");
    DebugManager::getInstance();
    game()->applyProjectSettings();
    return true;
}

void AppDelegate::applicationDidEnterBackground() { Director::getInstance()->stopAnimation(); }
void AppDelegate::applicationWillEnterForeground() { Director::getInstance()->startAnimation(); }

AppDelegate::~AppDelegate() {
    // This creates the game manager if there is none: the other managers can't end without it.
    if (GameScene* canvas = game()->getCanvas()) canvas->makeDueSave();
    GameManager::purge();
    GameManager::actionLog(true, "normal termination.");
}
