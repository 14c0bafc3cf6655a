#include "debug/DebugScreenWindow.h"

#include "data/ProjectData.h"
#include "data/RunningGame.h"
#include "debug/DebugManager.h"
#include "manager/GameManager.h"
#include "script/ScriptPlugins.h"

#include <algorithm>
#include <imgui.h>
#include <iterator>
#include <string_view>

namespace norv {

namespace {

constexpr const char* magnifications[] = {"x2", "x3", "x4", "x5", "x6", "x7", "x8"};
constexpr int smallest = 2;

data::ProjectData* getProject() { return data::project(); }
data::GameInformationData* getInformation() { return getProject()->getGameInformation(); }

// A project that isn't magnified has the value 1.
int toChoice(int magnification) {
    return std::clamp(magnification, smallest, smallest + static_cast<int>(std::size(magnifications)) - 1);
}

const char* getLanguageName(std::string_view code) {
    constexpr struct {
        std::string_view code;
        const char* name;
    } names[] = {{"en_US", "English"},
                 {"fr_FR", "French"},
                 {"de_DE", "German"},
                 {"es_ES", "Spanish"},
                 {"it_IT", "Italian"},
                 {"ko_KR", "Korean"},
                 {"zh_TW", "TraditionalChinese"},
                 {"zh_CN", "SimplifiedChinese"},
                 {"pt_BR", "Portuguese"},
                 {"nl_NL", "Dutch"},
                 {"ru_RU", "Russian"},
                 {"ja_JP", "Japanese"}};
    for (const auto& language : names) {
        if (language.code == code) return language.name;
    }
    return "";
}

} // namespace

DebugScreenWindow::Settings DebugScreenWindow::getPresent() {
    const data::ProjectData* project = getProject();
    return {DebugManager::isFullScreen(), project->getMagnifyWindow(), toChoice(project->getWindowMagnification()),
            getInformation()->getMainLanguageId(), DebugManager::getInstance()->getDisableScreenShake()};
}

DebugScreenWindow::Settings DebugScreenWindow::getInitial() {
    const data::ProjectData* project = getProject();
    return {project->getInitScreenSettings() != 0, project->getInitMagnifyWindow(),
            toChoice(project->getInitWindowMagnification()), getInformation()->getInitMainLanguageId(),
            DebugManager::getInstance()->getDisableScreenShake()};
}

void DebugScreenWindow::show(const Settings& settings) {
    DebugManager::applyWindowMagnification(settings.isMagnified, settings.magnification);
    DebugManager::changeScreen(settings.isFullScreen);
    if (settings.language != getInformation()->getMainLanguageId()) speak(settings.language);
}

// Sets the language, also for the plug-ins, which have texts of their own.
void DebugScreenWindow::speak(int language) {
    const char* code = getInformation()->getLanguage(language);
    if (!code) return;
    getInformation()->setMainLanguage(cocos2d::__String::create(code));
    setScriptPluginsLocale(code);
}

void DebugScreenWindow::keep() {
    mKept = mEdited;
    DebugManager::getInstance()->setDisableScreenShake(mKept.disablesShake);
    DebugManager::getInstance()->saveDebugSetting();
    data::ProjectData* project = getProject();
    project->setScreenSettings(mKept.isFullScreen);
    project->setMagnifyWindow(mKept.isMagnified);
    project->setWindowMagnification(mKept.magnification);
    GameManager::getInstance()->saveConfig();
}

void DebugScreenWindow::open() {
    mKept = mEdited = getPresent();
    DebugWindow::open();
}

void DebugScreenWindow::close() {
    if (isOpen()) show(mKept);
    DebugWindow::close();
}

void DebugScreenWindow::draw() {
    bool stays = true;
    placeNext(320, 200);
    if (ImGui::Begin(tr("Game screen settings"), &stays)) {
        drawScreen();
        ImGui::Separator();
        drawLanguage();
        const Button pressed = drawButtons(190, &stays);
        if (pressed == reset) {
            mEdited = getInitial();
            show(mEdited);
        }
        if (pressed == ok) keep();
    }
    ImGui::End();
    closeUnless(stays);
}

void DebugScreenWindow::drawScreen() {
    mEdited.isFullScreen = DebugManager::isFullScreen(); // the player may have used the key for it
    const Settings before = mEdited;
    if (ImGui::RadioButton(tr("Window"), !mEdited.isFullScreen)) mEdited.isFullScreen = false;
    ImGui::SameLine();
    if (ImGui::RadioButton(tr("Full screen"), mEdited.isFullScreen)) mEdited.isFullScreen = true;
    if (mEdited.isFullScreen != before.isFullScreen) DebugManager::changeScreen(mEdited.isFullScreen);

    ImGui::Checkbox(tr("Magnify"), &mEdited.isMagnified);
    ImGui::SameLine();
    ImGui::SetNextItemWidth(-1);
    int choice = mEdited.magnification - smallest;
    ImGui::Combo("##magnification", &choice, magnifications, static_cast<int>(std::size(magnifications)));
    mEdited.magnification = choice + smallest;
    const bool changesWindow = mEdited.isFullScreen != before.isFullScreen ||
                               mEdited.isMagnified != before.isMagnified ||
                               mEdited.magnification != before.magnification;
    if (changesWindow && !mEdited.isFullScreen) {
        DebugManager::applyWindowMagnification(mEdited.isMagnified, mEdited.magnification);
    }
    ImGui::Checkbox(tr("Disable Screen Shake"), &mEdited.disablesShake);
}

void DebugScreenWindow::drawLanguage() {
    ImGui::TextUnformatted(tr("Language settings"));
    ImGui::TextUnformatted(tr("Language:"));
    ImGui::SameLine();
    ImGui::SetNextItemWidth(-1);
    const char* present = getInformation()->getLanguage(mEdited.language);
    if (!ImGui::BeginCombo("##language", present ? getLanguageName(present) : "")) return;
    for (int i = 0; i < getInformation()->getLanguageCount(); ++i) {
        ImGui::PushID(i);
        if (ImGui::Selectable(getLanguageName(getInformation()->getLanguage(i)), i == mEdited.language)) {
            mEdited.language = i;
            speak(i);
        }
        ImGui::PopID();
    }
    ImGui::EndCombo();
}

} // namespace norv
