#include "Lib/geometry/Vertex4.h"

using namespace cocos2d;

namespace norv {

namespace polygon {

bool intersectsPoint(const Vec2* vertices, unsigned int count, Vec2 point) {
    if (count < 3) return false;
    // The first edge shows the sense of rotation. When the point lies on this edge, the sense is unknown, and the point
    // counts as outside of a clockwise polygon.
    bool positive = false;
    for (unsigned int i = 0; i < count; ++i) {
        const Vec2 next = vertices[i + 1 < count ? i + 1 : 0];
        const float side = (vertices[i] - next).cross(point - next);
        if (i == 0) positive = side > 0;
        if (positive ? side < 0 : side > 0) return false;
    }
    return true;
}

bool intersectsLine(const Vec2* vertices, unsigned int count, Vec2 a, Vec2 b) {
    for (unsigned int i = 0; i < count; ++i) {
        if (Vec2::isSegmentIntersect(vertices[i], vertices[i + 1 < count ? i + 1 : 0], a, b)) return true;
    }
    return false;
}

bool intersectsPolygon(const Vec2* a, unsigned int countA, const Vec2* b, unsigned int countB) {
    for (unsigned int i = 0; i < countA; ++i) {
        if (intersectsPoint(b, countB, a[i])) return true;
    }
    for (unsigned int i = 0; i < countB; ++i) {
        if (intersectsPoint(a, countA, b[i])) return true;
    }
    for (unsigned int i = 0; i < countA; ++i) {
        if (intersectsLine(b, countB, a[i], a[i + 1 < countA ? i + 1 : 0])) return true;
    }
    return false;
}

} // namespace polygon

bool Vertex4::isUpright() const {
    const Vec2 *c = mCorners, first = c[1] - c[0];
    if (first.x != 0 && first.y != 0) return false;
    return c[2] - c[3] == first && (first.y == 0 ? c[2].x == c[1].x : c[2].y == c[1].y);
}

// Areas are hardly ever turned. Upright areas that overlap need no further test. Upright areas that only touch do,
// because of the exception in intersectsPoint.
bool Vertex4::intersectsVertex4(const Vertex4& a, const Vertex4& b) {
    const Rect rectA = a.getRect(), rectB = b.getRect();
    if (!rectA.intersectsRect(rectB)) return false;
    const bool overlap = rectA.getMinX() < rectB.getMaxX() && rectB.getMinX() < rectA.getMaxX() &&
                         rectA.getMinY() < rectB.getMaxY() && rectB.getMinY() < rectA.getMaxY();
    if (overlap && a.isUpright() && b.isUpright()) return true;
    return polygon::intersectsPolygon(a.mCorners, 4, b.mCorners, 4);
}

bool Vertex4::intersectsRect(const Vertex4& quad, const Rect& rect) {
    if (!quad.getRect().intersectsRect(rect)) return false;
    for (const Vec2& corner : quad.mCorners) {
        if (rect.containsPoint(corner)) return true;
    }
    const Vec2 corners[] = {{rect.getMinX(), rect.getMinY()},
                            {rect.getMinX(), rect.getMaxY()},
                            {rect.getMaxX(), rect.getMaxY()},
                            {rect.getMaxX(), rect.getMinY()}};
    return polygon::intersectsPolygon(quad.mCorners, 4, corners, 4);
}

Rect Vertex4::getRectMerge(const std::vector<Vertex4>& quads) {
    if (quads.empty()) return {};
    Rect merged = quads[0].getRect();
    for (size_t i = 1; i < quads.size(); ++i) merged.merge(quads[i].getRect());
    return merged;
}

} // namespace norv

Vec2 getSegmentIntersection(const norv::Line& a, const norv::Line& b) {
    float s, t;
    if (!Vec2::isLineIntersect(a.start, a.end, b.start, b.end, &s, &t)) return {};
    if (!(s >= 0 && s <= 1 && t >= 0 && t <= 1)) return {};
    return (a.end - a.start) * s + a.start;
}

bool intersectSegments(const norv::Line& a, const norv::Line& b, Vec2* out) {
    const Vec2 alongA = a.end - a.start;
    const Vec2 alongB = b.end - b.start;
    const Vec2 between = b.start - a.start;
    const float denominator = alongA.cross(alongB);
    if (denominator == 0) return false;
    const float t = between.cross(alongB) / denominator;
    const float u = between.cross(alongA) / denominator;
    if (t < 0 || t > 1 || u < 0 || u > 1) return false;
    *out = a.start + alongA * t;
    return true;
}
