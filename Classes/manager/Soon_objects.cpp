#include "data/ObjectActionData.h"
#include "data/ObjectActionLinkData.h"
#include "data/ObjectCommandData.h"
#include "data/PlayObjectData.h"
#include "Lib/MiddleFrameStock.h"
#include "Lib/Object.h"
#include "Lib/ObjectAction.h"
#include "Lib/ObjectCollision.h"
#include "Lib/ObjectDamaged.h"
#include "Lib/ObjectDamageInvincible.h"
#include "Lib/ObjectMovement.h"
#include "Lib/ObjectVisible.h"
#include "manager/Later.h"
// Stand-ins for the parts of an object that are being written: enough of them for objects to appear, to play their
// animations, to walk without walls and to go. The real functions win over these without any change here.
#define UNTIL_WRITTEN __attribute__((weak))

// The tables of virtual functions come with these stand-ins and must give way, too.
#define TABLES_UNTIL_WRITTEN(name) asm(".weak _ZTV" name "\n.weak _ZTI" name "\n.weak _ZTS" name);
TABLES_UNTIL_WRITTEN("N4norv12ObjectActionE")
TABLES_UNTIL_WRITTEN("N4norv14ObjectMovementE")
TABLES_UNTIL_WRITTEN("N4norv15ObjectCollisionE")
TABLES_UNTIL_WRITTEN("N4norv13ObjectVisibleE")
TABLES_UNTIL_WRITTEN("N4norv13ObjectVisible12VisibleTimerE")
TABLES_UNTIL_WRITTEN("N4norv13ObjectDamagedE")
TABLES_UNTIL_WRITTEN("N4norv22ObjectDamageInvincibleE")

using namespace cocos2d;

namespace norv {

class ObjectInvincible : public Ref {};
// middle frames
UNTIL_WRITTEN bool MiddleFrameStock::init(Object* o) {
    mOwner = o;
    return true;
}
UNTIL_WRITTEN void MiddleFrameStock::updateEnterframe() {}
UNTIL_WRITTEN void MiddleFrameStock::updateAnimation() {}
UNTIL_WRITTEN void MiddleFrameStock::updatePhysics() {}
UNTIL_WRITTEN void MiddleFrameStock::updateWall() {}
// actions
UNTIL_WRITTEN ObjectAction::ObjectAction() = default;
UNTIL_WRITTEN ObjectAction::~ObjectAction() = default;
UNTIL_WRITTEN ObjectAction* ObjectAction::create(data::ObjectActionData* a, Object* o, bool c, int i) {
    auto* x = new ObjectAction;
    return autoreleaseIf(x->init(a, o, c, i), x);
}
UNTIL_WRITTEN bool ObjectAction::init(data::ObjectActionData* a, Object* o, bool c, int i) {
    mObjectActionData = a;
    mOwner = o;
    mIsCommon = c;
    mCommonActionSettingId = i;
    mObjCommandList = __Array::create();
    setup(true);
    return true;
}
UNTIL_WRITTEN void ObjectAction::setup(bool reset) {
    if (!reset) return;
    mDuration = 0;
    mObjCommandList->removeAllObjects();
    for (auto* c : walk<data::ObjectCommandData>(mObjectActionData->getObjCommandList())) mObjCommandList->addObject(c);
}
UNTIL_WRITTEN void ObjectAction::registActionLink(__Array*) {}
UNTIL_WRITTEN int ObjectAction::checkActionLinkCondition() { return -1; }
UNTIL_WRITTEN void ObjectAction::update(float dt) {
    if (mIgnored) return;
    mDuration += dt;
    mObjCommandList->removeAllObjects();
}
UNTIL_WRITTEN void ObjectAction::updateOtherExecAction() {}
UNTIL_WRITTEN int ObjectAction::getId() const { return mObjectActionData->getId(); }
UNTIL_WRITTEN __Dictionary* ObjectAction::getObjCommandListByInstanceConfigurable(__Dictionary* d, __Dictionary*,
                                                                                  Object*) {
    return d;
}
// movement
UNTIL_WRITTEN ObjectMovement::ObjectMovement() = default;
UNTIL_WRITTEN ObjectMovement::~ObjectMovement() = default;
UNTIL_WRITTEN ObjectMovement* ObjectMovement::create(Object* o) {
    auto* x = new ObjectMovement;
    return autoreleaseIf(x->init(o), x);
}
UNTIL_WRITTEN bool ObjectMovement::init(Object* o) {
    mObject = o;
    mForceMove = ObjectForceMove::create(o);
    return true;
}
UNTIL_WRITTEN float ObjectMovement::TimerFloat::set(float t, float) { return mValue = mTarget = t; }
UNTIL_WRITTEN void ObjectMovement::update(float dt) {
    const Vec2 d = getDirection();
    const auto* p = mObject->getPlayObjectData();
    mMoveX = d.x * p->getVariableData(23)->getValue() * mMoveSpeed.getValue() * 0.01 * dt * 60;
    mMoveY = d.y * p->getVariableData(24)->getValue() * mUpDownMoveSpeed.getValue() * 0.01 * dt * 60;
}
UNTIL_WRITTEN void ObjectMovement::reset() {
    mMoveX = mMoveY = 0;
    mDirection = mDirectionForce = {};
    mDirectionForceFlag = false;
}
UNTIL_WRITTEN void ObjectMovement::setDirection(Vec2 d) {
    mDirectionOld = getDirection();
    mDirection = d;
}
UNTIL_WRITTEN void ObjectMovement::resetDirectionForce() {
    mDirectionForceFlag = false;
    mDirectionForce = {};
}
UNTIL_WRITTEN void ObjectMovement::setInputDirection(Vec2 d) {
    mInputDirection = d;
    mInputDirectionForceFlag = false;
}
UNTIL_WRITTEN void ObjectMovement::resetInputDirectionForce() {
    mInputDirectionForceFlag = false;
    mInputDirectionForce = {};
}
UNTIL_WRITTEN void ObjectMovement::setInputDirectionForce(Vec2 d) {
    mInputDirectionForceFlag = true;
    mInputDirectionForce = d;
}
// collision
UNTIL_WRITTEN ObjectCollision::ObjectCollision() = default;
UNTIL_WRITTEN ObjectCollision::~ObjectCollision() = default;
UNTIL_WRITTEN ObjectCollision* ObjectCollision::create(Object* o) {
    auto* x = new ObjectCollision;
    return autoreleaseIf(x->init(o), x);
}
UNTIL_WRITTEN bool ObjectCollision::init(Object* o) {
    mOwner = o;
    mHitObjectList = __Array::create();
    mWallObjectList = __Array::create();
    mPortalList = __Array::create();
    return true;
}
UNTIL_WRITTEN void ObjectCollision::update() {}
UNTIL_WRITTEN void ObjectCollision::reset() {}
UNTIL_WRITTEN void ObjectCollision::forget(Object* o) {
    std::erase(mObjectList, o);
    mHitObjectList->removeObject(o);
    mWallObjectList->removeObject(o);
}
UNTIL_WRITTEN void ObjectCollision::addObject(Object*) {}
UNTIL_WRITTEN void ObjectCollision::initWallHitInfoGroup() { lateUpdateWallHitInfoGroup(); }
UNTIL_WRITTEN void ObjectCollision::lateUpdateWallHitInfoGroup() {}
UNTIL_WRITTEN void ObjectCollision::updateMiddleFrameWallHitInfoGroup() {}
UNTIL_WRITTEN void ObjectCollision::collectTouchingWallObjects(const WallHitInfo&, const std::vector<Object*>&,
                                                               std::vector<Object*>&) {}
UNTIL_WRITTEN void Object::wallCollisionCorrection(float, float, EnumChangeAction) { setOldPosition(getPosition()); }
// visible
UNTIL_WRITTEN ObjectVisible::ObjectVisible() = default;
UNTIL_WRITTEN ObjectVisible::~ObjectVisible() = default;
UNTIL_WRITTEN ObjectVisible* ObjectVisible::create(bool v, Object* o) {
    auto* x = new ObjectVisible;
    return autoreleaseIf(x->init(v, o), x);
}
UNTIL_WRITTEN bool ObjectVisible::init(bool v, Object* o) {
    mVisible = v;
    mVisibleTimer = VisibleTimer::create();
    mObjectDamageInvincible = ObjectDamageInvincible::create(o);
    return true;
}
UNTIL_WRITTEN void ObjectVisible::update(float dt) {
    mVisibleTimer->update(dt);
    mVisible = mVisibleTimer->getValue();
}
UNTIL_WRITTEN void ObjectVisible::end() {}
UNTIL_WRITTEN bool ObjectVisible::isInvincible() const { return false; }
UNTIL_WRITTEN bool ObjectVisible::isWallAreaAttackWhenInvincible() const { return false; }
UNTIL_WRITTEN void ObjectVisible::endBlink(float) {}
UNTIL_WRITTEN void ObjectVisible::takeOverBlink(const ObjectVisible*) {}
UNTIL_WRITTEN ObjectVisible::VisibleTimer* ObjectVisible::VisibleTimer::create() {
    auto* x = new VisibleTimer;
    return autoreleaseIf(x->init(), x);
}
UNTIL_WRITTEN bool ObjectVisible::VisibleTimer::init() {
    EventTimer::init();
    return true;
}
UNTIL_WRITTEN void ObjectVisible::VisibleTimer::onEnd() { mValue = mRestoreValue; }
UNTIL_WRITTEN ObjectDamageInvincible::~ObjectDamageInvincible() = default;
UNTIL_WRITTEN ObjectDamageInvincible* ObjectDamageInvincible::create(Object* o) {
    auto* x = new ObjectDamageInvincible;
    return autoreleaseIf(x->init(o), x);
}
UNTIL_WRITTEN bool ObjectDamageInvincible::init(Object* o) {
    mOwner = o;
    return true;
}
UNTIL_WRITTEN void ObjectDamageInvincible::initCallback(ObjectVisible*) {}
UNTIL_WRITTEN bool ObjectDamageInvincible::start(bool) { return true; }
UNTIL_WRITTEN ObjectDamaged* ObjectDamaged::create(Object* o, data::ObjectDamagedSettingData* s) {
    auto* x = new ObjectDamaged;
    return autoreleaseIf(x->init(o, s), x);
}
UNTIL_WRITTEN bool ObjectDamaged::init(Object* o, data::ObjectDamagedSettingData* s) {
    mOwner = o;
    mDamagedSettingData = s;
    return true;
}
UNTIL_WRITTEN void ObjectDamaged::update(float) {}
} // namespace norv
