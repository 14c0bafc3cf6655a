#pragma once

#include "graph/Node.h"
#include "render/Renderer.h"

#include <vector>

namespace cocos2d {

// Draws plain shapes. They stay until clear().
class DrawNode : public Node {
public:
    static DrawNode* create(float lineWidth = 1);

    void clear();
    void drawSolidRect(const Vec2& corner, const Vec2& opposite, const Color4F& color);
    void drawRect(const Vec2& corner, const Vec2& opposite, const Color4F& color); // the outline
    void drawLine(const Vec2& from, const Vec2& to, const Color4F& color);
    // Filled as a fan from the first point. This fits convex shapes, and sectors of a circle that begin with their
    // apex.
    void drawPolygon(const Vec2* points, int count, const Color4F& fill, float borderWidth, const Color4F& borderColor);
    void drawTriangle(const Vec2& a, const Vec2& b, const Vec2& c, const Color4F& colorA, const Color4F& colorB,
                      const Color4F& colorC);

    void setBlendFunc(const BlendFunc& blend) { mBlend = blend; }
    const BlendFunc& getBlendFunc() const { return mBlend; }
    void draw(Renderer* renderer, const Mat4& transform, uint32_t flags) override;

protected:
    DrawNode() = default;

private:
    uint32_t addPoint(const Vec2& point, const Color4B& color);
    void addQuad(const Vec2& a, const Vec2& b, const Vec2& c, const Vec2& d, const Color4B& color);
    void addLine(const Vec2& from, const Vec2& to, float width, const Color4B& color);

    BlendFunc mBlend = BlendFunc::ALPHA_NON_PREMULTIPLIED;
    float mLineWidth = 1;
    std::vector<Vertex> mVertices;
    std::vector<uint32_t> mIndices;
    Rect mBounds;
};

} // namespace cocos2d
