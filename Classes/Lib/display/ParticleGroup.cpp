#include "Lib/display/ParticleGroup.h"

#include "data/AnimationData.h"
#include "data/AnimeParticleData.h"
#include "data/ProjectData.h"
#include "data/RunningGame.h"
#include "Lib/animation/Player.h"
#include "Lib/display/Particle.h"
#include "Lib/effects/Shader.h"
#include "Lib/object/Object.h"
#include "Lib/scene/ObjectSetNode.h"
#include "Lib/scene/Scene.h"
#include "Lib/scene/SceneLayer.h"
#include "Lib/values/ValueTimers.h"
#include "manager/GameManager.h"

#include <algorithm>

using namespace cocos2d;

namespace norv {

namespace {

constexpr int beforeObject = 1, behindObject = -8; // z-orders among the object's children

bool isBehind(const Object* object, int connectionId) {
    return connectionId >= 0 && object->getPlayer() && object->getPlayer()->getTimelineBackside(connectionId);
}

} // namespace

ParticleGroup::ParticleGroup() = default;
ParticleGroup::~ParticleGroup() {
    for (const auto& emitter : mEmitters) emitter->removeFromParent();
}

ParticleGroup* ParticleGroup::create(Object* followed, SceneLayer* layer, const Setting& setting) {
    auto* group = new ParticleGroup;
    return autoreleaseIf(group->init(followed, layer, setting), group);
}

bool ParticleGroup::init(Object* followed, SceneLayer* layer, const Setting& setting) {
    const data::AnimationData* animation = data::project()->getAnimationData(setting.animationId);
    if (!layer || !animation || !animation->getParticleList()) return false;
    mSetting = setting;
    mTicksLeft = setting.duration300;
    mFollowed = followed;
    mLayerId = layer->getLayerId();
    mIsMenu = layer->getType() == SceneLayer::menu;
    mIsBehind = setting.forceBack || (followed && isBehind(followed, setting.connectionId));
    Vec2 place;
    findPlace(&place);
    const float alpha = layer->getAlphaValue()->getValue() / 255; // the layer may have faded already
    for (data::AnimeParticleData* record : walk<data::AnimeParticleData>(animation->getParticleList())) {
        Particle* emitter = Particle::create(record, followed);
        if (!emitter) continue;
        emitter->setPosition(place);
        if (alpha != 1) emitter->setAlpha(alpha);
        addEmitter(emitter, layer);
        emitter->play();
        mEmitters.emplace_back(emitter);
    }
    return !mEmitters.empty();
}

// Emitters that brighten their background are drawn together, layer by layer; the others with their object.
void ParticleGroup::addEmitter(Particle* emitter, SceneLayer* layer) const {
    Object* followed = mFollowed.get();
    if (followed && (mSetting.forceBack || !emitter->isBlendAdditive())) {
        followed->addChild(emitter, mIsBehind ? behindObject : beforeObject);
    } else if (emitter->isBlendAdditive()) {
        (mIsBehind ? layer->getAdditiveParticleBacksideNode() : layer->getAdditiveParticleNode())->addChild(emitter);
    } else {
        layer->getObjectFrontNode()->addChild(emitter);
    }
}

SceneLayer* ParticleGroup::getLayer() const {
    if (const Object* followed = mFollowed.get()) return followed->getSceneLayer();
    const Scene* scene = GameManager::getInstance()->getCurrentScene();
    if (!scene) return nullptr;
    return mIsMenu ? scene->getMenuLayer(mLayerId) : scene->getSceneLayer(mLayerId);
}

// The place is in engine coordinates. False while the object's animation lacks the connection point.
bool ParticleGroup::findPlace(Vec2* place) const {
    const Object* followed = mFollowed.get();
    if (!followed) {
        const SceneLayer* layer = getLayer();
        *place = Scene::getPositionCocos2dFromScene(mSetting.offset, layer ? layer->getScene() : nullptr);
        return true;
    }
    Vec2 point = mSetting.forceBack ? mSetting.offset : followed->getPosition() + mSetting.offset;
    bool exists = true;
    if (mSetting.connectionId >= 1 && !mSetting.forceBack) {
        exists = followed->findConnectionPoint(mSetting.connectionId, &point);
        if (exists) point += mSetting.fromPoint;
    }
    *place = followed->toEngine(point);
    return exists;
}

void ParticleGroup::updateBackside() {
    const Object* followed = mFollowed.get();
    if (!followed || mSetting.forceBack || mSetting.connectionId < 0) return;
    const bool behind = isBehind(followed, mSetting.connectionId);
    if (behind == mIsBehind) return;
    mIsBehind = behind;
    for (const auto& emitter : mEmitters) {
        if (!emitter->isBlendAdditive()) emitter->setLocalZOrder(behind ? behindObject : beforeObject);
    }
}

// Emitters that brighten their background go with their object to another layer, too.
void ParticleGroup::changeLayer(SceneLayer* layer) {
    mLayerId = layer->getLayerId();
    for (const auto& emitter : mEmitters) {
        if (emitter->getParent() == mFollowed.get()) continue;
        emitter->removeFromParent();
        addEmitter(emitter, layer);
    }
}

void ParticleGroup::update(float dt) {
    updateBackside();
    if (!mSetting.isUnlimited) mTicksLeft = std::max(mTicksLeft - dt * 300.0, 0.0);
    const bool isOver = !mSetting.isUnlimited && mTicksLeft < 0.001;
    SceneLayer* layer = getLayer();
    if (layer && layer->getLayerId() != mLayerId) changeLayer(layer);
    Vec2 place;
    const bool hasPlace = findPlace(&place);
    const bool stays = !mFollowed && mIsPaused; // a detached group runs out where it is
    for (const auto& emitter : mEmitters) {
        if (isOver) emitter->stop(false);
        !hasPlace || stays ? emitter->pauseEmissions() : emitter->resumeEmissions();
        if (!stays) emitter->setPosition(place);
        emitter->update(dt);
        if (layer) emitter->touchWalls(layer, dt);
        if (isOver || emitter->isFinish()) emitter->setStopped(true);
    }
}

// --- ends ---

void ParticleGroup::stop(bool immediate) {
    for (const auto& emitter : mEmitters) emitter->stop(immediate);
}

void ParticleGroup::deleteParticle() {
    for (const auto& emitter : mEmitters) emitter->deleteParticle();
}

void ParticleGroup::detach() {
    const Object* followed = mFollowed.get();
    SceneLayer* layer = getLayer();
    for (const RefPtr<Particle>& emitter : mEmitters) {
        emitter->forgetObject();
        emitter->stop(false);
        if (!followed || emitter->getParent() != followed) continue;
        emitter->removeFromParent();
        layer->getObjectSetNode()->addChild(emitter, followed->getLocalZOrder());
    }
    if (layer) mLayerId = layer->getLayerId(); // the object may have changed its layer since the start
    mFollowed = {};
    mIsPaused = true;
}

bool ParticleGroup::isStopped() const {
    return std::all_of(mEmitters.begin(), mEmitters.end(), [](const auto& emitter) { return emitter->getStopped(); });
}

bool ParticleGroup::isEndless() const {
    return !mSetting.forceBack && mSetting.isUnlimited &&
           std::any_of(mEmitters.begin(), mEmitters.end(), [](const auto& emitter) {
               return emitter->isActive() && emitter->getAnimeParticleData()->getLoop();
           });
}

void ParticleGroup::setAlpha(float alpha) {
    for (const auto& emitter : mEmitters) emitter->setAlpha(alpha);
}

void ParticleGroup::setVisible(bool visible) {
    for (const auto& emitter : mEmitters) emitter->setVisible(visible);
}

void ParticleGroup::setShaderAfterimage() {
    mAfterimage = Shader::createShaderParticleAfterimage();
    for (const auto& emitter : mEmitters) emitter->setGLProgramState(mAfterimage);
}

void ParticleGroup::setAfterimageColor(Color4B color) {
    const Color4F shares(color);
    if (mAfterimage) mAfterimage->setUniformVec4("RgbaColor", shares.r, shares.g, shares.b, shares.a);
}

void ParticleGroup::setAfterimageAlpha(float alpha) {
    if (mAfterimage) mAfterimage->setUniformFloat("Alpha", alpha);
}

} // namespace norv
