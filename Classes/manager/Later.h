#pragma once

#include "base/Containers.h"
#include "base/Director.h"
#include "base/Values.h"
#include "base/Vec2.h"
#include "graph/Layer.h"
#include "platform/GLView.h"

#include <string>
#include <vector>

namespace norv {
class Object;
class Player;
class RenderTextureCtrl;
class Scene;
class SceneLayer;
namespace data {
class ObjectCommandData;
class ScenePartOthersData;
class SceneData;
} // namespace data
} // namespace norv

// Stand-ins for parts of the game that are still to come, under their real names. They do nothing and say that nothing
// is there, so that their callers are already what they will be. Whoever writes the real thing removes its lines here
// and includes the new header where the build asks for it.

template<class Manager>
class LaterManager : public cocos2d::Ref {
public:
    static Manager* getInstance() {
        static Manager manager;
        return &manager;
    }
    static void purge() {}
};

// Shapes that the debug tools draw over the scene
class PrimitiveManager : public LaterManager<PrimitiveManager> {
public:
    void update(float dt) {}
    void clear() {}
};

namespace norv {

// Settings of the debug tools that let a player's objects fly and live for ever
struct DebugModes {
    static constexpr bool freeMovement = false;
    static constexpr bool invincible = false;
};

// The debug window that holds the game
class DebugPerformanceAndSpeedSettingsWindow : public LaterManager<DebugPerformanceAndSpeedSettingsWindow> {
public:
    enum EnumPlayState { playing, paused, stepping };
    EnumPlayState getPlayState() const { return playing; }
    void setPlayState(EnumPlayState state) {}
};

// The debug overlay with its settings
class DebugManager : public LaterManager<DebugManager> {
public:
    static void setFontName(const std::string& name) {}
    static void changeScreen(bool full) {
        auto* view = static_cast<cocos2d::IMGUIGLViewImpl*>(cocos2d::Director::getInstance()->getOpenGLView());
        const cocos2d::Size size = view->getDesignResolutionSize();
        view->setFullScreen(full, static_cast<int>(size.width), static_cast<int>(size.height));
    }
    bool getDisableScreenShake() const { return false; }
    void dropDisplayData() {} // but keeps the switch against shaking
    void resetDebugDisplayData() {}
    void setMenuBar(bool shown) {}
    void setSoundVolumes(int bgm, int se, int voice) {}
    bool getDisableSkipFrame() const { return false; }
};

// What the debug tools do when a scene starts, stops and ends
class DebugSceneTools {
public:
    static void canvasCreated(cocos2d::Layer* canvas) {} // the overlay
    static void sceneStarted(Scene* scene) {}            // scene index, display data, grid, check of the tile maps
    static void sceneStopped() {}                        // keeps the screen-shake setting
    static void sceneEnded() {}                          // closes the windows
    static void objectRemoved(Object* object) {}
};

} // namespace norv
