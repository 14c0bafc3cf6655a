#include "data/ObjectCommands_object.h"

#include "script/JsProperties.h"

namespace norv::data {

FieldTable ObjectCommandObjectLockData::getFields() {
    static constexpr Field fields[] = {
        field<&Self::mLockTouchedObject>("lockTouchedObject", required),
        field<&Self::mLockViewportLightObject>("lockViewportLightObject", required),
        field<&Self::mLockObjectOnScreen>("lockObjectOnScreen", required),
        field<&Self::mLockObjectTouchedByThisObjectAttack>("lockObjectTouchedByThisObjectAttack", optional),
        field<&Self::mObjectType>("objectType", required),
        field<&Self::mObjectGroup>("objectGroup", required, -1),
        field<&Self::mObjectId>("objectId", required, -1),
        field<&Self::mUseType>("useType", required, 2),
        field<&Self::mSwitchId>("switchId", required, -1),
        field<&Self::mSwitchCondition>("switchCondition", required),
        field<&Self::mVariableId>("variableId", required, -1),
        field<&Self::mCompareVariableOperator>("compareVariableOperator", required, 2),
        field<&Self::mCompareValueType>("compareValueType", required),
        field<&Self::mCompareValue>("compareValue", required),
        field<&Self::mCompareVariableObjectId>("compareVariableObjectId", required, -1),
        field<&Self::mCompareVariableId>("compareVariableId", required, -1),
        field<&Self::mCompareVariableQualifierId>("compareVariableQualifierId", required, -1),
    };
    return fields;
}

bool ObjectCommandObjectLockData::readRest(void* context, void* object) {
    readOlderGroup(context, object, "objectGroup", "objectTypeByType", &mObjectGroup);
    return true;
}

FieldTable ObjectCommandObjectCreateData::getFields() {
    static constexpr Field fields[] = {
        field<&Self::mObjectId>("objectId", required, -1),
        field<&Self::mActionId>("actionId", optional, -1),
        field<&Self::mCreatePosition>("createPosition", required),
        field<&Self::mUseConnect>("useConnect", required),
        field<&Self::mConnectId>("connectId", required, -1),
        field<&Self::mAdjustX>("adjustX", required),
        field<&Self::mAdjustY>("adjustY", required),
        field<&Self::mProbability>("probability", required, 100),
        field<&Self::mChildObject>("childObject", required),
        field<&Self::mUseRotation>("useRotation", required),
        field<&Self::mLowerPriority>("lowerPriority", required),
        field<&Self::mGridMagnet>("gridMagnet", required),
    };
    return fields;
}

ObjectCommandObjectCreateData* ObjectCommandObjectCreateData::createForScript() {
    return new ObjectCommandObjectCreateData;
}

FieldTable ObjectCommandObjectChangeData::getFields() {
    static constexpr Field fields[] = {
        field<&Self::mObjectId>("objectId", required, -1),
        field<&Self::mActionId>("actionId", optional, -1),
        field<&Self::mCreatePosition>("createPosition", required),
        field<&Self::mUseConnect>("useConnect", required),
        field<&Self::mConnectId>("connectId", required, -1),
        field<&Self::mAdjustX>("adjustX", required),
        field<&Self::mAdjustY>("adjustY", required),
        field<&Self::mProbability>("probability", required, 100),
        field<&Self::mTakeOverSwitches>("takeOverSwitches", required, true),
        field<&Self::mTakeOverVariables>("takeOverVariables", required, true),
        field<&Self::mTakeOverParentChild>("takeOverParentChild", required, true),
    };
    return fields;
}

FieldTable ObjectCommandParentChildChangeData::getFields() {
    static constexpr Field fields[] = {
        field<&Self::mRelation>("relation", required),
        field<&Self::mTargettingType>("targettingType", required),
        field<&Self::mTargetObjectId>("targetObjectId", required),
        field<&Self::mIgnorePlayerObject>("ignorePlayerObject", required),
        field<&Self::mIgnoreEnemyObject>("ignoreEnemyObject", required),
        field<&Self::mChangeTimingPosition>("changeTimingPosition", required),
        field<&Self::mConnectId>("connectId", required),
        field<&Self::mAdjustX>("adjustX", required),
        field<&Self::mAdjustY>("adjustY", required),
    };
    return fields;
}

FieldTable ObjectCommandLayerMoveData::getFields() {
    static constexpr Field fields[] = {
        field<&Self::mLayerIndex>("layerIndex", required, -1),
    };
    return fields;
}

FieldTable ObjectCommandAttackSettingData::getFields() {
    static constexpr Field fields[] = {
        field<&Self::mAttackChange>("attackChange", required, 100),
        field<&Self::mHitObjectFlag>("hitObjectFlag", required),
        field<&Self::mObjectGroupBit>("objectGroupBit", required),
        field<&Self::mHitTileFlag>("hitTileFlag", required),
        field<&Self::mTileGroupBit>("tileGroupBit", required),
        field<&Self::mAttributeType>("attributeType", required),
        field<&Self::mAttributePresetId>("attributePresetId", required, 1),
        field<&Self::mAttributeValue>("attributeValue", required),
    };
    return fields;
}

// Older scripts name what is NOT hit: a flag that is present and false means that the attack does hit.
bool ObjectCommandAttackSettingData::readRest(void* context, void* object) {
    if (!hasJsProperty(context, object, "objectGroupBit")) {
        mObjectGroupBit = getOlderGroupBits(context, object, {"playerAttackArea", "enemyAttackArea", false});
        if (!hasJsProperty(context, object, "hitObjectFlag")) mHitObjectFlag = mObjectGroupBit != 0;
    }
    if (!hasJsProperty(context, object, "tileGroupBit")) {
        bool tileAttackArea = true;
        getJsBoolProperty(context, object, "tileAttackArea:", &tileAttackArea); // the colon belongs to the name
        mTileGroupBit = tileAttackArea ? 0 : 1;
        if (!hasJsProperty(context, object, "hitTileFlag")) mHitTileFlag = !tileAttackArea;
    }
    return true;
}

FieldTable ObjectCommandBulletFireData::getFields() {
    static constexpr Field fields[] = {
        field<&Self::mBulletId>("bulletId", required, -1),
        field<&Self::mConnectId>("connectId", required, -1),
    };
    return fields;
}

FieldTable ObjectCommandDisappearData::getFields() { return {}; }

FieldTable ObjectCommandDisappearObjectRecoverData::getFields() {
    static constexpr Field fields[] = {
        field<&Self::mObjectId>("objectId", optional, -1),
    };
    return fields;
}

FieldTable ObjectCommandDisableData::getFields() { return {}; }

FieldTable ObjectCommandDisableObjectEnableData::getFields() {
    static constexpr Field fields[] = {
        field<&Self::mObjectId>("objectId", optional, -1),
    };
    return fields;
}

FieldTable ObjectCommandActionExecData::getFields() {
    static constexpr Field fields[] = {
        field<&Self::mObjectId>("objectId", required, -1),
        field<&Self::mQualifierId>("qualifierId", required, -1),
        field<&Self::mActionId>("actionId", required, -1),
    };
    return fields;
}

FieldTable ObjectCommandObjectUnlockData::getFields() {
    static constexpr Field fields[] = {
        field<&Self::mObjectType>("objectType", required),
        field<&Self::mObjectGroup>("objectGroup", required, -1),
        field<&Self::mObjectId>("objectId", required, -1),
    };
    return fields;
}

FieldTable ObjectCommandResourceSetChangeData::getFields() {
    static constexpr Field fields[] = {
        field<&Self::mObjectId>("objectId", required, -1),
        field<&Self::mQualifierId>("qualifierId", required, -1),
        field<&Self::mResourceSetId>("resourceSetId", required, -1),
    };
    return fields;
}

} // namespace norv::data
