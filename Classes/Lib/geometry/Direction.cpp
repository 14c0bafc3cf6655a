#include "Lib/geometry/Direction.h"

#include "base/Angles.h"

#include <cmath>

using namespace cocos2d;

namespace {

float cut(float component) {
    return static_cast<float>(std::trunc(component * 10000.0) / 10000.0) + 0.0f; // + 0 turns -0 into 0
}

} // namespace

float normalizeDegree(float degrees) {
    if (degrees >= 0 && degrees < 360) return degrees + 0.0f; // the usual case first: every object asks in every frame
    const float folded = degrees >= 0 ? std::fmod(degrees, 360.0f) : 360.0f - std::fmod(-degrees, 360.0f);
    return folded + 0.0f;
}

int getDirectionFromDegree(double degrees) {
    static const int clockwise[] = {8, 9, 6, 3, 2, 1, 4, 7, 8};
    const double folded = normalizeDegree(static_cast<float>(degrees));
    return std::isnan(folded) ? -1 : clockwise[static_cast<int>((folded + 22.5) / 45)];
}

int getDirectionFromBit(int directions) {
    for (int direction = 1; direction <= 9; ++direction) {
        if (directions & (1 << direction)) return direction;
    }
    return 0;
}

float getDegreeFromVector(Vec2 v) {
    const float degrees = -Vec2(0, 1).getAngle(v) * degreesPerRadian;
    return degrees < 0 ? degrees + 360 : degrees + 0.0f;
}

Vec2 getVectorFromDirection(int direction) {
    if (direction < 1 || direction > 9) return {};
    return Vec2(static_cast<float>((direction - 1) % 3 - 1), static_cast<float>((direction - 1) / 3 - 1));
}

Vec2 getVectorFromDegree(double degrees) { return rotateDirection({0, 1}, -(degrees * radiansPerDegree)); }

Vec2 rotateDirection(Vec2 v, double radians) {
    v.rotateByAngle(Vec2::ZERO, static_cast<float>(radians));
    return Vec2(cut(v.x), cut(v.y)).getNormalized();
}
