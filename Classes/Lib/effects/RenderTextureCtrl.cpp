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
    return !mFailed && (!mSeenShaders.empty() || mIsRenderTile || mIsRenderObject);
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
    for (const Shader* shader : mSeenShaders) {
        if (shader->getStrength() > 0) return false;
    }
    return true;
}

Shader* RenderTextureCtrl::getOnlyRecolouring() const {
    Shader* only = nullptr;
    for (Shader* shader : mSeenShaders) {
        if (shader->getStrength() == 0) continue;
        if (only || !shader->isRecolouring()) return nullptr;
        only = shader;
    }
    return only;
}

void RenderTextureCtrl::findSeenShaders() {
    mSeenShaders.clear();
    for (Shader* shader : walk<Shader>(mShaderList)) {
        if (getShader(shader->getKind()) == shader) mSeenShaders.emplace_back(shader);
    }
    for (Shader* shader : walk<Shader>(mScreenEffectList)) mSeenShaders.emplace_back(shader);
    mShadersChanged = true;
}

Shader* RenderTextureCtrl::getShader(Shader::ShaderKind kind) const { return getShader(kind, ofHit); }

Shader* RenderTextureCtrl::getShader(Shader::ShaderKind kind, int highestSource) const {
    Shader* seen = nullptr;
    for (Shader* shader : walk<Shader>(mShaderList)) {
        if (shader->getKind() != kind || shader->getSource() > highestSource) continue;
        if (!seen || shader->getSource() > seen->getSource()) seen = shader;
    }
    return seen;
}

// A new effect begins as strong as the one that it hides. It stands beside the others of its kind, as the picture
// depends on the order.
Shader* RenderTextureCtrl::createShader(Shader::ShaderKind kind, int source, const Shader* hidden) {
    Shader* shader = Shader::create(kind);
    if (!shader) return nullptr;
    shader->setSource(source);
    if (hidden) shader->getValue()->copy(hidden->getValue());
    const Shader* seen = getShader(kind);
    mShaderList->insertObject(shader, seen ? mShaderList->getIndexOfObject(seen) : mShaderList->count());
    findSeenShaders();
    return shader;
}

Shader* RenderTextureCtrl::addShader(Shader::ShaderKind kind, float intensity, float seconds) {
    return addShader(kind, intensity, seconds, ofCommand);
}

Shader* RenderTextureCtrl::addShader(Shader::ShaderKind kind, float intensity, float seconds, int source) {
    Shader* shader = getShader(kind, source);
    if (!shader || shader->getSource() != source) shader = createShader(kind, source, shader);
    if (!shader) return nullptr;
    shader->setRemoving(false);
    shader->getValue()->setValue(intensity, seconds);
    shader->updateIntensity();
    return shader;
}

void RenderTextureCtrl::removeShader(Shader::ShaderKind kind, float seconds) {
    bool isThere = false;
    for (Shader* shader : walk<Shader>(mShaderList)) {
        if (shader->getKind() != kind) continue;
        shader->setRemoving(true);
        shader->getValue()->setValue(0, seconds);
        isThere = true;
    }
    if (isThere && seconds <= 0) update(0);
}

void RenderTextureCtrl::removeShaderOf(int source, Shader::ShaderKind kind) {
    Shader* shader = getShader(kind, source);
    if (!shader || shader->getSource() != source) return;
    mShaderList->removeObject(shader);
    findSeenShaders();
}

void RenderTextureCtrl::removeShaderAll() {
    mShaderList->removeAllObjects();
    findSeenShaders();
}

void RenderTextureCtrl::createScreenEffect() {
    mScreenEffectList->removeAllObjects();
    const data::ProjectData* project = data::project();
    for (int kind = 0; kind < Shader::kindCount; ++kind) {
        float intensity = 0;
        if (!project->getScreenEffect(kind, &intensity)) continue;
        Shader* shader = Shader::create(static_cast<Shader::ShaderKind>(kind));
        shader->getValue()->setValue(intensity, 0);
        mScreenEffectList->addObject(shader);
    }
    findSeenShaders();
}

void RenderTextureCtrl::update(float dt) {
    for (Shader* shader : walk<Shader>(mScreenEffectList)) shader->update(dt);
    for (int i = mShaderList->count() - 1; i >= 0; --i) {
        auto* shader = static_cast<Shader*>(mShaderList->getObjectAtIndex(i));
        shader->update(dt);
        if (!shader->getRemoving() || shader->getValue()->getValue() > 0) continue;
        mShaderList->removeObjectAtIndex(i);
        findSeenShaders();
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
    const int shaders = static_cast<int>(mSeenShaders.size()), count = std::max(shaders, 1);
    while (mRenderTextureList->count() > count) mRenderTextureList->removeObjectAtIndex(0);
    while (mRenderTextureList->count() < count) mRenderTextureList->insertObject(createTarget(), 0);
    for (int i = 0; i < count; ++i) {
        GLProgramState* state = i < shaders ? mSeenShaders[i]->getGLProgramState() : nullptr;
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
