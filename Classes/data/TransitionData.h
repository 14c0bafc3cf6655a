#pragma once

#include "data/ObjectActionLinkData.h"

// How a game moves between scenes: the flow, a graph of screens joined by links, and portals, pairs of areas in scenes.
// All durations count 1/300 s. These records don't exist without their required members.
namespace norv::data {

enum EnumMoveEffect : int { NoMoveEffect = 11 };
enum EnumBgmChangeType : int { StopBgm = 1, PlayBgm = 2, KeepBgm = 3 };
enum EnumBgmChangeTiming : int { StartOfHalf = 0, EndOfHalf = 1, NoBgmChangeTiming = 2 }; // of a scene change
enum EnumChangeConditionType : int { AllConditions = 0, AnyCondition = 1 };

// The effect that hides the old scene and shows the new one, and everything else that happens before and after the
// move.
class BaseSceneChangeEffectData : public cocos2d::Ref {
public:
    static BaseSceneChangeEffectData* create(const json::Value& json, int id) {
        return createRecord<BaseSceneChangeEffectData>(json, id);
    }
    virtual bool init(const json::Value& json, int id);
    static FieldTable getFields();

    NORV_FIELD(int, Id, -1) // of the link or the portal
    NORV_FIELD(EnumMoveEffect, PreMoveEffect, NoMoveEffect)
    NORV_FIELD(int, PreMoveDuration300, 0)
    NORV_FIELD(EnumBgmChangeType, PreMoveBgmChangeType, KeepBgm)
    NORV_FIELD(bool, PreMoveBgmFadeout, false)
    NORV_FIELD(int, PreMoveBgmId, -1)
    NORV_FIELD(bool, PreMoveBgmLoop, false)
    NORV_FIELD(EnumBgmChangeTiming, PreMoveBgmChangeTiming, NoBgmChangeTiming)
    NORV_FIELD(bool, PreMovePlaySe, false)
    NORV_FIELD(int, PreMoveSeId, -1)
    NORV_FIELD(EnumMoveEffect, PostMoveEffect, NoMoveEffect)
    NORV_FIELD(int, PostMoveDuration300, 0)
    NORV_FIELD(EnumBgmChangeType, PostMoveBgmChangeType, KeepBgm)
    NORV_FIELD(bool, PostMoveBgmFadeout, false)
    NORV_FIELD(int, PostMoveBgmId, -1)
    NORV_FIELD(bool, PostMoveBgmLoop, false)
    NORV_FIELD(EnumBgmChangeTiming, PostMoveBgmChangeTiming, NoBgmChangeTiming)
    NORV_FIELD(bool, PostMovePlaySe, false)
    NORV_FIELD(int, PostMoveSeId, -1)
    NORV_FIELD(bool, PostMoveChangeSwitchVariable, false)
    NORV_REF(cocos2d::__Array, PostMoveSwitchVariableAssignList) // SwitchVariableAssignData
    NORV_FIELD(bool, PostMoveExecuteObjectAction, false)
    NORV_REF(cocos2d::__Array, PostMoveObjectActionList) // ObjectActionExcecData
};

// An order to execute an action of objects.
class ObjectActionExcecData : public cocos2d::Ref {
public:
    static ObjectActionExcecData* create(const json::Value& json) { return createRecord<ObjectActionExcecData>(json); }
    virtual bool init(const json::Value& json);
    static FieldTable getFields();

    NORV_FIELD(bool, ActionBox, false) // one of the object's own actions; else a common one
    NORV_FIELD(int, ActionId, 0)
    NORV_FIELD(int, CommonActionId, 0)
    NORV_FIELD(int, ObjectId, 0)
    NORV_FIELD(int, QualifierId, 0)
};

class FlowLinkInputConditionData : public ObjectInputConditionData {
public:
    static FlowLinkInputConditionData* create(const json::Value& json) {
        return createRecord<FlowLinkInputConditionData>(json);
    }
};

class FlowLinkData : public BaseSceneChangeEffectData {
public:
    static FlowLinkData* create(const json::Value& json) { return createRecord<FlowLinkData>(json); }
    virtual bool init(const json::Value& json);
    static FieldTable getFields();

    enum End { left, reached };
    int getScreenId(End end) const;

    // Splits the input conditions into groups. All conditions of a group must hold, and one such group is enough.
    bool initConditionGroupList();

    NORV_FIELD(int, Priority, 0)             // higher priorities are tried first, equal ones in document order
    NORV_REF(cocos2d::__Array, screenIdPair) // two __Integer, the screen left and the screen reached
    NORV_FIELD(int, StartPointGroup, 0)      // in the scene reached
    NORV_FIELD(EnumChangeConditionType, ChangeConditionType, AllConditions)
    NORV_FIELD(bool, NoInput, false)
    NORV_FIELD(bool, UseInput, false)
    NORV_REF(cocos2d::__Dictionary, InputConditionList) // FlowLinkInputConditionData by id
    NORV_FIELD(bool, SceneTerminated, false)
    NORV_FIELD(bool, TimeElapsed, false)
    NORV_FIELD(int, TimeElapsed300, 0)
    NORV_FIELD(bool, SwitchVariableChanged, false)
    NORV_REF(cocos2d::__Array, SwitchVariableConditionList) // SwitchVariableConditionData
    NORV_TEXT(Memo)
    NORV_REF(cocos2d::__Array, InputConditionGroupList) // of __Array of FlowLinkInputConditionData

private:
    using BaseSceneChangeEffectData::init;
};

class FlowScreenData : public cocos2d::Ref {
public:
    static FlowScreenData* create(const json::Value& json) { return createRecord<FlowScreenData>(json); }
    virtual bool init(const json::Value& json);
    static FieldTable getFields();

    NORV_FIELD(int, Id, -1)
    NORV_FIELD(bool, Scene, true) // else a menu
    NORV_FIELD(int, SceneMenuId, -1)
};

class TransitionFlowData : public cocos2d::Ref {
public:
    static TransitionFlowData* create(const json::Value& json) { return createRecord<TransitionFlowData>(json); }
    virtual bool init(const json::Value& json);

    FlowScreenData* getFlowScreenData(int id) const; // the first with that id, or null
    FlowLinkData* getFlowLinkData(int id) const;

    // The start of the flow shows no scene. The first link that leaves it leads to the first scene.
    static constexpr int start = -1; // in place of a scene
    bool leavesStart(const FlowLinkData* link) const;
    FlowLinkData* getFirstLink() const; // null: there is none
    int getFirstScene() const;          // `start` when there is none

    NORV_REF(cocos2d::__Array, FlowLinkList) // only links between two screens
    NORV_REF(cocos2d::__Array, FlowScreenList)
};

// One end of a portal.
class AreaSettingData : public cocos2d::Ref {
public:
    static AreaSettingData* create(const json::Value& json) { return createRecord<AreaSettingData>(json); }
    virtual bool init(const json::Value& json);
    static FieldTable getFields();

    NORV_FIELD(int, X, 0)
    NORV_FIELD(int, Y, 0)
    NORV_FIELD(int, Width, 0)
    NORV_FIELD(int, Height, 0)
    NORV_FIELD(int, SceneId, 0)
    NORV_FIELD(int, LayerIndex, 0) // from 0
    NORV_FIELD(bool, KeepHorzPosition, false)
    NORV_FIELD(bool, KeepVertPosition, false)
    NORV_FIELD(int, RePortalDirectionBit, 0) // bit n: an arrived object goes back by moving in numpad direction n
};

// The settings of one direction of a portal.
class MoveSettingData : public BaseSceneChangeEffectData {
public:
    enum EnumConditionType : int { DefaultCondition = 1 };

    static MoveSettingData* create(const json::Value& json, int portalId, int abId) {
        return createRecord<MoveSettingData>(json, portalId, abId);
    }
    virtual bool init(const json::Value& json, int portalId, int abId);
    static FieldTable getFields();

    NORV_FIELD(EnumConditionType, PreMoveConditionType, DefaultCondition)
    NORV_FIELD(int, PreMoveConditionDuration300, 0)
    NORV_FIELD(bool, PreMoveSwitchVariableCondition, false)
    NORV_REF(cocos2d::__Array, PreMoveSwitchVariableConditionList) // SwitchVariableConditionData
    NORV_FIELD(bool, PreMoveInvalidateTouchedPlayer, false)
    NORV_FIELD(bool, PreMoveKeepDisplay, false)
    NORV_FIELD(bool, PreMoveChangeSwitchVariable, false)
    NORV_REF(cocos2d::__Array, PreMoveSwitchVariableAssignList) // SwitchVariableAssignData
    NORV_FIELD(bool, PreMoveKeyInput, false)
    NORV_FIELD(int, PreMoveOperationKeyId, 0)
    NORV_FIELD(bool, PreMoveTouchedSwitchVariableCondition, false)
    NORV_REF(cocos2d::__Array, PreMoveTouchedSwitchVariableConditionList) // SwitchVariableConditionData
    NORV_FIELD(bool, PostMoveOnlyTransportPlayersTouching, false)
    NORV_FIELD(bool, PostMoveShowPlayersInTouchedOrder, false)
    NORV_FIELD(int, PostMoveShowDuration300, 0)
    NORV_FIELD(int, AbId, -1) // 0: from area A to B, 1: from B to A

private:
    using BaseSceneChangeEffectData::init;
};

// A pair of areas between which objects move, or a folder of such pairs.
class TransitionPortalData : public cocos2d::Ref {
public:
    static TransitionPortalData* create(const json::Value& json) { return createRecord<TransitionPortalData>(json); }
    virtual bool init(const json::Value& json);

    NORV_FIELD(int, Id, 0)
    NORV_TEXT(Name)
    NORV_FIELD(bool, ReverseMoveSettingSame, false) // the way back uses the settings of the way there
    NORV_REF(cocos2d::__Array, AreaSettingList)     // AreaSettingData of A and B
    NORV_REF(cocos2d::__Array, MovableList)         // __Bool: A to B, B to A
    NORV_REF(cocos2d::__Array, MoveSettingList)     // MoveSettingData: A to B, then B to A unless both are the same
    NORV_FIELD(bool, Folder, false)
    NORV_REF(cocos2d::__Array, Children)
};

} // namespace norv::data
