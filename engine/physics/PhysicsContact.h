#pragma once

#include "base/Vec2.h"
#include "input/EventDispatcher.h"

#include <functional>

namespace cocos2d {

class PhysicsShape;

// Two shapes that touch. The first belongs to the body with the lower group, or in equal groups to the body that joined
// the world earlier. So the normal doesn't depend on the kinds of the shapes.
class PhysicsContact {
public:
    PhysicsContact(PhysicsShape* a, PhysicsShape* b, const Vec2& normal) : mShapeA(a), mShapeB(b), mNormal(normal) {}
    PhysicsShape* getShapeA() const { return mShapeA; }
    PhysicsShape* getShapeB() const { return mShapeB; }
    const Vec2& getNormal() const { return mNormal; } // from A to B

private:
    PhysicsShape* mShapeA;
    PhysicsShape* mShapeB;
    Vec2 mNormal;
};

// Is told of contacts while the world steps.
class EventListenerPhysicsContact : public EventListener {
public:
    static EventListenerPhysicsContact* create() { return autoreleaseIf(true, new EventListenerPhysicsContact); }

    std::function<bool(PhysicsContact&)> onContactBegin;    // false: the shapes pass through each other until they part
    std::function<bool(PhysicsContact&)> onContactPreSolve; // in every step; false: no collision in this step
    std::function<void(PhysicsContact&)> onContactSeparate; // also after a body left the world; its node may be gone
};

} // namespace cocos2d
