#include "Lib/scene/Camera.h"
#include "Lib/scene/SceneBackground.h"
#include "Lib/values/ValueTimers.h"
#include "object/World.h"
#include "render/Camera.h"

#include <gtest/gtest.h>

using namespace cocos2d;
using namespace norv;

namespace {

struct Seen {
    Vec2 scene; // engine coordinates
    Vec2 screen;
};

void expectSeen(const ObjectWorld& world, const char* name, std::initializer_list<Seen> points) {
    const Mat4& view = world.scene->getCamera()->getCamera()->getViewMatrix();
    for (const auto& [scene, screen] : points) {
        const Vec2 seen = view.transformPoint(scene);
        EXPECT_NEAR(seen.x, screen.x, 0.01f) << name << " " << scene.x << ", " << scene.y;
        EXPECT_NEAR(seen.y, screen.y, 0.01f) << name << " " << scene.x << ", " << scene.y;
    }
}

} // namespace

// The screen has 640 × 480 units, the scene as many.
TEST(CameraView, isScaledTurnedAndFlippedAboutTheAnchor) {
    ObjectWorld world({});
    norv::Camera* camera = world.scene->getCamera();
    expectSeen(world, "at first", {{{0, 0}, {0, 0}}, {{640, 480}, {640, 480}}});
    EXPECT_TRUE(camera->isUseClipping());

    camera->getCommandScale()->setValue({2, 2}, 0);
    world.frames(1);
    expectSeen(world, "twice as much", {{{0, 0}, {160, 120}}, {{640, 480}, {480, 360}}});
    EXPECT_EQ(camera->getScale(), Vec2(2, 2));
    EXPECT_EQ(camera->getNodePosition(), Vec2(-320, -240));
    EXPECT_FALSE(camera->isUseClipping());
    camera->getCommandScale()->setValue({1, 1}, 0);

    camera->getCameraRotationZ()->setValue(-90, 0); // the picture turns clockwise
    world.frames(1);
    expectSeen(world, "turned", {{{320, 240}, {320, 240}}, {{320, 340}, {420, 240}}, {{420, 240}, {320, 140}}});
    camera->getCamera()->setAnchorPoint({0, 0});
    world.frames(1);
    expectSeen(world, "turned about the corner", {{{0, 0}, {0, 0}}, {{0, 100}, {100, 0}}});
    camera->getCamera()->setAnchorPoint({0.5f, 0.5f});
    camera->getCameraRotationZ()->setValue(0, 0);

    camera->getCameraRotationY()->setValue(180, 0);
    world.frames(1);
    expectSeen(world, "flipped", {{{200, 100}, {440, 100}}});
    EXPECT_FALSE(camera->isUseClipping());
    camera->getCameraRotationY()->setValue(0, 0);
    world.frames(2);
    expectSeen(world, "at last", {{{200, 100}, {200, 100}}});
    EXPECT_TRUE(camera->isUseClipping());
}

TEST(CameraView, growsAboutItsMiddle) {
    ObjectWorld world({});
    world.scene->getCamera()->getCommandScale()->setValue({0.5f, 0.5f}, 0.5f);
    for (int i = 0; i < 35; ++i) {
        world.frames(1);
        expectSeen(world, "the middle", {{{320, 240}, {320, 240}}});
    }
}

// Without whole units tiles would show seams.
TEST(CameraView, beginsOnWholeUnits) {
    ObjectWorld world({}, {}, "'horzScreenCount': 3");
    norv::Camera* camera = world.scene->getCamera();
    camera->setPosition({700.4f, 240}, 0);
    EXPECT_EQ(camera->getNodePosition(), Vec2(380, 0));
    EXPECT_EQ(camera->getPosition(), Vec2(700, 240));
}

TEST(CameraView, showsRectanglesByTheirCorners) {
    ObjectWorld world({}, {}, "'horzScreenCount': 2, 'vertScreenCount': 2");
    world.scene->getCamera()->setPosition({960, 720}, 0); // the upper right screen
    const struct {
        const char* name;
        Rect rect; // in the scene
        Vec2 margin;
        bool seen;
    } cases[] = {
        {"inside", {700, 10, 20, 20}, {}, true},     {"one corner on the border", {600, 480, 40, 40}, {}, true},
        {"beside it", {600, 0, 39, 40}, {}, false},  {"beside it, with a margin", {600, 0, 39, 40}, {1, 0}, true},
        {"below it", {700, 481, 40, 40}, {}, false}, {"round it", {600, -10, 800, 600}, {}, false},
    };
    for (const auto& [name, rect, margin, seen] : cases) {
        EXPECT_EQ(world.scene->getCamera()->isPositionScreenWithinCamera(rect, margin), seen) << name;
    }
}

// The scene is two screens wide and high. Layers keep their place while the view is in the upper left corner.
TEST(CameraView, scrollsLayersAtTheirOwnRates) {
    ObjectWorld world({}, {},
                      "'horzScreenCount': 2, 'vertScreenCount': 2, 'layerMoveSpeed': [50, 100],"
                      "'layer3': {'name': ''}");
    norv::Camera* camera = world.scene->getCamera();
    camera->setPosition({320, 720}, 0);
    world.frames(1);
    EXPECT_EQ(world.layer(1)->getPosition(), Vec2());
    camera->setPosition({960, 240}, 0);
    world.frames(1);
    EXPECT_EQ(world.layer(1)->getPosition(), Vec2(320, -240));
    EXPECT_EQ(world.layer(2)->getPosition(), Vec2());
    EXPECT_EQ(world.layer(3)->getPosition(), Vec2()) << "without a rate it moves with the scene";
}
