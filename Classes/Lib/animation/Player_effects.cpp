#include "base/Containers.h"
#include "Lib/animation/BasePlayer.h"
#include "Lib/animation/Player.h"
#include "Lib/animation/PlayerEffects.h"
#include "Lib/effects/ImageOverlay.h"
#include "Lib/effects/RenderTextureCtrl.h"

using namespace cocos2d;

namespace norv {

PlayerEffects& Player::getEffects() {
    if (!mEffects) mEffects = std::make_unique<PlayerEffects>(getNodePlayer());
    return *mEffects;
}

RenderTextureCtrl* Player::getRenderTexture() const { return mEffects ? mEffects->getChain() : nullptr; }

// --- shaders ---

Shader* Player::setShader(int kind, float value, float seconds, int source) {
    return getEffects().createChain()->addShader(static_cast<Shader::ShaderKind>(kind), value, seconds, source);
}

Shader* Player::setShader(int kind, const rapidjson::Value& saved) {
    ShaderValue* value = ShaderValue::create();
    value->setJsonData(saved);
    return setShader(kind, value);
}

Shader* Player::setShader(int kind, const ShaderValue* like, int source) {
    Shader* shader = setShader(kind, 0, 0, source);
    if (!shader) return nullptr;
    ShaderValue* value = shader->getValue();
    value->copy(like);
    shader->setRemoving(value->isProcessing() && value->getNextValue() == 0);
    shader->updateIntensity();
    return shader;
}

Shader* Player::getShader(int kind) const {
    const RenderTextureCtrl* chain = getRenderTexture();
    return chain ? chain->getShader(static_cast<Shader::ShaderKind>(kind)) : nullptr;
}

void Player::removeShader(int kind, float seconds) {
    if (RenderTextureCtrl* chain = getRenderTexture()) {
        chain->removeShader(static_cast<Shader::ShaderKind>(kind), seconds);
    }
}

void Player::removeShaderOf(int source, int kind) {
    if (RenderTextureCtrl* chain = getRenderTexture()) {
        chain->removeShaderOf(source, static_cast<Shader::ShaderKind>(kind));
    }
}

void Player::removeAllShader() {
    if (RenderTextureCtrl* chain = getRenderTexture()) chain->removeShaderAll();
}

void Player::setShadedBlendFunc(const BlendFunc& blend) { getEffects().setBlendFunc(blend); }

bool Player::visitWithShaders(Renderer* renderer, const Mat4& parentTransform, uint32_t parentFlags) {
    return mBasePlayer &&
           mEffects->visit(renderer, parentTransform * getNodeToParentTransform(), mBasePlayer->getPictureNode(),
                           [&] { Node::visit(renderer, parentTransform, parentFlags); });
}

// --- images ---

void Player::setExecActionSprite(int imageId, int opacity, float seconds) {
    setExecActionSprite(imageId, opacity, seconds, ofCommand);
}

void Player::setExecActionSprite(int imageId, int opacity, float seconds, int source) {
    if (imageId >= 0) getEffects().createImages()->show(imageId, static_cast<float>(opacity), seconds, source);
}

void Player::removeExecActionSprite(float seconds) {
    if (mEffects && mEffects->getImages()) mEffects->getImages()->removeAll(seconds);
}

void Player::removeExecActionSpriteOf(int source) {
    if (mEffects && mEffects->getImages()) mEffects->getImages()->removeAllOf(source);
}

__Array* Player::getExecActionSpriteList() const {
    return mEffects && mEffects->getImages() ? mEffects->getImages()->getSprites() : __Array::create();
}

// --- from another player ---

// What is taken over replaces the filters of all sources.
void Player::takeOverEffects(const Player* other) {
    using enum Shader::ShaderKind;
    for (const Shader::ShaderKind kind : {Noisy, Mosaic, ColorGray, ColorSepia, ColorNega, Blur,
                                          ColorChromaticAberration, ColorDark, Transparency, ColorRgba}) {
        const Shader *shader = other->getShader(kind), *own = getShader(kind);
        if (!shader || (own && own->getSource() != ofCommand)) removeShader(kind, 0);
        if (!shader) continue;
        if (kind == ColorRgba) {
            setShader(kind, 1, 0)->setShaderRgbaColor(shader->getShaderRgbaColor());
        } else {
            setShader(kind, shader->getValue()->getValue(), 0);
        }
    }
    const __Array* images = other->getExecActionSpriteList();
    if (images->count() == 0) removeExecActionSprite(0);
    for (const PlayerSprite* image : walk<PlayerSprite>(images)) {
        setExecActionSprite(image->getImageId(), image->getOpacity(), 0);
    }
}

} // namespace norv
