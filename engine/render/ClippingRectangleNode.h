#pragma once

#include "graph/Node.h"

namespace cocos2d {

// Shows only the part of its children that lies in a rectangle. The rectangle moves with the node and its parents, but
// not with the camera: callers subtract the camera's corner themselves. Nested rectangles intersect.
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
