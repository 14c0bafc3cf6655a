#pragma once

#include "base/Vec2.h"

#include <array>

namespace cocos2d {
class Node;
}

// Functions for particles that bounce off the rectangle of a node.

struct RotatedRectPoints {
    cocos2d::Vec2 topRight; // the corners are named by their places before the rotation
    cocos2d::Vec2 topLeft;
    cocos2d::Vec2 bottomRight;
    cocos2d::Vec2 bottomLeft;
    cocos2d::Vec2 center;
};

// A node's content rectangle in its parent's space, scaled and turned.
RotatedRectPoints getRotatedRectPoints(const cocos2d::Node* node);

struct BounceSide {
    cocos2d::Vec2 start; // clockwise: the outside lies to the left of the way from start to end
    cocos2d::Vec2 end;
    int bit; // of geometry/Box.h
};
using BounceSides = std::array<BounceSide, 4>;

BounceSides getBounceSides(const RotatedRectPoints& points);

struct CircleMove {
    cocos2d::Vec2 from;
    cocos2d::Vec2 to;
};

// Whether a circle of this diameter meets a side of the mask on its way. Only then both outputs are written. The place
// is beside the side. The velocity is thrown back by the restitution; without restitution, it leads along the side.
// With `oneSided`, circles that come from inside pass.
bool collideCircleWithSegments(const BounceSides& sides, const CircleMove& move, float size, int mask,
                               float restitution, const cocos2d::Vec2& velocity, cocos2d::Vec2* outPosition,
                               cocos2d::Vec2* outVelocity, bool oneSided);
