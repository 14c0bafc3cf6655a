#include "render/ClippingRectangleNode.h"

#include "render/Renderer.h"

#include <algorithm>

namespace cocos2d {

ClippingRectangleNode* ClippingRectangleNode::create(const Rect& region) {
    auto* node = new ClippingRectangleNode;
    node->mRegion = region;
    return autoreleaseIf(node->init(), node);
}

void ClippingRectangleNode::visit(Renderer* renderer, const Mat4& parentTransform, uint32_t parentFlags) {
    if (!Node::isVisible()) return;
    const Mat4 toWorld = getNodeToWorldTransform();
    const Vec2 a = toWorld.transformPoint(mRegion.origin);
    const Vec2 b = toWorld.transformPoint({mRegion.getMaxX(), mRegion.getMaxY()});
    const auto [minX, maxX] = std::minmax({a.x, b.x});
    const auto [minY, maxY] = std::minmax({a.y, b.y});
    renderer->beginClip({minX, minY, maxX - minX, maxY - minY});
    Node::visit(renderer, parentTransform, parentFlags);
    renderer->endClip();
}

} // namespace cocos2d
