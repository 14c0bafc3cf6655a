#include "data/ObjectCommands.h"
#include "data/ProjectData.h"
#include "data/RunningGame.h"
#include "Lib/action/ObjectAction.h"
#include "Lib/display/EffectManager.h"
#include "Lib/display/GuiManager.h"
#include "Lib/display/ImageManager.h"
#include "Lib/display/MovieManager.h"
#include "Lib/display/ParticleManager.h"
#include "Lib/object/Object.h"
#include "Lib/object/ObjectWalk.h"

#include <algorithm>

using namespace cocos2d;

namespace norv {

using Command = data::ObjectCommandData;

namespace {

// Whether an object has brought this endless effect through a portal or from a save.
template<class Backups>
bool contains(const Backups& backups, int animationId, int connectionId) {
    return std::any_of(backups.begin(), backups.end(), [=](const auto& backup) {
        return backup.animationId == animationId && backup.connectionId == connectionId;
    });
}

} // namespace

void ObjectAction::execActionEffectShow(data::ObjectCommandEffectShowData* command) {
    if (command->getEffectId() < 0) return;
    data::AnimationData* animation = data::project()->getAnimationData(command->getEffectId());
    const int duration300 = command->getDurationUnlimited() ? -1 : command->getDuration300();
    const Vec2 offset(static_cast<float>(command->getAdjustX()), static_cast<float>(command->getAdjustY()));
    ObjectWalk targets;
    if (command->getPositionType() == Command::AtThisObject) targets.add(mOwner);
    if (command->getPositionType() == Command::AtLockedObjects) targets.add(getTargetObjectLocked());
    const bool isAtPoint = command->getPositionType() == Command::AtThisObject && command->getUseConnect();
    const int connectionId = isAtPoint ? command->getConnectId() : -1;
    EffectManager* effects = EffectManager::getInstance();
    for (Object* target : targets) {
        const bool isThere =
            getIsRepeated() && contains(effects->getEffectBackupList(target), command->getEffectId(), connectionId);
        if (!isThere) effects->addEffectAnimation(target, offset, connectionId, duration300, animation, false);
    }
}

void ObjectAction::execActionEffectRemove(data::ObjectCommandEffectRemoveData* command) {
    enum { noEffect = -1, allEffects = -2 };
    if (command->getEffectId() == noEffect) return;
    ObjectWalk targets;
    addEffectTargets(command, targets);
    for (Object* target : targets) {
        if (command->getEffectId() == allEffects) {
            EffectManager::getInstance()->removeEffectAll(target, true);
        } else {
            EffectManager::getInstance()->removeEffect(target, command->getEffectId(), true);
        }
    }
}

// The adjustment counts from the connection point; without one, from the object.
void ObjectAction::execActionParticleShow(data::ObjectCommandParticleShowData* command) {
    if (command->getParticleId() < 0) return;
    ObjectWalk targets;
    if (command->getPositionType() == Command::AtThisObject) targets.add(mOwner);
    if (command->getPositionType() == Command::AtLockedObjects) targets.add(getTargetObjectLocked());
    const Vec2 adjustment(static_cast<float>(command->getAdjustX()), static_cast<float>(command->getAdjustY()));
    const bool isAtPoint =
        command->getPositionType() == Command::AtThisObject && command->getUseConnect() && command->getConnectId() >= 0;
    for (Object* target : targets) {
        Vec2 place = target->getCenterPosition();
        if (isAtPoint && !target->findConnectionPoint(command->getConnectId(), &place)) continue;
        ParticleManager* particles = ParticleManager::getInstance();
        const int connectionId = isAtPoint ? command->getConnectId() : -1;
        const bool isThere = getIsRepeated() && contains(particles->getParticleGroupBackupList(target),
                                                         command->getParticleId(), connectionId);
        if (isThere) continue;
        particles->addParticle(target, {command->getParticleId(), place + adjustment - target->getPosition(),
                                        connectionId, static_cast<float>(command->getDuration300()),
                                        command->getDurationUnlimited(), false, adjustment});
    }
}

void ObjectAction::execActionParticleRemove(data::ObjectCommandParticleRemoveData* command) {
    if (command->getParticleId() == data::ObjectCommandParticleRemoveData::NO_PARTICLE_TARGET) return;
    ObjectWalk targets;
    addEffectTargets(command, targets);
    for (const Object* target : targets) {
        ParticleManager::getInstance()->stopEmitteParticlesOfFollowed(target, command->getParticleId(), true);
    }
}

void ObjectAction::execActionMessageShow(data::ObjectCommandMessageShowData* command) {
    GuiManager* gui = GuiManager::getInstance();
    if (command->getPositionType() != Command::AtLockedObjects) {
        gui->addActionCommandMessageGui(mOwner, nullptr, command);
        return;
    }
    for (Object* locked : ObjectWalk(getTargetObjectLocked())) gui->addActionCommandMessageGui(mOwner, locked, command);
}

void ObjectAction::execActionScrollMessageShow(data::ObjectCommandScrollMessageShowData* command) {
    GuiManager* gui = GuiManager::getInstance();
    if (command->getPositionType() != Command::AtLockedObjects) {
        gui->addActionCommandScrollMessageGui(mOwner, nullptr, command);
        return;
    }
    for (Object* locked : ObjectWalk(getTargetObjectLocked())) {
        gui->addActionCommandScrollMessageGui(mOwner, locked, command);
    }
}

void ObjectAction::execActionMovieShow(data::ObjectCommandMovieShowData* command) {
    MovieManager::getInstance()->addMovie(mOwner, command);
}

void ObjectAction::execActionImageShow(data::ObjectCommandImageShowData* command) {
    ImageManager::getInstance()->addImage(mOwner, command);
}

} // namespace norv
