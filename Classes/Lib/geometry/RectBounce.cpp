#include "Lib/geometry/RectBounce.h"

#include "base/Angles.h"
#include "graph/Node.h"

using namespace cocos2d;

namespace {

// A move that only touches the side, or ends on it, doesn't cross the side.
bool crosses(const CircleMove& move, const BounceSide& side) {
    const Vec2 along = side.end - side.start, way = move.to - move.from;
    return along.cross(move.from - side.start) * along.cross(move.to - side.start) < 0 &&
           way.cross(side.start - move.from) * way.cross(side.end - move.from) < 0;
}

} // namespace

RotatedRectPoints getRotatedRectPoints(const Node* node) {
    const Size content = node->getContentSize();
    const Vec2 size(content.width * node->getScaleX(), content.height * node->getScaleY());
    const Vec2 anchor = node->getAnchorPoint();
    const Vec2 center = node->getPosition() + Vec2((0.5f - anchor.x) * size.x, (0.5f - anchor.y) * size.y);
    const Vec2 turn = Vec2::forAngle(node->getRotation() * -radiansPerDegree);
    const Vec2 rising = (size * 0.5f).rotate(turn);                   // to the top right
    const Vec2 falling = (Vec2(size.x, -size.y) * 0.5f).rotate(turn); // to the bottom right
    return {center + rising, center - falling, center + falling, center - rising, center};
}

BounceSides getBounceSides(const RotatedRectPoints& points) {
    return {{{points.topLeft, points.topRight, 1},
             {points.topRight, points.bottomRight, 4},
             {points.bottomRight, points.bottomLeft, 8},
             {points.bottomLeft, points.topLeft, 2}}};
}

bool collideCircleWithSegments(const BounceSides& sides, const CircleMove& move, float size, int mask,
                               float restitution, const Vec2& velocity, Vec2* outPosition, Vec2* outVelocity,
                               bool oneSided) {
    const float radius = size * 0.5f;
    Vec2 place = move.to; // after a crossing, the remaining sides are tested from there
    for (const BounceSide& side : sides) {
        if (!(side.bit & mask)) continue;
        const Vec2 along = side.end - side.start;
        if (along == Vec2::ZERO) continue; // the side of a node with scale 0

        if (crosses(move, side)) {
            const Vec2 way = place - move.from;
            const float denominator = along.cross(way);
            if (denominator != 0) place = side.start + along * ((move.from - side.start).cross(way) / denominator);
        }
        const Vec2 fromStart = place - side.start, fromEnd = place - side.end;
        const float cross = fromStart.cross(along);
        const float distanceSquared = cross * cross / along.lengthSquared();
        const float reach = radius * radius;
        if (reach < distanceSquared) continue;
        const bool beside = fromStart.dot(along) * fromEnd.dot(along) <= 0;
        if (!beside && reach < fromStart.lengthSquared() && reach < fromEnd.lengthSquared()) continue;

        const Vec2 outward = Vec2(-along.y, along.x).getNormalized();
        const float leaving = velocity.dot(outward);
        if (oneSided && leaving >= 0) continue;

        *outVelocity =
            restitution > 0 ? (velocity - outward * (2 * leaving)) * restitution : velocity - outward * leaving;
        *outPosition = place + outward * (radius - std::sqrt(distanceSquared));
        return true;
    }
    return false;
}
