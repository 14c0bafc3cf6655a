#include "data/ObjectActionData.h"
#include "data/PlayObjectData.h"
#include "data/ProjectData.h"
#include "data/RunningGame.h"
#include "Lib/action/Candidates.h"
#include "Lib/animation/AnimationMotion.h"
#include "platform/Platform.h"

#include <algorithm>
#include <cstring>

using namespace cocos2d;

namespace norv {

// Holds when no object that the condition means is alive, also when there is none.
bool ObjectAction::checkLinkConditionHpZero(const data::ObjectActionLinkConditionHpZeroData* condition) const {
    const auto isAlive = [](const Object* object) { return object->getPlayObjectData()->getHp() > 0; };
    return condition->getObjectId() != noObject && !Candidates(mOwner).any(condition->getObjectId(), isAlive);
}

// Holds when an object with the locking id has locked an object that the rest of the condition means.
bool ObjectAction::checkLinkConditionLocked(const data::ObjectActionLinkConditionLockedData* condition) const {
    const int lockingId = condition->getLockingObjectId();
    if (lockingId == noObject) return false;
    const Candidates candidates(mOwner);
    const int ownId = mOwner->getInstanceId();
    const auto isLocked = [&](const data::PlayObjectData* play) {
        if (lockingId == ownerItself) return play->isLocked(ownId);
        if (lockingId == anyOther) return !play->isLocked(ownId);
        return getScene()->anyInstance(lockingId, Scene::allLayers, [play](const Object* locking) {
            return play->isLocked(locking->getInstanceId());
        });
    };
    return candidates.anyLocked([&](const Object* object) {
        return candidates.isMeant(condition->getLockedObjectType(), condition->getLockedObjectGroup(),
                                  condition->getLockedObjectId(), object) &&
               isLocked(object->getPlayObjectData());
    });
}

// Low numbers come a little more often than high ones, and games are balanced with that.
bool ObjectAction::checkLinkConditionProbability(
    const data::ObjectActionLinkConditionProbabilityData* condition) const {
    return platform::random15() % 10000 < std::trunc(condition->getProbability() * 100);
}

bool ObjectAction::checkLinkConditionWaitTime(const data::ObjectActionLinkConditionWaitTimeData* condition) const {
    return mDuration >= condition->getTime();
}

bool ObjectAction::checkLinkConditionAnimationFinished(
    const data::ObjectActionLinkConditionAnimationFinishedData*) const {
    return isAnimationFinished();
}

// True for an object without a picture: there is nothing to wait for.
bool ObjectAction::isAnimationFinished() const {
    if (!mOwner->getBasePlayer()) return true;
    const AnimationMotion* motion = mOwner->getCurrentMotion();
    return motion && motion->isAllAnimationFinished();
}

bool ObjectAction::checkLinkConditionJumpTop(const data::ObjectActionLinkConditionJumpTopData*) const {
    return mOwner->getJumpTop();
}

// Actions of different definitions count as the same when they have the same name.
bool ObjectAction::checkLinkConditionObjectActionChanged(
    const data::ObjectActionLinkConditionObjectActionChangedData* condition) const {
    const int objectId = condition->getObjectId();
    const bool isRelated = objectId == parentOfOwner || objectId == lockedByOwner || objectId == childrenOfOwner;
    const int definitionId = isRelated ? condition->getActionObjectId() : objectId;
    const data::ObjectData* definition = objectId == ownerItself ? getObjectData() : nullptr;
    if (definitionId >= 0) definition = data::project()->getObjectData(definitionId);
    data::ObjectActionData* wanted = definition ? definition->getActionData(condition->getActionId()) : nullptr;

    const auto runsWanted = [&](const Object* object) {
        const ObjectAction* action = object->getCurrentObjectAction();
        data::ObjectActionData* running = action ? action->getObjectActionData() : nullptr;
        const bool isWanted =
            wanted && running && (running == wanted || std::strcmp(running->getName(), wanted->getName()) == 0);
        return isWanted != condition->getOtherActions();
    };
    const Candidates candidates(mOwner);
    switch (objectId) {
    case parentOfOwner:
        return mOwner->getOwnParentObject() && runsWanted(mOwner->getOwnParentObject());
    case childrenOfOwner:
        for (const Object* child : walk<Object>(mOwner->getChildrenObjectList())) {
            if (runsWanted(child)) return true;
        }
        return false;
    case lockedByOwner:
        return candidates.anyLocked([&](const Object* object) {
            return object->getPlayObjectData()->isLocked(mOwner->getInstanceId()) && runsWanted(object);
        });
    }
    if (objectId >= 0 || objectId == ownerItself) return candidates.any(objectId, runsWanted);
    return runsWanted(mOwner) || candidates.any(anyOther, runsWanted);
}

} // namespace norv
