#include "data/ObjectCommandData.h"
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
    if (qualifierId == data::ObjectCommandData::AllInstances) {
        return getScene()->addInstances(objectId, kindOrOwn(kind), targets);
    }
    Object* object = nullptr;
    if (qualifierId == data::ObjectCommandData::SingleInstance) {
        object = getSingleInstance(objectId, kindOrOwn(kind));
    } else if (qualifierId >= 0) {
        object = getScene()->getObjectInstance(objectId, qualifierId, kindOrOwn(kind));
    }
    if (object) targets.add(object);
}

Object* ObjectAction::getSingleInstance(int objectId, int kind) const {
    const data::PlayVariableData* id = data::play()->getVariableData(objectId, data::ObjectVariableSingleInstanceId);
    if (!id || id->getIntValue() < 0) return nullptr;
    return getScene()->getObjectInstance(objectId, id->getIntValue(), kind);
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

} // namespace norv
