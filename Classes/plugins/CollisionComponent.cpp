#include "plugins/CollisionComponent.h"

using namespace cocos2d;

CollisionComponent* CollisionComponent::create(CollisionDetaction* detector, int type) {
    auto* component = new CollisionComponent;
    return autoreleaseIf(component->init(detector, type), component);
}

CollisionComponent::~CollisionComponent() { leave(); }

bool CollisionComponent::init(CollisionDetaction* detector, int type) {
    mDetector = detector;
    mType = type;
    return Component::init();
}

const std::string& CollisionComponent::getComponentName(int type) {
    static const std::string names[] = {"CollisionComponent0", "CollisionComponent1", "CollisionComponent2",
                                        "CollisionComponent3", "CollisionComponent4", "CollisionComponent?"};
    return names[type >= 0 && type < 5 ? type : 5];
}

void CollisionComponent::onEnter() {
    Component::onEnter();
    if (mNode.getOwner()) return;
    mNode.enter(getOwner(), mType);
    mDetector->addNode(&mNode);
}

void CollisionComponent::onExit() {
    Component::onExit();
    leave();
}

void CollisionComponent::leave() {
    if (!mNode.getOwner()) return;
    mDetector->removeNode(&mNode);
    mNode.leave();
}
