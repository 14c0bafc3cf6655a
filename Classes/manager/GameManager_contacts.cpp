#include "data/OthersData.h"
#include "Lib/object/Object.h"
#include "Lib/object/ObjectTemplateMove.h"
#include "Lib/physics/PhysicsBodies.h"
#include "Lib/tiles/Slope.h"
#include "Lib/values/PhysicsMasks.h"
#include "manager/GameManager.h"
#include "physics/PhysicsBody.h"
#include "physics/PhysicsContact.h"

#include <algorithm>

// Which bodies of the physics world collide. The first body of a contact is the one with the lower group. A body that
// has just left the world may have no node any more.

using namespace cocos2d;
using namespace norv;

namespace {

Object* getObject(const PhysicsBody* body) { // the object to which the body belongs, or null
    return body->getNode() ? dynamic_cast<Object*>(body->getNode()->getParent()) : nullptr;
}

constexpr int nowhere = -1;

int getLayerId(const PhysicsBody* body) {
    if (body->getGroup() == collidingObjects || body->getGroup() == passingObjects) {
        const Object* object = getObject(body);
        return object ? object->getLayerId() : nowhere;
    }
    const auto* part = dynamic_cast<PhysicsBase*>(body->getNode());
    return part ? part->getLayerId() : nowhere;
}

PhysicsRopeParts* getRope(const PhysicsBody* body) {
    return body->getGroup() == ropeBodies ? dynamic_cast<PhysicsRopeParts*>(body->getNode()) : nullptr;
}

bool mayMeet(const PhysicsBody* a, const PhysicsBody* b) {
    return getLayerId(a) == getLayerId(b) && !(a->getTag() & b->getTag()) &&
           (a->getCategoryBitmask() & b->getCategoryBitmask()) && b->getGroup() != passingObjects;
}

bool isObjectAtPart(const PhysicsBody* a, const PhysicsBody* b) {
    return a->getGroup() == collidingObjects && (b->getGroup() == partBodies || b->getGroup() == ropeBodies);
}

// An object that its program moves may stand on one that physics moves, as on a part.
bool standsOnObject(const PhysicsBody* a, const PhysicsBody* b, Vec2 normal) {
    if (a->getGroup() != collidingObjects || b->getGroup() != collidingObjects || normal.y > -0.5f) return false;
    const Object *above = getObject(a), *below = getObject(b);
    return above && below && !above->isMovedByPhysics() && below->isMovedByPhysics();
}

void forgetTouch(const PhysicsBody* own, const PhysicsBody* other) {
    Object* object = own->getGroup() == collidingObjects ? getObject(own) : nullptr;
    if (object) std::erase_if(object->getHitPhysicsObjList(), [other](const auto& hit) { return hit.body == other; });
}

void noteTouch(const PhysicsBody* own, PhysicsBody* other, Vec2 normal) {
    if (!isObjectAtPart(own, other) && !standsOnObject(own, other, normal)) return forgetTouch(own, other);
    Object* object = getObject(own);
    if (!object) return;
    auto& hits = object->getHitPhysicsObjList();
    const auto known = std::find_if(hits.begin(), hits.end(), [other](const auto& hit) { return hit.body == other; });
    if (known == hits.end()) {
        hits.push_back({normal, other});
    } else {
        known->normal = normal;
    }
}

// Above 0 when the point lies to the left of the way.
float getSide(Vec2 from, Vec2 to, Vec2 point) { return (to - from).cross(point - from); }

} // namespace

void GameManager::addContactListener(Node* canvas) {
    auto* listener = EventListenerPhysicsContact::create();
    listener->onContactBegin = [this](PhysicsContact& contact) { return onContactBeginCallback(contact); };
    listener->onContactPreSolve = [this](PhysicsContact& contact) { return onContactPreSolveCallback(contact); };
    listener->onContactSeparate = [this](PhysicsContact& contact) { onContactSeparateCallback(contact); };
    canvas->getEventDispatcher()->addEventListenerWithSceneGraphPriority(listener, canvas);
}

bool GameManager::onContactBeginCallback(PhysicsContact& contact) {
    PhysicsBody* a = contact.getShapeA()->getBody();
    PhysicsBody* b = contact.getShapeB()->getBody();
    if (!a->getNode() || !b->getNode()) return false;
    const int groupA = a->getGroup(), groupB = b->getGroup();

    if (groupA == collidingObjects && groupB == collidingObjects) {
        const Object* first = getObject(a);
        const Object* second = getObject(b);
        if (!first || !second || first->passesOthers() || second->passesOthers()) return false;
        // Programs lead both where they will. In this world one would press the other, and all before it, into a wall.
        return first->isMovedByPhysics() || second->isMovedByPhysics();
    }
    if (groupA > 0 && !mayMeet(a, b)) return false;

    PhysicsRopeParts* ropeA = getRope(a);
    PhysicsRopeParts* ropeB = getRope(b);
    if (ropeA && ropeB) return ropeA->getScenePartsId() != ropeB->getScenePartsId();
    if (PhysicsRopeParts* rope = ropeA ? ropeA : ropeB) {
        rope->setIsContacting(true);
        if (rope->getIgnoreBody() == (ropeA ? b : a)) return false;
    }

    if (groupA == slopeBodies && groupB > 0) {
        return checkPassSlope(static_cast<Slope*>(a->getNode()), b->getNode()->getPosition());
    }
    if (groupA == tileBodies && groupB > 0 && contact.getShapeA()->getType() == PhysicsShape::Type::EdgeSegment) {
        return checkPassTile(static_cast<PhysicsShapeEdgeSegment*>(contact.getShapeA()), b->getNode()->getPosition());
    }
    return true;
}

// An object that walks from plank to plank first meets the next plank's side and then stands on it. So the normal of
// this moment counts.
bool GameManager::onContactPreSolveCallback(PhysicsContact& contact) {
    PhysicsBody* a = contact.getShapeA()->getBody();
    PhysicsBody* b = contact.getShapeB()->getBody();
    noteTouch(a, b, contact.getNormal());
    noteTouch(b, a, -contact.getNormal());
    return true;
}

void GameManager::onContactSeparateCallback(PhysicsContact& contact) {
    const PhysicsBody* a = contact.getShapeA()->getBody();
    const PhysicsBody* b = contact.getShapeB()->getBody();
    forgetTouch(a, b);
    forgetTouch(b, a);
}

// An object exactly on the slope's line is stopped.
bool GameManager::checkPassSlope(Slope* slope, Vec2 position) {
    const data::OthersSlopeData* record = slope->getSlopeData();
    const float side = getSide(slope->getWorldStartPoint(), slope->getWorldEndPoint(), position);
    return !(side < 0 && record->getPassableFromLower()) && !(side > 0 && record->getPassableFromUpper());
}

bool GameManager::checkPassTile(PhysicsShapeEdgeSegment* edge, Vec2 position) {
    const Vec2 center = edge->getBody()->getPosition(); // the edge's points are relative to it
    return getSide(edge->getPointA(), edge->getPointB(), position - center) > 0;
}
