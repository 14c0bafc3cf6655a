#include "Lib/effects/ScreenEffectTarget.h"

#include "base/Director.h"
#include "data/ProjectData.h"
#include "data/RunningGame.h"
#include "Lib/effects/ImageOverlay.h"
#include "Lib/effects/RenderTextureCtrl.h"

using namespace cocos2d;

namespace norv {

// The images stand in the middle of the screen, wherever the camera is.
class ScreenEffectTarget::SceneSprites : public ImageOverlay {
public:
    static constexpr int localZ = 2000; // in front of everything else in the target

    SceneSprites() {
        const Size screen = data::project()->getScreenSize();
        setPosition(screen.width / 2, screen.height / 2);
    }
    void visit(Renderer* renderer, const Mat4&, uint32_t flags) override {
        ImageOverlay::visit(renderer, Mat4::IDENTITY, flags);
    }
};

ScreenEffectTarget::ScreenEffectTarget(Node* node) : mNode(node) {}
ScreenEffectTarget::~ScreenEffectTarget() = default;

RefPtr<RenderTextureCtrl> ScreenEffectTarget::createChain() {
    const data::ProjectData* project = data::project();
    return RefPtr<RenderTextureCtrl>(
        RenderTextureCtrl::create(project->getScreenWidth(), project->getScreenHeight(), true));
}

RenderTextureCtrl* ScreenEffectTarget::createObjectCommandRenderTexture() {
    if (!mRenderTexture) mRenderTexture = createChain();
    return mRenderTexture;
}

Shader* ScreenEffectTarget::setShader(Shader::ShaderKind kind, float value, float seconds) {
    return createObjectCommandRenderTexture()->addShader(kind, value, seconds);
}

Shader* ScreenEffectTarget::getShader(Shader::ShaderKind kind) const {
    return mRenderTexture ? mRenderTexture->getShader(kind) : nullptr;
}

void ScreenEffectTarget::removeShader(Shader::ShaderKind kind, float seconds) {
    if (mRenderTexture) mRenderTexture->removeShader(kind, seconds);
}

void ScreenEffectTarget::createSceneSprite(int imageId, float alpha, float seconds) {
    if (!mSceneSprites) {
        mSceneSprites = RefPtr<SceneSprites>::adopt(new SceneSprites);
        mNode->addChild(mSceneSprites, SceneSprites::localZ);
    }
    mSceneSprites->show(imageId, alpha, seconds);
}

void ScreenEffectTarget::removeSceneSprite(float seconds) {
    if (mSceneSprites) mSceneSprites->removeAll(seconds);
}

const __Array* ScreenEffectTarget::getSceneSprites() const {
    return mSceneSprites ? mSceneSprites->getSprites() : nullptr;
}

void ScreenEffectTarget::visitSceneSprites(Renderer* renderer) const {
    if (mSceneSprites) mSceneSprites->visit(renderer, Mat4::IDENTITY, 0);
}

void ScreenEffectTarget::updateEffects(float dt) {
    if (mRenderTexture) mRenderTexture->update(dt);
    if (mSceneSprites) mSceneSprites->update(dt);
}

} // namespace norv
