#pragma once

#include "base/Director.h"
#include "graph/Layer.h"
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

#if __has_include("Lib/Camera.h")
#include "Lib/Camera.h"
#else
namespace norv {
class Object;
class Scene;
// Sees one screen, where it is put, and all heights.
class Camera : public cocos2d::Ref {
public:
    static Camera* create(Scene*) { return cocos2d::autoreleaseIf(true, new Camera); }
    void setStartingPlace() {} // from the records alone, before objects exist
    void update(float) {}
    float getMoveDuration() const { return 0; }
    void setMoveDuration(float) {}
    bool isPositionScreenWithinCamera(cocos2d::Rect rect, cocos2d::Vec2 margin) const {
        return rect.getMaxX() >= mCentre.x - 320 - margin.x && rect.getMinX() <= mCentre.x + 320 + margin.x;
    }
    cocos2d::Vec2 getPosition() const { return mCentre; }
    void setPosition(cocos2d::Vec2 centre, float) { mCentre = centre; }
    Object* getTargetObject() const { return nullptr; }
    void setTargetObject(Object*) {}
    cocos2d::Vec2 getNodePosition() const { return mCentre - cocos2d::Vec2(320, 240); }
    cocos2d::Size getDisplaySize() const { return {640, 480}; }
    cocos2d::Vec2 getZoom() const { return {1, 1}; }
    cocos2d::Vec2 getCameraCenterPos() const { return mCentre; }
    void setLayer(cocos2d::Layer*) {}
    cocos2d::Camera* getCamera() const { return mCamera; }
    cocos2d::Camera* getMenuCamera() const { return mMenuCamera; }
    cocos2d::Camera* getTopMostCamera() const { return mTopMostCamera; }

private:
    cocos2d::Vec2 mCentre{320, 240};
    cocos2d::RefPtr<cocos2d::Camera> mCamera = cocos2d::Camera::create(cocos2d::CameraFlag::DEFAULT);
    cocos2d::RefPtr<cocos2d::Camera> mMenuCamera = cocos2d::Camera::create(cocos2d::CameraFlag::USER1);
    cocos2d::RefPtr<cocos2d::Camera> mTopMostCamera = cocos2d::Camera::create(cocos2d::CameraFlag::USER2);
};
} // namespace norv
#endif

#if __has_include("Lib/RenderTextureCtrl.h")
#include "Lib/RenderTextureCtrl.h"
#else
namespace norv {
class RenderTextureCtrl : public cocos2d::Ref {
public:
    cocos2d::__Array* getShaderList() const { return nullptr; }
    cocos2d::RenderTexture* getLastRenderTexture() const { return nullptr; }
    bool getIsRenderTile() const { return false; }
    bool getIsRenderObject() const { return false; }
    void removeShaderAll() {}
};
} // namespace norv
#endif

#if __has_include("Lib/SceneTopMost.h")
#include "Lib/SceneBackground.h"
#include "Lib/SceneTopMost.h"
#else
namespace norv {
class Scene;
class SceneBackground : public cocos2d::Node {
public:
    static SceneBackground* create(Scene*) { return cocos2d::autoreleaseIf(true, new SceneBackground); }
    void createShader(cocos2d::Layer*) {}
    RenderTextureCtrl* getRenderTexture() const { return nullptr; }
};
class SceneTopMost : public cocos2d::Node {
public:
    static SceneTopMost* create(Scene*) { return cocos2d::autoreleaseIf(true, new SceneTopMost); }
    void createShader(cocos2d::Layer*) {}
    void createWithMenuShader(cocos2d::Layer*) {}
    RenderTextureCtrl* getRenderTexture() const { return nullptr; }
    RenderTextureCtrl* getWithMenuRenderTexture() const { return nullptr; }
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
