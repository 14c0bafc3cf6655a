#pragma once

#include "base/Color.h"
#include "graph/Node.h"
#include "Lib/effects/ScreenEffectTarget.h"

namespace cocos2d {
class GLProgramState;
class Texture2D;
} // namespace cocos2d

namespace norv {

class Scene;

// The scene's colour and image, behind all layers. Its children lie in front of both.
class SceneBackground : public cocos2d::Node, public ScreenEffectTarget {
public:
    static SceneBackground* create(Scene* scene);
    ~SceneBackground() override;
    void createShader(cocos2d::Layer* canvas); // the screen effects that the scene's record gives the background
    void update(float dt) override;            // an image may move by itself
    void visit(cocos2d::Renderer* renderer, const cocos2d::Mat4& parentTransform, uint32_t parentFlags) override;

private:
    explicit SceneBackground(Scene* scene);
    cocos2d::Rect getImageRect() const;
    bool isRepeated() const;
    void drawImage(cocos2d::Renderer* renderer, const cocos2d::Mat4& view) const;

    Scene* const mScene;
    cocos2d::RefPtr<cocos2d::Texture2D> mImage;
    cocos2d::RefPtr<cocos2d::GLProgramState> mRepeating; // draws the image again and again
    cocos2d::Vec2 mOwnWay;                               // how far the image has moved by itself
};

} // namespace norv
