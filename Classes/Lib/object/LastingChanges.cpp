#include "Lib/object/LastingChanges.h"

#include "Lib/action/ObjectAction.h"
#include "Lib/animation/Player.h"
#include "Lib/display/ParticleManager.h"
#include "Lib/effects/ImageOverlay.h"
#include "Lib/object/Object.h"

using namespace cocos2d;

namespace norv {

LastingChanges LastingChanges::of(Object* object) {
    LastingChanges changes;
    changes.resourceSetId = object->getResourceSetId();
    changes.attackRate = object->getVariableAttackRate();
    if (const Player* player = object->getPlayer()) {
        for (const PlayerSprite* image : walk<PlayerSprite>(player->getExecActionSpriteList())) {
            if (!image->getRemoving()) changes.images.push_back({image->getImageId(), image->getOpacity()});
        }
    }
    if (const ObjectAction* action = object->getCurrentObjectAction()) {
        changes.filter = action->getObjectFilterEffectCommandData();
    }
    changes.effects = EffectManager::getInstance()->getEffectBackupList(object);
    changes.particles = ParticleManager::getInstance()->getParticleGroupBackupList(object);
    return changes;
}

void LastingChanges::giveTo(Object* object) const {
    object->setResourceSetId(resourceSetId);
    object->setVariableAttackRate(attackRate);
    if (Player* player = object->getPlayer()) {
        player->setResourceSetId(resourceSetId);
        player->removeExecActionSprite(0);
        for (const auto& [id, opacity] : images) player->setExecActionSprite(id, opacity, 0);
    }
    ObjectAction* action = object->getCurrentObjectAction();
    if (action && filter) action->setObjectFilterEffectCommandData(filter);
    EffectManager* effectManager = EffectManager::getInstance();
    for (const auto& present : effectManager->getEffectBackupList(object)) {
        effectManager->removeEffect(object, present.animationId, true);
    }
    for (const auto& effect : effects) effectManager->addEffectAnimation(object, effect);
    ParticleManager* particleManager = ParticleManager::getInstance();
    for (const auto& present : particleManager->getParticleGroupBackupList(object)) {
        particleManager->removeParticlesOfFollowed(object, present.animationId);
    }
    for (const auto& group : particles) particleManager->addParticle(object, group);
}

} // namespace norv
