#include "debug/DebugWindow.h"

#include <algorithm>
#define IMGUI_DEFINE_MATH_OPERATORS
#include <imgui_internal.h>

namespace norv {

namespace {

// The area of other windows that a window at this place would hide.
float getHiddenArea(const ImRect& place) {
    float area = 0;
    for (const ImGuiWindow* window : ImGui::GetCurrentContext()->Windows) {
        if (!window->WasActive || window->Flags & (ImGuiWindowFlags_ChildWindow | ImGuiWindowFlags_Popup)) continue;
        ImRect common = window->Rect();
        common.ClipWithFull(place);
        area += common.GetArea();
    }
    return area;
}

} // namespace

void DebugWindow::placeNext(float width, float height) {
    constexpr float usualHeight = 440;                    // of windows that are as high as their content
    const ImGuiViewport* view = ImGui::GetMainViewport(); // the menu bar is not part of its work area
    const ImVec2 size(std::min(width, view->WorkSize.x), std::min(height, view->WorkSize.y));
    const ImVec2 room(size.x, height > 0 ? size.y : std::min(usualHeight, view->WorkSize.y));
    ImRect best;
    float leastHidden = FLT_MAX;
    for (const float down : {0.0f, 1.0f}) {
        for (const float right : {0.0f, 1.0f, 0.5f}) {
            const ImVec2 corner = view->WorkPos + (view->WorkSize - room) * ImVec2(right, down);
            const ImRect place(corner, corner + room);
            const float hidden = getHiddenArea(place);
            if (hidden >= leastHidden) continue;
            leastHidden = hidden;
            best = place;
        }
    }
    ImGui::SetNextWindowSize(size, ImGuiCond_Appearing);
    ImGui::SetNextWindowPos(best.Min, ImGuiCond_Appearing);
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
