#include "physics/PhysicsShape.h"

#include "physics/Chipmunk.h"

#include <algorithm>

namespace cocos2d {

using namespace physics;

PhysicsShape::PhysicsShape(Type type, const PhysicsMaterial& material, cpShape* shape, double area,
                           double momentOfUnitMass)
    : mShape(shape), mType(type), mMaterial(material), mArea(area), mMomentOfUnitMass(momentOfUnitMass) {
    cpShapeSetUserData(shape, this);
    cpShapeSetElasticity(shape, std::max(0.0f, material.restitution));
    cpShapeSetFriction(shape, std::max(0.0f, material.friction));
    const cpBB box = cpShapeUpdate(shape, cpTransformIdentity);
    const double halfWidth = (box.r - box.l) / 2, halfHeight = (box.t - box.b) / 2;
    mHalfThickness = std::min(halfWidth, halfHeight);
}

PhysicsShape::~PhysicsShape() { cpShapeFree(mShape); }

std::vector<Vec2> PhysicsShape::getOutline() const {
    constexpr int cornersOfCircle = 24;
    std::vector<Vec2> outline;
    switch (mType) {
    case Type::Circle:
        for (int i = 0; i < cornersOfCircle; ++i) {
            const cpVect spoke = cpvmult(cpvforangle(2 * CP_PI * i / cornersOfCircle), cpCircleShapeGetRadius(mShape));
            outline.push_back(toVec2(cpvadd(cpCircleShapeGetOffset(mShape), spoke)));
        }
        break;
    case Type::Box:
    case Type::Polygon:
        for (int i = 0; i < cpPolyShapeGetCount(mShape); ++i) outline.push_back(toVec2(cpPolyShapeGetVert(mShape, i)));
        break;
    case Type::EdgeSegment:
        const cpVect a = cpSegmentShapeGetA(mShape), b = cpSegmentShapeGetB(mShape);
        const cpVect side = cpvmult(cpvperp(cpvnormalize(cpvsub(b, a))), cpSegmentShapeGetRadius(mShape));
        outline = {toVec2(cpvadd(a, side)), toVec2(cpvsub(a, side)), toVec2(cpvsub(b, side)), toVec2(cpvadd(b, side))};
        break;
    }
    return outline;
}

namespace {
bool isUsable(const PhysicsMaterial& material) {
    return isFinite("material of a shape", material.density, material.restitution, material.friction);
}
} // namespace

PhysicsShapeCircle* PhysicsShapeCircle::create(float radius, const PhysicsMaterial& material, const Vec2& offset) {
    if (!isUsable(material) || !isFinite("size of a circle", radius, offset.x, offset.y) || radius <= 0) return nullptr;
    cpVect centre = toVect(offset);
    return autoreleaseIf(true,
                         new PhysicsShapeCircle(Type::Circle, material, cpCircleShapeNew(nullptr, radius, centre),
                                                cpAreaForCircle(0, radius), cpMomentForCircle(1, 0, radius, centre)));
}

PhysicsShapeBox* PhysicsShapeBox::create(const Size& size, const PhysicsMaterial& material, const Vec2& offset) {
    if (!isUsable(material) || !isFinite("size of a box", size.width, size.height, offset.x, offset.y)) return nullptr;
    if (size.width <= 0 || size.height <= 0) return nullptr;
    double halfWidth = size.width / 2.0, halfHeight = size.height / 2.0;
    cpBB box = cpBBNewForExtents(toVect(offset), halfWidth, halfHeight);
    return autoreleaseIf(true, new PhysicsShapeBox(Type::Box, material, cpBoxShapeNew2(nullptr, box, 0), cpBBArea(box),
                                                   cpMomentForBox2(1, box)));
}

PhysicsShapePolygon* PhysicsShapePolygon::create(const std::vector<Vec2>& points, const PhysicsMaterial& material) {
    if (!isUsable(material)) return nullptr;
    std::vector<cpVect> corners;
    for (const Vec2& point : points) {
        if (!isFinite("corner of a polygon", point.x, point.y)) return nullptr;
        corners.push_back(toVect(point));
    }
    if (corners.size() < 3) return nullptr;
    corners.resize(cpConvexHull(static_cast<int>(corners.size()), corners.data(), corners.data(), nullptr, 0));
    int count = static_cast<int>(corners.size());
    double area = count < 3 ? 0 : cpAreaForPoly(count, corners.data(), 0);
    if (area <= 0) return nullptr;
    return autoreleaseIf(true, new PhysicsShapePolygon(Type::Polygon, material,
                                                       cpPolyShapeNewRaw(nullptr, count, corners.data(), 0), area,
                                                       cpMomentForPoly(1, count, corners.data(), cpvzero, 0)));
}

PhysicsShapeEdgeSegment* PhysicsShapeEdgeSegment::create(const Vec2& a, const Vec2& b, const PhysicsMaterial& material,
                                                         float border) {
    if (!isUsable(material) || !isFinite("edge", a.x, a.y, b.x, b.y, border) || border < 0) return nullptr;
    cpVect from = toVect(a), to = toVect(b);
    auto* edge =
        new PhysicsShapeEdgeSegment(Type::EdgeSegment, material, cpSegmentShapeNew(nullptr, from, to, border),
                                    cpAreaForSegment(from, to, border), cpMomentForSegment(1, from, to, border));
    edge->mPointA = a;
    edge->mPointB = b;
    return autoreleaseIf(true, edge);
}

void PhysicsShapeEdgeSegment::setNeighbors(const Vec2& beforeA, const Vec2& afterB) {
    cpSegmentShapeSetNeighbors(mShape, toVect(beforeA), toVect(afterB));
}

} // namespace cocos2d
