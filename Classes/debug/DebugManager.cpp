#include "debug/DebugManager.h"

#include "base/Director.h"
#include "base/Scheduler.h"
#include "data/Json.h"
#include "data/ProjectData.h"
#include "data/RunningGame.h"
#include "debug/DebugFont.h"
#include "debug/DebugMenu.h"
#include "files/FileUtils.h"
#include "graph/Scene.h"
#include "manager/GameManager.h"
#include "manager/input/InputManager.h"
#include "platform/GLView.h"
#include "render/ImGuiLayer.h"

#include <algorithm>
#include <imgui.h>
#include <initializer_list>
#include <limits>

using namespace cocos2d;

namespace norv {

namespace {

RefPtr<DebugManager> manager;
std::string fontPath = "fonts/ARIALUNI.TTF";

constexpr int updatePriority = 3; // after the canvas
constexpr const char* overlayId = "DebugWindowId";
constexpr const char* section = "debugSetting";
constexpr const char* shakeKey = "Disable Screen Shake";

IMGUIGLViewImpl* getView() { return static_cast<IMGUIGLViewImpl*>(Director::getInstance()->getOpenGLView()); }
data::ProjectData* getProject() { return data::project(); }
std::string getSettingPath() { return FileUtils::getInstance()->getWritablePath() + "player.ini"; }

} // namespace

const char* tr(const char* text) { return GameManager::tr(text, ""); }

// --- life ---

DebugManager* DebugManager::getInstance() {
    if (!manager) manager = RefPtr<DebugManager>::adopt(new DebugManager);
    return manager;
}

void DebugManager::purge() {
    if (!manager) return;
    manager->removeDebugGUI();
    manager->saveDebugSetting();
    manager = nullptr;
}

DebugManager::DebugManager() : mMenu(std::make_unique<DebugMenu>()) {
    if (getProject()) setDisplayMenuBar(getProject()->getDisplayMenuBar());
    loadDebugSetting();
}

DebugManager::~DebugManager() = default;

void DebugManager::setFontName(const std::string& name) { fontPath = "fonts/" + name + ".ttf"; }

void DebugManager::initDebugGUI() {
    Director::getInstance()->getScheduler()->scheduleUpdate(this, updatePriority, false);
}

void DebugManager::removeDebugGUI() {
    Director::getInstance()->getScheduler()->unscheduleUpdate(this);
    closeAllWindows();
    hideOverlay();
}

void DebugManager::closeAllWindows() {
    if (manager) manager->mMenu->closeWithScene();
}

void DebugManager::objectChanged(const Object* from, const Object* to) {
    if (manager) manager->mMenu->getObjects().objectChanged(from, to);
}

// --- the frame ---

void DebugManager::update(float) {
    if (InputManager::getInstance()->isTriggered(menuBarChord)) mDisplayMenuBar = !mDisplayMenuBar;
    if (InputManager::getInstance()->isTriggered(fullScreenChord)) turnFullScreen();
    if (getProject() && (mDisplayMenuBar || mMenu->isAnyWindowOpen())) {
        showOverlay();
    } else {
        hideOverlay();
    }
}

// Moves the overlay to the running scene, which may have changed since the last frame.
void DebugManager::showOverlay() {
    cocos2d::Scene* scene = Director::getInstance()->getRunningScene();
    if (mLayer && mLayer->getParent() == scene) return;
    hideOverlay();
    CCIMGUI::getInstance()->addImGUI(
        [this] {
            if (!getProject()) return;
            // The overlay draws a cursor where the game hides its own.
            ImGui::GetIO().MouseDrawCursor = !getProject()->getDisplayMousePointer();
            mMenu->draw(mDisplayMenuBar);
        },
        overlayId);
    loadDebugFont(fontPath);
    ImGui::GetStyle().Colors[ImGuiCol_WindowBg].w = 0.8f;
    mLayer = ImGuiLayer::create();
    scene->addChild(mLayer, std::numeric_limits<int>::max());
}

void DebugManager::hideOverlay() {
    if (!mLayer) return;
    mLayer->removeFromParent();
    mLayer = nullptr;
    CCIMGUI::getInstance()->removeImGUI(overlayId);
}

// --- the window ---

bool DebugManager::isFullScreen() { return getView()->isFullScreen(); }

void DebugManager::turnFullScreen() {
    changeScreen(!isFullScreen());
    if (isFullScreen() || !getProject()) return;
    applyWindowMagnification(getProject()->getMagnifyWindow(), getProject()->getWindowMagnification());
}

void DebugManager::changeScreen(bool full) {
    if (full == isFullScreen() || !getProject()) return;
    getView()->setFullScreen(full, getProject()->getScreenWidth(), getProject()->getScreenHeight());
}

void DebugManager::changeWindowSize(const Size& size, float magnification) {
    getView()->setFrameSize(size.width, size.height, magnification);
    getView()->setDesignResolutionSize(size.width, size.height, ResolutionPolicy::SHOW_ALL);
}

void DebugManager::applyWindowMagnification(bool magnify, int magnification) {
    const float zoom = magnify ? static_cast<float>(std::max(magnification, 1)) : 1;
    if (getView()->getFrameZoomFactor() != zoom) changeWindowSize(getProject()->getScreenSize(), zoom);
}

// --- settings that belong to no game, in a file that other programs may write to, too ---

void DebugManager::loadDebugSetting() {
    std::string text = FileUtils::getInstance()->getStringFromFile(getSettingPath());
    rapidjson::Document document;
    if (!data::json::parse(document, text)) return;
    mDisableScreenShake = data::json::getBool(data::json::member(document, section), shakeKey);
}

void DebugManager::saveDebugSetting() const {
    std::string text = FileUtils::getInstance()->getStringFromFile(getSettingPath());
    rapidjson::Document document;
    if (!data::json::parse(document, text)) document.SetObject();
    const auto memberOf = [&document](rapidjson::Value& object, const char* name) -> rapidjson::Value& {
        if (!object.IsObject()) object.SetObject();
        if (!object.HasMember(name)) {
            object.AddMember(rapidjson::StringRef(name), rapidjson::Value(), document.GetAllocator());
        }
        return object[name];
    };
    memberOf(memberOf(document, section), shakeKey) = mDisableScreenShake;
    if (!FileUtils::getInstance()->writeStringToFile(data::json::write(document), getSettingPath())) {
        GameManager::actionLog(true, "The settings could not be saved: %s can't be written.", getSettingPath().c_str());
    }
}

} // namespace norv
