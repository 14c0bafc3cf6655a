#include "Lib/object/ObjectTakeoverStatesData.h"

#include "Lib/animation/Player.h"
#include "Lib/object/Object.h"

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

bool ObjectTakeoverStatesData::init(data::PlayObjectData* data) {
    mRecord.play = data;
    return true;
}

bool ObjectTakeoverStatesData::init(Object* object) {
    if (!object->getScenePartObjectData()) return false;
    mRecord = takeRecord(object, Renewal::revisit);
    mRecord.scenePartsId = mRecord.placement->getId();
    leaveOutUsual(object, mRecord.motion);
    if (object->getPlayer()) mDirectionNo = object->getPlayer()->getCurrentDirectionNo();
    return true;
}

} // namespace norv
