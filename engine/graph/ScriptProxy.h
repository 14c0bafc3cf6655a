#pragma once

namespace cocos2d {

class Node;

// The script object of a node, made and owned by the script bindings.
class ScriptProxy {
public:
    virtual void nodeGone() = 0; // the last call; the node is being destroyed

protected:
    ~ScriptProxy() = default;
};

} // namespace cocos2d
