#pragma once

#include "base/Ref.h"

#include <vector>

namespace cocos2d {

class Node;
struct EventController;
struct EventKeyboard;
struct EventMouse;

// Base of the objects that hold the callbacks for one kind of event.
class EventListener : public Ref {};

// Hands events to the listeners of their kind, in the order in which these were added. A listener belongs to a node:
// it hears events while the node runs, and goes with the node's clean-up. None can keep an event from the others.
class EventDispatcher {
public:
    void addEventListenerWithSceneGraphPriority(EventListener* listener, Node* node);
    void removeEventListener(EventListener* listener);
    void removeEventListenersForTarget(const Node* node);

    void dispatch(const EventKeyboard& event);
    void dispatch(const EventMouse& event);
    void dispatch(const EventController& event);

    // Calls the function with every listener of this kind. Listeners may be added and removed meanwhile: those added
    // don't hear this event any more.
    template<class Listener, class Function>
    void forEachListener(Function function) {
        ++mWalks;
        for (size_t i = 0, count = mEntries.size(); i < count; ++i) {
            if (RefPtr<Listener> listener = dynamic_cast<Listener*>(hearing(mEntries[i]))) function(*listener);
        }
        --mWalks;
    }

private:
    struct Entry {
        RefPtr<EventListener> listener; // null once removed
        const Node* node;
    };
    static EventListener* hearing(const Entry& entry); // null when the entry is removed or its node rests
    void dropRemoved();

    std::vector<Entry> mEntries;
    int mWalks = 0;
};

} // namespace cocos2d
