#include "base/Director.h"
#include "base/Numbers.h"
#include "base/TurnClock.h"
#include "input/Controller.h"
#include "input/WindowInput.h"
#include "platform/Application.h"
#include "platform/Platform.h"
#include "platform/Views.h"
#include "render/Graphics.h"
#include "render/Image.h"

#include <algorithm>
#include <GLFW/glfw3.h>

namespace cocos2d {

namespace {

class WindowView final : public IMGUIGLViewImpl {
public:
    WindowView() : mInput(Director::getInstance()->getEventDispatcher()) {}
    ~WindowView() override;
    bool init(const std::string& title, const Size& frameSize, float zoom, bool resizable);

    void setFrameSize(float width, float height, float zoom) override;
    void setCursorVisible(bool visible) override {
        glfwSetInputMode(mWindow, GLFW_CURSOR, visible ? GLFW_CURSOR_NORMAL : GLFW_CURSOR_HIDDEN);
    }
    void setIcon(const Image& image) override;
    void pollEvents() override {
        glfwPollEvents();
        Controller::poll(mHasFocus);
    }
    void swapBuffers(float turnSeconds) override;
    bool windowShouldClose() const override { return glfwWindowShouldClose(mWindow); }
    void setFullScreen(bool full, int width, int height) override;
    bool isFullScreen() const override { return glfwGetWindowMonitor(mWindow); }
    GLFWwindow* getWindow() const override { return mWindow; }

private:
    static WindowView* of(GLFWwindow* window) { return static_cast<WindowView*>(glfwGetWindowUserPointer(window)); }
    void listen();
    void readWindowSize();
    GLFWmonitor* findMonitor() const;
    void readRefreshRate();

    GLFWwindow* mWindow = nullptr;
    WindowInput mInput;
    bool mHasFocus = false;
    int mRefreshRate = 0; // of the monitor that shows the window, in Hz; 0 when unknown
    int mSwapInterval = 0;
    int mReturnX = 0; // the place of the window before it became full screen
    int mReturnY = 0;
};

bool WindowView::init(const std::string& title, const Size& frameSize, float zoom, bool resizable) {
    const GLContextAttrs& attributes = getGLContextAttrs();
    const int hints[][2] = {{GLFW_RED_BITS, attributes.redBits},
                            {GLFW_GREEN_BITS, attributes.greenBits},
                            {GLFW_BLUE_BITS, attributes.blueBits},
                            {GLFW_ALPHA_BITS, attributes.alphaBits},
                            {GLFW_DEPTH_BITS, attributes.depthBits},
                            {GLFW_STENCIL_BITS, attributes.stencilBits},
                            {GLFW_SAMPLES, attributes.multisamplingCount},
                            {GLFW_RESIZABLE, resizable},
                            // A full screen window stays when another window gets the focus.
                            {GLFW_AUTO_ICONIFY, false}};
    // A software rasteriser takes and frees memory at every change of texture: 500 single quads took four times as
    // long. Where that memory was new to the program, a large picture stopped the game for several frames.
    platform::keepFreedMemory(); // before the driver starts threads
    if (glfwInit()) {
        for (const auto& [hint, value] : hints) glfwWindowHint(hint, value);
        mZoom = zoom;
        mWindow = glfwCreateWindow(truncateToInt(frameSize.width * zoom), truncateToInt(frameSize.height * zoom),
                                   title.c_str(), nullptr, nullptr);
    }
    if (!mWindow) {
        const char* reason = nullptr;
        glfwGetError(&reason);
        log("No window can be opened: %s", reason ? reason : "for an unknown reason");
        return false;
    }
    glfwMakeContextCurrent(mWindow);
    glfwSwapInterval(mSwapInterval);
    if (!GL::initialize()) {
        log("The graphics driver has no OpenGL 2.1 with framebuffer objects.");
        return false;
    }
    readWindowSize();
    readRefreshRate();
    mHasFocus = glfwGetWindowAttrib(mWindow, GLFW_FOCUSED);
    listen();
    return true;
}

WindowView::~WindowView() {
    if (mWindow) {
        GL::shutdown();
        glfwDestroyWindow(mWindow);
    }
    glfwTerminate();
}

// A game runs at its own pace on any display, by the director's clock. When the display has the same pace, the two
// would drift apart and frames would be shown twice or never. So the turns then wait for the screen. A window without
// the focus never waits: it may be hidden, and some systems refresh hidden windows once a second.
void WindowView::swapBuffers(float turnSeconds) {
    const int interval = mHasFocus ? TurnClock::countRefreshes(mRefreshRate, turnSeconds) : 0;
    if (interval != mSwapInterval) glfwSwapInterval(mSwapInterval = interval);
    glfwSwapBuffers(mWindow);
}

void WindowView::readRefreshRate() {
    GLFWmonitor* monitor = findMonitor();
    const GLFWvidmode* mode = monitor ? glfwGetVideoMode(monitor) : nullptr;
    mRefreshRate = mode ? mode->refreshRate : 0;
}

void WindowView::setIcon(const Image& image) {
    std::vector<unsigned char> pixels(image.getData(), image.getData() + image.getDataLen());
    const GLFWimage icon{image.getWidth(), image.getHeight(), pixels.data()};
    glfwSetWindowIcon(mWindow, 1, &icon);
}

void WindowView::listen() {
    glfwSetWindowUserPointer(mWindow, this);
    glfwSetInputMode(mWindow, GLFW_LOCK_KEY_MODS, true);
    glfwSetFramebufferSizeCallback(
        mWindow, [](GLFWwindow* window, int width, int height) { of(window)->takeWindowSize(width, height); });
    glfwSetWindowIconifyCallback(mWindow, [](GLFWwindow*, int minimised) {
        Application* application = Application::getInstance();
        if (!application) return;
        if (minimised) {
            application->applicationDidEnterBackground();
        } else {
            application->applicationWillEnterForeground();
        }
    });
    glfwSetWindowFocusCallback(mWindow, [](GLFWwindow* window, int focused) { of(window)->mHasFocus = focused; });
    glfwSetWindowPosCallback(mWindow, [](GLFWwindow* window, int, int) { of(window)->readRefreshRate(); });
    glfwSetKeyCallback(mWindow, [](GLFWwindow* window, int key, int scanCode, int action, int modifiers) {
        of(window)->mInput.key(key, scanCode, action, modifiers);
    });
    glfwSetCharCallback(mWindow,
                        [](GLFWwindow* window, unsigned int codePoint) { of(window)->mInput.character(codePoint); });
    glfwSetCursorPosCallback(mWindow, [](GLFWwindow* window, double x, double y) {
        of(window)->mInput.mouseMove(of(window)->toDesign(x, y));
    });
    glfwSetMouseButtonCallback(mWindow, [](GLFWwindow* window, int button, int action, int) {
        of(window)->mInput.mouseButton(button, action);
    });
    glfwSetScrollCallback(mWindow, [](GLFWwindow* window, double x, double y) { of(window)->mInput.scroll(x, y); });
}

void WindowView::readWindowSize() {
    int width, height;
    glfwGetFramebufferSize(mWindow, &width, &height);
    takeWindowSize(width, height);
}

void WindowView::setFrameSize(float width, float height, float zoom) {
    mZoom = zoom;
    if (!isFullScreen()) {
        glfwSetWindowSize(mWindow, truncateToInt(width * zoom), truncateToInt(height * zoom));
    }
    readWindowSize();
}

void WindowView::setFullScreen(bool full, int width, int height) {
    if (full == isFullScreen()) return;
    if (full) {
        GLFWmonitor* monitor = findMonitor();
        const GLFWvidmode* mode = monitor ? glfwGetVideoMode(monitor) : nullptr;
        if (!mode) return;
        glfwGetWindowPos(mWindow, &mReturnX, &mReturnY);
        glfwSetWindowMonitor(mWindow, monitor, 0, 0, mode->width, mode->height, mode->refreshRate);
    } else {
        glfwSetWindowMonitor(mWindow, nullptr, mReturnX, mReturnY, truncateToInt(width * mZoom),
                             truncateToInt(height * mZoom), GLFW_DONT_CARE);
    }
    readWindowSize();
}

// The monitor that shows most of the window.
GLFWmonitor* WindowView::findMonitor() const {
    int x, y, width, height, count;
    glfwGetWindowPos(mWindow, &x, &y);
    glfwGetWindowSize(mWindow, &width, &height);
    GLFWmonitor** monitors = glfwGetMonitors(&count);
    GLFWmonitor* best = nullptr;
    int bestArea = -1;
    for (int i = 0; i < count; ++i) {
        int left, top;
        glfwGetMonitorPos(monitors[i], &left, &top);
        const GLFWvidmode* mode = glfwGetVideoMode(monitors[i]);
        if (!mode) continue;
        const int sharedWidth = std::min(x + width, left + mode->width) - std::max(x, left);
        const int sharedHeight = std::min(y + height, top + mode->height) - std::max(y, top);
        const int area = std::max(0, sharedWidth) * std::max(0, sharedHeight);
        if (area > bestArea) bestArea = area, best = monitors[i];
    }
    return best;
}

} // namespace

IMGUIGLViewImpl* createWindowView(const std::string& title, const Size& frameSize, float zoom, bool resizable) {
    auto* view = new WindowView;
    return autoreleaseIf(view->init(title, frameSize, zoom, resizable), view);
}

} // namespace cocos2d
