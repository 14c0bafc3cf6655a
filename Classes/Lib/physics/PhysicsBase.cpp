#include "Lib/physics/PhysicsBase.h"

#include "data/SceneData.h"
#include "Lib/geometry/Vertex4.h"
#include "Lib/object/Object.h"
#include "Lib/scene/Scene.h"
#include "Lib/scene/SceneLayer.h"
#include "Lib/values/PhysicsMasks.h"
#include "manager/GameManager.h"
#include "physics/PhysicsBody.h"
#include "physics/PhysicsJoint.h"
#include "physics/PhysicsWorld.h"

#include <algorithm>

using namespace cocos2d;

namespace norv {

PhysicsOrigin::PhysicsOrigin(SceneLayer* layer)
    : layer(layer), point(Scene::getPositionCocos2dFromScene({}, layer->getSceneData())) {}

PhysicsOrigin::PhysicsOrigin(const Object* object)
    : layer(object->getSceneLayer()), owner(object), point(object->toEngine(object->getPosition())) {}

Vec2 PhysicsHold::getPoint() const { return body ? body->convertToWorldSpace(anchor) : anchor; }

std::vector<PhysicsBody*> PhysicsHold::getBodiesAt(Vec2 point) const {
    std::vector<PhysicsBody*> bodies{body};
    const auto* object = dynamic_cast<Object*>(body->getNode()->getParent());
    for (const PhysicsBase* part : walk<PhysicsBase>(object ? object->getPhysicsPartsList() : nullptr)) {
        PhysicsBody* other = part->getPhysicsBody();
        if (other && other->getGroup() == partBodies && isInside(other, point)) bodies.push_back(other);
    }
    return bodies;
}

bool isInside(PhysicsBody* body, Vec2 point) {
    return std::any_of(body->getShapes().begin(), body->getShapes().end(), [&](const PhysicsShape* shape) {
        std::vector<Vec2> outline = shape->getOutline();
        for (Vec2& corner : outline) corner = body->convertToWorldSpace(corner);
        return polygon::intersectsPoint(outline.data(), static_cast<unsigned int>(outline.size()), point);
    });
}

PhysicsBase::PhysicsBase(const PhysicsOrigin& origin, data::PhysicsPartData* part)
    : mId(part->getId()), mLayerId(origin.layer->getLayerId()), mOrigin(origin), mPartData(part) {
    setCascadeOpacityEnabled(true);
}

PhysicsBase::~PhysicsBase() = default;

void PhysicsBase::setEnabled(bool enabled) {
    if (PhysicsBody* body = getPhysicsBody()) body->setEnabled(enabled);
}

int PhysicsBase::getOwnerId() const { return mOrigin.owner ? mOrigin.owner.get()->getInstanceId() : -1; }

void PhysicsBase::createBody(PhysicsShape* shape, int group, const __Array* nonCollisionGroups) {
    const int mask = getPhysicsLayerMask(mLayerId, mOrigin.layer->getSceneData()->isMenuScene());
    PhysicsBody* body = PhysicsBody::create();
    body->addShape(shape);
    body->setGroup(group);
    body->setCategoryBitmask(mask);
    body->setCollisionBitmask(mask);
    body->setTag(getNonCollisionMask(nonCollisionGroups));
    body->setEnabled(mOrigin.layer->getActiveFlg());
    setPhysicsBody(body);
}

// --- what joints can hold ---

namespace {

// Of a rope it is the body of one segment.
PhysicsBody* findBodyOfPart(SceneLayer* layer, const ObjectRef& owner, int id, int subId) {
    for (const PhysicsBase* part : walk<PhysicsBase>(layer->getPhysicsObjectList())) {
        PhysicsBody* body = part->getPhysicsBody();
        if (part->getId() != id || !part->getOrigin().owner.isSame(owner) || !body) continue;
        if (body->getGroup() != ropeBodies || part->getIdx() == std::max(subId, 0)) return body;
    }
    return nullptr;
}

PhysicsBody* findBodyOfPlaced(SceneLayer* layer, unsigned int id) {
    for (const Object* object : walk<Object>(layer->getObjectList())) {
        if (object->getScenePartsId() == id && object->getphysicsNode()) {
            return object->getphysicsNode()->getPhysicsBody();
        }
    }
    return nullptr;
}

} // namespace

PhysicsHold findHold(const PhysicsOrigin& origin, int id, int subId, double x, double y) {
    SceneLayer* layer = origin.layer;
    if (id < 0) return {layer->getStaticPhysicNode()->getPhysicsBody(), origin.toEngine(x, y)};
    const Vec2 anchor(static_cast<float>(x), static_cast<float>(-y));
    const Object* owner = origin.owner.get();
    if (owner && id == static_cast<int>(Object::DEFAULT_SCENE_PARTS_ID)) {
        return {owner->getphysicsNode() ? owner->getphysicsNode()->getPhysicsBody() : nullptr, anchor};
    }
    const auto findOn = [&](SceneLayer* place) {
        PhysicsBody* body = findBodyOfPart(place, origin.owner, id, subId);
        return body || owner ? body : findBodyOfPlaced(place, static_cast<unsigned int>(id));
    };
    if (PhysicsBody* body = findOn(layer)) return {body, anchor};
    if (owner) return {};
    for (SceneLayer* other : walk<SceneLayer>(layer->getScene()->getSceneLayerList())) {
        if (other->getSceneData() != layer->getSceneData()) break; // a menu has its own parts
        if (PhysicsBody* body = findOn(other)) return {body, anchor};
    }
    return {};
}

void PhysicsBase::addJoint(PhysicsJoint* joint) {
    if (!joint) return;
    mJoints.emplace_back(joint);
    if (PhysicsWorld* world = GameManager::getInstance()->getPhysicsWorld()) world->addJoint(joint);
}

void PhysicsBase::letPass(PhysicsBody* a, PhysicsBody* b) {
    PhysicsJoint* joint = PhysicsJointLimit::create(a, b, {}, {}, PHYSICS_INFINITY);
    if (joint) joint->setCollisionEnabled(false);
    addJoint(joint);
}

bool PhysicsBase::hasJoint(const PhysicsJoint* joint) const {
    return std::any_of(mJoints.begin(), mJoints.end(), [joint](const auto& own) { return own.get() == joint; });
}

void PhysicsBase::keepJoints() {
    const auto isThere = [](const PhysicsBody* body) { return body->getNode() && body->getNode()->getParent(); };
    std::erase_if(mJoints, [&](PhysicsJoint* joint) {
        if (joint->getWorld()) return false;
        if (!isThere(joint->getBodyA()) || !isThere(joint->getBodyB())) return true;
        // Bodies leave the world for a moment when their scene is shown on another canvas.
        if (PhysicsWorld* world = GameManager::getInstance()->getPhysicsWorld()) world->addJoint(joint);
        return false;
    });
}

PhysicsPlace PhysicsBase::getPlace(Vec2 from) const {
    const PhysicsBody* body = getPhysicsBody();
    return {getId(), getIdx(), getPosition() - from, getRotation(), body->getVelocity(), body->getAngularVelocity()};
}

void PhysicsBase::takePlace(const std::vector<PhysicsPlace>& places, Vec2 from) {
    const auto isOwn = [this](const PhysicsPlace& it) { return it.partId == getId() && it.segment == getIdx(); };
    const auto place = std::find_if(places.begin(), places.end(), isOwn);
    if (place == places.end() || !getPhysicsBody()) return;
    setPosition(from + place->position);
    setRotation(place->rotation);
    getPhysicsBody()->setVelocity(place->velocity);
    getPhysicsBody()->setAngularVelocity(place->angularVelocity);
}

void PhysicsBase::update(float) {
    mIsContacting = false;
    keepJoints();
}

} // namespace norv
