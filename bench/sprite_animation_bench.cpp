#include "AllocationCount.h"
#include "base/Director.h"
#include "external/spriteanimation/SpriteFile.h"
#include "external/spriteanimation/SSPlayerControl.h"
#include "platform/GLView.h"
#include "render/Renderer.h"
#include "spriteanimation/SpriteFile.h"

#include <benchmark/benchmark.h>

using namespace cocos2d;

namespace {

// Thirty parts in a chain of limbs, each of which turns in every frame. The last parts of the chain add light.
std::string describe(int64_t lights) {
    std::string parts = "{'name': 'root'}", values;
    for (int i = 1; i < 30; ++i) {
        const std::string name = "'" + std::to_string(i) + "'";
        const std::string parent = i % 5 == 1 ? "'root'" : "'" + std::to_string(i - 1) + "'";
        parts += ", {'name': " + name + ", 'parent': " + parent + (i < 30 - lights ? "}" : ", 'blend': 'add'}");
        values += (i > 1 ? ", " : "") + name + ": {'cell': 0, 'x': 2, 'rotation': {'0': 0, '29': " + std::to_string(i) +
                  "0}}";
    }
    return "{'images': '" FIXTURES "', 'maps': [{'image': 'three_by_two.png', 'size': [3, 2]}],"
           "'cells': [{'map': 0, 'rect': [0, 0, 3, 2]}], 'packs': [{'name': 'a', 'parts': [" +
           parts + "], 'animations': [{'name': 'a', 'frames': 30, 'parts': {" + values + "}}]}]}";
}

void SpriteAnimations(benchmark::State& state) {
    Director* director = Director::getInstance();
    if (!director->getOpenGLView()) {
        std::getenv("DISPLAY") ? unsetenv("PLAYER_HEADLESS") : setenv("PLAYER_HEADLESS", "1", 1);
        auto* view = IMGUIGLViewImpl::createWithRect("bench", {0, 0, 816, 624}, 1, false);
        view->setDesignResolutionSize(816, 624);
        director->setOpenGLView(view);
    }
    const std::string file = makeSpriteFile(describe(state.range(1)));
    const RefPtr<ss::ResourceSet> set =
        ss::readSpriteFile({reinterpret_cast<const uint8_t*>(file.data()), file.size()}, "");
    std::vector<RefPtr<ss::SSPlayerControl>> characters;
    for (int i = 0; i < state.range(0); ++i) {
        const auto character = RefPtr<ss::SSPlayerControl>::adopt(new ss::SSPlayerControl);
        character->getPlayer()->setData(set);
        character->getPlayer()->play("a/a", 0, i % 30);
        character->setPosition(static_cast<float>(30 + i % 20 * 38), static_cast<float>(30 + i / 20 * 56));
        characters.push_back(character);
    }
    Renderer* renderer = director->getRenderer();
    const auto frame = [&] {
        for (ss::SSPlayerControl* character : characters) {
            character->update(1 / 60.0f);
            character->visit(renderer, Mat4::IDENTITY, 0);
        }
    };
    frame();
    renderer->render();
    const size_t before = allocations;
    for (auto _ : state) {
        frame();
        state.PauseTiming();
        renderer->render();
        state.ResumeTiming();
    }
    state.counters["allocations"] = static_cast<double>(allocations - before) / static_cast<double>(state.iterations());
    state.counters["drawCalls"] = renderer->getStats().drawCalls;
    state.counters["parts"] = renderer->getStats().entries;
}

BENCHMARK(SpriteAnimations)
    ->ArgNames({"characters", "lights"})
    ->Args({200, 0})
    ->Args({200, 10})
    ->Args({400, 0})
    ->Unit(benchmark::kMicrosecond);

} // namespace
