#include "debug/DebugLogWindow.h"

#include "manager/DebugExecuteLogWindow.h"

#include <imgui.h>

namespace norv {

void DebugLogWindow::draw() {
    bool stays = true;
    placeNext(420, 200);
    if (ImGui::Begin(tr("Action Log Console"), &stays)) {
        if (ImGui::Button("Clear")) DebugExecuteLogWindow::clear();
        ImGui::SameLine();
        ImGui::SetNextItemWidth(-10);
        ImGui::InputText("##filter", mFilter, sizeof mFilter);
        ImGui::Separator();
        ImGui::BeginChild("scrolling", {}, false, ImGuiWindowFlags_HorizontalScrollbar);
        const bool followsEnd = ImGui::GetScrollY() >= ImGui::GetScrollMaxY();
        for (int i = 0; i < DebugExecuteLogWindow::getLineCount(); ++i) {
            const std::string line = DebugExecuteLogWindow::getLine(i);
            if (line.find(mFilter) != std::string::npos) ImGui::TextUnformatted(line.c_str());
        }
        if (followsEnd) ImGui::SetScrollHereY(1);
        ImGui::EndChild();
    }
    ImGui::End();
    closeUnless(stays);
}

} // namespace norv
