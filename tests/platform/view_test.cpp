#include "platform/GLView.h"

#include <gtest/gtest.h>

using namespace cocos2d;

TEST(GLView, fitsThePictureIntoTheWindowAndTurnsMousePositionsBack) {
    setenv("PLAYER_HEADLESS", "1", 1);
    const struct {
        const char* title;
        Size window;
        float zoom;
        Rect picture;
        Vec2 mouse, design;
    } cases[] = {
        {"magnified", {320, 240}, 2, {0, 0, 640, 480}, {200, 100}, {100, 190}},
        {"bars left and right", {1000, 480}, 1, {180, 0, 640, 480}, {170, 480}, {-5, 0}},
        {"bars above and below", {320, 400}, 1, {0, 80, 320, 240}, {0, 70}, {0, 250}},
        {"an odd rest", {335, 240}, 1, {7, 0, 320, 240}, {7, 240}, {0, 0}},
    };
    for (const auto& [title, window, zoom, picture, mouse, design] : cases) {
        GLView* view = IMGUIGLViewImpl::createWithRect("", Rect(Vec2::ZERO, window), zoom, true);
        ASSERT_TRUE(view);
        view->setDesignResolutionSize(320, 240);
        EXPECT_EQ(view->getFrameSize(), window) << title;
        EXPECT_EQ(view->getViewport(), picture) << title;
        EXPECT_EQ(view->toDesign(mouse.x, mouse.y), design) << title;
    }
    AutoreleasePool::getInstance().clear();
}
