#include "Lib/values/EventTimer.h"

#include <algorithm>

using namespace cocos2d;

namespace norv {

namespace {

template<class F>
void add(RefPtr<__Array>& list, F function) {
    if (!function) return;
    for (Ref* object : walk<Ref>(list)) {
        const auto* holder = dynamic_cast<Function<F>*>(object);
        if (holder && holder->getFunc().target_type() == function.target_type()) return;
    }
    if (!list) list = __Array::create();
    list->addObject(Function<F>::create(std::move(function)));
}

// Calls the functions that stand in the list at the beginning of the walk.
template<class F, class... Arguments>
void callAll(const RefPtr<__Array>& functions, Arguments... arguments) {
    const RefPtr<__Array> list = functions;
    for (int i = 0, count = list ? list->count() : 0; i < count; ++i) {
        const RefPtr<Function<F>> holder = dynamic_cast<Function<F>*>(list->getObjectAtIndex(i));
        if (holder) holder->getFunc()(arguments...);
    }
}

} // namespace

EventTimer* EventTimer::create() {
    auto* timer = new EventTimer;
    return autoreleaseIf(timer->init(), timer);
}

bool EventTimer::init() {
    mStartFunctions = mProcessingFunctions = mEndFunctions = nullptr;
    mElapsed = mSeconds = 0;
    mState = idle;
    return true;
}

void EventTimer::start(float seconds, Event endFunction) {
    setEndFunc(std::move(endFunction));
    mState = startRequested;
    mSeconds = seconds;
    mElapsed = 0;
}

void EventTimer::end() { mState = ending; }

void EventTimer::update(float dt) {
    if (mState == idle) return;
    const RefPtr<EventTimer> kept = this; // retained, because a function may release the timer
    if (mState == ending) {
        mState = idle;
        callEndFunctions();
        return;
    }
    if (mState == startRequested) {
        mState = processing;
        callAll<Event>(mStartFunctions);
        if (mElapsed >= mSeconds) {
            mState = ending;
            callEndFunctions();
            return;
        }
    }
    mElapsed = std::min(mElapsed + dt, mSeconds);
    onProcessing();
    callAll<TimedEvent>(mProcessingFunctions, dt);
    if (mElapsed >= mSeconds) end();
}

void EventTimer::callEndFunctions() {
    onEnd();
    callAll<Event>(mEndFunctions);
}

void EventTimer::setStartFunc(Event function) { add(mStartFunctions, std::move(function)); }
void EventTimer::setProcessingFunc(TimedEvent function) { add(mProcessingFunctions, std::move(function)); }
void EventTimer::setEndFunc(Event function) { add(mEndFunctions, std::move(function)); }

} // namespace norv
