#include "Lib/bullet/Bullet.h"

#include "data/ObjectData.h"
#include "data/PlayObjectData.h"
#include "Lib/animation/Player.h"
#include "Lib/bullet/BulletLocus.h"
#include "Lib/bullet/FireBullet.h"
#include "Lib/bullet/InitialBulletLocus.h"
#include "Lib/geometry/Direction.h"

using namespace cocos2d;

namespace norv {

using Setting = data::ObjectFireBulletSettingData;

Bullet::Create Bullet::create = Bullet::_create;

Bullet* Bullet::_create(Object* parent, Setting* setting, int connectionId, int index, int volleySize) {
    auto* bullet = new Bullet;
    return autoreleaseIf(bullet->init(parent, setting, connectionId, index, volleySize), bullet);
}

Bullet::Bullet() = default;
Bullet::~Bullet() = default;

bool Bullet::init(Object* parent, Setting* setting, int connectionId, int index, int volleySize) {
    mObjectFireBulletSettingData = setting;
    mParentObject = parent;
    mBulletLocus = BulletLocus::create(this, parent, setting, connectionId);
    if (!mBulletLocus || setting->getBulletObjectId() < 0) return false;
    const Player* shooter = parent->getPlayer();
    if (shooter && connectionId >= 0 && !shooter->getTimelineValid(connectionId)) return false;
    if (!mBulletLocus->initial(index, volleySize)) return false;

    const InitialBulletLocus* start = mBulletLocus->getInitialBulletLocus();
    if (!Object::init(parent->getSceneLayer(), setting->getBulletObjectId(), -1, start->getPosition(), {1, 1}, 0,
                      start->getDispDirection(), -1, -1, -1)) {
        return false;
    }
    mIsSteered = setting->getNextBulletLocus() != Setting::Free;
    mMoveSpeed = mBulletLocus->getMoveSpeed();
    if (setting->getFreeBulletGravityFlag()) {
        mGravityShare = static_cast<float>((100 - setting->getFreeBulletGravity()) * 0.01);
    }
    if (isAutoGeneration()) turnToStart(index, volleySize);
    if (setting->getBulletChild()) {
        if (mObjectData->getTakeoverScaling()) setScale(parent->getScaleX(), parent->getScaleY());
        getPlayObjectData()->setParentObjectInstanceId(parent->getInstanceId());
        parent->addChildObject(this, {}, connectionId);
    }
    return true;
}

// Its picture turns to every direction. One that is free to choose flies where the picture points by itself, which is
// known only now.
void Bullet::turnToStart(int index, int volleySize) {
    InitialBulletLocus* start = mBulletLocus->getInitialBulletLocus();
    const Setting* setting = mObjectFireBulletSettingData;
    if (setting->getInitialBulletLocus() == Setting::InitiallyFree &&
        !setting->getSetActionDirectionToFireObjectDirection()) {
        const int direction = getDispDirection() < 1 ? calcDispDirection(nullptr) : getDispDirection();
        const float degrees = getDegreeFromVector(getVectorFromDirection(direction));
        start->setDirection(BulletLocus::calcDirection(setting, degrees, index, volleySize));
    }
    mPlayer->setCenterRotation(getDegreeFromVector(start->getDirection()));
}

void Bullet::start(int index, int volleySize) {
    if (!mBulletIgnored) mBulletLocus->start(index, volleySize);
}

void Bullet::end() {
    if (!mBulletIgnored) mBulletLocus->end();
}

void Bullet::objectUpdateBefore(float dt) {
    if (mIsSteered && !mBulletIgnored && dt > 0) { // nobody steers while the world stands still
        mBulletLocus->update(dt);
        mMoveSpeed = mBulletLocus->getMoveSpeed();
    }
    Object::objectUpdateBefore(dt);
}

} // namespace norv
