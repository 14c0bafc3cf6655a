#pragma once

#include "graph/Node.h"

#include <vector>

namespace cocos2d {

// Each camera shows the nodes whose camera mask holds its flag.
enum class CameraFlag : unsigned short {
    DEFAULT = 1,
    USER1 = 2, // menus
    USER2 = 4, // the top-most menu layer
};

// A view of the scene that it belongs to: the scene is visited once for each of its cameras. The view matrix takes
// points of the scene to points of the screen, (0, 0) being the lower left corner. The camera's owner sets it. It
// doesn't follow from the node's position, anchor, scale and rotation, which are plain values for callers to read.
class Camera : public Node {
public:
    static Camera* create(CameraFlag flag);

    const Mat4& getViewMatrix() const { return mViewMatrix; }
    void setViewMatrix(const Mat4& matrix) { mViewMatrix = matrix; }

    // The cameras that have entered a running scene, in order of arrival.
    static const std::vector<Camera*>& getRunningCameras();

    // Draws the nodes below the scene whose camera mask holds this camera's flag.
    void visitScene(Node* scene, Renderer* renderer);

    void onEnter() override;
    void onExit() override;

protected:
    explicit Camera(CameraFlag flag);
    bool init() override; // takes the size of the design resolution

private:
    const CameraFlag mFlag;
    Mat4 mViewMatrix;
};

} // namespace cocos2d
