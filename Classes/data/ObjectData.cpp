#include "data/ObjectData.h"

#include "data/PhysicsPartData.h"
#include "data/RecordLists.h"
#include "data/SwitchVariableData.h"

#include <algorithm>
#include <string_view>

namespace norv::data {

namespace {

using cocos2d::__Array;
using cocos2d::__Dictionary;

// Reads the links that join two actions of this object. "typeIdPair" names the kind of both ends, and 0 is an action. A
// link that doesn't name both ends leads nowhere.
__Dictionary* readActionLinks(const json::Value& list, const __Dictionary* actions) {
    __Dictionary* links = __Dictionary::create();
    for (const json::Value& element : json::Elements(list)) {
        const cocos2d::AutoreleaseScope scope;
        const json::Elements ends = json::elements(element, "typeIdPair");
        if (std::any_of(ends.begin(), ends.end(),
                        [](auto& end) { return json::toInt(json::Elements(end).at(0)) != 0; }))
            continue;
        auto* link = createOrReport<ObjectActionLinkData>(element);
        if (!link) continue;
        if (link->getActionIdPair()->count() < 2) {
            reportSkipped(element);
            continue;
        }
        for (int end = 0; actions->count() > 0 && end < 2; ++end) {
            const int action = link->getActionIdPair(end);
            if (action > 0 && !actions->objectForKey(action))
                Mistakes::note(element, "joins an action that isn't there");
        }
        addRecord(links, link, element);
    }
    return links;
}

void readPhysicsParts(const json::Value& list, __Dictionary* parts) {
    for (const json::Value& element : json::Elements(list)) {
        const cocos2d::AutoreleaseScope scope;
        if (json::getBool(element, "folder")) {
            readPhysicsParts(json::member(element, "children"), parts);
        } else if (auto* part = createOrReport<PhysicsPartData>(element)) {
            parts->setObject(part, part->getPriority());
        }
    }
}

} // namespace

bool ObjectData::init(const json::Value& json) {
    if (readFolder(this, json)) return true;
    Mistakes::enter(static_cast<int>(getId()));
    readParameters(json);
    readLists(json);
    return true;
}

FieldTable ObjectData::getFields() {
    using Self = ObjectData;
    static constexpr Field fields[] = {
        field<&Self::mGroup>("group", required),
        field<&Self::mAnimationId>("animationId", required),
        field<&Self::mOperatable>("operatable", required),
        field<&Self::mPriority>("priority", required),
        field<&Self::mDispPriority>("dispPriority", optional),
        field<&Self::mHitObjectGroupBit>("hitObjectGroupBit", required),
        field<&Self::mCollideWithObjectGroupBit>("collideWithObjectGroupBit", required),
        field<&Self::mCollideWithTileGroupBit>("collideWithTileGroupBit", required),
        field<&Self::mMemo>("memo", required),
        field<&Self::mInitialActionId>("initialActionId", required),
        field<&Self::mInitialDisplayDirectionFlag>("initialDisplayDirectionFlag", required),
        field<&Self::mInitialDisplayDirection>("initialDisplayDirection", required),
        field<&Self::mTestplayOnly>("testplayOnly", required),
        field<&Self::mAppearCondition>("appearCondition", required),
        field<&Self::mAppearConditionTileCount>("appearConditionTileCount", required),
        field<&Self::mReappearCondition>("reappearCondition", required),
        field<&Self::mReappearConditionTileCount>("reappearConditionTileCount", required),
        field<&Self::mHp>("hp", required),
        field<&Self::mMaxHp>("maxHp", required),
        field<&Self::mMinAttack>("minAttack", required),
        field<&Self::mMaxAttack>("maxAttack", required),
        field<&Self::mInitialDamageRate>("initialDamageRate", required),
        field<&Self::mDamageVariationValue>("damageVariationValue", optional),
        field<&Self::mCritical>("critical", required),
        field<&Self::mCriticalRatio>("criticalRatio", required),
        field<&Self::mCriticalIncidence>("criticalIncidence", required),
        field<&Self::mInvincibleOnDamaged>("invincibleOnDamaged", required),
        field<&Self::mInvincibleDuration300>("invincibleDuration300", required),
        field<&Self::mWinkWhenInvincible>("winkWhenInvincible", required),
        field<&Self::mWinkInterval300>("winkInterval300", optional),
        field<&Self::mDisappearWhenHp0>("disappearWhenHp0", required),
        field<&Self::mDisappearWhenOutOfCamera>("disappearWhenOutOfCamera", required),
        field<&Self::mDisappearCameraMarginTileCount>("disappearCameraMarginTileCount", required),
        field<&Self::mFixedInCamera>("fixedInCamera", required),
        field<&Self::mPushedbackByObject>("pushedbackByObject", optional),
        field<&Self::mTakeoverStatesAtSceneEnd>("takeoverStatesAtSceneEnd", optional),
        field<&Self::mMoveType>("moveType", required),
        field<&Self::mNormalAccelMove>("normalAccelMove", required),
        field<&Self::mTankAccelMove>("tankAccelMove", required),
        field<&Self::mCarAccelMove>("carAccelMove", required),
        field<&Self::mSlipOnSlope>("slipOnSlope", required),
        field<&Self::mDiagonalMoveWithPolar>("diagonalMoveWithPolar", required),
        field<&Self::mMoveAroundWithinDots>("moveAroundWithinDots", optional),
        field<&Self::mDotsToMoveAround>("dotsToMoveAround", optional),
        field<&Self::mUpMoveKeyId>("upMoveKeyId", required),
        field<&Self::mDownMoveKeyId>("downMoveKeyId", required),
        field<&Self::mLeftMoveKeyId>("leftMoveKeyId", required),
        field<&Self::mRightMoveKeyId>("rightMoveKeyId", required),
        field<&Self::mForwardMoveKeyId>("forwardMoveKeyId", required),
        field<&Self::mBackwardMoveKeyId>("backwardMoveKeyId", required),
        field<&Self::mLeftTurnKeyId>("leftTurnKeyId", required),
        field<&Self::mRightTurnKeyId>("rightTurnKeyId", required),
        field<&Self::mHorizontalMove>("horizontalMove", required),
        field<&Self::mVerticalMove>("verticalMove", required),
        field<&Self::mHorizontalAccel>("horizontalAccel", required),
        field<&Self::mHorizontalMaxMove>("horizontalMaxMove", required),
        field<&Self::mHorizontalDecel>("horizontalDecel", required),
        field<&Self::mVerticalAccel>("verticalAccel", required),
        field<&Self::mVerticalMaxMove>("verticalMaxMove", required),
        field<&Self::mVerticalDecel>("verticalDecel", required),
        field<&Self::mForwardMove>("forwardMove", required),
        field<&Self::mBackwardMove>("backwardMove", required),
        field<&Self::mForwardAccel>("forwardAccel", required),
        field<&Self::mForwardMaxMove>("forwardMaxMove", required),
        field<&Self::mForwardDecel>("forwardDecel", required),
        field<&Self::mBackwardAccel>("backwardAccel", required),
        field<&Self::mBackwardMaxMove>("backwardMaxMove", required),
        field<&Self::mBackwardDecel>("backwardDecel", required),
        field<&Self::mLeftTurn>("leftTurn", required),
        field<&Self::mRightTurn>("rightTurn", required),
        field<&Self::mJumpInitialSpeed>("jumpInitialSpeed", required),
        field<&Self::mGravity>("gravity", required),
        field<&Self::mMovableWhenJumping>("movableWhenJumping", required),
        field<&Self::mMovableWhenFalling>("movableWhenFalling", required),
        field<&Self::mFallOnCollideWithWall>("fallOnCollideWithWall", optional),
        field<&Self::mFallOnCollideWithHitbox>("fallOnCollideWithHitbox", optional),
        field<&Self::mJumpInputOperationKeyId>("jumpInputOperationKeyId", optional),
        field<&Self::mAffectInputDuration300>("affectInputDuration300", required),
        field<&Self::mLimitFalldownAmount>("limitFalldownAmount", required),
        field<&Self::mMaxFalldownAmount>("maxFalldownAmount", required),
        field<&Self::mAfterimage>("afterimage", required),
        field<&Self::mAfterimageCount>("afterimageCount", required),
        field<&Self::mAfterimageInterval>("afterimageInterval", required),
        field<&Self::mAfterimageDuration300>("afterimageDuration300", required),
        field<&Self::mFillAfterimage>("fillAfterimage", required),
        field<&Self::mFillAfterimageA>("fillAfterimageA", required),
        field<&Self::mFillAfterimageR>("fillAfterimageR", required),
        field<&Self::mFillAfterimageG>("fillAfterimageG", required),
        field<&Self::mFillAfterimageB>("fillAfterimageB", required),
        field<&Self::mFadeoutAfterimage>("fadeoutAfterimage", required),
        field<&Self::mFadeoutAfterimageStart300>("fadeoutAfterimageStart300", required),
        field<&Self::mAfterimageAnimationId>("afterimageAnimationId", required),
        field<&Self::mFollowType>("followType", required),
        field<&Self::mFollowPrecision>("followPrecision", optional),
        field<&Self::mFollowIntervalByTime300>("followIntervalByTime300", required),
        field<&Self::mFollowIntervalByLocusLength>("followIntervalByLocusLength", required),
        field<&Self::mChildDamageType>("childDamageType", required),
        field<&Self::mTakeOverDamageRateToParent>("takeOverDamageRateToParent", optional),
        field<&Self::mUnattackableToParent>("unattackableToParent", required),
        field<&Self::mTakeoverDispDirection>("takeoverDispDirection", optional),
        field<&Self::mTakeoverAngle>("takeoverAngle", required),
        field<&Self::mTakeoverScaling>("takeoverScaling", required),
        field<&Self::mTakeoverIntensity>("takeoverIntensity", required),
        field<&Self::mDisappearSettingFlag>("disappearSettingFlag", required),
        field<&Self::mFireBulletSettingFlag>("fireBulletSettingFlag", required),
        field<&Self::mEffectSettingFlag>("effectSettingFlag", required),
        field<&Self::mConnectSettingFlag>("connectSettingFlag", required),
        field<&Self::mMoveDispDirectionSettingFlag>("moveDispDirectionSettingFlag", required),
        field<&Self::mPhysicsSettingFlag>("physicsSettingFlag", required),
        field<&Self::mViewportLightSettingFlag>("viewportLightSettingFlag", required),
        field<&Self::mCommonActionSettingFlag>("commonActionSettingFlag", required),
        field<&Self::mAroundCharacterViewSettingFlag>("aroundCharacterViewSettingFlag", required),
        field<&Self::mInvincibleSettingFlag>("invincibleSettingFlag", required),
        field<&Self::mDamagedSettingFlag>("damagedSettingFlag", required),
        field<&Self::mMoveRestrictionSettingFlag>("moveRestrictionSettingFlag", optional),
        field<&Self::mPriorityInPhysics>("priorityInPhysics", optional),
        field<&Self::mDatabaseId>("databaseId", required),
    };
    return fields;
}

void ObjectData::readParameters(const json::Value& json) {
    readFields(this, getFields(), json);
    if (!json::has(json, "minAttack")) mMinAttack = json::getInt(json, "initialAttack");
    if (!json::has(json, "winkInterval300")) mWinkInterval300 = json::getInt(json, "winkDuration300");
    mUseAnimationAfterimage = json::getBool(json, "useAnimationAfterimage");
    mFollowIntervalByTime300 = std::max(mFollowIntervalByTime300, 0.0);
    mFollowIntervalByLocusLength = std::max(mFollowIntervalByLocusLength, 0.0);
}

void ObjectData::readLists(const json::Value& json) {
    const auto member = [&json](const char* key) -> const json::Value& { return json::member(json, key); };
    setActionList(readDictionary<ObjectActionData>(member("actionList")));
    setActionLinkList(readActionLinks(member("actionLinkList"), mActionList));
    setActionGroupList(readDictionary<ObjectActionGroupData>(member("actionGroupList")));

    if (json::has(json, "disappearSetting"))
        setDisappearSetting(createOrReport<ObjectDisappearSettingData>(member("disappearSetting")));
    setFireBulletSettingList(readDictionary<ObjectFireBulletSettingData>(member("fireBulletSettingList")));
    setEffectSettingList(readDictionary<ObjectEffectSettingData>(member("effectSettingList")));
    setConnectSettingList(readDictionary<ObjectConnectSettingData>(member("connectSettingList")));
    if (json::has(json, "additionalDisplayList"))
        setAdditionalDisplayList(readDictionary<ObjectAdditionalDisplayData>(member("additionalDisplayList")));
    setMoveDispDirectionSetting(ObjectMoveDispDirectionSettingData::create(member("moveDispDirectionSetting")));
    setPhysicsSetting(ObjectPhysicsSettingData::create(member("physicsSetting")));
    setPhysicsPartList(__Dictionary::create());
    readPhysicsParts(member("physicsPartList"), mPhysicsPartList);
    setViewportLightSettingList(readDictionary<ObjectViewportLightSettingData>(member("viewportLightSettingList")));
    setCommonActionSettingList(readDictionary<ObjectCommonActionSettingData>(member("commonActionSettingList")));
    setCommonActionGroup(ObjectCommonActionGroupData::create(member("commonActionGroup")));
    setAroundCharacterViewSetting(ObjectAroundCharacterViewSettingData::create(member("aroundCharacterViewSetting")));
    setInvincibleSettingList(readDictionary<ObjectInvincibleSettingData>(member("invincibleSettingList")));
    setDamagedSettingList(readDictionary<ObjectDamagedSettingData>(member("damagedSettingList")));
    setMoveRestrictionSettingList(
        readDictionary<ObjectMoveRestrictionSettingData>(member("moveRestrictionSettingList")));

    setVariableList(readDictionary<VariableData>(member("variableList")));
    setSwitchList(readDictionary<SwitchData>(member("switchList")));
    if (mActionList->count() > 0 && mInitialActionId > 0 && !getActionData(mInitialActionId))
        Mistakes::note(member("initialActionId"), "leads nowhere");
}

namespace {

template<class Record>
Record* find(const __Dictionary* list, int id) {
    return list ? static_cast<Record*>(list->objectForKey(id)) : nullptr;
}

// Calls visit with every record that is no folder, until a call returns true; then returns that record.
template<class Record, class Visit>
Record* visitItems(const __Dictionary* list, const Visit& visit) {
    for (Record* record : cocos2d::walk<Record>(list)) {
        if (Record* found = visitItems<Record>(record->getChildren(), visit)) return found;
        if (!record->getFolder() && visit(record)) return record;
    }
    return nullptr;
}

template<class Record>
Record* findItem(const __Dictionary* list, int id) {
    return visitItems<Record>(list, [id](Record* record) { return static_cast<int>(record->getId()) == id; });
}
template<class Record>
Record* findItem(const __Dictionary* list, const char* name) {
    return visitItems<Record>(list, [name](Record* record) { return std::string_view(record->getName()) == name; });
}
template<class Record>
__Array* listItems(const __Dictionary* list) {
    __Array* items = __Array::create();
    visitItems<Record>(list, [items](Record* record) { return items->addObject(record), false; });
    return items;
}

int groupBit(int group) { return static_cast<int>(1u << (group & 31)); }

} // namespace

ObjectActionData* ObjectData::getActionData(int actionId) const {
    if (auto* action = find<ObjectActionData>(mActionList, actionId)) return action;
    if (!mCommonActionSettingFlag) return nullptr;
    for (const auto* common : cocos2d::walk<ObjectCommonActionSettingData>(mCommonActionSettingList)) {
        ObjectActionData* action = common->getObjAction();
        if (static_cast<int>(action->getId()) == actionId) return action;
    }
    return nullptr;
}
ObjectActionLinkData* ObjectData::getActionLinkData(int linkId) const {
    return find<ObjectActionLinkData>(mActionLinkList, linkId);
}
ObjectActionGroupData* ObjectData::getActionGroupData(int id) const {
    return find<ObjectActionGroupData>(mActionGroupList, id);
}
ObjectFireBulletSettingData* ObjectData::getFireBulletSettingData(int id) const {
    return find<ObjectFireBulletSettingData>(mFireBulletSettingList, id);
}
ObjectViewportLightSettingData* ObjectData::getViewportLightSettingData(int id) const {
    return find<ObjectViewportLightSettingData>(mViewportLightSettingList, id);
}

VariableData* ObjectData::getVariableData(int id) const { return findItem<VariableData>(mVariableList, id); }
SwitchData* ObjectData::getSwitchData(int id) const { return findItem<SwitchData>(mSwitchList, id); }
VariableData* ObjectData::getVariableDataByName(const char* name) const {
    return findItem<VariableData>(mVariableList, name);
}
SwitchData* ObjectData::getSwitchDataByName(const char* name) const { return findItem<SwitchData>(mSwitchList, name); }
__Array* ObjectData::getVariableArray() const { return listItems<VariableData>(mVariableList); }
__Array* ObjectData::getSwitchArray() const { return listItems<SwitchData>(mSwitchList); }

int ObjectData::getGroupBit() const { return groupBit(mGroup); }
bool ObjectData::isCollideWithObjectGroup(int group) const { return mCollideWithObjectGroupBit & groupBit(group); }
bool ObjectData::isCollideWith(const ObjectData* other) const {
    return isCollideWithObjectGroup(other->mGroup) && other->isCollideWithObjectGroup(mGroup);
}

} // namespace norv::data
