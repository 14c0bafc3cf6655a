#include "debug/DebugMenu.h"

#include "data/ProjectData.h"
#include "data/RunningGame.h"
#include "debug/DebugManager.h"
#include "debug/DebugSwitches.h"
#include "render/ImGuiLayer.h"

#include <algorithm>
#include <imgui.h>
#include <iterator>
#include <utility>

namespace norv {

void DebugGameDataWindow::draw() {
    data::GameInformationData* information = data::project()->getGameInformation();
    bool stays = true;
    ImGui::OpenPopup(tr("Game Data"));
    ImGui::SetNextWindowSize({300, 200}, ImGuiCond_Appearing);
    if (ImGui::BeginPopupModal(tr("Game Data"), &stays)) {
        ImGui::TextWrapped(tr("Title: %s"), information->getTitle());
        ImGui::TextWrapped(tr("Creator: %s"), information->getAuthor());
        ImGui::TextWrapped(tr("Genre: %s"), information->getGenre());
        ImGui::TextWrapped(tr("Content: %s"), information->getDescription());
        ImGui::EndPopup();
    }
    closeUnless(stays);
}

bool DebugMenu::isAnyWindowOpen() const {
    return mObjects.hasObjects() || std::any_of(std::begin(mOthers), std::end(mOthers),
                                                [](const DebugWindow* window) { return window->isOpen(); });
}

void DebugMenu::closeWithScene() {
    for (DebugWindow* window : mSettings) window->close();
    mGameData.close();
    mObjects.clear();
    mClosesPopups = true;
}

void DebugMenu::draw(bool withBar) {
    if (std::exchange(mClosesPopups, false)) ImGui::ForcedClosePopup();
    if (withBar) {
        drawBar();
        for (DebugWindow* window : mSettings) {
            if (window->isOpen()) window->draw();
        }
    }
    for (DebugWindow* window : mOthers) {
        if (window->isOpen()) window->draw();
    }
    mObjects.drawObjects();
}

namespace {

bool beginMenu(const char* title) {
    if (!ImGui::BeginMenu(tr(title))) return false;
    if (ImGui::IsKeyPressed(ImGui::GetKeyIndex(ImGuiKey_Escape))) ImGui::CloseCurrentPopup();
    return true;
}

void drawItem(const char* title, DebugWindow& window) {
    if (!ImGui::MenuItem(tr(title), nullptr, window.isOpen())) return;
    if (window.isOpen()) {
        window.close();
    } else {
        window.open();
    }
}

} // namespace

void DebugMenu::drawBar() {
    if (!ImGui::BeginMainMenuBar()) return;
    if (beginMenu("Settings")) {
        drawItem("Sound", mSound);
        drawItem("Operation settings", mOperation);
        drawItem("Game Screen", mScreen);
        ImGui::EndMenu();
    }
    if (beginMenu("Game Data")) {
        drawItem("Game Data", mGameData);
        ImGui::EndMenu();
    }
    if (DebugManager::isForAuthors() && beginMenu("Debugging")) {
        drawTools();
        ImGui::EndMenu();
    }
    ImGui::EndMainMenuBar();
}

void DebugMenu::drawTools() {
    drawItem("Object Information", mObjects);
    drawItem("Data of Common Variables and Switches", mCommon);
    drawItem("Action Log Console", mLog);
    drawItem("Performance/Speed Settings", mPerformance);
    drawItem("Frame Rate", mFrameRate);
    ImGui::Separator();
    constexpr struct {
        const char* title;
        bool DebugSwitches::*isOn;
    } items[] = {
        {"Show Wall Detection", &DebugSwitches::showWallArea},
        {"Show Collision Detection", &DebugSwitches::showHitArea},
        {"Show Attack Detection", &DebugSwitches::showAttackArea},
        {"Show physics debug", &DebugSwitches::showPhysicsDebug},
        {"Show portal debug", &DebugSwitches::showPortalDebug},
        {"Show Debugging for Other Parts", &DebugSwitches::showOtherParts},
        {"Show Debugging for Development", &DebugSwitches::showDebugPrimitive},
        {"Show Grid", &DebugSwitches::showGridLines},
        {"Free Movement Mode", &DebugSwitches::freeMovementMode},
        {"Invincible Mode", &DebugSwitches::invincibleMode},
        {"Disable Skip During Scene Generation", &DebugSwitches::disableSkipDuringSceneGeneration},
    };
    for (const auto& [title, isOn] : items) ImGui::MenuItem(tr(title), nullptr, &(debugSwitches.*isOn));
}

} // namespace norv
