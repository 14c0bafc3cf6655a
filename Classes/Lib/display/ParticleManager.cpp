#include "Lib/display/ParticleManager.h"

#include "Lib/display/Particle.h"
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

RefPtr<ParticleManager> manager;

} // namespace

ParticleManager* ParticleManager::getInstance() {
    if (!manager) manager = RefPtr<ParticleManager>::adopt(new ParticleManager);
    return manager;
}

void ParticleManager::purge() { manager = nullptr; }

ParticleGroup* ParticleManager::add(ParticleGroup* group) {
    if (group) mGroups.emplace_back(group);
    return group;
}

ParticleGroup* ParticleManager::addParticle(Object* followed, const ParticleGroup::Setting& setting) {
    return add(ParticleGroup::create(followed, followed->getSceneLayer(), setting));
}

ParticleGroup* ParticleManager::addParticle(SceneLayer* layer, int animationId, Vec2 place) {
    return add(ParticleGroup::create(nullptr, layer, {animationId, place, 0, 0, true, false}));
}

void ParticleManager::update(float dt) {
    const norv::Scene* scene = GameManager::getInstance()->getCurrentScene();
    std::erase_if(mGroups, [](const RefPtr<ParticleGroup>& group) { return group->isStopped(); });
    for (size_t i = 0; i < mGroups.size(); ++i) { // sounds may make new groups
        const RefPtr<ParticleGroup> group = mGroups[i];
        const SceneLayer* layer = group->getLayer();
        if (!layer) continue;
        const bool isMenu = layer->getType() == SceneLayer::menu;
        if (!isMenu && !layer->getActiveFlg()) continue;
        group->update(dt *
                      scene->getGameSpeed()->getTimeScale(isMenu ? SceneGameSpeed::menus : SceneGameSpeed::effects));
    }
}

// --- ends ---

template<class Function>
void ParticleManager::forEachOf(const Object* followed, int id, Function function) const {
    for (const RefPtr<ParticleGroup>& group : mGroups) {
        if (group->getFollowed() != followed || !followed) continue;
        if (id == all || group->getSetting().animationId == id) function(group.get());
    }
}

void ParticleManager::stopGroup(const ParticleGroup* group) {
    for (const RefPtr<ParticleGroup>& listed : mGroups) {
        if (listed == group) listed->stop(false);
    }
}

void ParticleManager::removeParticlesOfFollowed(const Object* followed, int id) {
    stopEmitteParticlesOfFollowed(followed, id, true);
    std::erase_if(mGroups, [=](const RefPtr<ParticleGroup>& group) {
        return followed && group->getFollowed() == followed && group->isStopped();
    });
}

void ParticleManager::stopEmitteParticlesOfFollowed(const Object* followed, int id, bool immediate) {
    forEachOf(followed, id, [immediate](ParticleGroup* group) { group->stop(immediate); });
}

void ParticleManager::detachParticlesOfFollowed(const Object* followed, int id) {
    forEachOf(followed, id, [](ParticleGroup* group) { group->detach(); });
}

void ParticleManager::removeParticlesOn(const SceneLayer* layer) {
    std::erase_if(mGroups, [layer](const RefPtr<ParticleGroup>& group) { return group->getLayer() == layer; });
}

void ParticleManager::removeAllParticles() { mGroups.clear(); }

// --- layers and portals ---

void ParticleManager::setAlpha(SceneLayer* layer, float alpha) {
    for (const RefPtr<ParticleGroup>& group : mGroups) {
        if (group->getLayer() == layer) group->setAlpha(alpha);
    }
}

void ParticleManager::setVisible(int layerId, bool visible) {
    for (const RefPtr<ParticleGroup>& group : mGroups) {
        const SceneLayer* layer = group->getLayer();
        if (layer && layer->getType() == SceneLayer::scene && layer->getLayerId() == layerId)
            group->setVisible(visible);
    }
}

std::vector<ParticleGroup::Setting> ParticleManager::getParticleGroupBackupList(const Object* followed) const {
    std::vector<ParticleGroup::Setting> settings;
    forEachOf(followed, all, [&](const ParticleGroup* group) {
        bool isOwnSetting = false;
        for (const ObjectEffect* own : walk<ObjectEffect>(followed->getObjectEffectList())) {
            isOwnSetting |= own->getParticleGroup() == group;
        }
        if (group->isEndless() && !isOwnSetting) settings.push_back(group->getSetting());
    });
    return settings;
}
