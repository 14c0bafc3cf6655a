#include "debug/DebugPerformanceAndSpeedSettingsWindow.h"

#include "base/Director.h"
#include "data/ProjectData.h"
#include "data/RunningGame.h"
#include "manager/GameManager.h"

#include <imgui.h>

namespace norv {

namespace {

constexpr int mostFramesPerSecond = 120;
constexpr ImGuiWindowFlags barFlags = ImGuiWindowFlags_NoTitleBar | ImGuiWindowFlags_NoResize |
                                      ImGuiWindowFlags_NoMove | ImGuiWindowFlags_NoSavedSettings;

} // namespace

void DebugPerformanceAndSpeedSettingsWindow::setFrameRate(int rate) {
    GameManager::getInstance()->setFrameRate(rate);
    cocos2d::Director::getInstance()->setAnimationInterval(1 / static_cast<float>(rate));
}

void DebugPerformanceAndSpeedSettingsWindow::close() {
    if (isOpen()) {
        GameManager::getInstance()->setPlayState(GameManager::playing);
        setFrameRate(data::project()->getMode30Fps() ? 30 : 60);
    }
    DebugWindow::close();
}

void DebugPerformanceAndSpeedSettingsWindow::draw() {
    const ImVec2 screen = ImGui::GetIO().DisplaySize, size(240, 40), button(32, 24);
    ImGui::SetNextWindowPos({(screen.x - size.x) / 2, screen.y - size.y - 25});
    ImGui::SetNextWindowSize(size);
    ImGui::SetNextWindowBgAlpha(0.5f);
    ImGui::Begin(tr("Performance/Speed Settings"), nullptr, barFlags);
    GameManager* game = GameManager::getInstance();
    const bool isPlaying = game->getPlayState() == GameManager::playing;
    if (ImGui::Button(isPlaying ? "||###play" : ">###play", button)) {
        game->setPlayState(isPlaying ? GameManager::paused : GameManager::playing);
    }
    ImGui::SameLine(0, 4);
    if (ImGui::Button("|>", button)) game->setPlayState(GameManager::stepping);
    ImGui::SameLine(0, 16);
    ImGui::TextUnformatted("FPS");
    ImGui::SameLine(0, 8);
    ImGui::SetNextItemWidth(100);
    int rate = game->getFrameRate();
    if (ImGui::InputInt("##rate", &rate, 1, 100) && rate >= 1 && rate <= mostFramesPerSecond) setFrameRate(rate);
    ImGui::End();
}

void DebugFrameRateWindow::draw() {
    mFrameTime = mFrameTime * 0.9f + cocos2d::Director::getInstance()->getDeltaTime() * 0.1f;
    ImGui::SetNextWindowPos({(ImGui::GetIO().DisplaySize.x - 80) / 2, 25});
    ImGui::SetNextWindowSize({80, 30});
    ImGui::SetNextWindowBgAlpha(0.5f);
    ImGui::Begin(tr("Frame Rate"), nullptr, barFlags);
    ImGui::Text("%.1f fps", 1 / mFrameTime);
    ImGui::End();
}

} // namespace norv
