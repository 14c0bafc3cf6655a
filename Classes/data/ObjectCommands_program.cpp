#include "data/ObjectCommands_program.h"

#include "data/RecordLists.h"
#include "script/JsProperties.h"

namespace norv::data {

FieldTable ObjectCommandSwitchVariableChangeData::getFields() {
    static constexpr Field fields[] = {
        field<&Self::mSwtch>("swtch", required, true),
        field<&Self::mSwitchObjectId>("switchObjectId", required, -1),
        field<&Self::mSwitchId>("switchId", required, -1),
        field<&Self::mSwitchQualifierId>("switchQualifierId", required, -1),
        field<&Self::mSwitchValue>("switchValue", required),
        field<&Self::mVariableObjectId>("variableObjectId", required, -1),
        field<&Self::mVariableId>("variableId", required, -1),
        field<&Self::mVariableQualifierId>("variableQualifierId", required, -1),
        field<&Self::mVariableAssignOperator>("variableAssignOperator", required),
        field<&Self::mVariableAssignValueType>("variableAssignValueType", required),
        field<&Self::mAssignValue>("assignValue", required),
        field<&Self::mAssignVariableObjectId>("assignVariableObjectId", required, -1),
        field<&Self::mAssignVariableId>("assignVariableId", required, -1),
        field<&Self::mAssignVariableQualifierId>("assignVariableQualifierId", required, -1),
        field<&Self::mRandomMin>("randomMin", required),
        field<&Self::mRandomMax>("randomMax", required, 100),
    };
    return fields;
}

bool ObjectCommandSwitchVariableChangeData::readRest(const json::Value& own) {
    setAssignScript(json::getScript(own, "assignScript"));
    return true;
}
bool ObjectCommandSwitchVariableChangeData::readRest(void* context, void* object) {
    cocos2d::__String* script = json::emptyText();
    getJsAssignScript(context, object, &script);
    setAssignScript(script);
    return true;
}

FieldTable ObjectCommandSwitchVariableResetData::getFields() { return {}; }

bool ObjectCommandSwitchVariableResetData::readRest(const json::Value& own) {
    setSwitchVariableResetList(readArray<SwitchVariableData>(own));
    return true;
}
bool ObjectCommandSwitchVariableResetData::readRest(void* context, void* object) {
    setSwitchVariableResetList(cocos2d::__Array::create());
    return useJsElements(context, object, [&](void* element) {
        mSwitchVariableResetList->addObject(SwitchVariableData::create(context, element));
    });
}

namespace {
using Entry = ObjectCommandSwitchVariableResetData::SwitchVariableData;
constexpr Field entryFields[] = {
    field<&Entry::mSwtch>("swtch", required, true),
    field<&Entry::mObjectId>("objectId", required, -1),
    field<&Entry::mItemId>("itemId", required, -1),
};
} // namespace

FieldTable Entry::getFields() { return entryFields; }
bool Entry::init(const json::Value& json) { return readFields(this, entryFields, json); }
bool Entry::init(void* context, void* object) { return readScriptFields(this, entryFields, context, object); }

FieldTable ObjectCommandWaitData::getFields() {
    static constexpr Field fields[] = {
        field<&Self::mDuration300>("duration300", required),
        field<&Self::mStopGame>("stopGame", required),
    };
    return fields;
}

FieldTable ObjectCommandTimerData::getFields() {
    static constexpr Field fields[] = {
        field<&Self::mStart>("start", required, true),
        field<&Self::mTimerVariableObjectId>("timerVariableObjectId", required, -1),
        field<&Self::mTimerVariableQualifierId>("timerVariableQualifierId", optional, -1),
        field<&Self::mTimerVariableId>("timerVariableId", required, -1),
        field<&Self::mCountUp>("countUp", required, true),
        field<&Self::mSecondType>("secondType", required),
        field<&Self::mSecond300>("second300", required, 300),
        field<&Self::mSecondVariableObjectId>("secondVariableObjectId", required, -1),
        field<&Self::mSecondVariableQualifierId>("secondVariableQualifierId", optional, -1),
        field<&Self::mSecondVariableId>("secondVariableId", required, -1),
    };
    return fields;
}

FieldTable ObjectCommandScriptEvaluate::getFields() { return {}; }

bool ObjectCommandScriptEvaluate::readRest(const json::Value& own) {
    setScript(json::getScript(own, "script"));
    return true;
}

FieldTable ObjectCommandFileLoadData::getFields() {
    static constexpr Field fields[] = {
        field<&Self::mProjectCommonVariables>("projectCommonVariables", optional),
        field<&Self::mProjectCommonSwitches>("projectCommonSwitches", optional),
        field<&Self::mSceneAtTimeOfSave>("sceneAtTimeOfSave", optional),
        field<&Self::mObjectsStatesInSceneAtTimeOfSave>("objectsStatesInSceneAtTimeOfSave", optional),
        field<&Self::mEffectType>("effectType", optional, -1),
        field<&Self::mDuration300>("duration300", optional, 300),
    };
    return fields;
}

bool ObjectCommandFileLoadData::readRest(const json::Value&) {
    if (mEffectType == -1) mDuration300 = 300;
    return true;
}
bool ObjectCommandFileLoadData::readRest(void*, void*) { return readRest(json::Value()); }

FieldTable ObjectCommandDatabaseReflectData::getFields() {
    static constexpr Field fields[] = {
        field<&Self::mObjectId>("objectId", required, -1),
        field<&Self::mDatabaseId>("databaseId", required, -1),
        field<&Self::mFromObject>("fromObject", optional),
        field<&Self::mFromRow>("fromRow", optional),
        field<&Self::mColumnIndex>("columnIndex", required, -1),
        field<&Self::mRowIndex>("rowIndex", required, -1),
        field<&Self::mRowIndexFromName>("rowIndexFromName", optional),
        field<&Self::mColumnIndexFromName>("columnIndexFromName", optional),
        field<&Self::mRowNumberFromValue>("rowNumberFromValue", optional),
        field<&Self::mColumnNumberFromValue>("columnNumberFromValue", optional),
        field<&Self::mRowVariableObjectId>("rowVariableObjectId", required, -1),
        field<&Self::mRowVariableId>("rowVariableId", required, -1),
        field<&Self::mRowVariableQualifierId>("rowVariableQualifierId", required, -1),
        field<&Self::mColumnVariableObjectId>("columnVariableObjectId", required, -1),
        field<&Self::mColumnVariableId>("columnVariableId", required, -1),
        field<&Self::mColumnVariableQualifierId>("columnVariableQualifierId", required, -1),
        field<&Self::mReflectObjectId>("reflectObjectId", required, -1),
        field<&Self::mReflectVariableId>("reflectVariableId", required, -1),
        field<&Self::mReflectQualifierId>("reflectQualifierId", required, -1),
        field<&Self::mReflectVariableAssignOperator>("reflectVariableAssignOperator", required),
    };
    return fields;
}

FieldTable ObjectCommandkNXVibrateControlData::getFields() {
    static constexpr Field fields[] = {
        field<&Self::mVibrationPattern>("vibrationPattern", required),
    };
    return fields;
}

FieldTable ObjectCommandNXShowControllerAppletData::getFields() {
    static constexpr Field fields[] = {
        field<&Self::mPlayerCount>("playerCount", required, 4),
    };
    return fields;
}

FieldTable ObjectCommandCustomData::getFields() {
    static constexpr Field fields[] = {
        field<&Self::mCustomId>("customId", required),
        field<&Self::mValueJson>("valueJson", required),
    };
    return fields;
}

} // namespace norv::data
