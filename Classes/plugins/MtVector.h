#pragma once

#include "base/Ref.h"
#include "plugins/SlotArray.h"

#include <mutex>
#include <stdexcept>

namespace cocos2d {
class Node;
}

namespace norv {

// A list of pointers that it doesn't own. Any thread may add, remove and read. Removing leaves an empty slot, so that
// the indices of other elements stay valid. Reading takes no lock.
//
// A range-for walk skips the empty slots.
template<class T>
class MtVector {
public:
    MtVector() = default;
    MtVector& operator=(const MtVector& other) { // copies only the filled slots
        if (this == &other) return *this;
        const std::scoped_lock lock(mMutex, other.mMutex);
        mSlots.clear();
        appendFilled(other);
        return *this;
    }

    int count() const { return mSlots.count(); } // with the empty slots
    T operator[](int index) const {
        if (index < 0 || index >= count()) throw std::out_of_range("T &operator[]");
        return mSlots.get(index);
    }
    bool contains(T item) const { return mSlots.find(item) >= 0; }

    void push_back(const T& item) { // fills the first empty slot
        const std::lock_guard lock(mMutex);
        mSlots.add(item);
    }
    void remove(const T& item) {
        const std::lock_guard lock(mMutex);
        if (const int index = mSlots.find(item); index >= 0) mSlots.removeAt(index);
    }
    void pop_back() {
        const std::lock_guard lock(mMutex);
        if (const int n = count(); n > 0) mSlots.removeAt(n - 1);
    }
    void clear() {
        const std::lock_guard lock(mMutex);
        mSlots.clear();
    }

    void append(const MtVector& other) { // adds only the filled slots
        if (this == &other) {
            const std::lock_guard lock(mMutex);
            appendFilled(other);
        } else {
            const std::scoped_lock lock(mMutex, other.mMutex);
            appendFilled(other);
        }
    }

    void appendVector(const std::vector<cocos2d::Ref*>& objects) { // an object of another kind makes an empty slot
        const std::lock_guard lock(mMutex);
        mSlots.reserve(count() + static_cast<int>(objects.size()));
        for (cocos2d::Ref* object : objects) mSlots.append(dynamic_cast<T>(object));
    }

    // For callers that lock the whole list themselves.
    bool removeWithoutLock(T item) { // the number of slots stays
        const int index = mSlots.find(item);
        if (index >= 0) mSlots.emptyAt(index);
        return index >= 0;
    }
    T findByOwner(const cocos2d::Node* owner) const { // only for collision nodes
        for (T item : *this) {
            if (item->getOwner() == owner) return item;
        }
        return nullptr;
    }
    bool removeByOwner(const cocos2d::Node* owner) {
        T item = findByOwner(owner);
        return item && removeWithoutLock(item);
    }

    class Iterator {
    public:
        Iterator(const MtVector* list, int index) : mList(list), mIndex(index) { findFilled(); }
        T operator*() const { return mItem; }
        Iterator& operator++() {
            ++mIndex;
            findFilled();
            return *this;
        }
        bool operator!=(const Iterator&) const { return mItem != nullptr; }

    private:
        void findFilled() {
            mItem = nullptr;
            while (mIndex < mList->count() && !(mItem = mList->mSlots.get(mIndex))) ++mIndex;
        }
        const MtVector* mList;
        int mIndex;
        T mItem = nullptr;
    };
    Iterator begin() const { return {this, 0}; }
    Iterator end() const { return {this, count()}; }

private:
    void appendFilled(const MtVector& other) {
        const int n = other.count();
        mSlots.reserve(count() + n);
        for (int i = 0; i < n; ++i) {
            if (T item = other.mSlots.get(i)) mSlots.append(item);
        }
    }

    mutable std::mutex mMutex;
    SlotArray<T> mSlots;
};

} // namespace norv
