#pragma once

#include "base/Containers.h"
#include "base/Values.h"

namespace norv {

// Who owns a body of the physics world; contacts go by it.
enum PhysicsGroup : int {
    slopeBodies = -3,
    tileBodies = -2,
    anchorBodies = -1,    // of layers, for joints that hold on to the scene
    collidingObjects = 1, // that affect others or are affected
    partBodies = 2,       // disks and rectangles
    ropeBodies = 3,       // segments
    passingObjects = 4,   // meet only tiles and slopes
};

// The bit of what stands on one layer. Layers of the menu scene begin 16 bits higher; there are no more than 32.
inline int getPhysicsLayerMask(int layerId, bool ofMenuScene) {
    return static_cast<int>(1u << (static_cast<unsigned int>(layerId - 1 + (ofMenuScene ? 16 : 0)) & 31));
}

// A bit for each group in which a body passes through others. The list may be null.
inline int getNonCollisionMask(const cocos2d::__Array* groups) {
    unsigned int mask = 0;
    for (const cocos2d::__Integer* group : cocos2d::walk<cocos2d::__Integer>(groups)) {
        mask |= 1u << (static_cast<unsigned int>(group->getValue()) & 31);
    }
    return static_cast<int>(mask);
}

} // namespace norv
