#include "Lib/display/EffectManager.h"

#include "data/AnimationData.h"
#include "data/ProjectData.h"
#include "Lib/display/EffectAnimation.h"
#include "Lib/object/Object.h"
#include "Lib/object/ObjectEffect.h"
#include "Lib/scene/Scene.h"
#include "Lib/scene/SceneGameSpeed.h"
#include "Lib/scene/SceneLayer.h"
#include "manager/GameManager.h"

#include <algorithm>

using namespace cocos2d;
using namespace norv;

namespace {

RefPtr<EffectManager> manager;

} // namespace

EffectManager* EffectManager::getInstance() {
    if (!manager) manager = RefPtr<EffectManager>::adopt(new EffectManager);
    return manager;
}

void EffectManager::purge() { manager = nullptr; }

// --- showing ---

EffectAnimation* EffectManager::add(EffectAnimation* effect) {
    if (effect) mEffectList->addObject(effect);
    return effect;
}

EffectAnimation* EffectManager::addEffectAnimation(Object* object, Vec2 offset, int connectionId, int duration300,
                                                   data::AnimationData* animation, bool forceBack) {
    return add(EffectAnimation::create(object, animation, offset, connectionId, duration300, forceBack));
}

EffectAnimation* EffectManager::addEffectAnimation(Vec2 place, int layerId, int duration300,
                                                   data::AnimationData* animation) {
    const norv::Scene* scene = GameManager::getInstance()->getCurrentScene();
    SceneLayer* layer = scene ? scene->getSceneLayer(layerId) : nullptr;
    return layer ? add(EffectAnimation::create(layer, animation, place, duration300)) : nullptr;
}

EffectAnimation* EffectManager::addEffectAnimation(Object* object, const EffectBackup& backup) {
    data::AnimationData* animation = data::project()->getAnimationData(backup.animationId);
    return addEffectAnimation(object, backup.offset, backup.connectionId, -1, animation, backup.forceBack);
}

// --- the frame ---

void EffectManager::update(float dt) {
    const norv::Scene* scene = GameManager::getInstance()->getCurrentScene();
    for (int i = mEffectList->count() - 1; i >= 0; --i) {
        const RefPtr<EffectAnimation> effect = static_cast<EffectAnimation*>(mEffectList->getObjectAtIndex(i));
        if (effect->getDeletable()) {
            effect->removeFromParent();
            mEffectList->removeObjectAtIndex(i);
            continue;
        }
        const SceneLayer* layer = effect->getSceneLayer();
        if (!layer) continue;
        const bool isMenu = layer->getType() == SceneLayer::menu;
        if (!isMenu && !layer->getActiveFlg()) continue;
        effect->update(dt *
                       scene->getGameSpeed()->getTimeScale(isMenu ? SceneGameSpeed::menus : SceneGameSpeed::effects));
    }
}

void EffectManager::updatePositions(const Object* object) {
    for (EffectAnimation* effect : walk<EffectAnimation>(mEffectList)) {
        if (effect->getTargetObject() == object) effect->updatePosition();
    }
}

void EffectManager::setAlpha(SceneLayer* layer, float alpha) {
    for (EffectAnimation* effect : walk<EffectAnimation>(mEffectList)) {
        if (effect->getSceneLayer() == layer) effect->setMainAlpha(alpha);
    }
}

// --- ending ---

bool EffectManager::existsEffect(const EffectAnimation* effect) const { return mEffectList->containsObject(effect); }

void EffectManager::stopEffect(EffectAnimation* effect) {
    if (effect && existsEffect(effect)) effect->stopEffect();
}

template<class Condition>
void EffectManager::letGo(Condition condition, bool remove) {
    for (int i = mEffectList->count() - 1; i >= 0; --i) {
        const RefPtr<EffectAnimation> effect = static_cast<EffectAnimation*>(mEffectList->getObjectAtIndex(i));
        if (!condition(effect)) continue;
        if (remove) {
            effect->removeFromParent();
            mEffectList->removeObjectAtIndex(i);
        } else {
            effect->detach();
        }
    }
}

void EffectManager::removeEffect(Object* object, int animationId, bool remove) {
    letGo(
        [=](const EffectAnimation* effect) {
            return effect->getTargetObject() == object &&
                   static_cast<int>(effect->getAnimation()->getId()) == animationId;
        },
        remove);
}

void EffectManager::removeEffectAll(Object* object, bool remove) {
    letGo([object](const EffectAnimation* effect) { return effect->getTargetObject() == object; }, remove);
}

void EffectManager::removeEffectsOn(const SceneLayer* layer) {
    letGo([layer](const EffectAnimation* effect) { return effect->getSceneLayer() == layer; }, true);
}

void EffectManager::clearEffect() { mEffectList->removeAllObjects(); }

std::vector<EffectManager::EffectBackup> EffectManager::getEffectBackupList(Object* object) const {
    std::vector<EffectBackup> backups;
    for (const EffectAnimation* effect : walk<EffectAnimation>(mEffectList)) {
        if (effect->getTargetObject() != object || !effect->isEndless()) continue;
        bool isOwnSetting = false;
        for (const ObjectEffect* own : walk<ObjectEffect>(object->getObjectEffectList())) {
            isOwnSetting |= own->getEffectAnimation() == effect;
        }
        if (isOwnSetting) continue;
        backups.push_back({static_cast<int>(effect->getAnimation()->getId()), effect->getOffset(),
                           effect->getTargetObjectConnectId(), effect->getForceBack()});
    }
    return backups;
}
