#pragma once

#include "base/Vec2.h"

namespace cocos2d {
class Node;
}

namespace norv {

class SceneLayer;

// Layers scroll at speeds of their own, and what an object shows may lie on another layer than the object. This gives
// the place in the holder at which a point of the given layer is seen, so that texts and pictures stay there. Without a
// layer, the point belongs to the scene itself, as the corners of the view do. Both in engine coordinates.
cocos2d::Vec2 getPlaceInHolder(const cocos2d::Node* holder, cocos2d::Vec2 point, const SceneLayer* layer);

} // namespace norv
