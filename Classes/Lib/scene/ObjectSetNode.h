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
    void setOrderChanged() { mChanged = true; } // for another reason than a display priority
    void visit(cocos2d::Renderer* renderer, const cocos2d::Mat4& parentTransform, uint32_t parentFlags) override;
    const std::vector<cocos2d::RefPtr<cocos2d::Node>>& getDrawingOrder() const { return mDrawingOrder; }

protected:
    void childrenChanged() override { mChanged = true; }

private:
    struct Entry {
        cocos2d::Node* node; // a child
        Object* object;      // the same, when it is one
        double priority;
        int placementPriority;
        int localZ;
        int arrival;
        bool operator<(const Entry& other) const;
    };
    void readEntries();
    void placeConnectedObjects();

    std::vector<Entry> mEntries;
    std::vector<cocos2d::RefPtr<cocos2d::Node>> mDrawingOrder;
    bool mChanged = false;
    unsigned int mPriorityChanges = 0; // that have been taken in
};

} // namespace norv
