#include "render/Camera.h"

#include "base/Director.h"

namespace cocos2d {

namespace {
std::vector<Camera*> gRunningCameras;
}

Camera* Camera::create(CameraFlag flag) {
    auto* camera = new Camera(flag);
    return autoreleaseIf(camera->init(), camera);
}

Camera::Camera(CameraFlag flag) : mFlag(flag) {}

bool Camera::init() {
    if (!Node::init()) return false;
    setContentSize(Director::getInstance()->getWinSize());
    return true;
}

const std::vector<Camera*>& Camera::getRunningCameras() { return gRunningCameras; }

void Camera::visitScene(Node* scene, Renderer* renderer) {
    sVisitingCamera = static_cast<unsigned short>(mFlag);
    scene->visit(renderer, mViewMatrix, 0);
    sVisitingCamera = 0;
}

void Camera::onEnter() {
    if (!isRunning()) gRunningCameras.push_back(this);
    Node::onEnter();
}

void Camera::onExit() {
    std::erase(gRunningCameras, this);
    Node::onExit();
}

} // namespace cocos2d
