#pragma once

#include "data/PlayObjectData.h"

#include <vector>

namespace norv {

// Variables that count seconds: up to a limit, without end for a limit of 0, or down to 0. At its end a timer is
// removed, and its variable keeps the value.
class VariableTimers {
public:
    // Replaces the variable's present timer. The owner is the record of the object that has the variable; null for a
    // common variable.
    void start(data::PlayVariableData* variable, bool countUp, double seconds, data::PlayObjectData* owner);
    void resume(data::PlayVariableData* variable, bool countUp, double limit,
                data::PlayObjectData* owner); // goes on from the variable's value
    void update(float dt);
    void end(const data::PlayVariableData* variable);
    void remove(const data::PlayObjectData* owner); // all timers of the owner's variables
    void clear(bool withCommonVariables) {
        std::erase_if(mTimers, [=](const Timer& timer) { return timer.owner || withCommonVariables; });
    }
    // The owner has turned into another object, which has taken over its values.
    void passOn(const data::PlayObjectData* owner, data::PlayObjectData* next);

    struct Timer {
        cocos2d::RefPtr<data::PlayVariableData> variable;
        cocos2d::RefPtr<data::PlayObjectData> owner;
        bool countsUp;
        double limit;
        double time;
        double shown; // the time that the variable shows
    };
    const std::vector<Timer>& getTimers() const { return mTimers; }

private:
    static void show(Timer& timer);
    std::vector<Timer> mTimers;
};

} // namespace norv
