#pragma once

#include "data/ObjectCommandData.h"

// Commands that move or turn objects. Angles are degrees, clockwise from up; distances are scene units.
namespace norv::data {

class ObjectCommandTemplateMoveData : public ObjectCommandData {
    NORV_SCRIPT_RECORD(ObjectCommandTemplateMoveData)
    enum EnumMoveType : int { Horizontal, Vertical, Bound, Random, NearObject, ApartNearObject, Stop };

    NORV_FIELD(EnumMoveType, MoveType, {})
    NORV_FIELD(bool, HorizontalMoveStartRight, false)
    NORV_FIELD(int, HorizontalMoveDuration300, 0)
    NORV_FIELD(bool, HorizontalInfinite, false)
    NORV_FIELD(bool, VerticalMoveStartDown, false)
    NORV_FIELD(int, VerticalMoveDuration300, 0)
    NORV_FIELD(bool, VerticalInfinite, false)
    NORV_FIELD(int, RandomMoveDuration300, 0)
    NORV_FIELD(int, RandomMoveStop300, 0)
    NORV_FIELD(int, NearObjectGroup, 0)
    NORV_FIELD(bool, NearObjectLockedObjectPrior, false)
    NORV_FIELD(int, ApartNearObjectGroup, 0)
    NORV_FIELD(bool, ApartNearObjectLockedObjectPrior, false)
    NORV_FIELD(bool, FallFromStep, false)
    NORV_FIELD(bool, IgnoreOtherObjectWallArea, false)
    NORV_FIELD(bool, IgnoreWall, false)

    bool readRest(const json::Value& own) override;
    bool readRest(void* context, void* object) override;
};

class ObjectCommandObjectMoveData : public ObjectCommandTargetData {
    NORV_SCRIPT_RECORD(ObjectCommandObjectMoveData)
    enum EnumMoveType : int { ByAngle, ToPosition, ToObjectCentre, ToObjectPosition, ToObjectConnectionPoint };

    NORV_FIELD(EnumMoveType, MoveType, {})
    NORV_FIELD(double, Angle, 0)
    NORV_FIELD(int, MoveDistance, 0)
    NORV_FIELD(int, PosX, 0)
    NORV_FIELD(int, PosY, 0)
    NORV_FIELD(bool, MoveInDisplayCoordinates, false)
    NORV_FIELD(bool, FollowCameraMoving, false)
    NORV_FIELD(int, CenterObjectId, 0)
    NORV_FIELD(EnumQualifierType, CenterQualifierId, {})
    NORV_FIELD(int, CenterAdjustX, 0)
    NORV_FIELD(int, CenterAdjustY, 0)
    NORV_FIELD(int, ConnectId, -1)
    NORV_FIELD(bool, UseObjectParameter, false)
    NORV_FIELD(double, ChangeMoveSpeed, 0)
    NORV_FIELD(int, MoveDuration300, 0)
    NORV_FIELD(bool, FitDispDirToMoveDir, false)
    NORV_FIELD(bool, DispWhileMoving, false)
    NORV_FIELD(bool, StopActionWhileMoving, false)
    NORV_FIELD(bool, StopAnimWhileMoving, false)
    NORV_FIELD(bool, FinalGridMagnet, false)

    bool readRest(void* context, void* object) override;
};

class ObjectCommandObjectPushPullData : public ObjectCommandTargetData {
    NORV_SCRIPT_RECORD(ObjectCommandObjectPushPullData)
    enum EnumDirection : int { DirectionByAngle, DisplayDirection };
    enum EnumEffectDirection : int { EffectByAngle, EffectInDisplayDirection, EffectFromConnectionPoint };

    NORV_FIELD(EnumDirection, DirectionType, {})
    NORV_FIELD(double, Angle, 0)
    NORV_FIELD(bool, Rectangle, false)
    NORV_FIELD(int, RectangleDistance, 0)
    NORV_FIELD(int, RectangleHeight, 0)
    NORV_FIELD(int, CircleDistance, 0)
    NORV_FIELD(int, ArcAngle, 0)
    NORV_FIELD(bool, EffectRangeBaseConnect, false)
    NORV_FIELD(int, EffectRangeBaseConnectId, 0)
    NORV_FIELD(EnumEffectDirection, EffectDirectionType, {})
    NORV_FIELD(double, EffectDirection, 0)
    NORV_FIELD(int, ConnectId, 0)
    NORV_FIELD(int, EffectValue, 0)
    NORV_FIELD(bool, DistanceEffect, false)
    NORV_FIELD(double, NearValue, 0)
    NORV_FIELD(double, FarValue, 0)
    NORV_FIELD(bool, OneTimeEffect, false)

    bool readRest(void* context, void* object) override;
};

class ObjectCommandDirectionMoveData : public ObjectCommandData {
    NORV_SCRIPT_RECORD(ObjectCommandDirectionMoveData)
    NORV_FIELD(double, Direction, 0)
    NORV_FIELD(int, DirectionId, 0)
    NORV_FIELD(int, MoveDistance, 0)
    NORV_FIELD(bool, MoveDistanceEnabled, false)
};

class ObjectCommandForthBackMoveTurnData : public ObjectCommandData {
    NORV_SCRIPT_RECORD(ObjectCommandForthBackMoveTurnData)
    NORV_FIELD(int, MoveType, 0)
    NORV_FIELD(int, TurnType, 0)
    NORV_FIELD(int, DirectionId, 0)
};

class ObjectCommandDisplayDirectionMoveData : public ObjectCommandData {
    NORV_SCRIPT_RECORD(ObjectCommandDisplayDirectionMoveData)
    static ObjectCommandDisplayDirectionMoveData* create(int moveDistance, bool reverse, bool distanceOverride);
    using ObjectCommandData::init;
    virtual bool init(int moveDistance, bool reverse, bool distanceOverride);

    NORV_FIELD(int, MoveDistance, 0)
    NORV_FIELD(bool, Reverse, false)
    NORV_FIELD(bool, DistanceOverride, false)
};

} // namespace norv::data
