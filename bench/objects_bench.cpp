#include "object/World.h"

#include "Lib/object/ObjectMovement.h"

#include <benchmark/benchmark.h>

using namespace norv;

namespace {

// Animated objects walk on one layer of a wide scene, too far apart to touch each other.
void run(benchmark::State& state, void (*step)(ObjectWorld&, const std::vector<Object*>&)) {
    ObjectWorld world({object("'horizontalMove': 1, 'group': 1, 'hitObjectGroupBit': 1")}, {},
                      "'horzScreenCount': 200");
    std::vector<Object*> objects;
    for (int i = 0; i < state.range(0); ++i) {
        objects.push_back(world.create(1, {static_cast<float>(100 + 60 * i), 300}));
        objects.back()->getObjectMovement()->setDirection({i % 2 ? 1.0f : -1.0f, 0});
    }
    world.frames(5);
    for (auto _ : state) step(world, objects);
    state.SetItemsProcessed(state.iterations() * state.range(0));
}

constexpr float dt = 1 / 60.0f;

void frame(benchmark::State& state) {
    run(state, [](ObjectWorld& world, const std::vector<Object*>&) { world.frames(1); });
}
void phases(benchmark::State& state) {
    run(state, [](ObjectWorld&, const std::vector<Object*>& objects) {
        for (Object* object : objects) object->objectUpdateBefore(dt);
        for (Object* object : objects) object->objectUpdateWallCollision(dt);
        for (Object* object : objects) object->objectUpdateAfter(dt);
        for (Object* object : objects) object->lateUpdate(dt);
    });
}
void removal(benchmark::State& state) {
    run(state, [](ObjectWorld& world, const std::vector<Object*>&) {
        world.create(1, {50, 50})->removeSelf(false, true, 0);
        cocos2d::AutoreleasePool::getInstance().clear();
    });
}

} // namespace

BENCHMARK(frame)->Name("objects/frame")->Arg(500)->Arg(2000)->Unit(benchmark::kMicrosecond);
BENCHMARK(phases)->Name("objects/phases")->Arg(500)->Arg(2000)->Unit(benchmark::kMicrosecond);
BENCHMARK(removal)->Name("objects/create and remove one")->Arg(2000)->Unit(benchmark::kMicrosecond);
