#pragma once

#include "Lib/object/ObjectRecord.h"

namespace norv {

// A placed object that stays in its scene while the game is in another one. The next visit makes it anew from its
// record.
class ObjectTakeoverStatesData : public cocos2d::Ref {
public:
    static ObjectTakeoverStatesData* create(Object* object); // null for an object without a placement
    static ObjectTakeoverStatesData* create(data::PlayObjectData* data);
    virtual bool init(data::PlayObjectData* data);
    virtual bool init(Object* object);

    const ObjectRecord& getRecord() const { return mRecord; }
    ObjectRecord& getRecord() { return mRecord; }

    // Members of the record under the names by which plug-ins know them.
#define NORV_OF_RECORD(Type, Name, member)                                                                             \
    Type get##Name() const { return static_cast<Type>(mRecord.member); }                                               \
    void set##Name(Type value) { mRecord.member = value; }
    NORV_OF_RECORD(int, SceneId, currentSceneId)
    NORV_OF_RECORD(int, SceneLayerId, layerId)
    NORV_OF_RECORD(unsigned int, ScenePartsId, scenePartsId)
    NORV_OF_RECORD(int, ObjectId, objectId)
    NORV_OF_RECORD(int, ActionNo, actionId)
    NORV_OF_RECORD(cocos2d::Vec2, Position, position)
    NORV_OF_RECORD(cocos2d::Vec2, Scale, scale)
    NORV_OF_RECORD(data::PlayObjectData*, PlayObjectData, play)
    NORV_OF_RECORD(int, TakeOverAnimMotionId, takeOverAnimMotionId)
    NORV_OF_RECORD(int, SceneIdOfFirstCreated, sceneId)
#undef NORV_OF_RECORD
#define NORV_OF_RECORD(Type, Name, member, absent)                                                                     \
    Type get##Name() const { return mRecord.member.value_or(absent); }                                                 \
    void set##Name(Type value) { mRecord.member = value; }
    NORV_OF_RECORD(int, PrevActionNo, prevActionId, mRecord.actionId)
    NORV_OF_RECORD(int, DispDirection, dispDirection, -1)
    NORV_OF_RECORD(cocos2d::Vec2, MoveDirection, heading, cocos2d::Vec2())
    NORV_OF_RECORD(cocos2d::Vec2, ObjectPosInCamera, placeInView, cocos2d::Vec2())
#undef NORV_OF_RECORD
    NORV_PROPERTY(int, DirectionNo, -1) // the variant of the picture that was played

private:
    ObjectRecord mRecord;
};

} // namespace norv
