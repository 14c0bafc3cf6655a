#include "debug/DebugWindow.h"

#include <imgui.h>

namespace norv {

DebugWindow::Button DebugWindow::drawButtons(float place, bool* stays) {
    Button pressed = none;
    ImGui::Separator();
    if (ImGui::Button(tr("Reset to Default"))) pressed = reset;
    ImGui::SameLine(place);
    if (ImGui::Button(tr("OK"))) pressed = ok;
    ImGui::SameLine();
    if (ImGui::Button(tr("Cancel"))) pressed = cancel;
    if (pressed == ok || pressed == cancel) *stays = false;
    return pressed;
}

} // namespace norv
