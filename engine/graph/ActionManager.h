#pragma once

#include "base/ChangingList.h"
#include "graph/Action.h"

namespace cocos2d {

// The running actions of all nodes. Actions may be added and stopped while others run: a stopped action does nothing
// any more, an added one takes its first step in the next turn. Nodes are not retained; their actions end with them.
class ActionManager {
public:
    void addAction(FiniteTimeAction* action, Node* target, bool paused);
    void removeAllActions(const Node* target);
    void pauseTarget(const Node* target) { setPaused(target, true); }
    void resumeTarget(const Node* target) { setPaused(target, false); }

    void update(float dt); // called by the director

private:
    struct Entry {
        RefPtr<FiniteTimeAction> action;
        Node* target;
        int order; // nodes stand in the order in which they got their first action
        bool paused;
    };
    void setPaused(const Node* target, bool paused);

    ChangingList<Entry> mEntries;
    int mLastOrder = 0;
};

} // namespace cocos2d
