#pragma once

#include "base/Vec2.h"

#include <vector>

// A smooth curve through sample points: the natural cubic spline; a straight line for two points, a constant for one.
// Points must be added with growing x. clear() keeps the memory for the next points.
class CubicSpline {
public:
    void addPoint(int x, float y);
    float evaluate(float x); // beyond the ends, the first and last piece continue; 0 without points
    void clear();

private:
    void solve();

    std::vector<cocos2d::Vec2> mPoints;
    std::vector<float> mBends; // second derivative / 6 at each point
    std::vector<float> mDiagonal;
    bool mSolved = false;
};
