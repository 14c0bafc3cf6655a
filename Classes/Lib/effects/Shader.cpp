#include "Lib/effects/Shader.h"

#include "render/GLProgram.h"
#include "render/GLProgramState.h"
#include "render/Texture2D.h"

#include <algorithm>
#include <cmath>

using namespace cocos2d;

namespace norv {

namespace {

constexpr float timePeriod = 2; // seconds after which the grain of kind 2 repeats

RefPtr<GLProgram> gPrograms[Shader::kindCount];

} // namespace

Shader* Shader::create(ShaderKind kind) {
    if (kind < 0 || kind >= kindCount) return nullptr;
    auto* shader = new Shader;
    shader->mKind = kind;
    shader->mValue = ShaderValue::create();
    return autoreleaseIf(true, shader);
}

GLProgram* Shader::getProgram(ShaderKind kind) {
    if (!gPrograms[kind]) gPrograms[kind] = createShaderProgram(kind);
    return gPrograms[kind];
}

void Shader::purgePrograms() {
    for (auto& program : gPrograms) program = nullptr;
}

GLProgramState* Shader::createShaderParticleAfterimage() {
    GLProgramState* state = GLProgramState::create(getProgram(ParticleAfterimage));
    state->setUniformFloat("intensity", 1);
    state->setUniformFloat("Alpha", 1);
    return state;
}

bool Shader::isRecolouring() const {
    switch (mKind) {
    case ColorGray:
    case ColorSepia:
    case ColorNega:
    case ColorDark:
    case ColorRgba:
    case ParticleAfterimage:
    case ColorShilhouetteimage:
    case Transparency:
        return true;
    default:
        return false;
    }
}

GLProgramState* Shader::getGLProgramState(bool fromTarget) {
    if (mProgramState && fromTarget != mFromTarget) {
        mProgramState->setUniformFloat("premultiplied", fromTarget ? 1 : 0);
        mFromTarget = fromTarget;
    }
    if (mProgramState) return mProgramState;
    mFromTarget = fromTarget;
    mProgramState = GLProgramState::create(getProgram(mKind));
    mProgramState->setUniformFloat("premultiplied", fromTarget ? 1 : 0);
    // A sampler without a texture of its own would read the picture itself.
    if (mKind == ColorDarkLayer) mProgramState->setUniformTexture("lightTexture", nullptr);
    if (mKind == Image) mProgramState->setUniformTexture("imgTexture", nullptr);
    updateIntensity();
    setShaderRgbaColor(mRgbaColor);
    setShaderAlpha(mAlpha);
    return mProgramState;
}

void Shader::update(float dt) {
    mValue->update(dt);
    mTime = std::fmod(mTime + dt, timePeriod);
    updateIntensity();
}

void Shader::updateIntensity() {
    if (!mProgramState) return;
    mProgramState->setUniformFloat("intensity", getStrength());
    if (mKind == Noisy) mProgramState->setUniformFloat("time", mTime);
}

void Shader::setShaderRgbaColor(Color4B color) {
    mRgbaColor = color;
    const Color4F shares(color);
    if (mProgramState) mProgramState->setUniformVec4("RgbaColor", shares.r, shares.g, shares.b, shares.a);
}

void Shader::setShaderAlpha(float alpha) {
    mAlpha = std::clamp(alpha, 0.0f, 1.0f);
    if (mProgramState) mProgramState->setUniformFloat("Alpha", mAlpha);
}

void Shader::setImage(const LaidImage& image, Texture2D* texture, Size pictureSize) {
    mImage = image;
    const Size& size = texture->getContentSize();
    GLProgramState* state = getGLProgramState();
    state->setUniformTexture("imgTexture", texture);
    state->setUniformInt("imgPlacement", image.placement);
    state->setUniformVec2("resolution", {pictureSize.width, pictureSize.height});
    state->setUniformVec2("imgResolution", {size.width, size.height});
    state->setUniformVec2("imgSizeRate", {size.width / pictureSize.width, size.height / pictureSize.height});
    state->setUniformVec2("imgXy", image.ownerCentre);
}

} // namespace norv
