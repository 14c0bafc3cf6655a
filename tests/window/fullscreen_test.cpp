#include "platform/GLView.h"
#include "window/Window.h"

#include <GLFW/glfw3.h>
#include <gtest/gtest.h>

using namespace cocos2d;

TEST(Window, comesBackFromFullScreenWithItsPlaceSizeAndZoom) {
    auto* view = static_cast<IMGUIGLViewImpl*>(openWindow()->getOpenGLView());
    glfwSetWindowPos(view->getWindow(), 100, 50);
    view->setFrameSize(windowWidth, windowHeight, 2);
    view->pollEvents();

    view->setFullScreen(true, windowWidth, windowHeight);
    view->pollEvents();
    EXPECT_TRUE(view->isFullScreen());
    const GLFWvidmode* screen = glfwGetVideoMode(glfwGetPrimaryMonitor());
    EXPECT_EQ(view->getFrameSize(), Size(screen->width / 2.0f, screen->height / 2.0f));

    view->setFullScreen(false, windowWidth, windowHeight);
    view->pollEvents();
    EXPECT_FALSE(view->isFullScreen());
    EXPECT_EQ(view->getFrameSize(), Size(windowWidth, windowHeight));
    EXPECT_EQ(view->getFrameZoomFactor(), 2);
    int x, y;
    glfwGetWindowPos(view->getWindow(), &x, &y);
    EXPECT_EQ(x, 100);
    EXPECT_EQ(y, 50);

    view->setFrameSize(windowWidth, windowHeight, 1);
    view->pollEvents();
}
