// The cost of drawing a frame. On a virtual display (xvfb-run) this includes the software rasteriser; without a
// display, it is only the player's own work.
#include "base/Director.h"
#include "platform/GLView.h"
#include "render/Graphics.h"
#include "render/ParticleSystemQuad.h"
#include "render/Sprite.h"
#include "render/SpriteBatchNode.h"
#include "render/Texture2D.h"

#include <benchmark/benchmark.h>
#include <cmath>
#include <cstdlib>

using namespace cocos2d;

namespace {

constexpr float screenWidth = 816;
constexpr float screenHeight = 624;

Renderer* openScreen() {
    Director* director = Director::getInstance();
    if (!director->getOpenGLView()) {
        std::getenv("DISPLAY") ? unsetenv("PLAYER_HEADLESS") : setenv("PLAYER_HEADLESS", "1", 1);
        auto* view = IMGUIGLViewImpl::createWithRect("bench", {0, 0, screenWidth, screenHeight}, 1, false);
        view->setDesignResolutionSize(screenWidth, screenHeight);
        director->setOpenGLView(view);
    }
    return director->getRenderer();
}

RefPtr<Texture2D> makeTexture(int size) {
    openScreen();
    const std::vector<uint32_t> texels(static_cast<size_t>(size) * size, 0xff8040ff);
    auto texture = RefPtr<Texture2D>::adopt(new Texture2D);
    texture->initWithData(texels.data(), texels.size() * 4, Texture2D::PixelFormat::RGBA8888, size, size,
                          Size(size, size));
    texture->setAliasTexParameters();
    return texture;
}

void drawFrames(benchmark::State& state, Node* node, const std::function<void()>& change) {
    Renderer* renderer = openScreen();
    uint8_t pixel[4];
    for (auto _ : state) {
        change();
        renderer->clearWindow();
        node->visit(renderer, Mat4::IDENTITY, 0);
        renderer->render();
        GL::readPixels(0, 0, 0, 1, 1, pixel); // waits for the drawing
    }
    state.counters["drawCalls"] = renderer->getStats().drawCalls;
    state.counters["triangles"] = renderer->getStats().triangles;
}

void tileMap(benchmark::State& state) {
    const RefPtr<SpriteBatchNode> map = SpriteBatchNode::createWithTexture(makeTexture(512));
    for (int column = 0; column < 100; ++column) {
        for (int row = 0; row < 75; ++row) {
            const Rect cell(column % 16 * 32.0f, row % 16 * 32.0f, 32, 32);
            Sprite* tile = Sprite::createWithTexture(map->getTexture(), cell);
            tile->setPosition(column * 32.0f, row * 32.0f);
            map->addChild(tile);
        }
    }
    float scroll = 0;
    drawFrames(state, map, [&] { map->setPosition(-1000 - std::fmod(scroll += 0.5f, 1000.0f), -800); });
    state.counters["uploadedQuads"] = map->getUploadedQuads();
}
BENCHMARK(tileMap)->Unit(benchmark::kMillisecond);

void particles(benchmark::State& state) {
    const RefPtr<ParticleSystemQuad> system = ParticleSystemQuad::createWithTotalParticles(10000);
    system->setTexture(makeTexture(8));
    ParticleEmitter& emitter = system->getEmitter();
    emitter.life = 1;
    emitter.emissionRate = 10000;
    emitter.angleVariance = 180;
    emitter.speed = 200;
    emitter.startSize = emitter.endSize = 8;
    emitter.endSpin = 360;
    system->setPosition(screenWidth / 2, screenHeight / 2);
    for (int i = 0; i < 60; ++i) system->update(1 / 60.0f);
    drawFrames(state, system, [&] { system->update(1 / 60.0f); });
}
BENCHMARK(particles)->Unit(benchmark::kMillisecond);

// Nothing can be drawn together, because neighbouring sprites have different textures.
void singleSprites(benchmark::State& state) {
    const RefPtr<Texture2D> textures[] = {makeTexture(16), makeTexture(16)};
    const RefPtr<Node> root = Node::create();
    for (int i = 0; i < 500; ++i) {
        Sprite* sprite = Sprite::createWithTexture(textures[i % 2]);
        sprite->setPosition(static_cast<float>(i), static_cast<float>(i));
        root->addChild(sprite);
    }
    drawFrames(state, root, [] {});
}
BENCHMARK(singleSprites)->Unit(benchmark::kMillisecond);

} // namespace
