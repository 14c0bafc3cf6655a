#include "base/Numbers.h"
#include "data/AnimationData.h"
#include "data/DatabaseData.h"
#include "data/ObjectCommands.h"
#include "data/ObjectData.h"
#include "data/PlayData.h"
#include "data/ProjectData.h"
#include "data/RunningGame.h"
#include "data/ValueRules.h"
#include "Lib/action/ObjectAction.h"
#include "Lib/animation/AnimationMotion.h"
#include "Lib/animation/BasePlayer.h"
#include "Lib/animation/Player.h"
#include "Lib/object/Object.h"
#include "Lib/scene/Scene.h"
#include "manager/GameManager.h"

#include <cstdlib>
#include <optional>

// The command that copies cells of a database into the variables of objects. Two special columns, named below, set an
// object's set of pictures and its motion.

using namespace cocos2d;

namespace norv {

using Reflect = data::ObjectCommandDatabaseReflectData;

namespace {

constexpr const char* resourceSetColumn = "Set Resources";
constexpr const char* motionColumn = "Motion";

// Only plain notation counts: "+1", "2.5" and ".5", but neither "2." nor "1e3".
std::optional<double> toNumber(const std::string& text) {
    size_t place = text.find_first_not_of("0123456789", text.find_first_of("+-") == 0 ? 1 : 0);
    if (place != std::string::npos && text[place] == '.') place = text.find_first_not_of("0123456789", place + 1);
    if (place != std::string::npos || text.empty() || text.back() < '0' || text.back() > '9') return std::nullopt;
    return std::strtod(text.c_str(), nullptr);
}

// Returns 0 when the object's animation has no such motion.
int findMotion(const Object* object, const std::string& name) {
    const BasePlayer* player = object->getBasePlayer();
    for (const AnimationMotion* motion : walk<AnimationMotion>(player ? player->getAnimationMotionList() : nullptr)) {
        if (motion->getMotionData()->getName() == name) return static_cast<int>(motion->getMotionData()->getId());
    }
    return 0;
}

void showResourceSet(Object* object, const std::string& name) {
    if (!object->getPlayer() || name.empty()) return;
    object->getPlayer()->setResourceSetName(name);
    object->setResourceSetName(name);
    object->setResourceSetId(object->getPlayer()->getResourceSetId()); // so that the next motions keep the set
}

void showMotion(Object* object, const std::string& name) {
    const int motionId = name.empty() ? 0 : findMotion(object, name); // else the first motion without a name
    if (motionId == 0) return;
    object->getPlayer()->play(motionId, object->getPlayer()->getCurrentDirectionNo(), false, false);
    object->setCurrentAnimMotionId(motionId);
}

const data::DatabaseData* findDatabase(const ObjectAction* action, const Reflect* command) {
    const data::ProjectData* project = data::project();
    if (!command->getFromObject() || command->getObjectId() == noObject) {
        return project->getDatabaseData(command->getDatabaseId());
    }
    ObjectWalk instances;
    action->addOwnerOrInstances(command->getObjectId(), Reflect::AllInstances, instances);
    return instances.size() ? project->getDatabaseData(instances.at(0)->getObjectData()->getDatabaseId()) : nullptr;
}

// The number in a cell; empty for other text and for -1.
std::optional<double> read(const std::string& column, const std::string& text, const Object* object) {
    std::optional<double> value;
    if (column == resourceSetColumn) {
        if (object && object->getPlayer()) value = object->getPlayer()->getResourceSetIdByName(text);
    } else if (column == motionColumn) {
        if (const int motionId = object ? findMotion(object, text) : 0) value = motionId;
    } else {
        value = toNumber(text);
    }
    return value == -1 ? std::nullopt : value;
}

// When a whole row is copied, each variable has the name of its column.
void copyIntoVariable(const ObjectAction* action, const Reflect* command, const std::string& column,
                      const std::string& text) {
    const auto assign = [&](data::PlayVariableData* variable, const Object* object) {
        const std::optional<double> value = variable ? read(column, text, object) : std::nullopt;
        if (!value) return;
        const int assignOperator = command->getReflectVariableAssignOperator();
        variable->setAssigned(assignOperator,
                              data::assignedValue(assignOperator, variable->getValue(), *value).value_or(0));
    };
    const int id = command->getReflectVariableId();
    if (command->getReflectObjectId() == commonValues) {
        GameManager* manager = GameManager::getInstance();
        const data::PlayData* play = data::play();
        data::PlayVariableData* variable =
            command->getFromRow() ? play->getCommonVariableDataByName(column.c_str()) : play->getCommonVariableData(id);
        assign(variable, nullptr);
        if (variable) manager->commonVariableChanged(static_cast<int>(variable->getId()));
        return;
    }
    ObjectWalk targets;
    action->addSelected(command->getReflectObjectId(), command->getReflectQualifierId(), targets);
    for (const Object* object : targets) {
        const data::PlayObjectData* play = object->getPlayObjectData();
        assign(command->getFromRow() ? play->getVariableDataByName(column.c_str()) : play->getVariableData(id), object);
    }
}

void copyCell(const ObjectAction* action, const Reflect* command, const data::DatabaseData* database, int column,
              int row) {
    const std::string name = database->getDatabaseColumnName(column), text = database->getDatabaseValue(column, row);
    const bool isPicture = name == resourceSetColumn || name == motionColumn;
    if (command->getFromRow() ? !isPicture : command->getReflectVariableId() != 0) {
        return copyIntoVariable(action, command, name, text);
    }
    if (!isPicture) return;
    ObjectWalk targets;
    action->addOwnerOrInstances(command->getReflectObjectId(), command->getReflectQualifierId(), targets);
    for (Object* object : targets) {
        name == resourceSetColumn ? showResourceSet(object, text) : showMotion(object, text);
    }
}

} // namespace

void ObjectAction::execActionDatabaseReflect(Reflect* command) {
    const data::DatabaseData* database = findDatabase(this, command);
    if (!database) return;
    const auto valueOf = [this](int objectId, int qualifierId, int id) {
        const data::PlayVariableData* variable = findVariable(objectId, qualifierId, id);
        return variable ? truncateToInt(variable->getValue(), -1) : 0;
    };
    const int row = command->getRowIndexFromName() || command->getRowNumberFromValue()
                        ? command->getRowIndex()
                        : valueOf(command->getRowVariableObjectId(), command->getRowVariableQualifierId(),
                                  command->getRowVariableId());
    if (command->getFromRow()) {
        const int count = static_cast<int>(database->getColumnList().size());
        for (int column = 0; column < count; ++column) copyCell(this, command, database, column, row);
        return;
    }
    const int column = command->getColumnIndexFromName() || command->getColumnNumberFromValue()
                           ? command->getColumnIndex()
                           : valueOf(command->getColumnVariableObjectId(), command->getColumnVariableQualifierId(),
                                     command->getColumnVariableId());
    copyCell(this, command, database, column, row);
}

} // namespace norv
