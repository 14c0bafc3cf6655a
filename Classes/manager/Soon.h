#pragma once

#include "base/Director.h"
#include "graph/Layer.h"
#include "manager/Later.h"
#include "platform/GLView.h"

// Classes that are being written at this moment: the real header as soon as it is there.

#if __has_include("manager/DebugManager.h")
#include "manager/DebugManager.h"
#else
namespace norv {

// The debug overlay with its settings
class DebugManager : public LaterManager<DebugManager> {
public:
    static void setFontName(const std::string& name) {}
    static void changeScreen(bool full) {
        auto* view = static_cast<cocos2d::IMGUIGLViewImpl*>(cocos2d::Director::getInstance()->getOpenGLView());
        const cocos2d::Size size = view->getDesignResolutionSize();
        view->setFullScreen(full, static_cast<int>(size.width), static_cast<int>(size.height));
    }
    void dropDisplayData() {} // but keeps the switch against shaking
    void resetDebugDisplayData() {}
    void setMenuBar(bool shown) {}
    void setSoundVolumes(int bgm, int se, int voice) {}
    bool getDisableSkipFrame() const { return false; }
};

// The console of script errors and executed actions
struct DebugExecuteLogWindow {
    static void addLog(const char* format, ...) {}
    static void clear() {}
};

} // namespace norv
#endif

#if __has_include("manager/ThreadManager.h")
#include "manager/ThreadManager.h"
#else
inline int usedThreadCount = 2;
inline void changeUsedThreadCount(int step) {}
inline void threadLog(const char* format, ...) {}
class ThreadManager : public LaterManager<ThreadManager> {};
#endif

#if __has_include("manager/InputManager.h")
#include "manager/InputManager.h"
#else
class InputManager : public LaterManager<InputManager> {
public:
    template<class T>
    bool init(T*) {
        return true;
    }
    void setInputMappingData(void*) {}
    void setupController(int variableId) {}
    void reset(bool all) {}
    bool isPressed(int key, int controller) { return false; }
    bool isTriggered(int key, int controller, int type, int instanceId, int acceptFrames) { return false; }
    bool isTriggeredKeyboard(int key) { return false; }
    cocos2d::__Dictionary* getInputControllerList() { return nullptr; }
};
class InputController : public cocos2d::Ref {
public:
    bool isPressedOr(bool) { return false; }
};
#endif

#if __has_include("scene/BaseLayer.h")
#include "scene/BaseLayer.h"
#else
namespace norv {
class BaseLayer : public cocos2d::Layer {
public:
    void reset() {}
    void detachScene(void*) {}
};
} // namespace norv
#endif

#if __has_include("scene/GameScene.h")
#include "scene/GameScene.h"
#else
// Plays the first scene of the project, unseen.
class GameScene : public norv::BaseLayer {
public:
    static void setFontName(const std::string& name) {}
    static GameScene* create(int);
    void update(float dt) override;
    cocos2d::Node* getRenderTexture() const { return nullptr; }
    cocos2d::__Array* getCurSceneLinkDataList() const { return cocos2d::__Array::create(); }
    void initCurSceneLinkDataList(int sceneId) {}

private:
    bool mStarted = false;
};
#endif

#if __has_include("Lib/Camera.h")
#include "Lib/Camera.h"
#else
namespace norv {
class Camera : public cocos2d::Node {
public:
    float getMoveDuration() const { return 0; }
    void setMoveDuration(float) {}
};
} // namespace norv
#endif

#if __has_include("Lib/PortalTouchedData.h")
#include "Lib/PortalTouchedData.h"
#else
namespace norv {
class Object;
class PortalTouchedData : public cocos2d::Ref {
public:
    Object* getObject() const { return nullptr; }
};
} // namespace norv
#endif

#if __has_include("Lib/ObjectTakeoverStatesData.h")
#include "Lib/ObjectTakeoverStatesData.h"
#else
namespace norv {
class ObjectTakeoverStatesData : public cocos2d::Ref {
public:
    int getSceneId() const { return -1; }
    int getSceneLayerId() const { return -1; }
};
} // namespace norv
#endif

#if __has_include("Lib/ObjectDamageInvincible.h")
#include "Lib/ObjectDamageInvincible.h"
#include "Lib/ObjectVisible.h"
#else
namespace norv {
class ObjectDamageInvincible : public cocos2d::Ref {
public:
    bool start(bool) { return false; }
};
class ObjectVisible : public cocos2d::Ref {
public:
    ObjectDamageInvincible* getObjectDamageInvincible() { return nullptr; }
};
} // namespace norv
#endif
