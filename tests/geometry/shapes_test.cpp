#include "graph/Node.h"
#include "Lib/geometry/AreaData.h"
#include "Lib/geometry/CubicSpline.h"
#include "Lib/geometry/Direction.h"
#include "Lib/geometry/PolygonShape.h"
#include "Lib/geometry/RectBounce.h"
#include "Lib/walls/ObjectWallIntersect.h"

#include <gtest/gtest.h>

#include <cmath>

using namespace cocos2d;
using norv::ObjectWallIntersect;
using norv::PolygonShape;
using norv::Vertex4;

namespace {

Vertex4 box(float left, float bottom, float right, float top) {
    return {{left, top}, {right, top}, {right, bottom}, {left, bottom}};
}

void expectNear(Vec2 actual, Vec2 expected, const char* title = "") {
    EXPECT_NEAR(actual.x, expected.x, 1e-3) << title;
    EXPECT_NEAR(actual.y, expected.y, 1e-3) << title;
}

} // namespace

TEST(Quads, intersectWhenTheyTouchCrossOrHoldEachOther) {
    const Vertex4 diamond({50, 100}, {100, 50}, {50, 0}, {0, 50});
    const struct {
        const char* title;
        Vertex4 a, b;
        bool meet;
    } cases[] = {
        {"touching at a corner", box(0, 0, 10, 10), box(10, 10, 20, 20), true},
        {"touching along a side", box(0, 0, 10, 10), box(10, 0, 20, 10), true},
        {"a cross without corners inside", box(0, 40, 100, 60), box(40, 0, 60, 100), true},
        {"one inside the other", box(0, 0, 100, 100), box(40, 40, 50, 50), true},
        {"apart", box(0, 0, 10, 10), box(10.5f, 0, 20, 10), false},
        {"only the bounding rectangles overlap", diamond, box(0, 0, 20, 20), false},
        {"inside a turned one", diamond, box(45, 45, 55, 55), true},
    };
    for (const auto& [title, a, b, meet] : cases) {
        EXPECT_EQ(Vertex4::intersectsVertex4(a, b), meet) << title;
        EXPECT_EQ(Vertex4::intersectsVertex4(b, a), meet) << title << ", the other way";
        EXPECT_EQ(Vertex4::intersectsRect(a, b.getRect()), meet) << title << ", as a rectangle";
    }
}

TEST(Quads, onlyTheFirstEdgeOfAClockwiseOneIsOutside) {
    const Vertex4 clockwise = box(0, 0, 10, 10);
    EXPECT_FALSE(Vertex4::intersectsPoint(clockwise, {5, 10}));
    EXPECT_TRUE(Vertex4::intersectsPoint(clockwise, {10, 5}));
    const Vertex4 counterClockwise(clockwise[0], clockwise[3], clockwise[2], clockwise[1]);
    EXPECT_TRUE(Vertex4::intersectsPoint(counterClockwise, {0, 5}));
}

TEST(Directions, angleAndDirectionAgree) {
    const struct {
        float degrees;
        int direction;
        float normalized;
    } cases[] = {{22.4f, 8, 22.4f}, {22.5f, 9, 22.5f},   {90, 6, 90},    {112.5f, 3, 112.5f}, {-90, 4, 270},
                 {180, 2, 180},     {337.5f, 8, 337.5f}, {-360, 8, 360}, {720, 8, 0},         {-135, 1, 225}};
    for (const auto& [degrees, direction, normalized] : cases) {
        EXPECT_EQ(getDirectionFromDegree(degrees), direction) << degrees;
        EXPECT_EQ(normalizeDegree(degrees), normalized) << degrees;
    }
    EXPECT_EQ(getDirectionFromDegree(NAN), -1);
    for (int direction : {1, 2, 3, 4, 6, 7, 8, 9}) {
        EXPECT_EQ(getDirectionFromDegree(getDegreeFromVector(getVectorFromDirection(direction))), direction);
        EXPECT_EQ(getDirectionFromBit(1 << direction | 1), direction);
    }
}

TEST(Directions, rightAnglesAreExact) {
    EXPECT_EQ(getVectorFromDegree(90), Vec2(1, 0));
    EXPECT_EQ(getVectorFromDegree(180), Vec2(0, -1));
    EXPECT_EQ(rotateDirection({1, 0}, M_PI / 2), Vec2(0, 1));
}

TEST(Shapes, areasTurnClockwiseAndShapesCounterClockwise) {
    norv::AreaData* area = norv::AreaData::create({0, 0}, {4, 2}, {0, 0}, 90);
    const Vec2* corners = area->calcArea();
    expectNear(corners[1], {2, 0});
    expectNear(corners[2], {2, -4});

    const PolygonShape* shape = PolygonShape::createRectangle(Vec2(0, 0), Size(4, 2), 90);
    expectNear(shape->getVertices()[0], {1, -2});
    expectNear(PolygonShape::createFan({0, 0}, 10, 90, 90, 3)->getVertices()[1], {7.071f, 7.071f});
    expectNear(PolygonShape::createEllipse({0, 0}, 10, 1, static_cast<float>(M_PI / 2), 4)->getVertices()[0], {0, 10});
}

TEST(Shapes, aMovedShapeTurnsAboutItsNewPlaceAndIsFoundThere) {
    PolygonShape* shape = PolygonShape::createRectangle(Vec2(0, 0), Size(40, 2), 0);
    shape->setPosition({100, 100});
    shape->setAngle(90);
    EXPECT_TRUE(PolygonShape::intersectsRect(shape, {99, 115, 2, 2}));
    EXPECT_FALSE(PolygonShape::intersectsRect(shape, {115, 99, 2, 2}));
}

TEST(Shapes, aWideFanMeetsShapesInsideItButNotInItsGap) {
    const PolygonShape* fan = PolygonShape::createFan({0, 0}, 100, 180, 270, 32); // open to the right
    const auto meets = [&](Vec2 center) {
        return PolygonShape::intersectsFunPolygonShape(fan, PolygonShape::createRectangle(center, Size(4, 4), 0));
    };
    const struct {
        Vec2 point;
        bool inside;
    } cases[] = {{{-50, 0}, true}, {{0, 50}, true}, {{50, 0}, false}, {{-120, 0}, false}};
    for (const auto& [point, inside] : cases) {
        EXPECT_EQ(meets(point), inside) << point.x;
        EXPECT_EQ(PolygonShape::intersectsFanPoint(fan, point), inside) << point.x;
        EXPECT_EQ(PolygonShape::intersectsFanPoint(fan, 100, 100, point), inside) << point.x;
    }
    EXPECT_TRUE(PolygonShape::intersectsFanPoint({0, 0}, 90, 90, 20, 10, {0, 10}));
    EXPECT_FALSE(PolygonShape::intersectsFanPoint({0, 0}, 90, 90, 20, 10, {19, 1}));
    EXPECT_TRUE(PolygonShape::intersectsFanPoint({0, 0}, 0, 360, 20, 10, {19, 1}));
}

TEST(Shapes, withTooFewPointsTouchNothing) {
    for (unsigned int points : {0u, 1u}) {
        const PolygonShape* fan = PolygonShape::createFan({0, 0}, 10, 0, 90, points);
        EXPECT_FALSE(PolygonShape::intersectsFanPoint(fan, {0, 0}));
        EXPECT_FALSE(PolygonShape::intersectsPoint(PolygonShape::createCircle({0, 0}, 10, points), {0, 0}));
        EXPECT_FALSE(
            PolygonShape::intersectsFunPolygonShape(fan, PolygonShape::createRectangle(Vec2(0, 0), Size(4, 4), 0)));
    }
}

TEST(WallIntersect, tellsTheSidesOnWhichAnAreaWasTouched) {
    const struct {
        const char* title;
        Vertex4 a, b;
        int sidesOfA, sidesOfB;
    } cases[] = {
        {"corner over corner", box(10, 10, 30, 30), box(20, 20, 40, 40), 1 | 4, 2 | 8},
        {"the upper half covered: only the top is left of three sides", box(10, 10, 30, 30), box(0, 20, 40, 50), 1, 8},
        {"the left half covered", box(10, 10, 30, 30), box(0, 0, 20, 40), 2, 4},
        {"wholly inside", box(10, 10, 30, 30), box(15, 15, 20, 20), 15, 15},
        {"apart", box(10, 10, 30, 30), box(40, 10, 50, 30), 0, 0},
    };
    for (const auto& [title, a, b, sidesOfA, sidesOfB] : cases) {
        const RefPtr<__Array> ofA = __Array::create(), ofB = __Array::create();
        ObjectWallIntersect::getWallIntersect(a, b, ofA, ofB);
        EXPECT_EQ(ObjectWallIntersect::getWallBit(ofA), sidesOfA) << title;
        EXPECT_EQ(ObjectWallIntersect::getWallBit(ofB), sidesOfB) << title;
    }
}

TEST(WallIntersect, rectanglesAndAreasRecordEveryCrossing) {
    const Rect a(10, 10, 20, 20), b(0, 20, 40, 30); // b covers the upper half of a
    const auto areaOf = [](const Rect& rect) {
        norv::AreaData* area = norv::AreaData::create(rect.origin, rect.size, {0, 0}, 0);
        area->calcArea();
        return area;
    };
    const RefPtr<__Array> ofRects = __Array::create(), ofAreas = __Array::create();
    EXPECT_TRUE(ObjectWallIntersect::getWallIntersect(a, b, ofRects, nullptr));
    EXPECT_TRUE(ObjectWallIntersect::getWallIntersect(areaOf(a), areaOf(b), ofAreas, nullptr));
    EXPECT_EQ(ObjectWallIntersect::getWallBit(ofRects), 1 | 2 | 4);
    EXPECT_EQ(ObjectWallIntersect::getWallBit(ofAreas), 1 | 2 | 4);
    EXPECT_FALSE(ObjectWallIntersect::getWallIntersect(a, Rect(50, 50, 1, 1), ofRects, nullptr));
}

TEST(Spline, runsSmoothlyThroughItsPoints) {
    CubicSpline spline;
    EXPECT_EQ(spline.evaluate(3), 0);
    spline.addPoint(0, 0);
    EXPECT_EQ(spline.evaluate(9), 0);
    spline.addPoint(1, 1);
    EXPECT_EQ(spline.evaluate(2), 2);
    spline.addPoint(2, 0);
    EXPECT_FLOAT_EQ(spline.evaluate(0.5f), 0.6875f);
    EXPECT_FLOAT_EQ(spline.evaluate(1), 1);

    // Four points, calculated by hand: the bends m satisfy 4 m1 + m2 = -2 and m1 + 4 m2 = 2.
    spline.addPoint(3, 1);
    const float m1 = -2.0f / 3, m2 = 2.0f / 3;
    EXPECT_NEAR(spline.evaluate(1.5f), 0.5f - 0.375f * (m1 + m2), 1e-6);
    EXPECT_NEAR(spline.evaluate(0.5f), 0.5f - 0.375f * m1, 1e-6);
    spline.clear();
    EXPECT_EQ(spline.evaluate(1), 0);
}

TEST(Bounce, particlesAreThrownBackByTheSideTheyMeet) {
    const RefPtr<Node> node = Node::create();
    node->setContentSize({20, 10});
    node->setAnchorPoint({0.5f, 0.5f});
    node->setPosition(100, 100);
    const RotatedRectPoints upright = getRotatedRectPoints(node);
    EXPECT_EQ(upright.topRight, Vec2(110, 105));
    EXPECT_EQ(upright.bottomLeft, Vec2(90, 95));

    Vec2 position, velocity;
    const auto collide = [&](Vec2 from, Vec2 to, int mask, float restitution, bool oneSided) {
        return collideCircleWithSegments(getBounceSides(getRotatedRectPoints(node)), {from, to}, 4, mask, restitution,
                                         (to - from) * 2, &position, &velocity, oneSided);
    };
    EXPECT_FALSE(collide({100, 108}, {100, 103}, 4, 0.5f, false)) << "only the right side was asked for";
    ASSERT_TRUE(collide({100, 108}, {100, 103}, 15, 0.5f, false));
    expectNear(position, {100, 107});
    expectNear(velocity, {0, 5});
    ASSERT_TRUE(collide({98, 108}, {100, 103}, 15, 0, true));
    expectNear(velocity, {4, 0}, "along the side");
    EXPECT_FALSE(collide({100, 103}, {100, 108}, 15, 0.5f, true)) << "one-sided, from within";

    node->setRotation(90);
    expectNear(getRotatedRectPoints(node).topRight, {105, 90});
    node->setScale(0);
    EXPECT_FALSE(collide({90, 100}, {110, 100}, 15, 0.5f, false));
}
