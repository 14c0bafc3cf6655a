#pragma once

#include "base/Mat4.h"
#include "base/Rect.h"
#include "Lib/effects/Shader.h"
#include "Lib/values/Property.h"

#include <functional>
#include <vector>

namespace cocos2d {
class __Array;
class Node;
class Renderer;
class RenderTexture;
} // namespace cocos2d

namespace norv {

class Object;
class SceneLayer;

// A chain of effects on one picture. The picture is drawn into the first target. The sprite of each target is drawn
// into the next one with the program of an effect. The sprite of the last target is the result, which the owner shows.
// For scene layers, this class also makes the pictures in which hidden characters shine through tiles and objects.
class RenderTextureCtrl : public cocos2d::Ref {
public:
    // With `screen`, the picture is the view of a camera, and the result covers the whole target that it is drawn into,
    // whatever the transform. Otherwise the picture is that of one object, and the result is a plain sprite.
    static RenderTextureCtrl* create(int width, int height, bool screen);
    ~RenderTextureCtrl() override;
    void resize(int width, int height); // for the picture of an object, which another motion may have changed

    // Without an effect, callers draw the picture directly, which looks the same.
    bool hasEffect() const;

    // The effect with which the picture can be drawn directly, without a target. There is one when only a single effect
    // has any strength, and it only recolours each pixel. Otherwise null.
    Shader* getOnlyRecolouring() const;
    bool isAtRest() const; // no effect has any strength, so the picture is unchanged

    // Changes the effect of this kind to the strength over the given time. A new effect begins without strength. Null
    // for an unknown kind. Each source has an effect of its own, and only one of them is seen (FilterSource.h).
    Shader* addShader(Shader::ShaderKind kind, float intensity, float seconds);
    Shader* addShader(Shader::ShaderKind kind, float intensity, float seconds, int source);
    Shader* getShader(Shader::ShaderKind kind) const; // the one that is seen; null when there is no such effect
    Shader* getShader(Shader::ShaderKind kind, int highestSource) const;
    void removeShader(Shader::ShaderKind kind, float seconds); // of all sources; removed when they have faded
    void removeShaderOf(int source, Shader::ShaderKind kind);  // at once
    void removeShaderAll();
    void createScreenEffect(); // adds the effects that the project's settings put on every picture

    void update(float dt);
    void render(cocos2d::Renderer* renderer, const cocos2d::Mat4& view, const std::function<void()>& draw);
    void renderLayer(cocos2d::Renderer* renderer, const cocos2d::Mat4& view, SceneLayer* layer);
    // Finds out whether tiles or objects of the layer hide a character that is to shine through them.
    static void checkOverlap(SceneLayer* layer, bool* tile, bool* object);

    cocos2d::__Array* getShaderList() const { return mShaderList; } // without the effects of the project's settings
    // The last target always stays the last, so its sprite keeps the changes that owners make to it.
    cocos2d::RenderTexture* getLastRenderTexture();

    NORV_PROPERTY(bool, IsRenderTile, false) // whether characters shine through the layer's tiles
    NORV_PROPERTY(bool, IsRenderObject, false)

public:
    // --- only for plug-ins: no part of the program calls these ---
    cocos2d::__Array* getScreenEffectList() const { return mScreenEffectList; }
    cocos2d::__Array* getRenderTextureList(); // one target for each effect, but at least one
    cocos2d::RenderTexture* getFirstRenderTexture();

private:
    RenderTextureCtrl(int width, int height, bool screen);
    Shader* createShader(Shader::ShaderKind kind, int source, const Shader* hidden);
    void findSeenShaders();
    cocos2d::RenderTexture* createTarget();
    cocos2d::RenderTexture* targetAt(int place) const;
    void updateTargets();
    void setViewRect(const cocos2d::Mat4& view, cocos2d::GLProgramState* state) const;
    void drawLayer(cocos2d::Renderer* renderer, const cocos2d::Mat4& view, SceneLayer* layer);
    void drawObjects(cocos2d::Renderer* renderer, const cocos2d::Mat4& view, SceneLayer* layer);

    int mWidth, mHeight;
    const bool mScreen;
    bool mFailed = false; // the graphics card refused a target
    bool mShadersChanged = true;
    cocos2d::RefPtr<cocos2d::__Array> mShaderList, mScreenEffectList, mRenderTextureList;
    std::vector<cocos2d::RefPtr<Shader>> mSeenShaders;     // in the order in which they change the picture
    cocos2d::RefPtr<cocos2d::RenderTexture> mObjectTarget; // holds the tiles and objects in front of a hidden character
};

} // namespace norv
