#pragma once

#include "graph/Node.h"

namespace cocos2d {

// Shows of its children only what lies in a rectangle. The rectangle stands in the node's space and moves with the node
// and its parents, but not with the camera: callers subtract the camera's corner themselves. Nested ones intersect.
class ClippingRectangleNode : public Node {
public:
    static ClippingRectangleNode* create(const Rect& region = Rect::ZERO);
    void setClippingRegion(const Rect& region) { mRegion = region; }
    using Node::visit;
    void visit(Renderer* renderer, const Mat4& parentTransform, uint32_t parentFlags) override;

protected:
    ClippingRectangleNode() = default;

private:
    Rect mRegion;
};

} // namespace cocos2d
