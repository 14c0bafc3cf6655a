#pragma once

namespace cocos2d {
class Mat4;
class Renderer;
} // namespace cocos2d

namespace norv {

class Scene;
class SceneLayer;

// Shows authors what can't be seen: areas of objects, bodies of the physics world, portals, courses and lights, over
// the layer on which they are, as the debug switches say. They are made anew for every picture, from what is there.
void visitDebugShapes(cocos2d::Renderer* renderer, const cocos2d::Mat4& view, SceneLayer* layer);

// The borders of the tiles, over the whole scene.
void visitGridLines(cocos2d::Renderer* renderer, const cocos2d::Mat4& view, const Scene* scene);

} // namespace norv
