#pragma once

#include "base/Ref.h"

#include <chrono>
#include <cstdint>
#include <limits>

namespace norv {

// A stopwatch for code: adds up timed spans and knows the shortest, the longest and the last.
class Timer : public cocos2d::Ref {
public:
    enum EnumState { initial, running, stopped };

    static Timer* create() { return static_cast<Timer*>((new Timer)->autorelease()); }
    void start();
    void stop();    // records the span since the start; nothing unless running
    void laptime(); // records it and begins the next; nothing before the first start
    void reset();

    float getSeconds() const { return seconds(mTotal); }
    unsigned int getCount() const { return mCount; }
    EnumState getState() const { return mState; }

    // --- only for plug-ins: no part of the program calls these ---
    float getLastSeconds() const { return seconds(mLast); }
    float getMinSeconds() const { return seconds(mMinimum); } // without any span a huge number
    float getMaxSeconds() const { return seconds(mMaximum); }
    float getAverageSeconds() const { return getSeconds() / static_cast<float>(mCount); } // no number without any span
    void dump() const;                                                                    // to the log

private:
    using Clock = std::chrono::steady_clock;
    static float seconds(int64_t microseconds) { return static_cast<float>(microseconds) / 1000000; }
    void record(Clock::time_point now);

    EnumState mState = initial;
    Clock::time_point mStart;
    int64_t mTotal = 0; // microseconds, as all the following
    int64_t mMinimum = std::numeric_limits<int64_t>::max();
    int64_t mMaximum = 0;
    int64_t mLast = 0;
    unsigned int mCount = 0;
};

} // namespace norv
