#include "collision/CollisionNode.h"

#include "graph/Node.h"

using namespace cocos2d;

bool CollidingObject::getWallWay(Rect* way) {
    if (!getCollisionRect(CollisionNode::wallSweep, way)) return false;
    if (const Vec2 move = getCollisionMove(); move != Vec2::ZERO) way->merge({way->origin - move, way->size});
    return true;
}

void CollisionNode::enter(Node* owner, int type) {
    mOwner = owner;
    mType = type;
    mObject = dynamic_cast<CollidingObject*>(owner);
    mPortal = dynamic_cast<TouchablePortal*>(owner);
}

void CollisionNode::leave() {
    mOwner = nullptr;
    mObject = nullptr;
    mPortal = nullptr;
}
