#include "base/Director.h"
#include "base/Scheduler.h"
#include "graph/ActionManager.h"
#include "graph/Component.h"
#include "graph/Node.h"
#include "graph/ScriptProxy.h"
#include "input/EventDispatcher.h"
#include "physics/PhysicsBody.h"

#include <algorithm>

namespace cocos2d {

namespace {

// A copy of a list, for a walk that may change the list. Most nodes have few children, and many bullets come and go:
// short lists are copied without taking memory.
template<class T>
class Snapshot {
public:
    template<class List>
    explicit Snapshot(const List& list) : mSize(list.size()) {
        if (mSize <= usual)
            std::copy(list.begin(), list.end(), mFew);
        else
            mMany.assign(list.begin(), list.end());
    }
    const RefPtr<T>* begin() const { return mSize <= usual ? mFew : mMany.data(); }
    const RefPtr<T>* end() const { return begin() + mSize; }

private:
    static constexpr size_t usual = 6;
    size_t mSize;
    RefPtr<T> mFew[usual];
    std::vector<RefPtr<T>> mMany;
};

} // namespace

Node::~Node() {
    if (mScriptProxy) mScriptProxy->nodeGone();
    for (const auto& child : mChildren) child->mParent = nullptr;
    for (const auto& component : mComponents) component->setOwner(nullptr);
    Director* director = Director::getInstance();
    director->getActionManager()->removeAllActions(this);
    director->getScheduler()->unscheduleAllForTarget(this);
    director->getEventDispatcher()->removeEventListenersForTarget(this);
    if (mPhysicsBody) {
        mPhysicsBody->leaveWorld();
        mPhysicsBody->setNode(nullptr);
    }
}

// The function may add and remove children. It is called for each child that was there at first and still is.
template<class Function>
void Node::forEachChild(Function function) {
    for (const auto& child : Snapshot<Node>(mChildren)) {
        if (child->mParent == this) function(*child);
    }
}

void Node::onEnter() {
    const bool entering = !mRunning;
    const Snapshot<Component> components(mComponents);
    mRunning = true; // a component or child that is added from here on enters by itself
    for (const auto& component : components) {
        if (entering) component->onEnter();
    }
    forEachChild([](Node& child) { child.onEnter(); });
    if (entering && mRunning) resume();
}

void Node::onExit() {
    const bool exiting = mRunning;
    if (exiting) onExitTransitionDidStart();
    forEachChild([](Node& child) { child.onExit(); });
    if (!exiting) return;
    pause();
    mRunning = false;
    for (const auto& component : Snapshot<Component>(mComponents)) component->onExit();
}

void Node::onExitTransitionDidStart() {
    const auto callback = mOnExitTransitionDidStart; // a copy, because the callback may replace itself
    if (callback) callback();
}

void Node::cleanup() {
    Director* director = Director::getInstance();
    director->getActionManager()->removeAllActions(this);
    director->getScheduler()->unscheduleAllForTarget(this);
    director->getEventDispatcher()->removeEventListenersForTarget(this);
    if (mPhysicsBody) mPhysicsBody->leaveWorld();
    forEachChild([](Node& child) { child.cleanup(); });
}

void Node::pause() {
    Director::getInstance()->getScheduler()->pauseTarget(this);
    Director::getInstance()->getActionManager()->pauseTarget(this);
}

void Node::resume() {
    Director::getInstance()->getScheduler()->resumeTarget(this);
    Director::getInstance()->getActionManager()->resumeTarget(this);
}

// --- updates and actions ---

void Node::update(float dt) {
    const auto handler = mUpdateHandler;
    if (handler) (*handler)(dt);
}

void Node::scheduleUpdateWithPriority(int priority) {
    const auto callback = [this](float dt) {
        const RefPtr<Node> keep(this); // an update may remove its own node
        update(dt);
    };
    Director::getInstance()->getScheduler()->schedulePerFrame(callback, this, priority, !mRunning);
}

void Node::unscheduleUpdate() { Director::getInstance()->getScheduler()->unscheduleUpdate(this); }

void Node::setUpdateHandler(std::function<void(float)> handler) {
    mUpdateHandler = handler ? std::make_shared<const std::function<void(float)>>(std::move(handler)) : nullptr;
}

FiniteTimeAction* Node::runAction(FiniteTimeAction* action) {
    Director::getInstance()->getActionManager()->addAction(action, this, !mRunning);
    return action;
}

void Node::stopAllActions() { Director::getInstance()->getActionManager()->removeAllActions(this); }

EventDispatcher* Node::getEventDispatcher() const { return Director::getInstance()->getEventDispatcher(); }

// --- components and body ---

void Node::addComponent(Component* component) {
    mComponents.emplace_back(component);
    component->setOwner(this);
    if (mRunning) component->onEnter();
}

void Node::removeComponent(Component* component) {
    const auto place = std::find(mComponents.begin(), mComponents.end(), component);
    if (place == mComponents.end()) return;
    const RefPtr<Component> keep = std::move(*place);
    mComponents.erase(place);
    if (mRunning) keep->onExit();
    keep->setOwner(nullptr);
}

Component* Node::getComponent(const std::string& name) const {
    for (const auto& component : mComponents) {
        if (component->getName() == name) return component;
    }
    return nullptr;
}

void Node::setPhysicsBody(PhysicsBody* body) {
    if (mPhysicsBody == body) return;
    if (mPhysicsBody) {
        mPhysicsBody->leaveWorld();
        mPhysicsBody->setNode(nullptr);
    }
    mPhysicsBody = body;
    if (body) body->setNode(this);
}

} // namespace cocos2d
