#include "base/Containers.h"

#include "base/Values.h"

#include <algorithm>
#include <bit>
#include <cassert>
#include <functional>

namespace cocos2d {

// --- __Array ---

void __Array::addObject(Ref* object) {
    assert(object);
    if (object) mObjects.emplace_back(object);
}

void __Array::insertObject(Ref* object, int index) {
    assert(object);
    if (!object) return;
    mObjects.insert(mObjects.begin() + std::clamp(index, 0, count()), object);
}

int __Array::getIndexOfObject(const Ref* object) const {
    const auto found = std::find(mObjects.begin(), mObjects.end(), object);
    return found == mObjects.end() ? -1 : static_cast<int>(found - mObjects.begin());
}

void __Array::removeObject(Ref* object) { removeObjectAtIndex(getIndexOfObject(object)); }

void __Array::removeObjectAtIndex(int index) {
    if (index < 0 || index >= count()) return;
    const RefPtr<Ref> removed = takeOut(mObjects, index); // its destructor may look at this array
}

// Destructors may look at this array, so it is empty by then. It keeps its room for lists that are filled every frame.
void __Array::removeAllObjects() {
    if (mObjects.empty()) return;
    auto removed = std::exchange(mObjects, {});
    removed.clear();
    if (mObjects.empty()) mObjects.swap(removed);
}

// --- __Dictionary ---

// The places in the list by the hash of their keys: where a slot is taken, the next free one is used. A removed entry
// leaves its slot behind, as it leaves its hole. Projects hold a great many dictionaries of a few entries, for which an
// index would take more room than they do.
struct __Dictionary::Index {
    static constexpr size_t minimum = 16;

    explicit Index(size_t entries) : slots(std::bit_ceil(2 * entries + 2), empty) {}
    bool isFull(size_t entries) const { return 2 * entries > slots.size(); }

    template<class Key, class Matches>
    uint32_t& find(Key key, Matches matches) {
        size_t slot = hash(key) & (slots.size() - 1);
        while (slots[slot] != empty && !matches(slots[slot])) slot = (slot + 1) & (slots.size() - 1);
        return slots[slot];
    }

    static constexpr uint32_t empty = UINT32_MAX;

private:
    static size_t hash(int key) { return static_cast<size_t>(key) * 0x9E3779B97F4A7C15 >> 32; }
    static size_t hash(std::string_view key) { return std::hash<std::string_view>()(key); }

    std::vector<uint32_t> slots;
};

__Dictionary::__Dictionary() = default;
__Dictionary::~__Dictionary() = default;

void __Dictionary::setObject(Ref* object, int key) {
    assert(object && (mCount == 0 || !mHasTextKeys));
    if (!object) return;
    const RefPtr<Ref> kept = object;
    remove(find(key));
    mHasTextKeys = false;
    append({key, {}, object});
}

void __Dictionary::setObject(Ref* object, std::string_view key) {
    assert(object && (mCount == 0 || mHasTextKeys));
    if (!object) return;
    const RefPtr<Ref> kept = object;
    remove(find(key));
    mHasTextKeys = true;
    append({0, std::string(key), object});
}

Ref* __Dictionary::objectForKey(int key) const {
    const size_t place = find(key);
    return place < mEntries.size() ? mEntries[place].object.get() : nullptr;
}

Ref* __Dictionary::objectForKey(std::string_view key) const {
    const size_t place = find(key);
    return place < mEntries.size() ? mEntries[place].object.get() : nullptr;
}

void __Dictionary::removeObjectForKey(int key) { remove(find(key)); }
void __Dictionary::removeObjectForKey(std::string_view key) { remove(find(key)); }

void __Dictionary::removeAllObjects() {
    mIndex.reset();
    mCount = 0;
    ++mChanges;
    auto removed = std::exchange(mEntries, {});
}

__Array* __Dictionary::allKeys() const {
    __Array* keys = __Array::create();
    for (const Entry& entry : mEntries) {
        if (!entry.object) continue;
        if (mHasTextKeys) {
            keys->addObject(__String::create(entry.text));
        } else {
            keys->addObject(__Integer::create(entry.key));
        }
    }
    return keys;
}

size_t __Dictionary::find(int key) const {
    if (mHasTextKeys) return mEntries.size();
    return findEntry(key, [=](const Entry& entry) { return entry.key == key; });
}

size_t __Dictionary::find(std::string_view key) const {
    if (!mHasTextKeys) return mEntries.size();
    return findEntry(key, [=](const Entry& entry) { return entry.text == key; });
}

template<class Key, class HasKey>
size_t __Dictionary::findEntry(Key key, HasKey hasKey) const {
    const auto matches = [&](size_t place) { return mEntries[place].object && hasKey(mEntries[place]); };
    if (mIndex) return std::min<size_t>(mIndex->find(key, matches), mEntries.size());
    size_t place = 0;
    while (place < mEntries.size() && !matches(place)) ++place;
    return place;
}

void __Dictionary::append(Entry entry) {
    const size_t holes = mEntries.size() - static_cast<size_t>(mCount);
    if (mWalks == 0 && holes > mEntries.size() / 2) closeHoles();
    mEntries.push_back(std::move(entry));
    ++mCount;
    ++mChanges;
    if (!mIndex && mEntries.size() < Index::minimum) return;
    if (!mIndex || mIndex->isFull(mEntries.size())) return buildIndex();
    addToIndex(mEntries.size() - 1);
}

void __Dictionary::remove(size_t place) {
    if (place >= mEntries.size()) return;
    const RefPtr<Ref> removed = std::move(mEntries[place].object);
    --mCount;
    ++mChanges;
}

void __Dictionary::closeHoles() {
    std::erase_if(mEntries, [](const Entry& entry) { return !entry.object; });
    if (mIndex) buildIndex();
}

void __Dictionary::buildIndex() {
    mIndex = std::make_unique<Index>(mEntries.size());
    for (size_t place = 0; place < mEntries.size(); ++place) {
        if (mEntries[place].object) addToIndex(place);
    }
}

void __Dictionary::addToIndex(size_t place) {
    const auto isTaken = [](size_t) { return false; };
    const Entry& entry = mEntries[place];
    uint32_t& slot =
        mHasTextKeys ? mIndex->find(std::string_view(entry.text), isTaken) : mIndex->find(entry.key, isTaken);
    slot = static_cast<uint32_t>(place);
}

__Dictionary::Iterator::Iterator(const __Dictionary* dictionary, size_t index)
    : mDictionary(dictionary), mIndex(index) {
    ++mDictionary->mWalks;
    passHoles();
}

__Dictionary::Iterator::~Iterator() { --mDictionary->mWalks; }

const __Dictionary::Entry& __Dictionary::Iterator::operator*() {
    mCurrent = mDictionary->mEntries[mIndex];
    return mCurrent;
}

__Dictionary::Iterator& __Dictionary::Iterator::operator++() {
    ++mIndex;
    passHoles();
    return *this;
}

void __Dictionary::Iterator::passHoles() {
    while (mIndex < mDictionary->mEntries.size() && !mDictionary->mEntries[mIndex].object) ++mIndex;
}

} // namespace cocos2d
