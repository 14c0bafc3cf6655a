#include "Lib/bullet/Bullet.h"

#include "data/ObjectData.h"
#include "data/PlayObjectData.h"
#include "Lib/animation/Player.h"
#include "Lib/bullet/BulletFlight.h"
#include "Lib/bullet/BulletLocus.h"
#include "Lib/bullet/BulletManager.h"
#include "Lib/bullet/FireBullet.h"
#include "Lib/bullet/InitialBulletLocus.h"
#include "Lib/bullet/NextBulletLocus.h"
#include "Lib/geometry/Direction.h"

using namespace cocos2d;

namespace norv {

using Setting = data::ObjectFireBulletSettingData;

Bullet::Create Bullet::create = Bullet::_create;

Bullet* Bullet::_create(Object* parent, Setting* setting, int connectionId, int index, int volleySize) {
    auto* bullet = new Bullet;
    return autoreleaseIf(bullet->init(parent, setting, connectionId, index, volleySize), bullet);
}

Bullet::Bullet() { mIsBullet = true; }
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
    takeSpeeds();
    if (isAutoGeneration()) turnToStart(index, volleySize);
    if (setting->getBulletChild()) parent->addNewChild(this, {}, connectionId);
    return true;
}

void Bullet::takeSpeeds() {
    const Setting* setting = mObjectFireBulletSettingData;
    mIsSteered = setting->getNextBulletLocus() != Setting::Free;
    mMoveSpeed = mBulletLocus->getMoveSpeed();
    if (setting->getFreeBulletGravityFlag()) {
        mGravityShare = static_cast<float>((100 - setting->getFreeBulletGravity()) * 0.01);
    }
}

// --- a flying bullet in a saved game ---

Bullet* Bullet::createFlying(SceneLayer* layer, int objectId, int actionId, Vec2 position, Vec2 scale, int direction,
                             Setting* setting, const BulletFlight& flight) {
    auto* bullet = new Bullet;
    return autoreleaseIf(bullet->followSetting(setting, flight) &&
                             bullet->Object::init(layer, objectId, actionId, position, scale, 0, direction, -1, -1, -1),
                         bullet);
}

bool Bullet::followSetting(Setting* setting, const BulletFlight& flight) {
    mObjectFireBulletSettingData = setting;
    mBulletLocus = BulletLocus::create(this, nullptr, setting, flight.connectionId);
    if (mBulletLocus) mBulletLocus->getNextBulletLocus()->setOwner(this, flight.shooterId, flight.connectionId);
    return mBulletLocus;
}

BulletFlight Bullet::getFlight() const {
    BulletFlight flight;
    mBulletLocus->getNextBulletLocus()->save(flight);
    flight.settingId = static_cast<int>(mObjectFireBulletSettingData->getId());
    flight.isIgnored = mBulletIgnored;
    return flight;
}

void Bullet::setFlight(const BulletFlight& flight) {
    mBulletLocus->getNextBulletLocus()->restore(flight);
    takeSpeeds();
    mBulletIgnored = flight.isIgnored;
}

void Bullet::setRelations(Object* shooter, Object* target) {
    mParentObject = shooter;
    mBulletLocus->getNextBulletLocus()->setTargetObject(target);
    if (shooter) BulletManager::getInstance()->addFlying(this);
}

// For a bullet whose picture turns freely. Without another direction it flies where its picture points, which is known
// only now.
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

void Bullet::steer(float dt) {
    if (!mIsSteered || mBulletIgnored || dt <= 0) return;
    mBulletLocus->update(dt);
    mMoveSpeed = mBulletLocus->getMoveSpeed();
}

} // namespace norv
