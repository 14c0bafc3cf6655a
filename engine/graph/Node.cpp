#include "graph/Node.h"

#include "base/Director.h"
#include "graph/Component.h"
#include "graph/ScriptProxy.h"
#include "physics/PhysicsBody.h"

#include <algorithm>
#include <cassert>

namespace cocos2d {

unsigned short Node::sVisitingCamera = 0;

namespace {
unsigned int arrivals = 0; // counts the children that were added to any node; orders children of equal z
} // namespace

Node* Node::create() {
    Node* node = new Node;
    return autoreleaseIf(node->init(), node);
}

Node::Node() = default;

// --- tree ---

void Node::addChild(Node* child) { addChild(child, child->mLocalZOrder, child->mName); }

void Node::addChild(Node* child, int localZOrder) { addChild(child, localZOrder, child->mName); }

void Node::addChild(Node* child, int localZOrder, int tag) {
    child->mTag = tag;
    attach(child, localZOrder);
}

void Node::addChild(Node* child, int localZOrder, const std::string& name) {
    child->mName = name;
    attach(child, localZOrder);
}

void Node::attach(Node* child, int localZOrder) {
    assert(!child->mParent && child != this);
    if (child->mParent) return;
    if (!mChildren.empty() && localZOrder < mChildren.back()->mLocalZOrder) mChildrenUnsorted = true;
    child->mLocalZOrder = localZOrder;
    child->mArrival = ++arrivals;
    child->mParent = this;
    mChildren.emplace_back(child);
    childAdded(child);
    if (mCascadeOpacity) child->updateDisplayedOpacity();
    if (mRunning) child->onEnter();
}

void Node::detach(Node* child, bool cleanup) {
    const RefPtr<Node> keep(child);
    if (mRunning) child->onExit();
    if (cleanup) child->cleanup();

    // Searched from the back, because removing all children removes the last one first. A child may have removed itself
    // while it exited.
    const auto place = std::find(mChildren.rbegin(), mChildren.rend(), child);
    if (place == mChildren.rend()) return;
    takeOut(mChildren, mChildren.rend() - place - 1);
    child->mParent = nullptr;
    childRemoved(child);
    if (mCascadeOpacity) child->updateDisplayedOpacity();
}

void Node::removeChild(Node* child, bool cleanup) {
    if (child && child->mParent == this) detach(child, cleanup);
}

void Node::removeChildByName(const std::string& name, bool cleanup) { removeChild(getChildByName(name), cleanup); }

void Node::removeFromParentAndCleanup(bool cleanup) {
    if (mParent) mParent->removeChild(this, cleanup);
}

void Node::removeAllChildrenWithCleanup(bool cleanup) {
    while (!mChildren.empty()) detach(mChildren.back(), cleanup);
}

Node* Node::getChildByName(const std::string& name) const {
    for (const auto& child : mChildren) {
        if (child->mName == name) return child;
    }
    return nullptr;
}

Node* Node::getChildByTag(int tag) const {
    for (const auto& child : mChildren) {
        if (child->mTag == tag) return child;
    }
    return nullptr;
}

void Node::reorderChild(Node* child, int localZOrder) {
    assert(child->mParent == this);
    child->setLocalZOrder(localZOrder);
}

void Node::setLocalZOrder(int z) {
    if (z == mLocalZOrder) return;
    mLocalZOrder = z;
    mArrival = ++arrivals;
    if (!mParent) return;
    mParent->mChildrenUnsorted = true;
    mParent->childrenChanged();
}

void Node::sortAllChildren() {
    if (!mChildrenUnsorted) return;
    mChildrenUnsorted = false;
    std::sort(mChildren.begin(), mChildren.end(), [](const RefPtr<Node>& a, const RefPtr<Node>& b) {
        return a->mLocalZOrder != b->mLocalZOrder ? a->mLocalZOrder < b->mLocalZOrder : a->mArrival < b->mArrival;
    });
}

// --- appearance ---

void Node::setOpacity(uint8_t opacity) {
    mOpacity = opacity;
    updateDisplayedOpacity();
}

void Node::setCascadeOpacityEnabled(bool enabled) {
    if (mCascadeOpacity == enabled) return;
    mCascadeOpacity = enabled;
    for (const auto& child : mChildren) child->updateDisplayedOpacity();
}

void Node::updateDisplayedOpacity() {
    const int parent = mParent && mParent->mCascadeOpacity ? mParent->mDisplayedOpacity : 255;
    mDisplayedOpacity = static_cast<uint8_t>(mOpacity * parent / 255);
    if (!mCascadeOpacity) return;
    for (const auto& child : mChildren) child->updateDisplayedOpacity();
}

void Node::setColor(const Color3B& color) { mColor = color; }

// --- drawing ---

void Node::visit(Renderer* renderer, const Mat4& parentTransform, uint32_t parentFlags) {
    if (!mVisible) return;
    // Computed at every visit, whatever the flags say, because a subtree is drawn under several matrices in one frame.
    const Mat4 transform = parentTransform * getNodeToParentTransform();
    sortAllChildren();
    size_t next = 0; // an index, because drawing may change the list
    for (; next < mChildren.size() && mChildren[next]->mLocalZOrder < 0; ++next) {
        mChildren[next]->visit(renderer, transform, parentFlags);
    }
    if (isSeenByCurrentCamera()) draw(renderer, transform, parentFlags);
    for (; next < mChildren.size(); ++next) mChildren[next]->visit(renderer, transform, parentFlags);
}

void Node::visit() { visit(Director::getInstance()->getRenderer(), Mat4::IDENTITY, 0); }

void Node::setCameraMask(unsigned short mask, bool applyToChildren) {
    mCameraMask = mask;
    if (!applyToChildren) return;
    for (const auto& child : mChildren) child->setCameraMask(mask);
}

} // namespace cocos2d
