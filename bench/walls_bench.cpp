#include "object/World.h"

#include <benchmark/benchmark.h>

#include <ctime>
#include <random>

using namespace cocos2d;
using namespace norv;

namespace {

// Objects of 32 × 32 in a scene of 10 × 10 screens with a floor in every eighth row of tiles.
struct Crowd : ObjectWorld {
    static constexpr int columns = 200, rows = 150;
    struct Walker {
        Object* object;
        Vec2 way;
    };
    std::vector<Walker> walkers;

    Crowd(int count, bool meetOthers) : ObjectWorld({definition(meetOthers)}, {}, scene(), project()) {
        std::mt19937 random(1);
        for (int i = 0; i < count; ++i) {
            const float x = static_cast<float>(random() % (columns * 32 - 200) + 100);
            const float y = static_cast<float>(random() % (rows / 8) + 1) * 256 - 32;
            walkers.push_back({create(1, {x, y}), {random() % 2 ? 2.0f : -2.0f, 0}});
        }
    }

    static std::string definition(bool meetOthers) {
        return object(std::string("'group': 1, 'collideWithTileGroupBit': 1, 'collideWithObjectGroupBit': ") +
                      (meetOthers ? "2" : "0"));
    }
    static std::string project() {
        const std::string walls = area(0, key(0, "0, 0, 32, 32"));
        const std::string image = "'imageList': [{'id': 1, 'filename': '" FIXTURES "three_by_two.png'}]";
        return image +
               ", 'tilesetList': [{'id': 1, 'imageId': 1, 'horzTileCount': 2, 'wallSetting': [15, 0]}],"
               "'animationList': " +
               listed({boxAnimation(
                   "'motionList': " +
                   listed({boxMotion(
                       "'directionList': " +
                       listed({direction("'imageHeight': 32, 'directionBit': 990,"
                                         "'frameList': " +
                                         listed({frame(300)}) + ", 'timelineInfoList': " + listed({walls}))}))}))});
    }
    static std::string scene() {
        std::string tiles;
        for (int column = 0; column < columns; ++column) {
            for (int row = 0; row < rows; ++row) {
                tiles += (tiles.empty() ? "'" : ",'") + std::to_string(column) + "," + std::to_string(row) +
                         "':{'tilesetId':1,'x':" + (row % 8 == 7 ? "0" : "1") + ",'y':0}";
            }
        }
        return "'horzScreenCount': 10, 'vertScreenCount': 10, 'layer1': {'tile': {" + tiles + "}}";
    }
};

enum Way { resting, walking, falling };

// Measures only the wall phase: the search for other objects' walls and the wall steps.
void wallPhase(benchmark::State& state, Way way, bool meetOthers) {
    Crowd crowd(static_cast<int>(state.range(0)), meetOthers);
    const auto frame = [&] {
        for (Crowd::Walker& walker : crowd.walkers) {
            const float x = walker.object->getPosition().x;
            if (x < 100 || x > Crowd::columns * 32 - 100) walker.way.x = x < 100 ? 2 : -2;
            if (way == walking) walker.object->addPosition(walker.way);
            if (way == falling) walker.object->addPosition({walker.way.x, -3});
        }
        const std::clock_t start = std::clock(); // processor time, so that other programs don't count
        crowd.layer()->prepareWalls();
        for (const Crowd::Walker& walker : crowd.walkers) walker.object->objectUpdateWallCollision(1 / 60.0f);
        const std::clock_t end = std::clock();
        for (const Crowd::Walker& walker : crowd.walkers) walker.object->noteWallAreas();
        return static_cast<double>(end - start) / CLOCKS_PER_SEC;
    };
    for (int i = 0; i < 5; ++i) frame();
    for (auto _ : state) state.SetIterationTime(frame());
}

} // namespace

BENCHMARK_CAPTURE(wallPhase, resting, resting, false)->Arg(2000)->UseManualTime()->Unit(benchmark::kMicrosecond);
BENCHMARK_CAPTURE(wallPhase, walking, walking, false)->Arg(2000)->UseManualTime()->Unit(benchmark::kMicrosecond);
BENCHMARK_CAPTURE(wallPhase, landing, falling, false)->Arg(2000)->UseManualTime()->Unit(benchmark::kMicrosecond);
BENCHMARK_CAPTURE(wallPhase, walking among others, walking, true)
    ->Arg(500)
    ->Arg(2000)
    ->UseManualTime()
    ->Unit(benchmark::kMicrosecond);
