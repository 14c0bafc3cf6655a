#include "Lib/scene/SceneLayer.h"
#include "Lib/tiles/Slope.h"
#include "Lib/tiles/TileMap.h"
#include "scene/World.h"

#include <benchmark/benchmark.h>

#include <random>

using namespace cocos2d;
using namespace norv;

namespace {

// A layer of 10 × 10 screens with a floor every eighth row, other tiles behind everything, 100 slopes, and characters
// of 32 × 48 that stand on the floors.
struct Land : World {
    static constexpr int columns = 200, rows = 150;

    explicit Land(int characters) : World(document()), layer(enter(1)->getSceneLayer(1)) {
        std::mt19937 random(1);
        for (int i = 0; i < characters; ++i) {
            const auto x = static_cast<float>(random() % (columns * 32 - 32));
            const float floor = static_cast<float>(random() % (rows / 8)) * 8 * 32 + 32;
            areas.push_back({x, floor, 32, 48});
        }
    }

    static std::string document() {
        std::string tiles, slopes;
        for (int column = 0; column < columns; ++column) {
            for (int row = 0; row < rows; ++row) {
                tiles += (tiles.empty() ? "'" : ",'") + std::to_string(column) + "," + std::to_string(row) +
                         "':{'tilesetId':1,'x':" + (row % 8 == 7 ? "0" : "1") + ",'y':0}";
            }
        }
        for (int i = 0; i < 100; ++i) {
            const int x = i * 60, y = i % 18 * 256 + 200;
            slopes += (i ? ",{'id':" : "{'id':") + std::to_string(i + 1) +
                      ",'partType':2,'layerIndex':0,'othersType':4,'slope':{'startX':" + std::to_string(x) +
                      ",'startY':" + std::to_string(y) + ",'endX':" + std::to_string(x + 60) +
                      ",'endY':" + std::to_string(y + 40) + "}}";
        }
        return "'imageList': [{'id': 1, 'filename': '" SOURCE_FOLDER "tests/fixtures/three_by_two.png'}],"
               "'tilesetList': [{'id': 1, 'imageId': 1, 'horzTileCount': 2, 'wallSetting': [15, 0]}],"
               "'sceneList': [{'id': 1, 'horzScreenCount': 10, 'vertScreenCount': 10, 'scenePartList': [" +
               slopes + "], 'layer1': {'tile': {" + tiles + "}}}]";
    }

    SceneLayer* const layer;
    std::vector<Rect> areas;
};

// The queries of one wall step, for each character: walls on the way, twice walls around it, all tiles under it,
// slopes.
void WallQueries(benchmark::State& state) {
    const Land land(static_cast<int>(state.range(0)));
    std::vector<Tile*> tiles;
    std::vector<Slope*> slopes;
    float sum = 0;
    for (auto _ : state) {
        for (const Rect& area : land.areas) {
            const Vec2 lower = area.origin, upper(area.getMaxX(), area.getMaxY()), one(1, 1);
            const auto readAll = [&] {
                for (const Tile* tile : tiles) {
                    sum += tile->convertToLayerSpaceRect().getMinX() + static_cast<float>(tile->getWallBit());
                }
                tiles.clear();
            };
            land.layer->getCollisionTileList(lower, upper, {4, -0.35f}, tiles);
            readAll();
            for (int i = 0; i < 2; ++i) {
                land.layer->getCollisionTileList(lower - one, upper + one, {}, tiles);
                readAll();
            }
            land.layer->getCollisionTileOverlapList(area.origin, area.origin, tiles);
            readAll();
            slopes.clear();
            land.layer->getCollisionSlopeList(lower, upper, {4, -0.35f}, slopes);
        }
    }
    benchmark::DoNotOptimize(sum);
}

// The full hit test of characters that walk on slopes.
void SlopeWalk(benchmark::State& state) {
    const Land land(1);
    const Slope* slope = Slope::create({0, 4800}, {1000, 4000}, false, false, land.layer->getSceneData());
    Slope::Mover walker;
    walker.hasGravity = true;
    for (auto _ : state) {
        for (int i = 0; i < 2000; ++i) {
            bool below, landed, passing;
            Vec2 move(4, 0);
            const Rect area(static_cast<float>(i % 900), static_cast<float>(i % 900 + 32) * 0.8f + 0.1f, 32, 48);
            benchmark::DoNotOptimize(slope->checkHit({area.origin + move, area.size}, area, move, false, false, &below,
                                                     &landed, &passing, false, 0, walker, {}));
        }
    }
}

void LoadTileMap(benchmark::State& state) {
    Land land(0);
    for (auto _ : state) land.enter(1);
}

BENCHMARK(WallQueries)->Arg(500)->Arg(2000)->Unit(benchmark::kMicrosecond);
BENCHMARK(SlopeWalk)->Unit(benchmark::kMicrosecond);
BENCHMARK(LoadTileMap)->Unit(benchmark::kMillisecond);

} // namespace
