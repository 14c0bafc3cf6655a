#include "Lib/geometry/PolygonShape.h"

#include "base/Angles.h"

#include <cmath>

using namespace cocos2d;

namespace norv {

namespace {

constexpr float fullTurn = 6.2831855f;

std::vector<Vec2> turned(std::vector<Vec2> vertices, Vec2 pivot, float degrees) {
    const Vec2 turn = Vec2::forAngle(degrees * radiansPerDegree);
    for (Vec2& vertex : vertices) vertex = (vertex - pivot).rotate(turn) + pivot;
    return vertices;
}

std::vector<Vec2> cornersOf(const Rect& rect) {
    return {{rect.getMinX(), rect.getMinY()},
            {rect.getMaxX(), rect.getMinY()},
            {rect.getMaxX(), rect.getMaxY()},
            {rect.getMinX(), rect.getMaxY()}};
}

// Whether a counter-clockwise triangle of a fan holds a point, edges included.
bool triangleHolds(Vec2 a, Vec2 b, Vec2 c, Vec2 point) {
    return (a - b).cross(point - b) <= 0 && (b - c).cross(point - c) <= 0 && (c - a).cross(point - a) <= 0;
}

bool fanHolds(const std::vector<Vec2>& fan, Vec2 point) {
    for (size_t i = 2; i < fan.size(); ++i) {
        if (triangleHolds(fan[0], fan[i - 1], fan[i], point)) return true;
    }
    return false;
}

bool intersects(const PolygonShape* shape, const Vec2* points, unsigned int count) {
    return shape->getRect().intersectsRect(getRectFromPoints(points, count)) &&
           polygon::intersectsPolygon(shape->getVertices().data(), shape->getCount(), points, count);
}

} // namespace

// --- making ---

PolygonShape* PolygonShape::make(Vec2 center, float angle, std::vector<Vec2> vertices) {
    auto* shape = new PolygonShape;
    shape->become(center, angle, std::move(vertices));
    return autoreleaseIf(true, shape);
}

void PolygonShape::become(Vec2 center, float angle, std::vector<Vec2> vertices) {
    mCenter = mBaseCenter = center;
    mAngle = mBaseAngle = angle;
    mVertices = std::move(vertices);
    mBaseVertices = mVertices;
    updateRect();
}

PolygonShape* PolygonShape::create(Vec2 center, const Vec2* points, unsigned int count) {
    return make(center, 0, {points, points + count});
}

PolygonShape* PolygonShape::createCircle(Vec2 center, float radius, unsigned int count) {
    std::vector<Vec2> vertices(count);
    for (unsigned int i = 0; i < count; ++i) {
        vertices[i] = center + Vec2::forAngle(static_cast<float>(i) * (fullTurn / static_cast<float>(count))) * radius;
    }
    return make(center, 0, std::move(vertices));
}

PolygonShape* PolygonShape::createEllipse(Vec2 center, float radiusX, float radiusY, float radians,
                                          unsigned int count) {
    const Vec2 turn = Vec2::forAngle(radians);
    std::vector<Vec2> vertices(count);
    for (unsigned int i = 0; i < count; ++i) {
        const Vec2 unit = Vec2::forAngle(static_cast<float>(i) * (fullTurn / static_cast<float>(count)));
        vertices[i] = center + Vec2(unit.x * radiusX, unit.y * radiusY).rotate(turn);
    }
    return make(center, radians, std::move(vertices));
}

PolygonShape* PolygonShape::createRectangle(const Rect& rect, float degrees) {
    return createRectangle(Vec2(rect.getMidX(), rect.getMidY()), rect.size, degrees);
}

PolygonShape* PolygonShape::createRectangle(Vec2 center, Size size, float degrees) {
    const Rect rect(center - Vec2(size.width, size.height) * 0.5f, size);
    return make(center, degrees, turned(cornersOf(rect), center, degrees));
}

PolygonShape* PolygonShape::createRectangle(Vec2 a, Vec2 b, Vec2 c, Vec2 d, float degrees) {
    const Vec2 center = (a + b + c + d) * 0.25f;
    return make(center, degrees, turned({a, b, c, d}, center, degrees));
}

PolygonShape* PolygonShape::createRectangleCenterPoint(Vec2 position, Size size, Vec2 pivot, float degrees) {
    return make(position, degrees, turned(cornersOf(Rect(position - pivot, size)), position, degrees));
}

PolygonShape* PolygonShape::createTriangle(Vec2 a, Vec2 b, Vec2 c, float degrees) {
    return make(a, degrees, turned({a, b, c}, a, degrees));
}

PolygonShape* PolygonShape::createFan(Vec2 center, float radius, float direction, float arc, unsigned int count) {
    return createFan(center, radius, direction, arc, 1, 1, count);
}

PolygonShape* PolygonShape::createFan(Vec2 center, float radius, float direction, float arc, float scaleX, float scaleY,
                                      unsigned int count) {
    std::vector<Vec2> vertices;
    if (count >= 2) {
        const float start = (direction - arc * 0.5f) * radiansPerDegree;
        const float step = arc / 360 * fullTurn / static_cast<float>(count - 1);
        vertices.reserve(count + 1);
        vertices.push_back(center);
        for (unsigned int i = 0; i < count; ++i) {
            const Vec2 unit = Vec2::forAngle(static_cast<float>(i) * step + start);
            vertices.push_back(center + Vec2(unit.x * (radius * scaleX), unit.y * (radius * scaleY)));
        }
    }
    return make(center, direction, std::move(vertices));
}

// --- changing ---

void PolygonShape::set(Vec2 center, const Vec2* points, unsigned int count) {
    become(center, 0, {points, points + count});
}

void PolygonShape::reset() {
    mCenter = {};
    mVertices.clear();
    mRect = {};
    mAngle = 0;
}

void PolygonShape::setPosition(Vec2 center) {
    for (Vec2& vertex : mVertices) vertex = vertex - mCenter + center;
    mCenter = center;
    updateRect();
}

void PolygonShape::setAngle(float degrees) {
    const Vec2 turn = Vec2::forAngle(-(degrees * radiansPerDegree));
    for (size_t i = 0; i < mVertices.size(); ++i) {
        mVertices[i] = (mBaseVertices[i] - mBaseCenter).rotate(turn) + mCenter;
    }
    mAngle = mBaseAngle + degrees;
    updateRect();
}

// --- tests ---

bool PolygonShape::intersectsPoint(const PolygonShape* shape, Vec2 point) {
    return polygon::intersectsPoint(shape->mVertices.data(), shape->getCount(), point);
}

bool PolygonShape::intersectsLine(const PolygonShape* shape, Vec2 a, Vec2 b) {
    return polygon::intersectsLine(shape->mVertices.data(), shape->getCount(), a, b);
}

bool PolygonShape::intersectsRect(const PolygonShape* shape, const Rect& rect) {
    const Vec2 corners[] = {{rect.getMinX(), rect.getMinY()},
                            {rect.getMaxX(), rect.getMinY()},
                            {rect.getMaxX(), rect.getMaxY()},
                            {rect.getMinX(), rect.getMaxY()}};
    return intersects(shape, corners, 4);
}

bool PolygonShape::intersectsTriangle(const PolygonShape* shape, Vec2 a, Vec2 b, Vec2 c) {
    const Vec2 corners[] = {a, b, c};
    return intersects(shape, corners, 3);
}

bool PolygonShape::intersectsPolygonShape(const PolygonShape* a, const PolygonShape* b) {
    return intersects(a, b->mVertices.data(), b->getCount());
}

bool PolygonShape::intersectsFunPolygonShape(const PolygonShape* fan, const PolygonShape* shape) {
    if (!fan->mRect.intersectsRect(shape->mRect)) return false;
    for (size_t i = 2; i < fan->mVertices.size(); ++i) {
        if (intersectsTriangle(shape, fan->mVertices[0], fan->mVertices[i - 1], fan->mVertices[i])) return true;
    }
    return false;
}

bool PolygonShape::intersectsFanPoint(const PolygonShape* fan, Vec2 point) {
    return fan->mRect.containsPoint(point) && fanHolds(fan->mVertices, point);
}

bool PolygonShape::intersectsFanPoint(const PolygonShape* fan, float radiusX, float radiusY, Vec2 point) {
    const float radius = std::max(radiusX, radiusY);
    return (point - fan->mCenter).lengthSquared() <= radius * radius && fanHolds(fan->mVertices, point);
}

bool PolygonShape::intersectsFanPoint(Vec2 center, float direction, float arc, float radiusX, float radiusY,
                                      Vec2 point) {
    if (radiusX < 0 || radiusY < 0) return false;
    // Scaled by its radii, the ellipse becomes the unit circle.
    const Vec2 p((point.x - center.x) / radiusX, (point.y - center.y) / radiusY);
    if (p.lengthSquared() > 1) return false;
    if (arc >= 360) return true;
    const bool ahead = Vec2::forAngle(direction * radiansPerDegree).cross(p) >= 0;
    const float edge = ahead ? direction + arc * 0.5f : direction - arc * 0.5f;
    const float side = Vec2::forAngle(edge * radiansPerDegree).cross(p);
    return ahead ? side <= 0 : side >= 0;
}

} // namespace norv
