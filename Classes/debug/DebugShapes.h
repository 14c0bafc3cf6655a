#pragma once

namespace cocos2d {
class Mat4;
class Renderer;
} // namespace cocos2d

namespace norv {

class Scene;
class SceneLayer;

// Shows authors the invisible parts of a layer, as chosen by the debug switches: areas of objects, bodies of the
// physics world, portals, courses and lights. The shapes are made anew for every picture.
void visitDebugShapes(cocos2d::Renderer* renderer, const cocos2d::Mat4& view, SceneLayer* layer);

// Shows the borders of the tiles, over the whole scene.
void visitGridLines(cocos2d::Renderer* renderer, const cocos2d::Mat4& view, const Scene* scene);

} // namespace norv
