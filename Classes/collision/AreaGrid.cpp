#include "collision/AreaGrid.h"

#include <algorithm>
#include <cmath>
#include <utility>

using namespace cocos2d;

void AreaGrid::clear(Size layer) {
    constexpr float smallestCell = 128, mostCells = 4096;
    mCellSize = std::max(smallestCell, std::sqrt(layer.width * layer.height / mostCells));
    mCellsPerUnit = 1 / mCellSize;
    mColumns = static_cast<int>(layer.width * mCellsPerUnit) + 1;
    mRows = static_cast<int>(layer.height * mCellsPerUnit) + 1;
    mAdded.clear();
    mLarge.clear();
}

void AreaGrid::add(const Rect& area, int group, CollisionNode* node) {
    if (!(area.size.width <= mCellSize && area.size.height <= mCellSize)) return addLate(area, group, node);
    const int cell = rowOf(area.getMinY()) * mColumns + columnOf(area.getMinX());
    mAdded.push_back({area.getMinX(), area.getMinY(), area.getMaxX(), area.getMaxY(), 1u << (group & 31), cell, node});
}

void AreaGrid::addLate(const Rect& area, int group, CollisionNode* node) {
    mLarge.push_back({area.getMinX(), area.getMinY(), area.getMaxX(), area.getMaxY(), 1u << (group & 31), 0, node});
}

void AreaGrid::sort() {
    mStarts.assign(static_cast<size_t>(mColumns) * mRows + 1, 0);
    for (const Entry& entry : mAdded) ++mStarts[entry.cell];
    int start = 0;
    for (int& cell : mStarts) start += std::exchange(cell, start);
    mSorted.resize(mAdded.size());
    for (const Entry& entry : mAdded) mSorted[mStarts[entry.cell]++] = entry;
    // Each start has moved to the end of its cell, which is the start of the next one.
    std::copy_backward(mStarts.begin(), mStarts.end() - 1, mStarts.end());
    mStarts[0] = 0;
}
