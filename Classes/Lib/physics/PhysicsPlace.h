#pragma once

#include "base/Vec2.h"

namespace norv {

// Where a disk, a rectangle or a rope's segment is, and how it moves.
struct PhysicsPlace {
    static constexpr int ownBody = -1; // instead of a part: the object's own body, whose place is the object's

    int partId = ownBody;
    int segment = 0;
    cocos2d::Vec2 position; // from the object's own body; for a part of the scene, engine coordinates
    float rotation = 0;
    cocos2d::Vec2 velocity;
    float angularVelocity = 0;
};

} // namespace norv
