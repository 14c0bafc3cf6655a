#include "base/Scheduler.h"
#include "base/TurnClock.h"

#include <gtest/gtest.h>

using namespace cocos2d;

namespace {

struct Target {
    Scheduler* scheduler;
    std::string* calls;
    char name;
    std::function<void()> action = nullptr;
    void update(float) {
        *calls += name;
        if (action) action();
    }
};

} // namespace

TEST(Scheduler, callsByPriorityThenAsScheduledThenTimers) {
    Scheduler scheduler;
    std::string calls;
    Target a{&scheduler, &calls, 'a'}, b{&scheduler, &calls, 'b'}, c{&scheduler, &calls, 'c'},
        d{&scheduler, &calls, 'd'};
    scheduler.schedule([&](float) { calls += 't'; }, &a, 0, false, "afterUpdate");
    scheduler.scheduleUpdate(&a, 2, false);
    scheduler.scheduleUpdate(&b, 0, false);
    scheduler.scheduleUpdate(&c, 1, false);
    scheduler.scheduleUpdate(&d, 0, false);
    scheduler.update(0);
    EXPECT_EQ(calls, "bdcat");

    calls.clear();
    scheduler.scheduleUpdate(&b, 3, false); // a second call only changes the priority
    scheduler.schedule([&](float) { calls += 'T'; }, &a, 0, false, "afterUpdate");
    scheduler.pauseTarget(&d);
    scheduler.update(0);
    EXPECT_EQ(calls, "cabT");
}

TEST(Scheduler, bearsEveryChangeFromInsideACallback) {
    Scheduler scheduler;
    std::string calls;
    Target added{&scheduler, &calls, '+'}, later{&scheduler, &calls, 'l'}, last{&scheduler, &calls, 'z'};
    Target first{&scheduler, &calls, 'f', [&] {
                     scheduler.unscheduleUpdate(&later);
                     scheduler.scheduleUpdate(&last, 5, false);
                     for (int i = 0; i < 100; ++i) { // so many that the list moves in memory
                         scheduler.schedule([](float) {}, &added, 0, false, std::to_string(i));
                     }
                     scheduler.scheduleUpdate(&added, -1, false);
                     scheduler.unscheduleUpdate(&first);
                 }};
    scheduler.scheduleUpdate(&first, 0, false);
    scheduler.scheduleUpdate(&later, 1, false);
    scheduler.scheduleUpdate(&last, 2, false);
    scheduler.update(0);
    EXPECT_EQ(calls, "fz");
    scheduler.update(0);
    EXPECT_EQ(calls, "fz+z");
}

TEST(Scheduler, aCallbackMayOwnAnObjectThatUnschedulesOthers) {
    Scheduler scheduler;
    int other = 0, calls = 0;
    scheduler.schedulePerFrame([&](float) { ++calls; }, &other, 1, false);
    auto owned = std::shared_ptr<int>(new int, [&](int* target) {
        scheduler.unscheduleAllForTarget(&other);
        delete target;
    });
    int* const target = owned.get();
    scheduler.schedulePerFrame([owned = std::move(owned)](float) {}, target, 0, false);
    scheduler.unscheduleAllForTarget(target);
    scheduler.update(0);
    EXPECT_EQ(calls, 0);
}

TEST(TurnClock, measuresStepsButCountsLongOnesAsOneInterval) {
    constexpr float interval = 1 / 60.0f;
    TurnClock clock;
    EXPECT_EQ(clock.beginTurn(100, interval), interval) << "the first turn";
    EXPECT_FLOAT_EQ(clock.beginTurn(100.05, interval), 0.05f);
    EXPECT_EQ(clock.beginTurn(105.05, interval), interval) << "after a jump of 5 s";
    EXPECT_FLOAT_EQ(clock.beginTurn(105.06, interval), 0.01f);
    clock.restart();
    EXPECT_EQ(clock.beginTurn(105.07, interval), interval) << "after the animation was started again";
}

TEST(TurnClock, goesWithScreensOfItsOwnPaceOrTwiceThat) {
    const struct {
        int refreshRate;
        float interval;
        int refreshes;
    } cases[] = {{60, 1 / 60.0f, 1}, {120, 1 / 60.0f, 2}, {60, 1 / 30.0f, 2}, {59, 1 / 60.0f, 0},
                 {75, 1 / 60.0f, 0}, {144, 1 / 60.0f, 0}, {0, 1 / 60.0f, 0}}; // unknown refresh rate
    for (const auto& [refreshRate, interval, refreshes] : cases) {
        EXPECT_EQ(TurnClock::countRefreshes(refreshRate, interval), refreshes) << refreshRate << " " << interval;
    }
}

TEST(TurnClock, keepsTimeOverManyTurnsAndMakesUpForNoLongDelay) {
    TurnClock clock;
    clock.beginTurn(10, 0.5f);
    EXPECT_NEAR(clock.timeToNextTurn(10.1, 0.5f), 0.4, 1e-6);
    EXPECT_NEAR(clock.timeToNextTurn(11.2, 0.5f), 0, 1e-6) << "0.2 s late";
    EXPECT_NEAR(clock.timeToNextTurn(11.3, 0.5f), 0.2, 1e-6) << "and back in time";
    EXPECT_NEAR(clock.timeToNextTurn(13, 0.5f), 0, 1e-6);
    EXPECT_NEAR(clock.timeToNextTurn(13.1, 0.5f), 0.4, 1e-6) << "the time lost is not made up for";
}
