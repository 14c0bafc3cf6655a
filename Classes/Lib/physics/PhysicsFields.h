#pragma once

#include "Lib/physics/PhysicsBase.h"

namespace norv {

// Pulls or pushes all moving bodies of its layer but the one that it is fixed to. Nothing is seen of it.
class PhysicsField : public PhysicsBase {
protected:
    using PhysicsBase::PhysicsBase;
    // The speed that this frame's force gives: units per second² towards the centre, or away from it. Without a reach
    // there is no end; a constant force doesn't fade towards it.
    void pull(float acceleration, float reach, bool isConstant, float dt) const;

private:
    struct Range;
};

// Pushes away for a short time whenever its switch or key goes on, or once when it is made.
class PhysicsExplosion : public PhysicsField {
public:
    static PhysicsExplosion* create(const PhysicsOrigin& origin, data::PhysicsPartData* part);
    void update(float dt) override;

private:
    using PhysicsField::PhysicsField;
    bool mWasOn = false;
    float mRest = 0; // seconds that it still lasts
};

// Attracts or repels as long as it is on.
class PhysicsForce : public PhysicsField {
public:
    static PhysicsForce* create(const PhysicsOrigin& origin, data::PhysicsPartData* part);
    void update(float dt) override;

private:
    using PhysicsField::PhysicsField;
};

} // namespace norv
