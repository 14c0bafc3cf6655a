#pragma once

#include "base/Ref.h"

#include <string>

namespace cocos2d {

class Node;

// A part that a node retains and that enters and exits with it.
class Component : public Ref {
public:
    virtual bool init() { return true; }
    virtual void onEnter() {} // the owner can be read from here on
    virtual void onExit() {}

    virtual const std::string& getName() const { return mName; }
    void setName(const std::string& name) { mName = name; }
    Node* getOwner() const { return mOwner; }
    void setOwner(Node* owner) { mOwner = owner; }

private:
    std::string mName;
    Node* mOwner = nullptr;
};

} // namespace cocos2d
