#include "data/ObjectActionLinkData.h"

#include "data/ObjectActionLinkConditionData.h"
#include "data/RecordLists.h"

#include <utility>

namespace norv::data {

FieldTable ObjectInputConditionData::getFields() {
    using Self = ObjectInputConditionData;
    static constexpr Field fields[] = {
        field<&Self::mId>("id", required),
        field<&Self::mOperationKeyId>("operationKeyId", required),
        field<&Self::mTriggerType>("triggerType", required),
        field<&Self::mCondAnd>("condAnd", required),
        field<&Self::mDirectionBit>("directionBit", required),
        field<&Self::mDirectionInputType>("directionInputType", required),
        field<&Self::mUseKey>("useKey", required),
        field<&Self::mAcceptFrameCount>("acceptFrameCount", required),
    };
    return fields;
}

bool ObjectInputConditionData::init(const json::Value& json) { return readAllFields(this, getFields(), json); }

namespace {

// Older documents give the actions as pairs of kind and id.
cocos2d::__Array* readActionIds(const json::Value& json) {
    if (json::has(json, "actionIdPair")) return readIntegers(json::member(json, "actionIdPair"));
    cocos2d::__Array* ids = cocos2d::__Array::create();
    for (const json::Value& pair : json::elements(json, "typeIdPair"))
        ids->addObject(cocos2d::__Integer::create(json::toInt(json::Elements(pair).at(1))));
    return ids;
}

cocos2d::__Array* readPoints(const json::Value& list) {
    cocos2d::__Array* points = cocos2d::__Array::create();
    for (const json::Value& point : json::Elements(list)) points->addObject(readIntegers(point));
    return points;
}

} // namespace

FieldTable ObjectActionLinkData::getFields() {
    using Self = ObjectActionLinkData;
    static constexpr Field fields[] = {
        field<&Self::mId>("id", required),
        field<&Self::mPriority>("priority", required),
        field<&Self::mA>("a", required),
        field<&Self::mR>("r", required),
        field<&Self::mG>("g", required),
        field<&Self::mB>("b", required),
        field<&Self::mChangeConditionType>("changeConditionType", required),
        field<&Self::mNoInput>("noInput", required),
        field<&Self::mUseInput>("useInput", required),
        field<&Self::mMemo>("memo", required),
    };
    return fields;
}

bool ObjectActionLinkData::init(const json::Value& json) {
    readFields(this, getFields(), json);
    setActionIdPair(readActionIds(json));
    setInputConditionList(readDictionary<ObjectInputConditionData>(json::member(json, "inputConditionList")));
    setLinkConditionList(readDictionary<ObjectActionLinkConditionData>(json::member(json, "linkConditionList")));
    setCoordList(readPoints(json::member(json, "coordList")));
    setInputConditionGroupList(groupConditions<ObjectInputConditionData>(mInputConditionList));
    for (const auto* group :
         cocos2d::walk<cocos2d::__Array>(groupConditions<ObjectActionLinkConditionData>(mLinkConditionList))) {
        ConditionGroup asked;
        for (auto* condition : cocos2d::walk<ObjectActionLinkConditionData>(group)) {
            if (condition->getIgnored()) continue;
            asked.push_back(condition);
            mHasActiveConditions |= condition->isActive();
        }
        if (!asked.empty()) mLinkConditionGroupList.push_back(std::move(asked));
    }
    mDecidedByAnswers = mChangeConditionType == InputAndConditions && !mNoInput && !mUseInput && !mHasActiveConditions;
    return true;
}

int ObjectActionLinkData::getActionIdPair(int index) const {
    auto* id = mActionIdPair ? static_cast<cocos2d::__Integer*>(mActionIdPair->getObjectAtIndex(index)) : nullptr;
    return id ? id->getValue() : -1;
}

} // namespace norv::data
