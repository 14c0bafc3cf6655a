#include "collision/AreaGrid.h"

#include <gtest/gtest.h>

#include <limits>
#include <random>
#include <set>

using namespace cocos2d;

// Adds small and large areas inside, outside and across the border of a layer.
TEST(AreaGrid, findsExactlyTheAreasThatTouchARectangle) {
    constexpr int count = 400;
    const Size layer(3000, 1700);
    std::mt19937 random(5);
    const auto upTo = [&](float limit) { return std::uniform_real_distribution<float>(0, limit)(random); };
    const auto scattered = [&](float size) {
        return Rect(upTo(layer.width + 400) - 200, upTo(layer.height + 400) - 200, upTo(size), upTo(size));
    };
    std::vector<Rect> areas;
    AreaGrid<int> grid;
    for (int round = 0; round < 2; ++round) { // areas of the first round must not be found in the second
        areas.clear();
        grid.clear(layer);
        for (int i = 0; i < count; ++i) {
            areas.push_back(scattered(i % 10 ? 100 : 700));
            grid.add(norv::Box(areas[i]), 1 << i % 3, i);
        }
        grid.sort();
        size_t found = 0;
        for (int i = 0; i < 200; ++i) {
            const Rect rect = scattered(i % 2 ? 20 : 600);
            std::multiset<int> expected, reported;
            for (int k = 0; k < count; ++k) {
                if (k % 3 != 1 && rect.intersectsRect(areas[k])) expected.insert(k);
            }
            grid.find(norv::Box(rect), 1 << 0 | 1 << 2, [&](const auto& entry) { reported.insert(entry.item); });
            EXPECT_TRUE(reported == expected) << i;
            found += reported.size();
        }
        EXPECT_GT(found, 400u);
    }
}

// So far away, an area's size is lost in rounding, or its borders aren't numbers.
TEST(AreaGrid, findsAllOtherAreasWhenOneIsFarAway) {
    constexpr float infinity = std::numeric_limits<float>::infinity(), none = std::numeric_limits<float>::quiet_NaN();
    for (const float far : {1e35f, -1e35f, infinity, none}) {
        AreaGrid<int> grid;
        grid.clear({3000, 1700});
        grid.add({100, 100, 120, 120}, 1, 7);
        grid.add({far, far, far * 2, far * 2}, 1, 8);
        grid.add({-far, 0, far, 30}, 1, 9);
        grid.sort();
        std::multiset<int> found;
        grid.find({110, 110, 115, 115}, 1, [&](const auto& entry) { found.insert(entry.item); });
        EXPECT_EQ(found, std::multiset<int>{7}) << far;
        for (const float right : {far, none, 0.0f}) {
            grid.find({far, 0, right, 1700}, 1, [](const auto&) {});
        }
    }
}
