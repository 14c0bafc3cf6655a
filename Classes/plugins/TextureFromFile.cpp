#include "plugins/TextureFromFile.h"

#include "render/Image.h"

#include <algorithm>
#include <bit>

using namespace cocos2d;

RefPtr<Texture2D> createTextureFromFile(const char* path, bool pad, std::vector<uint8_t>* buffer, float* width,
                                        float* height) {
    const auto image = RefPtr<Image>::adopt(new Image);
    const bool loaded = image->initWithImageFile(path);
    if (buffer) buffer->clear();
    if (width) *width = static_cast<float>(loaded ? image->getWidth() : 0);
    if (height) *height = static_cast<float>(loaded ? image->getHeight() : 0);
    if (!loaded) return nullptr;

    const auto texture = RefPtr<Texture2D>::adopt(new Texture2D);
    if (!pad) return texture->initWithImage(image) ? texture : nullptr;

    constexpr size_t bytesPerPixel = 4;
    const size_t rowLength = image->getWidth() * bytesPerPixel;
    const unsigned int paddedWidth = std::bit_ceil(static_cast<unsigned int>(image->getWidth()));
    const unsigned int paddedHeight = std::bit_ceil(static_cast<unsigned int>(image->getHeight()));
    std::vector<uint8_t> pixels(paddedWidth * paddedHeight * bytesPerPixel);
    for (int y = 0; y < image->getHeight(); ++y) {
        std::copy_n(image->getData() + y * rowLength, rowLength, pixels.data() + y * paddedWidth * bytesPerPixel);
    }
    const Size size(static_cast<float>(paddedWidth), static_cast<float>(paddedHeight));
    if (!texture->initWithData(pixels.data(), pixels.size(), Texture2D::PixelFormat::RGBA8888,
                               static_cast<int>(paddedWidth), static_cast<int>(paddedHeight), size)) {
        return nullptr;
    }
    if (buffer) *buffer = std::move(pixels);
    return texture;
}
