#include "data/ObjectData.h"
#include "data/PlayData.h"
#include "data/SwitchVariableAssignData.h"
#include "data/SwitchVariableConditionData.h"
#include "data/TransitionData.h"
#include "data/TypedRecord.h"
#include "data/ValueRules.h"
#include "Lib/action/ObjectAction.h"
#include "Lib/object/Object.h"
#include "Lib/scene/Portal.h"
#include "Lib/scene/Scene.h"
#include "Lib/scene/SceneLayer.h"
#include "manager/DebugExecuteLogWindow.h"
#include "manager/ExpressionResult.h"
#include "manager/GameManager.h"
#include "script/ScriptingCore.h"

#include <limits>
#include <optional>

// A switch or variable is named by object, qualifier and id. Object 0: the common ones. Above 0: a definition, whose
// live instances each have their own; the qualifier says which of them.

using namespace cocos2d;
using namespace norv::data;
using norv::Object;
using norv::ObjectWalk;
using enum norv::ObjectReference;

namespace {

using enum TypedRecord::EnumQualifierType; // above 0: an instance id

constexpr double notANumber = std::numeric_limits<double>::quiet_NaN();

// The instance that a qualifier names for a definition; -1 for none.
int instanceOf(const PlayData* play, int objectId, int qualifierId) {
    if (qualifierId != SingleInstance) return qualifierId > 0 ? qualifierId : -1;
    const PlayVariableData* single = play->getVariableData(objectId, ObjectVariableSingleInstanceId);
    return single ? single->getIntValue() : -1;
}

// Calls the function for every instance that the qualifier names; all of the definition, or the one.
template<class Function>
void forEachInstance(const norv::Scene* scene, const PlayData* play, int objectId, int qualifierId, Function function) {
    if (!scene) return;
    if (qualifierId == AllInstances) {
        ObjectWalk objects;
        scene->addInstances(objectId, norv::Scene::allLayers, objects);
        for (Object* object : objects) function(object);
        return;
    }
    const int instanceId = instanceOf(play, objectId, qualifierId);
    if (instanceId < 0) return;
    if (Object* object = scene->getObjectInstance(objectId, instanceId, norv::Scene::allLayers)) function(object);
}

} // namespace

// --- objects ---

Object* GameManager::getTargetObjectByInstanceId(int instanceId) const {
    if (!mCurrentScene || instanceId < 0) return nullptr;
    return mCurrentScene->getObjectInstance(-1, instanceId, norv::Scene::allLayers);
}

__Array* GameManager::getTargetObjectListByObjectId(int objectId) {
    return mCurrentScene ? mCurrentScene->getObjectAll(objectId, norv::Scene::allLayers, -1) : nullptr;
}

__Array* GameManager::getTargetObjectLocked(Object* object, int layerKind) {
    if (layerKind < 0) layerKind = object->getSceneLayer()->getType();
    return object->getScene()->getObjectAllLocked(object->getInstanceId(), layerKind);
}

namespace {

// Whether the object is the given head or belongs to it: as a child, as a connected object, or as one of theirs.
bool isOfFamily(const Object* object, const Object* head, int depth = 0) {
    constexpr int deepest = 100; // of a ring, which only a plug-in could make
    if (object == head) return true;
    if (depth == deepest) return false;
    for (const __Array* members : {head->getChildrenObjectList(), head->getConnectObjectList()}) {
        for (const Object* member : walk<Object>(members)) {
            if (isOfFamily(object, member, depth + 1)) return true;
        }
    }
    return false;
}

} // namespace

bool GameManager::checkPortalTouched(Object* object) {
    for (const norv::PortalTouchedData* touch : walk<norv::PortalTouchedData>(mPortalTouchedPlayerList)) {
        if (isOfFamily(object, touch->getObject())) return true;
    }
    return false;
}

void GameManager::calcObjectActionProgram(__Array* executions) {
    for (const ObjectActionExcecData* execution : walk<ObjectActionExcecData>(executions)) {
        const int actionId = execution->getActionBox() ? execution->getActionId() : execution->getCommonActionId();
        forEachInstance(mCurrentScene, mPlayData, execution->getObjectId(), execution->getQualifierId(),
                        [actionId](Object* object) {
                            if (!object->mayBeReplaced()) return;
                            object->playAction(actionId, object->getDispDirection(), -1);
                            norv::ObjectAction* action = object->getCurrentObjectAction();
                            if (action) action->update(0); // its commands start in this call
                        });
    }
}

// --- reading ---

// Calls the function for the record of every object that the reference names.
template<class Function>
void GameManager::forEachPlayRecord(int qualifierId, int objectId, Function function) const {
    if (qualifierId == AllInstances) {
        forEachInstance(mCurrentScene, mPlayData, objectId, qualifierId,
                        [&](const Object* object) { function(object->getPlayObjectData()); });
    } else if (const Object* object = getTargetObjectByInstanceId(instanceOf(mPlayData, objectId, qualifierId))) {
        function(object->getPlayObjectData()); // its record, whatever its present definition is
    }
}

void GameManager::getSwitchVariableDataList(int qualifierId, int objectId, int id, bool isSwitch, __Array* out) {
    const auto add = [out](Ref* item) {
        if (item) out->addObject(item);
    };
    if (!isSwitch && PlayData::existsAlone(objectId, id)) {
        add(mPlayData->getVariableData(objectId, id));
    } else if (objectId == commonValues) {
        add(mPlayData->getCommonSwitchData(id));
    } else if (objectId > 0) {
        forEachPlayRecord(qualifierId, objectId, [&](const PlayObjectData* play) {
            isSwitch ? add(play->getSwitchData(id)) : add(play->getVariableData(id));
        });
    }
}

// The first variable that the reference names, or null.
const PlayVariableData* GameManager::findVariable(int qualifierId, int objectId, int id) const {
    const PlayVariableData* found = nullptr;
    if (PlayData::existsAlone(objectId, id)) return mPlayData->getVariableData(objectId, id);
    if (objectId < 0) return found;
    forEachPlayRecord(qualifierId, objectId, [&found, id](const PlayObjectData* play) {
        if (!found) found = play->getVariableData(id);
    });
    return found;
}

int GameManager::getSwitchValue(int objectId, int qualifierId, int switchId) {
    constexpr int notFound = 2;
    const PlaySwitchData* found = nullptr;
    if (objectId == commonValues) {
        found = mPlayData->getCommonSwitchData(switchId);
    } else if (objectId > 0 && qualifierId != AllInstances) {
        forEachInstance(mCurrentScene, mPlayData, objectId, qualifierId,
                        [&](Object* object) { found = object->getPlayObjectData()->getSwitchData(switchId); });
    }
    return found ? found->getValue() : notFound;
}

bool GameManager::getVariableValue(int objectId, int qualifierId, int variableId, double& value, Object* self) {
    if (objectId == commonValues) {
        PlayVariableData* variable = mPlayData->getCommonVariableData(variableId);
        if (!variable) return false;
        value = variable->getValue();
        if (value < 0 || value > 100) mPlayData->adjustCommonVariableData(variable); // the volumes have bounds
        return true;
    }

    bool found = false;
    const auto read = [&](const Object* object) { // of several, the last one counts
        PlayObjectData* play = object ? object->getPlayObjectData() : nullptr;
        PlayVariableData* variable = play ? play->getVariableData(variableId) : nullptr;
        if (!variable) return;
        value = variable->getValue();
        play->adjustVariableData(variable);
        found = true;
    };
    if (PlayData::existsAlone(objectId, variableId)) {
        const PlayVariableData* shared = mPlayData->getVariableData(objectId, variableId);
        if (shared) value = shared->getValue();
        found = shared;
    } else if (objectId > 0) {
        forEachInstance(mCurrentScene, mPlayData, objectId, qualifierId, read);
    } else if (self && objectId == ownerItself) {
        read(self);
    } else if (self && objectId == lockedByOwner && mCurrentScene) {
        ObjectWalk targets(mCurrentScene->getObjectAllLocked(self->getInstanceId(), norv::Scene::allLayers));
        for (const Object* target : targets) read(target);
    } else if (self && objectId == parentOfOwner) {
        read(getTargetObjectByInstanceId(self->getPlayObjectData()->getParentObjectInstanceId()));
    }
    return found;
}

// --- conditions ---

bool GameManager::isMet(const SwitchVariableConditionData* condition) {
    const AutoreleaseScope scope;
    __Array* found = __Array::create();
    if (condition->getSwtch()) {
        getSwitchVariableDataList(condition->getSwitchQualifierId(), condition->getSwitchObjectId(),
                                  condition->getSwitchId(), true, found);
        for (const PlaySwitchData* data : walk<PlaySwitchData>(found)) {
            if (checkSwitchCondition(condition->getSwitchValue(), data->getValue(), data->isState())) return true;
        }
        return false;
    }
    getSwitchVariableDataList(condition->getVariableQualifierId(), condition->getVariableObjectId(),
                              condition->getVariableId(), false, found);
    for (PlayVariableData* data : walk<PlayVariableData>(found)) {
        if (checkVariableCondition(condition->getCompareValueType(), data->getValue(), condition->getCompareOperator(),
                                   condition->getComparedValue(), condition->getComparedVariableQualifierId(),
                                   condition->getComparedVariableObjectId(), condition->getComparedVariableId())) {
            return true;
        }
    }
    return false;
}

bool GameManager::checkSwitchCondition(int type, bool value, int state) const {
    return norv::data::holds(type, value, state).value_or(false);
}

bool GameManager::checkVariableCondition(int compareType, double value, int compareOperator, double comparedValue,
                                         int comparedQualifierId, int comparedObjectId, int comparedVariableId) {
    using Condition = SwitchVariableConditionData;
    double other = notANumber;
    if (compareType == Condition::Constant) {
        other = comparedValue;
    } else if (compareType == Condition::Variable) {
        const PlayVariableData* variable = findVariable(comparedQualifierId, comparedObjectId, comparedVariableId);
        if (!variable) return false;
        other = variable->getValue();
    }
    return compares(compareOperator, value, other);
}

std::optional<double> GameManager::getComparedValue(int type, double constant, int objectId, int qualifierId,
                                                    int variableId, Object* self) {
    double value = 0;
    switch (type) {
    case SwitchVariableConditionData::Constant:
        return constant;
    case SwitchVariableConditionData::NotANumber:
        return notANumber;
    case SwitchVariableConditionData::Variable:
        if (!getVariableValue(objectId, qualifierId, variableId, value, self)) return std::nullopt;
    }
    return value;
}

// --- assignments ---

void GameManager::assignSwitchData(int value, PlaySwitchData* data) {
    if (!data) return;
    if (value == SwitchVariableAssignData::On) data->setValue(true);
    if (value == SwitchVariableAssignData::Off) data->setValue(false);
    if (value == SwitchVariableAssignData::Toggle) data->setValue(!data->getValue());
}

void GameManager::assignVariableData(int assignOperator, PlayVariableData* data, double operand) {
    if (!data) return;
    if (const auto value = assignedValue(assignOperator, data->getValue(), operand)) {
        data->setAssigned(assignOperator, *value);
    }
}

namespace {

// The functions that the compiled expressions stand behind. Their arguments name the entry.
double runAssignScript(GameManager::EnumPlaceType place, int a, int b, int c, int index, const char* script) {
    if (!*script) return notANumber;
    const auto call = [](const char* function, std::initializer_list<ScriptValue> arguments, ScriptValue* result) {
        return ScriptingCore::getInstance()->callFunction("Norv.scriptFunctions", function, arguments, result);
    };
    ScriptValue result;
    bool done = false;
    switch (place) {
    case GameManager::placeCourse:
        done = call("execSceneCourseSwitchVariableChange", {a, b, c, index}, &result);
        break;
    case GameManager::placePortal:
        done = call(c ? "execPortalPostMoveSwitchVariableChange" : "execPortalPreMoveSwitchVariableChange",
                    {a, b, index}, &result);
        break;
    case GameManager::placeLink:
        done = call("execTransitionLinkPostMoveSwitchVariableChange", {a, index}, &result);
        break;
    }
    if (done) return norv::getExpressionNumber(result, script).value_or(notANumber);
    norv::DebugExecuteLogWindow::addLog("Runtime error in switchVariableChange(script: %s).", script);
    return notANumber;
}

} // namespace

// What an entry assigns; nothing when its source is missing.
std::optional<double> GameManager::getAssignedValue(SwitchVariableAssignData* entry, EnumPlaceType place, int a, int b,
                                                    int c, int index) {
    switch (entry->getVariableAssignValueType()) {
    case SwitchVariableAssignData::Constant:
        return entry->getAssignValue();
    case SwitchVariableAssignData::Random:
        return randomBetween(entry->getRandomMin(), entry->getRandomMax());
    case SwitchVariableAssignData::Script:
        return runAssignScript(place, a, b, c, index, entry->getAssignScript());
    case SwitchVariableAssignData::Variable:
        break;
    default:
        return notANumber;
    }
    const int objectId = entry->getAssignVariableObjectId();
    const int qualifierId = entry->getAssignVariableQualifierId();
    const int id = entry->getAssignVariableId();
    const PlayVariableData* source = nullptr;
    if (PlayData::existsAlone(objectId, id)) {
        source = mPlayData->getVariableData(objectId, id);
    } else if (objectId < 0 || (qualifierId != SingleInstance && qualifierId <= 0)) {
        return notANumber;
    } else {
        forEachInstance(mCurrentScene, mPlayData, objectId, qualifierId,
                        [&](Object* object) { source = object->getPlayObjectData()->getVariableData(id); });
    }
    if (!source) return std::nullopt;
    return source->getValue();
}

void GameManager::calcSwichVariableChange(__Array* assignList, EnumPlaceType place, int a, int b, int c) {
    int index = -1;
    for (SwitchVariableAssignData* entry : walk<SwitchVariableAssignData>(assignList)) {
        ++index;
        if (entry->getSwtch()) {
            assignSwitch(entry);
            continue;
        }
        const std::optional<double> operand = getAssignedValue(entry, place, a, b, c, index);
        if (!operand) return; // games rely on it: the rest of the list is left out
        assignVariable(entry, *operand);
    }
}

void GameManager::assignSwitch(SwitchVariableAssignData* entry) {
    const int id = entry->getSwitchId();
    const int value = entry->getSwitchValue();
    const int objectId = entry->getSwitchObjectId();
    if (objectId == commonValues) assignSwitchData(value, mPlayData->getCommonSwitchData(id));
    if (objectId <= 0) return;
    forEachInstance(mCurrentScene, mPlayData, objectId, entry->getSwitchQualifierId(),
                    [&](Object* object) { assignSwitchData(value, object->getPlayObjectData()->getSwitchData(id)); });
}

void GameManager::assignVariable(SwitchVariableAssignData* entry, double operand) {
    const int id = entry->getVariableId();
    const int assignOperator = entry->getVariableAssignOperator();
    const int objectId = entry->getVariableObjectId();
    const int qualifierId = entry->getVariableQualifierId();
    if (objectId == commonValues) assignVariableData(assignOperator, mPlayData->getCommonVariableData(id), operand);
    if (objectId <= 0) return;
    forEachInstance(mCurrentScene, mPlayData, objectId, qualifierId, [&](Object* object) {
        PlayObjectData* play = object->getPlayObjectData();
        assignVariableData(assignOperator, play->getVariableData(id), operand);
        if (qualifierId != AllInstances) play->adjustData();
    });
}
