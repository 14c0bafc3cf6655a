#pragma once

#include "base/Containers.h"

#include <functional>

namespace norv {

// Makes a function an object, so that containers can hold it.
template<class F>
class Function : public cocos2d::Ref {
public:
    static Function* create(F function) {
        auto* holder = new Function;
        return cocos2d::autoreleaseIf(holder->init(std::move(function)), holder);
    }
    bool init(F function) {
        setFunc(std::move(function));
        return true;
    }
    const F& getFunc() const { return mFunction; }
    void setFunc(F function) { mFunction = std::move(function); }

private:
    F mFunction;
};

// An event that lasts for some time. The owner calls update() every frame; there is no central timer service.
//
// A run calls the start functions in its first update, the processing functions in every update until the time is over,
// and the end functions in the next update. A run without length calls the end functions in its first update and once
// more in the next one. Functions stay for all later runs. Of functions written at the same place of the source, only
// the first is kept, together with its captured values. So a function must not capture anything that may be destroyed
// before the timer.
class EventTimer : public cocos2d::Ref {
public:
    enum EnumState { idle, startRequested, processing, ending };
    using Event = std::function<void()>;
    using TimedEvent = std::function<void(float)>; // the argument is the seconds of the update

    static EventTimer* create();
    virtual bool init();
    virtual void update(float dt);
    virtual void start(float seconds, Event endFunction); // begins anew when a run is under way
    virtual void end();                                   // ends the run with the next update

    EnumState getState() const { return mState; }
    bool isProcessing() const { return mState != idle; }
    float getSeconds() const { return mSeconds; }
    void setSeconds(float seconds) { mSeconds = seconds; }
    float getElapsed() const { return mElapsed; }
    float getSecondsLeft() const { return isProcessing() && mElapsed < mSeconds ? mSeconds - mElapsed : 0; }

    void setEndFunc(Event function); // adds a function; an empty one is ignored

    // --- only for plug-ins: no part of the program calls these ---
    void setStartFunc(Event function);
    void setProcessingFunc(TimedEvent function);
    // The lists of functions; null while there are none.
    cocos2d::__Array* getStartFuncList() const { return mStartFunctions; }
    void setStartFuncList(cocos2d::__Array* list) { mStartFunctions = list; }
    cocos2d::__Array* getProcessingFuncList() const { return mProcessingFunctions; }
    void setProcessingFuncList(cocos2d::__Array* list) { mProcessingFunctions = list; }
    cocos2d::__Array* getEndFuncList() const { return mEndFunctions; }
    void setEndFuncList(cocos2d::__Array* list) { mEndFunctions = list; }

protected:
    // Overridden by kinds of timers. Called before the added functions.
    virtual void onProcessing() {}
    virtual void onEnd() {}

    EnumState mState = idle;
    float mElapsed = 0;
    float mSeconds = 0;

private:
    void callEndFunctions();

    cocos2d::RefPtr<cocos2d::__Array> mStartFunctions; // made with the first function, because most timers have none
    cocos2d::RefPtr<cocos2d::__Array> mProcessingFunctions;
    cocos2d::RefPtr<cocos2d::__Array> mEndFunctions;
};

} // namespace norv
