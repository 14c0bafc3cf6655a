#pragma once

#include "base/Rect.h"
#include "base/Ref.h"

#include <string>

struct GLFWwindow;

namespace cocos2d {

class Image;

struct GLContextAttrs {
    int redBits, greenBits, blueBits, alphaBits, depthBits, stencilBits, multisamplingCount;
};

enum class ResolutionPolicy { SHOW_ALL }; // the greatest picture that fits, centred, with black bars

// The player's one window and its picture. With the environment variable PLAYER_HEADLESS there is neither window nor
// context, and the clock is virtual: every turn lasts exactly one animation interval without waiting.
class GLView : public Ref {
public:
    static void setGLContextAttrs(const GLContextAttrs& attributes);
    static bool isHeadless();

    void setDesignResolutionSize(float width, float height, ResolutionPolicy policy = ResolutionPolicy::SHOW_ALL);
    const Size& getDesignResolutionSize() const { return mDesignSize; }
    const Size& getFrameSize() const { return mFrameSize; } // the window's size ÷ the zoom
    float getFrameZoomFactor() const { return mZoom; }
    virtual void setFrameSize(float width, float height, float zoom) = 0;
    virtual void setCursorVisible(bool visible) = 0;
    virtual void setIcon(const Image& image) = 0;
    std::string getGraphicsText(const std::string& name) const; // "vendor", "renderer", "version", "glfw"

    virtual void pollEvents() = 0;
    // Waits for the screen's refresh when that keeps the game's pace. The argument is the length of a turn.
    virtual void swapBuffers(float turnSeconds) = 0;
    virtual bool windowShouldClose() const = 0;
    Rect getViewport() const;                // of the picture, in whole pixels from the window's lower left corner
    Vec2 toDesign(double x, double y) const; // a window position from the top left to design units, y upward

protected:
    static const GLContextAttrs& getGLContextAttrs();
    void takeWindowSize(int width, int height);

    Size mDesignSize;
    Size mFrameSize;
    float mZoom = 1;
    Size mWindowSize; // pixels
};

// The window, as far as the debug overlay needs it.
class IMGUIGLViewImpl : public GLView {
public:
    // Null, and a line in the log, when there is no display or the driver lacks something that the engine needs.
    static IMGUIGLViewImpl* createWithRect(const std::string& title, const Rect& rect, float zoom, bool resizable);
    // The size is that of the window after full screen.
    virtual void setFullScreen(bool full, int width, int height) = 0;
    virtual bool isFullScreen() const = 0;
    virtual GLFWwindow* getWindow() const = 0; // null when headless
};

} // namespace cocos2d
