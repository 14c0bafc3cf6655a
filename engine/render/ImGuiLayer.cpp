#include "render/ImGuiLayer.h"

#include "base/Director.h"
#include "platform/GLView.h"

#include <backends/imgui_impl_glfw.h>
#include <backends/imgui_impl_opengl3.h>
#include <imgui_internal.h>
#include <limits>

namespace cocos2d {

namespace {
CCIMGUI* overlay = nullptr;
} // namespace

CCIMGUI* CCIMGUI::getInstance() {
    if (!overlay) overlay = new CCIMGUI;
    return overlay;
}

void CCIMGUI::end() {
    delete overlay;
    overlay = nullptr;
}

CCIMGUI::CCIMGUI() {
    ImGui::CreateContext();
    ImGui::GetIO().IniFilename = nullptr; // null: the library writes no file into the working folder
    ImGui::GetIO().ConfigFlags |= ImGuiConfigFlags_NoMouseCursorChange; // the game decides whether the cursor is seen
    Director::getInstance()->setOverlayFrame([this] { runFrame(); });
}

CCIMGUI::~CCIMGUI() {
    Director::getInstance()->setOverlayFrame(nullptr);
    if (mWindow) {
        ImGui_ImplOpenGL3_Shutdown();
        ImGui_ImplGlfw_Shutdown();
    }
    ImGui::DestroyContext();
}

void CCIMGUI::addImGUI(std::function<void()> callback, const std::string& id) {
    removeImGUI(id);
    mCallbacks.add({id, std::move(callback)});
}

void CCIMGUI::removeImGUI(const std::string& id) {
    mCallbacks.remove([&](const Callback& callback) { return callback.id == id; });
}

bool CCIMGUI::wantsKeyboard() {
    return overlay && overlay->mLayersOnShow > 0 &&
           (ImGui::GetIO().WantCaptureKeyboard || ImGui::IsPopupOpen("", ImGuiPopupFlags_AnyPopup));
}

bool CCIMGUI::wantsMouse() { return overlay && overlay->mLayersOnShow > 0 && ImGui::GetIO().WantCaptureMouse; }

void CCIMGUI::runFrame() {
    if (mLayersOnShow == 0) return;
    if (!beginWindowFrame()) {
        ImGuiIO& io = ImGui::GetIO();
        Size size = Director::getInstance()->getWinSize();
        io.DisplaySize = {size.width, size.height};
        io.DeltaTime = Director::getInstance()->getDeltaTime();
        if (!io.Fonts->IsBuilt()) io.Fonts->Build();
    }
    ImGui::NewFrame();
    mCallbacks.walk([](Callback& callback) {
        callback.function();
        return true;
    });
    ImGui::Render();
}

bool CCIMGUI::beginWindowFrame() {
    auto* view = dynamic_cast<IMGUIGLViewImpl*>(Director::getInstance()->getOpenGLView());
    GLFWwindow* window = view ? view->getWindow() : nullptr;
    if (!window) return false;
    if (!mWindow) {
        mWindow = window;
        ImGui_ImplGlfw_InitForOpenGL(window, true); // the library hands every event on to the game's own listeners
        ImGui_ImplOpenGL3_Init("#version 120");
    }
    ImGui_ImplOpenGL3_NewFrame();
    ImGui_ImplGlfw_NewFrame();
    return true;
}

ImGuiLayer* ImGuiLayer::create() {
    auto* layer = new ImGuiLayer;
    return autoreleaseIf(layer->init(), layer);
}

void ImGuiLayer::onEnter() {
    if (!isRunning()) ++CCIMGUI::getInstance()->mLayersOnShow;
    Layer::onEnter();
}

void ImGuiLayer::onExit() {
    if (isRunning() && overlay) --overlay->mLayersOnShow;
    Layer::onExit();
}

void ImGuiLayer::draw(Renderer* renderer, const Mat4& transform, uint32_t flags) {
    ImDrawData* windows = overlay ? ImGui::GetDrawData() : nullptr;
    if (!windows || windows->TotalVtxCount == 0) return;
    // A later camera draws the picture of the game. Only the global z keeps the overlay in front of it.
    mCommand.init(std::numeric_limits<float>::max(), transform, flags);
    mCommand.func = [] { ImGui_ImplOpenGL3_RenderDrawData(ImGui::GetDrawData()); };
    renderer->addCommand(&mCommand);
}

} // namespace cocos2d

void ImGui::ForcedClosePopup() {
    if (GetCurrentContext()->OpenPopupStack.Size > 0) ClosePopupToLevel(0, false);
}
