#include "Lib/object/ObjectMovement.h"
#include "Lib/object/ObjectVisible.h"
#include "object/World.h"

#include <benchmark/benchmark.h>

#include <vector>

namespace {

// The time that moving, and being visible, take in a frame of 2,000 falling, walking objects.
struct Crowd {
    explicit Crowd(const std::string& members)
        : world({object("'horizontalMove': 2, 'gravity': 100" + members)}, {},
                "'gravityAccel': 0.5, 'gravityDirection': 180") {
        for (int i = 0; i < 2000; ++i) {
            objects.push_back(world.create(1, {static_cast<float>(i % 600), static_cast<float>(i % 400)}));
            objects.back()->getObjectMovement()->setDirection({i % 2 ? 1.0f : -1.0f, 0});
        }
        world.frames(2);
    }
    ObjectWorld world;
    std::vector<norv::Object*> objects;
};

void Movement(benchmark::State& state, const char* members) {
    const Crowd crowd(members);
    for (auto _ : state) {
        for (norv::Object* object : crowd.objects) object->getObjectMovement()->update(1 / 60.0f);
    }
}
BENCHMARK_CAPTURE(Movement, walking, "")->Unit(benchmark::kMicrosecond);
BENCHMARK_CAPTURE(Movement, accelerated, ", 'normalAccelMove': true")->Unit(benchmark::kMicrosecond);
BENCHMARK_CAPTURE(Movement, tanks, ", 'moveType': 1")->Unit(benchmark::kMicrosecond);

void Visibility(benchmark::State& state) {
    const Crowd crowd("");
    for (auto _ : state) {
        for (norv::Object* object : crowd.objects) object->updateVisible(1 / 60.0f);
    }
}
BENCHMARK(Visibility)->Unit(benchmark::kMicrosecond);

} // namespace
