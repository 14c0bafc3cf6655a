#include "plugins/PluginDetectors.h"

#include "base/Values.h"
#include "collision/CollisionNode.h"
#include "graph/Node.h"
#include "plugins/CollisionComponent.h"

using namespace cocos2d;

namespace {

constexpr int depth = 3; // the smallest cells are an eighth of the layer

CollisionDetaction* detectorAt(const __Array* detectors, int group) {
    return detectors ? static_cast<CollisionDetaction*>(detectors->getObjectAtIndex(group)) : nullptr;
}

} // namespace

template<class Act>
void PluginDetectors::forAll(Act act, bool withWalls) const {
    if (mCommon) act(mCommon.get());
    for (CollisionDetaction* detector : walk<CollisionDetaction>(mGroups)) act(detector);
    for (CollisionDetaction* detector : walk<CollisionDetaction>(mRoughWalls)) act(detector);
    if (!withWalls) return;
    for (CollisionDetaction* detector : walk<CollisionDetaction>(mWalls)) act(detector);
}

// The detectors may outlive the layer: components of remaining objects hold them.
PluginDetectors::~PluginDetectors() {
    forAll([](CollisionDetaction* detector) { detector->forgetLayer(); }, true);
}

CollisionDetaction* PluginDetectors::makeDetector(const std::string& name,
                                                  const CollisionDetaction::PairCallback& callback) {
    auto* detector = new CollisionDetaction;
    detector->setName(name);
    return autoreleaseIf(detector->init(getDetectionLayer(), depth, false, callback), detector);
}

__Array* PluginDetectors::makeDetectors(const std::string& prefix, const CollisionDetaction::PairCallback& callback) {
    __Array* detectors = __Array::create();
    for (const __String* group : walk<__String>(getObjectGroupNames())) {
        detectors->addObject(makeDetector(prefix + group->getValue(), callback));
    }
    return detectors;
}

void PluginDetectors::createGroupCollisionDetections(bool withCommon) {
    if (withCommon) setCommonCollisionDetection(makeDetector("CollisionDetection:common", nullptr));
    setGroupCollisionDetections(makeDetectors("CollisionDetection:", nullptr));
}

void PluginDetectors::createGroupRoughWallCollisionDetections() {
    setGroupRoughWallCollisionDetections(makeDetectors("groupRoughWallCollisionDetection:", nullptr));
}

void PluginDetectors::createGroupWallCollisionDetections() {
    setGroupWallCollisionDetections(
        makeDetectors("groupWallCollisionDetection:",
                      [this](CollisionNode* a, CollisionNode* b) { callbackDetectionWallCollision(a, b); }));
}

CollisionDetaction* PluginDetectors::getGroupCollisionDetection(int group) const {
    return group == -1 ? mCommon.get() : detectorAt(mGroups, group);
}
CollisionDetaction* PluginDetectors::getGroupRoughWallCollisionDetection(int group) const {
    return detectorAt(mRoughWalls, group);
}
CollisionDetaction* PluginDetectors::getGroupWallCollisionDetection(int group) const {
    return detectorAt(mWalls, group);
}

void PluginDetectors::addToDetectors(Node* object, const CollidingObject* colliding) {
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

void PluginDetectors::removeFromDetectors(Node* object) {
    if (!mCommon) return;
    for (const int type : {CollisionNode::wallSweep, CollisionNode::hitAreas, CollisionNode::wallAreas}) {
        object->removeComponent(CollisionComponent::getComponentName(type));
    }
}

void PluginDetectors::addPortalDetaction(Node* portal) {
    if (mCommon) portal->addComponent(CollisionComponent::create(mCommon, CollisionNode::portal));
}

void PluginDetectors::clearCollisionDetections(bool withWalls) {
    forAll([](CollisionDetaction* detector) { detector->clear(); }, withWalls);
}
