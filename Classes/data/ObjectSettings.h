#pragma once

#include "data/FilterEffect.h"
#include "data/ObjectActionData.h"
#include "data/ObjectActionLinkData.h"

// The settings of an object definition besides its actions. Durations are in 1/300 s.
namespace norv::data {

// A setting that is active while a switch is on. The switch is the object's own or a common one.
class ObjectSwitchedSettingData : public cocos2d::Ref {
public:
    static FieldTable getFields();
    NORV_FIELD(bool, ObjectSwitch, false)
    NORV_FIELD(int, ObjectSwitchId, 0)
    NORV_FIELD(int, SystemSwitchId, 0)

protected:
    bool readSwitch(const json::Value& json);
};

// What happens when the object disappears. The record doesn't exist without all its members but the commands.
class ObjectDisappearSettingData : public cocos2d::Ref {
public:
    enum EnumTargetObjectType : int { TargetGroup, TargetObject, NoTarget };
    enum EnumDamageRange : int { Everywhere = 1, NearCamera };

    static ObjectDisappearSettingData* create(const json::Value& json) {
        return createRecord<ObjectDisappearSettingData>(json);
    }
    virtual bool init(const json::Value& json);
    static FieldTable getFields();

    NORV_FIELD(bool, OtherObjectDecrementHp, false)
    NORV_FIELD(int, Decrement, 0)
    NORV_FIELD(EnumTargetObjectType, TargetObjectType, NoTarget)
    NORV_FIELD(int, TargetObjectGroup, 0) // -1: every object
    NORV_FIELD(int, TargetObjectId, 0)    // -2: the object itself; -3: every other
    NORV_FIELD(EnumDamageRange, DamageRange, NearCamera)
    NORV_FIELD(int, CameraRangeAdjust, 0)
    NORV_REF(cocos2d::__Dictionary, ObjCommandList) // ObjectCommandData by id
};

// One way of firing bullets.
class ObjectFireBulletSettingData : public cocos2d::Ref {
public:
    enum EnumInitialBulletLocus : int { InitiallyFree, FireObjectDirection, TowardObject, OneDirection };
    enum EnumNextBulletLocus : int { Free, FollowLockedObject, FollowObjectInsideCamera, Boomerang };
    enum EnumSpreadType : int { FixedSteps, ToAndFro, AtRandom };

    static ObjectFireBulletSettingData* create(const json::Value& json) {
        return createRecord<ObjectFireBulletSettingData>(json);
    }
    virtual bool init(const json::Value& json);
    static FieldTable getFields();

    NORV_FIELD(unsigned int, Id, 0)
    NORV_TEXT(Name)
    NORV_FIELD(int, BulletObjectId, 0)
    NORV_FIELD(bool, BulletChild, false)
    NORV_FIELD(int, FireBulletCount, 0)
    NORV_FIELD(int, BulletInterval300, 0)
    NORV_FIELD(int, DispBulletCount, 0)
    NORV_FIELD(bool, DispBulletUnlimited, false)
    NORV_FIELD(EnumInitialBulletLocus, InitialBulletLocus, {})
    NORV_FIELD(EnumNextBulletLocus, NextBulletLocus, {})
    NORV_FIELD(bool, SetActionDirectionToFireObjectDirection, false)
    NORV_FIELD(int, TowardObjectGroupBit, 0)
    NORV_FIELD(int, OneDirectionAngle, 0)
    NORV_FIELD(int, OneDirectionSpreadRange, 0)
    NORV_FIELD(EnumSpreadType, OneDirectionSpreadType, {})
    NORV_FIELD(int, FollowLockedObjectPerformance, 0)
    NORV_FIELD(int, FollowLockedObjectStartDelayStart300, 0)
    NORV_FIELD(int, FollowLockedObjectStartDelayEnd300, 0)
    NORV_FIELD(int, FollowObjectInsideCameraPerformance, 0)
    NORV_FIELD(int, FollowObjectInsideCameraStartDelayStart300, 0)
    NORV_FIELD(int, FollowObjectInsideCameraStartDelayEnd300, 0)
    NORV_FIELD(int, FollowObjectInsideCameraTargetObjectGroupBit, 0)
    NORV_FIELD(int, BoomerangTurnDuration300, 0)
    NORV_FIELD(bool, BoomerangDecelBeforeTurn, false)
    NORV_FIELD(int, BoomerangComebackPerformance, 0)
    NORV_FIELD(bool, BoomerangTurnWhenTouchingWall, false)
    NORV_FIELD(bool, FreeBulletGravityFlag, false)
    NORV_FIELD(double, FreeBulletGravity, 0)
    NORV_FIELD(bool, FreeBulletMoveSpeedFlag, false)
    NORV_FIELD(double, FreeBulletMoveSpeed, 0)
};

// An effect or a particle group shown with the object.
class ObjectEffectSettingData : public ObjectSwitchedSettingData {
public:
    enum EnumAnimationType : int { ShowEffect, ShowParticle };
    enum EnumPositionType : int { AtCentre, AtFoot, AtConnectionPoint };

    static ObjectEffectSettingData* create(const json::Value& json) {
        return createRecord<ObjectEffectSettingData>(json);
    }
    virtual bool init(const json::Value& json);
    static FieldTable getFields();

    NORV_FIELD(int, Id, 0)
    NORV_TEXT(Name)
    NORV_FIELD(EnumAnimationType, AnimationType, {})
    NORV_FIELD(int, EffectId, 0)
    NORV_FIELD(int, ParticleId, 0)
    NORV_FIELD(EnumPositionType, PositionType, {})
    NORV_FIELD(int, ConnectionId, 0)
    NORV_FIELD(int, AdjustX, 0)
    NORV_FIELD(int, AdjustY, 0)
    NORV_FIELD(int, DispDuration300, 0)
    NORV_FIELD(bool, DispDurationUnlimited, false)
};

// Another object that is connected to this one.
class ObjectConnectSettingData : public ObjectSwitchedSettingData {
public:
    enum EnumPositionType : int { AtPosition, AtFoot, AtConnectionPoint };

    static ObjectConnectSettingData* create(const json::Value& json) {
        return createRecord<ObjectConnectSettingData>(json);
    }
    virtual bool init(const json::Value& json);
    static FieldTable getFields();

    NORV_FIELD(unsigned int, Id, 0)
    NORV_TEXT(Name)
    NORV_FIELD(int, ObjectId, 0)
    NORV_FIELD(EnumPositionType, PositionType, {})
    NORV_FIELD(int, ConnectionId, 0)
    NORV_FIELD(int, AdjustX, 0)
    NORV_FIELD(int, AdjustY, 0)
    NORV_FIELD(bool, ChildObject, false)
    NORV_FIELD(bool, SetDirectionToConnectObjectDirection, false)
    NORV_FIELD(bool, LowerPriority, false)
};

// A text, a number or a gauge over the object.
class ObjectAdditionalDisplayData : public cocos2d::Ref {
public:
    enum EnumParamDisplayType : int { DisplayNumber, DisplayGauge };

    static ObjectAdditionalDisplayData* create(const json::Value& json) {
        return createRecord<ObjectAdditionalDisplayData>(json);
    }
    virtual bool init(const json::Value& json);
    static FieldTable getFields();

    NORV_FIELD(unsigned int, Id, 0)
    NORV_FIELD(bool, ShowText, false)
    NORV_FIELD(int, TextId, 0)
    NORV_FIELD(uint8_t, TextColorR, 0)
    NORV_FIELD(uint8_t, TextColorG, 0)
    NORV_FIELD(uint8_t, TextColorB, 0)
    NORV_FIELD(uint8_t, TextColorA, 0)
    NORV_FIELD(EnumParamDisplayType, ParamDisplayType, {})
    NORV_FIELD(int, VariableObjectId, 0)
    NORV_FIELD(int, VariableId, 0)
    NORV_FIELD(bool, UseParentVariable, false)
    NORV_FIELD(bool, VariableMaxEnabled, false)
    NORV_FIELD(int, VariableMaxObjectId, 0)
    NORV_FIELD(int, VariableMaxVariableId, 0)
    NORV_FIELD(bool, VariableMaxAutoScalingEnabled, false)
    NORV_FIELD(bool, VariableMaxUseParent, false)
    NORV_FIELD(uint8_t, ParamTextColorR, 0)
    NORV_FIELD(uint8_t, ParamTextColorG, 0)
    NORV_FIELD(uint8_t, ParamTextColorB, 0)
    NORV_FIELD(uint8_t, ParamTextColorA, 0)
    NORV_FIELD(int, ParamTextFontId, 0)
    NORV_FIELD(uint8_t, ParamGaugeColorR, 0)
    NORV_FIELD(uint8_t, ParamGaugeColorG, 0)
    NORV_FIELD(uint8_t, ParamGaugeColorB, 0)
    NORV_FIELD(uint8_t, ParamGaugeColorA, 0)
    NORV_FIELD(uint8_t, ParamGaugeBgColorR, 0)
    NORV_FIELD(uint8_t, ParamGaugeBgColorG, 0)
    NORV_FIELD(uint8_t, ParamGaugeBgColorB, 0)
    NORV_FIELD(uint8_t, ParamGaugeBgColorA, 0)
    NORV_FIELD(double, AdjustX, 0)
    NORV_FIELD(double, AdjustY, 0)
    NORV_FIELD(double, ScaleX, 0)
    NORV_FIELD(double, ScaleY, 0)
    NORV_FIELD(double, Rotation, 0)
    NORV_FIELD(bool, Hide, false)
};

// Which actions show the direction of the movement, and the keys that turn the object.
class ObjectMoveDispDirectionSettingData : public cocos2d::Ref {
public:
    static ObjectMoveDispDirectionSettingData* create(const json::Value& json) {
        return createRecord<ObjectMoveDispDirectionSettingData>(json);
    }
    virtual bool init(const json::Value& json);
    static FieldTable getFields();

    bool checkExistsActionInfo(int actionId) const; // whether the list names the action

    NORV_FIELD(int, UpOperationKeyId, -1)
    NORV_FIELD(int, DownOperationKeyId, -1)
    NORV_FIELD(int, LeftOperationKeyId, -1)
    NORV_FIELD(int, RightOperationKeyId, -1)
    NORV_REF(cocos2d::__Dictionary, ActionInfoList) // ObjectActionInfoList by id
};

class ObjectActionInfoList : public cocos2d::Ref {
public:
    static ObjectActionInfoList* create(const json::Value& json) { return createRecord<ObjectActionInfoList>(json); }
    virtual bool init(const json::Value& json);
    static FieldTable getFields();

    NORV_FIELD(int, ActionId, 0)
    NORV_FIELD(bool, Disabled, false)
    NORV_FIELD(int, Id, 0)
};

class ObjectPhysicsSettingData : public cocos2d::Ref {
public:
    static ObjectPhysicsSettingData* create(const json::Value& json) {
        return createRecord<ObjectPhysicsSettingData>(json);
    }
    virtual bool init(const json::Value& json);
    static FieldTable getFields();

    NORV_FIELD(bool, PhysicsAffected, false)
    NORV_FIELD(bool, AffectPhysics, false)
    NORV_FIELD(bool, FollowConnectedPhysics, false)
    NORV_FIELD(int, TemplateId, 0)
    NORV_FIELD(double, Density, 0)
    NORV_FIELD(double, Mass, 0)
    NORV_FIELD(double, Friction, 0)
    NORV_FIELD(double, Repulsion, 0)
    NORV_REF(cocos2d::__Array, NonCollisionGroup) // __Integer
};

// A light that the object carries; it can serve as its field of view.
class ObjectViewportLightSettingData : public ObjectSwitchedSettingData {
public:
    enum EnumPositionType : int { AtCentre, AtFoot, AtConnectionPoint };

    static ObjectViewportLightSettingData* create(const json::Value& json) {
        return createRecord<ObjectViewportLightSettingData>(json);
    }
    virtual bool init(const json::Value& json);
    static FieldTable getFields();

    NORV_FIELD(unsigned int, Id, 0)
    NORV_TEXT(Name)
    NORV_FIELD(bool, Viewport, false)
    NORV_FIELD(int, AngleRange, 0)
    NORV_FIELD(int, Radius, 0)
    NORV_FIELD(int, ScaleX, 0)
    NORV_FIELD(int, ScaleY, 0)
    NORV_FIELD(double, Rotation, 0)
    NORV_FIELD(bool, Coloring, false)
    NORV_FIELD(int, A, 0)
    NORV_FIELD(int, R, 0)
    NORV_FIELD(int, G, 0)
    NORV_FIELD(int, B, 0)
    NORV_FIELD(bool, IntensityFlag, false)
    NORV_FIELD(int, IntensityOffset, 0)
    NORV_FIELD(bool, DefocusCircumferenceFlag, false)
    NORV_FIELD(int, DefocusCircumference, 0)
    NORV_FIELD(bool, DefocusSideFlag, false)
    NORV_FIELD(int, DefocusSide, 0)
    NORV_FIELD(EnumPositionType, PositionType, {})
    NORV_FIELD(int, ConnectionId, 0)
    NORV_FIELD(int, AdjustX, 0)
    NORV_FIELD(int, AdjustY, 0)
};

// An action that can be entered from every other action, with the link that leads in and the link that leads back.
class ObjectCommonActionSettingData : public cocos2d::Ref {
public:
    static ObjectCommonActionSettingData* create(const json::Value& json) {
        return createRecord<ObjectCommonActionSettingData>(json);
    }
    ~ObjectCommonActionSettingData() override;
    virtual bool init(const json::Value& json);
    static FieldTable getFields();

    NORV_FIELD(unsigned int, Id, 0)
    NORV_REF(ObjectActionLinkData, ObjActionLink)
    NORV_REF(ObjectActionData, ObjAction)
    NORV_REF(ObjectActionLinkData, ObjActionLink2)
};

// The frame around the common actions in the editor.
class ObjectCommonActionGroupData : public cocos2d::Ref {
public:
    static ObjectCommonActionGroupData* create(const json::Value& json) {
        return createRecord<ObjectCommonActionGroupData>(json);
    }
    virtual bool init(const json::Value& json);
    static FieldTable getFields();

    NORV_FIELD(unsigned int, Id, 0)
    NORV_TEXT(Name)
    NORV_FIELD(int, A, 255)
    NORV_FIELD(int, R, 255)
    NORV_FIELD(int, G, 255)
    NORV_FIELD(int, B, 255)
    NORV_REF(cocos2d::__Array, ActionIdList) // __Integer
    NORV_FIELD(int, X, 0)
    NORV_FIELD(int, Y, 0)
    NORV_FIELD(int, Width, 0)
    NORV_FIELD(int, Height, 0)
    NORV_FIELD(bool, Collapsed, false)
};

// How the object is seen when tiles or other objects hide it.
class ObjectAroundCharacterViewSettingData : public cocos2d::Ref {
public:
    enum EnumViewType : int { Silhouette, Ellipse, Rectangle };

    static ObjectAroundCharacterViewSettingData* create(const json::Value& json) {
        return createRecord<ObjectAroundCharacterViewSettingData>(json);
    }
    virtual bool init(const json::Value& json);
    static FieldTable getFields();

    NORV_FIELD(bool, TileOn, false)
    NORV_FIELD(bool, ObjectOn, false)
    NORV_FIELD(EnumViewType, ViewType, {})
    NORV_FIELD(bool, MultiplyFill, false)
    NORV_FIELD(int, FillA, 0)
    NORV_FIELD(int, FillR, 0)
    NORV_FIELD(int, FillG, 0)
    NORV_FIELD(int, FillB, 0)
    NORV_FIELD(int, Transparency, 0)
    NORV_FIELD(int, Width, 0)
    NORV_FIELD(int, Height, 0)
};

class ObjectInvincibleSettingData : public ObjectSwitchedSettingData {
public:
    static ObjectInvincibleSettingData* create(const json::Value& json) {
        return createRecord<ObjectInvincibleSettingData>(json);
    }
    virtual bool init(const json::Value& json);
    static FieldTable getFields();

    NORV_FIELD(unsigned int, Id, 0)
    NORV_TEXT(Name)
    NORV_FIELD(int, Duration300, 0)
    NORV_FIELD(bool, Infinite, false)
    NORV_FIELD(bool, FilterEffectFlag, false)
    NORV_REF(FilterEffect, FilterEffect)
    NORV_FIELD(bool, Wink, false)
    NORV_FIELD(int, WinkInterval300, 0)
    NORV_FIELD(bool, FinishWink, false)
    NORV_FIELD(int, FinishWinkInterval300, 0)
    NORV_FIELD(int, FinishWinkDuration300, 0)
    NORV_FIELD(bool, WallAreaAttack, false)
    NORV_FIELD(bool, PlayBgm, false)
    NORV_FIELD(int, BgmId, 0)
};

// A reaction to damage.
class ObjectDamagedSettingData : public ObjectSwitchedSettingData {
public:
    static ObjectDamagedSettingData* create(const json::Value& json) {
        return createRecord<ObjectDamagedSettingData>(json);
    }
    virtual bool init(const json::Value& json);
    static FieldTable getFields();

    NORV_FIELD(unsigned int, Id, 0)
    NORV_TEXT(Name)
    NORV_FIELD(bool, DamagedRateFlag, false)
    NORV_FIELD(int, DamagedRate, 0)
    NORV_TEXT(DamagedScript)
    NORV_FIELD(bool, Critical, false)
    NORV_FIELD(int, CriticalRate, 0)
    NORV_FIELD(int, AttributeType, 0)
    NORV_FIELD(int, AttributePresetId, 0)
    NORV_FIELD(int, AttributeValue, 0)
    NORV_FIELD(bool, AttributeEqual, false)
    NORV_FIELD(double, Duration300, 0)
    NORV_FIELD(bool, FilterEffectFlag, false)
    NORV_REF(FilterEffect, FilterEffect)
    NORV_FIELD(bool, Wink, false)
    NORV_FIELD(int, WinkInterval300, 0)
    NORV_FIELD(double, DioGameSpeed, 0)
    NORV_FIELD(double, DioEffectDuration, 0)
    NORV_FIELD(bool, DioReceiving, false)
    NORV_FIELD(bool, DioRecvParent, false)
    NORV_FIELD(bool, DioRecvChild, false)
    NORV_FIELD(bool, DioDealing, false)
    NORV_FIELD(bool, DioDealParent, false)
    NORV_FIELD(bool, DioDealChild, false)
    NORV_FIELD(bool, PlaySe, false)
    NORV_FIELD(int, SeId, 0)
};

// How far the object may move to each side.
class ObjectMoveRestrictionSettingData : public ObjectSwitchedSettingData {
public:
    static ObjectMoveRestrictionSettingData* create(const json::Value& json) {
        return createRecord<ObjectMoveRestrictionSettingData>(json);
    }
    virtual bool init(const json::Value& json);
    static FieldTable getFields();

    NORV_FIELD(int, Id, 0)
    NORV_TEXT(Name)
    NORV_FIELD(int, Left, 0)
    NORV_FIELD(int, Right, 0)
    NORV_FIELD(int, Top, 0)
    NORV_FIELD(int, Bottom, 0)
};

} // namespace norv::data
