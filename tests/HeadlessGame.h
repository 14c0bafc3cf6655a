#pragma once

#include "base/Director.h"
#include "graph/Scene.h"
#include "platform/Application.h"
#include "platform/GLView.h"

#include <cstdlib>
#include <functional>

// A player without window, graphics and sound for one test. In the game's time, every turn lasts exactly one animation
// interval; in real time, only as long as its work takes. The engine ends with this object.
class HeadlessGame : public cocos2d::Application {
public:
    explicit HeadlessGame(float width = 320, float height = 240) {
        setenv("PLAYER_HEADLESS", "1", 1);
        auto* view = cocos2d::IMGUIGLViewImpl::createWithRect("test", {0, 0, width, height}, 1, false);
        view->setDesignResolutionSize(width, height);
        director->setOpenGLView(view);
    }

    bool applicationDidFinishLaunching() override {
        if (onLaunch) onLaunch();
        return true;
    }

    void turns(int count) {
        for (int i = 0; i < count; ++i) director->mainLoop();
    }

    // Shows a new scene, which already runs.
    cocos2d::Scene* showScene() {
        cocos2d::Scene* scene = cocos2d::Scene::create();
        director->runWithScene(scene);
        turns(1);
        return scene;
    }

    cocos2d::Director* const director = cocos2d::Director::getInstance();
    std::function<void()> onLaunch;
};
