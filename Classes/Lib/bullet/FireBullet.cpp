#include "Lib/bullet/FireBullet.h"

#include "data/ObjectSettings.h"
#include "Lib/animation/Player.h"
#include "Lib/bullet/Bullet.h"
#include "Lib/object/ObjectMovement.h"
#include "Lib/scene/SceneLayer.h"

using namespace cocos2d;

namespace norv {

FireBullet* FireBullet::create(Object* object, data::ObjectFireBulletSettingData* setting, int connectionId,
                               int duration300) {
    auto* firing = new FireBullet;
    return autoreleaseIf(firing->init(object, setting, connectionId, duration300), firing);
}

FireBullet::FireBullet() = default;
FireBullet::~FireBullet() = default;

bool FireBullet::init(Object* object, data::ObjectFireBulletSettingData* setting, int connectionId, int duration300) {
    mObject = object;
    mFireBulletSettingData = setting;
    mConnectId = connectionId;
    mDuration300 = duration300;
    return true;
}

Bullet* FireBullet::getBullet() const { return static_cast<Bullet*>(mBullet.get()); }

void FireBullet::end() {
    Bullet* bullet = getBullet();
    mState = bullet ? ending : over;
    if (bullet) bullet->setLateRemove(true);
}

void FireBullet::update(float dt) {
    const Object* object = mObject.get();
    if (!object || mRemoveParentObjectFlag) {
        mState = over;
        return;
    }
    const Player* player = object->getPlayer();
    mIsConnect = !player || mConnectId < 0 || player->getTimelineValid(mConnectId);
    if (mState == suspended) return;
    mDuration += object->getDt();
    // A new scene settles without time, and the shooter may go on to its next action right after that.
    const bool leavesAtOnce = dt == 0 && mDuration300 == 0;
    if (mIsConnect && (leavesAtOnce || mDuration300 < static_cast<int>(mDuration * 300))) {
        mState = start() ? fired : over;
    }
}

void FireBullet::follow(Bullet* bullet) {
    mBullet = bullet;
    bullet->setFireBullet(this);
    mState = fired;
}

bool FireBullet::start() {
    Object* object = mObject.get();
    if (!object || mRemoveParentObjectFlag) return false;
    const RefPtr<data::ObjectFireBulletSettingData> setting = mFireBulletSettingData;
    Bullet* bullet = Bullet::create(object, setting, mConnectId, mCount, mMaxCount);
    if (!bullet) return false;
    mBullet = bullet;
    bullet->setFireBullet(this);
    bullet->start(mCount, mMaxCount);
    // A bullet with a given direction keeps it when it meets walls.
    if (setting->getInitialBulletLocus() != data::ObjectFireBulletSettingData::InitiallyFree) {
        bullet->getObjectMovement()->setDirectionForceKeep(true);
    }
    object->getSceneLayer()->addNewObject(bullet);
    return true;
}

} // namespace norv
