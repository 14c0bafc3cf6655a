#include "Lib/values/Timer.h"

#include "platform/Platform.h"

#include <algorithm>

namespace norv {

void Timer::start() {
    mStart = Clock::now();
    mState = running;
}

void Timer::stop() {
    if (mState != running) return;
    record(Clock::now());
    mState = stopped;
}

void Timer::laptime() {
    if (mState == initial) return;
    const Clock::time_point now = Clock::now();
    record(now);
    mStart = now;
}

void Timer::record(Clock::time_point now) {
    mLast = std::chrono::duration_cast<std::chrono::microseconds>(now - mStart).count();
    mTotal += mLast;
    mMinimum = std::min(mMinimum, mLast);
    mMaximum = std::max(mMaximum, mLast);
    ++mCount;
}

void Timer::reset() {
    mState = initial;
    mTotal = mMaximum = mLast = 0;
    mMinimum = std::numeric_limits<int64_t>::max();
    mCount = 0;
}

void Timer::dump() const {
    cocos2d::log("------------------------------");
    cocos2d::log("Total Sec: %f", getSeconds());
    cocos2d::log("Last Sec: %f", getLastSeconds());
    cocos2d::log("MinMax Sec: %f,%f", getMinSeconds(), getMaxSeconds());
    cocos2d::log("Average Sec(%lu): %f", static_cast<unsigned long>(mCount), getAverageSeconds());
}

} // namespace norv
