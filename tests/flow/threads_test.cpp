#include "manager/ThreadManager.h"

#include <gtest/gtest.h>

#include <stdexcept>

TEST(Workers, doTheirShareAgainAndAgainAndHandOverTheirErrors) {
    ThreadManager* threads = ThreadManager::getInstance();
    int results[ThreadManager::workerCount + 1] = {};
    for (int round = 0; round < 1000; ++round) {
        for (int i = 1; i <= ThreadManager::workerCount; ++i) {
            threads->start(
                i, [](ThreadManager::ThreadInfo& info) { static_cast<int*>(info.context)[info.index] += info.index; },
                results);
        }
        for (int i = 1; i <= ThreadManager::workerCount; ++i) threads->wait(i);
    }
    for (int i = 1; i <= ThreadManager::workerCount; ++i) EXPECT_EQ(results[i], 1000 * i);

    threads->start(
        3, [](ThreadManager::ThreadInfo&) { throw std::runtime_error("broken"); }, nullptr);
    EXPECT_THROW(threads->wait(3), std::runtime_error);
    ThreadManager::purge();
}

TEST(Workers, areCountedWithinTheirBounds) {
    const struct { int step, count; } cases[] = {{-20, 1}, {-1, 1}, {2, 3}, {20, 8}, {1, 8}};
    for (const auto& [step, count] : cases) {
        changeUsedThreadCount(step);
        EXPECT_EQ(usedThreadCount, count) << step;
    }
    usedThreadCount = 2;
}
