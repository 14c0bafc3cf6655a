#include "data/Json.h"
#include "data/PlayData.h"
#include "data/SystemIds.h"
#include "object/World.h"
#include "PlayedGame.h"
#include "save/SaveDocument.h"

#include <benchmark/benchmark.h>

namespace {

// Measures the work in a scene with this number of objects.
template<class Work>
void run(benchmark::State& state, Work work) {
    const TestFolder folder;
    ObjectWorld world({object("'group': 1")}, {}, "'horzScreenCount': 200");
    for (int i = 0; i < state.range(0); ++i) world.create(1, {static_cast<float>(100 + 60 * i), 300});
    world.frames(5);
    for (auto _ : state) work();
}

void document(benchmark::State& state) {
    run(state, [] { benchmark::DoNotOptimize(norv::createSaveDocument()); });
}
void text(benchmark::State& state) {
    run(state, [&] {
        const std::string text = norv::data::json::write(norv::createSaveDocument());
        state.counters["bytes"] = static_cast<double>(text.size());
    });
}
void slot(benchmark::State& state) {
    run(state, [] { GameManager::getInstance()->saveData(); });
}

} // namespace

BENCHMARK(document)->Name("save/document")->Arg(200)->Arg(2000)->Unit(benchmark::kMillisecond);
BENCHMARK(text)->Name("save/document and text")->Arg(200)->Arg(2000)->Unit(benchmark::kMillisecond);
BENCHMARK(slot)->Name("save/slot on the disk")->Arg(200)->Arg(2000)->Unit(benchmark::kMillisecond);
