#pragma once

#include "data/GroundData.h"

// Cameras, courses, slopes and loops as the author placed them.
namespace norv::data {

class OthersData : public cocos2d::Ref {
public:
    class Point;

    virtual bool init(const json::Value& json) { return true; }
};

// One point of a course, relative to the course's own position.
class OthersData::Point : public cocos2d::Ref {
public:
    static Point* create(const json::Value& json) { return createRecord<Point>(json); }
    virtual bool init(const json::Value& json);
    static FieldTable getFields();

    NORV_FIELD(int, Id, 0)
    NORV_FIELD(double, Move, 0) // speed
    NORV_FIELD(int, OffsetX, 0)
    NORV_FIELD(int, OffsetY, 0)
    NORV_FIELD(int, SwitchId, -1)
    NORV_FIELD(int, SwitchObjectId, -1)
    NORV_FIELD(int, SwitchQualifierId, -1)
    NORV_REF(cocos2d::__Array, SwitchVariableAssignList) // SwitchVariableAssignData
};

class OthersCameraData : public OthersData {
public:
    static OthersCameraData* create(const json::Value& json) { return createRecord<OthersCameraData>(json); }
    bool init(const json::Value& json) override;
    static FieldTable getFields();

    NORV_FIELD(bool, InitialPlayerPosition, false)
    NORV_FIELD(int, X, 0)
    NORV_FIELD(int, Y, 0)
    NORV_FIELD(int, Width, 0)
    NORV_FIELD(int, Height, 0)
    NORV_FIELD(int, FollowTargetType, 0)
    NORV_FIELD(int, ObjectId, 0)
    NORV_FIELD(int, CourseScenePartId, 0)
    NORV_FIELD(int, StartPointId, 0)
    NORV_FIELD(bool, ScrollToShowAllPlayers, false)
    NORV_FIELD(bool, ScaleToShowAllPlayers, false)
    NORV_FIELD(double, MaxScaling, 0)
    NORV_FIELD(int, SwitchObjectId, 0)
    NORV_FIELD(int, SwitchQualifierId, 0)
    NORV_FIELD(int, SwitchId, 0)
};

// The fields of all courses. The colour is that of the line in the editor.
class OthersCourseData : public OthersData {
public:
    static FieldTable getFields();
    NORV_FIELD(uint8_t, R, 0)
    NORV_FIELD(uint8_t, G, 0)
    NORV_FIELD(uint8_t, B, 0)
    NORV_FIELD(uint8_t, A, 0)
    NORV_FIELD(double, X, 0)
    NORV_FIELD(double, Y, 0)
    NORV_FIELD(int, LoopCount, 0)
    NORV_FIELD(bool, LoopUnlimited, false)
    NORV_FIELD(bool, EndReverseMove, false) // at the end the follower turns back
    NORV_REF(cocos2d::__Array, PointList)   // OthersData::Point

protected:
    bool readCourse(const json::Value& json);
};

// Straight from point to point.
class OthersLineCourseData : public OthersCourseData {
public:
    static OthersLineCourseData* create(const json::Value& json) { return createRecord<OthersLineCourseData>(json); }
    bool init(const json::Value& json) override;

    NORV_FIELD(bool, ConnectEndAndStart, false)
};

// On a curve through the points.
class OthersCurveCourseData : public OthersCourseData {
public:
    static OthersCurveCourseData* create(const json::Value& json) { return createRecord<OthersCurveCourseData>(json); }
    bool init(const json::Value& json) override;

    NORV_FIELD(bool, ConnectEndAndStart, false)
};

class OthersCircleCourseData : public OthersCourseData {
public:
    static OthersCircleCourseData* create(const json::Value& json) {
        return createRecord<OthersCircleCourseData>(json);
    }
    bool init(const json::Value& json) override;
    static FieldTable getFields();

    NORV_FIELD(double, RadiusX, 0)
    NORV_FIELD(double, RadiusY, 0)
    NORV_FIELD(bool, ReverseCourse, false)
};

// A sloped wall with its effects on the objects on it.
class OthersSlopeData : public OthersData, public GroundData {
public:
    static OthersSlopeData* create(const json::Value& json) { return createRecord<OthersSlopeData>(json); }
    bool init(const json::Value& json) override;
    static FieldTable getFields();

    NORV_FIELD(double, StartX, 0)
    NORV_FIELD(double, StartY, 0)
    NORV_FIELD(double, EndX, 0)
    NORV_FIELD(double, EndY, 0)
    NORV_FIELD(int, DispPriority, 0) // of the scene part
    NORV_FIELD(bool, PassableFromUpper, false)
    NORV_FIELD(bool, PassableFromLower, false)
    NORV_FIELD(int, ObjectGroupBit, 0)
    NORV_FIELD(bool, MoveObjectAlongSlope, true)
};

// A circle that objects can run round.
class OthersLoopData : public OthersData {
public:
    static OthersLoopData* create(const json::Value& json) { return createRecord<OthersLoopData>(json); }
    bool init(const json::Value& json) override;
    static FieldTable getFields();

    NORV_FIELD(double, X, 0)
    NORV_FIELD(double, Y, 0)
    NORV_FIELD(int, Rotation, 0) // degrees
    NORV_FIELD(double, Radius, 0)
    NORV_FIELD(double, StartX, 0)
    NORV_FIELD(double, StartY, 0)
    NORV_FIELD(double, EndX, 0)
    NORV_FIELD(double, EndY, 0)
    NORV_FIELD(int, DispPriority, 0) // of the scene part
    NORV_FIELD(bool, NeedMoveFlag, false)
    NORV_FIELD(int, NeedMove, 0) // how fast an object must be to enter
    NORV_FIELD(bool, MoveToEnd, false)
    NORV_FIELD(bool, DisabledFromRight, false)
    NORV_FIELD(bool, DisabledFromLeft, false)
};

} // namespace norv::data
