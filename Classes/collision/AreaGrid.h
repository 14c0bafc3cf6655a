#pragma once

#include "base/Rect.h"
#include "Lib/geometry/Box.h"

#include <algorithm>
#include <cmath>
#include <utility>
#include <vector>

// Finds the areas of a layer that touch a box. The grid is filled anew every frame. It has several levels of square
// cells, each level with larger ones. An area belongs to the first level whose cells are as large as itself, and stands
// in the cell of its lower left corner. A search therefore begins as far left and below the box as the largest area of
// the level reaches.
//
// Results come in the order of the cells, so they depend only on the areas and on the order in which these were added.
template<class Item>
class AreaGrid {
public:
    struct Entry {
        norv::Box area;
        unsigned int groups; // a set of bits
        int cell;
        Item item;
    };

    void clear(cocos2d::Size layer) {
        constexpr float smallestCell = 64, mostCells = 4096;
        float size = std::max(smallestCell, std::sqrt(layer.width * layer.height / mostCells));
        int cells = 0;
        for (Level& level : mLevels) {
            const bool isLast = &level == &mLevels[levelCount - 1]; // a single cell for all larger areas
            level = {.size = size, .perUnit = isLast ? 0 : 1 / size, .firstCell = cells};
            level.lastColumn = std::floor(layer.width * level.perUnit);
            level.lastRow = std::floor(layer.height * level.perUnit);
            level.columns = static_cast<int>(level.lastColumn) + 1;
            cells += level.columns * (static_cast<int>(level.lastRow) + 1);
            size *= 4;
        }
        mStarts.assign(cells + 1, 0);
        mAdded.clear();
        mLate.clear();
    }

    void add(const norv::Box& area, unsigned int groups, const Item& item) {
        const float extent = std::max(area.width(), area.height());
        Level* level = mLevels;
        while (level < &mLevels[levelCount - 1] && !(extent <= level->size)) ++level;
        level->largest = std::max(level->largest, extent);
        level->isEmpty = false;
        const int cell = level->firstCell + level->rowOf(area.bottom) * level->columns + level->columnOf(area.left);
        ++mStarts[cell];
        mAdded.push_back({area, groups, cell, item});
    }

    void sort() { // called when all areas have been added
        int start = 0;
        for (int& cell : mStarts) start += std::exchange(cell, start);
        if (mSorted.size() < mAdded.size()) mSorted.resize(mAdded.size());
        for (const Entry& entry : mAdded) mSorted[mStarts[entry.cell]++] = entry;
        // Each start has moved to the end of its cell, which is the start of the next one.
        std::copy_backward(mStarts.begin(), mStarts.end() - 1, mStarts.end());
        mStarts[0] = 0;
    }

    // For areas added after sort(). An item may be added twice and is then found twice.
    void addLate(const norv::Box& area, unsigned int groups, const Item& item) {
        mLate.push_back({area, groups, 0, item});
    }

    // Calls the function for the entries of a set of groups whose areas touch the box.
    template<class Function>
    void find(const norv::Box& box, unsigned int groups, Function function) const {
        const auto isMeant = [&](const Entry& entry) { // without branches: most entries aren't
            const norv::Box& area = entry.area;
            return (area.left <= box.right) & (area.right >= box.left) & (area.bottom <= box.top) &
                   (area.top >= box.bottom) & ((entry.groups & groups) != 0);
        };
        for (const Level& level : mLevels) {
            if (level.isEmpty) continue;
            const int left = level.columnOf(box.left - level.largest), right = level.columnOf(box.right);
            if (left > right) continue; // so far away that the area's size is lost in rounding, or not a number
            const int top = level.rowOf(box.top);
            for (int row = level.rowOf(box.bottom - level.largest); row <= top; ++row) {
                const int* starts = &mStarts[level.firstCell + row * level.columns];
                const Entry* end = mSorted.data() + starts[right + 1];
                for (const Entry* entry = mSorted.data() + starts[left]; entry != end; ++entry) {
                    if (isMeant(*entry)) function(*entry);
                }
            }
        }
        // By index, because the function may move objects, which adds entries.
        for (size_t i = 0; i < mLate.size(); ++i) {
            if (isMeant(mLate[i])) function(Entry(mLate[i]));
        }
    }

private:
    struct Level {
        float size = 0; // of a cell
        float perUnit = 0;
        float largest = 0; // of the largest area
        int columns = 0;
        float lastColumn = 0;
        float lastRow = 0;
        int firstCell = 0;
        bool isEmpty = true;

        // An area outside the layer belongs to the cells at the layer's border.
        int columnOf(float x) const { return place(x, lastColumn); }
        int rowOf(float y) const { return place(y, lastRow); }
        int place(float distance, float last) const { // not-a-number belongs to the first cell
            return static_cast<int>(std::min(std::max(0.0f, distance * perUnit), last));
        }
    };
    static constexpr int levelCount = 4;

    Level mLevels[levelCount];
    std::vector<Entry> mAdded;
    std::vector<Entry> mSorted; // ordered by cell; entries behind the last cell are left from earlier frames
    // Start of each cell in the sorted list, and the end of the last; before sort(), the number of entries in each
    // cell.
    std::vector<int> mStarts;
    std::vector<Entry> mLate;
};
