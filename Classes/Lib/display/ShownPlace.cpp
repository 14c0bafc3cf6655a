#include "Lib/display/ShownPlace.h"

#include "Lib/scene/SceneLayer.h"

using namespace cocos2d;

namespace norv {

namespace {

const SceneLayer* findLayer(const Node* node) {
    const SceneLayer* layer = nullptr;
    for (; node && !layer; node = node->getParent()) layer = dynamic_cast<const SceneLayer*>(node);
    return layer; // null for the background, which stands still
}

// Menus don't scroll: they slide in, together with all that they hold.
Vec2 getScroll(const SceneLayer* layer) {
    return layer && layer->getType() == SceneLayer::scene ? layer->getPosition() : Vec2::ZERO;
}

} // namespace

Vec2 getPlaceInHolder(const Node* holder, Vec2 point, const SceneLayer* layer) {
    return point + getScroll(layer) - getScroll(findLayer(holder));
}

} // namespace norv
