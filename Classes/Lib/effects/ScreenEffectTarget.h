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

// What screen effects can be put on: the scene's background, a layer, and all of it together. Effects are shaders on
// its picture, and images laid over the middle of it.
class ScreenEffectTarget {
public:
    explicit ScreenEffectTarget(cocos2d::Node* node);
    virtual ~ScreenEffectTarget();

    RenderTextureCtrl* getRenderTexture() const { return mRenderTexture; } // null until an effect needs it
    RenderTextureCtrl* createObjectCommandRenderTexture();                 // made when missing
    Shader* setShader(Shader::ShaderKind kind, float value, float seconds);
    Shader* getShader(Shader::ShaderKind kind) const;
    void removeShader(Shader::ShaderKind kind, float seconds);

    // Opacities run from 0 to 255. An image that is there already goes to the new one.
    void createSceneSprite(int imageId, float alpha, float seconds);
    void removeSceneSprite(float seconds);           // all of them
    const cocos2d::__Array* getSceneSprites() const; // PlayerSprite; null: there has never been one
    void visitSceneSprites(cocos2d::Renderer* renderer) const;

    void updateEffects(float dt);

protected:
    static cocos2d::RefPtr<RenderTextureCtrl> createChain(); // as large as the screen

private:
    class SceneSprites;
    cocos2d::Node* const mNode; // whose child the images become
    cocos2d::RefPtr<RenderTextureCtrl> mRenderTexture;
    cocos2d::RefPtr<SceneSprites> mSceneSprites;
};

} // namespace norv
