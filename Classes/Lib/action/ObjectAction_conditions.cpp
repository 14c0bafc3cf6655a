#include "data/ObjectActionData.h"
#include "data/ObjectActionLinkConditions.h"
#include "data/ObjectActionLinkData.h"
#include "Lib/action/ObjectAction.h"
#include "Lib/display/GuiManager.h"
#include "Lib/object/Object.h"
#include "manager/input/InputConditions.h"
#include "manager/input/InputManager.h"

#include <algorithm>

using namespace cocos2d;

namespace norv {

using Condition = data::ObjectActionLinkConditionData;
using Link = data::ObjectActionLinkData;

bool ObjectAction::checkInputCondition(Link* link) {
    if (mOwner->isLoopingByItself()) return false;
    const int player = mOwner->getControllerId();
    if (link->getNoInput() && InputManager::getInstance()->isNoneInput(player)) return true;
    return link->getUseInput() &&
           isInput(link->getInputConditionGroupList(), player, mOwner->getInstanceId(), mHaveLinksRested, mHeldKeys);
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

// The only function whose name differs from its condition type.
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

bool ObjectAction::isOwnerGone() const { return !mOwner->getParent(); }

// A group holds when all its conditions hold. One such group is enough for the link.
inline bool ObjectAction::allHold(const Link::ConditionGroup& group, const Link* link) {
    for (Condition* condition : group) {
        if (holds(condition, link) == condition->getNotFlag() || isOwnerGone()) return false;
    }
    return true;
}

inline bool ObjectAction::anyGroupHolds(const Link* link) {
    for (const Link::ConditionGroup& group : link->getLinkConditionGroupList()) {
        if (allHold(group, link)) return true;
    }
    return false;
}

int ObjectAction::checkLinkCondition(Link* link) {
    if (link->getLinkConditionGroupList().empty()) return -1;
    if (!link->getHasActiveConditions()) return anyGroupHolds(link);
    bool result = false;
    for (const Link::ConditionGroup& group : link->getLinkConditionGroupList()) { // all: conditions have side effects
        result = allHold(group, link) || result;
        if (isOwnerGone()) return 0; // a script has removed the owner
    }
    return result;
}

int ObjectAction::checkActionLinkCondition() {
    if (mIgnored || GuiManager::getInstance()->getObjectStop()) return -1;
    bool asksKeys = false;
    for (Link* link : *mObjectActionData->links) {
        if (link->getDecidedByAnswers()) {
            if (anyGroupHolds(link)) return follow(link);
            continue;
        }
        asksKeys = asksKeys || link->getUseInput();
        const RefPtr<Object> owner = mOwner; // the script of a condition may remove the owner
        const bool isLinkTaken = isTaken(link);
        if (isOwnerGone()) return -1;
        if (isLinkTaken) return follow(link);
    }
    if (asksKeys) noteHeldKeys();
    return -1;
}

void ObjectAction::noteHeldKeys() {
    mHeldKeys.clear();
    for (const Link* link : *mObjectActionData->links) {
        if (!link->getUseInput()) continue;
        addHeldKeys(link->getInputConditionGroupList(), mOwner->getControllerId(), mHeldKeys);
    }
}

void ObjectAction::listenForKeys() const {
    for (const Link* link : *mObjectActionData->links) {
        if (!link->getUseInput()) continue;
        listenForInput(link->getInputConditionGroupList(), mOwner->getControllerId(), mOwner->getInstanceId());
    }
}

// The input is always checked, because the check uses up key presses. Conditions that draw random numbers or run
// scripts are always checked, too; all others only where their result matters.
inline bool ObjectAction::isTaken(Link* link) {
    constexpr int notAsked = -2;
    const bool needsInput = link->getNoInput() || link->getUseInput();
    const bool input = needsInput && checkInputCondition(link);
    const int answer = link->getHasActiveConditions() ? checkLinkCondition(link) : notAsked;
    const auto ask = [&] { return answer == notAsked ? checkLinkCondition(link) : answer; };
    switch (link->getChangeConditionType()) {
    case Link::InputAndConditions:
        return needsInput ? input && ask() != 0 : ask() == 1;
    case Link::InputOrConditions:
        return input || ask() == 1;
    case Link::AnimationFinished:
        return isAnimationFinished();
    case Link::Always:
        return true;
    case Link::Never:
        break;
    }
    return false;
}

} // namespace norv
