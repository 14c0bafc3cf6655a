#include "graph/Layer.h"

#include "base/Director.h"
#include "render/Renderer.h"

namespace cocos2d {

Layer::Layer() { setIgnoreAnchorPointForPosition(true); }

Layer* Layer::create() {
    Layer* layer = new Layer;
    return autoreleaseIf(layer->init(), layer);
}

bool Layer::init() {
    setContentSize(Director::getInstance()->getWinSize());
    return Node::init();
}

LayerColor* LayerColor::create(const Color4B& color, float width, float height) {
    LayerColor* layer = new LayerColor;
    return autoreleaseIf(layer->initWithColor(color, {width, height}), layer);
}

LayerColor* LayerColor::create(const Color4B& color) {
    const Size size = Director::getInstance()->getWinSize();
    return create(color, size.width, size.height);
}

bool LayerColor::initWithColor(const Color4B& color, const Size& size) {
    if (!init()) return false;
    setContentSize(size);
    setColor(Color3B(color));
    setOpacity(color.a);
    return true;
}

void LayerColor::draw(Renderer* renderer, const Mat4& transform, uint32_t flags) {
    const Size& size = getContentSize();
    const Color4B color(getColor(), getDisplayedOpacity());
    Vertex corners[4];
    for (int i = 0; i < 4; ++i) {
        const bool right = i >= 2, top = i % 2 == 0;
        const Vec2 corner = transform.transformPoint({right ? size.width : 0, top ? size.height : 0});
        corners[i] = {corner.x, corner.y, 0, 0, color};
    }
    renderer->addQuad(getGlobalZOrder(), {}, corners);
}

} // namespace cocos2d
