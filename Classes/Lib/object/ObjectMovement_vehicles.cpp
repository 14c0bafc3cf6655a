#include "base/Angles.h"
#include "data/ObjectActionData.h"
#include "data/ObjectData.h"
#include "Lib/action/ObjectAction.h"
#include "Lib/object/Object.h"
#include "Lib/object/ObjectMovement.h"

#include <algorithm>
#include <cmath>

using namespace cocos2d;

namespace norv {

// Tanks and cars turn with left and right, and drive along their heading with up and down. Their speed is a list of
// pushes, each with the heading at which it was given.

namespace {

constexpr float emptyLength = 0.0001f;

using MoveElement = ObjectMovement::MoveElement;

// Shortens a push by the budget, and the budget by what the push has lost.
void consume(MoveElement& element, float& budget) {
    const float length = element.velocity.length();
    element.velocity = element.velocity.getNormalized() * std::max(length - budget, 0.0f);
    budget = std::max(budget - length, 0.0f);
}

} // namespace

Vec2 ObjectMovement::moveVehicle(float scale) {
    const data::ObjectData* definition = mObject->getObjectData();
    const bool accelerates = isAcceleration();
    const Vec2 input = getInputDirection();
    Vec2 push = input.getNormalized();
    if (push.y > 0) {
        push.y *= static_cast<float>(accelerates ? definition->getForwardAccel()
                                                 : definition->getForwardMove() + mWallMoveSpeed.current);
    } else if (push.y < 0) {
        push.y *= static_cast<float>(accelerates ? definition->getBackwardAccel()
                                                 : definition->getBackwardMove() + mWallMoveSpeed.current);
    }
    if (push.x != 0) turnVehicle(push.x, scale);
    push = (accelerates ? push * scale : slip(push, input != Vec2())) * getBulletSpeed();
    if (push.y != 0) {
        accelTankAndCarMoveVelocity({0, push.y}, getDirection().getAngle({0, 1}), accelerates);
    } else {
        decelTankAndCarMoveVelocity(accelerates, scale);
    }
    updateMoveVelocity();
    Vec2 way = calcTankAndCarMoveVelocity(accelerates) * (accelerates ? 1 : scale);
    way.rotateByAngle({}, -mObject->getRotation() * radiansPerDegree);
    return way;
}

// A tank turns on the spot, at a rate that depends on its action's speed. A car turns only while it moves.
void ObjectMovement::turnVehicle(float side, float scale) {
    const data::ObjectData* definition = mObject->getObjectData();
    const bool isCar = definition->getMoveType() == data::ObjectData::MoveCar;
    if (isCar && mMoveVelocity == Vec2()) return;
    const double degrees = side > 0 ? definition->getRightTurn() : -definition->getLeftTurn();
    const float rate = getRate(mTurnSpeed) * (isCar ? 1 : getRate(mMoveSpeed));
    const float clockwise = static_cast<float>(degrees) * rate * scale * radiansPerDegree;
    mDirection.rotateByAngle({}, -clockwise);
    mForcedWay.direction.rotateByAngle({}, -clockwise);
}

void ObjectMovement::calcForwardBackwardMoveLength(float& forward, float& backward) const {
    forward = backward = 0;
    for (const MoveElement& element : mMoveVelocityList) {
        if (element.velocity.y > 0) forward += element.velocity.length();
        if (element.velocity.y < 0) backward += element.velocity.length();
    }
}

// The highest speeds on this ground.
Vec2 ObjectMovement::getVehicleLimits(bool accelerated) const {
    const data::ObjectData* definition = mObject->getObjectData();
    const double forward = accelerated ? definition->getForwardMaxMove() : definition->getForwardMove();
    const double backward = accelerated ? definition->getBackwardMaxMove() : definition->getBackwardMove();
    return {static_cast<float>(forward + mWallMoveSpeed.current),
            static_cast<float>(backward + mWallMoveSpeed.current)};
}

// A push in the other direction brakes, and is added in full as well. At full speed the new push replaces the oldest
// ones, so that a turning car keeps its speed.
void ObjectMovement::accelTankAndCarMoveVelocity(Vec2 push, float angle, bool accelerated) {
    float brake = push.length();
    for (MoveElement& element : mMoveVelocityList) {
        if (element.velocity.y * push.y < 0) consume(element, brake);
    }
    float room = push.length();
    if (room < emptyLength) return;
    float forward, backward;
    calcForwardBackwardMoveLength(forward, backward);
    const double rate = mObject->getCurrentObjectAction()->getObjectActionData()->getUpDownMoveSpeed() * 0.01;
    if (room + forward >= getVehicleLimits(accelerated).x * rate) {
        for (MoveElement& element : mMoveVelocityList) consume(element, room);
    }
    mMoveVelocityList.push_back({push, angle});
}

void ObjectMovement::decelTankAndCarMoveVelocity(bool accelerated, float scale) {
    if (mMoveVelocityList.empty()) return;
    const data::ObjectData* definition = mObject->getObjectData();
    const double rate = mObject->getCurrentObjectAction()->getObjectActionData()->getMoveSpeed() * 0.01;
    const Vec2 limits = getVehicleLimits(accelerated) * static_cast<float>(rate);
    float forward = limits.x, backward = limits.y;
    if (accelerated) {
        const double slip = mWallSlip.current * 0.01;
        forward = static_cast<float>(getDeceleration(limits.x, definition->getForwardDecel(), slip)) * scale;
        backward = static_cast<float>(getDeceleration(limits.y, definition->getBackwardDecel(), slip)) * scale;
    }
    for (MoveElement& element : mMoveVelocityList) {
        float& budget = element.velocity.y > 0 ? forward : backward;
        if (budget > 0) consume(element, budget);
    }
}

void ObjectMovement::updateMoveVelocity() {
    std::erase_if(mMoveVelocityList,
                  [](const MoveElement& element) { return element.velocity.length() < emptyLength; });
}

Vec2 ObjectMovement::calcTankAndCarMoveVelocity(bool accelerated) {
    if (mMoveVelocityList.empty()) return {};
    const double rate = mObject->getCurrentObjectAction()->getObjectActionData()->getUpDownMoveSpeed() * 0.01;
    const Vec2 limits = getVehicleLimits(accelerated) * static_cast<float>(rate);
    float forward, backward;
    calcForwardBackwardMoveLength(forward, backward);
    Vec2 sum;
    for (MoveElement& element : mMoveVelocityList) {
        const bool isForward = element.velocity.y > 0;
        float& speed = isForward ? forward : backward;
        const float length = element.velocity.length();
        float excess = std::max(speed - (isForward ? limits.x : limits.y), 0.0f);
        if (excess > 0) {
            consume(element, excess);
            speed -= length;
        }
        Vec2 way = element.velocity;
        way.rotateByAngle({}, -element.angle);
        sum += way;
    }
    return sum;
}

// Makes a diagonal step as long as a straight one: (3, 3) gets the length 3.
Vec2 ObjectMovement::calcDiagonalMoveWithPolar(Vec2 way, Vec2 direction) {
    if (std::abs(direction.x) != 1 || std::abs(direction.y) != 1) return way;
    return Vec2(direction.x * std::abs(way.x), direction.y * std::abs(way.y)) * 0.70710678f;
}

} // namespace norv
