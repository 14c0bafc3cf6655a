#include "data/ObjectCommands.h"
#include "data/PlayData.h"
#include "Lib/action/Candidates.h"
#include "Lib/scene/Camera.h"
#include "Lib/scene/ViewportLight.h"
#include "manager/GameManager.h"

#include <algorithm>
#include <vector>

using namespace cocos2d;

namespace norv {

using Lock = data::ObjectCommandObjectLockData;

namespace {

bool hasSwitch(const Object* object, const Lock* command) {
    const data::PlaySwitchData* data = object->getPlayObjectData()->getSwitchData(command->getSwitchId());
    return data::holds(command->getSwitchCondition(), data).value_or(true);
}

void keepWithVariable(std::vector<Object*>& candidates, const Lock* command, Object* owner) {
    const std::optional<double> other = GameManager::getInstance()->getComparedValue(
        command->getCompareValueType(), command->getCompareValue(), command->getCompareVariableObjectId(),
        command->getCompareVariableQualifierId(), command->getCompareVariableId(), owner);
    if (!other) return; // without an object to compare with, all stay
    std::erase_if(candidates, [&](const Object* object) {
        const data::PlayVariableData* variable = object->getPlayObjectData()->getVariableData(command->getVariableId());
        return !variable || !data::compares(command->getCompareVariableOperator(), variable->getValue(), *other);
    });
}

} // namespace

// The objects that the command means and that are touched, lit, in view or hit. An object may be listed twice.
std::vector<Object*> ObjectAction::findLockCandidates(const Lock* command) const {
    const Scene* scene = getScene();
    std::vector<Object*> found;
    const auto isMeant = [command, candidates = Candidates(mOwner)](const Object* object) {
        return candidates.isMeant(command->getObjectType(), command->getObjectGroup(), command->getObjectId(), object);
    };
    const auto add = [&](const auto& objects) {
        std::copy_if(objects.begin(), objects.end(), std::back_inserter(found), isMeant);
    };
    ObjectWalk allObjects;
    scene->addObjects(getSceneLayer()->getType(), allObjects);
    const auto addNew = [&](auto isWanted) {
        const size_t before = found.size();
        const auto isNew = [&](const Object* object) {
            return std::find(found.begin(), found.begin() + before, object) == found.begin() + before;
        };
        for (Object* object : allObjects) {
            if (isMeant(object) && isWanted(object) && isNew(object)) found.push_back(object);
        }
    };
    if (command->getLockTouchedObject()) {
        add(mOwner->getLeftWallObjectList());
        add(mOwner->getRightWallObjectList());
        add(mOwner->getUpWallObjectList());
        add(mOwner->getDownWallObjectList());
    }
    if (command->getLockViewportLightObject()) {
        std::vector<const PolygonShape*> lights;
        ViewportLight::visitFans(mOwner, [&lights](const PolygonShape* light) { lights.push_back(light); });
        addNew([&](const Object* object) {
            return object != mOwner && std::ranges::any_of(lights, [object](const PolygonShape* light) {
                       return ViewportLight::reaches(light, object);
                   });
        });
    }
    if (command->getLockObjectOnScreen()) {
        addNew([&](const Object* object) {
            const Rect place(object->getPosition(), object->getContentSize());
            return scene->getCamera()->isPositionScreenWithinCamera(place, {});
        });
    }
    if (command->getLockObjectTouchedByThisObjectAttack()) add(mOwner->getAttackObjectList());
    const bool isLimited = command->getLockTouchedObject() || command->getLockViewportLightObject() ||
                           command->getLockObjectOnScreen() || command->getLockObjectTouchedByThisObjectAttack();
    if (!isLimited) addNew([](const Object*) { return true; });
    return found;
}

void ObjectAction::execActionObjectLock(Lock* command) {
    std::vector<Object*> candidates = findLockCandidates(command);
    if (command->getUseType() == Lock::UseSwitch && command->getSwitchId() != -1) {
        std::erase_if(candidates, [command](const Object* object) { return !hasSwitch(object, command); });
    } else if (command->getUseType() == Lock::UseVariable && command->getVariableId() != -1) {
        keepWithVariable(candidates, command, mOwner);
    }
    for (const Object* object : candidates) {
        data::PlayObjectData* play = object->getPlayObjectData();
        play->setLockTarget(true);
        play->addLocking(mOwner->getInstanceId());
    }
}

void ObjectAction::execActionObjectUnlock(data::ObjectCommandObjectUnlockData* command) {
    const Candidates candidates(mOwner);
    for (const Object* object : ObjectWalk(getTargetObjectLocked(Scene::allLayers))) {
        if (!candidates.isMeant(command->getObjectType(), command->getObjectGroup(), command->getObjectId(), object)) {
            continue;
        }
        data::PlayObjectData* play = object->getPlayObjectData();
        play->removeLocking(mOwner->getInstanceId());
        if (!play->getLock()) play->setLockTarget(false);
    }
}

} // namespace norv
