#include "data/ObjectData.h"
#include "data/PlayData.h"
#include "data/RunningGame.h"
#include "data/SwitchVariableAssignData.h"
#include "data/SwitchVariableConditionData.h"
#include "data/TilesetData.h"
#include "data/ValueRules.h"
#include "Lib/geometry/OverlapMargin.h"
#include "Lib/object/Object.h"
#include "Lib/scene/Scene.h"
#include "Lib/scene/SceneLayer.h"
#include "Lib/tiles/Tile.h"
#include "manager/DebugExecuteLogWindow.h"
#include "manager/ExpressionResult.h"
#include "manager/GameManager.h"
#include "script/ScriptingCore.h"

#include <limits>
#include <optional>

using namespace cocos2d;

// The switches and variables that tiles read and change.
namespace norv {

namespace {

using Condition = data::SwitchVariableConditionData;
using Assign = data::SwitchVariableAssignData;

enum { singleInstance = -1, overlappingInstance = -2 }; // qualifiers of a definition's objects

constexpr double notANumber = std::numeric_limits<double>::quiet_NaN();

data::PlayData* getPlayData() { return data::play(); }

bool isSingleInstance(const Object* object) {
    const int definition = static_cast<int>(object->getObjectData()->getId());
    const auto* single = getPlayData()->getVariableData(definition, data::ObjectVariableSingleInstanceId);
    return single && single->getIntValue() == object->getInstanceId();
}

bool namesObjects(int objectId, int qualifierId) {
    return (objectId > 0 || objectId == objectsAtTile) &&
           (qualifierId == singleInstance || qualifierId == overlappingInstance);
}

bool holds(const data::TileSwitchVariableConditionData* condition, const data::PlaySwitchData* data) {
    return data::holds(condition->getSwitchValue(), data).value_or(false);
}

bool holds(const data::TileSwitchVariableConditionData* condition, const data::PlayVariableData* data) {
    if (!data) return false;
    const std::optional<double> other = GameManager::getInstance()->getComparedValue(
        condition->getCompareValueType(), condition->getComparedValue(), condition->getComparedVariableObjectId(),
        condition->getComparedVariableQualifierId(), condition->getComparedVariableId(), nullptr);
    return other && data::compares(condition->getCompareOperator(), data->getValue(), *other);
}

} // namespace

// Adds the object that the qualifier means: the single instance of a definition, or the object that overlaps the tile.
// Objects that only a group names must also meet the tile's area, grown by a margin. Layer -1 means all layers of the
// tile's kind.
void Tile::addTargets(int objectId, int qualifierId, int layerId, float margin, ObjectWalk& targets) const {
    const Scene* scene = mSceneLayer->getScene();
    const Rect area = Box(mArea).grown(margin, margin).rect();
    const auto add = [&](Object* object) {
        const bool isMeant =
            qualifierId == singleInstance ? isSingleInstance(object) : object == mObjectOverlapped.object;
        if (isMeant && (layerId == -1 || object->getLayerId() == layerId) &&
            (objectId > 0 || Scene::getRectCocos2dFromScene(object->getRect(), scene).intersectsRect(area))) {
            targets.add(object);
        }
        return false;
    };
    if (!namesObjects(objectId, qualifierId)) return;
    const int kind = mSceneLayer->getType();
    objectId > 0 ? scene->anyInstance(objectId, kind, add) : scene->anyOfGroup(-1, kind, add);
}

// --- conditions ---

bool Tile::checkSwitchVariableCondition(const __Array* conditions) const {
    for (const auto* condition : walk<data::TileSwitchVariableConditionData>(conditions)) {
        if (!isMet(condition)) return false;
    }
    return true;
}

bool Tile::isMet(const data::TileSwitchVariableConditionData* condition) const {
    const bool isSwitch = condition->getSwtch();
    const int objectId = isSwitch ? condition->getSwitchObjectId() : condition->getVariableObjectId();
    const int qualifierId = isSwitch ? condition->getSwitchQualifierId() : condition->getVariableQualifierId();
    const int id = isSwitch ? condition->getSwitchId() : condition->getVariableId();
    const data::PlayData* play = getPlayData();
    if (objectId == commonValues) {
        return isSwitch ? holds(condition, play->getCommonSwitchData(id))
                        : holds(condition, play->getCommonVariableData(id));
    }
    if (!namesObjects(objectId, qualifierId)) return true;
    if (!isSwitch && play->existsAlone(objectId, id)) return holds(condition, play->getVariableData(objectId, id));
    ObjectWalk candidates;
    addTargets(objectId, qualifierId, -1, 0, candidates);
    for (const Object* object : candidates) {
        const data::PlayObjectData* record = object->getPlayObjectData();
        if (isSwitch ? holds(condition, record->getSwitchData(id)) : holds(condition, record->getVariableData(id))) {
            return true;
        }
    }
    return false;
}

// --- assignments ---

void Tile::changeSwitchVariableAssign(const __Array* assignments) {
    enum { overlapped = 3 };
    const int layerId = mTileData->getPlayerMoveType() == overlapped ? -1 : mLayerId;
    GameManager* manager = GameManager::getInstance();
    int index = -1;
    for (data::TileSwitchVariableAssignData* entry : walk<data::TileSwitchVariableAssignData>(assignments)) {
        ++index;
        ObjectWalk targets;
        if (entry->getSwtch()) {
            const int objectId = entry->getSwitchObjectId(), id = entry->getSwitchId(), value = entry->getSwitchValue();
            if (objectId == commonValues) manager->assignSwitchData(value, getPlayData()->getCommonSwitchData(id));
            addTargets(objectId, entry->getSwitchQualifierId(), layerId, wallDetectionOverlapMargin, targets);
            for (const Object* object : targets) {
                manager->assignSwitchData(value, object->getPlayObjectData()->getSwitchData(id));
            }
            continue;
        }
        const std::optional<double> operand = getAssignedValue(entry, layerId, index);
        if (!operand) continue;
        const int objectId = entry->getVariableObjectId(), id = entry->getVariableId();
        const int assignOperator = entry->getVariableAssignOperator();
        if (objectId == commonValues) {
            manager->assignVariableData(assignOperator, getPlayData()->getCommonVariableData(id), *operand);
        }
        addTargets(objectId, entry->getVariableQualifierId(), layerId, 0, targets);
        for (const Object* object : targets) {
            data::PlayObjectData* record = object->getPlayObjectData();
            manager->assignVariableData(assignOperator, record->getVariableData(id), *operand);
            if (objectId > 0 && entry->getVariableQualifierId() == singleInstance) record->adjustData();
        }
    }
}

// Empty when the variable that gives the value is missing.
std::optional<double> Tile::getAssignedValue(const data::TileSwitchVariableAssignData* entry, int layerId,
                                             int index) const {
    switch (entry->getVariableAssignValueType()) {
    case Assign::Constant:
        return entry->getAssignValue();
    case Assign::Random:
        return data::randomBetween(entry->getRandomMin(), entry->getRandomMax());
    case Assign::Script:
        return runAssignScript(entry, index);
    case Assign::Variable:
        break;
    default:
        return 0;
    }
    const int objectId = entry->getAssignVariableObjectId(), id = entry->getAssignVariableId();
    if (objectId < 0 && objectId != objectsAtTile) return 0;
    const data::PlayVariableData* source = nullptr;
    if (getPlayData()->existsAlone(objectId, id)) source = getPlayData()->getVariableData(objectId, id);
    ObjectWalk holders;
    addTargets(objectId, singleInstance, layerId, 0, holders);
    for (const Object* object : holders) {
        if (!source) source = object->getPlayObjectData()->getVariableData(id);
    }
    return source ? std::optional(source->getValue()) : std::nullopt;
}

double Tile::runAssignScript(const data::TileSwitchVariableAssignData* entry, int index) const {
    const char* text = entry->getAssignScript() ? entry->getAssignScript()->getCString() : "";
    if (!*text) return 0;
    ScriptValue result;
    if (!ScriptingCore::getInstance()->callFunction("Norv.scriptFunctions",
                                                    "execTilesetTileGimmickSwitchVariableChange",
                                                    {mTilesetId, mX, mY, index}, &result)) {
        DebugExecuteLogWindow::addLog("Runtime error in changeSwitchVariableAssign(x: %d, y: %d, script: %s).", mX, mY,
                                      text);
        return notANumber;
    }
    return getExpressionNumber(result, text).value_or(notANumber);
}

} // namespace norv
