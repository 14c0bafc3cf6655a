#include "data/TilesetData.h"

#include "data/RecordLists.h"

#include <algorithm>
#include <limits>

namespace norv::data {

using cocos2d::walk;

namespace {

const Field conditionFields[] = {
    field<&TileSwitchVariableConditionData::mSwtch>("swtch", required),
    field<&TileSwitchVariableConditionData::mSwitchObjectId>("switchObjectId", required),
    field<&TileSwitchVariableConditionData::mSwitchId>("switchId", required),
    field<&TileSwitchVariableConditionData::mSwitchQualifierId>("switchQualifierId", required),
    field<&TileSwitchVariableConditionData::mSwitchValue>("switchValue", required),
    field<&TileSwitchVariableConditionData::mVariableObjectId>("variableObjectId", required),
    field<&TileSwitchVariableConditionData::mVariableId>("variableId", required),
    field<&TileSwitchVariableConditionData::mVariableQualifierId>("variableQualifierId", required),
    field<&TileSwitchVariableConditionData::mCompareOperator>("compareOperator", required),
    field<&TileSwitchVariableConditionData::mCompareValueType>("compareValueType", required),
    field<&TileSwitchVariableConditionData::mComparedValue>("comparedValue", required),
    field<&TileSwitchVariableConditionData::mComparedVariableObjectId>("comparedVariableObjectId", required),
    field<&TileSwitchVariableConditionData::mComparedVariableId>("comparedVariableId", required),
    field<&TileSwitchVariableConditionData::mComparedVariableQualifierId>("comparedVariableQualifierId", required),
};

const Field assignFields[] = {
    field<&TileSwitchVariableAssignData::mSwtch>("swtch", required),
    field<&TileSwitchVariableAssignData::mSwitchObjectId>("switchObjectId", required),
    field<&TileSwitchVariableAssignData::mSwitchQualifierId>("switchQualifierId", required),
    field<&TileSwitchVariableAssignData::mSwitchId>("switchId", required),
    field<&TileSwitchVariableAssignData::mSwitchValue>("switchValue", required),
    field<&TileSwitchVariableAssignData::mVariableObjectId>("variableObjectId", required),
    field<&TileSwitchVariableAssignData::mVariableId>("variableId", required),
    field<&TileSwitchVariableAssignData::mVariableQualifierId>("variableQualifierId", required),
    field<&TileSwitchVariableAssignData::mVariableAssignValueType>("variableAssignValueType", required),
    field<&TileSwitchVariableAssignData::mVariableAssignOperator>("variableAssignOperator", required),
    field<&TileSwitchVariableAssignData::mAssignValue>("assignValue", required),
    field<&TileSwitchVariableAssignData::mAssignVariableObjectId>("assignVariableObjectId", required),
    field<&TileSwitchVariableAssignData::mAssignVariableId>("assignVariableId", required),
    field<&TileSwitchVariableAssignData::mAssignVariableQualifierId>("assignVariableQualifierId", required),
    field<&TileSwitchVariableAssignData::mRandomMin>("randomMin", required),
    field<&TileSwitchVariableAssignData::mRandomMax>("randomMax", required),
};

const Field tileFields[] = {
    field<&TileData::mConditionType>("conditionType", required),
    field<&TileData::mGroup>("tileGroup", optional),
    field<&TileData::mTargetObjectGroupBit>("objectGroupBit", optional),
    field<&TileData::mAreaAttributeFlag>("areaAttributeFlag", required),
    field<&TileData::mAreaAttribute>("areaAttribute", required),
    field<&TileData::mA>("a", required),
    field<&TileData::mR>("r", required),
    field<&TileData::mG>("g", required),
    field<&TileData::mB>("b", required),
    field<&TileData::mMemo>("memo", required),
    field<&TileData::mGimmickDescription>("gimmickDescription", required),
    field<&TileData::mPlayerMoveType>("playerMoveType", required),
    field<&TileData::mTileAttackAreaTouched>("tileAttackAreaTouched", required),
    field<&TileData::mTimePassed>("timePassed", required),
    field<&TileData::mPassedTime>("passedTime", required),
    field<&TileData::mSwitchVariableCondition>("switchVariableCondition", required),
    field<&TileData::mGimmickTargetObjectGroupBit>("gimmickObjectGroupBit", optional),
    field<&TileData::mChangeTileType>("changeTileType", required),
    field<&TileData::mChangeTileX>("changeTileX", required),
    field<&TileData::mChangeTileY>("changeTileY", required),
    field<&TileData::mPlaySe>("playSe", required),
    field<&TileData::mPlaySeId>("playSeId", required),
    field<&TileData::mAppearObject>("appearObject", required),
    field<&TileData::mAppearObjectId>("appearObjectId", required),
    field<&TileData::mShowEffect>("showEffect", required),
    field<&TileData::mShowEffectId>("showEffectId", required),
    field<&TileData::mShowParticle>("showParticle", required),
    field<&TileData::mShowParticleId>("showParticleId", required),
    field<&TileData::mGimmickMemo>("gimmickMemo", required),
};

const Field tilesetFields[] = {
    field<&TilesetData::mTilesetType>("tilesetType", required),
    field<&TilesetData::mImageId>("imageId", required),
    field<&TilesetData::mMemo>("memo", required),
    field<&TilesetData::mHorzTileCount>("horzTileCount", required),
    field<&TilesetData::mVertTileCount>("vertTileCount", required),
};

} // namespace

FieldTable TileSwitchVariableConditionData::getFields() { return conditionFields; }
bool TileSwitchVariableConditionData::init(const json::Value& json) { return readFields(this, conditionFields, json); }

FieldTable TileSwitchVariableAssignData::getFields() { return assignFields; }
bool TileSwitchVariableAssignData::init(const json::Value& json) {
    readFields(this, assignFields, json);
    setAssignScript(json::getString(json, json::getBool(json, "useCoffeeScript") ? "javaScript" : "assignScript"));
    return true;
}

bool TileAnimationData::init(const json::Value& json) {
    const json::Elements numbers(json);
    mX = json::toInt(numbers.at(0));
    mY = json::toInt(numbers.at(1));
    mFrame300 = json::toInt(numbers.at(2));
    return true;
}

FieldTable TileData::getFields() { return tileFields; }
bool TileData::init(const json::Value& json) {
    readGround(json);
    readFields(this, tileFields, json);
    if (json::has(json, "tileAnimation")) {
        setTileAnimationData(cocos2d::__Array::create());
        for (const json::Value& frame : json::elements(json, "tileAnimation"))
            mTileAnimationData->addObject(norv::data::TileAnimationData::create(frame));
    }
    const json::Value& conditions = json::member(json, "switchVariableConditionList");
    if (mSwitchVariableCondition && !conditions.IsNull())
        setSwitchVariableConditionList(readArray<TileSwitchVariableConditionData>(conditions));
    mSwitchVariableAssign = json::getBool(json, "switchVariableAssign");
    const json::Value& assignments = json::member(json, "switchVariableAssignList");
    if (mSwitchVariableAssign && !assignments.IsNull())
        setSwitchVariableAssignList(readArray<TileSwitchVariableAssignData>(assignments));
    return true;
}

int TileData::getTileAnimationMaxFrame300() const {
    int64_t sum = 0;
    for (const auto* frame : walk<norv::data::TileAnimationData>(mTileAnimationData)) sum += frame->getFrame300();
    return static_cast<int>(std::clamp<int64_t>(sum, std::numeric_limits<int>::min(), std::numeric_limits<int>::max()));
}

FieldTable TilesetData::getFields() { return tilesetFields; }

bool TilesetData::init(const json::Value& json) {
    if (readFolder(this, json)) return true;
    readFields(this, tilesetFields, json);
    setWallSetting(readIntegers(json::member(json, "wallSetting")));
    setTileDataList(cocos2d::__Dictionary::create());
    for (const auto& [number, tile] : json::members(json::member(json, "tileData"))) {
        if (TileData* data = createOrReport<TileData>(tile)) mTileDataList->setObject(data, toKey(number));
    }
    return true;
}

int TilesetData::getTileNumber(int x, int y) const {
    const int64_t number = x + int64_t(y) * mHorzTileCount;
    return number == static_cast<int>(number) ? static_cast<int>(number) : -1;
}

int TilesetData::getWallSetting(int tile) const {
    const cocos2d::Ref* setting = mWallSetting ? mWallSetting->getObjectAtIndex(tile) : nullptr;
    return setting ? static_cast<const cocos2d::__Integer*>(setting)->getValue() : 0;
}

TileData* TilesetData::getTileData(int tile) const {
    return mTileDataList ? static_cast<TileData*>(mTileDataList->objectForKey(tile)) : nullptr;
}

} // namespace norv::data
