#include "base/Mat4.h"
#include "base/Rect.h"

#include <algorithm>
#include <limits>

namespace cocos2d {

// --- Vec2 ---

Vec2 Vec2::getNormalized() const {
    const float size = length();
    return size > 0 ? *this / size : ZERO;
}

float Vec2::getAngle(Vec2 other) const {
    const Vec2 a = getNormalized();
    const Vec2 b = other.getNormalized();
    const float angle = std::atan2(a.cross(b), a.dot(b));
    return std::abs(angle) < std::numeric_limits<float>::epsilon() ? 0 : angle;
}

void Vec2::rotateByAngle(Vec2 pivot, float radians) { *this = pivot + (*this - pivot).rotate(forAngle(radians)); }

bool Vec2::isLineIntersect(Vec2 A, Vec2 B, Vec2 C, Vec2 D, float* S, float* T) {
    const Vec2 ab = B - A;
    const Vec2 cd = D - C;
    const float denominator = ab.cross(cd);
    if (ab == ZERO || cd == ZERO || denominator == 0) return false;
    const Vec2 ac = C - A;
    if (S) *S = ac.cross(cd) / denominator;
    if (T) *T = ac.cross(ab) / denominator;
    return true;
}

bool Vec2::isSegmentIntersect(Vec2 A, Vec2 B, Vec2 C, Vec2 D) {
    float s, t;
    return isLineIntersect(A, B, C, D, &s, &t) && s >= 0 && s <= 1 && t >= 0 && t <= 1;
}

// --- Rect ---

void Rect::merge(const Rect& other) {
    const float minX = std::min(getMinX(), other.getMinX());
    const float minY = std::min(getMinY(), other.getMinY());
    const float maxX = std::max(getMaxX(), other.getMaxX());
    const float maxY = std::max(getMaxY(), other.getMaxY());
    *this = {minX, minY, maxX - minX, maxY - minY};
}

// --- Mat4 ---

Mat4 Mat4::translation(float x, float y, float z) { return {{1, 0, 0, 0, 0, 1, 0, 0, 0, 0, 1, 0, x, y, z, 1}}; }

Mat4 Mat4::scaling(float x, float y, float z) { return {{x, 0, 0, 0, 0, y, 0, 0, 0, 0, z, 0, 0, 0, 0, 1}}; }

Mat4 Mat4::rotationX(float radians) {
    const float c = std::cos(radians), s = std::sin(radians);
    return {{1, 0, 0, 0, 0, c, s, 0, 0, -s, c, 0, 0, 0, 0, 1}};
}

Mat4 Mat4::rotationY(float radians) {
    const float c = std::cos(radians), s = std::sin(radians);
    return {{c, 0, -s, 0, 0, 1, 0, 0, s, 0, c, 0, 0, 0, 0, 1}};
}

Mat4 Mat4::rotationZ(float radians) {
    const float c = std::cos(radians), s = std::sin(radians);
    return {{c, s, 0, 0, -s, c, 0, 0, 0, 0, 1, 0, 0, 0, 0, 1}};
}

Mat4 Mat4::operator*(const Mat4& right) const {
    Mat4 product;
    for (int column = 0; column < 4; ++column) {
        for (int row = 0; row < 4; ++row) {
            const float* r = right.m + column * 4;
            product.m[column * 4 + row] = m[row] * r[0] + m[4 + row] * r[1] + m[8 + row] * r[2] + m[12 + row] * r[3];
        }
    }
    return product;
}

Mat4 Mat4::getInversed() const {
    // Cofactors from the 2 × 2 determinants of the first two and the last two columns.
    const float a0 = m[0] * m[5] - m[1] * m[4], a1 = m[0] * m[6] - m[2] * m[4], a2 = m[0] * m[7] - m[3] * m[4];
    const float a3 = m[1] * m[6] - m[2] * m[5], a4 = m[1] * m[7] - m[3] * m[5], a5 = m[2] * m[7] - m[3] * m[6];
    const float b0 = m[8] * m[13] - m[9] * m[12], b1 = m[8] * m[14] - m[10] * m[12], b2 = m[8] * m[15] - m[11] * m[12];
    const float b3 = m[9] * m[14] - m[10] * m[13], b4 = m[9] * m[15] - m[11] * m[13];
    const float b5 = m[10] * m[15] - m[11] * m[14];
    const float determinant = a0 * b5 - a1 * b4 + a2 * b3 + a3 * b2 - a4 * b1 + a5 * b0;
    if (determinant == 0 || !std::isfinite(determinant)) return IDENTITY;
    const float d = 1 / determinant;
    return {{(m[5] * b5 - m[6] * b4 + m[7] * b3) * d, (-m[1] * b5 + m[2] * b4 - m[3] * b3) * d,
             (m[13] * a5 - m[14] * a4 + m[15] * a3) * d, (-m[9] * a5 + m[10] * a4 - m[11] * a3) * d,
             (-m[4] * b5 + m[6] * b2 - m[7] * b1) * d, (m[0] * b5 - m[2] * b2 + m[3] * b1) * d,
             (-m[12] * a5 + m[14] * a2 - m[15] * a1) * d, (m[8] * a5 - m[10] * a2 + m[11] * a1) * d,
             (m[4] * b4 - m[5] * b2 + m[7] * b0) * d, (-m[0] * b4 + m[1] * b2 - m[3] * b0) * d,
             (m[12] * a4 - m[13] * a2 + m[15] * a0) * d, (-m[8] * a4 + m[9] * a2 - m[11] * a0) * d,
             (-m[4] * b3 + m[5] * b1 - m[6] * b0) * d, (m[0] * b3 - m[1] * b1 + m[2] * b0) * d,
             (-m[12] * a3 + m[13] * a1 - m[14] * a0) * d, (m[8] * a3 - m[9] * a1 + m[10] * a0) * d}};
}

// --- Quaternion ---

Quaternion Quaternion::forRotationZ(float radians) { return {0, 0, std::sin(radians / 2), std::cos(radians / 2)}; }

Quaternion Quaternion::inversed() const {
    const float n = x * x + y * y + z * z + w * w;
    return n > 0 ? Quaternion{-x / n, -y / n, -z / n, w / n} : Quaternion{};
}

Quaternion Quaternion::operator*(const Quaternion& q) const {
    return {w * q.x + x * q.w + y * q.z - z * q.y, w * q.y - x * q.z + y * q.w + z * q.x,
            w * q.z + x * q.y - y * q.x + z * q.w, w * q.w - x * q.x - y * q.y - z * q.z};
}

Vec3 Quaternion::operator*(Vec3 v) const {
    const Quaternion turned = *this * Quaternion{v.x, v.y, v.z, 0} * inversed();
    return {turned.x, turned.y, turned.z};
}

Quaternion Quaternion::lerp(const Quaternion& a, const Quaternion& b, float t) {
    const float s = 1 - t;
    return {a.x * s + b.x * t, a.y * s + b.y * t, a.z * s + b.z * t, a.w * s + b.w * t};
}

Mat4 Quaternion::toMat4() const {
    const float n = std::sqrt(x * x + y * y + z * z + w * w);
    if (n == 0) return Mat4::IDENTITY;
    const float i = x / n, j = y / n, k = z / n, r = w / n;
    return {{1 - 2 * (j * j + k * k), 2 * (i * j + k * r), 2 * (i * k - j * r), 0, 2 * (i * j - k * r),
             1 - 2 * (i * i + k * k), 2 * (j * k + i * r), 0, 2 * (i * k + j * r), 2 * (j * k - i * r),
             1 - 2 * (i * i + j * j), 0, 0, 0, 0, 1}};
}

} // namespace cocos2d
