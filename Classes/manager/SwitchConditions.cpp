#include "manager/SwitchConditions.h"

#include "base/Containers.h"
#include "data/PlaySwitchData.h"
#include "data/PlayVariableData.h"
#include "data/SwitchVariableConditionData.h"
#include "manager/GameManager.h"

using namespace cocos2d;
using namespace norv::data;

bool holds(const SwitchVariableConditionData* condition) {
    GameManager* game = GameManager::getInstance();
    const AutoreleaseScope scope;
    __Array* found = __Array::create();
    if (condition->getSwtch()) {
        game->getSwitchVariableDataList(condition->getSwitchQualifierId(), condition->getSwitchObjectId(),
                                        condition->getSwitchId(), true, found);
        for (const PlaySwitchData* data : walk<PlaySwitchData>(found)) {
            if (game->checkSwitchCondition(condition->getSwitchValue(), data->getValue(), data->isState())) return true;
        }
        return false;
    }
    game->getSwitchVariableDataList(condition->getVariableQualifierId(), condition->getVariableObjectId(),
                                    condition->getVariableId(), false, found);
    for (PlayVariableData* data : walk<PlayVariableData>(found)) {
        if (game->checkVariableCondition(
                condition->getCompareValueType(), data->getValue(), condition->getCompareOperator(),
                condition->getComparedValue(), condition->getComparedVariableQualifierId(),
                condition->getComparedVariableObjectId(), condition->getComparedVariableId())) {
            return true;
        }
    }
    return false;
}
