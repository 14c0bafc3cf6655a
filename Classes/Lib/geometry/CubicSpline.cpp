#include "Lib/geometry/CubicSpline.h"

#include <algorithm>

using namespace cocos2d;

void CubicSpline::addPoint(int x, float y) {
    mPoints.emplace_back(static_cast<float>(x), y);
    mSolved = false;
}

void CubicSpline::clear() {
    mPoints.clear();
    mSolved = false;
}

float CubicSpline::evaluate(float x) {
    if (mPoints.empty()) return 0;
    if (mPoints.size() == 1) return mPoints[0].y;
    if (mPoints.size() == 2) {
        const Vec2 way = mPoints[1] - mPoints[0];
        return way.y * (x - mPoints[0].x) / way.x + mPoints[0].y;
    }
    if (!mSolved) solve();

    // Finds the piece that ends at the first inner point not before x, or the last piece.
    const auto end =
        std::partition_point(mPoints.begin() + 1, mPoints.end() - 1, [x](const Vec2& point) { return point.x < x; });
    const size_t i = end - mPoints.begin() - 1;
    const float t = x - mPoints[i].x;
    const float h = mPoints[i + 1].x - mPoints[i].x;
    const float slope = (mPoints[i + 1].y - mPoints[i].y) / h;
    return mPoints[i].y + t * (slope - h * (2 * mBends[i] + mBends[i + 1]) +
                               t * (3 * mBends[i] + t * (mBends[i + 1] - mBends[i]) / h));
}

// Let h be the widths and s the slopes of the pieces. The bends m satisfy for every inner point
// h[i-1] m[i-1] + 2 (h[i-1] + h[i]) m[i] + h[i] m[i+1] = s[i] - s[i-1]
// and are 0 at both ends. They are found by elimination from the front, then substitution from the back.
void CubicSpline::solve() {
    const size_t last = mPoints.size() - 1;
    const auto width = [this](size_t i) { return mPoints[i + 1].x - mPoints[i].x; };
    const auto slope = [&](size_t i) { return (mPoints[i + 1].y - mPoints[i].y) / width(i); };

    mBends.assign(mPoints.size(), 0);
    mDiagonal.resize(mPoints.size());
    for (size_t i = 1; i < last; ++i) {
        const float factor = i > 1 ? width(i - 1) / mDiagonal[i - 1] : 0;
        mBends[i] = slope(i) - slope(i - 1) - mBends[i - 1] * factor;
        mDiagonal[i] = 2 * (mPoints[i + 1].x - mPoints[i - 1].x) - width(i - 1) * factor;
    }
    for (size_t i = last - 1; i > 0; --i) mBends[i] = (mBends[i] - width(i) * mBends[i + 1]) / mDiagonal[i];
    mSolved = true;
}
