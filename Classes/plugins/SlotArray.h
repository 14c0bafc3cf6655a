#pragma once

#include <algorithm>
#include <atomic>
#include <memory>
#include <type_traits>
#include <vector>

namespace norv {

// Pointers in slots that keep their places: a removed one leaves an empty slot, which the next one added fills. Readers
// skip the empty ones.
//
// One thread at a time may change the array, and that is the owner's business. Any number may read meanwhile: what they
// see of a slot is its value before or after a change. So arrays that have been outgrown live on until the end.
template<class T>
class SlotArray {
    static_assert(std::is_pointer_v<T>);

public:
    SlotArray() = default;
    SlotArray(const SlotArray&) = delete;
    SlotArray& operator=(const SlotArray&) = delete;

    int count() const { return mCount.load(std::memory_order_acquire); } // empty slots included
    T get(int index) const { return slot(index).load(std::memory_order_acquire); }

    int find(T item) const { // -1 when missing
        for (int i = 0, n = count(); i < n; ++i) {
            if (get(i) == item) return i;
        }
        return -1;
    }

    int add(T item) { // into the first empty slot, else at the end; the place where it stands now
        for (const int n = count(); mEmptySlots > 0 && mSearchFrom < n; ++mSearchFrom) {
            if (get(mSearchFrom)) continue;
            set(mSearchFrom, item);
            --mEmptySlots;
            return mSearchFrom++;
        }
        append(item);
        return count() - 1;
    }

    void append(T item) { // at the end; null makes an empty slot
        const int n = count();
        reserve(n + 1);
        set(n, item);
        if (!item) noteEmpty(n);
        mCount.store(n + 1, std::memory_order_release);
    }

    void emptyAt(int index) {
        if (get(index)) noteEmpty(index);
        set(index, nullptr);
    }

    void removeAt(int index) { // gives up the slot when it is the last one
        emptyAt(index);
        if (index < count() - 1) return;
        mCount.store(index, std::memory_order_release);
        --mEmptySlots;
    }

    void clear() {
        for (int i = 0, n = count(); i < n; ++i) set(i, nullptr);
        mCount.store(0, std::memory_order_release);
        mEmptySlots = mSearchFrom = 0;
    }

    void reserve(int count) {
        if (count <= mCapacity) return;
        const int capacity = std::max({count, 2 * mCapacity, 16});
        auto grown = std::make_unique<T[]>(capacity);
        for (int i = 0, n = this->count(); i < n; ++i) grown[i] = get(i);
        mItems.store(grown.get(), std::memory_order_release);
        mArrays.push_back(std::move(grown));
        mCapacity = capacity;
    }

private:
    std::atomic_ref<T> slot(int index) const {
        return std::atomic_ref<T>(mItems.load(std::memory_order_acquire)[index]);
    }
    void noteEmpty(int index) {
        ++mEmptySlots;
        mSearchFrom = std::min(mSearchFrom, index);
    }
    void set(int index, T item) { slot(index).store(item, std::memory_order_release); }

    std::atomic<T*> mItems = nullptr;
    std::atomic<int> mCount = 0;
    int mCapacity = 0;
    int mEmptySlots = 0;
    int mSearchFrom = 0;                       // no slot before this one is empty
    std::vector<std::unique_ptr<T[]>> mArrays; // the last one is in use
};

} // namespace norv
