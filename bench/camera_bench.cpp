#include "Lib/scene/Camera.h"
#include "object/World.h"

#include <benchmark/benchmark.h>

namespace {

// The cost of the camera and of the search for screen effects in a crowded scene without effects. The camera follows an
// object or stands still.
void CameraStep(benchmark::State& state) {
    const bool followed = state.range(0);
    ObjectWorld world({object(followed ? "'operatable': true" : "")}, {}, "'horzScreenCount': 20");
    for (int i = 0; i < 2000; ++i) world.create(1, {static_cast<float>(i * 37 % 12700), 240});
    world.frames(3);
    for (auto _ : state) {
        world.scene->getCamera()->update(1 / 60.0f);
        world.scene->updateSceneRenderTextureList(1 / 60.0f, false, -1);
    }
}
BENCHMARK(CameraStep)->ArgName("followed")->Arg(1)->Arg(0)->Unit(benchmark::kMicrosecond);

} // namespace
