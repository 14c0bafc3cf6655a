#include "collision/LayerDetectors.h"

#include "base/Values.h"
#include "collision/CollisionComponent.h"
#include "graph/Node.h"

#include <algorithm>
#include <utility>

using namespace cocos2d;
using norv::Box;

namespace {

constexpr int depth = 3; // the smallest cells are an eighth of the layer

constexpr float unnoticedMove = 32; // distance that walls may move after they were filed and still be found

void touchPortal(CollidingObject* object, Node* portal) {
    std::vector<Node*>& portals = object->getPortalList();
    if (std::find(portals.begin(), portals.end(), portal) != portals.end()) return;
    portals.push_back(portal);
    object->setPortalTouched();
}

CollisionDetaction* detectorAt(const __Array* detectors, int group) {
    return detectors ? static_cast<CollisionDetaction*>(detectors->getObjectAtIndex(group)) : nullptr;
}

unsigned int bitOf(int group) { return 1u << (group & 31); }

} // namespace

// --- searches ---

template<class GetArea>
const AreaGrid<CollidingObject*>& LayerDetectors::bringUpToDate(Areas& areas, GetArea getArea) {
    if (!std::exchange(areas.isOutdated, false)) return areas.grid;
    static std::vector<CollidingObject*> objects;
    objects.clear();
    listObjects(objects);
    areas.grid.clear(getDetectionLayer()->getContentSize());
    for (CollidingObject* object : objects) {
        Rect area;
        if (hasGroup(object) && getArea(object, &area)) {
            areas.grid.add(Box(area), bitOf(object->getCollisionGroup()), object);
        }
    }
    areas.grid.sort();
    return areas.grid;
}

bool LayerDetectors::hasGroup(const CollidingObject* object) const {
    const int group = object->getCollisionGroup();
    return group >= 0 && group < getObjectGroupNames()->count();
}

void LayerDetectors::refreshTouches() {
    mWallAreas.isOutdated = true;
    if (getPortals()->count() == 0) return;
    mPortals.clear(getDetectionLayer()->getContentSize());
    for (Node* portal : walk<Node>(getPortals())) {
        const TouchablePortal::Terms terms = dynamic_cast<TouchablePortal*>(portal)->getPortalTerms();
        if (terms.isMovable) mPortals.add(Box(portal->getBoundingBox()), 1, {portal, terms});
    }
    mPortals.sort();
}

void LayerDetectors::findPortals(CollidingObject* object) {
    const auto findAt = [this](Vec2 place, auto function) {
        mPortals.find({place.x, place.y, place.x, place.y}, 1, function);
    };
    findAt(object->getCollisionPosition(), [object](const auto& found) { touchPortal(object, found.item.node); });
    // An object that has just come out of a portal may still stand outside of it and move in a direction that leads
    // back in. Then its place before the passage counts.
    const CollidingObject::PortalArrival arrival = object->getPortalArrival();
    if (arrival.portalId < 0) return;
    findAt(arrival.positionBefore, [object, &arrival](const auto& found) {
        const TouchablePortal::Terms& terms = found.item.terms;
        if (terms.id != arrival.portalId || !(arrival.moveDirections & terms.rePortalDirections)) return;
        object->endPortalArrival();
        touchPortal(object, found.item.node);
    });
}

void LayerDetectors::findNearWalls(CollidingObject* object) {
    const unsigned int groups = object->getCollideWithObjectGroupBits();
    Rect rect;
    if (!groups || !object->getCollisionRect(CollisionNode::wallAreas, &rect)) return;
    const float margin = wallDetectionOverlapMargin;
    const auto& areas = bringUpToDate(mWallAreas, [](CollidingObject* other, Rect* area) {
        return other->getCollideWithObjectGroupBits() && other->getCollisionRect(CollisionNode::wallAreas, area);
    });
    areas.find(Box(rect).grown(margin, margin), groups, [object](const auto& other) {
        if (other.item != object) object->noteNearWalls(other.item);
    });
}

void LayerDetectors::findWalls(CollidingObject* object) {
    const unsigned int groups = object->getCollideWithObjectGroupBits();
    Rect way;
    if (!groups || !hasGroup(object) || !object->getWallWay(&way)) return;
    const auto& ways = bringUpToDate(mWays, [](CollidingObject* other, Rect* area) {
        if (!other->getWallWay(area)) return false;
        other->mKnownWay = *area;
        return true;
    });
    ways.find(Box(way).grown(unnoticedMove, unnoticedMove), groups, [this, object](const auto& other) {
        if (other.item != object) callbackDetectionWallCollision(&other.item->mNode, &object->mNode);
    });
}

void LayerDetectors::refreshWalls(CollidingObject* object) {
    Rect way;
    if (mWays.isOutdated || !hasGroup(object) || !object->getWallWay(&way)) return;
    const Box area(way), known = Box(object->mKnownWay).grown(unnoticedMove, unnoticedMove);
    if (known.contains({area.left, area.bottom}) && known.contains({area.right, area.top})) return;
    mWays.grid.addLate(area, bitOf(object->getCollisionGroup()), object);
    object->mKnownWay = way;
}

void LayerDetectors::addCollisionDetaction(Node* object) {
    auto* colliding = dynamic_cast<CollidingObject*>(object);
    colliding->mNode.enter(object, CollisionNode::wallSweep);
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

void LayerDetectors::removeCollisionDetaction(Node* object) {
    refreshWalls();
    if (!mCommon) return;
    for (const int type : {CollisionNode::wallSweep, CollisionNode::hitAreas, CollisionNode::wallAreas}) {
        object->removeComponent(CollisionComponent::getComponentName(type));
    }
}

// --- detectors ---

template<class Act>
void LayerDetectors::forAll(Act act, bool withWalls) const {
    if (mCommon) act(mCommon.get());
    for (CollisionDetaction* detector : walk<CollisionDetaction>(mGroups)) act(detector);
    for (CollisionDetaction* detector : walk<CollisionDetaction>(mRoughWalls)) act(detector);
    if (!withWalls) return;
    for (CollisionDetaction* detector : walk<CollisionDetaction>(mWalls)) act(detector);
}

// The detectors may outlive the layer: components of remaining objects hold them.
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
    if (withCommon) setCommonCollisionDetection(makeDetector("CollisionDetection:common", nullptr));
    setGroupCollisionDetections(makeDetectors("CollisionDetection:", nullptr));
}

void LayerDetectors::createGroupRoughWallCollisionDetections() {
    setGroupRoughWallCollisionDetections(makeDetectors("groupRoughWallCollisionDetection:", nullptr));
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

void LayerDetectors::addPortalDetaction(Node* portal) {
    if (mCommon) portal->addComponent(CollisionComponent::create(mCommon, CollisionNode::portal));
}

void LayerDetectors::clearCollisionDetections(bool withWalls) {
    forAll([](CollisionDetaction* detector) { detector->clear(); }, withWalls);
}
