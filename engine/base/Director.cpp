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
    // Never destroyed: the last nodes still use it when static objects go.
    static Director* const director = new Director;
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
    pollEvents(); // after the wait, so that a key pressed meanwhile counts in the turn that begins now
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
    // After the updates and before drawing, because the overlay's callbacks resize the window and save files.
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
    mRunningFunctions.clear(); // functions that were handed over are not called any more
    Font::purge();
    createServices(); // nodes that are released later still ask for the services, so empty ones take their place
    mView = nullptr;
    mAnimationInterval = 1 / 60.0f;
    mAnimating = true;
    mEnding = false;
    mClock.restart();
}

} // namespace cocos2d
