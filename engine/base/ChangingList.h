#pragma once

#include <algorithm>
#include <utility>
#include <vector>

namespace cocos2d {

// A list of callbacks, listeners or actions that may be changed while it is walked. A removed entry is not reached any
// more, but stays in memory until the walk ends, because it may be the one that is running. An added entry is reached
// from the next walk on. Entries stand by order, and equal ones as they were added.
template<class T>
class ChangingList {
public:
    void add(T entry, int order = 0) {
        if (mWalks > 0) {
            mAdded.push_back({std::move(entry), order});
        } else {
            insert({std::move(entry), order});
        }
    }

    template<class Condition>
    T* find(Condition condition) {
        for (auto* slots : {&mSlots, &mAdded}) {
            for (Slot& slot : *slots) {
                if (!slot.removed && condition(slot.entry)) return &slot.entry;
            }
        }
        return nullptr;
    }

    template<class Function>
    void forEach(Function function) { // the function may change entries, never the list
        for (auto* slots : {&mSlots, &mAdded}) {
            for (Slot& slot : *slots) function(slot.entry);
        }
    }

    // Calls the function for each entry that meets the condition, and removes it.
    template<class Condition, class Function>
    void remove(Condition condition, Function function) {
        ++mWalks;
        for (auto* slots : {&mSlots, &mAdded}) {
            for (size_t i = 0; i < slots->size(); ++i) {
                if ((*slots)[i].removed || !condition((*slots)[i].entry)) continue;
                (*slots)[i].removed = mRemoved = true;
                function((*slots)[i].entry);
            }
        }
        endWalk();
    }
    template<class Condition>
    void remove(Condition condition) {
        remove(condition, [](T&) {});
    }

    // Sorts at once, or at the end of a walk that is under way.
    template<class Condition>
    void reorder(Condition condition, int order) {
        for (auto* slots : {&mSlots, &mAdded}) {
            for (Slot& slot : *slots) {
                if (slot.removed || slot.order == order || !condition(slot.entry)) continue;
                slot.order = order;
                mReordered = true;
            }
        }
        if (mWalks == 0) settle();
    }

    // The function says whether the entry stays.
    template<class Function>
    void walk(Function function) {
        ++mWalks;
        for (size_t i = 0; i < mSlots.size(); ++i) { // entries keep their places during a walk
            Slot& slot = mSlots[i];
            if (!slot.removed && !function(slot.entry)) slot.removed = mRemoved = true;
        }
        endWalk();
    }

private:
    struct Slot {
        T entry;
        int order;
        bool removed = false;
    };
    static bool isBefore(const Slot& a, const Slot& b) { return a.order < b.order; }

    void insert(Slot slot) {
        mSlots.insert(std::upper_bound(mSlots.begin(), mSlots.end(), slot, isBefore), std::move(slot));
    }

    void endWalk() {
        if (--mWalks == 0) settle();
    }

    void settle() {
        if (mReordered) std::stable_sort(mSlots.begin(), mSlots.end(), isBefore);
        for (Slot& slot : mAdded) insert(std::move(slot));
        mAdded.clear();
        mReordered = false;
        if (!mRemoved) return;
        mRemoved = false;
        // Removed entries are destroyed last, because what they own may change this list again.
        const auto end = std::stable_partition(mSlots.begin(), mSlots.end(), [](const Slot& s) { return !s.removed; });
        const std::vector<Slot> gone(std::make_move_iterator(end), std::make_move_iterator(mSlots.end()));
        mSlots.erase(end, mSlots.end());
    }

    std::vector<Slot> mSlots;
    std::vector<Slot> mAdded; // entries added during a walk
    int mWalks = 0;
    bool mRemoved = false; // some entries are marked as removed
    bool mReordered = false;
};

} // namespace cocos2d
