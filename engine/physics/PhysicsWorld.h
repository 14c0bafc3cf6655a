#pragma once

#include "physics/PhysicsBody.h"

#include <vector>

struct cpArbiter;
struct cpSpace;

namespace cocos2d {

class PhysicsJoint;

// The bodies that act on each other, in scene units. The game steps it; it never steps by itself.
class PhysicsWorld : public Ref {
public:
    static PhysicsWorld* create();
    ~PhysicsWorld() override;

    void setGravity(const Vec2& gravity); // units per second²
    Vec2 getGravity() const;
    void setIterations(int iterations);
    int getIterations() const;
    void setAutoStep(bool) {}
    void step(float dt); // seconds

    const std::vector<RefPtr<PhysicsBody>>& getAllBodies() const { return mBodies; }

    // Takes in the bodies without a world whose nodes lie below the root. Cheap when there are none, so that layers can
    // ask in every frame.
    void addBodies(Node* root);
    void addJoint(PhysicsJoint* joint);
    void removeJoint(PhysicsJoint* joint);

private:
    friend class PhysicsBody;

    PhysicsWorld();
    void addBody(PhysicsBody* body);
    void removeBody(PhysicsBody* body);
    void takeOverChanges();
    void updateJoints();

    cpSpace* const mSpace;
    std::vector<RefPtr<PhysicsBody>> mBodies;
    std::vector<RefPtr<PhysicsBody>> mChanged; // to be taken over before the next step
    std::vector<RefPtr<PhysicsJoint>> mJoints;
    unsigned int mNextArrival = 0;
};

} // namespace cocos2d
