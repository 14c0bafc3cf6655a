#pragma once

#include "base/LineMemory.h"
#include "Lib/object/ObjectRef.h"

#include <algorithm>
#include <cstddef>
#include <iterator>
#include <utility>
#include <vector>

namespace norv {

// Objects whom somebody has met. Who leaves the scene is in none of these lists any more, without having to be taken
// out: they hold references, and pass over those that have emptied. So every list of others that isn't done with inside
// one function is one of these, and leaving costs the same whoever knows the object.
//
//     for (Object* object : getUpWallObjectList()) ...
//
// An entry is an ObjectRef, or one with more about the object.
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
        if (entry) add(entry); // else it has left
    }
    void clear() { mEntries.clear(); }
    void reserve(size_t count) { mEntries.reserve(count); }
    size_t capacity() const { return mEntries.capacity(); }
    void swap(ObjectListOf& other) noexcept { mEntries.swap(other.mEntries); }

    // Of plain references.
    bool contains(const ObjectRef& wanted) const {
        for (const ObjectRef& entry : mEntries) {
            if (entry.isSame(wanted)) return wanted.get();
        }
        return false;
    }
    void addNew(const ObjectRef& object) { add(object); } // that is there and surely not in the list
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

// An attack area of one object on a hit area of another, as one of the two sees it.
struct ObjectWallIntersectTemp {
    Object* object; // the other one
    int wallBit;    // the sides of the own area that are crossed
};
struct ObjectHitRef {
    explicit ObjectHitRef(const ObjectWallIntersectTemp& hit) : object(hit.object), wallBit(hit.wallBit) {}
    ObjectWallIntersectTemp get() const { return {object.get(), wallBit}; }
    explicit operator bool() const { return object.get(); }
    bool isSame(const ObjectRef& other) const { return object.isSame(other); }
    ObjectRef object;
    int wallBit;
};
using ObjectHitList = ObjectListOf<ObjectHitRef>;

} // namespace norv
