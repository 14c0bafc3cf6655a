#pragma once

#include "base/Color.h"
#include "base/Vec2.h"
#include "Lib/values/EventTimer.h"

namespace norv {

// A value that moves to its target over a time instead of jumping. A new move begins where the last one has got to.
template<class T>
class ValueTween : public EventTimer {
public:
    virtual bool init(T value);
    T setValue(T target, float seconds); // what is already the value or the target changes nothing
    T addValue(T distance, float seconds) { return setValue(mValue + distance, seconds); }
    void reset() { mValue = mNext = mPrev = mOld = mInitial; }

    T getValue() const { return mValue; }
    T getNextValue() const { return mNext; }
    bool isChanged() const { return mValue != mOld; } // by the last update

    // --- only for plug-ins: no part of the program calls these ---
    T getPrevValue() const { return mPrev; } // where the move began

protected:
    using EventTimer::init;
    void onProcessing() override;
    void onEnd() override;

    T mInitial{};
    T mValue{};
    T mNext{};
    T mPrev{};
    T mOld{};
};

// The first two ease out: the way left shrinks with the square of the time left. Colours move evenly.
class TimerFloat : public ValueTween<float> {
public:
    static TimerFloat* create(float value);

    // --- only for plug-ins: no part of the program calls these ---
    float getPreValue() const { return getPrevValue(); }
};

class TimerVec2 : public ValueTween<cocos2d::Vec2> {
public:
    static TimerVec2* create(cocos2d::Vec2 value);
};

class TimerColor : public ValueTween<cocos2d::Color3B> {
public:
    static TimerColor* create(cocos2d::Color3B value);

    // --- only for plug-ins: no part of the program calls these ---
    cocos2d::Color3B getPreValue() const { return getPrevValue(); }
};

// Turns something round one axis: a scale that moves evenly between 1 and -1 (flipped).
class TimerFlip : public EventTimer {
public:
    static TimerFlip* create();
    bool init() override;
    using EventTimer::start;
    void start(bool flipFrom, bool flipTo, float seconds); // nothing when they are the same
    void update(float dt) override;
    void end() override;
    void reset() { mScale = mFrom = mTo = 1; }

    float getScale() const { return mScale; }
    bool getFlip() const { return getFlip(mScale); }
    static bool getFlip(float scale) { return scale < 0; }

private:
    float mFrom = 1;
    float mTo = 1;
    float mScale = 1;
};

template<class T>
class ValueTimer;

// A number with a time of its own, which can be paused and goes its way by an easing function. Without one it takes the
// target at once, and only the end waits for the time.
template<>
class ValueTimer<float> : public cocos2d::Ref {
public:
    // The owner pauses and resumes by setting the state.
    enum EnumState { idle, startRequested, running, paused, resuming, ending };
    using Ease = std::function<float(float from, float to, float seconds, float elapsed)>;

    static ValueTimer* create(float value);
    virtual bool init(float value);
    virtual void update(float dt);
    virtual void start(float seconds);
    virtual void setValue(float target, float seconds);
    virtual void setValue(float target, float from, float seconds);
    virtual void end();

    int getState() const { return mState; }
    void setState(int state) { mState = state; }
    float getValue() const { return mValue; }
    void setValue(float value) { mValue = value; }
    float getNextValue() const { return mNext; }
    float getOldValue() const { return mOld; } // before the last update
    bool getFlag() const { return mFlag; }
    void setFlag(bool flag) { mFlag = flag; }

    Ease ease;

    // --- only for plug-ins: no part of the program calls these ---
    float getPrevValue() const { return mPrev; }
    void setNextValue(float value) { mNext = value; }
    void setPrevValue(float value) { mPrev = value; }
    void setOldValue(float value) { mOld = value; }

private:
    int mState = idle;
    float mElapsed = 0;
    float mSeconds = 0;
    float mValue = 0;
    float mNext = 0;
    float mPrev = 0;
    float mOld = 0;
    bool mFlag = false; // for owners; set by init
};

} // namespace norv
