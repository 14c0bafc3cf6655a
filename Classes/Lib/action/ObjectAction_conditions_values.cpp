#include "data/PlayData.h"
#include "Lib/action/Candidates.h"
#include "manager/GameManager.h"

#include <limits>

using namespace cocos2d;

namespace norv {

using Condition = data::ObjectActionLinkConditionSwitchVariableChangedData;

namespace {

constexpr double roundingError = std::numeric_limits<float>::epsilon();

} // namespace

// Whether the test holds for the switches and variables of any object that the condition names. An unknown object id or
// qualifier counts as fulfilled, except for locked objects.
template<class Test>
bool ObjectAction::anyOwnerOfValues(int objectId, int qualifierId, Test test) const {
    const auto testRecord = [&](const Object* object) { return object && test(object->getPlayObjectData()); };
    if (objectId == ownerItself) return testRecord(mOwner);
    if (objectId == parentOfOwner) {
        return testRecord(
            getTargetObjectInstanceId(mOwner->getPlayObjectData()->getParentObjectInstanceId(), Scene::allLayers));
    }
    if (objectId == lockedByOwner) {
        return Candidates(mOwner).anyLocked([&](const Object* object) {
            if (!object->getPlayObjectData()->isLocked(mOwner->getInstanceId())) return false;
            if (qualifierId == Condition::AllInstances) return testRecord(object);
            const int definitionId = static_cast<int>(object->getObjectData()->getId());
            return qualifierId == Condition::SingleInstance && testRecord(getSingleInstance(definitionId));
        });
    }
    if (objectId <= 0) return true;
    if (qualifierId == Condition::AllInstances) return getScene()->anyInstance(objectId, Scene::allLayers, testRecord);
    return qualifierId != Condition::SingleInstance || testRecord(getSingleInstance(objectId));
}

bool ObjectAction::checkLinkConditionSwitchVariableChanged(const Condition* condition) const {
    GameManager* game = GameManager::getInstance();
    if (condition->getSwtch()) {
        const int objectId = condition->getSwitchObjectId(), id = condition->getSwitchId();
        const int type = condition->getSwitchCondition();
        if (objectId == noObject) return false;
        const auto holds = [type](const data::PlaySwitchData* data) { return data::holds(type, data).value_or(true); };
        if (objectId == commonValues) return holds(data::play()->getCommonSwitchData(id));
        return anyOwnerOfValues(objectId, condition->getSwitchQualifierId(),
                                [=](const data::PlayObjectData* play) { return holds(play->getSwitchData(id)); });
    }

    const std::optional<double> other = game->getComparedValue(
        condition->getCompareValueType(), condition->getCompareValue(), condition->getCompareVariableObjectId(),
        condition->getCompareVariableQualifierId(), condition->getCompareVariableId(), mOwner);
    if (!other) return false;
    const auto holds = [=](const data::PlayVariableData* variable) {
        return variable &&
               data::compares(condition->getCompareVariableOperator(), variable->getValue(), *other, roundingError);
    };
    const int objectId = condition->getVariableObjectId(), id = condition->getVariableId();
    const int qualifierId = condition->getVariableQualifierId();
    const bool isNamed = qualifierId == Condition::AllInstances || qualifierId == Condition::SingleInstance;
    if ((objectId == commonValues || isNamed) && data::PlayData::existsAlone(objectId, id)) {
        return holds(data::play()->getVariableData(objectId, id));
    }
    return anyOwnerOfValues(objectId, qualifierId,
                            [=](const data::PlayObjectData* play) { return holds(play->getVariableData(id)); });
}

} // namespace norv
