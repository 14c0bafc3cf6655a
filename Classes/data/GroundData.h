#pragma once

#include "data/RecordFields.h"

namespace norv::data {

// What tiles and slopes do to the objects on them. Each flag switches the value after it on.
class GroundData {
public:
    static FieldTable getFields();
    void readGround(const json::Value& json);

    NORV_FIELD(bool, MoveSpeedChanged, false)
    NORV_FIELD(double, MoveSpeedChange, 0)
    NORV_FIELD(bool, JumpChanged, false)
    NORV_FIELD(double, JumpChange, 0)
    NORV_FIELD(bool, MoveXFlag, false)
    NORV_FIELD(double, MoveX, 0)
    NORV_FIELD(bool, MoveYFlag, false)
    NORV_FIELD(double, MoveY, 0)
    NORV_FIELD(bool, SlipChanged, false)
    NORV_FIELD(double, SlipChange, 0)
    NORV_FIELD(bool, GetDead, false) // so the getter is getGetDead()
    NORV_FIELD(bool, HpChanged, false)
    NORV_FIELD(double, HpChange, 0)
    NORV_FIELD(bool, TriggerPeriodically, false)
    NORV_FIELD(double, TriggerPeriod, 0)
    NORV_FIELD(bool, GravityEffectChanged, false)
    NORV_FIELD(double, GravityEffectChange, 0)
    NORV_FIELD(double, PhysicsFriction, 0)
    NORV_FIELD(double, PhysicsRepulsion, 0)

protected:
    ~GroundData() = default;
};

} // namespace norv::data
