#pragma once

#include "base/Containers.h"
#include "base/Values.h"

namespace norv {

// The owner of a body in the physics world. It decides which bodies meet.
enum PhysicsGroup : int {
    slopeBodies = -3,
    tileBodies = -2,
    anchorBodies = -1,    // of layers, for joints that are fixed to the scene
    collidingObjects = 1, // objects that affect others or are affected
    partBodies = 2,       // disks and rectangles
    ropeBodies = 3,       // segments
    passingObjects = 4,   // objects that only meet tiles and slopes
};

// The bit for the bodies of one layer. Layers of the menu scene begin 16 bits higher. There are at most 32 layers.
inline int getPhysicsLayerMask(int layerId, bool ofMenuScene) {
    return static_cast<int>(1u << (static_cast<unsigned int>(layerId - 1 + (ofMenuScene ? 16 : 0)) & 31));
}

// A mask with a bit for each group whose bodies this body passes through. The list may be null.
inline int getNonCollisionMask(const cocos2d::__Array* groups) {
    unsigned int mask = 0;
    for (const cocos2d::__Integer* group : cocos2d::walk<cocos2d::__Integer>(groups)) {
        mask |= 1u << (static_cast<unsigned int>(group->getValue()) & 31);
    }
    return static_cast<int>(mask);
}

} // namespace norv
