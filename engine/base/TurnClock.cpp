#include "base/TurnClock.h"

#include <algorithm>
#include <cmath>

namespace cocos2d {

namespace {
constexpr double longestStep = 0.2;
constexpr float tolerance = 0.01f; // by this share a game may run faster or slower to keep pace with the screen
} // namespace

float TurnClock::beginTurn(double now, float interval) {
    const double step = now - mLastBegin;
    mLastBegin = now;
    if (mFresh) mDue = now;
    const bool measured = !mFresh && step <= longestStep;
    mFresh = false;
    return measured ? static_cast<float>(step) : interval;
}

double TurnClock::timeToNextTurn(double now, float interval) {
    mDue += interval;
    if (now > mDue + interval) mDue = now;
    return std::max(0.0, mDue - now);
}

int TurnClock::countRefreshes(int refreshRate, float interval) {
    const float refreshes = static_cast<float>(refreshRate) * interval;
    for (const int count : {1, 2}) {
        if (std::abs(refreshes / static_cast<float>(count) - 1) <= tolerance) return count;
    }
    return 0;
}

} // namespace cocos2d
