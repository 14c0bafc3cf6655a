#include "Lib/effects/RenderTextureCtrl.h"

#include "base/Containers.h"
#include "data/ProjectData.h"
#include "data/RunningGame.h"
#include "platform/Platform.h"
#include "render/GLProgramState.h"
#include "render/RenderTexture.h"
#include "render/Sprite.h"

#include <algorithm>

using namespace cocos2d;

namespace norv {

namespace {

// A sprite for pictures that a camera has drawn. The picture already covers the screen, so the sprite ignores the
// transform with which its owner is drawn.
class ScreenSprite : public Sprite {
public:
    static ScreenSprite* create() {
        auto* sprite = new ScreenSprite;
        return autoreleaseIf(sprite->init(), sprite);
    }
    void draw(Renderer* renderer, const Mat4& transform, uint32_t flags) override {
        Sprite::draw(renderer, Mat4::IDENTITY, flags);
    }
};

} // namespace

RenderTextureCtrl* RenderTextureCtrl::create(int width, int height, bool screen) {
    return autoreleaseIf(true, new RenderTextureCtrl(width, height, screen));
}

RenderTextureCtrl::RenderTextureCtrl(int width, int height, bool screen)
    : mWidth(width), mHeight(height), mScreen(screen), mShaderList(__Array::create()),
      mScreenEffectList(__Array::create()), mRenderTextureList(__Array::create()) {}

RenderTextureCtrl::~RenderTextureCtrl() = default;

bool RenderTextureCtrl::hasEffect() const {
    return !mFailed && (countShaders() > 0 || mIsRenderTile || mIsRenderObject);
}

void RenderTextureCtrl::resize(int width, int height) {
    if (width == mWidth && height == mHeight) return;
    mWidth = width;
    mHeight = height;
    mFailed = false;
    if (mRenderTextureList->count() == 0) return;
    const BlendFunc blend = getLastRenderTexture()->getSprite()->getBlendFunc(); // the owner may have changed it
    mRenderTextureList->removeAllObjects();
    mShadersChanged = true;
    getLastRenderTexture()->getSprite()->setBlendFunc(blend);
}

// --- effects ---

bool RenderTextureCtrl::isAtRest() const {
    for (int i = 0; i < countShaders(); ++i) {
        if (shaderAt(i)->getStrength() > 0) return false;
    }
    return true;
}

Shader* RenderTextureCtrl::getOnlyRecolouring() const {
    Shader* only = nullptr;
    for (int i = 0; i < countShaders(); ++i) {
        Shader* shader = shaderAt(i);
        if (shader->getStrength() == 0) continue;
        if (only || !shader->isRecolouring()) return nullptr;
        only = shader;
    }
    return only;
}

int RenderTextureCtrl::countShaders() const { return mShaderList->count() + mScreenEffectList->count(); }

Shader* RenderTextureCtrl::shaderAt(int place) const {
    const int own = mShaderList->count();
    Ref* shader = place < own ? mShaderList->getObjectAtIndex(place) : mScreenEffectList->getObjectAtIndex(place - own);
    return static_cast<Shader*>(shader);
}

Shader* RenderTextureCtrl::getShader(Shader::ShaderKind kind) const {
    for (Shader* shader : walk<Shader>(mShaderList)) {
        if (shader->getKind() == kind) return shader;
    }
    return nullptr;
}

Shader* RenderTextureCtrl::addShader(Shader::ShaderKind kind, float intensity, float seconds) {
    Shader* shader = getShader(kind);
    if (!shader) {
        shader = Shader::create(kind);
        if (!shader) return nullptr;
        mShaderList->addObject(shader);
        mShadersChanged = true;
    }
    shader->setRemoving(false);
    shader->getValue()->setValue(intensity, seconds);
    shader->updateIntensity();
    return shader;
}

void RenderTextureCtrl::removeShader(Shader::ShaderKind kind, float seconds) {
    Shader* shader = getShader(kind);
    if (!shader) return;
    shader->setRemoving(true);
    shader->getValue()->setValue(0, seconds);
    if (seconds <= 0) update(0);
}

void RenderTextureCtrl::removeShaderAll() {
    mShaderList->removeAllObjects();
    mShadersChanged = true;
}

void RenderTextureCtrl::createScreenEffect() {
    mScreenEffectList->removeAllObjects();
    mShadersChanged = true;
    const data::ProjectData* project = data::project();
    for (int kind = 0; kind < Shader::kindCount; ++kind) {
        float intensity = 0;
        if (!project->getScreenEffect(kind, &intensity)) continue;
        Shader* shader = Shader::create(static_cast<Shader::ShaderKind>(kind));
        shader->getValue()->setValue(intensity, 0);
        mScreenEffectList->addObject(shader);
    }
}

void RenderTextureCtrl::update(float dt) {
    for (int i = countShaders() - 1; i >= 0; --i) {
        Shader* shader = shaderAt(i);
        shader->update(dt);
        if (!shader->getRemoving() || shader->getValue()->getValue() > 0) continue;
        mShaderList->removeObjectAtIndex(i);
        mShadersChanged = true;
    }
}

// --- targets ---

RenderTexture* RenderTextureCtrl::createTarget() {
    RenderTexture* target = RenderTexture::create(mWidth, mHeight);
    if (!target) {
        if (!mFailed) log("An effect is not shown: there is no target of %d x %d for it", mWidth, mHeight);
        mFailed = true;
        target = RenderTexture::create(1, 1); // for callers that change the target's sprite
    }
    target->getTexture()->setAliasTexParameters();
    if (mScreen) target->setSprite(ScreenSprite::create());
    target->getSprite()->setAnchorPoint(Vec2::ZERO);
    return target;
}

RenderTexture* RenderTextureCtrl::targetAt(int place) const {
    return static_cast<RenderTexture*>(mRenderTextureList->getObjectAtIndex(place));
}

void RenderTextureCtrl::updateTargets() {
    if (!mShadersChanged) return;
    mShadersChanged = false;
    const int shaders = countShaders(), count = std::max(shaders, 1);
    while (mRenderTextureList->count() > count) mRenderTextureList->removeObjectAtIndex(0);
    while (mRenderTextureList->count() < count) mRenderTextureList->insertObject(createTarget(), 0);
    for (int i = 0; i < count; ++i) {
        GLProgramState* state = i < shaders ? shaderAt(i)->getGLProgramState() : nullptr;
        if (state) state->setUniformVec2("resolution", {static_cast<float>(mWidth), static_cast<float>(mHeight)});
        targetAt(i)->getSprite()->setGLProgramState(state);
    }
}

__Array* RenderTextureCtrl::getRenderTextureList() {
    updateTargets();
    return mRenderTextureList;
}

RenderTexture* RenderTextureCtrl::getFirstRenderTexture() {
    updateTargets();
    return targetAt(0);
}

RenderTexture* RenderTextureCtrl::getLastRenderTexture() {
    updateTargets();
    return targetAt(mRenderTextureList->count() - 1);
}

// --- drawing ---

void RenderTextureCtrl::render(Renderer* renderer, const Mat4& view, const std::function<void()>& draw) {
    updateTargets();
    if (mFailed) return;
    if (Shader* image = getShader(Shader::Image)) setViewRect(view, image->getGLProgramState());
    RenderTexture* target = targetAt(0);
    target->beginWithClear(0, 0, 0, 0);
    draw();
    target->end();
    for (int i = 1; i < mRenderTextureList->count(); ++i) {
        Sprite* picture = target->getSprite();
        target = targetAt(i);
        target->beginWithClear(0, 0, 0, 0);
        picture->visit(renderer, Mat4::IDENTITY, 0);
        target->end();
    }
}

// Tells the shader which part of the scene the picture shows, because an image may stand round a place of the scene.
void RenderTextureCtrl::setViewRect(const Mat4& view, GLProgramState* state) const {
    const Mat4 toScene = view.getInversed();
    const Vec2 corner = toScene.transformPoint({0, 0});
    const Vec2 size = toScene.transformPoint({static_cast<float>(mWidth), static_cast<float>(mHeight)}) - corner;
    state->setUniformVec4("viewRect", corner.x, corner.y, size.x, size.y);
}

} // namespace norv
