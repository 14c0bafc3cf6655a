#include "Lib/display/EffectAnimation.h"

#include "data/AnimationData.h"
#include "Lib/animation/AnimationMotion.h"
#include "Lib/animation/Player.h"
#include "Lib/effects/Shader.h"
#include "Lib/object/Object.h"
#include "Lib/scene/Scene.h"
#include "Lib/scene/SceneLayer.h"
#include "Lib/values/ValueTimers.h"
#include "manager/GameManager.h"

using namespace cocos2d;

namespace norv {

namespace {

constexpr int beforeObject = 2, behindObject = -7; // z-orders among the object's children

} // namespace

EffectAnimation* EffectAnimation::create(Object* target, data::AnimationData* animation, Vec2 offset, int connectionId,
                                         int duration300, bool forceBack) {
    const auto effect = RefPtr<EffectAnimation>::adopt(new EffectAnimation);
    if (!effect->init(animation, target->getSceneLayer())) return nullptr;
    effect->mForceBack = forceBack;
    effect->mDuration300 = duration300;
    effect->mTargetObject = target;
    effect->mTargetObjectConnectId = connectionId;
    effect->mOffset = offset;
    effect->mIsBehind = forceBack;
    target->addChild(effect, forceBack ? behindObject : beforeObject);
    if (forceBack) effect->setPosition(target->toEngine(offset));
    effect->updateBackside();
    effect->updatePosition();
    return effect;
}

EffectAnimation* EffectAnimation::create(SceneLayer* layer, data::AnimationData* animation, Vec2 place,
                                         int duration300) {
    const auto effect = RefPtr<EffectAnimation>::adopt(new EffectAnimation);
    if (!effect->init(animation, layer)) return nullptr;
    effect->mDuration300 = duration300;
    layer->getObjectFrontNode()->addChild(effect);
    effect->setPosition(Scene::getPositionCocos2dFromScene(place, layer->getScene()));
    return effect;
}

// The opacity is set by a shader and already holds the layer's, so nothing is handed down a second time.
EffectAnimation::EffectAnimation() { setCascadeOpacityEnabled(false); }
EffectAnimation::~EffectAnimation() = default;

bool EffectAnimation::init(data::AnimationData* animation, SceneLayer* layer) {
    if (!animation || animation->getType() != data::AnimationData::SingleMotion || !Node::init()) return false;
    mLayerId = layer->getLayerId();
    mIsMenu = layer->getType() == SceneLayer::menu;
    mPlayer = Player::create(animation);
    addChild(mPlayer);
    mPlayer->play(1, 1, false, false);
    setMainAlpha(layer->getAlphaValue()->getValue() / 255);
    return true;
}

SceneLayer* EffectAnimation::getSceneLayer() const {
    if (const Object* target = mTargetObject.get()) return target->getSceneLayer();
    const Scene* scene = GameManager::getInstance()->getCurrentScene();
    if (!scene) return nullptr;
    return mIsMenu ? scene->getMenuLayer(mLayerId) : scene->getSceneLayer(mLayerId);
}

data::AnimationData* EffectAnimation::getAnimation() const { return mPlayer->getAnimationData(); }
bool EffectAnimation::isEndless() const {
    return !mDeletable && !mStopped && !mForceBack && mDuration300 < 0 && getAnimation()->getInfiniteLoop();
}

// --- place ---

// At a connection point the effect is seen only while the object's animation has that point.
void EffectAnimation::updatePosition() {
    const Object* target = mTargetObject.get();
    if (!target || mForceBack) return;
    Vec2 anchor = target->getCenterPosition();
    if (mTargetObjectConnectId >= 0) {
        mPlayer->setVisible(target->findConnectionPoint(mTargetObjectConnectId, &anchor));
    }
    mPlayer->setPosition(target->toEngine(anchor + mOffset));
}

void EffectAnimation::updateBackside() {
    const Object* target = mTargetObject.get();
    if (!target || mForceBack || mTargetObjectConnectId < 0 || !target->getPlayer()) return;
    const bool isBehind = target->getPlayer()->getTimelineBackside(mTargetObjectConnectId);
    if (isBehind == mIsBehind) return;
    mIsBehind = isBehind;
    setLocalZOrder(isBehind ? behindObject : beforeObject);
}

void EffectAnimation::detach() {
    const RefPtr<EffectAnimation> keep = this;
    SceneLayer* layer = getSceneLayer();
    mTargetObject = {};
    removeFromParent();
    if (layer) {
        mLayerId = layer->getLayerId(); // the object may have changed its layer since the start
        layer->getObjectFrontNode()->addChild(this);
    } else {
        deleteEffect();
    }
}

// --- time ---

void EffectAnimation::update(float dt) {
    updateBackside();
    updatePosition();
    const AnimationMotion* motion = mPlayer->getCurrentMotion();
    if (mDuration300 >= 0) {
        mDuration300 -= dt * 300.0;
        if (mDuration300 < 0.001) return deleteEffect();
    } else if (!motion || motion->isAllAnimationFinished()) {
        return deleteEffect();
    }
    if (mStopped && (!motion || motion->getReachedLastFrame())) return deleteEffect();
    mPlayer->update(dt);
}

void EffectAnimation::deleteEffect() {
    mDeletable = true;
    mPlayer->setVisible(false);
}

// --- look ---

void EffectAnimation::setAlpha(float alpha) {
    mAlpha = alpha;
    applyAlpha();
}

void EffectAnimation::setMainAlpha(float alpha) {
    mMainAlpha = alpha;
    applyAlpha();
}

void EffectAnimation::applyAlpha() {
    Shader* shader = mPlayer->getShader(Shader::ParticleAfterimage);
    if (!shader && getAlpha() >= 1) return;
    if (!shader) shader = mPlayer->setShader(Shader::ParticleAfterimage, 1, 0);
    shader->setShaderAlpha(getAlpha());
}

void EffectAnimation::setFillColor(Color4B color) {
    mPlayer->setShader(Shader::ParticleAfterimage, 1, 0)->setShaderRgbaColor(color);
    applyAlpha();
}

} // namespace norv
