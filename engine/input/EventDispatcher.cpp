#include "input/EventDispatcher.h"

#include "graph/Node.h"
#include "input/Events.h"

namespace cocos2d {

void EventDispatcher::addEventListenerWithSceneGraphPriority(EventListener* listener, Node* node) {
    mEntries.add({listener, node});
}

void EventDispatcher::removeEventListenersForTarget(const Node* node) {
    mEntries.remove([&](const Entry& entry) { return entry.node == node; });
}

bool EventDispatcher::isHearing(const Entry& entry) { return entry.node->isRunning(); }

namespace {
template<class Callback, class... Arguments>
void call(const Callback& callback, Arguments... arguments) {
    if (callback) callback(arguments...);
}
} // namespace

void EventDispatcher::dispatch(const EventKeyboard& event) {
    forEachListener<EventListenerKeyboard>([&](EventListenerKeyboard& listener) {
        switch (event.type) {
        case EventKeyboard::Type::Pressed:
            call(listener.onKeyPressed, event.code);
            call(listener.onRawKeyPressed, event.code, event.scanCode);
            break;
        case EventKeyboard::Type::Released:
            call(listener.onKeyReleased, event.code);
            call(listener.onRawKeyReleased, event.code, event.scanCode);
            break;
        case EventKeyboard::Type::Repeated:
            call(listener.onRawKeyRepeated, event.code, event.scanCode);
            break;
        case EventKeyboard::Type::Character:
            call(listener.onCharacterInput, event.code);
            break;
        }
    });
}

void EventDispatcher::dispatch(const EventMouse& event) {
    forEachListener<EventListenerMouse>([&](EventListenerMouse& listener) {
        switch (event.type) {
        case EventMouse::Type::Down:
            call(listener.onMouseDown, event);
            break;
        case EventMouse::Type::Up:
            call(listener.onMouseUp, event);
            break;
        case EventMouse::Type::Move:
            call(listener.onMouseMove, event);
            break;
        case EventMouse::Type::Scroll:
            call(listener.onMouseScroll, event);
            break;
        }
    });
}

void EventDispatcher::dispatch(const EventController& event) {
    forEachListener<EventListenerController>([&](EventListenerController& listener) {
        switch (event.type) {
        case EventController::Type::Connected:
            call(listener.onConnected, event.controller);
            break;
        case EventController::Type::Disconnected:
            call(listener.onDisconnected, event.controller);
            break;
        case EventController::Type::ButtonDown:
            call(listener.onButtonDown, event.controller, event.code);
            break;
        case EventController::Type::ButtonUp:
            call(listener.onButtonUp, event.controller, event.code);
            break;
        case EventController::Type::Axis:
            call(listener.onAxis, event.controller, event.code);
            break;
        }
    });
}

} // namespace cocos2d
