#include "base/TurnClock.h"

#include <algorithm>

namespace cocos2d {

namespace {
constexpr double longestStep = 0.2;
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

} // namespace cocos2d
