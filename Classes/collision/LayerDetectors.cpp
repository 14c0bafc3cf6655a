#include "collision/LayerDetectors.h"

#include "base/Values.h"
#include "graph/Node.h"
#include "Lib/geometry/OverlapMargin.h"

#include <algorithm>
#include <utility>

using namespace cocos2d;
using norv::Box;

namespace {

constexpr float unnoticedMove = 32; // distance that walls may move after they were filed and still be found

void touchPortal(CollidingObject* object, Node* portal) {
    std::vector<Node*>& portals = object->getPortalList();
    if (std::find(portals.begin(), portals.end(), portal) != portals.end()) return;
    portals.push_back(portal);
    object->setPortalTouched();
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
    addToDetectors(object, colliding);
}

void LayerDetectors::removeCollisionDetaction(Node* object) {
    refreshWalls();
    removeFromDetectors(object);
}
