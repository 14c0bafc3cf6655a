#include "base/Containers.h"

#include "base/Values.h"

#include <algorithm>
#include <cassert>

namespace cocos2d {

// --- __Array ---

void __Array::addObject(Ref* object) { insertObject(object, count()); }

void __Array::insertObject(Ref* object, int index) {
    assert(object);
    if (!object) return;
    mObjects.insert(mObjects.begin() + std::clamp(index, 0, count()), object);
}

Ref* __Array::getObjectAtIndex(int index) const {
    return index >= 0 && index < count() ? mObjects[index].get() : nullptr;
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

void __Array::removeAllObjects() { auto removed = std::exchange(mObjects, {}); }

// --- __Dictionary ---

void __Dictionary::setObject(Ref* object, int key) {
    assert(object && mTextPlaces.empty());
    if (!object) return;
    const RefPtr<Ref> kept = object;
    removeObjectForKey(key);
    append({key, {}, object});
    mPlaces[key] = mEntries.size() - 1;
}

void __Dictionary::setObject(Ref* object, std::string_view key) {
    assert(object && mPlaces.empty());
    if (!object) return;
    const RefPtr<Ref> kept = object;
    removeObjectForKey(key);
    append({0, std::string(key), object});
    mTextPlaces.emplace(key, mEntries.size() - 1);
}

Ref* __Dictionary::objectForKey(int key) const {
    const auto place = mPlaces.find(key);
    return place == mPlaces.end() ? nullptr : mEntries[place->second].object.get();
}

Ref* __Dictionary::objectForKey(std::string_view key) const {
    const auto place = mTextPlaces.find(key);
    return place == mTextPlaces.end() ? nullptr : mEntries[place->second].object.get();
}

void __Dictionary::removeObjectForKey(int key) {
    const auto place = mPlaces.find(key);
    if (place == mPlaces.end()) return;
    const RefPtr<Ref> removed = std::move(mEntries[place->second].object);
    mPlaces.erase(place);
}

void __Dictionary::removeObjectForKey(std::string_view key) {
    const auto place = mTextPlaces.find(key);
    if (place == mTextPlaces.end()) return;
    const RefPtr<Ref> removed = std::move(mEntries[place->second].object);
    mTextPlaces.erase(place);
}

void __Dictionary::removeAllObjects() {
    mPlaces.clear();
    mTextPlaces.clear();
    auto removed = std::exchange(mEntries, {});
}

__Array* __Dictionary::allKeys() const {
    __Array* keys = __Array::create();
    for (const Entry& entry : mEntries) {
        if (!entry.object) continue;
        if (mTextPlaces.empty()) {
            keys->addObject(__Integer::create(entry.key));
        } else {
            keys->addObject(__String::create(entry.text));
        }
    }
    return keys;
}

void __Dictionary::append(Entry entry) {
    const size_t holes = mEntries.size() - static_cast<size_t>(count());
    if (mWalks == 0 && holes > mEntries.size() / 2) closeHoles();
    mEntries.push_back(std::move(entry));
}

void __Dictionary::closeHoles() {
    std::erase_if(mEntries, [](const Entry& entry) { return !entry.object; });
    for (size_t place = 0; place < mEntries.size(); ++place) {
        const Entry& entry = mEntries[place];
        if (mTextPlaces.empty()) {
            mPlaces[entry.key] = place;
        } else {
            mTextPlaces.find(entry.text)->second = place;
        }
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
