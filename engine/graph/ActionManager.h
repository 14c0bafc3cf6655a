#pragma once

#include "base/ChangingList.h"
#include "graph/Action.h"

namespace cocos2d {

// The running actions of all nodes. Every change is legal while an action runs: what is stopped does nothing any more,
// what is added takes its first step in the next turn. Nodes are not retained; they take their actions along.
class ActionManager {
public:
    void addAction(FiniteTimeAction* action, Node* target, bool paused);
    void removeAllActions(const Node* target);
    void pauseTarget(const Node* target) { setPaused(target, true); }
    void resumeTarget(const Node* target) { setPaused(target, false); }

    void update(float dt); // by the director

private:
    struct Entry {
        RefPtr<FiniteTimeAction> action;
        Node* target;
        int order; // targets stand in the order in which they got their first action
        bool paused;
    };
    void setPaused(const Node* target, bool paused);

    ChangingList<Entry> mEntries;
    int mLastOrder = 0;
};

} // namespace cocos2d
