#include "base/Containers.h"
#include "Lib/walls/WallHitInfo.h"
#include "plugins/MtVector.h"
#include "plugins/NrArray.h"

#include <gtest/gtest.h>

#include <thread>

using norv::MtVector;

namespace {

template<class T>
std::vector<T> slots(const MtVector<T>& list) {
    std::vector<T> all;
    for (int i = 0; i < list.count(); ++i) all.push_back(list[i]);
    return all;
}

} // namespace

TEST(MtVector, keepsPlacesAndFillsEmptyOnesFirst) {
    int a, b, c, d, e;
    MtVector<int*> list;
    for (int* item : {&a, &b, &c}) list.push_back(item);
    list.remove(&a);
    list.remove(&b);
    EXPECT_EQ(slots(list), (std::vector<int*>{nullptr, nullptr, &c}));

    MtVector<int*> other;
    other.append(list);
    other.append(other);
    EXPECT_EQ(slots(other), (std::vector<int*>{&c, &c}));

    for (int* item : {&d, &e, &a}) list.push_back(item);
    EXPECT_EQ(slots(list), (std::vector<int*>{&d, &e, &c, &a}));
    list.remove(&c);
    list.remove(&a);
    EXPECT_EQ(slots(list), (std::vector<int*>{&d, &e, nullptr})) << "only the last place is given up";
    list.pop_back();
    list.push_back(&b);
    EXPECT_EQ(slots(list), (std::vector<int*>{&d, &e, &b}));
    EXPECT_THROW(list[3], std::out_of_range);
    EXPECT_THROW(list[-1], std::out_of_range);
}

TEST(MtVector, canBeReadWhileOthersWriteAndItGrows) {
    static int items[2000];
    MtVector<int*> list;
    std::atomic<bool> done = false;
    std::thread reader([&] {
        while (!done) {
            for (int* item : list) ASSERT_TRUE(item >= items && item < items + 2000);
        }
    });
    const auto write = [&](int first) {
        for (int i = first; i < 2000; i += 2) list.push_back(items + i);
        for (int i = first; i < 2000; i += 4) list.remove(items + i);
    };
    std::thread writer(write, 0);
    write(1);
    writer.join();
    done = true;
    reader.join();
    int left = 0;
    for ([[maybe_unused]] int* item : list) ++left;
    EXPECT_EQ(left, 1000);
}

TEST(NrArray, clonesItsClonableElements) {
    const cocos2d::RefPtr<norv::NrArray> array = norv::NrArray::create(), inner = norv::NrArray::create();
    const auto plain = cocos2d::RefPtr<cocos2d::Ref>::adopt(new cocos2d::__Array);
    array->elements = {plain, inner};
    const norv::NrArray* copy = array->clone();
    ASSERT_EQ(copy->elements.size(), 1u);
    EXPECT_NE(copy->elements[0], inner.get());
}

TEST(WallHitInfoGroup, enclosesItsAreasAndNumbersThem) {
    const auto group = norv::WallHitInfoGroup::create(nullptr);
    group->addWallHitInfo(
        std::vector<norv::Vertex4>{{{0, 50}, {60, 50}, {60, 0}, {0, 0}}, {{50, 20}, {100, 20}, {100, 10}, {50, 10}}});
    EXPECT_EQ(group->getRect(), cocos2d::Rect(0, 0, 100, 50));
    EXPECT_EQ(group->getCenter(), cocos2d::Vec2(49, 24)) << "of corners pulled in by a hair, then floored";
    EXPECT_LT(group->getBoundMax().x, 100);
    EXPECT_EQ(group->findWallHitInfo(1).min, cocos2d::Vec2(50, 10));
    EXPECT_EQ(group->findWallHitInfo(7).size, cocos2d::Size());
    EXPECT_THROW(group->getWallHitInfo(-1), std::out_of_range);

    norv::WallHitInfo& info = group->getWallHitInfo(1);
    EXPECT_EQ(info.leftLimit, 50 - 10000);
    info.leftLimit = 90;
    info.adjustHit();
    EXPECT_EQ(info.leftLimit, 75);

    group->remove();
    group->addWallHitInfo(norv::Vertex4());
    EXPECT_EQ(group->getWallHitInfo(0).id, 0);
}
