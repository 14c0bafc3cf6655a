#pragma once

namespace cocos2d {

class Node;

// The script object of a node. The script bindings make and own it.
class ScriptProxy {
public:
    virtual void nodeGone() = 0; // called last, while the node is being destroyed

protected:
    ~ScriptProxy() = default;
};

} // namespace cocos2d
