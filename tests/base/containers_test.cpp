#include "base/Containers.h"
#include "base/Values.h"

#include <gtest/gtest.h>

using namespace cocos2d;

namespace {

struct Counted : Ref {
    static int alive;
    Counted() { ++alive; }
    ~Counted() override { --alive; }
};
int Counted::alive = 0;

std::vector<int> keysInOrder(const __Dictionary* dictionary) {
    std::vector<int> keys;
    for (const auto& entry : *dictionary) keys.push_back(entry.key);
    return keys;
}

} // namespace

TEST(Containers, aReplacedKeyStandsLastAndItsOldValueIsReleased) {
    auto dictionary = RefPtr<__Dictionary>(__Dictionary::create());
    for (int key : {1, 2, 3}) dictionary->setObject(RefPtr<Ref>::adopt(new Counted), key);
    dictionary->setObject(RefPtr<Ref>::adopt(new Counted), 1);

    EXPECT_EQ(keysInOrder(dictionary), (std::vector<int>{2, 3, 1}));
    EXPECT_EQ(dictionary->count(), 3);
    EXPECT_EQ(Counted::alive, 3);
    dictionary->removeAllObjects();
    EXPECT_EQ(Counted::alive, 0);
}

TEST(Containers, aWalkBearsRemovingAndAddingElements) {
    auto array = RefPtr<__Array>(__Array::create());
    auto dictionary = RefPtr<__Dictionary>(__Dictionary::create());
    for (int key = 0; key < 100; ++key) {
        array->addObject(RefPtr<Ref>::adopt(new Counted));
        dictionary->setObject(RefPtr<Ref>::adopt(new Counted), key);
    }
    for (Ref* object : *array) {
        array->removeObject(object);
        array->removeObjectAtIndex(0);
    }
    int added = 0;
    for (const auto& entry : *dictionary) {
        dictionary->removeObjectForKey(entry.key);
        dictionary->removeObjectForKey(entry.key + 1);
        if (added < 100) dictionary->setObject(RefPtr<Ref>::adopt(new Counted), 1000 + added++);
    }
    EXPECT_EQ(Counted::alive, array->count() + dictionary->count());
    array->removeAllObjects();
    dictionary->removeAllObjects();
    EXPECT_EQ(Counted::alive, 0);
}

TEST(Containers, holesAreClosedAndKeysStillFound) {
    auto dictionary = RefPtr<__Dictionary>(__Dictionary::create());
    for (int round = 0; round < 50; ++round) {
        for (int key = 0; key < 10; ++key) dictionary->setObject(__Integer::create(round * 10 + key), key);
    }
    for (int key = 0; key < 10; ++key) {
        EXPECT_EQ(static_cast<__Integer*>(dictionary->objectForKey(key))->getValue(), 490 + key);
    }
    EXPECT_EQ(dictionary->allKeys()->count(), 10);
    AutoreleasePool::getInstance().clear();
}

TEST(Containers, textKeysAreFoundInSmallAndLargeDictionaries) {
    auto dictionary = RefPtr<__Dictionary>(__Dictionary::create());
    for (int key = 0; key < 40; ++key) {
        dictionary->setObject(__Integer::create(key), std::to_string(key));
        dictionary->removeObjectForKey(std::to_string(key - 3));
        for (int present = std::max(key - 2, 0); present <= key; ++present) {
            auto* found = static_cast<__Integer*>(dictionary->objectForKey(std::to_string(present)));
            ASSERT_TRUE(found) << present << " of " << key;
            EXPECT_EQ(found->getValue(), present);
        }
        EXPECT_FALSE(dictionary->objectForKey(std::to_string(key - 3)));
    }
    EXPECT_EQ(dictionary->count(), 3);
    AutoreleasePool::getInstance().clear();
}

TEST(Ref, thePoolKeepsAnObjectUntilItIsClearedAlsoWhenDestructorsAddMore) {
    struct Nested : Counted {
        ~Nested() override { (new Counted)->autorelease(); }
    };
    (new Nested)->autorelease();
    EXPECT_EQ(Counted::alive, 1);
    AutoreleasePool::getInstance().clear();
    EXPECT_EQ(Counted::alive, 0);
}

TEST(Ref, anOwnerGivenTheObjectItHoldsKeepsItAlive) {
    auto owner = RefPtr<Counted>::adopt(new Counted);
    owner = owner.get();
    EXPECT_EQ(Counted::alive, 1);
    EXPECT_EQ(owner->getReferenceCount(), 1u);
}
