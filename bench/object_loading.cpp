#include "data/Json.h"
#include "data/ObjectData.h"
#include "data/RecordLists.h"

#include <benchmark/benchmark.h>

#include <malloc.h>

// Besides tiles, action programs are the largest part of a project: many small records of many kinds.
namespace {

using namespace norv::data;

std::string repeat(const std::string& element, int count) {
    std::string list = "[";
    for (int id = 1; id <= count; ++id)
        list += (id > 1 ? R"(,{"id":)" : R"({"id":)") + std::to_string(id) + element + "}";
    return list + "]";
}

std::string manyObjects() {
    const std::string commands = repeat(R"(,"commandType":25,"ignored":false,"instanceConfigurable":false,"soundPlay":
        {"soundType":0,"seId":3,"voiceId":-1,"bgmId":-1,"loop":false,"fadein":false,"duration300":300,"volume":100})",
                                        4);
    const std::string actions = repeat(R"(,"name":"Action","a":255,"r":255,"g":255,"b":255,"animMotionId":1,
        "takeOverMotion":false,"jumpable":false,"ignoreMoveInput":false,"keepDirection":false,"ignoreGravity":false,
        "gravity":0,"moveSpeed":100,"upDownMoveSpeed":100,"jumpSpeed":100,"turnSpeed":100,"memo":"","x":10,"y":20,
        "width":100,"height":60,"objCommandList":)" +
                                           commands,
                                       12);
    const std::string conditions = repeat(R"(,"type":0,"ignored":false,"condAnd":true,"notFlag":false,"wallTouched":
        {"wallBit":8,"useTileGroup":false,"tileGroup":0})",
                                          2);
    const std::string links = repeat(R"(,"actionIdPair":[1,2],"priority":0,"a":255,"r":255,"g":255,"b":255,
        "changeConditionType":0,"noInput":false,"useInput":true,"inputConditionList":[],"linkConditionList":)" +
                                         conditions + R"(,"memo":"","coordList":[[10,20],[30,40]])",
                                     20);
    return repeat(R"(,"name":"Object","folder":false,"actionList":)" + actions + R"(,"actionLinkList":)" + links, 2000);
}

void readObjects(benchmark::State& state) {
    std::string text = manyObjects();
    const size_t size = text.size();
    rapidjson::Document document;
    json::parse(document, text);
    size_t memory = 0;
    for (auto _ : state) {
        const size_t before = mallinfo2().uordblks;
        cocos2d::RefPtr<cocos2d::__Dictionary> objects;
        {
            const cocos2d::AutoreleaseScope scope;
            objects = readDictionary<ObjectData>(document);
        }
        memory = mallinfo2().uordblks - before;
        state.PauseTiming();
        objects = nullptr;
        state.ResumeTiming();
    }
    state.SetBytesProcessed(static_cast<int64_t>(state.iterations() * size));
    state.counters["memory/file"] = static_cast<double>(memory) / static_cast<double>(size);
}

BENCHMARK(readObjects)->Unit(benchmark::kMillisecond);

} // namespace
