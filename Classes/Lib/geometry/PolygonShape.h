#pragma once

#include "base/Ref.h"
#include "Lib/geometry/Vertex4.h"

#include <vector>

namespace norv {

// A convex polygon or a fan, made from a simple figure. It keeps its original vertices, and setAngle() always turns
// these about their centre.
//
// Angles given to the create functions turn counter-clockwise, like the engine's. They are degrees, except the
// ellipse's, which is in radians. A fan with the angle 0 points to the right.
class PolygonShape : public cocos2d::Ref {
public:
    static PolygonShape* create(cocos2d::Vec2 center, const cocos2d::Vec2* points, unsigned int count);
    static PolygonShape* createCircle(cocos2d::Vec2 center, float radius, unsigned int count);
    static PolygonShape* createEllipse(cocos2d::Vec2 center, float radiusX, float radiusY, float radians,
                                       unsigned int count);
    static PolygonShape* createRectangle(const cocos2d::Rect& rect, float degrees); // turned about its centre
    static PolygonShape* createRectangle(cocos2d::Vec2 center, cocos2d::Size size, float degrees);
    static PolygonShape* createRectangle(cocos2d::Vec2 a, cocos2d::Vec2 b, cocos2d::Vec2 c, cocos2d::Vec2 d,
                                         float degrees); // turned about the mean of the corners
    // Turned about the position, on which the pivot lies.
    static PolygonShape* createRectangleCenterPoint(cocos2d::Vec2 position, cocos2d::Size size, cocos2d::Vec2 pivot,
                                                    float degrees);

    // A fan consists of the centre and `count` points of the arc, which spans `arc` degrees about the direction. A fan
    // with fewer than two points is empty and touches nothing.
    static PolygonShape* createFan(cocos2d::Vec2 center, float radius, float direction, float arc, unsigned int count);
    static PolygonShape* createFan(cocos2d::Vec2 center, float radius, float direction, float arc, float scaleX,
                                   float scaleY, unsigned int count);

    void set(cocos2d::Vec2 center, const cocos2d::Vec2* points, unsigned int count);
    void reset();
    void setPosition(cocos2d::Vec2 center);
    void setAngle(float degrees); // clockwise from the original shape

    const std::vector<cocos2d::Vec2>& getVertices() const { return mVertices; }
    unsigned int getCount() const { return static_cast<unsigned int>(mVertices.size()); }
    cocos2d::Vec2 getCenter() const { return mCenter; }
    const cocos2d::Rect& getRect() const { return mRect; }
    float getAngle() const { return mAngle; }

    static bool intersectsPoint(const PolygonShape* shape, cocos2d::Vec2 point);
    static bool intersectsLine(const PolygonShape* shape, cocos2d::Vec2 a, cocos2d::Vec2 b);
    static bool intersectsRect(const PolygonShape* shape, const cocos2d::Rect& rect);
    static bool intersectsTriangle(const PolygonShape* shape, cocos2d::Vec2 a, cocos2d::Vec2 b, cocos2d::Vec2 c);

    // Fans wider than 180 degrees aren't convex and need these functions.
    static bool intersectsFunPolygonShape(const PolygonShape* fan, const PolygonShape* shape);

    // --- only for plug-ins: no part of the program calls these ---
    // Turned about a.
    static PolygonShape* createTriangle(cocos2d::Vec2 a, cocos2d::Vec2 b, cocos2d::Vec2 c, float degrees);
    static bool intersectsPolygonShape(const PolygonShape* a, const PolygonShape* b);
    static bool intersectsFanPoint(const PolygonShape* fan, cocos2d::Vec2 point);
    static bool intersectsFanPoint(const PolygonShape* fan, float radiusX, float radiusY, cocos2d::Vec2 point);
    // The exact test for a sector of an ellipse, borders included. It needs no shape.
    static bool intersectsFanPoint(cocos2d::Vec2 center, float direction, float arc, float radiusX, float radiusY,
                                   cocos2d::Vec2 point);

private:
    static PolygonShape* make(cocos2d::Vec2 center, float angle, std::vector<cocos2d::Vec2> vertices);
    void become(cocos2d::Vec2 center, float angle, std::vector<cocos2d::Vec2> vertices);
    void updateRect() { mRect = getRectFromPoints(mVertices.data(), getCount()); }

    cocos2d::Vec2 mCenter;
    std::vector<cocos2d::Vec2> mVertices;
    cocos2d::Rect mRect;
    float mAngle = 0;
    cocos2d::Vec2 mBaseCenter;
    std::vector<cocos2d::Vec2> mBaseVertices;
    float mBaseAngle = 0;
};

} // namespace norv
