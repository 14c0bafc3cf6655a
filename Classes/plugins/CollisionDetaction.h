#pragma once

#include "collision/CollisionNode.h"
#include "plugins/MtVector.h"

#include <functional>
#include <mutex>
#include <string>
#include <vector>

// Finds the nodes of a layer that may touch each other: a quadtree that files every node in the smallest cell that
// holds its rectangle. Nodes in the same cell, or in a cell above or below it, are candidates. They go to the pair
// callback, which does the exact test.
//
// Cells are numbered level by level, 0 being the whole layer; the children of cell c are 4c + 1 to 4c + 4. Columns
// count from the left, rows from the bottom.
//
//     level 1     level 2 (5 to 20)
//     3 4         15 16 19 20
//     1 2         13 14 17 18
//                  7  8 11 12
//                  5  6  9 10
//
// Changes take the detector's lock, so that threads may move different nodes at the same time. Queries take no lock.
// Nodes may be changed during a query, also by its callback.
class CollisionDetaction : public cocos2d::Ref {
public:
    using PairCallback = std::function<void(CollisionNode*, CollisionNode*)>;

    ~CollisionDetaction() override;
    const std::string& getName() const { return mName; }
    void setName(const std::string& name) { mName = name; }

    // Starts afresh with cells for the layer's present size. With hookExit the detector clears itself when the layer
    // leaves the scene.
    bool init(cocos2d::Node* layer, int depth, bool hookExit, const PairCallback& callback);
    void clear();       // removes all nodes and gives the layer its exit callback back, which may be empty
    void forgetLayer(); // must be called before the layer is destroyed

    void addNode(CollisionNode* node); // the next rebuild files the node
    void removeNode(CollisionNode* node);
    void removeNodeByOwner(cocos2d::Node* owner);

    void rebuild();                           // files all nodes anew
    void rebuildForPairs();                   // rebuild(), but a single node isn't filed
    void registerNode(CollisionNode* node);   // files one node
    void updateNodeCell(CollisionNode* node); // files the node anew when it has left its cell
    const norv::MtVector<CollisionNode*>& getNodes() const { return mNodes; }

    int calcCellIndex(const CollisionNode* node) const;
    // The rectangle by which the node is filed; false when there is none.
    static bool findRect(const CollisionNode* node, cocos2d::Rect* rect);

    // Reports (other, node) for all candidates of the cell that getCellIndex() of the node names.
    void checkNode(CollisionNode* node);

    void update(); // files all nodes anew and reports every pair once

private:
    using Cell = norv::SlotArray<CollisionNode*>;

    // Functions for callers that hold the lock.
    void clearLocked();
    void emptyCells();
    void fileAll();
    void file(CollisionNode* node, int cell);
    void unfile(CollisionNode* node);
    bool isFiled(const CollisionNode* node) const;

    int cellOf(const cocos2d::Rect& rect) const;
    int cellCount() const { return static_cast<int>(mCells.size()); }

    template<class Visit>
    void visitRelatedCells(int cell, Visit visit);
    template<class Visit>
    void visitSubtree(int cell, Visit& visit);
    void checkCell(int cell, std::vector<CollisionNode*>& above);
    void hit(CollisionNode* a, CollisionNode* b) {
        if (mCallback && a && b) mCallback(a, b);
    }

    std::string mName;
    PairCallback mCallback;
    std::function<void()> mLayerExitCallback; // the layer's own callback, while the detector's takes its place
    cocos2d::Node* mLayer = nullptr;          // not retained, because the layer holds the detector
    std::vector<Cell> mCells;
    norv::MtVector<CollisionNode*> mNodes;
    cocos2d::Size mUnit; // size of the deepest cells
    int mDepth = 0;
    bool mHooksExit = false;
    std::mutex mMutex;
};
