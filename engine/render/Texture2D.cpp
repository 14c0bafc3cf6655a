#include "render/Texture2D.h"

#include "platform/Platform.h"
#include "render/Graphics.h"
#include "render/Image.h"

#include <GL/gl.h>

namespace cocos2d {

Texture2D::~Texture2D() {
    if (mName) GL::deleteTexture(mName);
}

bool Texture2D::initWithImage(const Image* image) {
    return image && initWithData(image->getData(), image->getDataLen(), PixelFormat::RGBA8888, image->getWidth(),
                                 image->getHeight(), Size(image->getWidth(), image->getHeight()));
}

bool Texture2D::initWithData(const void* data, size_t length, PixelFormat format, int width, int height,
                             const Size& contentSize) {
    const int limit = GL::getMaxTextureSize();
    const size_t bytesPerTexel = format == PixelFormat::A8 ? 1 : 4;
    if (width < 1 || height < 1 || width > limit || height > limit ||
        (data && length < size_t(width) * height * bytesPerTexel)) {
        log("A texture of %d x %d texels can't be made.", width, height);
        return false;
    }
    if (mName) GL::deleteTexture(mName);
    constexpr uint32_t clear = 0;
    mName = data ? GL::createTexture(format, width, height, data) : GL::createTexture(format, 1, 1, &clear);
    mFormat = format;
    mWidth = width;
    mHeight = height;
    mContentSize = contentSize;
    return true;
}

void Texture2D::reserveMemory() { GL::reserveTexture(mName, mFormat, mWidth, mHeight); }

void Texture2D::updateWithData(const void* data) { updateWithData(data, 0, 0, mWidth, mHeight); }

void Texture2D::updateWithData(const void* data, int x, int y, int width, int height) {
    GL::updateTexture(mName, mFormat, x, y, width, height, data);
}

void Texture2D::setAliasTexParameters() {
    setTexParameters(GL_NEAREST, GL_NEAREST, GL_CLAMP_TO_EDGE, GL_CLAMP_TO_EDGE);
}
void Texture2D::setAntiAliasTexParameters() {
    setTexParameters(GL_LINEAR, GL_LINEAR, GL_CLAMP_TO_EDGE, GL_CLAMP_TO_EDGE);
}

void Texture2D::setTexParameters(unsigned int min, unsigned int mag, unsigned int wrapS, unsigned int wrapT) {
    GL::setTextureParameters(mName, min, mag, wrapS, wrapT);
}

} // namespace cocos2d
