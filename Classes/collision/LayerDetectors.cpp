#include "collision/LayerDetectors.h"

#include "base/Values.h"
#include "collision/CollisionComponent.h"
#include "graph/Node.h"

#include <algorithm>
#include <utility>

using namespace cocos2d;
using norv::Box;

namespace {

constexpr int depth = 3; // cells as large as an eighth of the layer

constexpr float unnoticedMove = 32; // how far walls may have gone since they were filed and still be found

bool contains(const std::vector<Node*>& list, const Node* node) {
    return std::find(list.begin(), list.end(), node) != list.end();
}

void touchPortal(CollidingObject* object, const CollisionNode* portal) {
    const TouchablePortal::Terms terms = portal->getPortal()->getPortalTerms();
    if (!terms.isMovable || contains(object->getPortalList(), portal->getOwner())) return;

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
    object->getPortalList().push_back(portal->getOwner());
    object->setPortalTouched();
}

void onCommonPair(CollisionNode* a, CollisionNode* b) {
    if (a->getObject() && b->getPortal()) touchPortal(a->getObject(), b);
    if (b->getObject() && a->getPortal()) touchPortal(b->getObject(), a);
}

CollisionDetaction* detectorAt(const __Array* detectors, int group) {
    return detectors ? static_cast<CollisionDetaction*>(detectors->getObjectAtIndex(group)) : nullptr;
}

unsigned int bitOf(int group) { return 1u << (group & 31); }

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

const AreaGrid<CollisionNode*>& LayerDetectors::Areas::get(const __Array* detectors, Size layer) {
    if (isUpToDate()) return mGrid;
    mOutdated = false;
    mDepartures = CollisionNode::departures;
    mGrid.clear(layer);
    int group = 0;
    for (const CollisionDetaction* detector : walk<CollisionDetaction>(detectors)) {
        for (CollisionNode* node : detector->getNodes()) {
            Rect area;
            if (!CollisionDetaction::findRect(node, &area)) continue;
            mGrid.add(Box(area), bitOf(group), node);
            node->mFiledWay = area;
        }
        ++group;
    }
    mGrid.sort();
    return mGrid;
}

void LayerDetectors::Areas::addLate(const Box& area, int group, CollisionNode* node) {
    if (isUpToDate()) mGrid.addLate(area, bitOf(group), node);
}

void LayerDetectors::rebuildCollisionDetections() {
    mWallAreas.setOutdated();
    if (hasPortals()) mCommon->rebuild();
}

void LayerDetectors::findNearWalls(CollidingObject* object) {
    const unsigned int groups = object->getCollideWithObjectGroupBits();
    Rect rect;
    if (!groups || !object->getCollisionRect(CollisionNode::wallAreas, &rect)) return;
    const float margin = wallDetectionOverlapMargin;
    const auto& areas = mWallAreas.get(mRoughWalls, getDetectionLayer()->getContentSize());
    areas.find(Box(rect).grown(margin, margin), groups, [object](const auto& other) {
        if (other.item->getObject() != object) object->noteNearWalls(other.item->getObject());
    });
}

void LayerDetectors::findPortals(CollidingObject* object) {
    CollisionNode* node = object->getCollisionNode(CollisionNode::hitAreas);
    if (!node || !hasPortals()) return;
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
    const Box near = Box(way).grown(unnoticedMove, unnoticedMove);
    mWays.get(mWalls, getDetectionLayer()->getContentSize()).find(near, groups, [this, node](const auto& other) {
        if (other.item != node) callbackDetectionWallCollision(other.item, node);
    });
}

void LayerDetectors::refreshWalls(CollidingObject* object) {
    CollisionNode* node = object->getCollisionNode(CollisionNode::wallSweep);
    Rect way;
    if (!node || !CollisionDetaction::findRect(node, &way)) return;
    const Box area(way), known = Box(node->mFiledWay).grown(unnoticedMove, unnoticedMove);
    if (known.contains({area.left, area.bottom}) && known.contains({area.right, area.top})) return;
    mWays.addLate(area, object->getCollisionGroup(), node);
    node->mFiledWay = way;
}

void LayerDetectors::clearCollisionDetections(bool withWalls) {
    forAll([](CollisionDetaction* detector) { detector->clear(); }, withWalls);
}
