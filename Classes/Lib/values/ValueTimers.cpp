#include "Lib/values/ValueTimers.h"

using namespace cocos2d;

namespace norv {

namespace {

template<class T>
T between(T from, T to, float seconds, float elapsed) {
    const float left = seconds - elapsed;
    return (from - to) * (left * left) / (seconds * seconds) + to;
}

Color3B between(Color3B from, Color3B to, float seconds, float elapsed) {
    const auto channel = [=](float p, float q) {
        return static_cast<int>(((seconds - elapsed) * p + q * elapsed) / seconds);
    };
    return {channel(from.r, to.r), channel(from.g, to.g), channel(from.b, to.b)};
}

} // namespace

// --- tweens ---

template<class T>
bool ValueTween<T>::init(T value) {
    mInitial = value;
    reset();
    return EventTimer::init();
}

template<class T>
T ValueTween<T>::setValue(T target, float seconds) {
    if (target == (isProcessing() ? mNext : mValue)) return mValue;
    mPrev = mValue;
    mNext = target;
    start(seconds, nullptr);
    return mValue;
}

template<class T>
void ValueTween<T>::onProcessing() {
    mOld = mValue;
    mValue = mPrev == mNext ? mNext : between(mPrev, mNext, mSeconds, mElapsed);
}

template<class T>
void ValueTween<T>::onEnd() {
    mOld = mValue;
    mValue = mNext;
}

template class ValueTween<float>;
template class ValueTween<Vec2>;
template class ValueTween<Color3B>;

TimerFloat* TimerFloat::create(float value) {
    auto* timer = new TimerFloat;
    return autoreleaseIf(timer->init(value), timer);
}

TimerVec2* TimerVec2::create(Vec2 value) {
    auto* timer = new TimerVec2;
    return autoreleaseIf(timer->init(value), timer);
}

TimerColor* TimerColor::create(Color3B value) {
    auto* timer = new TimerColor;
    return autoreleaseIf(timer->init(value), timer);
}

// --- flip ---

TimerFlip* TimerFlip::create() {
    auto* timer = new TimerFlip;
    return autoreleaseIf(timer->init(), timer);
}

bool TimerFlip::init() {
    reset();
    return EventTimer::init();
}

void TimerFlip::start(bool flipFrom, bool flipTo, float seconds) {
    if (flipFrom == flipTo) return;
    start(seconds, nullptr);
    mFrom = flipFrom ? -1 : 1;
    mTo = flipTo ? -1 : 1;
}

void TimerFlip::update(float dt) {
    const RefPtr<TimerFlip> kept = this; // a function may let go of the timer
    EventTimer::update(dt);
    if (mState == startRequested || mState == processing) {
        mScale = mFrom == mTo ? mTo : ((mSeconds - mElapsed) * mFrom + mElapsed * mTo) / mSeconds;
    } else if (mState == ending) {
        end();
    }
}

void TimerFlip::end() {
    EventTimer::end();
    mScale = mTo;
}

// --- timed number ---

ValueTimer<float>* ValueTimer<float>::create(float value) {
    auto* timer = new ValueTimer;
    return autoreleaseIf(timer->init(value), timer);
}

bool ValueTimer<float>::init(float value) {
    mState = idle;
    mElapsed = mSeconds = 0;
    mValue = mNext = mPrev = mOld = value;
    mFlag = true;
    return true;
}

void ValueTimer<float>::start(float seconds) {
    mState = startRequested;
    mSeconds = seconds;
    mElapsed = 0;
}

void ValueTimer<float>::setValue(float target, float seconds) {
    if (target == (mState == idle ? mValue : mNext)) return;
    if (seconds == 0) mValue = target;
    mPrev = mValue;
    mNext = target;
    start(seconds);
}

void ValueTimer<float>::setValue(float target, float from, float seconds) {
    init(from);
    setValue(target, seconds);
}

void ValueTimer<float>::end() {
    mOld = mValue;
    mState = ending;
    mValue = mNext;
}

void ValueTimer<float>::update(float dt) {
    if (mState == startRequested) {
        mOld = mValue;
        mState = running;
        mValue = mNext;
        if (mElapsed >= mSeconds) {
            mState = ending;
            return;
        }
    } else if (mState != running) {
        if (mState == resuming) mState = running;
        if (mState == ending) mState = idle;
        return;
    }
    mElapsed = std::min(mElapsed + dt, mSeconds);
    mOld = mValue;
    if (ease) mValue = ease(mPrev, mNext, mSeconds, mElapsed);
    if (mElapsed >= mSeconds) end();
}

} // namespace norv
