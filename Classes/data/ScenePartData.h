#pragma once

#include "data/OthersData.h"
#include "data/RecordFields.h"

// What the author placed in a scene besides tiles and physics parts.
namespace norv::data {

class ScenePartData : public cocos2d::Ref {
public:
    enum EnumPartType : int { Object, Physics, Others };

    virtual bool init(const json::Value& json);
    static FieldTable getFields();

    NORV_FIELD(unsigned int, Id, 0)
    NORV_TEXT(Name)
    NORV_FIELD(EnumPartType, PartType, Object)
    NORV_FIELD(int, LayerIndex, 0) // from 0
    NORV_FIELD(bool, Visible, false)
    NORV_FIELD(bool, Locked, false)
    NORV_FIELD(int, Priority, 0)
    NORV_FIELD(int, DispPriority, 0)
    NORV_FIELD(bool, Folder, false)
    NORV_REF(cocos2d::__Dictionary, ObjectChildren) // of a folder, by id
    NORV_REF(cocos2d::__Dictionary, PhysicsChildren)
    NORV_REF(cocos2d::__Dictionary, OthersChildren)
    NORV_REF(cocos2d::__Dictionary, PortalChildren) // always empty
};

// One object instance, or the place where players start.
class ScenePartObjectData : public ScenePartData {
public:
    static constexpr int START_POINT_OBJECT_ID = 99999999;

    static ScenePartObjectData* create(const json::Value& json) { return createRecord<ScenePartObjectData>(json); }
    bool init(const json::Value& json) override;
    static FieldTable getFields();

    bool isStartPointObject() const { return mObjectId == START_POINT_OBJECT_ID; }

    NORV_FIELD(int, ObjectId, 0)
    NORV_FIELD(int, InitialActionId, 0)
    NORV_FIELD(bool, InitialDisplayDirectionFlag, false)
    NORV_FIELD(double, InitialDisplayDirection, 0)
    NORV_FIELD(double, X, 0)
    NORV_FIELD(double, Y, 0)
    NORV_FIELD(double, ScalingX, 0) // percent
    NORV_FIELD(double, ScalingY, 0)
    NORV_FIELD(double, Rotation, 0)

    // Commands of this instance that replace those of its definition: by action id, then by command id.
    NORV_REF(cocos2d::__Dictionary, ActionCommandListObject)
    NORV_REF(cocos2d::__Dictionary, CommonActionCommandListObject)
    NORV_REF(cocos2d::__Dictionary, DisappearActionCommandList) // by command id

    NORV_REF(cocos2d::__Dictionary, PhysicsPartList) // PhysicsPartData by PRIORITY; null when there are none
    NORV_FIELD(int, CourseScenePartId, 0)            // -1 for none
    NORV_FIELD(int, CourseStartPointId, 0)
    NORV_FIELD(int, StartPointGroupIndex, -1) // of a start point
    NORV_FIELD(int, StartPointPlayerBit, 0)   // the players that start there

    // --- only for plug-ins: no part of the program calls these ---
    bool isStartPointObjectData() const { return getObjectId() == START_POINT_OBJECT_ID; }
};

// A camera, course, slope or loop.
class ScenePartOthersData : public ScenePartData {
public:
    enum OthersType : int { Camera, LineCourse, CurveCourse, CircleCourse, Slope, Loop };

    static ScenePartOthersData* create(const json::Value& json) { return createRecord<ScenePartOthersData>(json); }
    bool init(const json::Value& json) override;

    NORV_FIELD(OthersType, OthersType, Camera)
    NORV_REF(OthersData, Part) // the record of the type; null for an unknown one
};

// Documents place no portals.
class ScenePartPortalData : public ScenePartData {};

// Reads a part and puts it into the list of its kind, under its id.
void addScenePart(const json::Value& json, cocos2d::__Dictionary* objects, cocos2d::__Dictionary* physics,
                  cocos2d::__Dictionary* others);

} // namespace norv::data
