#pragma once

#include "flow/FlowGame.h"

#include <imgui.h>
#include <imgui_internal.h>

#include <string>

// A game that shows the menu bar of the overlay. Tests press its items by their names and numbers, in the order in
// which the ids were pushed.
class OverlayGame : public FlowGame {
public:
    explicit OverlayGame(const std::string& members = "") : FlowGame("", ", 'displayMenuBar': true" + members) {
        turns(2);
    }

    // Finds a window by its name; a child window by the beginning of its name.
    static ImGuiWindow* find(const std::string& name) {
        for (ImGuiWindow* window : ImGui::GetCurrentContext()->Windows) {
            if (window->Active && std::string(window->Name).starts_with(name)) return window;
        }
        return nullptr;
    }
    template<class... Ids>
    void press(const std::string& name, Ids... ids) {
        const ImGuiWindow* window = find(name);
        ASSERT_TRUE(window) << name << " is closed";
        ImGuiID id = window->ID;
        ((id = hash(ids, id)), ...);
        ImGui::ActivateItem(id);
        turns(3);
    }
    void choose(const char* menu, const char* item) {
        press("##MainMenuBar", "##menubar", menu);
        press("##Menu_00", item);
    }

private:
    static ImGuiID hash(const char* name, ImGuiID seed) { return ImHashStr(name, 0, seed); }
    static ImGuiID hash(int number, ImGuiID seed) { return ImHashData(&number, sizeof number, seed); }
};
