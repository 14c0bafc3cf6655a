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

Shader* Player::setShader(int kind, float value, float seconds, int) {
    return getEffects().createChain()->addShader(static_cast<Shader::ShaderKind>(kind), value, seconds);
}

Shader* Player::setShader(int kind, const rapidjson::Value& saved) {
    ShaderValue* value = ShaderValue::create();
    value->setJsonData(saved);
    return setShader(kind, value);
}

Shader* Player::setShader(int kind, const ShaderValue* like) {
    Shader* shader = setShader(kind, 0, 0);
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
    if (imageId >= 0) getEffects().createImages()->show(imageId, static_cast<float>(opacity), seconds);
}

void Player::removeExecActionSprite(float seconds) {
    if (mEffects && mEffects->getImages()) mEffects->getImages()->removeAll(seconds);
}

__Array* Player::getExecActionSpriteList() const {
    return mEffects && mEffects->getImages() ? mEffects->getImages()->getSprites() : __Array::create();
}

// --- from another player ---

void Player::takeOverEffects(const Player* other) {
    using enum Shader::ShaderKind;
    for (const Shader::ShaderKind kind : {Noisy, Mosaic, ColorGray, ColorSepia, ColorNega, Blur,
                                          ColorChromaticAberration, ColorDark, Transparency, ColorRgba}) {
        const Shader* shader = other->getShader(kind);
        if (!shader) {
            removeShader(kind, 0);
        } else if (kind == ColorRgba) {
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
