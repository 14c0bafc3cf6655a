#pragma once

#include "data/RecordFields.h"

// Bodies, joints and force fields that the author placed in a scene or on an object. Unlike other records they don't
// exist without all their members: create() then gives null.
//
// Joints and fields are tied to other parts by a part's id, the id of a piece of that part (of a rope, say) and a point
// on the piece. Switches are named by id, object and qualifier.
namespace norv::data {

class PhysicsPartData : public cocos2d::Ref {
public:
    enum EnumPhysicsType : int { Disk, Rectangle, Pin, Rope, Spring, Axis, Explosion, Force };

    static PhysicsPartData* create(const json::Value& json) { return createRecord<PhysicsPartData>(json); }
    virtual bool init(const json::Value& json);
    static FieldTable getFields();

    NORV_FIELD(int, Id, 0)
    NORV_FIELD(bool, PartType, false)
    NORV_FIELD(int, LayerIndex, 0) // from 0
    NORV_REF(cocos2d::__String, Name)
    NORV_FIELD(int, Priority, 0) // the part's key on an object instance
    NORV_FIELD(int, DispPriority, 0)
    NORV_FIELD(EnumPhysicsType, Type, Disk)
    NORV_REF(cocos2d::Ref, PhysicsData) // the record of the type; null when it can't be read
};

// How a body or joint looks.
class PhysicsBaseData : public cocos2d::Ref {
public:
    static constexpr int NO_CONNECT_SUB_ID = -1;

    static PhysicsBaseData* create(const json::Value& json) { return createRecord<PhysicsBaseData>(json); }
    virtual bool init(const json::Value& json);
    static FieldTable getFields();

    NORV_FIELD(bool, Coloring, false)
    NORV_FIELD(int, ColorA, 0)
    NORV_FIELD(int, ColorR, 0)
    NORV_FIELD(int, ColorG, 0)
    NORV_FIELD(int, ColorB, 0)
    NORV_FIELD(int, ImageId, 0)
    NORV_FIELD(int, PlacementType, 0)
    NORV_FIELD(int, PlacementX, 0)
    NORV_FIELD(int, PlacementY, 0)
    NORV_FIELD(double, Scaling, 0)
    NORV_REF(cocos2d::__Array, NonCollisionGroup) // __Integer
    NORV_FIELD(bool, Invisible, false)
};

class PhysicsDiskData : public PhysicsBaseData {
public:
    static PhysicsDiskData* create(const json::Value& json) { return createRecord<PhysicsDiskData>(json); }
    bool init(const json::Value& json) override;
    static FieldTable getFields();

    NORV_FIELD(double, X, 0)
    NORV_FIELD(double, Y, 0)
    NORV_FIELD(double, Width, 0)
    NORV_FIELD(double, Height, 0)
    NORV_FIELD(double, Rotation, 0)
    NORV_FIELD(double, Density, 0)
    NORV_FIELD(double, Mass, 0)
    NORV_FIELD(double, Friction, 0)
    NORV_FIELD(double, Repulsion, 0)
};

class PhysicsRectangleData : public PhysicsDiskData {
public:
    static PhysicsRectangleData* create(const json::Value& json) { return createRecord<PhysicsRectangleData>(json); }
};

class PhysicsPinData : public PhysicsBaseData {
public:
    static PhysicsPinData* create(const json::Value& json) { return createRecord<PhysicsPinData>(json); }
    bool init(const json::Value& json) override;
    static FieldTable getFields();

    NORV_FIELD(double, Width, 0)
    NORV_FIELD(double, Height, 0)
    NORV_FIELD(int, UpperId, 0)
    NORV_FIELD(int, UpperSubId, NO_CONNECT_SUB_ID)
    NORV_FIELD(int, UpperX, 0)
    NORV_FIELD(int, UpperY, 0)
    NORV_FIELD(int, LowerId, 0)
    NORV_FIELD(int, LowerSubId, NO_CONNECT_SUB_ID)
    NORV_FIELD(int, LowerX, 0)
    NORV_FIELD(int, LowerY, 0)
};

// A part that holds two others together, one at each end.
class PhysicsLinkData : public PhysicsBaseData {
public:
    bool init(const json::Value& json) override;
    static FieldTable getFields();

    NORV_FIELD(double, Width, 0)
    NORV_FIELD(int, ConnectId1, 0)
    NORV_FIELD(int, ConnectSubId1, NO_CONNECT_SUB_ID)
    NORV_FIELD(int, ConnectX1, 0)
    NORV_FIELD(int, ConnectY1, 0)
    NORV_FIELD(int, ConnectId2, 0)
    NORV_FIELD(int, ConnectSubId2, NO_CONNECT_SUB_ID)
    NORV_FIELD(int, ConnectX2, 0)
    NORV_FIELD(int, ConnectY2, 0)
};

class PhysicsRopeData : public PhysicsLinkData {
public:
    enum : int { POINT_X, POINT_Y }; // places in each point of the list

    static PhysicsRopeData* create(const json::Value& json) { return createRecord<PhysicsRopeData>(json); }
    bool init(const json::Value& json) override;
    static FieldTable getFields();

    NORV_FIELD(double, Length, 0)
    NORV_REF(cocos2d::__Array, PointList) // each point an __Array of two __Double
};

class PhysicsSpringData : public PhysicsLinkData {
public:
    static PhysicsSpringData* create(const json::Value& json) { return createRecord<PhysicsSpringData>(json); }
    bool init(const json::Value& json) override;
    static FieldTable getFields();

    NORV_FIELD(bool, FixConnectAngle1, false)
    NORV_FIELD(bool, FixConnectAngle2, false)
    NORV_FIELD(double, SpringConstant, 0)
    NORV_FIELD(double, DampingCoefficient, 0)
    NORV_FIELD(double, NaturalLength, 0)
};

// A driven pin. Switches and keys turn it to either side and brake it.
class PhysicsAxisData : public PhysicsPinData {
public:
    static PhysicsAxisData* create(const json::Value& json) { return createRecord<PhysicsAxisData>(json); }
    bool init(const json::Value& json) override;
    static FieldTable getFields();

    NORV_FIELD(bool, AddRightRotation, false)
    NORV_FIELD(bool, ReverseDirection, false)
    NORV_FIELD(bool, AddBrakeFunction, false)
    NORV_FIELD(bool, EnableBySwitch, false)
    NORV_FIELD(double, Rpm, 0)
    NORV_FIELD(double, Torque, 0)
    NORV_FIELD(double, DampingRatio, 0)
    NORV_FIELD(int, RightRotationSwitchId, 0)
    NORV_FIELD(int, RightRotationSwitchObjectId, 0)
    NORV_FIELD(int, RightRotationSwitchQualifierId, 0)
    NORV_FIELD(int, LeftRotationSwitchId, 0)
    NORV_FIELD(int, LeftRotationSwitchObjectId, 0)
    NORV_FIELD(int, LeftRotationSwitchQualifierId, 0)
    NORV_FIELD(int, BrakeSwitchId, 0)
    NORV_FIELD(int, BrakeSwitchObjectId, 0)
    NORV_FIELD(int, BrakeSwitchQualifierId, 0)
    NORV_FIELD(bool, UseVerificationKey, false)
    NORV_FIELD(int, RightRotationKeyId, 0)
    NORV_FIELD(int, LeftRotationKeyId, 0)
    NORV_FIELD(int, BrakeKeyId, 0)
};

// Where a force field acts: a fan or a band.
class PhysicsForceBaseData : public cocos2d::Ref {
public:
    static constexpr int NO_CONNECT_SUB_ID = -1;

    static PhysicsForceBaseData* create(const json::Value& json) { return createRecord<PhysicsForceBaseData>(json); }
    virtual bool init(const json::Value& json);
    static FieldTable getFields();

    NORV_FIELD(bool, RotateAccordingToConnectedObject, false)
    NORV_FIELD(bool, LimitDirectionRange, false)
    NORV_FIELD(bool, EnableBySwitch, false)
    NORV_FIELD(double, Strength, 0)
    NORV_FIELD(double, Direction, 0)
    NORV_FIELD(int, RangeType, 0)
    NORV_FIELD(double, FanAngle, 0)
    NORV_FIELD(double, BandWidth, 0)
    NORV_FIELD(int, ConnectId, 0)
    NORV_FIELD(int, ConnectSubId, NO_CONNECT_SUB_ID)
    NORV_FIELD(int, ConnectX, 0)
    NORV_FIELD(int, ConnectY, 0)
    NORV_FIELD(bool, UseVerificationKey, false)
};

class PhysicsExplosionData : public PhysicsForceBaseData {
public:
    static PhysicsExplosionData* create(const json::Value& json) { return createRecord<PhysicsExplosionData>(json); }
    bool init(const json::Value& json) override;
    static FieldTable getFields();

    NORV_FIELD(int, Duration300, 0)
    NORV_FIELD(double, EffectiveDistance, 0)
    NORV_FIELD(bool, EffectiveInfinite, false)
    NORV_FIELD(int, SwitchId, 0)
    NORV_FIELD(int, SwitchObjectId, 0)
    NORV_FIELD(int, SwitchQualifierId, 0)
    NORV_FIELD(int, KeyId, 0)
};

// Attraction or repulsion.
class PhysicsForceData : public PhysicsForceBaseData {
public:
    static PhysicsForceData* create(const json::Value& json) { return createRecord<PhysicsForceData>(json); }
    bool init(const json::Value& json) override;
    static FieldTable getFields();

    NORV_FIELD(bool, AttractiveForce, false)
    NORV_FIELD(bool, ConstantForce, false)
    NORV_FIELD(double, Distance, 0)
    NORV_FIELD(bool, Infinite, false)
    NORV_FIELD(int, AttractiveForceSwitchId, 0)
    NORV_FIELD(int, AttractiveForceSwitchObjectId, 0)
    NORV_FIELD(int, AttractiveForceSwitchQualifierId, 0)
    NORV_FIELD(int, RepulsiveForceSwitchId, 0)
    NORV_FIELD(int, RepulsiveForceSwitchObjectId, 0)
    NORV_FIELD(int, RepulsiveForceSwitchQualifierId, 0)
    NORV_FIELD(int, AttractiveForceKeyId, 0)
    NORV_FIELD(int, RepulsiveForceKeyId, 0)
};

} // namespace norv::data
