#pragma once

#include "graph/Node.h"

namespace cocos2d {

class Camera;
class PhysicsWorld;

// The root node that the director shows.
class Scene : public Node {
public:
    static Scene* create();
    static Scene* createWithPhysics();
    ~Scene() override;

    Camera* getDefaultCamera() const { return mDefaultCamera; }
    PhysicsWorld* getPhysicsWorld() const { return mPhysicsWorld; } // null in a scene without physics

    // Visits the tree once for each camera below the scene, the default camera first, then in order of arrival.
    void render(Renderer* renderer);

protected:
    Scene();
    bool init() override;
    bool initWithPhysics();

private:
    RefPtr<Camera> mDefaultCamera;
    RefPtr<PhysicsWorld> mPhysicsWorld;
};

} // namespace cocos2d
