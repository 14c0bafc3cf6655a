#pragma once

#include "base/Ref.h"
#include "Lib/geometry/Vertex4.h"

namespace norv {

// A rectangle turned clockwise about a position. The vertices are valid after calcArea(). They are the rectangle's
// former bottom left, top left, top right and bottom right corners.
class AreaData : public cocos2d::Ref {
public:
    // The pivot offset leads from the position to the rectangle's bottom left corner.
    static AreaData* create(cocos2d::Vec2 position, cocos2d::Size size, cocos2d::Vec2 pivotOffset, float degrees);
    const cocos2d::Vec2* calcArea();

    const cocos2d::Vec2* getVertices() const { return mVertices; }
    cocos2d::Vec2 getVertice1() const { return mVertices[0]; }
    cocos2d::Vec2 getVertice2() const { return mVertices[1]; }
    cocos2d::Vec2 getVertice3() const { return mVertices[2]; }
    cocos2d::Vec2 getVertice4() const { return mVertices[3]; }
    unsigned int getSegments() const { return 4; }
    const cocos2d::Rect& getRect() const { return mRect; }
    cocos2d::Size getSize() const { return mSize; }
    cocos2d::Vec2 getPosition() const { return mPosition; }

    static bool intersectsPoint(const AreaData* area, cocos2d::Vec2 point);
    static bool intersectsLine(const AreaData* area, cocos2d::Vec2 a, cocos2d::Vec2 b);

    // --- only for plug-ins: no part of the program calls these ---
    static bool intersectsArea(const AreaData* a, const AreaData* b);

private:
    cocos2d::Vec2 mPivotOffset;
    cocos2d::Vec2 mPosition;
    cocos2d::Size mSize;
    float mDegrees = 0;
    cocos2d::Vec2 mVertices[4];
    cocos2d::Rect mRect;
};

} // namespace norv
