#include "platform/GLView.h"

#include "platform/Views.h"
#include "render/Graphics.h"

#include <algorithm>
#include <cmath>
#include <cstdlib>
#include <GLFW/glfw3.h>

namespace cocos2d {

namespace {
GLContextAttrs contextAttributes = {8, 8, 8, 8, 24, 8, 0};
} // namespace

void GLView::setGLContextAttrs(const GLContextAttrs& attributes) { contextAttributes = attributes; }
const GLContextAttrs& GLView::getGLContextAttrs() { return contextAttributes; }

bool GLView::isHeadless() {
    const char* value = std::getenv("PLAYER_HEADLESS");
    return value && *value;
}

IMGUIGLViewImpl* IMGUIGLViewImpl::createWithRect(const std::string& title, const Rect& rect, float zoom,
                                                 bool resizable) {
    return isHeadless() ? createHeadlessView(rect.size, zoom) : createWindowView(title, rect.size, zoom, resizable);
}

std::string GLView::getGraphicsText(const std::string& name) const {
    return name == "glfw" ? glfwGetVersionString() : GL::getText(name.c_str());
}

void GLView::setDesignResolutionSize(float width, float height, ResolutionPolicy policy) {
    mDesignSize = Size(width, height);
}

void GLView::takeWindowSize(int width, int height) {
    if (width < 1 || height < 1) return; // minimised
    mWindowSize = Size(width, height);
    mFrameSize = mWindowSize * (1 / mZoom);
}

Rect GLView::getViewport() const {
    if (mDesignSize.width <= 0 || mDesignSize.height <= 0) return {Vec2::ZERO, mWindowSize};
    const float factor = std::min(mWindowSize.width / mDesignSize.width, mWindowSize.height / mDesignSize.height);
    const Size size(std::round(mDesignSize.width * factor), std::round(mDesignSize.height * factor));
    return {std::floor((mWindowSize.width - size.width) / 2), std::floor((mWindowSize.height - size.height) / 2),
            size.width, size.height};
}

Vec2 GLView::toDesign(double x, double y) const {
    const Rect picture = getViewport();
    return {static_cast<float>((x - picture.origin.x) * mDesignSize.width / picture.size.width),
            static_cast<float>((mWindowSize.height - y - picture.origin.y) * mDesignSize.height / picture.size.height)};
}

} // namespace cocos2d
