#pragma once

#include "graph/Node.h"

namespace cocos2d {

// A node as large as the design resolution whose anchor is only the pivot of rotation and scale.
class Layer : public Node {
public:
    static Layer* create();

protected:
    Layer();
    bool init() override;
};

// A filled rectangle of its content size. Its opacity starts as the colour's alpha.
class LayerColor : public Layer {
public:
    static LayerColor* create(const Color4B& color, float width, float height);
    static LayerColor* create(const Color4B& color); // of the design resolution
    void draw(Renderer* renderer, const Mat4& transform, uint32_t flags) override;

protected:
    bool initWithColor(const Color4B& color, const Size& size);
};

} // namespace cocos2d
