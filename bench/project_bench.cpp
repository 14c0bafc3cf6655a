#include "data/Json.h"
#include "data/ProjectData.h"
#include "platform/Platform.h"

#include <benchmark/benchmark.h>

#include <fstream>
#include <iterator>
#include <malloc.h>
#include <rapidjson/stringbuffer.h>
#include <rapidjson/writer.h>

// Loading a large project: parsing the document and making the records. It should take no longer than three times the
// parser's own time, and leave less than three times the file's size in memory.
namespace {

using namespace norv::data;
using rapidjson::Value;

void repeat(rapidjson::Document& document, const char* list, int count) {
    auto& allocator = document.GetAllocator();
    Value& elements = document[list];
    for (int id = 1000; id < 1000 + count; ++id) {
        Value copy(elements[0], allocator);
        copy["id"] = id;
        elements.PushBack(copy, allocator);
    }
}

// A layer of 100 by 80 tiles; every tenth tile is put together from quarters.
Value createTiles(rapidjson::Document& document) {
    auto& allocator = document.GetAllocator();
    const Value& pieced = document["sceneList"][0]["layer2"]["tile"]["3,12"];
    Value tiles(rapidjson::kObjectType);
    for (int cell = 0; cell < 8000; ++cell) {
        const std::string name = std::to_string(cell % 100) + "," + std::to_string(cell / 100);
        Value tile(pieced, allocator);
        if (cell % 10 != 0) tile.RemoveMember("subtileInfo");
        tiles.AddMember(Value(name.c_str(), allocator), tile, allocator);
    }
    return tiles;
}

// About 50 MB. Two thirds are placed tiles, the rest is everything else that a project can hold.
std::string createProjectText() {
    std::ifstream file(SOURCE_FOLDER "tests/fixtures/whole_project.json");
    const std::string text{std::istreambuf_iterator<char>(file), {}};
    rapidjson::Document document;
    document.Parse(text.c_str());
    document["sceneList"][0]["layer1"]["tile"] = createTiles(document);
    repeat(document, "sceneList", 100);
    repeat(document, "objectList", 350);
    repeat(document, "animationList", 1000);
    repeat(document, "transitionPortalList", 100);
    rapidjson::StringBuffer buffer;
    rapidjson::Writer<rapidjson::StringBuffer> writer(buffer);
    document.Accept(writer);
    return buffer.GetString();
}

const std::string& projectText() {
    static const std::string text = createProjectText();
    return text;
}

size_t memoryInUse() { return mallinfo2().uordblks + mallinfo2().hblkhd; }

void parseProject(benchmark::State& state) {
    for (auto _ : state) {
        state.PauseTiming();
        malloc_trim(0); // a project is loaded once, into memory that is new to the program
        state.ResumeTiming();
        rapidjson::Document document;
        document.Parse(projectText().c_str());
        benchmark::DoNotOptimize(document);
    }
    state.SetBytesProcessed(static_cast<int64_t>(state.iterations() * projectText().size()));
}

void loadProject(benchmark::State& state) {
    cocos2d::setLogReceiver([](const std::string&) {}); // drops the lines about missing pictures
    size_t memory = 0;
    for (auto _ : state) {
        state.PauseTiming();
        const size_t before = memoryInUse();
        auto text = std::make_unique<std::string>(projectText());
        malloc_trim(0);
        state.ResumeTiming();
        cocos2d::RefPtr<ProjectData> project;
        {
            const cocos2d::AutoreleaseScope scope;
            json::Allocator allocator = json::allocatorFor(*text);
            rapidjson::Document document(&allocator);
            json::parse(document, *text);
            project = ProjectData::create(document, "");
        }
        state.PauseTiming();
        text = nullptr;
        memory = memoryInUse() - before;
        project = nullptr;
        state.ResumeTiming();
    }
    state.SetBytesProcessed(static_cast<int64_t>(state.iterations() * projectText().size()));
    state.counters["memory/file"] = static_cast<double>(memory) / static_cast<double>(projectText().size());
}

BENCHMARK(loadProject)->Unit(benchmark::kMillisecond);
BENCHMARK(parseProject)->Unit(benchmark::kMillisecond);

} // namespace
