#pragma once

#include <cmath>

namespace cocos2d {

struct Vec2 {
    float x = 0;
    float y = 0;
    static const Vec2 ZERO;

    constexpr Vec2() = default;
    constexpr Vec2(float x, float y) : x(x), y(y) {}

    constexpr Vec2 operator+(Vec2 other) const { return {x + other.x, y + other.y}; }
    constexpr Vec2 operator-(Vec2 other) const { return {x - other.x, y - other.y}; }
    constexpr Vec2 operator-() const { return {-x, -y}; }
    constexpr Vec2 operator*(float factor) const { return {x * factor, y * factor}; }
    constexpr Vec2 operator/(float divisor) const { return {x / divisor, y / divisor}; }
    constexpr Vec2& operator+=(Vec2 other) { return *this = *this + other; }
    constexpr Vec2& operator-=(Vec2 other) { return *this = *this - other; }
    constexpr Vec2& operator*=(float factor) { return *this = *this * factor; }
    constexpr bool operator==(const Vec2&) const = default; // exact

    constexpr float dot(Vec2 other) const { return x * other.x + y * other.y; }
    constexpr float cross(Vec2 other) const { return x * other.y - y * other.x; }
    constexpr float lengthSquared() const { return dot(*this); }
    float length() const { return std::sqrt(lengthSquared()); }
    float distance(Vec2 other) const { return (other - *this).length(); }
    constexpr Vec2 lerp(Vec2 other, float share) const { return *this * (1 - share) + other * share; }

    Vec2 getNormalized() const; // the zero vector stays zero
    void normalize() { *this = getNormalized(); }

    // Angles are radians, counter-clockwise positive.
    float getAngle() const { return std::atan2(y, x); }
    float getAngle(Vec2 other) const; // signed, from this to other; 0 when smaller than the float epsilon
    void rotateByAngle(Vec2 pivot, float radians);
    static Vec2 forAngle(float radians) { return {std::cos(radians), std::sin(radians)}; }
    constexpr Vec2 rotate(Vec2 unit) const { // turned by the angle of a unit vector
        return {x * unit.x - y * unit.y, x * unit.y + y * unit.x};
    }

    // Infinite lines. S runs along A to B, T along C to D; false when a line has no length or they are parallel.
    static bool isLineIntersect(Vec2 A, Vec2 B, Vec2 C, Vec2 D, float* S = nullptr, float* T = nullptr);
    static bool isSegmentIntersect(Vec2 A, Vec2 B, Vec2 C, Vec2 D); // touching ends count, collinear overlap doesn't
    static bool isLineParallel(Vec2 A, Vec2 B, Vec2 C, Vec2 D) { return (B - A).cross(D - C) == 0; }
};

inline constexpr Vec2 Vec2::ZERO{};

} // namespace cocos2d
