#pragma once

#include "base/Rect.h"

#include <algorithm>
#include <vector>

// Quads and segments, and the tests on which all collision areas rely. Coordinates are the engine's: y grows upward.

// The bounding rectangle; the zero rectangle without points.
inline cocos2d::Rect getRectFromPoints(const cocos2d::Vec2* points, unsigned int count) {
    if (!points || count == 0) return {};
    cocos2d::Vec2 min = points[0], max = points[0];
    for (unsigned int i = 1; i < count; ++i) {
        min = {std::min(min.x, points[i].x), std::min(min.y, points[i].y)};
        max = {std::max(max.x, points[i].x), std::max(max.y, points[i].y)};
    }
    return {min.x, min.y, max.x - min.x, max.y - min.y};
}

namespace norv {

struct Line {
    cocos2d::Vec2 start;
    cocos2d::Vec2 end;
};

// Tests for convex polygons. The vertices stand in boundary order, clockwise or not. Every shape of the game is such a
// polygon.
namespace polygon {

// Points on an edge are inside, with one exception that games rely on: in a clockwise polygon, points on the edge from
// vertex 0 to vertex 1 are outside.
bool intersectsPoint(const cocos2d::Vec2* vertices, unsigned int count, cocos2d::Vec2 point);

// Whether the segment crosses or touches an edge. A segment that lies inside crosses none.
bool intersectsLine(const cocos2d::Vec2* vertices, unsigned int count, cocos2d::Vec2 a, cocos2d::Vec2 b);

// Whether two polygons touch, cross or contain each other.
bool intersectsPolygon(const cocos2d::Vec2* a, unsigned int countA, const cocos2d::Vec2* b, unsigned int countB);

} // namespace polygon

// Four corners in boundary order. Areas of the game begin with top left, top right, bottom right and bottom left before
// they are turned.
struct Vertex4 {
    constexpr Vertex4() = default;
    constexpr Vertex4(cocos2d::Vec2 c0, cocos2d::Vec2 c1, cocos2d::Vec2 c2, cocos2d::Vec2 c3)
        : mCorners{c0, c1, c2, c3} {}

    constexpr cocos2d::Vec2& operator[](int index) { return mCorners[index]; }
    constexpr const cocos2d::Vec2& operator[](int index) const { return mCorners[index]; }
    cocos2d::Vec2* addr() { return mCorners; }
    const cocos2d::Vec2* addr() const { return mCorners; }
    static constexpr int length() { return 4; }

    constexpr Vertex4& operator+=(cocos2d::Vec2 distance) {
        for (cocos2d::Vec2& corner : mCorners) corner += distance;
        return *this;
    }
    constexpr Vertex4& operator-=(cocos2d::Vec2 distance) { return *this += -distance; }
    constexpr bool operator==(const Vertex4&) const = default; // exact

    cocos2d::Rect getRect() const { return getRectFromPoints(mCorners, 4); }

    static bool intersectsPoint(const Vertex4& quad, cocos2d::Vec2 point) {
        return polygon::intersectsPoint(quad.mCorners, 4, point);
    }
    static bool intersectsLine(const Vertex4& quad, cocos2d::Vec2 a, cocos2d::Vec2 b) {
        return polygon::intersectsLine(quad.mCorners, 4, a, b);
    }
    static bool intersectsVertex4(const Vertex4& a, const Vertex4& b);
    static bool intersectsRect(const Vertex4& quad, const cocos2d::Rect& rect);
    static cocos2d::Rect getRectMerge(const std::vector<Vertex4>& quads); // the zero rectangle without quads

    // --- only for plug-ins: no part of the program calls these ---
    void Zero() { *this = {}; }

private:
    bool isUpright() const; // a rectangle along the axes

    cocos2d::Vec2 mCorners[4];
};

} // namespace norv

// The point where two segments cross, ends included. The zero vector means that they don't cross, so a crossing exactly
// at the origin is not found.
cocos2d::Vec2 getSegmentIntersection(const norv::Line& a, const norv::Line& b);

// The same with a separate answer: `out` is only written when the segments cross.
bool intersectSegments(const norv::Line& a, const norv::Line& b, cocos2d::Vec2* out);
