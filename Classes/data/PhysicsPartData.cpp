#include "data/PhysicsPartData.h"

#include "data/RecordLists.h"

namespace norv::data {

namespace {

const Field partFields[] = {
    field<&PhysicsPartData::mId>("id", required),
    field<&PhysicsPartData::mLayerIndex>("layerIndex", required),
    field<&PhysicsPartData::mName>("name", required),
    field<&PhysicsPartData::mPriority>("priority", required),
    field<&PhysicsPartData::mDispPriority>("dispPriority", optional),
    field<&PhysicsPartData::mType>("type", required),
};

const Field baseFields[] = {
    field<&PhysicsBaseData::mColoring>("coloring", required),
    field<&PhysicsBaseData::mColorA>("a", required),
    field<&PhysicsBaseData::mColorR>("r", required),
    field<&PhysicsBaseData::mColorG>("g", required),
    field<&PhysicsBaseData::mColorB>("b", required),
    field<&PhysicsBaseData::mImageId>("imageId", required),
    field<&PhysicsBaseData::mPlacementType>("placementType", required),
    field<&PhysicsBaseData::mPlacementX>("placementX", required),
    field<&PhysicsBaseData::mPlacementY>("placementY", required),
    field<&PhysicsBaseData::mScaling>("scaling", required),
    field<&PhysicsBaseData::mInvisible>("invisible", required),
};

const Field forceBaseFields[] = {
    field<&PhysicsForceBaseData::mRotateAccordingToConnectedObject>("rotateAccordingToConnectedObject", required),
    field<&PhysicsForceBaseData::mLimitDirectionRange>("limitDirectionRange", required),
    field<&PhysicsForceBaseData::mEnableBySwitch>("enableBySwitch", required),
    field<&PhysicsForceBaseData::mStrength>("strength", required),
    field<&PhysicsForceBaseData::mDirection>("direction", required),
    field<&PhysicsForceBaseData::mRangeType>("rangeType", required),
    field<&PhysicsForceBaseData::mFanAngle>("fanAngle", required),
    field<&PhysicsForceBaseData::mBandWidth>("bandWidth", required),
    field<&PhysicsForceBaseData::mConnectId>("connectId", required),
    field<&PhysicsForceBaseData::mConnectSubId>("connectSubId", optional),
    field<&PhysicsForceBaseData::mConnectX>("connectX", required),
    field<&PhysicsForceBaseData::mConnectY>("connectY", required),
    field<&PhysicsForceBaseData::mUseVerificationKey>("useVerificationKey", required),
};

const Field diskFields[] = {
    field<&PhysicsDiskData::mX>("x", required),
    field<&PhysicsDiskData::mY>("y", required),
    field<&PhysicsDiskData::mWidth>("width", required),
    field<&PhysicsDiskData::mHeight>("height", required),
    field<&PhysicsDiskData::mRotation>("rotation", required),
    field<&PhysicsDiskData::mDensity>("density", required),
    field<&PhysicsDiskData::mMass>("mass", required),
    field<&PhysicsDiskData::mFriction>("friction", required),
    field<&PhysicsDiskData::mRepulsion>("repulsion", required),
};

const Field pinFields[] = {
    field<&PhysicsPinData::mWidth>("width", required),     field<&PhysicsPinData::mHeight>("height", required),
    field<&PhysicsPinData::mUpperId>("upperId", required), field<&PhysicsPinData::mUpperSubId>("upperSubId", optional),
    field<&PhysicsPinData::mUpperX>("upperX", required),   field<&PhysicsPinData::mUpperY>("upperY", required),
    field<&PhysicsPinData::mLowerId>("lowerId", required), field<&PhysicsPinData::mLowerSubId>("lowerSubId", optional),
    field<&PhysicsPinData::mLowerX>("lowerX", required),   field<&PhysicsPinData::mLowerY>("lowerY", required),
};

const Field linkFields[] = {
    field<&PhysicsLinkData::mWidth>("width", required),
    field<&PhysicsLinkData::mConnectId1>("connectId1", required),
    field<&PhysicsLinkData::mConnectSubId1>("connectSubId1", optional),
    field<&PhysicsLinkData::mConnectX1>("connectX1", required),
    field<&PhysicsLinkData::mConnectY1>("connectY1", required),
    field<&PhysicsLinkData::mConnectId2>("connectId2", required),
    field<&PhysicsLinkData::mConnectSubId2>("connectSubId2", optional),
    field<&PhysicsLinkData::mConnectX2>("connectX2", required),
    field<&PhysicsLinkData::mConnectY2>("connectY2", required),
};

const Field ropeFields[] = {
    field<&PhysicsRopeData::mLength>("length", required),
};

const Field springFields[] = {
    field<&PhysicsSpringData::mFixConnectAngle1>("fixConnectAngle1", required),
    field<&PhysicsSpringData::mFixConnectAngle2>("fixConnectAngle2", required),
    field<&PhysicsSpringData::mSpringConstant>("springConstant", required),
    field<&PhysicsSpringData::mDampingCoefficient>("dampingCoefficient", required),
    field<&PhysicsSpringData::mNaturalLength>("naturalLength", required),
};

const Field axisFields[] = {
    field<&PhysicsAxisData::mAddRightRotation>("addRightRotation", required),
    field<&PhysicsAxisData::mReverseDirection>("reverseDirection", required),
    field<&PhysicsAxisData::mAddBrakeFunction>("addBrakeFunction", required),
    field<&PhysicsAxisData::mEnableBySwitch>("enableBySwitch", required),
    field<&PhysicsAxisData::mRpm>("rpm", required),
    field<&PhysicsAxisData::mTorque>("torque", required),
    field<&PhysicsAxisData::mDampingRatio>("dampingRatio", required),
    field<&PhysicsAxisData::mRightRotationSwitchId>("rightRotationSwitchId", required),
    field<&PhysicsAxisData::mRightRotationSwitchObjectId>("rightRotationSwitchObjectId", required),
    field<&PhysicsAxisData::mRightRotationSwitchQualifierId>("rightRotationSwitchQualifierId", required),
    field<&PhysicsAxisData::mLeftRotationSwitchId>("leftRotationSwitchId", required),
    field<&PhysicsAxisData::mLeftRotationSwitchObjectId>("leftRotationSwitchObjectId", required),
    field<&PhysicsAxisData::mLeftRotationSwitchQualifierId>("leftRotationSwitchQualifierId", required),
    field<&PhysicsAxisData::mBrakeSwitchId>("brakeSwitchId", required),
    field<&PhysicsAxisData::mBrakeSwitchObjectId>("brakeSwitchObjectId", required),
    field<&PhysicsAxisData::mBrakeSwitchQualifierId>("brakeSwitchQualifierId", required),
    field<&PhysicsAxisData::mUseVerificationKey>("useVerificationKey", required),
    field<&PhysicsAxisData::mRightRotationKeyId>("rightRotationKeyId", required),
    field<&PhysicsAxisData::mLeftRotationKeyId>("leftRotationKeyId", required),
    field<&PhysicsAxisData::mBrakeKeyId>("brakeKeyId", required),
};

const Field explosionFields[] = {
    field<&PhysicsExplosionData::mDuration300>("duration300", required),
    field<&PhysicsExplosionData::mEffectiveDistance>("effectiveDistance", required),
    field<&PhysicsExplosionData::mEffectiveInfinite>("effectiveInfinite", required),
    field<&PhysicsExplosionData::mSwitchId>("switchId", required),
    field<&PhysicsExplosionData::mSwitchObjectId>("switchObjectId", required),
    field<&PhysicsExplosionData::mSwitchQualifierId>("switchQualifierId", required),
    field<&PhysicsExplosionData::mKeyId>("keyId", required),
};

const Field forceFields[] = {
    field<&PhysicsForceData::mAttractiveForce>("attractiveForce", required),
    field<&PhysicsForceData::mConstantForce>("constantForce", required),
    field<&PhysicsForceData::mDistance>("distance", required),
    field<&PhysicsForceData::mInfinite>("infinite", required),
    field<&PhysicsForceData::mAttractiveForceSwitchId>("attractiveForceSwitchId", required),
    field<&PhysicsForceData::mAttractiveForceSwitchObjectId>("attractiveForceSwitchObjectId", required),
    field<&PhysicsForceData::mAttractiveForceSwitchQualifierId>("attractiveForceSwitchQualifierId", required),
    field<&PhysicsForceData::mRepulsiveForceSwitchId>("repulsiveForceSwitchId", required),
    field<&PhysicsForceData::mRepulsiveForceSwitchObjectId>("repulsiveForceSwitchObjectId", required),
    field<&PhysicsForceData::mRepulsiveForceSwitchQualifierId>("repulsiveForceSwitchQualifierId", required),
    field<&PhysicsForceData::mAttractiveForceKeyId>("attractiveForceKeyId", required),
    field<&PhysicsForceData::mRepulsiveForceKeyId>("repulsiveForceKeyId", required),
};

// Stands in the order of the types.
struct Kind {
    const char* key;
    cocos2d::Ref* (*create)(const json::Value& json);
};
template<class Record>
cocos2d::Ref* create(const json::Value& json) {
    return Record::create(json);
}
const Kind kinds[] = {
    {"disk", create<PhysicsDiskData>},
    {"rectangle", create<PhysicsRectangleData>},
    {"pin", create<PhysicsPinData>},
    {"rope", create<PhysicsRopeData>},
    {"spring", create<PhysicsSpringData>},
    {"axis", create<PhysicsAxisData>},
    {"explosion", create<PhysicsExplosionData>},
    {"force", create<PhysicsForceData>},
};

} // namespace

FieldTable PhysicsPartData::getFields() { return partFields; }
bool PhysicsPartData::init(const json::Value& json) {
    int partType;
    if (!readAllFields(this, partFields, json) || !json::read(json::member(json, "partType"), partType)) return false;
    mPartType = partType != 0;
    if (mType >= 0 && mType < static_cast<int>(std::size(kinds)))
        setPhysicsData(kinds[mType].create(json::member(json, kinds[mType].key)));
    return true;
}

FieldTable PhysicsBaseData::getFields() { return baseFields; }
bool PhysicsBaseData::init(const json::Value& json) {
    setNonCollisionGroup(readIntegers(json::member(json, "nonCollisionGroup")));
    return readAllFields(this, baseFields, json);
}

FieldTable PhysicsDiskData::getFields() { return diskFields; }
bool PhysicsDiskData::init(const json::Value& json) {
    return PhysicsBaseData::init(json) && readAllFields(this, diskFields, json);
}

FieldTable PhysicsPinData::getFields() { return pinFields; }
bool PhysicsPinData::init(const json::Value& json) {
    return PhysicsBaseData::init(json) && readAllFields(this, pinFields, json);
}

FieldTable PhysicsLinkData::getFields() { return linkFields; }
bool PhysicsLinkData::init(const json::Value& json) {
    return PhysicsBaseData::init(json) && readAllFields(this, linkFields, json);
}

FieldTable PhysicsRopeData::getFields() { return ropeFields; }
bool PhysicsRopeData::init(const json::Value& json) {
    setPointList(cocos2d::__Array::create());
    for (const json::Value& point : json::elements(json, "pointList")) {
        cocos2d::__Array* coordinates = cocos2d::__Array::create();
        for (const int place : {POINT_X, POINT_Y})
            coordinates->addObject(cocos2d::__Double::create(json::toDouble(json::Elements(point).at(place))));
        mPointList->addObject(coordinates);
    }
    return PhysicsLinkData::init(json) && readAllFields(this, ropeFields, json);
}

FieldTable PhysicsSpringData::getFields() { return springFields; }
bool PhysicsSpringData::init(const json::Value& json) {
    return PhysicsLinkData::init(json) && readAllFields(this, springFields, json);
}

FieldTable PhysicsAxisData::getFields() { return axisFields; }
bool PhysicsAxisData::init(const json::Value& json) {
    return PhysicsPinData::init(json) && readAllFields(this, axisFields, json);
}

FieldTable PhysicsForceBaseData::getFields() { return forceBaseFields; }
bool PhysicsForceBaseData::init(const json::Value& json) { return readAllFields(this, forceBaseFields, json); }

FieldTable PhysicsExplosionData::getFields() { return explosionFields; }
bool PhysicsExplosionData::init(const json::Value& json) {
    return PhysicsForceBaseData::init(json) && readAllFields(this, explosionFields, json);
}

FieldTable PhysicsForceData::getFields() { return forceFields; }
bool PhysicsForceData::init(const json::Value& json) {
    return PhysicsForceBaseData::init(json) && readAllFields(this, forceFields, json);
}

} // namespace norv::data
