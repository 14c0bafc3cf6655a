#include "data/Json.h"
#include "data/SceneData.h"

#include <benchmark/benchmark.h>

#include <malloc.h>

// Placed tiles are the largest part of a project, so they decide how long loading takes and how much memory it needs.
namespace {

using namespace norv::data;

std::string largeScene(bool pieced) {
    std::string text = R"({"id": 1, "layer1": {"name": "ground", "tile": {)";
    const char* separator = "";
    for (int row = 0; row < 1000; ++row) { // not the order that layers keep
        for (int column = 0; column < 1000; ++column) {
            text += separator;
            text += '"' + std::to_string(column) + ',' + std::to_string(row) + R"(":{"tilesetId":12,"x":)" +
                    std::to_string(row % 16) + R"(,"y":3)";
            if (pieced) text += R"(,"subtileInfo":[[10,2],[11,2],[10,3],[11,3]])";
            text += '}';
            separator = ",";
        }
    }
    return text + "}}}";
}

size_t memoryInUse() { return mallinfo2().uordblks + mallinfo2().hblkhd; }

void parse(benchmark::State& state) {
    const std::string scene = largeScene(state.range(0));
    for (auto _ : state) {
        std::string text = scene;
        rapidjson::Document document;
        benchmark::DoNotOptimize(json::parse(document, text));
    }
    state.SetBytesProcessed(static_cast<int64_t>(state.iterations() * scene.size()));
}

void parseAndRead(benchmark::State& state) {
    const std::string scene = largeScene(state.range(0));
    size_t memory = 0;
    for (auto _ : state) {
        const size_t before = memoryInUse();
        cocos2d::RefPtr<SceneData> record;
        {
            const cocos2d::AutoreleaseScope scope;
            std::string text = scene;
            rapidjson::Document document;
            json::parse(document, text);
            record = SceneData::create(document, {32, 32});
        }
        memory = memoryInUse() - before;
        state.PauseTiming();
        record = nullptr;
        state.ResumeTiming();
    }
    state.SetBytesProcessed(static_cast<int64_t>(state.iterations() * scene.size()));
    state.counters["memory/file"] = static_cast<double>(memory) / static_cast<double>(scene.size());
}

BENCHMARK(parse)->ArgName("pieced")->Arg(0)->Arg(1)->Unit(benchmark::kMillisecond);
BENCHMARK(parseAndRead)->ArgName("pieced")->Arg(0)->Arg(1)->Unit(benchmark::kMillisecond);

} // namespace
