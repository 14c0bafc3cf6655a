#include "debug/DebugWindow.h"

#include <algorithm>
#include <imgui.h>

namespace norv {

void DebugWindow::placeNext(float width, float height) {
    constexpr float margin = 60;
    const ImGuiViewport* view = ImGui::GetMainViewport(); // its work area is what the menu bar leaves
    const ImVec2 size(std::min(width, view->WorkSize.x), std::min(height, view->WorkSize.y));
    ImGui::SetNextWindowSize(size, ImGuiCond_Appearing);
    ImGui::SetNextWindowPos({view->WorkPos.x + std::min(margin, view->WorkSize.x - size.x),
                             view->WorkPos.y + std::min(margin, view->WorkSize.y - size.y)},
                            ImGuiCond_Appearing);
}

DebugWindow::Button DebugWindow::drawButtons(float place, bool* stays) {
    const ImGuiStyle& style = ImGui::GetStyle();
    const float width = ImGui::CalcTextSize(tr("OK")).x + ImGui::CalcTextSize(tr("Cancel")).x +
                        4 * style.FramePadding.x + style.ItemSpacing.x;
    Button pressed = none;
    ImGui::Separator();
    if (ImGui::Button(tr("Reset to Default"))) pressed = reset;
    ImGui::SameLine(std::min(place, ImGui::GetContentRegionMax().x - width));
    if (ImGui::Button(tr("OK"))) pressed = ok;
    ImGui::SameLine();
    if (ImGui::Button(tr("Cancel"))) pressed = cancel;
    if (pressed == ok || pressed == cancel) *stays = false;
    return pressed;
}

} // namespace norv
