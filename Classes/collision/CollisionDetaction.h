#pragma once

#include "collision/CollisionNode.h"
#include "Lib/MtVector.h"

#include <functional>
#include <mutex>
#include <string>
#include <vector>

// Finds the nodes of a layer that may touch each other: a quadtree that files every node in the smallest cell that
// holds its rectangle. What lies in the same cell, above it or below it is a candidate and goes to the pair callback;
// the callback does the exact test.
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
// Changes take the detector's lock, so that threads may move different nodes at the same time. Queries take none: they
// bear changes meanwhile, and their callbacks may make some.
class CollisionDetaction : public cocos2d::Ref {
public:
    using PairCallback = std::function<void(CollisionNode*, CollisionNode*)>;

    ~CollisionDetaction() override;
    const std::string& getName() const { return mName; }
    void setName(const std::string& name) { mName = name; }

    // Starts afresh with cells for the layer's present size. With hookExit the detector clears itself when the layer
    // leaves the scene.
    bool init(cocos2d::Node* layer, int depth, bool hookExit, const PairCallback& callback);
    void clear();       // forgets everything and gives the layer its exit callback back, which may be an empty one
    void forgetLayer(); // whoever destroys the layer calls this before

    void addNode(CollisionNode* node); // filed by the next rebuild
    void removeNode(CollisionNode* node);
    void removeNodeByOwner(cocos2d::Node* owner);

    void rebuild();                         // files all nodes anew
    void rebuildForPairs();                 // the same, but leaves a lone node out
    void registerNode(CollisionNode* node); // files one
    // Files it anew when it has left its cell. Gives the rectangle that it takes up in this frame.
    cocos2d::Rect updateNodeCell(CollisionNode* node);

    int calcCellIndex(const CollisionNode* node) const;
    int calcCellIndex(const cocos2d::Rect& rect) const;

    // Reports (other, node) for all candidates of the cell that the node names.
    void checkNode(CollisionNode* node);

    // Reports (other, node) for the candidates of a rectangle, except those whose own, as they were last looked at, lie
    // farther away than the margin. Where the callback would refuse these anyway it is many times faster. Main thread
    // only. Who asks several detectors of a layer may calculate the rectangle's cell once for all.
    void checkRect(int cell, const cocos2d::Rect& rect, cocos2d::Size margin, CollisionNode* node);
    void checkRect(const cocos2d::Rect& rect, cocos2d::Size margin, CollisionNode* node) {
        checkRect(calcCellIndex(rect), rect, margin, node);
    }

    void update(); // files all nodes anew and reports every pair once

private:
    // (left, bottom, -right, -top). Two rectangles overlap when no side of one exceeds that of the other mirrored. The
    // four are compared at once: this is the innermost loop of the search.
    struct Bounds {
        using Sides = float __attribute__((vector_size(16)));
        using Halves = int64_t __attribute__((vector_size(16)));
        Sides sides;
        bool overlaps(const Bounds& mirrored) const {
            const auto within = reinterpret_cast<Halves>(sides <= mirrored.sides);
            return (within[0] & within[1]) == -1;
        }
    };
    static const Bounds nowhere;
    struct Cell {
        norv::SlotArray<CollisionNode*> nodes;
        std::vector<Bounds> areas; // of the node in the same slot
        Bounds allAreas;           // together
        void setArea(int slot, const Bounds& area);
        int findArea(int from, const Bounds& reach) const; // the next slot that may hold one, else the count
    };
    struct Place {
        int cell;
        cocos2d::Rect rect;
        bool hasRect;
    };

    // For callers that hold the lock.
    void clearLocked();
    void emptyCells();
    void fileAll();
    void file(CollisionNode* node, const Place& place);
    void unfile(CollisionNode* node);
    bool isFiled(const CollisionNode* node) const;

    Place locate(const CollisionNode* node) const;
    static bool findRect(const CollisionNode* node, cocos2d::Rect* rect);
    static Bounds boundsOf(const Place& place);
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
    std::function<void()> mLayerExitCallback; // the layer's own, while the detector hooks it
    cocos2d::Node* mLayer = nullptr;          // holds the detector, not the other way round
    std::vector<Cell> mCells;
    norv::MtVector<CollisionNode*> mNodes;
    cocos2d::Size mUnit; // of a deepest cell
    int mDepth = 0;
    bool mHooksExit = false;
    std::mutex mMutex;
};
