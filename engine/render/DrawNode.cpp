#include "render/DrawNode.h"

#include <algorithm>

namespace cocos2d {

DrawNode* DrawNode::create(float lineWidth) {
    auto* node = new DrawNode;
    node->mLineWidth = lineWidth;
    return autoreleaseIf(node->init(), node);
}

void DrawNode::clear() {
    mVertices.clear();
    mIndices.clear();
}

uint32_t DrawNode::addPoint(const Vec2& point, const Color4B& color) {
    if (mVertices.empty()) {
        mBounds = {point, Size::ZERO};
    } else {
        mBounds.merge({point, Size::ZERO});
    }
    mVertices.push_back({point.x, point.y, 0, 0, color});
    return static_cast<uint32_t>(mVertices.size() - 1);
}

void DrawNode::addQuad(const Vec2& a, const Vec2& b, const Vec2& c, const Vec2& d, const Color4B& color) {
    const uint32_t first = addPoint(a, color);
    addPoint(b, color);
    addPoint(c, color);
    addPoint(d, color);
    for (uint32_t corner : {0, 1, 2, 0, 2, 3}) mIndices.push_back(first + corner);
}

void DrawNode::addLine(const Vec2& from, const Vec2& to, float width, const Color4B& color) {
    const Vec2 along = (to - from).getNormalized() * (width / 2);
    const Vec2 side(-along.y, along.x);
    addQuad(from + side, from - side, to - side, to + side, color);
}

void DrawNode::drawSolidRect(const Vec2& corner, const Vec2& opposite, const Color4F& color) {
    addQuad(corner, {opposite.x, corner.y}, opposite, {corner.x, opposite.y}, Color4B(color));
}

// Draws four bars that meet without overlapping, so that a translucent outline has no darker corners.
void DrawNode::drawRect(const Vec2& corner, const Vec2& opposite, const Color4F& color) {
    const float half = mLineWidth / 2;
    const auto [left, right] = std::minmax({corner.x, opposite.x});
    const auto [bottom, top] = std::minmax({corner.y, opposite.y});
    drawSolidRect({left - half, top - half}, {right + half, top + half}, color);
    drawSolidRect({left - half, bottom - half}, {right + half, bottom + half}, color);
    drawSolidRect({left - half, bottom + half}, {left + half, top - half}, color);
    drawSolidRect({right - half, bottom + half}, {right + half, top - half}, color);
}

void DrawNode::drawLine(const Vec2& from, const Vec2& to, const Color4F& color) {
    addLine(from, to, mLineWidth, Color4B(color));
}

void DrawNode::drawPolygon(const Vec2* points, int count, const Color4F& fill, float borderWidth,
                           const Color4F& borderColor) {
    if (count < 3) return;
    const Color4B fillColor(fill);
    const uint32_t first = addPoint(points[0], fillColor);
    for (int i = 1; i < count; ++i) addPoint(points[i], fillColor);
    for (uint32_t i = 1; i + 1 < static_cast<uint32_t>(count); ++i) {
        mIndices.insert(mIndices.end(), {first, first + i, first + i + 1});
    }
    if (borderWidth <= 0) return;
    for (int i = 0; i < count; ++i) addLine(points[i], points[(i + 1) % count], borderWidth, Color4B(borderColor));
}

void DrawNode::drawTriangle(const Vec2& a, const Vec2& b, const Vec2& c, const Color4F& colorA, const Color4F& colorB,
                            const Color4F& colorC) {
    mIndices.push_back(addPoint(a, Color4B(colorA)));
    mIndices.push_back(addPoint(b, Color4B(colorB)));
    mIndices.push_back(addPoint(c, Color4B(colorC)));
}

void DrawNode::draw(Renderer* renderer, const Mat4& transform, uint32_t flags) {
    if (mVertices.empty() || !renderer->isVisible(transform, mBounds)) return;
    Rect bounds(transform.transformPoint(mBounds.origin), Size::ZERO);
    for (const Vec2& corner : {Vec2(mBounds.getMaxX(), mBounds.getMinY()), Vec2(mBounds.getMinX(), mBounds.getMaxY()),
                               Vec2(mBounds.getMaxX(), mBounds.getMaxY())}) {
        bounds.merge({transform.transformPoint(corner), Size::ZERO});
    }
    const Renderer::Room room =
        renderer->addTriangles(getGlobalZOrder(), {nullptr, nullptr, mBlend}, static_cast<int>(mVertices.size()),
                               static_cast<int>(mIndices.size()), bounds);
    const uint8_t opacity = getDisplayedOpacity();
    for (size_t i = 0; i < mVertices.size(); ++i) {
        const Vec2 place = transform.transformPoint({mVertices[i].x, mVertices[i].y});
        Color4B color = mVertices[i].color;
        color.a = static_cast<uint8_t>(color.a * opacity / 255);
        room.vertices[i] = {place.x, place.y, 0, 0, color};
    }
    for (size_t i = 0; i < mIndices.size(); ++i) room.indices[i] = room.firstVertex + mIndices[i];
}

} // namespace cocos2d
