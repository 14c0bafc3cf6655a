#pragma once

#include "Lib/physics/PhysicsBase.h"

namespace norv {

// An invisible field that pulls or pushes all moving bodies of its layer, except the body that it is fixed to. A force
// also leaves out what that body hangs on.
class PhysicsField : public PhysicsBase {
protected:
    using PhysicsBase::PhysicsBase;
    // Gives the bodies the speed of this frame's force: units per second² towards the centre, or away from it. A reach
    // of 0 has no end. A constant force doesn't fade towards the end of its reach.
    void pull(float acceleration, float reach, bool isConstant, float dt);

private:
    struct Range;
    struct Load {
        const cocos2d::PhysicsBody* body; // only to be compared: it may be gone
        float rest;                       // seconds for which it still counts
    };
    void findLoad(const std::vector<cocos2d::PhysicsBody*>& magnet, float dt);
    bool isLoad(const cocos2d::PhysicsBody* body) const;

    std::vector<Load> mLoad; // what lies against the centre of a force, or did so a moment ago
};

// Pushes bodies away for a short time whenever its switch or key goes on, or once when it is made.
class PhysicsExplosion : public PhysicsField {
public:
    static PhysicsExplosion* create(const PhysicsOrigin& origin, data::PhysicsPartData* part);
    void update(float dt) override;
    float getRest() const override;
    void resume(float rest) override;

private:
    using PhysicsField::PhysicsField;
    bool isOn() const;
    bool mWasOn = false;
    float mRest = 0; // seconds that the explosion still lasts
};

// Attracts or repels bodies as long as it is on.
class PhysicsForce : public PhysicsField {
public:
    static PhysicsForce* create(const PhysicsOrigin& origin, data::PhysicsPartData* part);
    void update(float dt) override;

private:
    using PhysicsField::PhysicsField;
};

} // namespace norv
