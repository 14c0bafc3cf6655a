#pragma once

namespace cocos2d {
class EventDispatcher;
class Node;
} // namespace cocos2d

// For layers during which the player can press keys: what keyboard, mouse and controllers report goes to the input
// manager while the node is in the running scene.
class InputEventListener {
protected:
    void registerInputListener(cocos2d::EventDispatcher* dispatcher, cocos2d::Node* node);
    void registerGamepadListener(cocos2d::EventDispatcher* dispatcher, cocos2d::Node* node);
    void registerMouseListener(cocos2d::EventDispatcher* dispatcher, cocos2d::Node* node);
    void registerKeyboardListener(cocos2d::EventDispatcher* dispatcher, cocos2d::Node* node);
};
