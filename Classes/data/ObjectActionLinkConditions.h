#pragma once

#include "data/ObjectActionLinkConditionData.h"

namespace norv::data {

// What the conditions on another object have in common: the object is chosen by its group (ObjectType 0) or by its
// definition (1).
class ObjectActionLinkConditionTargetData : public ObjectActionLinkConditionData {
public:
    static FieldTable getFields();
    NORV_FIELD(int, ObjectType, 0)
    NORV_FIELD(int, ObjectGroup, 0) // -1: any
    NORV_FIELD(int, ObjectId, 0)    // -1: none; -2: the object itself; -3: any other

    bool readRest(const json::Value& own) override;
    bool readRest(void* context, void* object) override;
};

// Conditions that also look at the direction in which the other object is found.
class ObjectActionLinkConditionDirectionData : public ObjectActionLinkConditionTargetData {
public:
    static FieldTable getFields();
    NORV_FIELD(bool, OtherDirections, false)
    NORV_FIELD(bool, ObjectDirection, false)
    NORV_FIELD(int, DirectionBit, allDirections) // bit n for numpad direction n

    static constexpr int allDirections = 990;
    bool readRest(const json::Value& own) override;
    bool readRest(void* context, void* object) override;
};

class ObjectActionLinkConditionWallTouchedData : public ObjectActionLinkConditionData {
    NORV_SCRIPT_RECORD(ObjectActionLinkConditionWallTouchedData)
    NORV_FIELD(int, WallBit, 0)
    NORV_FIELD(bool, UseTileGroup, false)
    NORV_FIELD(int, TileGroup, 0)
};

class ObjectActionLinkConditionNoWallData : public ObjectActionLinkConditionData {
    NORV_TYPED_RECORD(ObjectActionLinkConditionNoWallData)
    NORV_FIELD(int, WallBit, 0)
};

class ObjectActionLinkConditionWallAheadData : public ObjectActionLinkConditionData {
    NORV_SCRIPT_RECORD(ObjectActionLinkConditionWallAheadData)
    NORV_FIELD(int, WallBit, 0)
    NORV_FIELD(bool, UseTileGroup, false)
    NORV_FIELD(int, TileGroup, 0)
};

class ObjectActionLinkConditionNoWallAheadData : public ObjectActionLinkConditionData {
    NORV_TYPED_RECORD(ObjectActionLinkConditionNoWallAheadData)
    NORV_FIELD(int, WallBit, 0)
};

class ObjectActionLinkConditionObjectWallTouchedData : public ObjectActionLinkConditionTargetData {
    NORV_SCRIPT_RECORD(ObjectActionLinkConditionObjectWallTouchedData)
    NORV_FIELD(int, WallBit, 0)
};

class ObjectActionLinkConditionAttackAreaTouchedData : public ObjectActionLinkConditionTargetData {
    NORV_SCRIPT_RECORD(ObjectActionLinkConditionAttackAreaTouchedData)
    enum EnumAttackAttribute : int { AnyAttribute, PresetAttribute, AttributeByValue };

    NORV_FIELD(int, WallBit, 0)
    NORV_FIELD(EnumAttackAttribute, AttributeType, {})
    NORV_FIELD(int, AttributePresetId, 0)
    NORV_FIELD(int, AttributeValue, 0)
    NORV_FIELD(bool, AttributeEqual, false)
};

class ObjectActionLinkConditionAttackAreaNearData : public ObjectActionLinkConditionDirectionData {
    NORV_SCRIPT_RECORD(ObjectActionLinkConditionAttackAreaNearData)
    enum EnumDistanceType : int { AnyDistance, AtLeast, AtMost };
    enum EnumAttackAttribute : int { AnyAttribute, PresetAttribute, AttributeByValue };

    NORV_FIELD(EnumDistanceType, DistanceType, {})
    NORV_FIELD(int, Distance, 0)
    NORV_FIELD(EnumAttackAttribute, AttributeType, {})
    NORV_FIELD(int, AttributePresetId, 0)
    NORV_FIELD(int, AttributeValue, 0)
    NORV_FIELD(int, AttributeEqual, 0)

    bool readRest(const json::Value& own) override;
    bool readRest(void* context, void* object) override;
};

class ObjectActionLinkConditionObjectNearData : public ObjectActionLinkConditionDirectionData {
    NORV_SCRIPT_RECORD(ObjectActionLinkConditionObjectNearData)
    NORV_FIELD(int, DistanceType, 0)
    NORV_FIELD(int, Distance, 0)
};

class ObjectActionLinkConditionObjectFacingEachOtherData : public ObjectActionLinkConditionTargetData {
    NORV_SCRIPT_RECORD(ObjectActionLinkConditionObjectFacingEachOtherData)
};

class ObjectActionLinkConditionObjectFacingData : public ObjectActionLinkConditionTargetData {
    NORV_SCRIPT_RECORD(ObjectActionLinkConditionObjectFacingData)
};

class ObjectActionLinkConditionObjectFoundData : public ObjectActionLinkConditionTargetData {
    NORV_SCRIPT_RECORD(ObjectActionLinkConditionObjectFoundData)
    NORV_FIELD(int, ViewportId, 0)
};

class ObjectActionLinkConditionObjectFacingDirectionData : public ObjectActionLinkConditionDirectionData {
    NORV_SCRIPT_RECORD(ObjectActionLinkConditionObjectFacingDirectionData)
};

class ObjectActionLinkConditionHpZeroData : public ObjectActionLinkConditionData {
    NORV_SCRIPT_RECORD(ObjectActionLinkConditionHpZeroData)
    NORV_FIELD(int, ObjectId, 0)
};

class ObjectActionLinkConditionCameraOutOfRangeData : public ObjectActionLinkConditionData {
    NORV_SCRIPT_RECORD(ObjectActionLinkConditionCameraOutOfRangeData)
    NORV_FIELD(int, ObjectId, 0)
    NORV_FIELD(bool, DistanceFlag, false)
    NORV_FIELD(int, Distance, 0)
};

class ObjectActionLinkConditionLockedData : public ObjectActionLinkConditionData {
    NORV_SCRIPT_RECORD(ObjectActionLinkConditionLockedData)
    NORV_FIELD(int, LockingObjectId, 0)
    NORV_FIELD(int, LockedObjectType, 0)
    NORV_FIELD(int, LockedObjectGroup, 0)
    NORV_FIELD(int, LockedObjectId, 0)

    bool readRest(void* context, void* object) override;
};

class ObjectActionLinkConditionProbabilityData : public ObjectActionLinkConditionData {
    NORV_SCRIPT_RECORD(ObjectActionLinkConditionProbabilityData)
    NORV_FIELD(double, Probability, 0)
};

class ObjectActionLinkConditionWaitTimeData : public ObjectActionLinkConditionData {
    NORV_TYPED_RECORD(ObjectActionLinkConditionWaitTimeData)
    NORV_FIELD(double, Time, 0)
};

class ObjectActionLinkConditionSwitchVariableChangedData : public ObjectActionLinkConditionData {
    NORV_SCRIPT_RECORD(ObjectActionLinkConditionSwitchVariableChangedData)
    NORV_FIELD(bool, Swtch, false)
    NORV_FIELD(int, SwitchObjectId, 0)
    NORV_FIELD(int, SwitchId, 0)
    NORV_FIELD(EnumQualifierType, SwitchQualifierId, {})
    NORV_FIELD(EnumSwitchCondition, SwitchCondition, {})
    NORV_FIELD(int, VariableObjectId, 0)
    NORV_FIELD(int, VariableId, 0)
    NORV_FIELD(EnumQualifierType, VariableQualifierId, {})
    NORV_FIELD(int, CompareVariableOperator, 0)
    NORV_FIELD(EnumVariableCompareValueType, CompareValueType, {})
    NORV_FIELD(double, CompareValue, 0)
    NORV_FIELD(int, CompareVariableObjectId, 0)
    NORV_FIELD(int, CompareVariableId, 0)
    NORV_FIELD(EnumQualifierType, CompareVariableQualifierId, {})
};

class ObjectActionLinkConditionAnimationFinishedData : public ObjectActionLinkConditionData {
    NORV_SCRIPT_RECORD(ObjectActionLinkConditionAnimationFinishedData)
};

class ObjectActionLinkConditionJumpTopData : public ObjectActionLinkConditionData {
    NORV_SCRIPT_RECORD(ObjectActionLinkConditionJumpTopData)
};

class ObjectActionLinkConditionObjectActionChangedData : public ObjectActionLinkConditionData {
    NORV_SCRIPT_RECORD(ObjectActionLinkConditionObjectActionChangedData)
    NORV_FIELD(int, ObjectId, 0)
    NORV_FIELD(int, ActionObjectId, -1)
    NORV_FIELD(int, ActionId, 0)
    NORV_FIELD(bool, OtherActions, false)
};

class ObjectActionLinkConditionSlopeTouchedData : public ObjectActionLinkConditionData {
    NORV_SCRIPT_RECORD(ObjectActionLinkConditionSlopeTouchedData)
    enum EnumDirectionType : int { SlopeBelow, SlopeAbove, SlopeOnEitherSide };
    enum EnumDownwardType : int {};

    NORV_FIELD(EnumDirectionType, DirectionType, {})
    NORV_FIELD(EnumDownwardType, DownwardType, {})
};

class ObjectActionLinkConditionBuriedInWallData : public ObjectActionLinkConditionData {
    NORV_SCRIPT_RECORD(ObjectActionLinkConditionBuriedInWallData)
    NORV_FIELD(int, ObjectId, 0)
};

class ObjectActionLinkConditionNoObjectWallTouchedData : public ObjectActionLinkConditionData {
    NORV_TYPED_RECORD(ObjectActionLinkConditionNoObjectWallTouchedData)
    NORV_FIELD(int, WallBit, 0)
    NORV_FIELD(int, ObjectType, 0)
    NORV_FIELD(int, ObjectTypeByType, 0)
    NORV_FIELD(int, ObjectId, 0)
};

class ObjectActionLinkConditionScriptData : public ObjectActionLinkConditionData {
    NORV_TYPED_RECORD(ObjectActionLinkConditionScriptData)
    NORV_TEXT(Script)

    bool readRest(const json::Value& own) override;
};

class ObjectActionLinkConditionObjectHitData : public ObjectActionLinkConditionTargetData {
    NORV_SCRIPT_RECORD(ObjectActionLinkConditionObjectHitData)
    NORV_FIELD(int, WallBit, 0)
};

class ObjectActionLinkConditionCustomData : public ObjectActionLinkConditionData {
    NORV_TYPED_RECORD(ObjectActionLinkConditionCustomData)
    NORV_FIELD(int, CustomId, -1)
    NORV_TEXT(ValueJson)
};

} // namespace norv::data
