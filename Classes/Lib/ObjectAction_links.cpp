#include "data/ObjectActionData.h"
#include "data/ObjectActionLinkData.h"
#include "data/ObjectData.h"
#include "Lib/Object.h"
#include "Lib/ObjectAction.h"
#include "manager/Later.h"

#include <algorithm>
#include <utility>

using namespace cocos2d;

namespace norv {

using Link = data::ObjectActionLinkData;

// Most actions of most objects are never entered: their links are collected when they are tried for the first time.
void ObjectAction::registActionLink(__Array* commonLinks) {
    mCommonLinks = commonLinks ? commonLinks : __Array::create();
    mLinks.clear();
}

const std::vector<Link*>& ObjectAction::getLinks() {
    if (mCommonLinks) collectLinks();
    return mLinks;
}

// Of equal priority, the links to common actions come first and the others keep the definition's order. A common action
// has a single link, back to where the object came from.
void ObjectAction::collectLinks() {
    const RefPtr<__Array> commonLinks = std::exchange(mCommonLinks, nullptr);
    if (mIsCommon) {
        for (const auto* setting :
             walk<data::ObjectCommonActionSettingData>(getObjectData()->getCommonActionSettingList())) {
            if (!setting->getObjAction() || static_cast<int>(setting->getObjAction()->getId()) != getId()) continue;
            if (setting->getObjActionLink2()) mLinks.push_back(setting->getObjActionLink2());
            return;
        }
        return;
    }
    for (Link* link : walk<Link>(commonLinks)) mLinks.push_back(link);
    for (Link* link : walk<Link>(getObjectData()->getActionLinkList())) {
        if (link->getPrevActionId() == getId()) mLinks.push_back(link);
    }
    std::stable_sort(mLinks.begin(), mLinks.end(),
                     [](const Link* a, const Link* b) { return a->getPriority() > b->getPriority(); });
}

__Dictionary* ObjectAction::getNextObjectActionLinkList() {
    __Dictionary* byPriority = __Dictionary::create();
    for (Link* link : getLinks()) {
        auto* group = static_cast<__Array*>(byPriority->objectForKey(link->getPriority()));
        if (!group) byPriority->setObject(group = __Array::create(), link->getPriority());
        group->addObject(link);
    }
    return byPriority;
}

int ObjectAction::checkActionLinkCondition() {
    if (mIgnored || GuiManager::getInstance()->getObjectStop()) return -1;
    const RefPtr<Object> owner = mOwner; // the script of a condition may remove it
    for (Link* link : getLinks()) {
        const bool isLinkTaken = isTaken(link);
        if (isOwnerGone()) return -1;
        if (isLinkTaken) return follow(link);
    }
    return -1;
}

// The input is asked for whatever the link needs, as that uses key presses up. So are conditions that draw random
// numbers or run scripts; the others only where their answer matters.
bool ObjectAction::isTaken(Link* link) {
    constexpr int notAsked = -2;
    const bool input = checkInputCondition(link);
    const int answer = link->getHasActiveConditions() ? checkLinkCondition(link) : notAsked;
    const auto ask = [&] { return answer == notAsked ? checkLinkCondition(link) : answer; };
    switch (link->getChangeConditionType()) {
    case Link::InputAndConditions: {
        const bool needsInput = link->getNoInput() || link->getUseInput();
        if (needsInput) return input && ask() != 0;
        return ask() == 1;
    }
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

int ObjectAction::follow(Link* link) {
    mObjectActionLinkData = link;
    int next = mIsCommon ? mPreActionID : link->getNextActionId();
    if (next == -1) next = getObjectData()->getInitialActionId();
    const data::ObjectActionData* action = getObjectData()->getActionData(next);
    if (!action) return -1;
    if (action->getJumpable()) mOwner->setJumpAction(true);
    return next;
}

} // namespace norv
