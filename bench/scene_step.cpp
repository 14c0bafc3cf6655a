#include "Lib/ObjectMovement.h"
#include "objects/World.h"

#include <benchmark/benchmark.h>

namespace {

// A scene of ten by ten screens with a floor every eighth row. Half of the objects are enemies that patrol by a program
// of two actions, a quarter stand in their way, and a quarter attack both. All walk, fall, run into each other and are
// animated.
const std::string body = "'horizontalMove': 1, 'collideWithTileGroupBit': 1, 'collideWithObjectGroupBit': 7, ";

std::string patrol() {
    const std::string afterTwoSeconds =
        "'changeConditionType': 0, 'linkConditionList': [{'id': 1, 'type': 16, 'waitTime': {'time': 600}}]";
    return "'actionList': " + listed({action(), action()}) +
           ", 'actionLinkList': " + listed({actionLink(1, 2, afterTwoSeconds), actionLink(2, 1, afterTwoSeconds)});
}

std::string floors() {
    std::string tiles;
    for (int column = 0; column < 200; ++column) {
        for (int row = 7; row < 150; row += 8) {
            tiles += (tiles.empty() ? "'" : ", '") + std::to_string(column) + "," + std::to_string(row) +
                     "': {'tilesetId': 1, 'x': 0, 'y': 0}";
        }
    }
    return tiles;
}

void SceneStep(benchmark::State& state) {
    ObjectWorld world({object(body + "'group': 1, " + patrol()), object(body + "'group': 2"),
                       object(body + "'group': 0, 'hitObjectGroupBit': 6")},
                      {},
                      "'horzScreenCount': 10, 'vertScreenCount': 10, 'gravityAccel': 0.35, 'gravityDirection': 180,"
                      "'layer1': {'tile': {" +
                          floors() + "}}",
                      "'imageList': [{'id': 1, 'filename': '" FIXTURES "three_by_two.png'}],"
                      "'tilesetList': [{'id': 1, 'imageId': 1, 'horzTileCount': 2, 'wallSetting': [15, 0]}]");
    const int count = static_cast<int>(state.range(0));
    for (int i = 0; i < count; ++i) {
        const auto x = static_cast<float>(50 + i * 397 % 6300), y = static_cast<float>(i * 7 % 18 * 256 + 220);
        norv::Object* object = world.create(i % 4 < 2 ? 1 : i % 4, {x, y});
        object->getObjectMovement()->setDirection({i % 2 ? 1.0f : -1.0f, 0});
    }
    world.frames(30);
    cocos2d::AutoreleasePool::getInstance().clear();
    for (auto _ : state) {
        world.frames(1);
        cocos2d::AutoreleasePool::getInstance().clear();
    }
}
BENCHMARK(SceneStep)->Arg(500)->Arg(2000)->Unit(benchmark::kMillisecond);

} // namespace
