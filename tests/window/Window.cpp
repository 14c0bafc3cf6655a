#include "window/Window.h"

#include "platform/GLView.h"
#include "render/Graphics.h"

#include <cstdlib>

using namespace cocos2d;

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
