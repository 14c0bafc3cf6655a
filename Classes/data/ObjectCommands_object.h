#pragma once

#include "data/ObjectCommandData.h"

// Commands that create, replace, lock, remove or set up objects.
namespace norv::data {

class ObjectCommandObjectLockData : public ObjectCommandData {
    NORV_SCRIPT_RECORD(ObjectCommandObjectLockData)
    enum EnumUseSwitchVariable : int { UseSwitch, UseVariable, UseNeither };

    NORV_FIELD(bool, LockTouchedObject, false)
    NORV_FIELD(bool, LockViewportLightObject, false)
    NORV_FIELD(bool, LockObjectOnScreen, false)
    NORV_FIELD(bool, LockObjectTouchedByThisObjectAttack, false)
    NORV_FIELD(int, ObjectType, 0)
    NORV_FIELD(int, ObjectGroup, 0)
    NORV_FIELD(int, ObjectId, 0)
    NORV_FIELD(EnumUseSwitchVariable, UseType, {})
    NORV_FIELD(int, SwitchId, 0)
    NORV_FIELD(EnumSwitchCondition, SwitchCondition, {})
    NORV_FIELD(int, VariableId, 0)
    NORV_FIELD(int, CompareVariableOperator, 0)
    NORV_FIELD(EnumVariableCompareValueType, CompareValueType, {})
    NORV_FIELD(double, CompareValue, 0)
    NORV_FIELD(int, CompareVariableObjectId, 0)
    NORV_FIELD(int, CompareVariableId, 0)
    NORV_FIELD(EnumQualifierType, CompareVariableQualifierId, {})

    bool readRest(void* context, void* object) override;
};

class ObjectCommandObjectCreateData : public ObjectCommandData {
    NORV_SCRIPT_RECORD(ObjectCommandObjectCreateData)
    enum EnumCreatePosition : int { AtThisObject, AtLockedObjects };

    NORV_FIELD(int, ObjectId, 0)
    NORV_FIELD(int, ActionId, -1)
    NORV_FIELD(EnumCreatePosition, CreatePosition, {})
    NORV_FIELD(bool, UseConnect, false)
    NORV_FIELD(int, ConnectId, 0)
    NORV_FIELD(int, AdjustX, 0)
    NORV_FIELD(int, AdjustY, 0)
    NORV_FIELD(double, Probability, 0)
    NORV_FIELD(bool, ChildObject, false)
    NORV_FIELD(bool, UseRotation, false)
    NORV_FIELD(bool, LowerPriority, false)
    NORV_FIELD(bool, GridMagnet, false)

    // --- only for plug-ins: no part of the program calls these ---
    static ObjectCommandObjectCreateData* createForScript(); // not in the pool: the caller owns the one reference
};

class ObjectCommandObjectChangeData : public ObjectCommandData {
    NORV_SCRIPT_RECORD(ObjectCommandObjectChangeData)
    NORV_FIELD(int, ObjectId, 0)
    NORV_FIELD(int, ActionId, -1)
    NORV_FIELD(int, CreatePosition, 0)
    NORV_FIELD(bool, UseConnect, false)
    NORV_FIELD(int, ConnectId, 0)
    NORV_FIELD(int, AdjustX, 0)
    NORV_FIELD(int, AdjustY, 0)
    NORV_FIELD(double, Probability, 0)
    NORV_FIELD(bool, TakeOverSwitches, false)
    NORV_FIELD(bool, TakeOverVariables, false)
    NORV_FIELD(bool, TakeOverParentChild, false)
};

class ObjectCommandParentChildChangeData : public ObjectCommandData {
    NORV_TYPED_RECORD(ObjectCommandParentChildChangeData)
    NORV_FIELD(int, Relation, 0)
    NORV_FIELD(int, TargettingType, 0)
    NORV_FIELD(int, TargetObjectId, 0)
    NORV_FIELD(bool, IgnorePlayerObject, false)
    NORV_FIELD(bool, IgnoreEnemyObject, false)
    NORV_FIELD(bool, ChangeTimingPosition, false)
    NORV_FIELD(int, ConnectId, 0)
    NORV_FIELD(int, AdjustX, 0)
    NORV_FIELD(int, AdjustY, 0)
};

class ObjectCommandLayerMoveData : public ObjectCommandData {
    NORV_SCRIPT_RECORD(ObjectCommandLayerMoveData)
    NORV_FIELD(int, LayerIndex, 0)
};

class ObjectCommandAttackSettingData : public ObjectCommandData {
    NORV_SCRIPT_RECORD(ObjectCommandAttackSettingData)
    NORV_FIELD(double, AttackChange, 0)
    NORV_FIELD(bool, HitObjectFlag, false)
    NORV_FIELD(int, ObjectGroupBit, 0)
    NORV_FIELD(bool, HitTileFlag, false)
    NORV_FIELD(int, TileGroupBit, 0)
    NORV_FIELD(int, AttributeType, 0)
    NORV_FIELD(int, AttributePresetId, 0)
    NORV_FIELD(int, AttributeValue, 0)

    bool readRest(void* context, void* object) override;
};

class ObjectCommandBulletFireData : public ObjectCommandData {
    NORV_SCRIPT_RECORD(ObjectCommandBulletFireData)
    NORV_FIELD(int, BulletId, 0)
    NORV_FIELD(int, ConnectId, 0)
};

class ObjectCommandDisappearData : public ObjectCommandData {
    NORV_SCRIPT_RECORD(ObjectCommandDisappearData)
};

class ObjectCommandDisappearObjectRecoverData : public ObjectCommandData {
    NORV_SCRIPT_RECORD(ObjectCommandDisappearObjectRecoverData)
    NORV_FIELD(int, ObjectId, -1)
};

class ObjectCommandDisableData : public ObjectCommandData {
    NORV_SCRIPT_RECORD(ObjectCommandDisableData)
};

class ObjectCommandDisableObjectEnableData : public ObjectCommandData {
    NORV_SCRIPT_RECORD(ObjectCommandDisableObjectEnableData)
    NORV_FIELD(int, ObjectId, -1)
};

class ObjectCommandActionExecData : public ObjectCommandData {
    NORV_SCRIPT_RECORD(ObjectCommandActionExecData)
    NORV_FIELD(int, ObjectId, 0)
    NORV_FIELD(EnumQualifierType, QualifierId, {})
    NORV_FIELD(int, ActionId, 0)
};

class ObjectCommandObjectUnlockData : public ObjectCommandData {
    NORV_SCRIPT_RECORD(ObjectCommandObjectUnlockData)
    NORV_FIELD(int, ObjectType, 0)
    NORV_FIELD(int, ObjectGroup, 0)
    NORV_FIELD(int, ObjectId, 0)
};

class ObjectCommandResourceSetChangeData : public ObjectCommandData {
    NORV_SCRIPT_RECORD(ObjectCommandResourceSetChangeData)
    NORV_FIELD(int, ObjectId, 0)
    NORV_FIELD(EnumQualifierType, QualifierId, {})
    NORV_FIELD(int, ResourceSetId, 0)
};

} // namespace norv::data
