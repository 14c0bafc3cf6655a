#pragma once

#include "base/Mat4.h"
#include "base/Rect.h"
#include "Lib/effects/Shader.h"
#include "Lib/values/Property.h"

#include <functional>

namespace cocos2d {
class __Array;
class Node;
class Renderer;
class RenderTexture;
} // namespace cocos2d

namespace norv {

class Object;
class SceneLayer;

// Effects on one picture, one after the other: the picture is drawn into the first target, and the sprite of each
// target is drawn with an effect's program into the next one. The sprite of the last target is the result, for the
// owner to show. Of scene layers it also makes the pictures in which characters shine through what hides them.
class RenderTextureCtrl : public cocos2d::Ref {
public:
    // On the screen, what a camera saw; its result covers the whole target that it is drawn into, whatever the
    // transform. Otherwise one object's picture, and the sprite a plain one.
    static RenderTextureCtrl* create(int width, int height, bool screen);
    ~RenderTextureCtrl() override;
    void resize(int width, int height); // of one object's picture, which another motion may have changed

    // Without one the picture is better drawn directly: it looks the same.
    bool hasEffect() const;

    // The one effect that does anything now, if it only recolours each pixel: then the picture can be drawn with its
    // program at once, and needs no target. Null else.
    Shader* getOnlyRecolouring() const;
    bool isAtRest() const; // no effect has any strength: the picture is as without

    // The effect of that kind moves to the strength; a new one begins with none. Null for an unknown kind.
    Shader* addShader(Shader::ShaderKind kind, float intensity, float seconds);
    Shader* getShader(Shader::ShaderKind kind) const;          // null: none
    void removeShader(Shader::ShaderKind kind, float seconds); // when it has faded
    void removeShaderAll();
    void createScreenEffect(); // those that the project's settings put on every picture

    void update(float dt);
    void render(cocos2d::Renderer* renderer, const cocos2d::Mat4& view, const std::function<void()>& draw);
    void renderLayer(cocos2d::Renderer* renderer, const cocos2d::Mat4& view, SceneLayer* layer);
    // Whether tiles or objects of the layer hide a character that is to shine through.
    static void checkOverlap(SceneLayer* layer, bool* tile, bool* object);

    cocos2d::__Array* getShaderList() const { return mShaderList; } // without the project's own
    cocos2d::__Array* getScreenEffectList() const { return mScreenEffectList; }
    // One for each effect, at least one. The last one stays the last, so its sprite keeps what owners set on it.
    cocos2d::__Array* getRenderTextureList();
    cocos2d::RenderTexture* getFirstRenderTexture();
    cocos2d::RenderTexture* getLastRenderTexture();

    NORV_PROPERTY(bool, IsRenderTile, false) // characters shine through the layer's tiles
    NORV_PROPERTY(bool, IsRenderObject, false)

private:
    RenderTextureCtrl(int width, int height, bool screen);
    int countShaders() const;
    Shader* shaderAt(int place) const;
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
    cocos2d::RefPtr<cocos2d::RenderTexture> mObjectTarget; // for what stands before a hidden character
};

} // namespace norv
