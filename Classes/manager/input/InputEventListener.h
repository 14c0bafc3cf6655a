#pragma once

namespace cocos2d {
class EventDispatcher;
class Node;
} // namespace cocos2d

// For layers that need the player's input. While the node is in the running scene, events of keyboard, mouse and
// controllers go to the input manager.
class InputEventListener {
protected:
    void registerInputListener(cocos2d::EventDispatcher* dispatcher, cocos2d::Node* node);
    void registerGamepadListener(cocos2d::EventDispatcher* dispatcher, cocos2d::Node* node);
    void registerMouseListener(cocos2d::EventDispatcher* dispatcher, cocos2d::Node* node);
    void registerKeyboardListener(cocos2d::EventDispatcher* dispatcher, cocos2d::Node* node);
};
