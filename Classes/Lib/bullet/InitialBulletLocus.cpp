#include "Lib/bullet/InitialBulletLocus.h"

#include "data/ObjectData.h"
#include "data/TimelineInfoData.h"
#include "Lib/animation/Player.h"
#include "Lib/bullet/Bullet.h"
#include "Lib/bullet/BulletLocus.h"
#include "Lib/bullet/BulletTargets.h"
#include "Lib/geometry/Direction.h"
#include "Lib/geometry/Vertex4.h"
#include "Lib/object/ObjectMovement.h"

using namespace cocos2d;

namespace norv {

using Setting = data::ObjectFireBulletSettingData;

namespace {

float degreesOf(int direction) { return getDegreeFromVector(getVectorFromDirection(direction)); }

int getFacing(const Object* parent) {
    return parent->getDispDirection() == 0 ? parent->calcDispDirection(nullptr) : parent->getDispDirection();
}

// A shooter that turns to any angle shoots where it moves. While it stands, or when keys have turned it aside, it
// shoots where it looks.
float getHeading(const Object* parent, bool turnsToAnyAngle) {
    const Vec2 way = parent->getObjectMovement()->getDirection();
    if (turnsToAnyAngle && way != Vec2() && !parent->looksAside()) return getDegreeFromVector(way);
    return parent->isAutoGeneration() ? parent->getPlayer()->getCenterRotation() : degreesOf(getFacing(parent));
}

} // namespace

InitialBulletLocus* InitialBulletLocus::create(Setting* setting) {
    InitialBulletLocus* locus = nullptr;
    switch (setting->getInitialBulletLocus()) {
    case Setting::InitiallyFree:
        locus = new InitialBulletLocusFree;
        break;
    case Setting::FireObjectDirection:
        locus = new InitialBulletLocusFireObjectDirection;
        break;
    case Setting::TowardObject:
        locus = new InitialBulletLocusTowardObject;
        break;
    case Setting::OneDirection:
        locus = new InitialBulletLocusOneDirection;
        break;
    }
    return locus ? autoreleaseIf(locus->init(setting), locus) : nullptr;
}

InitialBulletLocus::InitialBulletLocus() = default;
InitialBulletLocus::~InitialBulletLocus() = default;

bool InitialBulletLocus::init(Setting* setting) {
    mObjectFireBulletSettingData = setting;
    return true;
}

bool InitialBulletLocus::findPosition(const Object* parent, int connectionId) {
    mPosition = parent->getCenterPosition();
    if (connectionId < 0) return true;
    Vertex4 point;
    if (!parent->getTimeline(data::TimelineInfoData::Connection, connectionId, point)) return false;
    mPosition = parent->toEngine(point[0]);
    return true;
}

void InitialBulletLocus::aim(float degrees, int index, int volleySize) {
    mDirection = BulletLocus::calcDirection(mObjectFireBulletSettingData, degrees, index, volleySize);
    mDispDirection = getDirectionFromDegree(getDegreeFromVector(mDirection));
}

// The bullet has no picture yet. If that will turn freely, Bullet::init chooses the direction once it is there; other
// bullets fly upward.
bool InitialBulletLocusFree::initial(Object* parent, int connectionId, Bullet* bullet, int index, int volleySize) {
    if (!findPosition(parent, connectionId)) return false;
    const bool facesLikeParent = mObjectFireBulletSettingData->getSetActionDirectionToFireObjectDirection();
    mDispDirection = facesLikeParent ? getFacing(parent) : bullet->calcDispDirection(nullptr);
    const float degrees = facesLikeParent ? getHeading(parent, parent->isAutoGeneration()) : degreesOf(mDispDirection);
    mDirection = BulletLocus::calcDirection(mObjectFireBulletSettingData, degrees, index, volleySize);
    return true;
}

bool InitialBulletLocusFireObjectDirection::initial(Object* parent, int connectionId, Bullet*, int index,
                                                    int volleySize) {
    if (!findPosition(parent, connectionId)) return false;
    const bool isVehicle = parent->getObjectData()->getMoveType() != data::ObjectData::MoveNormal;
    mDispDirection = isVehicle ? parent->getDispDirection() : getFacing(parent);
    const float degrees = getHeading(parent, isVehicle || parent->isAutoGeneration());
    mDirection = BulletLocus::calcDirection(mObjectFireBulletSettingData, degrees, index, volleySize);
    return true;
}

bool InitialBulletLocusTowardObject::initial(Object* parent, int connectionId, Bullet*, int index, int volleySize) {
    if (!findPosition(parent, connectionId)) return false;
    const Size screen = parent->getScene()->getCamera()->getScreenSize();
    NearestTarget nearest(parent, parent->getCenterPosition(), Vec2(screen.width, screen.height).length());
    nearest.letLastWin();
    nearest.offerSeen(mObjectFireBulletSettingData->getTowardObjectGroupBit(), [parent](const Object* object) {
        const bool isOwnBullet = object->isBullet() && static_cast<const Bullet*>(object)->getParentObject() == parent;
        return object != parent && !isOwnBullet;
    });
    const Object* target = nearest.getFound();
    mTargetObject = target;
    aim(target ? getDegreeFromVector(NearestTarget::getWay(parent, mPosition, target)) : 0, index, volleySize);
    return true;
}

bool InitialBulletLocusOneDirection::initial(Object* parent, int connectionId, Bullet*, int index, int volleySize) {
    if (!findPosition(parent, connectionId)) return false;
    aim(static_cast<float>(mObjectFireBulletSettingData->getOneDirectionAngle()), index, volleySize);
    return true;
}

} // namespace norv
