#include "Lib/geometry/Direction.h"
#include "Lib/values/PhysicsMasks.h"
#include "Lib/values/PhysicsScale.h"
#include "manager/GameManager.h"
#include "physics/PhysicsWorld.h"

#include <algorithm>
#include <cmath>
#include <numbers>

using namespace cocos2d;

namespace {

constexpr float airDensity = 1.225f;
constexpr float dragCoefficient = 0.05f;

// Walls, slopes and anchors of joints never move. A world with no other bodies needs no step.
bool isScenery(const PhysicsBody* body) { return body->getGroup() < 0; }

// The air reduces the speed, at most to 0.
float slowedDown(float velocity, float resistance) {
    const float metres = velocity / norv::unitsPerMeter;
    const float loss = metres * metres * resistance;
    return std::copysign(std::max(std::abs(velocity) - loss, 0.0f), velocity);
}

void applyAirResistance(PhysicsBody* body, float airResistance) {
    const PhysicsShape* shape = body->getFirstShape();
    // A body that stands still in a pause has its speed again afterwards.
    if (!body->isEnabled() || !body->isDynamic() || !shape || body->getMass() <= 0) return;
    const float radius = std::sqrt(shape->getArea() / std::numbers::pi_v<float>) / norv::unitsPerMeter;
    const float resistance = airDensity * 0.5f * dragCoefficient * radius * airResistance / body->getMass();
    const Vec2 velocity = body->getVelocity();
    body->setVelocity({slowedDown(velocity.x, resistance), slowedDown(velocity.y, resistance)});
}

} // namespace

int GameManager::getPhysicsIterations() const { return mPhysicsWorld->getIterations(); }
void GameManager::setPhysicsIterations(int iterations) { mPhysicsWorld->setIterations(iterations); }

void GameManager::setGravity(float gravity, float angle) {
    mPhysicsWorld->setGravity(getVectorFromDegree(angle) * (gravity * norv::unitsPerMeter));
}

void GameManager::updatePhysics(float dt) {
    const auto& bodies = mPhysicsWorld->getAllBodies();
    const bool active = !std::all_of(bodies.begin(), bodies.end(), isScenery);
    // After the last moving body has gone, one more step settles its contacts.
    if (!active && !mAlivePhysicsObj) return;
    mAlivePhysicsObj = active;
    mPhysicsWorld->step(dt);
    if (mAirResistance == 0) return;
    for (PhysicsBody* body : bodies) applyAirResistance(body, mAirResistance);
}
