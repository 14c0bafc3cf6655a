#include "Lib/scene/VariableTimers.h"

#include <algorithm>
#include <cmath>

namespace norv {

void VariableTimers::start(data::PlayVariableData* variable, bool countUp, double seconds,
                           data::PlayObjectData* owner) {
    end(variable);
    Timer& timer = mTimers.emplace_back(Timer{variable, owner, countUp, seconds, countUp ? 0 : seconds, 0});
    show(timer);
}

void VariableTimers::resume(data::PlayVariableData* variable, bool countUp, double limit, data::PlayObjectData* owner) {
    end(variable);
    const double time = variable->getValue();
    mTimers.push_back({variable, owner, countUp, limit, time, time});
}

// The time is rounded, so that frames add up to whole seconds.
void VariableTimers::show(Timer& timer) {
    timer.variable->setValue(std::round(timer.time * 10000) / 10000);
    timer.shown = timer.variable->getValue();
}

void VariableTimers::update(float dt) {
    std::erase_if(mTimers, [dt](Timer& timer) {
        // A command or script has written another time. A read-only variable stays as it is, and the time runs all the
        // same.
        if (timer.variable->getValue() != timer.shown) timer.time = timer.variable->getValue();
        timer.time += timer.countsUp ? dt : -dt;
        const bool isOver = timer.countsUp ? timer.limit != 0 && timer.time >= timer.limit : timer.time <= 0;
        if (isOver) timer.time = timer.countsUp ? timer.limit : 0;
        show(timer);
        return isOver;
    });
}

void VariableTimers::end(const data::PlayVariableData* variable) {
    std::erase_if(mTimers, [variable](const Timer& timer) { return timer.variable == variable; });
}

void VariableTimers::remove(const data::PlayObjectData* owner) {
    std::erase_if(mTimers, [owner](const Timer& timer) { return timer.owner == owner; });
}

void VariableTimers::passOn(const data::PlayObjectData* owner, data::PlayObjectData* next) {
    for (const Timer& timer : std::vector<Timer>(mTimers)) {
        data::PlayVariableData* variable = timer.owner == owner ? next->getCounterpart(timer.variable) : nullptr;
        if (variable) resume(variable, timer.countsUp, timer.limit, next);
    }
}

} // namespace norv
