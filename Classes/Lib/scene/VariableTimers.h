#pragma once

#include "base/Ref.h"
#include "Lib/object/ObjectRef.h"

#include <vector>

namespace norv {

class Object;
namespace data {
class PlayVariableData;
}

// Variables that count seconds: up to a limit, without end for a limit of 0, or down to 0. A timer ends where it gets
// to, and its variable keeps the value.
class VariableTimers {
public:
    // In place of the variable's present timer. The object is the variable's owner, or null.
    void start(data::PlayVariableData* variable, bool countUp, double seconds, const Object* object);
    void update(float dt);
    void end(const data::PlayVariableData* variable);
    void remove(const Object* object); // with all its variables

    struct Timer {
        cocos2d::RefPtr<data::PlayVariableData> variable;
        ObjectRef object;
        bool countsUp;
        double limit;
        double time;
        double shown; // in the variable
    };
    const std::vector<Timer>& getTimers() const { return mTimers; }

private:
    static void show(Timer& timer);
    std::vector<Timer> mTimers;
};

} // namespace norv
