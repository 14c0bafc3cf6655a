#pragma once

#include "base/Vec2.h"

namespace cocos2d {

struct Size {
    float width = 0;
    float height = 0;
    static const Size ZERO;

    constexpr Size() = default;
    constexpr Size(float width, float height) : width(width), height(height) {}
    constexpr bool operator==(const Size&) const = default;
    constexpr Size operator*(float factor) const { return {width * factor, height * factor}; }
};
inline constexpr Size Size::ZERO{};

// All borders belong to a rectangle. Negative sizes occur in games and are not repaired.
struct Rect {
    Vec2 origin;
    Size size;
    static const Rect ZERO;

    constexpr Rect() = default;
    constexpr Rect(float x, float y, float width, float height) : origin(x, y), size(width, height) {}
    constexpr Rect(Vec2 origin, Size size) : origin(origin), size(size) {}
    constexpr bool operator==(const Rect&) const = default;

    constexpr float getMinX() const { return origin.x; }
    constexpr float getMidX() const { return origin.x + size.width / 2; }
    constexpr float getMaxX() const { return origin.x + size.width; }
    constexpr float getMinY() const { return origin.y; }
    constexpr float getMidY() const { return origin.y + size.height / 2; }
    constexpr float getMaxY() const { return origin.y + size.height; }

    constexpr bool containsPoint(Vec2 point) const {
        return point.x >= getMinX() && point.x <= getMaxX() && point.y >= getMinY() && point.y <= getMaxY();
    }
    constexpr bool intersectsRect(const Rect& other) const {
        return !(getMaxX() < other.getMinX() || other.getMaxX() < getMinX() || getMaxY() < other.getMinY() ||
                 other.getMaxY() < getMinY());
    }
    void merge(const Rect& other); // the smallest rectangle round both, zero sizes included
};
inline constexpr Rect Rect::ZERO{};

} // namespace cocos2d
