#include "plugins/CollisionDetaction.h"

#include "graph/Node.h"

#include <cmath>
#include <limits>

using namespace cocos2d;

namespace {

int cellsAbove(int level) { return ((1 << 2 * level) - 1) / 3; } // also the first cell of that level

// Bits of the column stand in the even places, bits of the row in the odd ones. Without its two lowest bits, a code is
// that of the parent cell.
unsigned int interleave(unsigned int column, unsigned int row) {
    const auto spread = [](unsigned int bits) {
        bits &= 0xffff;
        bits = (bits | bits << 8) & 0x00ff00ff;
        bits = (bits | bits << 4) & 0x0f0f0f0f;
        bits = (bits | bits << 2) & 0x33333333;
        return (bits | bits << 1) & 0x55555555;
    };
    return spread(column) | spread(row) << 1;
}

} // namespace

// --- life ---

CollisionDetaction::~CollisionDetaction() {
    if (mHooksExit) clearLocked(); // without a hooked exit, the layer may be gone and needs no clearing
}

bool CollisionDetaction::init(Node* layer, int depth, bool hookExit, const PairCallback& callback) {
    const std::lock_guard lock(mMutex);
    clearLocked();
    mCallback = callback;
    mLayer = layer;
    mDepth = depth;
    const float cellsInARow = static_cast<float>(1 << depth);
    mUnit = {layer->getContentSize().width / cellsInARow, layer->getContentSize().height / cellsInARow};
    mCells = std::vector<Cell>(cellsAbove(depth + 1));
    emptyCells();
    mHooksExit = hookExit;
    if (hookExit) {
        mLayerExitCallback = layer->getOnExitTransitionDidStartCallback();
        layer->setOnExitTransitionDidStartCallback([this] {
            if (const auto callback = mLayerExitCallback) callback();
            clearLocked();
        });
    }
    return true;
}

void CollisionDetaction::clear() {
    const std::lock_guard lock(mMutex);
    clearLocked();
}

void CollisionDetaction::clearLocked() {
    mCells.clear();
    mNodes.clear();
    mCallback = nullptr;
    mHooksExit = false;
    if (mLayer) mLayer->setOnExitTransitionDidStartCallback(std::exchange(mLayerExitCallback, nullptr));
}

void CollisionDetaction::forgetLayer() {
    const std::lock_guard lock(mMutex);
    mLayer = nullptr;
    mHooksExit = false;
}

// --- nodes ---

void CollisionDetaction::addNode(CollisionNode* node) {
    const std::lock_guard lock(mMutex);
    if (!mCells.empty()) mNodes.push_back(node);
}

void CollisionDetaction::removeNode(CollisionNode* node) {
    const std::lock_guard lock(mMutex);
    mNodes.removeWithoutLock(node);
    unfile(node); // at once, because the node may be destroyed before the next rebuild
}

void CollisionDetaction::removeNodeByOwner(Node* owner) {
    if (CollisionNode* node = mNodes.findByOwner(owner)) removeNode(node);
}

void CollisionDetaction::rebuild() {
    const std::lock_guard lock(mMutex);
    emptyCells();
    fileAll();
}

void CollisionDetaction::rebuildForPairs() {
    const std::lock_guard lock(mMutex);
    emptyCells();
    if (mNodes.count() >= 2) fileAll();
}

void CollisionDetaction::registerNode(CollisionNode* node) {
    const std::lock_guard lock(mMutex);
    if (mCells.empty()) return;
    unfile(node);
    file(node, calcCellIndex(node));
}

void CollisionDetaction::updateNodeCell(CollisionNode* node) {
    if (mCells.empty()) return;
    const int cell = calcCellIndex(node);
    if (cell == node->mCellIndex && isFiled(node)) return;
    const std::lock_guard lock(mMutex);
    unfile(node);
    file(node, cell);
}

void CollisionDetaction::emptyCells() {
    for (Cell& cell : mCells) cell.clear();
}

void CollisionDetaction::fileAll() {
    if (mCells.empty()) return;
    for (CollisionNode* node : mNodes) {
        if (!isFiled(node)) file(node, calcCellIndex(node)); // a node may be listed twice
    }
}

void CollisionDetaction::file(CollisionNode* node, int cell) {
    node->mCellIndex = node->mFiledCell = cell;
    node->mFiledSlot = mCells[cell].add(node);
}

void CollisionDetaction::unfile(CollisionNode* node) {
    if (isFiled(node)) mCells[node->mFiledCell].removeAt(node->mFiledSlot);
}

// The cell that the node remembers may be older than the cells.
bool CollisionDetaction::isFiled(const CollisionNode* node) const {
    if (node->mFiledCell < 0 || node->mFiledCell >= cellCount()) return false;
    const Cell& nodes = mCells[node->mFiledCell];
    return node->mFiledSlot < nodes.count() && nodes.get(node->mFiledSlot) == node;
}

// --- places ---

int CollisionDetaction::calcCellIndex(const CollisionNode* node) const {
    Rect rect;
    // A node without rectangle stays in the last cell of the tree.
    return findRect(node, &rect) ? cellOf(rect) : cellCount() - 1;
}

bool CollisionDetaction::findRect(const CollisionNode* node, Rect* rect) {
    CollidingObject* object = node->getObject();
    switch (node->getType()) {
    case CollisionNode::wallSweep:
        if (!object || !object->getWallWay(rect)) *rect = {};
        return true;
    case CollisionNode::wallAreas:
    case CollisionNode::hitAreas:
    case CollisionNode::attackAreas:
        return object && object->getCollisionRect(node->getType(), rect);
    case CollisionNode::portal: { // three times as large as the portal, so that approaching objects are candidates
        if (!node->getPortal()) return false;
        const Size size = node->getOwner()->getContentSize();
        *rect = {node->getOwner()->getPosition() - Vec2(size.width, size.height), size * 3};
        return true;
    }
    case CollisionNode::position:
        if (object) *rect = {object->getCollisionPosition(), {}};
        return object;
    }
    return false;
}

// The smallest cell that holds the rectangle and half as much again on each side. A rectangle that reaches beyond the
// layer's border belongs to the whole layer.
int CollisionDetaction::cellOf(const Rect& rect) const {
    const Vec2 center = rect.origin + Vec2(rect.size.width, rect.size.height) * 0.5f;
    const float width = std::abs(rect.size.width), height = std::abs(rect.size.height); // negative for mirrored objects
    const float left = center.x - width, right = center.x + width;
    const float bottom = center.y - height, top = center.y + height;
    const Size layer = mLayer ? mLayer->getContentSize() : Size();
    if (!(left >= 0 && bottom >= 0 && right < layer.width && top < layer.height)) return 0;
    if (!(mUnit.width > 0 && mUnit.height > 0)) return 0; // the layer had no size when the cells were made

    const auto codeOf = [this](float x, float y) {
        return interleave(static_cast<unsigned int>(x / mUnit.width), static_cast<unsigned int>(y / mUnit.height));
    };
    const unsigned int code = codeOf(right, bottom);
    const unsigned int difference = code ^ codeOf(left, top);
    int levelsUp = mDepth;
    while (levelsUp > 0 && !(difference >> 2 * (levelsUp - 1) & 3)) --levelsUp;
    const int cell = cellsAbove(mDepth - levelsUp) + static_cast<int>(code >> 2 * levelsUp);
    return cell < cellCount() ? cell : 0;
}

// --- queries ---

template<class Visit>
void CollisionDetaction::visitSubtree(int cell, Visit& visit) {
    visit(mCells[cell]);
    const int firstChild = 4 * cell + 1;
    if (firstChild >= cellCount()) return;
    for (int child = firstChild; child < firstChild + 4; ++child) visitSubtree(child, visit);
}

template<class Visit>
void CollisionDetaction::visitRelatedCells(int cell, Visit visit) {
    if (cell < 0 || cell >= cellCount()) return;
    visitSubtree(cell, visit);
    while (cell > 0) {
        cell = (cell - 1) / 4;
        visit(mCells[cell]);
    }
}

void CollisionDetaction::checkNode(CollisionNode* node) {
    visitRelatedCells(node->mCellIndex, [this, node](const Cell& cell) {
        for (int i = 0; i < cell.count(); ++i) {
            CollisionNode* other = cell.get(i);
            if (other && other != node) hit(other, node);
        }
    });
}

void CollisionDetaction::update() {
    rebuildForPairs();
    std::vector<CollisionNode*> above;
    if (!mCells.empty()) checkCell(0, above);
}

// Reports the pairs within the cell and between it and the cells above it, then does the same for its children.
void CollisionDetaction::checkCell(int cell, std::vector<CollisionNode*>& above) {
    const Cell& nodes = mCells[cell];
    const size_t aboveCount = above.size();
    for (int i = 0; i < nodes.count(); ++i) {
        for (int j = i + 1; j < nodes.count(); ++j) hit(nodes.get(i), nodes.get(j));
    }
    for (int i = 0; i < nodes.count(); ++i) {
        for (size_t j = 0; j < aboveCount; ++j) hit(nodes.get(i), above[j]);
    }
    for (int i = 0; i < nodes.count(); ++i) above.push_back(nodes.get(i));
    for (int child = 4 * cell + 1; child <= 4 * cell + 4 && child < cellCount(); ++child) checkCell(child, above);
    above.resize(aboveCount);
}
