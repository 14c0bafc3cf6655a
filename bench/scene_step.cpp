#include "objects/World.h"

#include <benchmark/benchmark.h>

namespace {

// One step of a crowded scene: objects with a picture, walls, hit areas and an action in three groups.
void SceneStep(benchmark::State& state) {
    const int count = static_cast<int>(state.range(0));
    ObjectWorld world({object(), object("'group': 1, 'hitObjectGroupBit': 1"), object("'group': 2")}, {},
                      "'horzScreenCount': 20, 'vertScreenCount': 15");
    for (int i = 0; i < count; ++i) {
        const float x = static_cast<float>(i * 37 % 12700), y = static_cast<float>(i * 101 % 7100);
        world.create(i % 3 + 1, {x, y});
    }
    world.frames(3);
    for (auto _ : state) {
        world.frames(1);
        cocos2d::AutoreleasePool::getInstance().clear();
    }
    state.counters["each µs"] =
        benchmark::Counter(count, benchmark::Counter::kIsIterationInvariantRate | benchmark::Counter::kInvert);
}
BENCHMARK(SceneStep)->Arg(500)->Arg(2000)->Arg(8000)->Unit(benchmark::kMillisecond);

} // namespace
