#include "data/ObjectActionData.h"
#include "data/ObjectActionLinkData.h"
#include "data/ObjectData.h"
#include "Lib/action/ObjectAction.h"
#include "Lib/object/Object.h"
#include "Lib/scene/Scene.h"
#include "Lib/scene/SceneGameSpeed.h"
#include "manager/input/InputManager.h"

#include <algorithm>

using namespace cocos2d;

namespace norv {

using Link = data::ObjectActionLinkData;

void ObjectAction::registActionLink(const __Array* commonLinks) {
    if (!mObjectActionData->links) mObjectActionData->links = collectLinks(commonLinks);
}

// Among links of equal priority, links to common actions come first; the others keep the definition's order. A common
// action has a single link, back to the action before.
std::vector<Link*> ObjectAction::collectLinks(const __Array* commonLinks) const {
    std::vector<Link*> links;
    if (mIsCommon) {
        for (const auto* setting :
             walk<data::ObjectCommonActionSettingData>(getObjectData()->getCommonActionSettingList())) {
            if (!setting->getObjAction() || static_cast<int>(setting->getObjAction()->getId()) != getId()) continue;
            if (setting->getObjActionLink2()) links.push_back(setting->getObjActionLink2());
            break;
        }
        return links;
    }
    for (Link* link : walk<Link>(commonLinks)) links.push_back(link);
    for (Link* link : walk<Link>(getObjectData()->getActionLinkList())) {
        if (link->getPrevActionId() == getId()) links.push_back(link);
    }
    std::stable_sort(links.begin(), links.end(),
                     [](const Link* a, const Link* b) { return a->getPriority() > b->getPriority(); });
    return links;
}

__Dictionary* ObjectAction::getNextObjectActionLinkList() {
    __Dictionary* byPriority = __Dictionary::create();
    for (Link* link : *mObjectActionData->links) {
        auto* group = static_cast<__Array*>(byPriority->objectForKey(link->getPriority()));
        if (!group) byPriority->setObject(group = __Array::create(), link->getPriority());
        group->addObject(link);
    }
    return byPriority;
}

int ObjectAction::follow(Link* link) {
    mObjectActionLinkData = link;
    if (link->getUseInput() && getScene()->getGameSpeed()->getTimeScale(SceneGameSpeed::objects) == 0) {
        InputManager::getInstance()->forgetEvents(); // this was the choice of a pause menu
    }
    int next = mIsCommon ? mPreActionID : link->getNextActionId();
    if (next == -1) next = getObjectData()->getInitialActionId();
    const data::ObjectActionData* action = getObjectData()->getActionData(next);
    if (!action) return -1;
    if (action->getJumpable()) mOwner->setJumpAction(true);
    return next;
}

} // namespace norv
