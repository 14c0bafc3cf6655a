#include "data/OthersData.h"

#include "data/RecordLists.h"
#include "data/SwitchVariableAssignData.h"

#include <cmath>

namespace norv::data {

namespace {

const Field pointFields[] = {
    field<&OthersData::Point::mId>("id", required),
    field<&OthersData::Point::mMove>("move", required),
    field<&OthersData::Point::mOffsetX>("offsetX", required),
    field<&OthersData::Point::mOffsetY>("offsetY", required),
    field<&OthersData::Point::mSwitchId>("switchId", optional),
    field<&OthersData::Point::mSwitchObjectId>("switchObjectId", optional),
    field<&OthersData::Point::mSwitchQualifierId>("switchQualifierId", optional),
};

const Field cameraFields[] = {
    field<&OthersCameraData::mInitialPlayerPosition>("initialPlayerPosition", required),
    field<&OthersCameraData::mX>("x", required),
    field<&OthersCameraData::mY>("y", required),
    field<&OthersCameraData::mWidth>("width", required),
    field<&OthersCameraData::mHeight>("height", required),
    field<&OthersCameraData::mFollowTargetType>("followTargetType", required),
    field<&OthersCameraData::mObjectId>("objectId", required),
    field<&OthersCameraData::mCourseScenePartId>("courseScenePartId", required),
    field<&OthersCameraData::mStartPointId>("startPointId", required),
    field<&OthersCameraData::mScrollToShowAllPlayers>("scrollToShowAllPlayers", required),
    field<&OthersCameraData::mScaleToShowAllPlayers>("scaleToShowAllPlayers", required),
    field<&OthersCameraData::mMaxScaling>("maxScaling", required),
    field<&OthersCameraData::mSwitchObjectId>("switchObjectId", required),
    field<&OthersCameraData::mSwitchQualifierId>("switchQualifierId", required),
    field<&OthersCameraData::mSwitchId>("switchId", required),
};

const Field courseFields[] = {
    field<&OthersCourseData::mR>("r", required),
    field<&OthersCourseData::mG>("g", required),
    field<&OthersCourseData::mB>("b", required),
    field<&OthersCourseData::mA>("a", required),
    field<&OthersCourseData::mX>("x", required),
    field<&OthersCourseData::mY>("y", required),
    field<&OthersCourseData::mLoopCount>("loopCount", required),
    field<&OthersCourseData::mLoopUnlimited>("loopUnlimited", required),
    field<&OthersCourseData::mEndReverseMove>("endReverseMove", required),
};

const Field circleFields[] = {
    field<&OthersCircleCourseData::mRadiusX>("radiusX", required),
    field<&OthersCircleCourseData::mRadiusY>("radiusY", required),
    field<&OthersCircleCourseData::mReverseCourse>("reverseCourse", optional),
};

const Field slopeFields[] = {
    field<&OthersSlopeData::mStartX>("startX", required),
    field<&OthersSlopeData::mStartY>("startY", required),
    field<&OthersSlopeData::mEndX>("endX", required),
    field<&OthersSlopeData::mEndY>("endY", required),
    field<&OthersSlopeData::mPassableFromUpper>("passableFromUpper", required),
    field<&OthersSlopeData::mPassableFromLower>("passableFromLower", required),
    field<&OthersSlopeData::mObjectGroupBit>("objectGroupBit", optional),
    field<&OthersSlopeData::mMoveObjectAlongSlope>("moveObjectAlongSlope", optional),
};

const Field loopFields[] = {
    field<&OthersLoopData::mX>("x", required),
    field<&OthersLoopData::mY>("y", required),
    field<&OthersLoopData::mRotation>("rotation", required),
    field<&OthersLoopData::mRadius>("radius", required),
    field<&OthersLoopData::mStartX>("startX", required),
    field<&OthersLoopData::mStartY>("startY", required),
    field<&OthersLoopData::mEndX>("endX", required),
    field<&OthersLoopData::mEndY>("endY", required),
    field<&OthersLoopData::mNeedMoveFlag>("needMoveFlag", required),
    field<&OthersLoopData::mNeedMove>("needMove", required),
    field<&OthersLoopData::mMoveToEnd>("moveToEnd", required),
    field<&OthersLoopData::mDisabledFromRight>("disabledFromRight", required),
    field<&OthersLoopData::mDisabledFromLeft>("disabledFromLeft", required),
};

} // namespace

FieldTable OthersData::Point::getFields() { return pointFields; }
bool OthersData::Point::init(const json::Value& json) {
    setSwitchVariableAssignList(readArray<SwitchVariableAssignData>(json::member(json, "switchVariableAssignList")));
    return readFields(this, pointFields, json);
}

FieldTable OthersCameraData::getFields() { return cameraFields; }
bool OthersCameraData::init(const json::Value& json) { return readFields(this, cameraFields, json); }

FieldTable OthersCourseData::getFields() { return courseFields; }
bool OthersCourseData::readCourse(const json::Value& json) {
    setPointList(readArray<Point>(json::member(json, "pointList")));
    return readFields(this, courseFields, json);
}

bool OthersLineCourseData::init(const json::Value& json) {
    mConnectEndAndStart = json::getBool(json, "connectEndAndStart");
    return readCourse(json);
}

bool OthersCurveCourseData::init(const json::Value& json) {
    mConnectEndAndStart = json::getBool(json, "connectEndAndStart");
    return readCourse(json);
}

FieldTable OthersCircleCourseData::getFields() { return circleFields; }
bool OthersCircleCourseData::init(const json::Value& json) {
    return readCourse(json) && readFields(this, circleFields, json);
}

FieldTable OthersSlopeData::getFields() { return slopeFields; }
bool OthersSlopeData::init(const json::Value& json) {
    readGround(json);
    setGravityEffectChange(std::trunc(getGravityEffectChange())); // a whole number, unlike for tiles
    return readFields(this, slopeFields, json);
}

FieldTable OthersLoopData::getFields() { return loopFields; }
bool OthersLoopData::init(const json::Value& json) { return readFields(this, loopFields, json); }

} // namespace norv::data
