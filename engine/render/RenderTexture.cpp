#include "render/RenderTexture.h"

#include "base/Director.h"
#include "platform/Platform.h"
#include "render/Graphics.h"
#include "render/Image.h"
#include "render/Renderer.h"
#include "render/Sprite.h"

#include <algorithm>
#include <cassert>

namespace cocos2d {

namespace {

class DepthStencil : public Ref {
public:
    static RefPtr<Ref> forSize(int width, int height) {
        for (DepthStencil* one : sAlive) {
            if (one->mWidth == width && one->mHeight == height) return RefPtr<Ref>(one);
        }
        return RefPtr<Ref>::adopt(new DepthStencil(width, height));
    }
    unsigned int getName() const { return mName; }

private:
    DepthStencil(int width, int height) : mWidth(width), mHeight(height), mName(GL::createDepthStencil(width, height)) {
        sAlive.push_back(this);
    }
    ~DepthStencil() override {
        std::erase(sAlive, this);
        GL::deleteDepthStencil(mName);
    }

    static inline std::vector<DepthStencil*> sAlive;
    const int mWidth;
    const int mHeight;
    const unsigned int mName;
};

// Pictures have straight alpha, but the colours in a render target are multiplied by their alpha.
void divideByAlpha(std::vector<uint8_t>& pixels) {
    for (size_t i = 0; i < pixels.size(); i += 4) {
        const int alpha = pixels[i + 3];
        if (alpha == 0 || alpha == 255) continue;
        for (size_t channel = i; channel < i + 3; ++channel) {
            pixels[channel] = static_cast<uint8_t>(std::min(255, (pixels[channel] * 255 + alpha / 2) / alpha));
        }
    }
}

} // namespace

RenderTexture* RenderTexture::create(int width, int height, Texture2D::PixelFormat format) {
    auto* target = new RenderTexture;
    return autoreleaseIf(target->initWithWidthAndHeight(width, height), target);
}

RenderTexture::~RenderTexture() {
    if (mFramebuffer) GL::deleteFramebuffer(mFramebuffer);
}

bool RenderTexture::initWithWidthAndHeight(int width, int height) {
    const int limit = GL::getMaxTextureSize();
    if (width < 1 || height < 1 || width > limit || height > limit || !Node::init()) return false;
    const Size size(static_cast<float>(width), static_cast<float>(height));
    mTexture = RefPtr<Texture2D>::adopt(new Texture2D);
    if (!mTexture->initWithData(nullptr, 0, Texture2D::PixelFormat::RGBA8888, width, height, size)) return false;
    mTexture->setTarget(true);
    setSprite(Sprite::createWithTexture(mTexture));
    return true;
}

unsigned int RenderTexture::getFramebuffer() {
    if (mFramebuffer) return mFramebuffer;
    mTexture->reserveMemory();
    mDepthStencil = DepthStencil::forSize(mTexture->getPixelsWide(), mTexture->getPixelsHigh());
    const unsigned int depthStencil = static_cast<DepthStencil*>(mDepthStencil.get())->getName();
    return mFramebuffer = GL::createFramebuffer(mTexture->getName(), depthStencil);
}

void RenderTexture::setSprite(Sprite* sprite) {
    if (mSprite) removeChild(mSprite);
    mSprite = sprite;
    if (!sprite) return;
    sprite->setTexture(mTexture);
    addChild(sprite);
}

void RenderTexture::begin() {
    assert(!mBegun);
    mBegun = true;
    Director::getInstance()->getRenderer()->beginTarget(this, nullptr);
}

void RenderTexture::beginWithClear(float r, float g, float b, float a) {
    assert(!mBegun);
    mBegun = true;
    const Color4F color(r, g, b, a);
    Director::getInstance()->getRenderer()->beginTarget(this, &color);
}

void RenderTexture::end() {
    assert(mBegun);
    if (!mBegun) return;
    mBegun = false;
    Director::getInstance()->getRenderer()->endTarget();
}

Image* RenderTexture::newImage(bool flip) {
    if (!GL::hasContext()) return nullptr;
    const int width = mTexture->getPixelsWide();
    const int height = mTexture->getPixelsHigh();
    const size_t rowSize = static_cast<size_t>(width) * 4;
    std::vector<uint8_t> pixels(rowSize * static_cast<size_t>(height));
    GL::readPixels(getFramebuffer(), 0, 0, width, height, pixels.data());
    divideByAlpha(pixels);
    if (flip) {
        for (int row = 0; row < height / 2; ++row) {
            const auto upper = pixels.begin() + static_cast<std::ptrdiff_t>(rowSize) * row;
            std::swap_ranges(upper, upper + static_cast<std::ptrdiff_t>(rowSize),
                             pixels.end() - static_cast<std::ptrdiff_t>(rowSize) * (row + 1));
        }
    }
    auto* image = new Image;
    image->initWithRawData(pixels.data(), width, height);
    return image;
}

} // namespace cocos2d
