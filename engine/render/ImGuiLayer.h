#pragma once

#include "base/ChangingList.h"
#include "graph/Layer.h"
#include "render/Renderer.h"

#include <functional>
#include <string>

struct GLFWwindow;

namespace cocos2d {

// The debug overlay: functions that make windows with Dear ImGui. They are called at the end of every tick, in the
// order of adding, while an ImGuiLayer is in the running scene. They may resize the window, save files, and add and
// remove such functions. Fonts can be loaded from the first getInstance() on, long before there is a window.
class CCIMGUI {
public:
    static CCIMGUI* getInstance();
    static void end(); // called by the end of the engine, before the window closes

    void addImGUI(std::function<void()> callback, const std::string& id); // replaces a function with the same id
    void removeImGUI(const std::string& id);

    // Whether the overlay's windows get what is typed or clicked now.
    static bool wantsKeyboard();
    static bool wantsMouse();

private:
    friend class ImGuiLayer;

    struct Callback {
        std::string id;
        std::function<void()> function;
    };
    CCIMGUI();
    ~CCIMGUI();
    void runFrame();
    bool beginWindowFrame(); // false without a window

    ChangingList<Callback> mCallbacks;
    GLFWwindow* mWindow = nullptr; // the window whose events the library gets
    int mLayersOnShow = 0;
};

// Shows the overlay on top of everything.
class ImGuiLayer : public Layer {
public:
    static ImGuiLayer* create();
    void onEnter() override;
    void onExit() override;
    void draw(Renderer* renderer, const Mat4& transform, uint32_t flags) override;

private:
    ImGuiLayer() = default;

    CustomCommand mCommand;
};

} // namespace cocos2d

namespace ImGui {
void ForcedClosePopup(); // closes every open popup; may be called outside of their windows
}
