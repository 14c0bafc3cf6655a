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
    const RefPtr<Ref> removed = takeOut(mObjects, index); // destroyed last: its destructor may look at this array
}

// The array is empty before the objects go, because destructors may look at it. It keeps its room, because some lists
// are filled every frame.
void __Array::removeAllObjects() {
    if (mObjects.empty()) return;
    auto removed = std::exchange(mObjects, {});
    removed.clear();
    if (mObjects.empty()) mObjects.swap(removed);
}

// --- __Dictionary ---

// A hash table of the places in the list. When the slot of a key is taken, the next free one is used. A removed entry
// leaves its slot behind, as it leaves its hole in the list. Only large dictionaries have an index: projects hold a
// great many with a few entries, which take less room than an index.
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
    mLargestKey = std::max(mLargestKey, key);
    append(key, {}, object);
}

void __Dictionary::setObject(Ref* object, std::string_view key) {
    assert(object && (mCount == 0 || mHasTextKeys));
    if (!object) return;
    const RefPtr<Ref> kept = object;
    remove(find(key));
    mHasTextKeys = true;
    append(0, key, object);
}

Ref* __Dictionary::objectForKey(int key) const {
    const size_t place = find(key);
    return place < mPlaces.size() ? mPlaces[place].object.get() : nullptr;
}

Ref* __Dictionary::objectForKey(std::string_view key) const {
    const size_t place = find(key);
    return place < mPlaces.size() ? mPlaces[place].object.get() : nullptr;
}

void __Dictionary::removeObjectForKey(int key) { remove(find(key)); }
void __Dictionary::removeObjectForKey(std::string_view key) { remove(find(key)); }

void __Dictionary::removeAllObjects() {
    mIndex.reset();
    mCount = 0;
    ++mChanges;
    mTexts.clear();
    const auto removed = std::exchange(mPlaces, {});
}

__Array* __Dictionary::allKeys() const {
    __Array* keys = __Array::create();
    for (size_t place = 0; place < mPlaces.size(); ++place) {
        if (!mPlaces[place].object) continue;
        if (mHasTextKeys) {
            keys->addObject(__String::create(mTexts[place]));
        } else {
            keys->addObject(__Integer::create(mPlaces[place].key));
        }
    }
    return keys;
}

size_t __Dictionary::find(int key) const {
    if (mHasTextKeys || key > mLargestKey) return mPlaces.size();
    return findEntry(key, [&](size_t place) { return mPlaces[place].key == key; });
}

size_t __Dictionary::find(std::string_view key) const {
    if (!mHasTextKeys) return mPlaces.size();
    return findEntry(key, [&](size_t place) { return mTexts[place] == key; });
}

template<class Key, class HasKey>
size_t __Dictionary::findEntry(Key key, HasKey hasKey) const {
    const auto matches = [&](size_t place) { return mPlaces[place].object && hasKey(place); };
    if (!mIndex && mPlaces.size() >= Index::minimum) buildIndex();
    if (mIndex) return std::min<size_t>(mIndex->find(key, matches), mPlaces.size());
    size_t place = 0;
    while (place < mPlaces.size() && !matches(place)) ++place;
    return place;
}

void __Dictionary::append(int key, std::string_view text, Ref* object) {
    const size_t holes = mPlaces.size() - static_cast<size_t>(mCount);
    if (mWalks == 0 && holes > mPlaces.size() / 2) closeHoles();
    if (mHasTextKeys) {
        mTexts.resize(mPlaces.size()); // whole numbers may have left holes
        mTexts.emplace_back(text);
    }
    mPlaces.push_back({key, object});
    ++mCount;
    ++mChanges;
    if (!mIndex) return;
    if (mIndex->isFull(mPlaces.size())) return buildIndex();
    addToIndex(mPlaces.size() - 1);
}

void __Dictionary::remove(size_t place) {
    if (place >= mPlaces.size()) return;
    const RefPtr<Ref> removed = std::move(mPlaces[place].object);
    --mCount;
    ++mChanges;
}

void __Dictionary::closeHoles() {
    size_t kept = 0;
    for (size_t place = 0; place < mPlaces.size(); ++place) {
        if (!mPlaces[place].object) continue;
        if (kept != place) {
            mPlaces[kept] = std::move(mPlaces[place]);
            if (mHasTextKeys) mTexts[kept] = std::move(mTexts[place]);
        }
        ++kept;
    }
    mPlaces.resize(kept);
    if (mHasTextKeys) mTexts.resize(kept);
    if (mIndex) buildIndex();
}

void __Dictionary::buildIndex() const {
    mIndex = std::make_unique<Index>(mPlaces.size());
    for (size_t place = 0; place < mPlaces.size(); ++place) {
        if (mPlaces[place].object) addToIndex(place);
    }
}

void __Dictionary::addToIndex(size_t place) const {
    const auto isTaken = [](size_t) { return false; };
    uint32_t& slot = mHasTextKeys ? mIndex->find(std::string_view(mTexts[place]), isTaken)
                                  : mIndex->find(mPlaces[place].key, isTaken);
    slot = static_cast<uint32_t>(place);
}

__Dictionary::Iterator::Iterator(const __Dictionary* dictionary, size_t index)
    : mDictionary(dictionary), mIndex(index) {
    ++mDictionary->mWalks;
    passHoles();
}

__Dictionary::Iterator::~Iterator() { --mDictionary->mWalks; }

const __Dictionary::Entry& __Dictionary::Iterator::operator*() {
    const Place& place = mDictionary->mPlaces[mIndex];
    mCurrent.key = place.key;
    if (mDictionary->mHasTextKeys) mCurrent.text = mDictionary->mTexts[mIndex];
    mCurrent.object = place.object;
    return mCurrent;
}

__Dictionary::Iterator& __Dictionary::Iterator::operator++() {
    ++mIndex;
    passHoles();
    return *this;
}

void __Dictionary::Iterator::passHoles() {
    while (mIndex < mDictionary->mPlaces.size() && !mDictionary->mPlaces[mIndex].object) ++mIndex;
}

} // namespace cocos2d
