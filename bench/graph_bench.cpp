#include "base/Director.h"
#include "base/Scheduler.h"
#include "graph/Scene.h"
#include "platform/GLView.h"
#include "render/Renderer.h"
#include "render/Sprite.h"
#include "render/Texture2D.h"

#include <benchmark/benchmark.h>

#include <cstdlib>

using namespace cocos2d;

// A frame of many sprites of one texture without a graphics card: the player's own time for moving, visiting and
// queueing them.
static void visitMovingSprites(benchmark::State& state) {
    setenv("PLAYER_HEADLESS", "1", 1);
    Director* director = Director::getInstance();
    auto* view = IMGUIGLViewImpl::createWithRect("bench", {0, 0, 960, 540}, 1, false);
    view->setDesignResolutionSize(960, 540);
    director->setOpenGLView(view);

    const auto texture = RefPtr<Texture2D>::adopt(new Texture2D);
    const std::vector<uint32_t> pixels(32 * 32, ~0u);
    texture->initWithData(pixels.data(), pixels.size() * 4, Texture2D::PixelFormat::RGBA8888, 32, 32, {32, 32});
    Scene* scene = Scene::create();
    std::vector<Sprite*> sprites;
    for (int i = 0; i < state.range(0); ++i) {
        sprites.push_back(Sprite::createWithTexture(texture));
        scene->addChild(sprites.back());
    }
    director->runWithScene(scene);
    director->mainLoop();

    float time = 0;
    for (auto _ : state) {
        time += 1;
        for (size_t i = 0; i < sprites.size(); ++i) {
            sprites[i]->setPosition(static_cast<float>(i % 960),
                                    static_cast<float>((i / 18 + static_cast<size_t>(time)) % 540));
        }
        scene->render(director->getRenderer());
        director->getRenderer()->render();
    }
    state.counters["drawCalls"] = director->getRenderer()->getStats().drawCalls;
    director->purge();
}
BENCHMARK(visitMovingSprites)->Arg(1000)->Arg(10000)->Unit(benchmark::kMicrosecond);
