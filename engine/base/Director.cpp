#include "base/Director.h"

#include "base/Scheduler.h"
#include "graph/ActionManager.h"
#include "graph/Scene.h"
#include "input/EventDispatcher.h"
#include "platform/GLView.h"
#include "platform/Platform.h"
#include "render/Font.h"
#include "render/Renderer.h"
#include "render/TextureCache.h"

#include <cassert>

namespace cocos2d {

Director* Director::getInstance() {
    static Director* const director = new Director; // outlives every static object: the last nodes still ask for it
    return director;
}

Director::Director() { createServices(); }

void Director::createServices() {
    mScheduler = std::make_unique<Scheduler>();
    mActionManager = std::make_unique<ActionManager>();
    mEventDispatcher = std::make_unique<EventDispatcher>();
    mRenderer = std::make_unique<Renderer>();
    mTextureCache = std::make_unique<TextureCache>();
}

void Director::setOpenGLView(GLView* view) { mView = view; }

void Director::setAnimationInterval(float seconds) {
    if (seconds >= 1 / 120.0f && seconds <= 1) mAnimationInterval = seconds; // players may type any number
}

void Director::replaceScene(Scene* scene) {
    assert(scene);
    mNextScene = scene;
}

void Director::startAnimation() {
    mAnimating = true;
    mClock.restart();
}

Size Director::getWinSize() const { return mView ? mView->getDesignResolutionSize() : Size::ZERO; }

void Director::runOnMainThread(std::function<void()> function) {
    const std::lock_guard lock(mHandedOverMutex);
    mHandedOver.push_back(std::move(function));
}

// --- one turn ---

void Director::mainLoop() {
    mDeltaTime =
        GLView::isHeadless() ? mAnimationInterval : mClock.beginTurn(platform::clockSeconds(), mAnimationInterval);
    switchScene();
    if (mAnimating) tick();
    if (mEnding) return;
    if (mAnimating) drawScene();
    AutoreleasePool::getInstance().clear();
    waitForNextTurn();
    pollEvents(); // after the wait: whatever was pressed meanwhile counts in the turn that begins now
}

void Director::switchScene() {
    if (!mNextScene) return;
    const RefPtr<Scene> next = std::move(mNextScene);
    if (next == mRunningScene) return;
    leaveScene();
    mRunningScene = next;
    mRunningScene->onEnter();
}

void Director::leaveScene() {
    if (!mRunningScene) return;
    mRunningScene->onExit();
    mRunningScene->cleanup();
    mRunningScene = nullptr;
}

void Director::tick() {
    mActionManager->update(mDeltaTime);
    mScheduler->update(mDeltaTime);
    // The overlay's callbacks resize the window and save files: not to be done in the middle of drawing.
    if (mOverlayFrame) mOverlayFrame();
    runHandedOverFunctions();
}

void Director::takeHandedOverFunctions() {
    const std::lock_guard lock(mHandedOverMutex);
    mRunningFunctions.swap(mHandedOver);
}

void Director::runHandedOverFunctions() {
    takeHandedOverFunctions();
    for (const auto& function : mRunningFunctions) function();
    mRunningFunctions.clear();
}

void Director::drawScene() {
    mRenderer->clearWindow();
    if (mRunningScene) mRunningScene->render(mRenderer.get());
    mRenderer->render();
    if (mView) mView->swapBuffers(mAnimationInterval);
}

void Director::pollEvents() {
    if (!mView) return;
    mView->pollEvents();
    if (mView->windowShouldClose()) end();
}

void Director::waitForNextTurn() {
    if (GLView::isHeadless()) return;
    platform::sleepSeconds(mClock.timeToNextTurn(platform::clockSeconds(), mAnimationInterval));
}

// --- the end ---

void Director::purge() {
    mNextScene = nullptr;
    leaveScene();
    AutoreleasePool::getInstance().clear();
    takeHandedOverFunctions();
    mRunningFunctions.clear(); // nobody is left to hear them
    Font::purge();
    createServices(); // empty ones: nodes that are still held somewhere go later and ask for them
    mView = nullptr;
    mAnimationInterval = 1 / 60.0f;
    mAnimating = true;
    mEnding = false;
    mClock.restart();
}

} // namespace cocos2d
