#include "Lib/object/ObjectTakeoverStatesData.h"

#include "data/ObjectData.h"
#include "data/PlayObjectData.h"
#include "data/SceneData.h"
#include "data/ScenePartData.h"
#include "Lib/action/ObjectAction.h"
#include "Lib/animation/Player.h"
#include "Lib/object/Object.h"
#include "Lib/object/ObjectCourseMove.h"
#include "Lib/object/ObjectMovement.h"
#include "Lib/scene/Scene.h"
#include "Lib/scene/VariableTimers.h"

using namespace cocos2d;

namespace norv {

ObjectTakeoverStatesData* ObjectTakeoverStatesData::create(Object* object) {
    auto* states = new ObjectTakeoverStatesData;
    return autoreleaseIf(states->init(object), states);
}

ObjectTakeoverStatesData* ObjectTakeoverStatesData::create(data::PlayObjectData* data) {
    auto* states = new ObjectTakeoverStatesData;
    return autoreleaseIf(states->init(data), states);
}

ObjectTakeoverStatesData::~ObjectTakeoverStatesData() = default;

bool ObjectTakeoverStatesData::init(data::PlayObjectData* data) {
    mPlayObjectData = data;
    return true;
}

bool ObjectTakeoverStatesData::init(Object* object) {
    const data::ScenePartObjectData* placement = object->getScenePartObjectData();
    if (!placement) return false;
    mSceneId = object->getSceneData()->getId();
    mSceneLayerId = object->getLayerId();
    mScenePartsId = placement->getId();
    mObjectId = static_cast<int>(object->getObjectData()->getId());
    if (object->getCurrentObjectAction()) mActionNo = object->getCurrentObjectAction()->getId();
    if (object->getPlayer()) mDirectionNo = object->getPlayer()->getCurrentDirectionNo();
    mPrevActionNo = object->getPrevObjectActionId();
    mPosition = object->getPosition();
    mScale = {object->getScaleX(), object->getScaleY()};
    mDispDirection = object->getDispDirection();
    mMoveDirection = object->getObjectMovement()->getDirection();
    mPlayObjectData = object->getPlayObjectData();
    mTakeOverAnimMotionId = object->getTakeOverAnimMotionId();
    mObjectPosInCamera = object->getObjectPosInCamera();
    mSceneIdOfFirstCreated = object->getSceneIdOfFirstCreated();
    if (const ObjectCourseMove* course = object->getObjectCourseMove()) mCourse = *course;
    for (const VariableTimers::Timer& timer : object->getScene()->getVariableTimers().getTimers()) {
        if (timer.owner != mPlayObjectData) continue;
        mTimers.push_back({static_cast<int>(timer.variable->getId()), timer.countsUp, timer.limit});
    }
    return true;
}

} // namespace norv
