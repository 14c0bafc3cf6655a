#pragma once

#include "base/Rect.h"

#include <vector>

class CollisionNode;

// Finds the areas near a rectangle among those of a whole layer, which is filled in anew every frame. Square cells; an
// area stands in the cell of its lower left corner, and a search looks as many cells farther as the widest one needs.
// The few that are larger than a cell stand apart.
//
// What it finds comes in the order of the cells, so it depends on nothing but the areas.
class AreaGrid {
public:
    void clear(cocos2d::Size layer);
    void add(const cocos2d::Rect& area, int group, CollisionNode* node);
    void sort();                                                             // when all have been added
    void addLate(const cocos2d::Rect& area, int group, CollisionNode* node); // again, perhaps: both are found

    // Calls the function for the nodes of a set of groups whose areas touch the rectangle.
    template<class Function>
    void find(const cocos2d::Rect& rect, unsigned int groups, Function function) const {
        const Entry reach{rect.getMinX(), rect.getMinY(), rect.getMaxX(), rect.getMaxY(), groups, 0, nullptr};
        // By place: the function may make others move, which adds some.
        for (size_t i = 0; i < mLarge.size(); ++i) {
            if (mLarge[i].meets(reach)) function(mLarge[i].node);
        }
        const int left = columnOf(reach.left - mCellSize), right = columnOf(reach.right);
        const int top = rowOf(reach.top);
        for (int row = rowOf(reach.bottom - mCellSize); row <= top; ++row) {
            const int end = mStarts[row * mColumns + right + 1];
            for (int i = mStarts[row * mColumns + left]; i < end; ++i) {
                if (mSorted[i].meets(reach)) function(mSorted[i].node);
            }
        }
    }

private:
    struct Entry {
        float left, bottom, right, top;
        unsigned int groups; // a set
        int cell;
        CollisionNode* node;
        bool meets(const Entry& other) const { // without branches: most don't
            return (left <= other.right) & (right >= other.left) & (bottom <= other.top) & (top >= other.bottom) &
                   ((groups & other.groups) != 0);
        }
    };
    // What lies outside the layer counts for the cells at its border.
    int columnOf(float x) const { return place(x, mColumns); }
    int rowOf(float y) const { return place(y, mRows); }
    int place(float distance, int count) const {
        const float cell = distance * mCellsPerUnit;
        return cell > 0 ? cell < static_cast<float>(count) ? static_cast<int>(cell) : count - 1 : 0;
    }

    float mCellSize = 0;
    float mCellsPerUnit = 0;
    int mColumns = 0;
    int mRows = 0;
    std::vector<Entry> mAdded;
    std::vector<Entry> mSorted; // by cell
    std::vector<Entry> mLarge;
    std::vector<int> mStarts; // of each cell in the sorted list, and its end
};
