#include "window/Window.h"

#include "platform/GLView.h"
#include "render/Graphics.h"
#include "render/Image.h"

#include <cstdio>
#include <cstdlib>
#include <stb/stb_image_write.h>

using namespace cocos2d;

Color4B Picture::at(int x, int y) const {
    const uint8_t* pixel = &pixels[(static_cast<size_t>(y) * width + x) * 4];
    return {pixel[0], pixel[1], pixel[2], 255}; // the window's own alpha is nobody's business
}

bool Picture::looksLike(const std::string& file, int tolerance) const {
    const auto expected = RefPtr<Image>::adopt(new Image);
    int worst = 256;
    if (expected->initWithImageFile(FIXTURES + file) && expected->getWidth() == width &&
        expected->getHeight() == height) {
        worst = 0;
        for (int y = 0; y < height; ++y) {
            const uint8_t* row = expected->getData() + static_cast<size_t>(height - 1 - y) * width * 4;
            for (int i = 0; i < width * 4; ++i) {
                if (i % 4 == 3) continue;
                worst = std::max(worst, std::abs(row[i] - pixels[static_cast<size_t>(y) * width * 4 + i]));
            }
        }
    }
    if (worst <= tolerance) return true;

    std::vector<uint8_t> rows;
    for (int y = height - 1; y >= 0; --y) {
        for (int x = 0; x < width; ++x) {
            const Color4B color = at(x, y);
            rows.insert(rows.end(), {color.r, color.g, color.b});
        }
    }
    stbi_write_png(file.c_str(), width, height, 3, rows.data(), width * 3);
    std::printf("The picture differs from fixtures/%s by up to %d; it was written to ./%s\n", file.c_str(), worst,
                file.c_str());
    return false;
}

Director* openWindow() {
    Director* director = Director::getInstance();
    if (director->getOpenGLView()) return director;
    unsetenv("PLAYER_HEADLESS");
    auto* view = IMGUIGLViewImpl::createWithRect("test", {0, 0, windowWidth, windowHeight}, 1, false);
    if (!view) std::exit(1); // the log says why
    view->setDesignResolutionSize(windowWidth, windowHeight);
    director->setOpenGLView(view);
    return director;
}

Picture readWindow() {
    Picture picture{windowWidth, windowHeight, std::vector<uint8_t>(windowWidth * windowHeight * 4)};
    GL::readPixels(0, 0, 0, windowWidth, windowHeight, picture.pixels.data());
    return picture;
}

Picture readTarget(RenderTexture* target) {
    const auto image = RefPtr<Image>::adopt(target->newImage(false));
    return {image->getWidth(), image->getHeight(), {image->getData(), image->getData() + image->getDataLen()}};
}

Picture drawn(const std::function<void(Renderer*)>& visits) {
    Renderer* renderer = openWindow()->getRenderer();
    renderer->clearWindow();
    visits(renderer);
    renderer->render();
    return readWindow();
}

Picture drawn(Node* node) {
    return drawn([=](Renderer* renderer) { node->visit(renderer, Mat4::IDENTITY, 0); });
}

RefPtr<Texture2D> plainTexture(const Color4B& color, int width, int height) {
    openWindow();
    const std::vector<Color4B> texels(static_cast<size_t>(width) * height, color);
    auto texture = RefPtr<Texture2D>::adopt(new Texture2D);
    texture->initWithData(texels.data(), texels.size() * 4, Texture2D::PixelFormat::RGBA8888, width, height,
                          Size(width, height));
    return texture;
}
