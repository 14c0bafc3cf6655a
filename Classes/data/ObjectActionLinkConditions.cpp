#include "data/ObjectActionLinkConditions.h"

#include "data/Json.h"
#include "script/JsProperties.h"

namespace norv::data {

namespace {
using Target = ObjectActionLinkConditionTargetData;
constexpr Field targetFields[] = {
    field<&Target::mObjectType>("objectType", required),
    field<&Target::mObjectGroup>("objectGroup", required, -1),
    field<&Target::mObjectId>("objectId", required, -1),
};

using Direction = ObjectActionLinkConditionDirectionData;
constexpr Field directionFields[] = {
    field<&Direction::mOtherDirections>("otherDirections", required),
    field<&Direction::mObjectDirection>("objectDirection", required, true),
    field<&Direction::mDirectionBit>("directionBit", optional, Direction::allDirections),
};
} // namespace

FieldTable Target::getFields() { return targetFields; }
bool Target::readRest(const json::Value& own) { return readFields(this, targetFields, own); }
bool Target::readRest(void* context, void* object) {
    readScriptFields(this, targetFields, context, object);
    readOlderGroup(context, object, "objectGroup", "objectTypeByType:", &mObjectGroup); // the colon belongs to the name
    return true;
}

FieldTable Direction::getFields() { return directionFields; }
bool Direction::readRest(const json::Value& own) {
    readFields(this, directionFields, own);
    if (!json::has(own, "directionBit") && json::has(own, "direction")) { // older projects: a single direction
        const int direction = json::getInt(own, "direction");
        mDirectionBit = direction >= 1 && direction <= 9 ? 1 << direction : 0;
    }
    return Target::readRest(own);
}
bool Direction::readRest(void* context, void* object) {
    readScriptFields(this, directionFields, context, object);
    return Target::readRest(context, object);
}

FieldTable ObjectActionLinkConditionWallTouchedData::getFields() {
    static constexpr Field fields[] = {
        field<&Self::mWallBit>("wallBit", required),
        field<&Self::mUseTileGroup>("useTileGroup", required),
        field<&Self::mTileGroup>("tileGroup", required),
    };
    return fields;
}

FieldTable ObjectActionLinkConditionNoWallData::getFields() {
    static constexpr Field fields[] = {
        field<&Self::mWallBit>("wallBit", required),
    };
    return fields;
}

FieldTable ObjectActionLinkConditionWallAheadData::getFields() {
    static constexpr Field fields[] = {
        field<&Self::mWallBit>("wallBit", required),
        field<&Self::mUseTileGroup>("useTileGroup", required),
        field<&Self::mTileGroup>("tileGroup", required),
    };
    return fields;
}

FieldTable ObjectActionLinkConditionNoWallAheadData::getFields() {
    static constexpr Field fields[] = {
        field<&Self::mWallBit>("wallBit", required),
    };
    return fields;
}

FieldTable ObjectActionLinkConditionObjectWallTouchedData::getFields() {
    static constexpr Field fields[] = {
        field<&Self::mWallBit>("wallBit", required),
    };
    return fields;
}

FieldTable ObjectActionLinkConditionAttackAreaTouchedData::getFields() {
    static constexpr Field fields[] = {
        field<&Self::mWallBit>("wallBit", required),
        field<&Self::mAttributeType>("attributeType", required),
        field<&Self::mAttributePresetId>("attributePresetId", required, 1),
        field<&Self::mAttributeValue>("attributeValue", required),
        field<&Self::mAttributeEqual>("attributeEqual", required, true),
    };
    return fields;
}

FieldTable ObjectActionLinkConditionAttackAreaNearData::getFields() {
    static constexpr Field fields[] = {
        field<&Self::mDistanceType>("distanceType", required),
        field<&Self::mDistance>("distance", required),
        field<&Self::mAttributeType>("attributeType", required),
        field<&Self::mAttributePresetId>("attributePresetId", required, 1),
        field<&Self::mAttributeValue>("attributeValue", required),
    };
    return fields;
}

bool ObjectActionLinkConditionAttackAreaNearData::readRest(const json::Value& own) {
    mAttributeEqual = json::getBool(own, "attributeEqual");
    return ObjectActionLinkConditionDirectionData::readRest(own);
}
bool ObjectActionLinkConditionAttackAreaNearData::readRest(void* context, void* object) {
    bool equal = true;
    getJsBoolProperty(context, object, "attributeEqual", &equal);
    mAttributeEqual = equal;
    return ObjectActionLinkConditionDirectionData::readRest(context, object);
}

FieldTable ObjectActionLinkConditionObjectNearData::getFields() {
    static constexpr Field fields[] = {
        field<&Self::mDistanceType>("distanceType", required),
        field<&Self::mDistance>("distance", required),
    };
    return fields;
}

FieldTable ObjectActionLinkConditionObjectFacingEachOtherData::getFields() { return {}; }

FieldTable ObjectActionLinkConditionObjectFacingData::getFields() { return {}; }

FieldTable ObjectActionLinkConditionObjectFoundData::getFields() {
    static constexpr Field fields[] = {
        field<&Self::mViewportId>("viewportId", required, -1),
    };
    return fields;
}

FieldTable ObjectActionLinkConditionObjectFacingDirectionData::getFields() { return {}; }

FieldTable ObjectActionLinkConditionHpZeroData::getFields() {
    static constexpr Field fields[] = {
        field<&Self::mObjectId>("objectId", required, -2),
    };
    return fields;
}

FieldTable ObjectActionLinkConditionCameraOutOfRangeData::getFields() {
    static constexpr Field fields[] = {
        field<&Self::mObjectId>("objectId", required, -2),
        field<&Self::mDistanceFlag>("distanceFlag", required),
        field<&Self::mDistance>("distance", required),
    };
    return fields;
}

FieldTable ObjectActionLinkConditionLockedData::getFields() {
    static constexpr Field fields[] = {
        field<&Self::mLockingObjectId>("lockingObjectId", required, -1),
        field<&Self::mLockedObjectType>("lockedObjectType", required),
        field<&Self::mLockedObjectGroup>("lockedObjectGroup", required, -1),
        field<&Self::mLockedObjectId>("lockedObjectId", required, -1),
    };
    return fields;
}

bool ObjectActionLinkConditionLockedData::readRest(void* context, void* object) {
    readOlderGroup(context, object, "lockedObjectGroup", "lockedObjectTypeByType:", &mLockedObjectGroup);
    return true;
}

FieldTable ObjectActionLinkConditionProbabilityData::getFields() {
    static constexpr Field fields[] = {
        field<&Self::mProbability>("probability", required),
    };
    return fields;
}

FieldTable ObjectActionLinkConditionWaitTimeData::getFields() {
    static constexpr Field fields[] = {
        field<&Self::mTime>("time", required),
    };
    return fields;
}

FieldTable ObjectActionLinkConditionSwitchVariableChangedData::getFields() {
    static constexpr Field fields[] = {
        field<&Self::mSwtch>("swtch", required, true),
        field<&Self::mSwitchObjectId>("switchObjectId", required, -1),
        field<&Self::mSwitchId>("switchId", required, -1),
        field<&Self::mSwitchQualifierId>("switchQualifierId", required, -1),
        field<&Self::mSwitchCondition>("switchCondition", required),
        field<&Self::mVariableObjectId>("variableObjectId", required, -1),
        field<&Self::mVariableId>("variableId", required, -1),
        field<&Self::mVariableQualifierId>("variableQualifierId", required, -1),
        field<&Self::mCompareVariableOperator>("compareVariableOperator", required),
        field<&Self::mCompareValueType>("compareValueType", required),
        field<&Self::mCompareValue>("compareValue", required),
        field<&Self::mCompareVariableObjectId>("compareVariableObjectId", required, -1),
        field<&Self::mCompareVariableId>("compareVariableId", required, -1),
        field<&Self::mCompareVariableQualifierId>("compareVariableQualifierId", required, -1),
    };
    return fields;
}

FieldTable ObjectActionLinkConditionAnimationFinishedData::getFields() { return {}; }

FieldTable ObjectActionLinkConditionJumpTopData::getFields() { return {}; }

FieldTable ObjectActionLinkConditionObjectActionChangedData::getFields() {
    static constexpr Field fields[] = {
        field<&Self::mObjectId>("objectId", required, -1),
        field<&Self::mActionObjectId>("actionObjectId", optional, -1),
        field<&Self::mActionId>("actionId", required, -1),
        field<&Self::mOtherActions>("otherActions", required),
    };
    return fields;
}

FieldTable ObjectActionLinkConditionSlopeTouchedData::getFields() {
    static constexpr Field fields[] = {
        field<&Self::mDirectionType>("directionType", required),
        field<&Self::mDownwardType>("downwardType", required),
    };
    return fields;
}

FieldTable ObjectActionLinkConditionBuriedInWallData::getFields() {
    static constexpr Field fields[] = {
        field<&Self::mObjectId>("objectId", required, -2),
    };
    return fields;
}

FieldTable ObjectActionLinkConditionNoObjectWallTouchedData::getFields() {
    static constexpr Field fields[] = {
        field<&Self::mWallBit>("wallBit", required),
        field<&Self::mObjectType>("objectType", required),
        field<&Self::mObjectTypeByType>("objectTypeByType", required),
        field<&Self::mObjectId>("objectId", required),
    };
    return fields;
}

FieldTable ObjectActionLinkConditionScriptData::getFields() { return {}; }

bool ObjectActionLinkConditionScriptData::readRest(const json::Value& own) {
    setScript(json::getScript(own, "script"));
    return true;
}

FieldTable ObjectActionLinkConditionObjectHitData::getFields() {
    static constexpr Field fields[] = {
        field<&Self::mWallBit>("wallBit", required),
    };
    return fields;
}

FieldTable ObjectActionLinkConditionCustomData::getFields() {
    static constexpr Field fields[] = {
        field<&Self::mCustomId>("customId", required),
        field<&Self::mValueJson>("valueJson", required),
    };
    return fields;
}

} // namespace norv::data
