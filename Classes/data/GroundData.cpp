#include "data/GroundData.h"

namespace norv::data {

FieldTable GroundData::getFields() {
    static constexpr Field fields[] = {
        field<&GroundData::mMoveSpeedChanged>("moveSpeedChanged", required),
        field<&GroundData::mMoveSpeedChange>("moveSpeedChange", required),
        field<&GroundData::mJumpChanged>("jumpChanged", required),
        field<&GroundData::mJumpChange>("jumpChange", required),
        field<&GroundData::mMoveXFlag>("moveXFlag", required),
        field<&GroundData::mMoveX>("moveX", required),
        field<&GroundData::mMoveYFlag>("moveYFlag", required),
        field<&GroundData::mMoveY>("moveY", required),
        field<&GroundData::mSlipChanged>("slipChanged", required),
        field<&GroundData::mSlipChange>("slipChange", required),
        field<&GroundData::mGetDead>("getDead", required),
        field<&GroundData::mHpChanged>("hpChanged", required),
        field<&GroundData::mHpChange>("hpChange", required),
        field<&GroundData::mTriggerPeriodically>("triggerPeriodically", required),
        field<&GroundData::mTriggerPeriod>("triggerPeriod", required),
        field<&GroundData::mGravityEffectChanged>("gravityEffectChanged", required),
        field<&GroundData::mGravityEffectChange>("gravityEffectChange", required),
        field<&GroundData::mPhysicsFriction>("physicsFriction", required),
        field<&GroundData::mPhysicsRepulsion>("physicsRepulsion", required),
    };
    return fields;
}

void GroundData::readGround(const json::Value& json) { readFields(this, getFields(), json); }

} // namespace norv::data
