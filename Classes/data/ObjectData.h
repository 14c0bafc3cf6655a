#pragma once

#include "data/ObjectSettings.h"

namespace norv::data {

class SwitchData;
class VariableData;

// The definition of one kind of object: its action program and everything that a run-time object starts with. A folder
// has only an id, a name and children.
//
// Group n has the bit 1 << n in every set of groups. Durations are in 1/300 s, keys are operation keys.
class ObjectData : public cocos2d::Ref {
public:
    enum EnumObjGroup : int { GroupPlayer, GroupEnemy };
    enum EnumAppearCondition : int { AppearNearCamera, AppearAtOnce };
    enum EnumReappearCondition : int { ReappearNearCamera, ReappearAtOnce };
    enum EnumMoveType : int { MoveNormal, MoveTank, MoveCar };
    enum EnumFollowType : int { FollowNone, FollowImmediately, FollowByTime, FollowByLocusLength };
    enum EnumChildDamageType : int { DamageChild, DamageParent };

    static ObjectData* create(const json::Value& json) { return createRecord<ObjectData>(json); }
    virtual bool init(const json::Value& json);
    static FieldTable getFields();

    // Records by id, null when missing. Common actions are found as well while they are switched on.
    ObjectActionData* getActionData(int actionId) const;
    ObjectFireBulletSettingData* getFireBulletSettingData(int id) const;
    ObjectViewportLightSettingData* getViewportLightSettingData(int id) const;

    // The object's own switches and variables, searched through folders: children first, and folders never match.
    VariableData* getVariableData(int id) const;
    SwitchData* getSwitchData(int id) const;
    VariableData* getVariableDataByName(const char* name) const;
    SwitchData* getSwitchDataByName(const char* name) const;
    cocos2d::__Array* getVariableArray() const; // new, without folders
    cocos2d::__Array* getSwitchArray() const;

    int getGroupBit() const;
    bool isGroupPlayer() const { return mGroup == GroupPlayer; }
    bool isCollideWithObjectGroup(int group) const;
    bool isCollideWith(const ObjectData* other) const; // both objects must want it

    NORV_FIELD(unsigned int, Id, 0)
    NORV_TEXT(Name)
    NORV_FIELD(EnumObjGroup, Group, {})
    NORV_FIELD(int, AnimationId, 0)
    NORV_FIELD(bool, Operatable, false)
    NORV_FIELD(int, Priority, 0)
    NORV_FIELD(int, DispPriority, 0)
    NORV_FIELD(int, HitObjectGroupBit, 0)
    NORV_FIELD(int, CollideWithObjectGroupBit, 0)
    NORV_FIELD(int, CollideWithTileGroupBit, 0)
    NORV_REF(cocos2d::__Dictionary, ActionList)      // ObjectActionData by id
    NORV_REF(cocos2d::__Dictionary, ActionLinkList)  // ObjectActionLinkData by id
    NORV_REF(cocos2d::__Dictionary, ActionGroupList) // ObjectActionGroupData by id
    NORV_TEXT(Memo)
    NORV_FIELD(int, InitialActionId, 0)
    NORV_FIELD(bool, InitialDisplayDirectionFlag, false)
    NORV_FIELD(double, InitialDisplayDirection, 0)
    NORV_FIELD(bool, TestplayOnly, false)
    NORV_FIELD(EnumAppearCondition, AppearCondition, {})
    NORV_FIELD(int, AppearConditionTileCount, 0)
    NORV_FIELD(EnumReappearCondition, ReappearCondition, {})
    NORV_FIELD(int, ReappearConditionTileCount, 0)
    NORV_FIELD(int, Hp, 0)
    NORV_FIELD(int, MaxHp, 0)
    NORV_FIELD(int, MinAttack, 0)
    NORV_FIELD(int, MaxAttack, 0)
    NORV_FIELD(int, InitialDamageRate, 0)
    NORV_FIELD(int, DamageVariationValue, 0)
    NORV_FIELD(bool, Critical, false)
    NORV_FIELD(double, CriticalRatio, 0)
    NORV_FIELD(double, CriticalIncidence, 0)
    NORV_FIELD(bool, InvincibleOnDamaged, false)
    NORV_FIELD(int, InvincibleDuration300, 0)
    NORV_FIELD(bool, WinkWhenInvincible, false)
    NORV_FIELD(int, WinkInterval300, 0)
    NORV_FIELD(bool, DisappearWhenHp0, false)
    NORV_FIELD(bool, DisappearWhenOutOfCamera, false)
    NORV_FIELD(int, DisappearCameraMarginTileCount, 0)
    NORV_FIELD(bool, FixedInCamera, false)
    NORV_FIELD(bool, PushedbackByObject, false)
    NORV_FIELD(bool, TakeoverStatesAtSceneEnd, false)
    NORV_FIELD(EnumMoveType, MoveType, {})
    NORV_FIELD(bool, NormalAccelMove, false)
    NORV_FIELD(bool, TankAccelMove, false)
    NORV_FIELD(bool, CarAccelMove, false)
    NORV_FIELD(bool, SlipOnSlope, false)
    NORV_FIELD(bool, DiagonalMoveWithPolar, false)
    NORV_FIELD(bool, MoveAroundWithinDots, false)
    NORV_FIELD(int, DotsToMoveAround, 0)
    NORV_FIELD(int, UpMoveKeyId, 0)
    NORV_FIELD(int, DownMoveKeyId, 0)
    NORV_FIELD(int, LeftMoveKeyId, 0)
    NORV_FIELD(int, RightMoveKeyId, 0)
    NORV_FIELD(int, ForwardMoveKeyId, 0)
    NORV_FIELD(int, BackwardMoveKeyId, 0)
    NORV_FIELD(int, LeftTurnKeyId, 0)
    NORV_FIELD(int, RightTurnKeyId, 0)
    NORV_FIELD(double, HorizontalMove, 0)
    NORV_FIELD(double, VerticalMove, 0)
    NORV_FIELD(double, HorizontalAccel, 0)
    NORV_FIELD(double, HorizontalMaxMove, 0)
    NORV_FIELD(double, HorizontalDecel, 0)
    NORV_FIELD(double, VerticalAccel, 0)
    NORV_FIELD(double, VerticalMaxMove, 0)
    NORV_FIELD(double, VerticalDecel, 0)
    NORV_FIELD(double, ForwardMove, 0)
    NORV_FIELD(double, BackwardMove, 0)
    NORV_FIELD(double, ForwardAccel, 0)
    NORV_FIELD(double, ForwardMaxMove, 0)
    NORV_FIELD(double, ForwardDecel, 0)
    NORV_FIELD(double, BackwardAccel, 0)
    NORV_FIELD(double, BackwardMaxMove, 0)
    NORV_FIELD(double, BackwardDecel, 0)
    NORV_FIELD(double, LeftTurn, 0)
    NORV_FIELD(double, RightTurn, 0)
    NORV_FIELD(double, JumpInitialSpeed, 0)
    NORV_FIELD(double, Gravity, 0)
    NORV_FIELD(bool, MovableWhenJumping, false)
    NORV_FIELD(bool, MovableWhenFalling, false)
    NORV_FIELD(bool, FallOnCollideWithWall, true)
    NORV_FIELD(bool, FallOnCollideWithHitbox, true)
    NORV_FIELD(int, JumpInputOperationKeyId, 0)
    NORV_FIELD(int, AffectInputDuration300, 0)
    NORV_FIELD(bool, LimitFalldownAmount, false)
    NORV_FIELD(double, MaxFalldownAmount, 0)
    NORV_FIELD(bool, Afterimage, false)
    NORV_FIELD(int, AfterimageCount, 0)
    NORV_FIELD(double, AfterimageInterval, 0)
    NORV_FIELD(int, AfterimageDuration300, 0)
    NORV_FIELD(bool, FillAfterimage, false)
    NORV_FIELD(uint8_t, FillAfterimageA, 0)
    NORV_FIELD(uint8_t, FillAfterimageR, 0)
    NORV_FIELD(uint8_t, FillAfterimageG, 0)
    NORV_FIELD(uint8_t, FillAfterimageB, 0)
    NORV_FIELD(bool, FadeoutAfterimage, false)
    NORV_FIELD(double, FadeoutAfterimageStart300, 0)
    NORV_FIELD(int, UseAnimationAfterimage, 0)
    NORV_FIELD(int, AfterimageAnimationId, 0)
    NORV_FIELD(EnumFollowType, FollowType, {})
    NORV_FIELD(int, FollowPrecision, 100)
    NORV_FIELD(double, FollowIntervalByTime300, 0)
    NORV_FIELD(double, FollowIntervalByLocusLength, 0)
    NORV_FIELD(EnumChildDamageType, ChildDamageType, {})
    NORV_FIELD(bool, TakeOverDamageRateToParent, false)
    NORV_FIELD(bool, UnattackableToParent, false)
    NORV_FIELD(bool, TakeoverDispDirection, false)
    NORV_FIELD(bool, TakeoverAngle, false)
    NORV_FIELD(bool, TakeoverScaling, false)
    NORV_FIELD(bool, TakeoverIntensity, false)
    NORV_FIELD(bool, DisappearSettingFlag, false)
    NORV_REF(ObjectDisappearSettingData, DisappearSetting)
    NORV_FIELD(bool, FireBulletSettingFlag, false)
    NORV_REF(cocos2d::__Dictionary, FireBulletSettingList) // ObjectFireBulletSettingData by id
    NORV_FIELD(bool, EffectSettingFlag, false)
    NORV_REF(cocos2d::__Dictionary, EffectSettingList) // ObjectEffectSettingData by id
    NORV_FIELD(bool, ConnectSettingFlag, false)
    NORV_REF(cocos2d::__Dictionary, ConnectSettingList)    // ObjectConnectSettingData by id
    NORV_REF(cocos2d::__Dictionary, AdditionalDisplayList) // ObjectAdditionalDisplayData by id, or null
    NORV_FIELD(bool, MoveDispDirectionSettingFlag, false)
    NORV_REF(ObjectMoveDispDirectionSettingData, MoveDispDirectionSetting)
    NORV_FIELD(bool, PhysicsSettingFlag, false)
    NORV_REF(ObjectPhysicsSettingData, PhysicsSetting)
    NORV_FIELD(bool, ViewportLightSettingFlag, false)
    NORV_REF(cocos2d::__Dictionary, ViewportLightSettingList) // ObjectViewportLightSettingData by id
    NORV_FIELD(bool, CommonActionSettingFlag, false)
    NORV_REF(cocos2d::__Dictionary, CommonActionSettingList) // ObjectCommonActionSettingData by id
    NORV_REF(ObjectCommonActionGroupData, CommonActionGroup)
    NORV_FIELD(bool, AroundCharacterViewSettingFlag, false)
    NORV_REF(ObjectAroundCharacterViewSettingData, AroundCharacterViewSetting)
    NORV_FIELD(bool, InvincibleSettingFlag, false)
    NORV_REF(cocos2d::__Dictionary, InvincibleSettingList) // ObjectInvincibleSettingData by id
    NORV_FIELD(bool, DamagedSettingFlag, false)
    NORV_REF(cocos2d::__Dictionary, DamagedSettingList) // ObjectDamagedSettingData by id
    NORV_FIELD(bool, MoveRestrictionSettingFlag, false)
    NORV_REF(cocos2d::__Dictionary, MoveRestrictionSettingList) // ObjectMoveRestrictionSettingData by id
    NORV_REF(cocos2d::__Dictionary, VariableList)               // VariableData by id
    NORV_REF(cocos2d::__Dictionary, SwitchList)                 // SwitchData by id
    NORV_FIELD(bool, Folder, false)
    NORV_REF(cocos2d::__Dictionary, Children)        // of a folder: ObjectData by id
    NORV_REF(cocos2d::__Dictionary, PhysicsPartList) // PhysicsPartData by priority
    NORV_FIELD(int, PriorityInPhysics, 0)
    NORV_FIELD(int, DatabaseId, 0)

    // --- only for plug-ins: no part of the program calls these ---
    ObjectActionLinkData* getActionLinkData(int linkId) const;
    ObjectActionGroupData* getActionGroupData(int id) const;
    bool isGroupEnemy() const { return mGroup == GroupEnemy; }

private:
    void readParameters(const json::Value& json);
    void readLists(const json::Value& json);
};

} // namespace norv::data
