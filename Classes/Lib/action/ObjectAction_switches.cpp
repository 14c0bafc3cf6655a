#include "data/ObjectCommands.h"
#include "data/PlayData.h"
#include "data/RunningGame.h"
#include "data/ValueRules.h"
#include "Lib/action/ObjectAction.h"
#include "Lib/object/Object.h"
#include "Lib/scene/Scene.h"
#include "manager/GameManager.h"

#include <optional>

using namespace cocos2d;

namespace norv {

using Change = data::ObjectCommandSwitchVariableChangeData;
using Reset = data::ObjectCommandSwitchVariableResetData;

// --- changing ---

void ObjectAction::execActionSwitchVariableChange(Change* command) {
    if (command->getSwtch()) {
        changeSwitches(command);
    } else {
        changeVariables(command);
    }
}

// An object's switches affect only its own connected objects. Common switches affect those of all objects.
void ObjectAction::changeSwitches(const Change* command) {
    GameManager* manager = GameManager::getInstance();
    const int id = command->getSwitchId();
    if (command->getSwitchObjectId() == commonValues) {
        return getScene()->changeSwitch([command] {
            data::PlaySwitchData* data = data::play()->getCommonSwitchData(command->getSwitchId());
            GameManager::getInstance()->assignSwitchData(command->getSwitchValue(), data);
        });
    }
    ObjectWalk targets;
    addSelected(command->getSwitchObjectId(), command->getSwitchQualifierId(), targets);
    for (Object* object : targets) {
        data::PlaySwitchData* data = object->getPlayObjectData()->getSwitchData(id);
        if (!data) return; // the remaining objects keep their values, because games rely on that
        object->getSwitchInfoCreateConnectObject();
        manager->assignSwitchData(command->getSwitchValue(), data);
        manager->updateObjectVariableAndSwitch(object);
    }
}

void ObjectAction::changeVariables(Change* command) {
    GameManager* manager = GameManager::getInstance();
    const int id = command->getVariableId();
    const auto assign = [&](data::PlayVariableData* variable) {
        const std::optional<double> value = variable ? getNewValue(command, variable->getValue()) : std::nullopt;
        if (value) variable->setAssigned(command->getVariableAssignOperator(), *value);
        return value.has_value();
    };
    if (command->getVariableObjectId() == commonValues) {
        data::PlayData* play = data::play();
        data::PlayVariableData* variable = play->getCommonVariableData(id);
        if (!assign(variable)) return;
        play->adjustCommonVariableData(variable);
        return manager->commonVariableChanged(id);
    }
    ObjectWalk targets;
    addSelected(command->getVariableObjectId(), command->getVariableQualifierId(), targets);
    for (const Object* object : targets) {
        data::PlayObjectData* play = object->getPlayObjectData();
        data::PlayVariableData* variable = play->getVariableData(id);
        if (assign(variable)) play->adjustVariableData(variable);
    }
}

// Empty when the variable that holds the operand is missing.
std::optional<double> ObjectAction::getNewValue(Change* command, double value) const {
    double operand = 0;
    switch (command->getVariableAssignValueType()) {
    case Change::AssignConstant:
        operand = command->getAssignValue();
        break;
    case Change::AssignVariable: {
        const int objectId = command->getAssignVariableObjectId(), id = command->getAssignVariableId();
        const int qualifierId = command->getAssignVariableQualifierId();
        const bool isOneOfMany = qualifierId == Change::AllInstances && objectId > 0;
        if (isOneOfMany && !data::PlayData::existsAlone(objectId, id)) return std::nullopt;
        const data::PlayVariableData* source = findVariable(objectId, qualifierId, id);
        if (!source) return std::nullopt;
        operand = source->getValue();
        break;
    }
    case Change::AssignRandom:
        operand = data::randomBetween(command->getRandomMin(), command->getRandomMax());
        break;
    case Change::AssignByScript:
        return runAssignScript(command);
    default:
        return std::nullopt;
    }
    return data::assignedValue(command->getVariableAssignOperator(), value, operand).value_or(0);
}

// --- back to the initial values ---

void ObjectAction::execActionSwitchVariableReset(Reset* command) {
    GameManager* manager = GameManager::getInstance();
    const auto reset = [](auto* record) {
        if (record) record->reset();
    };
    for (const auto* entry : walk<Reset::SwitchVariableData>(command->getSwitchVariableResetList())) {
        const int objectId = entry->getObjectId(), id = entry->getItemId();
        if (objectId == commonValues) {
            const data::PlayData* play = data::play();
            entry->getSwtch() ? reset(play->getCommonSwitchData(id)) : reset(play->getCommonVariableData(id));
            continue;
        }
        if (objectId < 0 && objectId != ownerItself) continue;
        ObjectWalk targets;
        addSelected(objectId, Reset::AllInstances, targets);
        for (const Object* object : targets) {
            const data::PlayObjectData* play = object->getPlayObjectData();
            entry->getSwtch() ? reset(play->getSwitchData(id)) : reset(play->getVariableData(id));
        }
    }
    manager->updateObjectVariableAndSwitch();
    manager->updateSystemVariableAndSwitch();
}

// --- time ---

void ObjectAction::execActionWait(data::ObjectCommandWaitData* command) {
    if (command->getStopGame()) {
        getScene()->setWaitDuration300(command->getDuration300());
    } else {
        mWait = command->getDuration300();
    }
}

void ObjectAction::execActionTimer(data::ObjectCommandTimerData* command) {
    // Finds a common variable, one of the owner, or one of a definition's single instance.
    const auto find = [this](int objectId, int id, Object** object) -> data::PlayVariableData* {
        if (objectId == commonValues) return data::play()->getCommonVariableData(id);
        ObjectWalk targets;
        addOwnerOrInstances(objectId, data::ObjectCommandData::SingleInstance, targets);
        if (targets.size() == 0) return nullptr;
        *object = targets.at(0);
        return (*object)->getPlayObjectData()->getVariableData(id);
    };
    Object* object = nullptr;
    data::PlayVariableData* variable =
        find(command->getTimerVariableObjectId(), command->getTimerVariableId(), &object);
    if (!variable) return;
    if (!command->getStart()) return getScene()->endVariableTimer(variable);

    enum { constant = 0, byVariable = 1 };
    double seconds = command->getSecondType() == constant ? command->getSecond300() / 300.0 : 0;
    if (command->getSecondType() == byVariable) {
        const int objectId = command->getSecondVariableObjectId();
        Object* holder = nullptr;
        const data::PlayVariableData* source = find(objectId, command->getSecondVariableId(), &holder);
        if (objectId > 0 && !holder) return;
        if (source) seconds = source->getValue();
    }
    getScene()->startVariableTimer(variable, command->getCountUp(), seconds, object);
}

// --- saved games ---

void ObjectAction::execActionFileLoad(data::ObjectCommandFileLoadData* command) {
    const int parts = (command->getProjectCommonVariables() ? 1 : 0) | (command->getProjectCommonSwitches() ? 2 : 0) |
                      (command->getSceneAtTimeOfSave() ? 4 : 0) |
                      (command->getObjectsStatesInSceneAtTimeOfSave() ? 8 : 0);
    if (!parts) return;
    GameManager* manager = GameManager::getInstance();
    data::play()->getCommonSwitchData(data::ProjectSwitchLoadFile)->setValue(true);
    manager->setLoadBit(parts);
    manager->setLoadEffectType(command->getEffectType());
    manager->setLoadEffectDuration300(command->getDuration300());
}

} // namespace norv
