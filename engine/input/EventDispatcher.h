#pragma once

#include "base/ChangingList.h"
#include "base/Ref.h"

namespace cocos2d {

class Node;
struct EventController;
struct EventKeyboard;
struct EventMouse;

// Base of the objects that hold the callbacks for one kind of event.
class EventListener : public Ref {};

// Hands events to the listeners of their kind, in the order in which these were added. A listener belongs to a node: it
// gets events while the node runs, and is removed by the node's clean-up. No listener can keep an event from the
// others.
class EventDispatcher {
public:
    void addEventListenerWithSceneGraphPriority(EventListener* listener, Node* node);
    void removeEventListenersForTarget(const Node* node);

    void dispatch(const EventKeyboard& event);
    void dispatch(const EventMouse& event);
    void dispatch(const EventController& event);

    // Calls the function with every listener of this kind whose node runs. The function may add and remove listeners.
    template<class Listener, class Function>
    void forEachListener(Function function) {
        mEntries.walk([&](const Entry& entry) {
            auto* listener = dynamic_cast<Listener*>(entry.listener.get());
            if (listener && isHearing(entry)) function(*listener);
            return true;
        });
    }

private:
    struct Entry {
        RefPtr<EventListener> listener;
        const Node* node;
    };
    static bool isHearing(const Entry& entry);

    ChangingList<Entry> mEntries;
};

} // namespace cocos2d
