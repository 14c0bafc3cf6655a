#include "Lib/walls/ObjectWallIntersect.h"

#include "Lib/geometry/AreaData.h"

#include <algorithm>
#include <bit>

using namespace cocos2d;

namespace norv {

namespace {

using Side = ObjectWallIntersect::EnumWallType;
constexpr Side up = ObjectWallIntersect::kWallTypeUp;
constexpr Side left = ObjectWallIntersect::kWallTypeLeft;
constexpr Side right = ObjectWallIntersect::kWallTypeRight;
constexpr Side down = ObjectWallIntersect::kWallTypeDown;

constexpr int leftAndRight = 1 << left | 1 << right;
constexpr int upAndDown = 1 << up | 1 << down;

// The sides found on one area. They are collected here so that dropping some again costs no objects.
struct Findings {
    struct Finding {
        Side side;
        Vec2 point;
    };
    Finding found[12]; // eight crossings and four sides without a crossing
    int count = 0;
    int bits = 0;

    void add(Side side, Vec2 point) { found[count++] = {side, point}; }
    void addAllSides() {
        for (Side side : {up, down, left, right}) add(side, {});
    }
    int getSides(int dropped) const {
        int sides = 0;
        for (int i = 0; i < count; ++i) sides |= 1 << found[i].side;
        return sides & ~dropped;
    }
    void appendTo(__Array* list, int dropped = 0) const {
        if (!list) return;
        for (int i = 0; i < count; ++i) {
            if (!(dropped & 1 << found[i].side)) {
                list->addObject(ObjectWallIntersect::create(found[i].side, found[i].point));
            }
        }
    }
};

Line sideOf(const Vertex4& quad, Side side) {
    switch (side) {
    case up:
        return {quad[0], quad[1]};
    case left:
        return {quad[3], quad[0]};
    case right:
        return {quad[1], quad[2]};
    default:
        return {quad[2], quad[3]};
    }
}

bool areApart(const Line& a, const Line& b) { // compares their bounds, since most lines are far apart
    const auto liesBefore = [](float a0, float a1, float b0, float b1) { return std::max(a0, a1) < std::min(b0, b1); };
    return liesBefore(a.start.x, a.end.x, b.start.x, b.end.x) || liesBefore(b.start.x, b.end.x, a.start.x, a.end.x) ||
           liesBefore(a.start.y, a.end.y, b.start.y, b.end.y) || liesBefore(b.start.y, b.end.y, a.start.y, a.end.y);
}

Findings touchedSides(const Vertex4& a, const Vertex4& b) {
    Findings findings;
    for (Side side : {up, left, right, down}) {
        for (Side other : {up, left, right, down}) {
            const Line line = sideOf(a, side), otherLine = sideOf(b, other);
            if (areApart(line, otherLine)) continue;
            const Vec2 point = getSegmentIntersection(line, otherLine);
            if (point == Vec2::ZERO) continue;
            findings.add(side, point);
            findings.bits |= 1 << side;
            break;
        }
    }
    // A side between two crossed sides is touched, too, when both its ends are inside the other area.
    const auto addWhenInside = [&](Side side, int corner1, int corner2) {
        if (!Vertex4::intersectsPoint(b, a[corner1]) || !Vertex4::intersectsPoint(b, a[corner2])) return;
        findings.add(side, {});
        findings.bits |= 1 << side;
    };
    if ((findings.bits & leftAndRight) == leftAndRight) {
        addWhenInside(up, 0, 1);
        addWhenInside(down, 3, 2);
    }
    if ((findings.bits & upAndDown) == upAndDown) {
        addWhenInside(left, 0, 3);
        addWhenInside(right, 1, 2);
    }
    if (findings.bits == 0 && Vertex4::intersectsVertex4(b, a)) findings.addAllSides();
    return findings;
}

// Of three touched sides the two opposite ones are dropped.
int sidesToDrop(int bits) {
    if (std::popcount(static_cast<unsigned int>(bits)) != 3) return 0;
    return (bits & leftAndRight) == leftAndRight ? leftAndRight : upAndDown;
}

// Every crossing of sides that stand on each other before the areas are turned.
template<class Holds>
Findings crossedSides(const Vertex4& a, const Vertex4& b, Holds otherHolds) {
    static const Side pairs[][2] = {{up, left},  {up, right},   {left, up},   {left, down},
                                    {right, up}, {right, down}, {down, left}, {down, right}};
    Findings findings;
    Vec2 point;
    for (const auto& [side, other] : pairs) {
        point = getSegmentIntersection(sideOf(a, side), sideOf(b, other));
        if (point == Vec2::ZERO) continue;
        findings.add(side, point);
        findings.bits |= 1 << side;
    }
    // These sides take the point of the last pair.
    const auto addWhenInside = [&](Side side, int corner1, int corner2) {
        if (otherHolds(a[corner1]) && otherHolds(a[corner2])) findings.add(side, point);
    };
    if ((findings.bits & leftAndRight) == leftAndRight) {
        addWhenInside(up, 0, 1);
        addWhenInside(down, 3, 2);
    }
    if ((findings.bits & upAndDown) == upAndDown) {
        addWhenInside(left, 0, 3);
        addWhenInside(right, 1, 2);
    }
    return findings;
}

Vertex4 quadOf(const Rect& rect) {
    return {{rect.getMinX(), rect.getMaxY()},
            {rect.getMaxX(), rect.getMaxY()},
            {rect.getMaxX(), rect.getMinY()},
            {rect.getMinX(), rect.getMinY()}};
}

Vertex4 quadOf(const AreaData* area) {
    return {area->getVertice2(), area->getVertice3(), area->getVertice4(), area->getVertice1()};
}

} // namespace

ObjectWallIntersect* ObjectWallIntersect::create(EnumWallType type, Vec2 point) {
    auto* record = new ObjectWallIntersect;
    record->mType = type;
    record->mPoint = point;
    return autoreleaseIf(true, record);
}

int ObjectWallIntersect::getWallBit(const __Array* list) {
    int bits = 0;
    for (const ObjectWallIntersect* record : walk<ObjectWallIntersect>(list)) bits |= record->getWallBit();
    return bits;
}

bool ObjectWallIntersect::getWallIntersect(const Vertex4& a, const Vertex4& b, __Array* sidesOfA, __Array* sidesOfB) {
    if (!a.getRect().intersectsRect(b.getRect())) return true;
    const Findings onA = sidesOfA ? touchedSides(a, b) : Findings();
    const Findings onB = sidesOfB ? touchedSides(b, a) : Findings();
    const bool drop = onA.bits && onB.bits;
    onA.appendTo(sidesOfA, drop ? sidesToDrop(onA.bits) : 0);
    onB.appendTo(sidesOfB, drop ? sidesToDrop(onB.bits) : 0);
    return true;
}

void ObjectWallIntersect::getWallBits(const Vertex4& a, const Vertex4& b, int* sidesOfA, int* sidesOfB) {
    const Findings onA = touchedSides(a, b), onB = touchedSides(b, a);
    const bool drop = onA.bits && onB.bits;
    *sidesOfA = onA.getSides(drop ? sidesToDrop(onA.bits) : 0);
    *sidesOfB = onB.getSides(drop ? sidesToDrop(onB.bits) : 0);
}

bool ObjectWallIntersect::getWallIntersect(const Rect& a, const Rect& b, __Array* sidesOfA, __Array* sidesOfB) {
    if (!a.intersectsRect(b)) return false;
    const auto append = [](const Rect& of, const Rect& other, __Array* list) {
        crossedSides(quadOf(of), quadOf(other), [&](Vec2 point) { return other.containsPoint(point); }).appendTo(list);
    };
    append(a, b, sidesOfA);
    append(b, a, sidesOfB);
    return true;
}

bool ObjectWallIntersect::getWallIntersect(const AreaData* a, const AreaData* b, __Array* sidesOfA, __Array* sidesOfB) {
    const auto append = [](const AreaData* of, const AreaData* other, __Array* list) {
        Findings findings = crossedSides(quadOf(of), quadOf(other),
                                         [&](Vec2 point) { return AreaData::intersectsPoint(other, point); });
        if (findings.bits == 0 && AreaData::intersectsArea(of, other)) findings.addAllSides();
        findings.appendTo(list);
    };
    append(a, b, sidesOfA);
    append(b, a, sidesOfB);
    return true;
}

} // namespace norv
