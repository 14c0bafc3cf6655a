#include "data/ObjectSettings.h"

#include "data/ObjectCommandData.h"
#include "data/RecordLists.h"

namespace norv::data {

FieldTable ObjectSwitchedSettingData::getFields() {
    using Self = ObjectSwitchedSettingData;
    static constexpr Field fields[] = {
        field<&Self::mObjectSwitch>("objectSwitch", required),
        field<&Self::mObjectSwitchId>("objectSwitchId", required),
        field<&Self::mSystemSwitchId>("systemSwitchId", required),
    };
    return fields;
}

bool ObjectSwitchedSettingData::readSwitch(const json::Value& json) { return readFields(this, getFields(), json); }

FieldTable ObjectDisappearSettingData::getFields() {
    using Self = ObjectDisappearSettingData;
    static constexpr Field fields[] = {
        field<&Self::mOtherObjectDecrementHp>("otherObjectDecrementHp", required),
        field<&Self::mDecrement>("decrement", required),
        field<&Self::mTargetObjectType>("targetObjectType", required),
        field<&Self::mTargetObjectGroup>("targetObjectGroup", required),
        field<&Self::mTargetObjectId>("targetObjectId", required),
        field<&Self::mDamageRange>("damageRange", required),
        field<&Self::mCameraRangeAdjust>("cameraRangeAdjust", required),
    };
    return fields;
}

bool ObjectDisappearSettingData::init(const json::Value& json) {
    setObjCommandList(readDictionary<ObjectCommandData>(json::member(json, "objCommandList")));
    return readAllFields(this, getFields(), json);
}

FieldTable ObjectFireBulletSettingData::getFields() {
    using Self = ObjectFireBulletSettingData;
    static constexpr Field fields[] = {
        field<&Self::mId>("id", required),
        field<&Self::mName>("name", required),
        field<&Self::mBulletObjectId>("bulletObjectId", required),
        field<&Self::mBulletChild>("bulletChild", required),
        field<&Self::mFireBulletCount>("fireBulletCount", required),
        field<&Self::mBulletInterval300>("bulletInterval300", required),
        field<&Self::mDispBulletCount>("dispBulletCount", required),
        field<&Self::mDispBulletUnlimited>("dispBulletUnlimited", required),
        field<&Self::mInitialBulletLocus>("initialBulletLocus", optional),
        field<&Self::mNextBulletLocus>("nextBulletLocus", optional),
        field<&Self::mSetActionDirectionToFireObjectDirection>("setActionDirectionToFireObjectDirection", required),
        field<&Self::mTowardObjectGroupBit>("towardObjectGroupBit", required),
        field<&Self::mOneDirectionAngle>("oneDirectionAngle", required),
        field<&Self::mOneDirectionSpreadRange>("oneDirectionSpreadRange", required),
        field<&Self::mOneDirectionSpreadType>("oneDirectionSpreadType", required),
        field<&Self::mFollowLockedObjectPerformance>("followLockedObjectPerformance", required),
        field<&Self::mFollowLockedObjectStartDelayStart300>("followLockedObjectStartDelayStart300", optional),
        field<&Self::mFollowLockedObjectStartDelayEnd300>("followLockedObjectStartDelayEnd300", optional),
        field<&Self::mFollowObjectInsideCameraPerformance>("followObjectInsideCameraPerformance", required),
        field<&Self::mFollowObjectInsideCameraStartDelayStart300>("followObjectInsideCameraStartDelayStart300",
                                                                  optional),
        field<&Self::mFollowObjectInsideCameraStartDelayEnd300>("followObjectInsideCameraStartDelayEnd300", optional),
        field<&Self::mFollowObjectInsideCameraTargetObjectGroupBit>("followObjectInsideCameraTargetObjectGroupBit",
                                                                    required),
        field<&Self::mBoomerangTurnDuration300>("boomerangTurnDuration300", optional),
        field<&Self::mBoomerangDecelBeforeTurn>("boomerangDecelBeforeTurn", optional),
        field<&Self::mBoomerangComebackPerformance>("boomerangComebackPerformance", required),
        field<&Self::mBoomerangTurnWhenTouchingWall>("boomerangTurnWhenTouchingWall", optional),
        field<&Self::mFreeBulletGravityFlag>("freeBulletGravityFlag", required),
        field<&Self::mFreeBulletGravity>("freeBulletGravity", required),
        field<&Self::mFreeBulletMoveSpeedFlag>("freeBulletMoveSpeedFlag", required),
        field<&Self::mFreeBulletMoveSpeed>("freeBulletMoveSpeed", required),
    };
    return fields;
}

bool ObjectFireBulletSettingData::init(const json::Value& json) { return readFields(this, getFields(), json); }

FieldTable ObjectEffectSettingData::getFields() {
    using Self = ObjectEffectSettingData;
    static constexpr Field fields[] = {
        field<&Self::mId>("id", required),
        field<&Self::mName>("name", required),
        field<&Self::mAnimationType>("animationType", required),
        field<&Self::mEffectId>("effectId", required),
        field<&Self::mParticleId>("particleId", required),
        field<&Self::mPositionType>("positionType", required),
        field<&Self::mConnectionId>("connectionId", required),
        field<&Self::mAdjustX>("adjustX", required),
        field<&Self::mAdjustY>("adjustY", required),
        field<&Self::mDispDuration300>("dispDuration300", required),
        field<&Self::mDispDurationUnlimited>("dispDurationUnlimited", required),
    };
    return fields;
}

bool ObjectEffectSettingData::init(const json::Value& json) {
    readSwitch(json);
    return readFields(this, getFields(), json);
}

FieldTable ObjectConnectSettingData::getFields() {
    using Self = ObjectConnectSettingData;
    static constexpr Field fields[] = {
        field<&Self::mId>("id", required),
        field<&Self::mName>("name", required),
        field<&Self::mObjectId>("objectId", required),
        field<&Self::mPositionType>("positionType", required),
        field<&Self::mConnectionId>("connectionId", required),
        field<&Self::mAdjustX>("adjustX", required),
        field<&Self::mAdjustY>("adjustY", required),
        field<&Self::mChildObject>("childObject", required),
        field<&Self::mSetDirectionToConnectObjectDirection>("setDirectionToConnectObjectDirection", required),
        field<&Self::mLowerPriority>("lowerPriority", required),
    };
    return fields;
}

bool ObjectConnectSettingData::init(const json::Value& json) {
    readSwitch(json);
    return readFields(this, getFields(), json);
}

FieldTable ObjectAdditionalDisplayData::getFields() {
    using Self = ObjectAdditionalDisplayData;
    static constexpr Field fields[] = {
        field<&Self::mId>("id", required),
        field<&Self::mShowText>("showText", required),
        field<&Self::mTextId>("textId", required),
        field<&Self::mTextColorR>("textColorR", required),
        field<&Self::mTextColorG>("textColorG", required),
        field<&Self::mTextColorB>("textColorB", required),
        field<&Self::mTextColorA>("textColorA", required),
        field<&Self::mParamDisplayType>("paramDisplayType", required),
        field<&Self::mVariableObjectId>("variableObjectId", required),
        field<&Self::mVariableId>("variableId", required),
        field<&Self::mUseParentVariable>("useParentVariable", required),
        field<&Self::mVariableMaxEnabled>("variableMaxEnabled", required),
        field<&Self::mVariableMaxObjectId>("variableMaxObjectId", required),
        field<&Self::mVariableMaxVariableId>("variableMaxVariableId", required),
        field<&Self::mVariableMaxAutoScalingEnabled>("variableMaxAutoScalingEnabled", required),
        field<&Self::mVariableMaxUseParent>("variableMaxUseParent", required),
        field<&Self::mParamTextColorR>("paramTextColorR", required),
        field<&Self::mParamTextColorG>("paramTextColorG", required),
        field<&Self::mParamTextColorB>("paramTextColorB", required),
        field<&Self::mParamTextColorA>("paramTextColorA", required),
        field<&Self::mParamTextFontId>("paramTextFontId", required),
        field<&Self::mParamGaugeColorR>("paramGaugeColorR", required),
        field<&Self::mParamGaugeColorG>("paramGaugeColorG", required),
        field<&Self::mParamGaugeColorB>("paramGaugeColorB", required),
        field<&Self::mParamGaugeColorA>("paramGaugeColorA", required),
        field<&Self::mParamGaugeBgColorR>("paramGaugeBgColorR", required),
        field<&Self::mParamGaugeBgColorG>("paramGaugeBgColorG", required),
        field<&Self::mParamGaugeBgColorB>("paramGaugeBgColorB", required),
        field<&Self::mParamGaugeBgColorA>("paramGaugeBgColorA", required),
        field<&Self::mAdjustX>("adjustX", required),
        field<&Self::mAdjustY>("adjustY", required),
        field<&Self::mScaleX>("scaleX", required),
        field<&Self::mScaleY>("scaleY", required),
        field<&Self::mRotation>("rotation", required),
        field<&Self::mHide>("hide", required),
    };
    return fields;
}

bool ObjectAdditionalDisplayData::init(const json::Value& json) { return readFields(this, getFields(), json); }

FieldTable ObjectMoveDispDirectionSettingData::getFields() {
    using Self = ObjectMoveDispDirectionSettingData;
    static constexpr Field fields[] = {
        field<&Self::mUpOperationKeyId>("upOperationKeyId", required),
        field<&Self::mDownOperationKeyId>("downOperationKeyId", required),
        field<&Self::mLeftOperationKeyId>("leftOperationKeyId", required),
        field<&Self::mRightOperationKeyId>("rightOperationKeyId", required),
    };
    return fields;
}

bool ObjectMoveDispDirectionSettingData::init(const json::Value& json) {
    setActionInfoList(readDictionary<ObjectActionInfoList>(json::member(json, "actionInfoList")));
    return !json::has(json, "upOperationKeyId") || readFields(this, getFields(), json); // all four keys or none
}

bool ObjectMoveDispDirectionSettingData::checkExistsActionInfo(int actionId) const {
    for (const ObjectActionInfoList* info : cocos2d::walk<ObjectActionInfoList>(mActionInfoList)) {
        if (info->mActionId == actionId && !info->mDisabled) return true;
    }
    return false;
}

FieldTable ObjectActionInfoList::getFields() {
    using Self = ObjectActionInfoList;
    static constexpr Field fields[] = {
        field<&Self::mActionId>("actionId", required),
        field<&Self::mDisabled>("disabled", required),
        field<&Self::mId>("id", required),
    };
    return fields;
}

bool ObjectActionInfoList::init(const json::Value& json) { return readFields(this, getFields(), json); }

FieldTable ObjectPhysicsSettingData::getFields() {
    using Self = ObjectPhysicsSettingData;
    static constexpr Field fields[] = {
        field<&Self::mPhysicsAffected>("physicsAffected", required),
        field<&Self::mAffectPhysics>("affectPhysics", required),
        field<&Self::mFollowConnectedPhysics>("followConnectedPhysics", required),
        field<&Self::mTemplateId>("templateId", required),
        field<&Self::mDensity>("density", required),
        field<&Self::mMass>("mass", required),
        field<&Self::mFriction>("friction", required),
        field<&Self::mRepulsion>("repulsion", required),
    };
    return fields;
}

bool ObjectPhysicsSettingData::init(const json::Value& json) {
    setNonCollisionGroup(readIntegers(json::member(json, "nonCollisionGroup")));
    return readFields(this, getFields(), json);
}

FieldTable ObjectViewportLightSettingData::getFields() {
    using Self = ObjectViewportLightSettingData;
    static constexpr Field fields[] = {
        field<&Self::mId>("id", required),
        field<&Self::mName>("name", required),
        field<&Self::mViewport>("viewport", required),
        field<&Self::mAngleRange>("angleRange", required),
        field<&Self::mRadius>("radius", required),
        field<&Self::mScaleX>("scaleX", required),
        field<&Self::mScaleY>("scaleY", required),
        field<&Self::mRotation>("rotation", required),
        field<&Self::mColoring>("coloring", required),
        field<&Self::mA>("a", required),
        field<&Self::mR>("r", required),
        field<&Self::mG>("g", required),
        field<&Self::mB>("b", required),
        field<&Self::mDefocusCircumferenceFlag>("defocusCircumferenceFlag", required),
        field<&Self::mDefocusCircumference>("defocusCircumference", required),
        field<&Self::mPositionType>("positionType", required),
        field<&Self::mConnectionId>("connectionId", required),
        field<&Self::mAdjustX>("adjustX", required),
        field<&Self::mAdjustY>("adjustY", required),
    };
    return fields;
}

bool ObjectViewportLightSettingData::init(const json::Value& json) {
    readSwitch(json);
    return readFields(this, getFields(), json);
}

FieldTable ObjectCommonActionSettingData::getFields() {
    using Self = ObjectCommonActionSettingData;
    static constexpr Field fields[] = {
        field<&Self::mId>("id", required),
    };
    return fields;
}

bool ObjectCommonActionSettingData::init(const json::Value& json) {
    setObjActionLink(ObjectActionLinkData::create(json::member(json, "objActionLink")));
    setObjAction(ObjectActionData::create(json::member(json, "objAction")));
    setObjActionLink2(ObjectActionLinkData::create(json::member(json, "objActionLink2")));
    for (ObjectActionLinkData* link : {mObjActionLink.get(), mObjActionLink2.get()})
        link->setCommonActionSettingData(this);
    return readFields(this, getFields(), json);
}

// The links may outlive this record, to which they hold a plain pointer.
ObjectCommonActionSettingData::~ObjectCommonActionSettingData() {
    for (ObjectActionLinkData* link : {mObjActionLink.get(), mObjActionLink2.get()}) {
        if (link && link->getCommonActionSettingData() == this) link->setCommonActionSettingData(nullptr);
    }
}

FieldTable ObjectCommonActionGroupData::getFields() {
    using Self = ObjectCommonActionGroupData;
    static constexpr Field fields[] = {
        field<&Self::mId>("id", required),
        field<&Self::mName>("name", required),
        field<&Self::mA>("a", required),
        field<&Self::mR>("r", required),
        field<&Self::mG>("g", required),
        field<&Self::mB>("b", required),
        field<&Self::mX>("x", required),
        field<&Self::mY>("y", required),
        field<&Self::mWidth>("width", required),
        field<&Self::mHeight>("height", required),
        field<&Self::mCollapsed>("collapsed", required),
    };
    return fields;
}

bool ObjectCommonActionGroupData::init(const json::Value& json) {
    setActionIdList(readIntegers(json::member(json, "actionIdList")));
    return readFields(this, getFields(), json);
}

FieldTable ObjectAroundCharacterViewSettingData::getFields() {
    using Self = ObjectAroundCharacterViewSettingData;
    static constexpr Field fields[] = {
        field<&Self::mTileOn>("tileOn", required),
        field<&Self::mObjectOn>("objectOn", required),
        field<&Self::mViewType>("viewType", required),
        field<&Self::mMultiplyFill>("multiplyFill", required),
        field<&Self::mFillA>("fillA", required),
        field<&Self::mFillR>("fillR", required),
        field<&Self::mFillG>("fillG", required),
        field<&Self::mFillB>("fillB", required),
        field<&Self::mTransparency>("transparency", required),
        field<&Self::mWidth>("width", required),
        field<&Self::mHeight>("height", required),
    };
    return fields;
}

bool ObjectAroundCharacterViewSettingData::init(const json::Value& json) { return readFields(this, getFields(), json); }

FieldTable ObjectInvincibleSettingData::getFields() {
    using Self = ObjectInvincibleSettingData;
    static constexpr Field fields[] = {
        field<&Self::mId>("id", required),
        field<&Self::mName>("name", required),
        field<&Self::mDuration300>("duration300", required),
        field<&Self::mInfinite>("infinite", required),
        field<&Self::mFilterEffectFlag>("filterEffectFlag", required),
        field<&Self::mWink>("wink", required),
        field<&Self::mWinkInterval300>("winkInterval300", required),
        field<&Self::mFinishWink>("finishWink", required),
        field<&Self::mFinishWinkInterval300>("finishWinkInterval300", required),
        field<&Self::mFinishWinkDuration300>("finishWinkDuration300", required),
        field<&Self::mWallAreaAttack>("wallAreaAttack", required),
        field<&Self::mPlayBgm>("playBgm", required),
        field<&Self::mBgmId>("bgmId", required),
    };
    return fields;
}

bool ObjectInvincibleSettingData::init(const json::Value& json) {
    readSwitch(json);
    setFilterEffect(FilterEffect::create(json::member(json, "filterEffect")));
    return readFields(this, getFields(), json);
}

FieldTable ObjectDamagedSettingData::getFields() {
    using Self = ObjectDamagedSettingData;
    static constexpr Field fields[] = {
        field<&Self::mId>("id", required),
        field<&Self::mName>("name", required),
        field<&Self::mDamagedRateFlag>("damagedRateFlag", required),
        field<&Self::mDamagedRate>("damagedRate", required),
        field<&Self::mDamagedScript>("damagedScript", required),
        field<&Self::mCritical>("critical", required),
        field<&Self::mCriticalRate>("criticalRate", required),
        field<&Self::mAttributeType>("attributeType", required),
        field<&Self::mAttributePresetId>("attributePresetId", required),
        field<&Self::mAttributeValue>("attributeValue", required),
        field<&Self::mAttributeEqual>("attributeEqual", required),
        field<&Self::mDuration300>("duration300", required),
        field<&Self::mFilterEffectFlag>("filterEffectFlag", required),
        field<&Self::mWink>("wink", required),
        field<&Self::mWinkInterval300>("winkInterval300", required),
        field<&Self::mDioGameSpeed>("dioGameSpeed", required),
        field<&Self::mDioEffectDuration>("dioEffectDuration", required),
        field<&Self::mDioReceiving>("dioReceiving", required),
        field<&Self::mDioRecvParent>("dioRecvParent", required),
        field<&Self::mDioRecvChild>("dioRecvChild", required),
        field<&Self::mDioDealing>("dioDealing", required),
        field<&Self::mDioDealParent>("dioDealParent", required),
        field<&Self::mDioDealChild>("dioDealChild", required),
        field<&Self::mPlaySe>("playSe", required),
        field<&Self::mSeId>("seId", required),
    };
    return fields;
}

bool ObjectDamagedSettingData::init(const json::Value& json) {
    readSwitch(json);
    readFields(this, getFields(), json);
    if (mFilterEffectFlag) setFilterEffect(FilterEffect::create(json::member(json, "filterEffect")));
    return true;
}

FieldTable ObjectMoveRestrictionSettingData::getFields() {
    using Self = ObjectMoveRestrictionSettingData;
    static constexpr Field fields[] = {
        field<&Self::mId>("id", required),     field<&Self::mName>("name", required),
        field<&Self::mLeft>("left", required), field<&Self::mRight>("right", required),
        field<&Self::mTop>("top", required),   field<&Self::mBottom>("bottom", required),
    };
    return fields;
}

bool ObjectMoveRestrictionSettingData::init(const json::Value& json) {
    readSwitch(json);
    return readFields(this, getFields(), json);
}

} // namespace norv::data
