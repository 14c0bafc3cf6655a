#include "data/ObjectCommands_move.h"

#include "data/Json.h"
#include "script/JsProperties.h"

namespace norv::data {

FieldTable ObjectCommandTemplateMoveData::getFields() {
    static constexpr Field fields[] = {
        field<&Self::mMoveType>("moveType", required, 2),
        field<&Self::mHorizontalMoveStartRight>("horizontalMoveStartRight", required),
        field<&Self::mHorizontalMoveDuration300>("horizontalMoveDuration300", required, 300),
        field<&Self::mHorizontalInfinite>("horizontalInfinite", required),
        field<&Self::mVerticalMoveStartDown>("verticalMoveStartDown", required),
        field<&Self::mVerticalMoveDuration300>("verticalMoveDuration300", required, 300),
        field<&Self::mVerticalInfinite>("verticalInfinite", required),
        field<&Self::mRandomMoveDuration300>("randomMoveDuration300", required, 300),
        field<&Self::mRandomMoveStop300>("randomMoveStop300", required, 300),
        field<&Self::mNearObjectGroup>("nearObjectGroup", optional),
        field<&Self::mNearObjectLockedObjectPrior>("nearObjectLockedObjectPrior", optional),
        field<&Self::mApartNearObjectGroup>("apartNearObjectGroup", optional),
        field<&Self::mApartNearObjectLockedObjectPrior>("apartNearObjectLockedObjectPrior", optional),
        field<&Self::mFallFromStep>("fallFromStep", required, true),
        field<&Self::mIgnoreOtherObjectWallArea>("ignoreOtherObjectWallArea", required),
        field<&Self::mIgnoreWall>("ignoreWall", required),
    };
    return fields;
}

// Older projects know only players as near objects.
bool ObjectCommandTemplateMoveData::readRest(const json::Value& own) {
    if (!json::has(own, "nearObjectLockedObjectPrior"))
        mNearObjectLockedObjectPrior = json::getBool(own, "nearPlayerLockedPlayerPrior");
    if (!json::has(own, "apartNearObjectLockedObjectPrior"))
        mApartNearObjectLockedObjectPrior = json::getBool(own, "apartNearPlayerLockedPlayerPrior");
    return true;
}
bool ObjectCommandTemplateMoveData::readRest(void* context, void* object) { // here the older name wins
    getJsBoolProperty(context, object, "nearPlayerLockedPlayerPrior", &mNearObjectLockedObjectPrior);
    getJsBoolProperty(context, object, "apartNearPlayerLockedPlayerPrior", &mApartNearObjectLockedObjectPrior);
    return true;
}

FieldTable ObjectCommandObjectMoveData::getFields() {
    static constexpr Field fields[] = {
        field<&Self::mMoveType>("moveType", required),
        field<&Self::mAngle>("angle", required),
        field<&Self::mMoveDistance>("moveDistance", required, 128),
        field<&Self::mPosX>("posX", required),
        field<&Self::mPosY>("posY", required),
        field<&Self::mMoveInDisplayCoordinates>("moveInDisplayCoordinates", optional),
        field<&Self::mFollowCameraMoving>("followCameraMoving", optional),
        field<&Self::mCenterObjectId>("centerObjectId", required, -1),
        field<&Self::mCenterQualifierId>("centerQualifierId", required, -1),
        field<&Self::mCenterAdjustX>("centerAdjustX", required),
        field<&Self::mCenterAdjustY>("centerAdjustY", required),
        field<&Self::mConnectId>("connectId", optional, -1),
        field<&Self::mUseObjectParameter>("useObjectParameter", required, true),
        field<&Self::mChangeMoveSpeed>("changeMoveSpeed", required, 100),
        field<&Self::mMoveDuration300>("moveDuration300", required, 300),
        field<&Self::mFitDispDirToMoveDir>("fitDispDirToMoveDir", required),
        field<&Self::mDispWhileMoving>("dispWhileMoving", required, true),
        field<&Self::mStopActionWhileMoving>("stopActionWhileMoving", required),
        field<&Self::mStopAnimWhileMoving>("stopAnimWhileMoving", required),
        field<&Self::mFinalGridMagnet>("finalGridMagnet", required),
    };
    return fields;
}

bool ObjectCommandObjectMoveData::readRest(void* context, void* object) {
    readTargets(context, object, -1, {"playerObject", "enemyObject", false});
    return true;
}

FieldTable ObjectCommandObjectPushPullData::getFields() {
    static constexpr Field fields[] = {
        field<&Self::mDirectionType>("directionType", required),
        field<&Self::mAngle>("angle", required),
        field<&Self::mRectangle>("rectangle", required, true),
        field<&Self::mRectangleDistance>("rectangleDistance", required, 64),
        field<&Self::mRectangleHeight>("rectangleHeight", required, 64),
        field<&Self::mCircleDistance>("circleDistance", required, 64),
        field<&Self::mArcAngle>("arcAngle", required, 360),
        field<&Self::mEffectRangeBaseConnect>("effectRangeBaseConnect", required),
        field<&Self::mEffectRangeBaseConnectId>("effectRangeBaseConnectId", required, -1),
        field<&Self::mEffectDirectionType>("effectDirectionType", required),
        field<&Self::mEffectDirection>("effectDirection", required),
        field<&Self::mConnectId>("connectId", required, -1),
        field<&Self::mEffectValue>("effectValue", required, 100),
        field<&Self::mDistanceEffect>("distanceEffect", required),
        field<&Self::mNearValue>("nearValue", required, 100),
        field<&Self::mFarValue>("farValue", required, 100),
        field<&Self::mOneTimeEffect>("oneTimeEffect", required),
    };
    return fields;
}

bool ObjectCommandObjectPushPullData::readRest(void* context, void* object) {
    readTargets(context, object, -1, {"playerObject", "enemyObject", false});
    return true;
}

FieldTable ObjectCommandDirectionMoveData::getFields() {
    static constexpr Field fields[] = {
        field<&Self::mDirection>("direction", required, 270),
        field<&Self::mDirectionId>("directionId", required, -2),
        field<&Self::mMoveDistance>("moveDistance", optional),
        field<&Self::mMoveDistanceEnabled>("moveDistanceEnabled", optional),
    };
    return fields;
}

FieldTable ObjectCommandForthBackMoveTurnData::getFields() {
    static constexpr Field fields[] = {
        field<&Self::mMoveType>("moveType", required),
        field<&Self::mTurnType>("turnType", required),
        field<&Self::mDirectionId>("directionId", required, -2),
    };
    return fields;
}

FieldTable ObjectCommandDisplayDirectionMoveData::getFields() {
    static constexpr Field fields[] = {
        field<&Self::mMoveDistance>("moveDistance", required),
        field<&Self::mReverse>("reverse", required),
        field<&Self::mDistanceOverride>("distanceOverride", optional),
    };
    return fields;
}

ObjectCommandDisplayDirectionMoveData* ObjectCommandDisplayDirectionMoveData::create(int moveDistance, bool reverse,
                                                                                     bool distanceOverride) {
    return createRecord<ObjectCommandDisplayDirectionMoveData>(moveDistance, reverse, distanceOverride);
}

bool ObjectCommandDisplayDirectionMoveData::init(int moveDistance, bool reverse, bool distanceOverride) {
    setMoveDistance(moveDistance);
    setReverse(reverse);
    setDistanceOverride(distanceOverride);
    return true;
}

} // namespace norv::data
