#include "collision/CollisionNode.h"

#include "graph/Node.h"

// An object's nodes may outlive this part of it by a moment.
CollidingObject::~CollidingObject() {
    for (CollisionNode* node : mNodes) {
        if (node) node->mObject = nullptr;
    }
}

void CollisionNode::enter(cocos2d::Node* owner, int type) {
    mOwner = owner;
    mType = type;
    mObject = dynamic_cast<CollidingObject*>(owner);
    mPortal = dynamic_cast<TouchablePortal*>(owner);
    if (mObject && type >= wallSweep && type <= position) mObject->mNodes[type] = this;
}

void CollisionNode::leave() {
    ++departures;
    if (mObject) {
        for (CollisionNode*& node : mObject->mNodes) {
            if (node == this) node = nullptr;
        }
    }
    mOwner = nullptr;
    mObject = nullptr;
    mPortal = nullptr;
}
