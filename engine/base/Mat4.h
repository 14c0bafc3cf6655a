#pragma once

#include "base/Vec2.h"

namespace cocos2d {

// 16 floats, column by column; a point is a column on the right of the matrix. Angles are radians.
struct Mat4 {
    float m[16] = {1, 0, 0, 0, 0, 1, 0, 0, 0, 0, 1, 0, 0, 0, 0, 1};
    static const Mat4 IDENTITY;

    static Mat4 translation(float x, float y, float z = 0);
    static Mat4 rotationX(float radians);
    static Mat4 rotationY(float radians);
    static Mat4 rotationZ(float radians);
    static Mat4 scaling(float x, float y, float z = 1);

    Mat4 operator*(const Mat4& right) const;
    bool operator==(const Mat4&) const = default;

    // Each multiplies from the right, so the last call works on the point first.
    void translate(float x, float y, float z = 0) { *this = *this * translation(x, y, z); }
    void rotateX(float radians) { *this = *this * rotationX(radians); }
    void rotateY(float radians) { *this = *this * rotationY(radians); }
    void rotateZ(float radians) { *this = *this * rotationZ(radians); }
    void scale(float x, float y, float z = 1) { *this = *this * scaling(x, y, z); }

    Mat4 getInversed() const; // the identity for a matrix that has no inverse
    Vec2 transformPoint(Vec2 point) const {
        return {m[0] * point.x + m[4] * point.y + m[12], m[1] * point.x + m[5] * point.y + m[13]};
    }
};
inline constexpr Mat4 Mat4::IDENTITY{};

struct Vec3 {
    float x = 0, y = 0, z = 0;
};

struct Quaternion {
    float x = 0, y = 0, z = 0, w = 1;

    static Quaternion forRotationZ(float radians); // counter-clockwise
    Quaternion inversed() const;
    Quaternion operator*(const Quaternion& right) const;
    Vec3 operator*(Vec3 vector) const; // the vector, rotated
    bool operator==(const Quaternion&) const = default;
    static Quaternion lerp(const Quaternion& a, const Quaternion& b, float t);
    Mat4 toMat4() const; // of the normalised quaternion
};

} // namespace cocos2d
