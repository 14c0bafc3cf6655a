#pragma once

#include "base/Director.h"
#include "graph/Layer.h"
#include "Lib/Camera.h"
#include "manager/DebugExecuteLogWindow.h"
#include "manager/Later.h"
#include "manager/ThreadManager.h"
#include "platform/GLView.h"
#include "render/Camera.h"
#include "render/RenderTexture.h"
#include "scene/GameScene.h"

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

} // namespace norv
#endif

#if __has_include("Lib/ObjectCollision.h")
#include "Lib/ObjectCollision.h"
#else
namespace norv {
class ObjectCollision : public cocos2d::Ref {
public:
    cocos2d::__Array* getHitObjectList() const { return nullptr; }
    cocos2d::__Array* getWallObjectList() const { return nullptr; }
    cocos2d::__Array* getPortalList() const { return nullptr; }
};
} // namespace norv
#endif

#if __has_include("Lib/ObjectMovement.h")
#include "Lib/ObjectMovement.h"
#else
namespace norv {
class ObjectMovement : public cocos2d::Ref {
public:
    cocos2d::Vec2 getDirectionDirect() const { return {}; }
    void setDirectionDirect(cocos2d::Vec2) {}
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
namespace data {
class PlayObjectData;
}
class Object;
class ObjectTakeoverStatesData : public cocos2d::Ref {
public:
    static ObjectTakeoverStatesData* create(Object*) { return nullptr; }
    int getSceneId() const { return -1; }
    int getSceneLayerId() const { return -1; }
    unsigned int getScenePartsId() const { return 0; }
    int getObjectId() const { return -1; }
    int getActionNo() const { return -1; }
    int getPrevActionNo() const { return -1; }
    cocos2d::Vec2 getPosition() const { return {}; }
    int getDispDirection() const { return -1; }
    cocos2d::Vec2 getMoveDirection() const { return {}; }
    int getTakeOverAnimMotionId() const { return -1; }
    cocos2d::Vec2 getObjectPosInCamera() const { return {}; }
    int getSceneIdOfFirstCreated() const { return -1; }
    data::PlayObjectData* getPlayObjectData() const { return nullptr; }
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
