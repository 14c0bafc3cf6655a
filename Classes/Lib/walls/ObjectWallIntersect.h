#pragma once

#include "base/Containers.h"
#include "Lib/geometry/Vertex4.h"

namespace norv {

class AreaData;

// One side on which another area came in, and the point where the edges crossed. The point is the zero vector for a
// side found without a crossing.
class ObjectWallIntersect : public cocos2d::Ref {
public:
    // The bits of these numbers are the sides of geometry/Box.h.
    enum EnumWallType { kWallTypeUp, kWallTypeLeft, kWallTypeRight, kWallTypeDown, kWallTypeMax };

    static ObjectWallIntersect* create(EnumWallType type, cocos2d::Vec2 point);
    cocos2d::Vec2 getPoint() const { return mPoint; }
    int getWallBit() const { return 1 << mType; }

    static int getWallBit(const cocos2d::__Array* list); // all sides of a list; 0 for none

    // The sides of each area that the other one touches. Either output may be null.
    static void getWallBits(const Vertex4& a, const Vertex4& b, int* sidesOfA, int* sidesOfB);

    // --- only for plug-ins: no part of the program calls these ---
    EnumWallType getWallType() const { return mType; }
    // Appends to each list the sides of that area which the other one touches. Either list may be null.
    //
    // Quads find at most one crossing for each side. An area that covers a whole end of the other crosses three sides;
    // of these only the middle one stays. An area wholly inside the other gives all four. Always true.
    static bool getWallIntersect(const Vertex4& a, const Vertex4& b, cocos2d::__Array* sidesOfA,
                                 cocos2d::__Array* sidesOfB);
    // These two functions record every crossing and drop none. False for rectangles that are apart.
    static bool getWallIntersect(const cocos2d::Rect& a, const cocos2d::Rect& b, cocos2d::__Array* sidesOfA,
                                 cocos2d::__Array* sidesOfB);
    static bool getWallIntersect(const AreaData* a, const AreaData* b, cocos2d::__Array* sidesOfA,
                                 cocos2d::__Array* sidesOfB);

private:
    EnumWallType mType = kWallTypeMax;
    cocos2d::Vec2 mPoint;
};

} // namespace norv
