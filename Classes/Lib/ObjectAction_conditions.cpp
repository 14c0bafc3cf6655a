#include "data/ObjectActionLinkConditions.h"
#include "data/ObjectActionLinkData.h"
#include "Lib/Object.h"
#include "Lib/ObjectAction.h"
#include "manager/InputConditions.h"
#include "manager/InputManager.h"
#include "manager/Later.h"

#include <algorithm>

using namespace cocos2d;

namespace norv {

using Condition = data::ObjectActionLinkConditionData;
using Link = data::ObjectActionLinkData;

bool ObjectAction::checkInputCondition(Link* link) {
    if (mOwner->getObjectLoopMove()->getMovingAuto()) return false;
    const int player = mOwner->getControllerId();
    if (link->getNoInput() && InputManager::getInstance()->isNoneInput(player)) return true;
    return link->getUseInput() && isInput(link->getInputConditionGroupList(), player, mOwner->getInstanceId());
}

// A group holds when all its conditions do, and one such group is enough. Further groups are asked only for what their
// conditions do besides answering.
int ObjectAction::checkLinkCondition(Link* link) {
    const bool isActive = link->getHasActiveConditions();
    int result = link->getLinkConditionGroupList().empty() ? -1 : 0;
    for (const Link::ConditionGroup& group : link->getLinkConditionGroupList()) {
        bool allHold = true;
        for (Condition* condition : group) {
            allHold = holds(condition, link) != condition->getNotFlag();
            if (isActive && isOwnerGone()) return 0; // a script has removed it
            if (!allHold) break;
        }
        if (!allHold) continue;
        result = 1;
        if (!isActive) break;
    }
    return result;
}

namespace {

template<class Record>
bool call(const ObjectAction* action, bool (ObjectAction::*check)(Record*) const, Condition* condition, const Link*) {
    return (action->*check)(static_cast<Record*>(condition));
}

template<class Record>
bool call(const ObjectAction* action, bool (ObjectAction::*check)(Record*, const Link*) const, Condition* condition,
          const Link* link) {
    return (action->*check)(static_cast<Record*>(condition), link);
}

} // namespace

// The one function whose name is not quite that of its type.
#define checkLinkConditionBuriedInWall checkLinkConditionBuriedInWallData

bool ObjectAction::holds(Condition* condition, const Link* link) {
    switch (std::min<int>(condition->getType(), Condition::Custom)) {
#define LINK_CONDITION(number, Name, ...)                                                                              \
    case number:                                                                                                       \
        return call(this, &ObjectAction::checkLinkCondition##Name, condition, link);
#include "data/LinkConditionTypes.def"
    }
    return true;
}

} // namespace norv
