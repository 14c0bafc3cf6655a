#pragma once

#include "base/Rect.h"
#include "base/Ref.h"
#include "base/TurnClock.h"

#include <functional>
#include <memory>
#include <mutex>
#include <vector>

namespace cocos2d {

class ActionManager;
class EventDispatcher;
class GLView;
class Renderer;
class Scene;
class Scheduler;
class TextureCache;

// Owns the running scene and the order of a frame. One turn is exactly one game tick and one drawn picture: there is no
// tick to catch up, so a game runs slower on a slow machine but never differently.
class Director {
public:
    static Director* getInstance();

    GLView* getOpenGLView() const { return mView; } // null before the first setOpenGLView()
    void setOpenGLView(GLView* view);

    // Seconds for one turn, from 1/120 to 1; other values are ignored. The getter gives exactly the value that was set.
    void setAnimationInterval(float seconds);
    float getAnimationInterval() const { return mAnimationInterval; }
    float getDeltaTime() const { return mDeltaTime; } // measured seconds of this turn

    // The scene becomes the running one at the start of the next turn.
    void runWithScene(Scene* scene) { replaceScene(scene); }
    void replaceScene(Scene* scene);
    Scene* getRunningScene() const { return mRunningScene; }

    void stopAnimation() { mAnimating = false; } // no ticks and no drawing; window events still arrive
    void startAnimation();
    void end() { mEnding = true; } // this turn's tick is the last; nothing is drawn any more
    bool isEnding() const { return mEnding; }

    Size getWinSize() const; // the design resolution
    Size getVisibleSize() const { return getWinSize(); }
    Vec2 getVisibleOrigin() const { return Vec2::ZERO; }

    Scheduler* getScheduler() const { return mScheduler.get(); }
    ActionManager* getActionManager() const { return mActionManager.get(); }
    EventDispatcher* getEventDispatcher() const { return mEventDispatcher.get(); }
    TextureCache* getTextureCache() const { return mTextureCache.get(); }
    Renderer* getRenderer() const { return mRenderer.get(); }

    // The only function that other threads may call. The given function runs in the main thread in a coming turn.
    void runOnMainThread(std::function<void()> function);

    // The function runs once a turn, after all updates. It makes the frame of the debug overlay.
    void setOverlayFrame(std::function<void()> frame) { mOverlayFrame = std::move(frame); }

    // The running scene goes at once. For the end of the game, while everything that the scene may call still exists.
    void leaveScene();
    void mainLoop(); // one turn; called by the application
    void purge();    // the end of the engine; called by the application's destructor

private:
    Director();
    void createServices();
    void switchScene();
    void tick();
    void takeHandedOverFunctions();
    void runHandedOverFunctions();
    void drawScene();
    void pollEvents();
    void waitForNextTurn();

    RefPtr<GLView> mView;
    RefPtr<Scene> mRunningScene;
    RefPtr<Scene> mNextScene;
    std::unique_ptr<Scheduler> mScheduler;
    std::unique_ptr<ActionManager> mActionManager;
    std::unique_ptr<EventDispatcher> mEventDispatcher;
    std::unique_ptr<Renderer> mRenderer;
    std::unique_ptr<TextureCache> mTextureCache;
    std::mutex mHandedOverMutex;
    std::vector<std::function<void()>> mHandedOver;
    std::vector<std::function<void()>> mRunningFunctions;
    std::function<void()> mOverlayFrame;
    TurnClock mClock;
    float mAnimationInterval = 1 / 60.0f;
    float mDeltaTime = 0;
    bool mAnimating = true;
    bool mEnding = false;
};

} // namespace cocos2d
