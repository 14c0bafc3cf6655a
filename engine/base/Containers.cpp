#include "base/Containers.h"

#include "base/Values.h"

#include <algorithm>
#include <cassert>
#include <unordered_map>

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
    const RefPtr<Ref> removed = mObjects[index]; // its destructor may look at this array
    mObjects.erase(mObjects.begin() + index);
}

// Destructors may look at this array, so it is empty by then. It keeps its room for lists that are filled every frame.
void __Array::removeAllObjects() {
    if (mObjects.empty()) return;
    auto removed = std::exchange(mObjects, {});
    removed.clear();
    if (mObjects.empty()) mObjects.swap(removed);
}

// --- __Dictionary ---

// Projects hold a great many dictionaries of a few entries, for which an index would take more room than they do.
struct __Dictionary::Index {
    static constexpr size_t minimum = 16;

    struct TextHash {
        using is_transparent = void;
        size_t operator()(std::string_view text) const { return std::hash<std::string_view>()(text); }
    };
    std::unordered_map<int, size_t> places;
    std::unordered_map<std::string, size_t, TextHash, std::equal_to<>> textPlaces;

    void add(const Entry& entry, bool hasTextKey, size_t place) {
        if (hasTextKey) {
            textPlaces[entry.text] = place;
        } else {
            places[entry.key] = place;
        }
    }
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
    if (mIndex) {
        const auto place = mIndex->places.find(key);
        return place == mIndex->places.end() ? mEntries.size() : place->second;
    }
    size_t place = 0;
    while (place < mEntries.size() && !(mEntries[place].object && mEntries[place].key == key)) ++place;
    return place;
}

size_t __Dictionary::find(std::string_view key) const {
    if (!mHasTextKeys) return mEntries.size();
    if (mIndex) {
        const auto place = mIndex->textPlaces.find(key);
        return place == mIndex->textPlaces.end() ? mEntries.size() : place->second;
    }
    size_t place = 0;
    while (place < mEntries.size() && !(mEntries[place].object && mEntries[place].text == key)) ++place;
    return place;
}

void __Dictionary::append(Entry entry) {
    const size_t holes = mEntries.size() - static_cast<size_t>(mCount);
    if (mWalks == 0 && holes > mEntries.size() / 2) closeHoles();
    mEntries.push_back(std::move(entry));
    ++mCount;
    if (mIndex) {
        mIndex->add(mEntries.back(), mHasTextKeys, mEntries.size() - 1);
    } else if (mEntries.size() >= Index::minimum) {
        buildIndex();
    }
}

void __Dictionary::remove(size_t place) {
    if (place >= mEntries.size()) return;
    Entry& entry = mEntries[place];
    const RefPtr<Ref> removed = std::move(entry.object);
    if (mIndex) {
        mIndex->places.erase(entry.key);
        mIndex->textPlaces.erase(entry.text);
    }
    --mCount;
}

void __Dictionary::closeHoles() {
    std::erase_if(mEntries, [](const Entry& entry) { return !entry.object; });
    if (mIndex) buildIndex();
}

void __Dictionary::buildIndex() {
    mIndex = std::make_unique<Index>();
    for (size_t place = 0; place < mEntries.size(); ++place) {
        if (mEntries[place].object) mIndex->add(mEntries[place], mHasTextKeys, place);
    }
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
