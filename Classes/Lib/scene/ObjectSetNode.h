#pragma once

#include "graph/Node.h"

#include <vector>

namespace norv {

class Object;

// Holds the objects of a layer and draws them by display priority, back to front; then by the priority of their
// placement, by local z-order and by arrival. Objects that are fixed to others stand directly behind or in front of
// them. Local z-orders themselves stay as they are, since connected objects compare them.
class ObjectSetNode : public cocos2d::Node {
public:
    static ObjectSetNode* create() { return cocos2d::autoreleaseIf(true, new ObjectSetNode); }
    void sortObjects();                         // once a frame
    void setOrderChanged() { mIsStale = true; } // objects have been fixed to others or released
    void visit(cocos2d::Renderer* renderer, const cocos2d::Mat4& parentTransform, uint32_t parentFlags) override;
    const std::vector<cocos2d::Node*>& getDrawingOrder() {
        if (mIsStale || !mAdded.empty() || !mRemoved.empty()) sortObjects();
        return mDrawingOrder;
    }

protected:
    void childrenChanged() override { mIsStale = true; }
    void childAdded(cocos2d::Node* child) override { mAdded.push_back(child); }
    void childRemoved(cocos2d::Node* child) override;

private:
    struct Entry {
        cocos2d::Node* node; // a child
        Object* object;      // the same child when it is an object, else null
        double priority;
        int placementPriority;
        int localZ;
        unsigned int arrival;
        bool operator<(const Entry& other) const;
    };
    Entry createEntry(cocos2d::Node* child);
    bool takeChanges();
    void placeConnectedObjects();

    std::vector<Entry> mEntries; // sorted
    std::vector<Entry> mSpareEntries;
    std::vector<cocos2d::Node*> mAdded, mRemoved; // children since the last sorting
    std::vector<cocos2d::Node*> mDrawingOrder;
    unsigned int mArrivals = 0;
    bool mIsStale = false;             // all children have to be read anew
    bool mHasFixedObjects = false;     // perhaps some objects are fixed to others
    unsigned int mPriorityChanges = 0; // the count of changes that has been taken in
};

} // namespace norv
