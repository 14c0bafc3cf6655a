#pragma once

#include "base/ChangingList.h"

#include <functional>
#include <limits>
#include <string>

namespace cocos2d {

// Calls its targets once a turn: first the per-frame updates, lower priorities first and equal ones in the order of
// scheduling, then the keyed timers, unless they have a priority, too. Callbacks may schedule and unschedule anything:
// a removed entry is not called any more, an added one is first called in the next turn. Targets are not retained.
class Scheduler {
public:
    using Callback = std::function<void(float)>;
    static constexpr int afterAllUpdates = std::numeric_limits<int>::max();

    // One update for each target: a second call changes its priority.
    void schedulePerFrame(Callback callback, void* target, int priority, bool paused);
    template<class Target>
    void scheduleUpdate(Target* target, int priority, bool paused) {
        schedulePerFrame([target](float dt) { target->update(dt); }, target, priority, paused);
    }
    void unscheduleUpdate(void* target);

    // A timer that is called every turn (the interval is always 0). It replaces an earlier timer of the same target and
    // key. The key must not be empty.
    void schedule(Callback callback, void* target, float interval, bool paused, const std::string& key,
                  int priority = afterAllUpdates);
    void unschedule(const std::string& key, void* target);
    void unscheduleAllForTarget(void* target);

    void pauseTarget(void* target) { setPaused(target, true); }
    void resumeTarget(void* target) { setPaused(target, false); }
    float getTimeScale() const { return 1; }

    void update(float dt); // called by the director

private:
    struct Entry {
        Callback callback;
        void* target;
        std::string key; // empty for the per-frame update of the target
        bool paused;
    };
    void setPaused(void* target, bool paused);

    ChangingList<Entry> mEntries; // by priority; timers last
};

} // namespace cocos2d
