#include "base/Scheduler.h"

#include <cassert>

namespace cocos2d {

void Scheduler::schedulePerFrame(Callback callback, void* target, int priority, bool paused) {
    const auto isUpdateOfTarget = [&](const Entry& entry) { return entry.target == target && entry.key.empty(); };
    if (Entry* entry = mEntries.find(isUpdateOfTarget)) {
        entry->paused = paused;
        mEntries.reorder(isUpdateOfTarget, priority);
    } else {
        mEntries.add({std::move(callback), target, {}, paused}, priority);
    }
}

void Scheduler::unscheduleUpdate(void* target) { unschedule({}, target); }

void Scheduler::schedule(Callback callback, void* target, [[maybe_unused]] float interval, bool paused,
                         const std::string& key, int priority) {
    assert(!key.empty() && interval == 0);
    unschedule(key, target);
    mEntries.add({std::move(callback), target, key, paused}, priority);
}

void Scheduler::unschedule(const std::string& key, void* target) {
    mEntries.remove([&](const Entry& entry) { return entry.target == target && entry.key == key; });
}

void Scheduler::unscheduleAllForTarget(void* target) {
    mEntries.remove([&](const Entry& entry) { return entry.target == target; });
}

void Scheduler::setPaused(void* target, bool paused) {
    mEntries.forEach([&](Entry& entry) {
        if (entry.target == target) entry.paused = paused;
    });
}

void Scheduler::update(float dt) {
    mEntries.walk([dt](Entry& entry) {
        if (!entry.paused) entry.callback(dt);
        return true;
    });
}

} // namespace cocos2d
