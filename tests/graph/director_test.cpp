#include "base/Scheduler.h"
#include "graph/Actions.h"
#include "graph/Layer.h"
#include "HeadlessGame.h"
#include "render/Camera.h"

#include <gtest/gtest.h>

#include <thread>

using namespace cocos2d;

namespace {

struct Watcher : Node {
    std::function<void()> onDraw;
    std::function<void()> onLeave;
    void draw(Renderer*, const Mat4&, uint32_t) override {
        if (onDraw) onDraw();
    }
    void onExit() override {
        if (onLeave) onLeave();
        Node::onExit();
    }
    static Watcher* create() { return autoreleaseIf(true, new Watcher); }
};

} // namespace

TEST(Director, runsAGameInVirtualTimeUntilItEnds) {
    HeadlessGame game;
    int ticks = 0, drawn = 0;
    float time = 0;
    game.onLaunch = [&] {
        Scene* scene = Scene::create();
        Watcher* watcher = Watcher::create();
        watcher->onDraw = [&] { ++drawn; };
        scene->addChild(watcher);
        game.director->runWithScene(scene);
        EXPECT_EQ(game.director->getRunningScene(), nullptr);
        game.director->getScheduler()->schedulePerFrame(
            [&](float dt) {
                time += dt;
                if (++ticks == 600) game.director->end();
            },
            &game, 0, false);
    };
    EXPECT_EQ(game.run(), 0);
    EXPECT_EQ(ticks, 600);
    EXPECT_EQ(drawn, 599) << "the last turn draws nothing";
    EXPECT_NEAR(time, 10, 0.001);
}

TEST(Director, aGameThatDoesNotStartEndsWithAResult) {
    struct Unwilling : HeadlessGame {
        bool applicationDidFinishLaunching() override { return false; }
    } game;
    EXPECT_EQ(game.run(), 1);
}

TEST(Director, replacesTheSceneAtTheStartOfTheNextTurn) {
    std::string events; // outlives the game, whose scene exits at the end
    HeadlessGame game;
    Scene* first = game.showScene();
    Watcher* watcher = Watcher::create();
    watcher->onLeave = [&] { events += "left "; };
    first->addChild(watcher);
    const RefPtr<Scene> second(Scene::create());
    watcher->runAction(CallFunc::create([&] {
        game.director->stopAnimation();
        game.director->replaceScene(second);
        game.director->startAnimation();
        events += "replaced ";
    }));
    game.director->getScheduler()->schedulePerFrame([&](float) { events += first->isRunning() ? "first " : "second "; },
                                                    &events, 0, false);
    game.turns(1);
    EXPECT_EQ(game.director->getRunningScene(), first);
    const RefPtr<Scene> keep(first);
    game.turns(1);
    EXPECT_EQ(events, "replaced first left second ");
    EXPECT_EQ(game.director->getRunningScene(), second);
    EXPECT_EQ(keep->getReferenceCount(), 1u);
}

TEST(Director, neitherTicksNorDrawsWhileStopped) {
    HeadlessGame game;
    game.showScene();
    int ticks = 0;
    game.director->getScheduler()->schedulePerFrame([&](float) { ++ticks; }, &ticks, 0, false);
    game.director->stopAnimation();
    game.turns(3);
    EXPECT_EQ(ticks, 0);
    game.director->startAnimation();
    game.turns(3);
    EXPECT_EQ(ticks, 3);
}

TEST(Director, acceptsIntervalsFromA120thToASecond) {
    HeadlessGame game;
    for (float interval : {1 / 120.0f, 1 / 30.0f, 1.0f}) {
        game.director->setAnimationInterval(interval);
        EXPECT_EQ(game.director->getAnimationInterval(), interval);
    }
    for (float interval : {1 / 121.0f, 1.1f, 0.0f, -1 / 60.0f, INFINITY, NAN}) {
        game.director->setAnimationInterval(interval);
        EXPECT_EQ(game.director->getAnimationInterval(), 1.0f) << interval;
    }
}

TEST(Director, runsFunctionsOfOtherThreadsAfterTheUpdates) {
    HeadlessGame game;
    game.showScene();
    std::string events;
    const auto mainThread = std::this_thread::get_id();
    std::thread([&] {
        for (int i = 0; i < 2; ++i) {
            game.director->runOnMainThread([&] {
                events += std::this_thread::get_id() == mainThread ? "function " : "wrong thread ";
                game.director->runOnMainThread([&] { events += "next turn "; });
            });
        }
    }).join();
    game.director->getScheduler()->schedulePerFrame([&](float) { events += "update "; }, &events, 0, false);
    game.turns(2);
    EXPECT_EQ(events, "update function function update next turn next turn ");
}

TEST(Director, showsTheSceneOnceForEachCameraToTheNodesOfItsMask) {
    HeadlessGame game;
    Scene* scene = game.showScene();
    Camera* menuCamera = Camera::create(CameraFlag::USER1);
    menuCamera->setViewMatrix(Mat4::translation(-100, 0));
    scene->addChild(menuCamera);
    std::string events;
    Watcher* watchers[3];
    for (int mask = 1; mask <= 3; ++mask) {
        Watcher* watcher = watchers[mask - 1] = Watcher::create();
        watcher->setCameraMask(mask);
        watcher->onDraw = [&events, mask] { events += std::to_string(mask) + " "; };
        scene->addChild(watcher);
    }
    game.turns(1);
    EXPECT_EQ(events, "1 3 2 3 ");
    events.clear();
    for (Watcher* watcher : watchers) watcher->visit(); // visits outside of a camera ignore the masks
    EXPECT_EQ(events, "1 2 3 ");
}
