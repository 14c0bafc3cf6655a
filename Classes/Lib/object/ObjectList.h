#pragma once

#include "base/LineMemory.h"
#include "base/Ref.h"
#include "Lib/object/ObjectRef.h"

#include <algorithm>
#include <cstddef>
#include <iterator>
#include <utility>
#include <vector>

namespace norv {

// A list of objects that may leave the scene at any time. It holds an ObjectRef for each and skips objects that have
// left, so a leaving object needn't be removed from any list. Use it for every list of objects that outlives a
// function.
//
//     for (Object* object : getUpWallObjectList()) ...
//
// An entry is an ObjectRef, or a struct that tells more about the object. ObjectHitRef keeps objects that have left.
template<class Entry>
class ObjectListOf {
public:
    using value_type = decltype(std::declval<Entry>().get());

    class const_iterator {
    public:
        using iterator_category = std::forward_iterator_tag;
        using value_type = ObjectListOf::value_type;
        using difference_type = std::ptrdiff_t;
        using pointer = void;
        using reference = value_type;

        const_iterator() = default;
        const_iterator(const Entry* place, const Entry* end) : mPlace(place), mEnd(end) { passGone(); }
        value_type operator*() const { return mPlace->get(); }
        const_iterator& operator++() {
            ++mPlace;
            passGone();
            return *this;
        }
        const_iterator operator++(int) {
            const const_iterator before = *this;
            ++*this;
            return before;
        }
        bool operator==(const const_iterator& other) const { return mPlace == other.mPlace; }

    private:
        void passGone() {
            while (mPlace != mEnd && !*mPlace) ++mPlace;
        }
        const Entry* mPlace = nullptr;
        const Entry* mEnd = nullptr;
    };
    using iterator = const_iterator;

    const_iterator begin() const { return {mEntries.data(), mEntries.data() + mEntries.size()}; }
    const_iterator end() const { return {mEntries.data() + mEntries.size(), mEntries.data() + mEntries.size()}; }
    bool empty() const { return mEntries.empty() || begin() == end(); }

    void push_back(const value_type& value) {
        const Entry entry(value);
        if (entry) add(entry); // empty: the object has left
    }
    void clear() { mEntries.clear(); }
    void reserve(size_t count) { mEntries.reserve(count); }
    size_t capacity() const { return mEntries.capacity(); }
    void swap(ObjectListOf& other) noexcept { mEntries.swap(other.mEntries); }

    // The next three are for ObjectList only.
    bool contains(const ObjectRef& wanted) const {
        for (const ObjectRef& entry : mEntries) {
            if (entry.isSame(wanted)) return wanted.get();
        }
        return false;
    }
    void addNew(const ObjectRef& object) { add(object); } // for an object that hasn't left and isn't in the list
    void addOnce(const ObjectRef& object) {
        if (object && !contains(object)) add(object);
    }
    void remove(const Object* object) {
        std::erase_if(mEntries, [wanted = ObjectRef(object)](const Entry& entry) { return entry.isSame(wanted); });
    }

private:
    void add(const Entry& entry) {
        if (mEntries.size() == mEntries.capacity()) makeRoom();
        mEntries.push_back(entry);
    }
    void makeRoom() {
        if (mEntries.empty()) return mEntries.reserve(cocos2d::lineSize / sizeof(Entry));
        std::erase_if(mEntries, [](const Entry& old) { return !old; });
    }

    cocos2d::LineVector<Entry> mEntries;
};

using ObjectList = ObjectListOf<ObjectRef>;

// An attack area of one object meets a hit area of another. Each of the two notes it from its own side.
struct ObjectWallIntersectTemp {
    Object* object; // the other object
    int wallBit;    // the sides of the noting object's area that are crossed
};
// A shot and its victim may both turn into explosions. The one that does so first leaves the scene before the other one
// has followed a link for the hit, which must still see it. So an entry keeps its object until new hits are looked for.
struct ObjectHitRef {
    explicit ObjectHitRef(const ObjectWallIntersectTemp& hit); // in Object_collision.cpp
    ObjectWallIntersectTemp get() const { return {object.get(), wallBit}; }
    explicit operator bool() const { return object; }
    bool isSame(const ObjectRef& other) const { return other == object.get(); }
    cocos2d::RefPtr<Object> object;
    int wallBit;
};
using ObjectHitList = ObjectListOf<ObjectHitRef>;

} // namespace norv
