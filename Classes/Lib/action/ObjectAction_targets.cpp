#include "data/ObjectCommands.h"
#include "data/ObjectData.h"
#include "data/PlayData.h"
#include "data/ProjectData.h"
#include "data/RunningGame.h"
#include "Lib/action/ObjectAction.h"
#include "Lib/object/Object.h"
#include "Lib/scene/Scene.h"
#include "Lib/scene/SceneLayer.h"

using namespace cocos2d;

namespace norv {

using Command = data::ObjectCommandData;

constexpr int anyGroup = ObjectIndex::anyGroup;

// --- look-ups ---

int ObjectAction::kindOrOwn(int kind) const { return kind < 0 ? getSceneLayer()->getType() : kind; }

__Array* ObjectAction::getTargetObjectByGroup(int group, int kind) const {
    return getScene()->getObjectAllObjGroup(group, false, kindOrOwn(kind));
}

__Array* ObjectAction::getTargetObjectById(int objectId, int kind) const {
    return getScene()->getObjectAll(objectId, kindOrOwn(kind), -1);
}

__Array* ObjectAction::getTargetObjectLocked(int kind) const {
    return getScene()->getObjectAllLocked(mOwner->getInstanceId(), kindOrOwn(kind));
}

Object* ObjectAction::getTargetObjectInstanceId(int instanceId, int kind) const {
    return instanceId < 0 ? nullptr : getScene()->getObjectInstance(-1, instanceId, kindOrOwn(kind));
}

// Adds the instances of a definition that the qualifier names.
void ObjectAction::addInstances(int objectId, int qualifierId, int kind, ObjectWalk& targets) const {
    if (objectId <= 0 || !data::project()->getObjectData(objectId)) return; // the look-up reports a missing definition
    if (qualifierId == Command::AllInstances) {
        return getScene()->addInstances(objectId, kindOrOwn(kind), targets);
    }
    Object* object = nullptr;
    if (qualifierId == Command::SingleInstance) {
        object = getSingleInstance(objectId);
    } else if (qualifierId >= 0) {
        object = getScene()->getObjectInstance(objectId, qualifierId, kindOrOwn(kind));
    }
    if (object) targets.add(object);
}

// It may stand on any layer: entries of a menu instruct the hero, and the hero instructs displays of the menu layers.
Object* ObjectAction::getSingleInstance(int objectId) const {
    const data::PlayVariableData* id = data::play()->getVariableData(objectId, data::ObjectVariableSingleInstanceId);
    if (!id || id->getIntValue() < 0) return nullptr;
    return getScene()->getObjectInstance(objectId, id->getIntValue(), Scene::allLayers);
}

void ObjectAction::addOwnerOrInstances(int objectId, int qualifierId, ObjectWalk& targets) const {
    if (objectId == ownerItself) {
        targets.add(mOwner);
    } else {
        addInstances(objectId, qualifierId, -1, targets);
    }
}

// Adds the objects whose switches or variables a command means; none for common ones. Only an instance that is named by
// its id must stand on the same kind of layer as the owner.
void ObjectAction::addSelected(int objectId, int qualifierId, ObjectWalk& targets) const {
    switch (objectId) {
    case ownerItself:
        return targets.add(mOwner);
    case lockedByOwner:
        return targets.add(getTargetObjectLocked(Scene::allLayers));
    case parentOfOwner:
        if (Object* parent =
                getTargetObjectInstanceId(mOwner->getPlayObjectData()->getParentObjectInstanceId(), Scene::allLayers)) {
            targets.add(parent);
        }
        return;
    }
    addInstances(objectId, qualifierId, qualifierId < 0 ? static_cast<int>(Scene::allLayers) : -1, targets);
}

// The variable of the first object that has it.
data::PlayVariableData* ObjectAction::findVariable(int objectId, int qualifierId, int id) const {
    if (data::PlayData::existsAlone(objectId, id)) return data::play()->getVariableData(objectId, id);
    ObjectWalk targets;
    addSelected(objectId, qualifierId, targets);
    for (const Object* object : targets) {
        if (data::PlayVariableData* variable = object->getPlayObjectData()->getVariableData(id)) return variable;
    }
    return nullptr;
}

// --- the targets of commands ---
//
// The same record means other objects in each kind of command, and games rely on that:
//
//                       moves and pushes      game speed                   ends of effects
//     layers            of the owner's kind   the scene's, never menus     of the owner's kind
//     every group       -1                    -1 and 0                     -1
//     a definition      the chosen instances  the chosen instances         all instances
//     touching walls    those that meet the   those that the owner's wall  none
//                       owner's walls now     step has met
//     locked objects    yes                   yes                          none
//     all               none                  none                         yes

void ObjectAction::addGroup(int group, const Object* except, int kind, ObjectWalk& targets) const {
    getScene()->anyOfGroup(group, kindOrOwn(kind), [&](Object* object) {
        if (object != except) targets.add(object);
        return false; // goes on through all objects
    });
}

void ObjectAction::addOthersOrInstances(int objectId, int qualifierId, ObjectWalk& targets) const {
    if (objectId == anyOther) return addGroup(anyGroup, mOwner, -1, targets);
    addOwnerOrInstances(objectId, qualifierId, targets);
}

void ObjectAction::addMoveTargets(const data::ObjectCommandTargetData* command, ObjectWalk& targets) const {
    switch (command->getTargettingType()) {
    case Command::TargetGroup:
        return addGroup(command->getTargetObjectGroup(), nullptr, -1, targets);
    case Command::TargetObject:
        return addOthersOrInstances(command->getTargetObjectId(), command->getTargetQualifierId(), targets);
    case Command::TargetTouchingWalls:
        mOwner->updateCollisionWallWallList();
        for (Object* object : mOwner->getCollisionWallWallList()) {
            if (!(object->getObjectData()->getGroupBit() & command->getExcludeObjectGroupBit())) targets.add(object);
        }
        return;
    case Command::TargetLocked:
        return targets.add(getTargetObjectLocked());
    case Command::TargetAll:
        return;
    }
}

// The same as for moves, but of very many objects only those that the push may reach.
void ObjectAction::addPushTargets(const data::ObjectCommandTargetData* command, const Box& reach,
                                  ObjectWalk& targets) const {
    const bool isAnyOther =
        command->getTargettingType() == Command::TargetObject && command->getTargetObjectId() == anyOther;
    if (!isAnyOther && command->getTargettingType() != Command::TargetGroup) return addMoveTargets(command, targets);
    const int group = isAnyOther ? anyGroup : command->getTargetObjectGroup();
    getScene()->anyOfGroupNear(group, kindOrOwn(-1), reach, [&](Object* object) {
        if (group == anyGroup || object->getObjectData()->getGroup() == group) targets.add(object);
        return false; // goes on through all objects
    });
}

// Objects of menus have a speed of their own. Objects that appear later are up to SceneGameSpeed.
__Array* ObjectAction::getGameSpeedTargets(const data::ObjectCommandTargetData* command) const {
    ObjectWalk targets;
    const int group = command->getTargetObjectGroup();
    switch (command->getTargettingType()) {
    case Command::TargetGroup:
        addGroup(group == 0 ? anyGroup : group, nullptr, Scene::sceneLayers, targets);
        break;
    case Command::TargetObject:
        addOthersOrInstances(command->getTargetObjectId(), command->getTargetQualifierId(), targets);
        break;
    case Command::TargetTouchingWalls:
        for (const auto* list : {&mOwner->getLeftWallObjectList(), &mOwner->getRightWallObjectList(),
                                 &mOwner->getUpWallObjectList(), &mOwner->getDownWallObjectList()}) {
            for (Object* object : *list) {
                const int ownGroup = object->getObjectData()->getGroup();
                const bool isExcluded =
                    ownGroup >= 0 && ownGroup < 32 && (command->getExcludeObjectGroupBit() >> ownGroup & 1);
                if (!isExcluded) targets.add(object);
            }
        }
        break;
    case Command::TargetLocked:
        return getTargetObjectLocked(Scene::sceneLayers);
    case Command::TargetAll:
        break;
    }
    __Array* chosen = __Array::create();
    for (Object* object : targets) {
        if (object->getSceneLayer()->getType() == SceneLayer::scene) chosen->addObject(object);
    }
    return chosen;
}

void ObjectAction::addEffectTargets(const data::ObjectCommandHideOnData* command, ObjectWalk& targets) const {
    switch (command->getTargettingType()) {
    case Command::TargetGroup:
        return addGroup(command->getTargetObjectGroup(), nullptr, -1, targets);
    case Command::TargetAll:
        return addGroup(anyGroup, nullptr, -1, targets);
    case Command::TargetObject:
        return addOthersOrInstances(command->getTargetObjectId(), Command::AllInstances, targets);
    case Command::TargetTouchingWalls:
    case Command::TargetLocked:
        return;
    }
}

} // namespace norv
