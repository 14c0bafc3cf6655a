#include "base/LineMemory.h"

#include <gtest/gtest.h>

#include <cstdint>
#include <memory>
#include <set>
#include <vector>

namespace {

template<size_t size>
struct Part : cocos2d::InLineMemory {
    char bytes[size];
};

} // namespace

// Makes and destroys many objects of mixed sizes. None may overlap another.
TEST(LineMemory, keepsPartsApart) {
    std::vector<std::unique_ptr<Part<70>>> small;
    std::vector<std::unique_ptr<Part<3000>>> large;
    for (int round = 0; round < 3; ++round) {
        for (int i = 0; i < 2000; ++i) {
            small.push_back(std::make_unique<Part<70>>());
            large.push_back(std::make_unique<Part<3000>>());
        }
        for (size_t i = 0; i < small.size(); i += 3) {
            small.erase(small.begin() + static_cast<long>(i));
            large.erase(large.begin() + static_cast<long>(i));
        }
    }
    std::set<std::pair<uintptr_t, size_t>> places;
    for (const auto& part : small) places.insert({reinterpret_cast<uintptr_t>(part.get()), sizeof *part});
    for (const auto& part : large) places.insert({reinterpret_cast<uintptr_t>(part.get()), sizeof *part});
    EXPECT_EQ(places.size(), small.size() + large.size());
    uintptr_t end = 0;
    for (const auto& [place, size] : places) {
        ASSERT_GE(place, end);
        end = place + size;
    }
}
