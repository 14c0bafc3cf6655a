#pragma once

#include "base/Vec2.h"

namespace norv {

// Where a disk, a rectangle or a rope's segment is, and how it moves.
struct PhysicsPlace {
    static constexpr int ownBody = -1; // instead of a part: the object's own body, whose place is the object's

    int partId = ownBody;
    int segment = 0;
    // From the object's own body; for that body itself, where its parts were made. For a part of the scene, engine
    // coordinates.
    cocos2d::Vec2 position;
    float rotation = 0;
    cocos2d::Vec2 velocity;
    float angularVelocity = 0;
};

} // namespace norv
