#include "graph/Scene.h"

#include "base/Director.h"
#include "physics/PhysicsWorld.h"
#include "render/Camera.h"

namespace cocos2d {

Scene::Scene() = default;
Scene::~Scene() = default;

Scene* Scene::create() {
    Scene* scene = new Scene;
    return autoreleaseIf(scene->init(), scene);
}

Scene* Scene::createWithPhysics() {
    Scene* scene = new Scene;
    return autoreleaseIf(scene->initWithPhysics(), scene);
}

bool Scene::init() {
    setContentSize(Director::getInstance()->getWinSize());
    mDefaultCamera = Camera::create(CameraFlag::DEFAULT);
    addChild(mDefaultCamera);
    return Node::init();
}

bool Scene::initWithPhysics() {
    mPhysicsWorld = PhysicsWorld::create();
    return mPhysicsWorld && init();
}

void Scene::render(Renderer* renderer) {
    mDefaultCamera->visitScene(this, renderer);
    for (Camera* camera : Camera::getRunningCameras()) {
        if (camera != mDefaultCamera) camera->visitScene(this, renderer);
    }
}

} // namespace cocos2d
