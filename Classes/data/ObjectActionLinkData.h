#pragma once

#include "data/RecordFields.h"

#include <vector>

namespace norv::data {

class ObjectActionLinkConditionData;
class ObjectCommonActionSettingData;

// One condition on the player's input. The record doesn't exist without all its members.
class ObjectInputConditionData : public cocos2d::Ref {
public:
    enum EnumTriggerType : int { Pressed, Triggered, Released, Releasing, Never };
    enum EnumDirectionInputType : int { DirectionKeys, LeftStick, RightStick };

    static ObjectInputConditionData* create(const json::Value& json) {
        return createRecord<ObjectInputConditionData>(json);
    }
    virtual bool init(const json::Value& json);
    static FieldTable getFields();

    NORV_FIELD(unsigned int, Id, 0)
    NORV_FIELD(int, OperationKeyId, 0)
    NORV_FIELD(EnumTriggerType, TriggerType, Never)
    NORV_FIELD(bool, CondAnd, false)          // joined by AND with the next condition; false ends the group
    NORV_FIELD(unsigned int, DirectionBit, 0) // bit n for numpad direction n
    NORV_FIELD(EnumDirectionInputType, DirectionInputType, DirectionKeys)
    NORV_FIELD(bool, UseKey, false) // the operation key counts, else the directions
    NORV_FIELD(unsigned int, AcceptFrameCount, 0)
};

// A link from one action of an object to another, and the conditions for taking it.
//
// The conditions of a group are joined by AND, the groups by OR. The groups are made once, when the link is read.
// Ignored conditions are in no group, and no group is empty.
class ObjectActionLinkData : public cocos2d::Ref {
public:
    enum EnumChangeConditionType : int { InputAndConditions, InputOrConditions, AnimationFinished, Always, Never };

    static ObjectActionLinkData* create(const json::Value& json) { return createRecord<ObjectActionLinkData>(json); }
    virtual bool init(const json::Value& json);
    static FieldTable getFields();

    int getActionIdPair(int index) const; // -1 when there is none
    int getPrevActionId() const { return getActionIdPair(0); }
    int getNextActionId() const { return getActionIdPair(1); }
    using ConditionGroup = std::vector<ObjectActionLinkConditionData*>; // LinkConditionList holds them
    const std::vector<ConditionGroup>& getLinkConditionGroupList() const { return mLinkConditionGroupList; }

    NORV_FIELD(unsigned int, Id, 0)
    NORV_REF(cocos2d::__Array, ActionIdPair) // __Integer: from, to
    NORV_FIELD(int, Priority, 0)
    NORV_FIELD(int, A, 255) // colour of the link's arrow in the editor
    NORV_FIELD(int, R, 255)
    NORV_FIELD(int, G, 255)
    NORV_FIELD(int, B, 255)
    NORV_FIELD(EnumChangeConditionType, ChangeConditionType, Never)
    NORV_FIELD(bool, NoInput, false)
    NORV_FIELD(bool, UseInput, false)
    NORV_FIELD(bool, HasActiveConditions, false)        // a condition draws random numbers or runs a script
    NORV_FIELD(bool, DecidedByAnswers, false)           // the conditions alone decide, without other effects
    NORV_REF(cocos2d::__Dictionary, InputConditionList) // ObjectInputConditionData by id
    NORV_REF(cocos2d::__Dictionary, LinkConditionList)  // ObjectActionLinkConditionData by id
    NORV_TEXT(Memo)
    NORV_REF(cocos2d::__Array, CoordList)               // the arrow's points, each an array of __Integer
    NORV_REF(cocos2d::__Array, InputConditionGroupList) // arrays of ObjectInputConditionData
    NORV_FIELD(ObjectCommonActionSettingData*, CommonActionSettingData, nullptr) // holds this link; null: none

private:
    std::vector<ConditionGroup> mLinkConditionGroupList;
};

} // namespace norv::data
