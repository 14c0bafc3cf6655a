#pragma once

#include "base/LineMemory.h"
#include "base/Vec2.h"
#include "data/RecordFields.h"

namespace norv::data {

// Where and how a run-time object was created. This record is kept so that the object can reappear.
class ObjectReappearData : public cocos2d::Ref, public cocos2d::InLineMemory {
public:
    static ObjectReappearData* create() { return createRecord<ObjectReappearData>(); }
    virtual bool init() { return true; }

    NORV_FIELD(int, SceneId, -1)
    NORV_FIELD(unsigned int, ScenePartsId, 0)
    NORV_FIELD(int, SceneLayerId, -1)
    NORV_FIELD(int, ObjectId, -1)
    NORV_FIELD(int, InitialActionId, -1)
    NORV_FIELD(cocos2d::Vec2, InitialPosition, {})
    NORV_FIELD(cocos2d::Vec2, InitialScale, cocos2d::Vec2(1, 1))
    NORV_FIELD(float, InitialRotation, 0)
    NORV_FIELD(int, InitialMoveDirectionId, 0)
    NORV_FIELD(bool, ReappearFlag, false)
    NORV_FIELD(int, InitialCourseId, -1)
    NORV_FIELD(int, InitialCoursePointId, -1)
    NORV_FIELD(int, SuccessorId, 0) // instance id of its next form; it is gone when that form is
};

} // namespace norv::data
