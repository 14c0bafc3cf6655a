#include "Lib/scene/SceneGravity.h"

#include "data/SceneData.h"
#include "Lib/geometry/Direction.h"
#include "manager/GameManager.h"
#include "physics/PhysicsWorld.h"

using namespace cocos2d;

namespace norv {

SceneGravity* SceneGravity::create(data::SceneData* record) {
    auto* gravity = new SceneGravity;
    gravity->mSceneData = record;
    gravity->mRotation = static_cast<float>(record->getGravityDirection());
    gravity->apply(getVectorFromDegree(gravity->mRotation) * static_cast<float>(record->getGravityAccel()), false);
    return autoreleaseIf(true, gravity);
}

SceneGravity::~SceneGravity() = default;

void SceneGravity::reset() { set(100, static_cast<float>(mSceneData->getGravityDirection()), -1, true, true); }

void SceneGravity::set(float percent, float direction, int duration300, bool unlimited, bool physics) {
    mRotation = direction;
    const float strength = static_cast<float>(mSceneData->getGravityAccel()) * percent / 100;
    apply(getVectorFromDegree(direction) * strength, physics);
    setDuration300(unlimited ? -1 : duration300);
}

void SceneGravity::update(float dt) {
    if (mDuration300 < 0) return;
    mElapsed300 += dt * 300;
    if (mElapsed300 >= static_cast<float>(mDuration300)) reset();
}

void SceneGravity::setGravity(Vec2 gravity) {
    if (gravity != Vec2()) mRotation = getDegreeFromVector(gravity);
    apply(gravity, true);
}

void SceneGravity::setDuration300(int duration300) {
    mDuration300 = duration300;
    mElapsed300 = 0;
}

void SceneGravity::apply(Vec2 gravity, bool physics) {
    mGravity = gravity;
    mDown = gravity.getNormalized();
    PhysicsWorld* world = physics ? GameManager::getInstance()->getPhysicsWorld() : nullptr;
    if (world) world->setGravity(gravity * PHYSICS_SCALE);
}

} // namespace norv
