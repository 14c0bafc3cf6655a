#include "Lib/physics/PhysicsJoints.h"

#include "Lib/geometry/Direction.h"
#include "Lib/physics/PhysicsControl.h"
#include "Lib/physics/PhysicsLook.h"
#include "physics/PhysicsJoint.h"

#include <algorithm>
#include <numbers>

using namespace cocos2d;

namespace norv {

// --- all connections ---

PhysicsConnection::PhysicsConnection(const PhysicsOrigin& origin, data::PhysicsPartData* part, const End& a,
                                     const End& b)
    : PhysicsBase(origin, part), mEnds{a, b} {}

PhysicsBody* PhysicsConnection::getBodyA() const { return getJoint() ? getJoint()->getBodyA() : nullptr; }
PhysicsBody* PhysicsConnection::getBodyB() const { return getJoint() ? getJoint()->getBodyB() : nullptr; }

void PhysicsConnection::connect() {
    PhysicsHold holds[2];
    for (const int i : {0, 1}) {
        holds[i] = findHold(getOrigin(), mEnds[i].id, mEnds[i].subId, mEnds[i].x, mEnds[i].y);
        mAnchors[i] = holds[i].anchor;
    }
    mLook->setVisible(false);
    if (!holds[0].body || !holds[1].body || holds[0].body == holds[1].body) return;
    join(holds[0], holds[1]);
}

void PhysicsConnection::update(float dt) {
    PhysicsBase::update(dt);
    if (!getJoint()) connect();
    mIsLate = true;
    if (!getJoint()) return;
    mLook->setVisible(!static_cast<data::PhysicsBaseData*>(getPartData()->getPhysicsData())->getInvisible());
    showAt(getBodyA()->convertToWorldSpace(mAnchors[0]), getBodyB()->convertToWorldSpace(mAnchors[1]));
}

// --- pins ---

namespace {

template<class Record>
const Record* recordOf(const data::PhysicsPartData* part) {
    return static_cast<Record*>(part->getPhysicsData());
}

} // namespace

PhysicsPin::PhysicsPin(const PhysicsOrigin& origin, data::PhysicsPartData* part, const char* picture)
    : PhysicsConnection(
          origin, part,
          {recordOf<data::PhysicsPinData>(part)->getUpperId(), recordOf<data::PhysicsPinData>(part)->getUpperSubId(),
           recordOf<data::PhysicsPinData>(part)->getUpperX(), recordOf<data::PhysicsPinData>(part)->getUpperY()},
          {recordOf<data::PhysicsPinData>(part)->getLowerId(), recordOf<data::PhysicsPinData>(part)->getLowerSubId(),
           recordOf<data::PhysicsPinData>(part)->getLowerX(), recordOf<data::PhysicsPinData>(part)->getLowerY()}) {
    const auto* record = recordOf<data::PhysicsPinData>(part);
    const Size size(static_cast<float>(record->getWidth()), static_cast<float>(record->getHeight()));
    mLook = PhysicsLook::create(record, PhysicsLook::disk, size, picture);
    addChild(mLook);
}

PhysicsPin* PhysicsPin::create(const PhysicsOrigin& origin, data::PhysicsPartData* part) {
    return autoreleaseIf(true, new PhysicsPin(origin, part, "img/pin_tex.png"));
}

void PhysicsPin::join(const PhysicsHold& a, const PhysicsHold& b) {
    const Vec2 point = a.getPoint();
    PhysicsJoint* pivot = mIsLate ? PhysicsJointPivot::create(a.body, b.body, a.anchor, b.anchor)
                                  : PhysicsJointPivot::create(a.body, b.body, point);
    if (pivot) pivot->setCollisionEnabled(false); // the two bodies overlap at the pin
    addJoint(pivot);
    if (getOrigin().owner) return;
    for (PhysicsBody* upper : a.getBodiesAt(point)) {
        for (PhysicsBody* lower : b.getBodiesAt(point)) {
            if (upper != a.body || lower != b.body) letPass(upper, lower);
        }
    }
}

void PhysicsPin::showAt(Vec2 a, Vec2) {
    setPosition(a);
    const Node* body = getBodyB()->getNode();
    if (body) setRotation(body->getRotation());
}

// --- axes ---

PhysicsAxis* PhysicsAxis::create(const PhysicsOrigin& origin, data::PhysicsPartData* part) {
    return autoreleaseIf(true, new PhysicsAxis(origin, part, "img/axis_tex.png"));
}

void PhysicsAxis::join(const PhysicsHold& a, const PhysicsHold& b) {
    PhysicsPin::join(a, b);
    mMotor = PhysicsJointMotor::create(a.body, b.body, 0);
    addJoint(mMotor);
    drive();
}

void PhysicsAxis::update(float dt) {
    PhysicsPin::update(dt);
    if (mMotor) drive();
}

// Without drive the axis only brakes a little.
void PhysicsAxis::drive() {
    const auto* record = recordOf<data::PhysicsAxisData>(getPartData());
    const bool bySwitch = record->getEnableBySwitch(), byKey = record->getUseVerificationKey();
    int turn = record->getAddRightRotation() ? 1 : 0; // 1 to the right, -1 to the left
    if (bySwitch || byKey) {
        const PhysicsControl right{bySwitch,
                                   byKey,
                                   record->getRightRotationSwitchId(),
                                   record->getRightRotationSwitchObjectId(),
                                   record->getRightRotationSwitchQualifierId(),
                                   record->getRightRotationKeyId()};
        const PhysicsControl left{bySwitch,
                                  byKey,
                                  record->getLeftRotationSwitchId(),
                                  record->getLeftRotationSwitchObjectId(),
                                  record->getLeftRotationSwitchQualifierId(),
                                  record->getLeftRotationKeyId()};
        turn = static_cast<int>(right.isOn()) - static_cast<int>(left.isOn());
    }
    if (record->getReverseDirection()) turn = -turn;
    const PhysicsControl brake{bySwitch,
                               byKey,
                               record->getBrakeSwitchId(),
                               record->getBrakeSwitchObjectId(),
                               record->getBrakeSwitchQualifierId(),
                               record->getBrakeKeyId()};
    const bool brakes = record->getAddBrakeFunction() && brake.isOn();
    if (brakes) turn = 0;
    const double radiansPerSecond = record->getRpm() * 2 * std::numbers::pi / 60;
    mMotor->setRate(static_cast<float>(-turn * radiansPerSecond));
    const double share = turn != 0 || brakes ? 1 : record->getDampingRatio();
    mMotor->setMaxForce(static_cast<float>(record->getTorque() * share));
}

// --- springs ---

PhysicsSpring::PhysicsSpring(const PhysicsOrigin& origin, data::PhysicsPartData* part)
    : PhysicsConnection(origin, part,
                        {recordOf<data::PhysicsSpringData>(part)->getConnectId1(),
                         recordOf<data::PhysicsSpringData>(part)->getConnectSubId1(),
                         recordOf<data::PhysicsSpringData>(part)->getConnectX1(),
                         recordOf<data::PhysicsSpringData>(part)->getConnectY1()},
                        {recordOf<data::PhysicsSpringData>(part)->getConnectId2(),
                         recordOf<data::PhysicsSpringData>(part)->getConnectSubId2(),
                         recordOf<data::PhysicsSpringData>(part)->getConnectX2(),
                         recordOf<data::PhysicsSpringData>(part)->getConnectY2()}) {
    mLook =
        PhysicsLook::create(recordOf<data::PhysicsSpringData>(part), PhysicsLook::rectangle, {}, "img/spring_tex.png");
    addChild(mLook);
}

PhysicsSpring* PhysicsSpring::create(const PhysicsOrigin& origin, data::PhysicsPartData* part) {
    return autoreleaseIf(true, new PhysicsSpring(origin, part));
}

void PhysicsSpring::join(const PhysicsHold& a, const PhysicsHold& b) {
    const auto* record = recordOf<data::PhysicsSpringData>(getPartData());
    addJoint(PhysicsJointSpring::create(
        a.body, b.body, a.anchor, b.anchor, static_cast<float>(record->getNaturalLength()),
        static_cast<float>(record->getSpringConstant()), static_cast<float>(record->getDampingCoefficient())));
    if (record->getFixConnectAngle1() || record->getFixConnectAngle2()) {
        addJoint(PhysicsJointAngleLock::create(a.body, b.body));
    }
}

void PhysicsSpring::showAt(Vec2 a, Vec2 b) {
    const Vec2 way = b - a;
    setPosition((a + b) * 0.5f);
    if (way != Vec2::ZERO) setRotation(getDegreeFromVector(way) - 90);
    mLook->setSize({way.length(), static_cast<float>(recordOf<data::PhysicsSpringData>(getPartData())->getWidth())});
}

} // namespace norv
