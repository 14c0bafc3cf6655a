#pragma once

#include "platform/GLView.h"

namespace cocos2d {

// The two kinds of view. The result is autoreleased; without a display, createWindowView gives null.
IMGUIGLViewImpl* createWindowView(const std::string& title, const Size& frameSize, float zoom, bool resizable);
IMGUIGLViewImpl* createHeadlessView(const Size& frameSize, float zoom);

} // namespace cocos2d
