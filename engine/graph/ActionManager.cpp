#include "graph/ActionManager.h"

#include "graph/Node.h"

namespace cocos2d {

void ActionManager::addAction(FiniteTimeAction* action, Node* target, bool paused) {
    const Entry* earlier = mEntries.find([&](const Entry& entry) { return entry.target == target; });
    const int order = earlier ? earlier->order : ++mLastOrder;
    mEntries.add({action, target, order, paused}, order);
    action->startWithTarget(target);
}

void ActionManager::removeAllActions(const Node* target) {
    // A running list of steps notices by its missing target that it was stopped.
    mEntries.remove([&](const Entry& entry) { return entry.target == target; },
                    [](const Entry& entry) { entry.action->stop(); });
}

void ActionManager::setPaused(const Node* target, bool paused) {
    mEntries.forEach([&](Entry& entry) {
        if (entry.target == target) entry.paused = paused;
    });
}

void ActionManager::update(float dt) {
    mEntries.walk([dt](Entry& entry) {
        if (entry.paused) return true;
        const RefPtr<Node> target(entry.target); // retained, because its action may take it out of the tree
        entry.action->step(dt);
        if (!entry.action->getTarget() || !entry.action->isDone()) return true;
        entry.action->stop();
        return false;
    });
}

} // namespace cocos2d
