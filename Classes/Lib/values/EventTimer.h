#pragma once

#include "base/Containers.h"

#include <functional>

namespace norv {

// A function that can stand in a container.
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

// Something that happens over a span of time. The owner calls update() every frame; there is no central timer service.
//
// A run calls the start functions in its first update, the processing functions in every update until the time is up,
// and the end functions in the update after that. A run of no length calls the end functions in its first update and
// once more in the next. Functions stay for all later runs; of two written at the same place of the source only the
// first is kept, with what it captured, so capture nothing that may die before the timer.
class EventTimer : public cocos2d::Ref {
public:
    enum EnumState { idle, startRequested, processing, ending };
    using Event = std::function<void()>;
    using TimedEvent = std::function<void(float)>; // gets the seconds of the update

    static EventTimer* create();
    virtual bool init();
    virtual void update(float dt);
    virtual void start(float seconds, Event endFunction); // anew, when a run is under way
    virtual void end();                                   // with the next update

    EnumState getState() const { return mState; }
    bool isProcessing() const { return mState != idle; }
    float getSeconds() const { return mSeconds; }
    void setSeconds(float seconds) { mSeconds = seconds; }
    float getElapsed() const { return mElapsed; }
    float getSecondsLeft() const { return isProcessing() && mElapsed < mSeconds ? mSeconds - mElapsed : 0; }

    // Add a function; an empty one is ignored.
    void setStartFunc(Event function);
    void setProcessingFunc(TimedEvent function);
    void setEndFunc(Event function);

    // Holders of the functions; null while there are none.
    cocos2d::__Array* getStartFuncList() const { return mStartFunctions; }
    void setStartFuncList(cocos2d::__Array* list) { mStartFunctions = list; }
    cocos2d::__Array* getProcessingFuncList() const { return mProcessingFunctions; }
    void setProcessingFuncList(cocos2d::__Array* list) { mProcessingFunctions = list; }
    cocos2d::__Array* getEndFuncList() const { return mEndFunctions; }
    void setEndFuncList(cocos2d::__Array* list) { mEndFunctions = list; }

protected:
    // What a kind of timer does itself, before the functions that others added.
    virtual void onProcessing() {}
    virtual void onEnd() {}

    EnumState mState = idle;
    float mElapsed = 0;
    float mSeconds = 0;

private:
    void callEndFunctions();

    cocos2d::RefPtr<cocos2d::__Array> mStartFunctions; // made for the first function: most timers have none
    cocos2d::RefPtr<cocos2d::__Array> mProcessingFunctions;
    cocos2d::RefPtr<cocos2d::__Array> mEndFunctions;
};

} // namespace norv
