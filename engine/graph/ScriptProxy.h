#pragma once

namespace cocos2d {

class Node;

// The script object of a node, made and owned by the script bindings. The node tells it what decides over its life.
class ScriptProxy {
public:
    virtual void nodeGotParent() = 0;
    virtual void nodeLostParent() = 0;
    virtual void nodeGone() = 0; // the last call; the node is being destroyed

protected:
    ~ScriptProxy() = default;
};

} // namespace cocos2d
