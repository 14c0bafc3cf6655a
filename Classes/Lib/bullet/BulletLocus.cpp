#include "Lib/bullet/BulletLocus.h"

#include "data/ObjectSettings.h"
#include "Lib/bullet/Bullet.h"
#include "Lib/bullet/InitialBulletLocus.h"
#include "Lib/bullet/NextBulletLocus.h"
#include "Lib/geometry/Direction.h"
#include "Lib/object/ObjectMovement.h"
#include "platform/Platform.h"

using namespace cocos2d;

namespace norv {

using Setting = data::ObjectFireBulletSettingData;

BulletLocus* BulletLocus::create(Bullet* bullet, Object* parent, Setting* setting, int connectionId) {
    auto* locus = new BulletLocus;
    return autoreleaseIf(locus->init(bullet, parent, setting, connectionId), locus);
}

BulletLocus::BulletLocus() = default;
BulletLocus::~BulletLocus() = default;

bool BulletLocus::init(Bullet* bullet, Object* parent, Setting* setting, int connectionId) {
    mBullet = bullet;
    mParentObject = parent;
    mObjectFireBulletSettingData = setting;
    mConnectionId = connectionId;
    mInitialBulletLocus = InitialBulletLocus::create(setting);
    mNextBulletLocus = NextBulletLocus::create(setting);
    return mInitialBulletLocus && mNextBulletLocus;
}

bool BulletLocus::initial(int index, int volleySize) {
    Object* parent = mParentObject.get();
    if (!parent) return false;
    mNextBulletLocus->setOwner(mBullet, parent->getInstanceId(), mConnectionId);
    return mInitialBulletLocus->initial(parent, mConnectionId, mBullet, index, volleySize);
}

void BulletLocus::start(int index, int volleySize) {
    const Vec2 direction = mInitialBulletLocus->getDirection();
    mBullet->getObjectMovement()->setDirection(mBullet->directionCorrection(direction));
    if (mObjectFireBulletSettingData->getNextBulletLocus() == Setting::Boomerang) {
        mNextBulletLocus->setDirection(direction, true);
        mNextBulletLocus->setTargetObject(mInitialBulletLocus->getTargetObject());
    }
    mBullet->setPosition(mInitialBulletLocus->getPosition());
    mNextBulletLocus->start(index, volleySize);
}

void BulletLocus::update(float dt) {
    mNextBulletLocus->update(dt);
    // The movement's own direction is already corrected. Correcting it again in every frame would bend the way more and
    // more.
    const Vec2 direction = getCurrentDirection();
    mBullet->getObjectMovement()->setDirectionForce(
        mNextBulletLocus->isSteering() ? mBullet->directionCorrection(direction) : direction, false);
}

void BulletLocus::end() { mNextBulletLocus->end(); }

Vec2 BulletLocus::getCurrentDirection() const {
    const bool isFree = mObjectFireBulletSettingData->getNextBulletLocus() == Setting::Free;
    return isFree ? mBullet->getObjectMovement()->getDirection() : mNextBulletLocus->getCurrentDirection();
}

float BulletLocus::getMoveSpeed() const {
    const Setting* setting = mObjectFireBulletSettingData;
    const float own =
        setting->getFreeBulletMoveSpeedFlag() ? static_cast<float>(setting->getFreeBulletMoveSpeed() * 0.01) : 1;
    return own * mNextBulletLocus->getMoveSpeed();
}

// --- the spread of a volley: degrees from the angle that it aims at ---

namespace {

// A fan: the first bullet flies in the middle, the others by turns on both sides. A volley of an even number has no
// bullet in the middle, and above two bullets it doesn't fill the range.
float getFixDirection(float range, int index, int volleySize) {
    const bool isOdd = index % 2 != 0;
    if (volleySize % 2 != 0) {
        if (index == 0) return 0;
        const float step = range / static_cast<float>(volleySize - 1);
        return isOdd ? static_cast<float>((index + 1) / 2) * step : -static_cast<float>(index / 2) * step;
    }
    const float step = range / static_cast<float>(volleySize);
    if (volleySize == 2) return isOdd ? step : -step;
    const float fromMiddle = (static_cast<float>(index / 2) + 0.5f) * step;
    return isOdd ? fromMiddle : -fromMiddle;
}

// To and fro over the range, first to the left.
float getWaiperDirection(float range, int index, int volleySize) {
    const float step = 4 * range / static_cast<float>(volleySize);
    float place = 0;
    bool isRising = false;
    for (int i = 1; i < volleySize && i <= index; ++i) {
        place += isRising ? step : -step;
        if (isRising && place >= range) {
            place = 2 * range - place;
            isRising = false;
        } else if (!isRising && place < -range) {
            place = -2 * range - place;
            isRising = true;
        }
    }
    return place;
}

float getRandomDirection(float range) { return static_cast<float>(platform::random15()) / 32767 * 2 * range - range; }

} // namespace

Vec2 BulletLocus::calcDirection(const Setting* setting, float degrees, int index, int volleySize) {
    const auto range = static_cast<float>(setting->getOneDirectionSpreadRange());
    switch (setting->getOneDirectionSpreadType()) {
    case Setting::FixedSteps:
        return getVectorFromDegree(degrees + getFixDirection(range, index, volleySize));
    case Setting::ToAndFro:
        return getVectorFromDegree(degrees + getWaiperDirection(range, index, volleySize));
    case Setting::AtRandom:
        return getVectorFromDegree(degrees + getRandomDirection(range));
    }
    return {};
}

} // namespace norv
