#pragma once

#include "Lib/object/CourseMoveLoadData.h"

#include <optional>

namespace norv {

class Object;

namespace data {
class PlayObjectData;
}

// What an object takes along into the next scene: its switches and variables with their timers, its place, action and
// directions, and how far it has come on its course.
class ObjectTakeoverStatesData : public cocos2d::Ref {
public:
    static ObjectTakeoverStatesData* create(Object* object); // null for one that was not placed
    static ObjectTakeoverStatesData* create(data::PlayObjectData* data);
    ~ObjectTakeoverStatesData() override;
    virtual bool init(data::PlayObjectData* data);
    virtual bool init(Object* object);

    struct Timer { // of one of its variables, which tells how far it has got
        int variableId = -1;
        bool countsUp = false;
        double limit = 0;
        bool operator==(const Timer&) const = default;
    };

    NORV_PROPERTY(int, SceneId, -1)
    NORV_PROPERTY(int, SceneLayerId, -1)
    NORV_PROPERTY(unsigned int, ScenePartsId, -1u)
    NORV_PROPERTY(int, ObjectId, -1)
    NORV_PROPERTY(int, ActionNo, -1)
    NORV_PROPERTY(int, DirectionNo, -1)
    NORV_PROPERTY(int, PrevActionNo, -1)
    NORV_PROPERTY(cocos2d::Vec2, Position, {})
    NORV_PROPERTY(cocos2d::Vec2, Scale, {})
    NORV_PROPERTY(int, DispDirection, -1)
    NORV_PROPERTY(cocos2d::Vec2, MoveDirection, {})
    NORV_RETAINED(data::PlayObjectData, PlayObjectData)
    NORV_PROPERTY(int, TakeOverAnimMotionId, -1)
    NORV_PROPERTY(cocos2d::Vec2, ObjectPosInCamera, {})
    NORV_PROPERTY(int, SceneIdOfFirstCreated, -1)
    NORV_VALUE(std::optional<CourseProgress>, Course)
    NORV_LIST(Timer, Timers)
};

} // namespace norv
