#include "collision/LayerDetectors.h"

#include "base/Values.h"
#include "collision/CollisionComponent.h"
#include "graph/Node.h"

#include <utility>

using namespace cocos2d;

namespace {

constexpr int depth = 3; // cells as large as an eighth of the layer

constexpr float unnoticedMove = 32; // how far walls may have gone since they were filed and still be found

bool holds(unsigned int groups, int group) { return groups >> (group & 31) & 1; }

void note(CollidingObject* finder, __Array* list, Ref* found) {
    if (!list->containsObject(found)) list->addObject(found);
    finder->setHasFound(true);
}

bool areNear(CollidingObject* a, int typeOfA, CollidingObject* b, int typeOfB) {
    Rect rectA, rectB;
    if (!a->getCollisionRect(typeOfA, &rectA) || !b->getCollisionRect(typeOfB, &rectB)) return false;
    const float margin = wallDetectionOverlapMargin;
    const Rect grown(rectA.origin - Vec2(margin, margin),
                     {rectA.size.width + 2 * margin, rectA.size.height + 2 * margin});
    return grown.intersectsRect(rectB);
}

void touchPortal(CollidingObject* object, const CollisionNode* portal) {
    const TouchablePortal::Terms terms = portal->getPortal()->getPortalTerms();
    if (!terms.isMovable || object->getPortalList()->containsObject(portal->getOwner())) return;

    const Rect area = portal->getOwner()->getBoundingBox();
    bool inside = area.containsPoint(object->getCollisionPosition());
    // Who has just come out of this portal and goes on in a direction that leads back in may still stand outside it:
    // then it counts where the object was before the passage.
    const CollidingObject::PortalArrival arrival = object->getPortalArrival();
    if (arrival.portalId == terms.id && (arrival.moveDirections & terms.rePortalDirections) &&
        area.containsPoint(arrival.positionBefore)) {
        inside = true;
        object->endPortalArrival();
    }
    if (!inside) return;
    note(object, object->getPortalList(), portal->getOwner());
    object->setPortalTouched();
}

void onCommonPair(CollisionNode* a, CollisionNode* b) {
    if (a->getObject() && b->getPortal()) touchPortal(a->getObject(), b);
    if (b->getObject() && a->getPortal()) touchPortal(b->getObject(), a);
}

// Only the owner of the second node acts: it attacks, or runs into walls.
void onGroupPair(CollisionNode* a, CollisionNode* b) {
    CollidingObject *target = a->getObject(), *attacker = b->getObject();
    if (!target || !attacker || target == attacker) return;
    if (!holds(attacker->getHitObjectGroupBits(), target->getCollisionGroup())) return;
    if (areNear(attacker, CollisionNode::attackAreas, target, CollisionNode::hitAreas)) {
        note(attacker, attacker->getHitObjectList(), a->getOwner());
    }
}

void onRoughWallPair(CollisionNode* a, CollisionNode* b) {
    CollidingObject *other = a->getObject(), *object = b->getObject();
    if (!other || !object || other == object) return;
    if (!holds(object->getCollideWithObjectGroupBits(), other->getCollisionGroup())) return;
    if (areNear(object, CollisionNode::wallAreas, other, CollisionNode::wallAreas)) {
        note(object, object->getWallObjectList(), a->getOwner());
    }
}

CollisionDetaction* detectorAt(const __Array* detectors, int group) {
    return detectors ? static_cast<CollisionDetaction*>(detectors->getObjectAtIndex(group)) : nullptr;
}

Rect grown(const Rect& rect, float x, float y) {
    return {rect.origin.x - x, rect.origin.y - y, rect.size.width + 2 * x, rect.size.height + 2 * y};
}

} // namespace

// --- making ---

template<class Act>
void LayerDetectors::forAll(Act act, bool withWalls) const {
    if (mCommon) act(mCommon.get());
    for (CollisionDetaction* detector : walk<CollisionDetaction>(mGroups)) act(detector);
    for (CollisionDetaction* detector : walk<CollisionDetaction>(mRoughWalls)) act(detector);
    if (!withWalls) return;
    for (CollisionDetaction* detector : walk<CollisionDetaction>(mWalls)) act(detector);
}

// Components of objects that outlive the layer still hold its detectors.
LayerDetectors::~LayerDetectors() {
    forAll([](CollisionDetaction* detector) { detector->forgetLayer(); }, true);
}

CollisionDetaction* LayerDetectors::makeDetector(const std::string& name,
                                                 const CollisionDetaction::PairCallback& callback) {
    auto* detector = new CollisionDetaction;
    detector->setName(name);
    return autoreleaseIf(detector->init(getDetectionLayer(), depth, false, callback), detector);
}

__Array* LayerDetectors::makeDetectors(const std::string& prefix, const CollisionDetaction::PairCallback& callback) {
    __Array* detectors = __Array::create();
    for (const __String* group : walk<__String>(getObjectGroupNames())) {
        detectors->addObject(makeDetector(prefix + group->getValue(), callback));
    }
    return detectors;
}

void LayerDetectors::createGroupCollisionDetections(bool withCommon) {
    if (withCommon) setCommonCollisionDetection(makeDetector("CollisionDetection:common", onCommonPair));
    mHasPortals = false;
    setGroupCollisionDetections(makeDetectors("CollisionDetection:", onGroupPair));
}

void LayerDetectors::createGroupRoughWallCollisionDetections() {
    setGroupRoughWallCollisionDetections(makeDetectors("groupRoughWallCollisionDetection:", onRoughWallPair));
}

void LayerDetectors::createGroupWallCollisionDetections() {
    setGroupWallCollisionDetections(
        makeDetectors("groupWallCollisionDetection:",
                      [this](CollisionNode* a, CollisionNode* b) { callbackDetectionWallCollision(a, b); }));
}

CollisionDetaction* LayerDetectors::getGroupCollisionDetection(int group) const {
    return group == -1 ? mCommon.get() : detectorAt(mGroups, group);
}
CollisionDetaction* LayerDetectors::getGroupRoughWallCollisionDetection(int group) const {
    return detectorAt(mRoughWalls, group);
}
CollisionDetaction* LayerDetectors::getGroupWallCollisionDetection(int group) const {
    return detectorAt(mWalls, group);
}

void LayerDetectors::addCollisionDetaction(Node* object) {
    const auto* colliding = dynamic_cast<const CollidingObject*>(object);
    const int group = colliding->getCollisionGroup();
    const auto tie = [object](CollisionDetaction* detector, int type) {
        if (!detector || object->getComponent(CollisionComponent::getComponentName(type))) return;
        object->addComponent(CollisionComponent::create(detector, type));
    };
    tie(getGroupWallCollisionDetection(group), CollisionNode::wallSweep);
    tie(getGroupCollisionDetection(group), CollisionNode::hitAreas);
    if (colliding->getCollideWithObjectGroupBits()) {
        tie(getGroupRoughWallCollisionDetection(group), CollisionNode::wallAreas);
    }
}

void LayerDetectors::addPortalDetaction(Node* portal) {
    portal->addComponent(CollisionComponent::create(mCommon, CollisionNode::portal));
    mHasPortals = true;
}

// --- searching ---

const AreaGrid& LayerDetectors::Areas::get(const __Array* detectors, Size layer) {
    if (!mOutdated && mDepartures == CollisionNode::departures) return mGrid;
    mOutdated = false;
    mDepartures = CollisionNode::departures;
    mGrid.clear(layer);
    int group = 0;
    for (const CollisionDetaction* detector : walk<CollisionDetaction>(detectors)) {
        for (CollisionNode* node : detector->getNodes()) {
            Rect area;
            if (!CollisionDetaction::findRect(node, &area)) continue;
            mGrid.add(area, group, node);
            node->mFiledWay = area;
        }
        ++group;
    }
    mGrid.sort();
    return mGrid;
}

void LayerDetectors::Areas::addLate(const Rect& area, int group, CollisionNode* node) {
    if (!mOutdated && mDepartures == CollisionNode::departures) mGrid.addLate(area, group, node);
}

void LayerDetectors::rebuildCollisionDetections() {
    mHitAreas.setOutdated();
    mWallAreas.setOutdated();
    if (mCommon && mHasPortals) mCommon->rebuild();
}

void LayerDetectors::findTouches(CollidingObject* object, bool withWalls) {
    CollisionNode* node = object->getCollisionNode(CollisionNode::hitAreas);
    if (!node) return;
    findPortals(node);

    const float margin = wallDetectionOverlapMargin;
    const Size layer = getDetectionLayer()->getContentSize();
    Rect rect;
    const unsigned int targets = object->getHitObjectGroupBits();
    if (targets && object->getCollisionRect(CollisionNode::attackAreas, &rect)) {
        mHitAreas.get(mGroups, layer).find(grown(rect, margin, margin), targets, [=](const CollisionNode* other) {
            if (other != node) note(object, object->getHitObjectList(), other->getOwner());
        });
    }
    const unsigned int walls = withWalls ? object->getCollideWithObjectGroupBits() : 0;
    if (walls && object->getCollisionRect(CollisionNode::wallAreas, &rect)) {
        mWallAreas.get(mRoughWalls, layer).find(grown(rect, margin, margin), walls, [=](const CollisionNode* other) {
            if (other->getObject() != object) note(object, object->getWallObjectList(), other->getOwner());
        });
    }
}

void LayerDetectors::findPortals(CollisionNode* node) {
    if (!mCommon || !mHasPortals) return;
    const int type = node->getType(), cell = node->getCellIndex();
    node->setType(CollisionNode::position);
    node->setCellIndex(mCommon->calcCellIndex(node));
    mCommon->checkNode(node);
    node->setType(type);
    node->setCellIndex(cell);
}

void LayerDetectors::findWalls(CollidingObject* object) {
    CollisionNode* node = object->getCollisionNode(CollisionNode::wallSweep);
    const unsigned int groups = object->getCollideWithObjectGroupBits();
    Rect way;
    if (!node || !groups || !CollisionDetaction::findRect(node, &way)) return;
    const Rect near = grown(way, unnoticedMove, unnoticedMove);
    mWays.get(mWalls, getDetectionLayer()->getContentSize()).find(near, groups, [this, node](CollisionNode* other) {
        if (other != node) callbackDetectionWallCollision(other, node);
    });
}

void LayerDetectors::refreshWalls(CollidingObject* object) {
    CollisionNode* node = object->getCollisionNode(CollisionNode::wallSweep);
    Rect way;
    if (!node || !CollisionDetaction::findRect(node, &way)) return;
    const Rect known = grown(node->mFiledWay, unnoticedMove, unnoticedMove);
    if (way.getMinX() >= known.getMinX() && way.getMaxX() <= known.getMaxX() && way.getMinY() >= known.getMinY() &&
        way.getMaxY() <= known.getMaxY()) {
        return;
    }
    mWays.addLate(way, object->getCollisionGroup(), node);
    node->mFiledWay = way;
}

void LayerDetectors::clearCollisionDetections(bool withWalls) {
    forAll([](CollisionDetaction* detector) { detector->clear(); }, withWalls);
}
