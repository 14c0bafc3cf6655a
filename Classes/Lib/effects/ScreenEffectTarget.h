#pragma once

#include "Lib/effects/Shader.h"

namespace cocos2d {
class __Array;
class Layer;
class Node;
class Renderer;
} // namespace cocos2d

namespace norv {

class RenderTextureCtrl;

// A target of screen effects: the scene's background, a layer, or the whole scene. Effects are shaders on its picture,
// and images over the middle of the picture.
class ScreenEffectTarget {
public:
    explicit ScreenEffectTarget(cocos2d::Node* node);
    virtual ~ScreenEffectTarget();

    RenderTextureCtrl* getRenderTexture() const { return mRenderTexture; } // null until an effect needs it
    RenderTextureCtrl* createObjectCommandRenderTexture();                 // makes the chain when it is missing
    Shader* setShader(Shader::ShaderKind kind, float value, float seconds);
    Shader* getShader(Shader::ShaderKind kind) const;
    void removeShader(Shader::ShaderKind kind, float seconds);

    // Opacities run from 0 to 255. An image that is shown already fades to the new opacity.
    void createSceneSprite(int imageId, float alpha, float seconds);
    void removeSceneSprite(float seconds);           // removes all images
    const cocos2d::__Array* getSceneSprites() const; // PlayerSprite; null before the first image
    void visitSceneSprites(cocos2d::Renderer* renderer) const;

    void updateEffects(float dt);

protected:
    static cocos2d::RefPtr<RenderTextureCtrl> createChain(); // a chain as large as the screen

private:
    class SceneSprites;
    cocos2d::Node* const mNode; // the parent of the images
    cocos2d::RefPtr<RenderTextureCtrl> mRenderTexture;
    cocos2d::RefPtr<SceneSprites> mSceneSprites;
};

} // namespace norv
