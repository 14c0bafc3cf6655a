#include "scene/BaseLayer.h"

#include "graph/Layer.h"
#include "Lib/effects/RenderTextureCtrl.h"
#include "Lib/scene/Camera.h"
#include "Lib/scene/Scene.h"
#include "Lib/scene/SceneBackground.h"
#include "Lib/scene/SceneGravity.h"
#include "Lib/scene/SceneLayer.h"
#include "Lib/scene/SceneTopMost.h"
#include "Lib/scene/ViewportLight.h"
#include "Lib/values/ValueTimers.h"
#include "render/Camera.h"
#include "render/RenderTexture.h"

using namespace cocos2d;

namespace norv {

BaseLayer::BaseLayer()
    : mTimerRotation(TimerFloat::create(0)), mTimerFlipX(TimerFlip::create()), mTimerFlipY(TimerFlip::create()),
      mTimerScale(TimerVec2::create({1, 1})), mTimerAnchorPoint(TimerVec2::create({0.5f, 0.5f})) {}

BaseLayer::~BaseLayer() = default;

// --- timed transform ---

void BaseLayer::update(float dt) {
    for (EventTimer* timer :
         std::initializer_list<EventTimer*>{mTimerRotation, mTimerFlipX, mTimerFlipY, mTimerScale, mTimerAnchorPoint}) {
        timer->update(dt);
    }
    const Vec2 scale = mTimerScale->getValue();
    setRotation(mTimerRotation->getValue());
    Layer::setScale(mTimerFlipX->getScale() * scale.x, mTimerFlipY->getScale() * scale.y);
    Layer::setAnchorPoint(mTimerAnchorPoint->getValue());
}

void BaseLayer::reset() {
    mTimerRotation->reset();
    mTimerFlipX->reset();
    mTimerFlipY->reset();
    mTimerScale->reset();
    mTimerAnchorPoint->reset();
    update(0);
}

void BaseLayer::setRotation(float degrees, Vec2 anchor, float seconds) {
    mTimerRotation->setValue(degrees, seconds);
    mTimerAnchorPoint->setValue(anchor, 0);
}

void BaseLayer::setFlipX(bool flip, Vec2 anchor, float seconds) {
    mTimerFlipX->start(getScaleX() < 0, flip, seconds);
    mTimerAnchorPoint->setValue(anchor, 0);
}

void BaseLayer::setFlipY(bool flip, Vec2 anchor, float seconds) {
    mTimerFlipY->start(getScaleY() < 0, flip, seconds);
    mTimerAnchorPoint->setValue(anchor, 0);
}

bool BaseLayer::getFlipX() const { return mTimerFlipX->getScale() < 0; }
bool BaseLayer::getFlipY() const { return mTimerFlipY->getScale() < 0; }
Vec2 BaseLayer::setScale(Vec2 scale, float seconds) { return mTimerScale->setValue(scale, seconds); }
Vec2 BaseLayer::getScale() { return mTimerScale->getValue(); }
Vec2 BaseLayer::setAnchorPoint(Vec2 anchor, float seconds) { return mTimerAnchorPoint->setValue(anchor, seconds); }

// --- running scenes ---

void BaseLayer::addChild(Node* child, int localZOrder, int tag) {
    if (auto* scene = dynamic_cast<Scene*>(child)) attachScene(scene);
    Layer::addChild(child, localZOrder, tag);
}

void BaseLayer::addChild(Node* child, int localZOrder, const std::string& name) {
    if (auto* scene = dynamic_cast<Scene*>(child)) attachScene(scene);
    Layer::addChild(child, localZOrder, name);
}

void BaseLayer::removeChild(Node* child, bool cleanup) {
    auto* scene = dynamic_cast<Scene*>(child);
    if (scene && scene->getParent() == this) detachScene(scene);
    Layer::removeChild(child, cleanup);
}

void BaseLayer::attachScene(Scene* scene) {
    Camera* camera = scene->getCamera();
    camera->setLayer(this);
    getParent()->addChild(camera->getMenuCamera());
    getParent()->addChild(camera->getTopMostCamera());
    scene->getGravity()->reset();

    scene->getSceneBackground()->createShader(this);
    for (SceneLayer* layer : walk<SceneLayer>(scene->getSceneLayerList())) layer->createShader(this);
    scene->getSceneTopMost()->createShader(this);
    scene->getSceneTopMost()->createWithMenuShader(this);
}

void BaseLayer::detachScene(Scene* scene) {
    Camera* camera = scene->getCamera();
    camera->setLayer(nullptr);
    camera->getMenuCamera()->removeFromParent();
    camera->getTopMostCamera()->removeFromParent();
    scene->getViewportLight()->releaseTextures();

    const auto removeShaders = [](RenderTextureCtrl* chain) {
        if (chain) chain->removeShaderAll();
    };
    removeShaders(scene->getSceneBackground()->getRenderTexture());
    removeShaders(scene->getSceneTopMost()->getRenderTexture());
    removeShaders(scene->getSceneTopMost()->getWithMenuRenderTexture());
    for (SceneLayer* layer : walk<SceneLayer>(scene->getSceneLayerList())) {
        removeShaders(layer->getRenderTexture());
        layer->clearCollisionDetections(false);
    }
}

} // namespace norv
