#include "manager/ThreadManager.h"

#include <gtest/gtest.h>

#include <atomic>
#include <stdexcept>

TEST(Workers, shareTheWorkAgainAndAgainAndHandOverErrors) {
    constexpr int pieces = 100, rounds = 1000;
    ThreadManager* threads = ThreadManager::getInstance();
    int done[pieces] = {};
    for (int round = 0; round < rounds; ++round) {
        usedThreadCount = 1 + round % 8;
        std::atomic next = 0;
        threads->share([&] {
            for (int piece; (piece = next++) < pieces;) ++done[piece];
        });
    }
    for (const int times : done) EXPECT_EQ(times, rounds);

    EXPECT_THROW(threads->share([] { throw std::runtime_error("broken"); }), std::runtime_error);
    ThreadManager::purge();
    usedThreadCount = 2;
}

TEST(Workers, areCountedWithinTheirBounds) {
    const struct { int step, count; } cases[] = {{-20, 1}, {-1, 1}, {2, 3}, {20, 8}, {1, 8}};
    for (const auto& [step, count] : cases) {
        changeUsedThreadCount(step);
        EXPECT_EQ(usedThreadCount, count) << step;
    }
    usedThreadCount = 2;
}
