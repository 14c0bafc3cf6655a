#pragma once

#include "graph/Layer.h"
#include "render/Renderer.h"

#include <functional>
#include <string>
#include <utility>
#include <vector>

namespace cocos2d {

// The windows of the debug overlay: functions that draw with Dear ImGui, called once a frame in the order of adding
// while an ImGuiLayer is in the running scene. They may do anything a tick may do, also add and remove each other.
class CCIMGUI {
public:
    static CCIMGUI* getInstance();
    void addImGUI(std::function<void()> callback, const std::string& id); // the same id replaces
    void removeImGUI(const std::string& id);

    void update(); // one frame of the overlay; by the director, at the end of the tick
    void end();    // by the end of the engine, before the window closes

private:
    CCIMGUI();

    std::vector<std::pair<std::string, std::function<void()>>> mCallbacks;
};

// Shows the overlay on top of everything.
class ImGuiLayer : public Layer {
public:
    static ImGuiLayer* create();
    void onEnter() override;
    void onExit() override;
    void draw(Renderer* renderer, const Mat4& transform, uint32_t flags) override;

private:
    CustomCommand mCommand;
};

} // namespace cocos2d

namespace ImGui {
void ForcedClosePopup(); // closes every open popup from outside of its window
}
