#include "base/Director.h"
#include "Lib/object/ObjectMovement.h"
#include "Lib/tiles/TileMap.h"
#include "object/World.h"
#include "render/Renderer.h"
#include "render/RenderTexture.h"

#include <benchmark/benchmark.h>

using namespace cocos2d;

namespace {

// A whole frame of a large level on a screen of 1280 × 720, without the driver's part of the drawing. The level has a
// background that scrolls, two layers full of tiles, some of them animated, and 500 animated objects of four kinds that
// walk to and fro on floors. These are spread over the level, or all of them are in view.
constexpr int columns = 120, rows = 90;

std::string tiles(bool isGround) {
    std::string tiles;
    for (int column = 0; column < columns; ++column) {
        for (int row = 0; row < rows; ++row) {
            const bool isFloor = row % 6 == 5;
            if (isGround && !isFloor) continue;
            tiles += (tiles.empty() ? "'" : ", '") + std::to_string(column) + "," + std::to_string(row) +
                     "': {'tilesetId': 1, 'x': " + std::to_string(isGround ? 0 : 1 + column % 16 / 15) + ", 'y': 0}";
        }
    }
    return "{'tile': {" + tiles + "}}";
}

std::string walker(int sheet) {
    return "'originType': 2, 'resourceInfoList': [{'id': 1, 'image': true, 'imageId': " + std::to_string(sheet) +
           ", 'hdivCount': 4, 'vdivCount': 2}], 'motionList': " +
           listed({boxMotion("'directionList': " +
                             listed({boxDirection("'frameList': " +
                                                  listed({frame(30, "'imageTileX': 0"), frame(30, "'imageTileX': 1"),
                                                          frame(30, "'imageTileX': 2")}))}))});
}

std::string image(const char* file) {
    return std::string("'filename': '" FIXTURES) + file + "', 'texWidth': 128, 'texHeight': 96";
}

struct Level : ObjectWorld {
    Level()
        : ObjectWorld({kind(1), kind(2), kind(3), kind(4)}, {},
                      "'horzScreenCount': 3, 'vertScreenCount': 4, 'gravityAccel': 0.35, 'gravityDirection': 180,"
                      "'setBgImageFlag': true, 'bgImageId': 1, 'bgMoveSpeedX': 50, 'bgImagePlacement': 1,"
                      "'layerMoveSpeed': [100, 80], 'layer1': " +
                          tiles(true) + ", 'layer2': " + tiles(false),
                      "'screenWidth': 1280, 'screenHeight': 720, 'animationList': " +
                          listed({walker(1), walker(2), walker(3), walker(1)}) + ", 'imageList': " +
                          listed({image("shaders.png"), image("moving_sprite.png"), image("three_by_two.png")}) +
                          ", 'tilesetList': [{'id': 1, 'imageId': 1, 'horzTileCount': 4, 'wallSetting': [15, 0, 0],"
                          "'tileData': {'2': {'tileAnimation': [[1, 0, 30], [2, 0, 30]]}}}]") {}

    static std::string kind(int animation) {
        return object("'group': 1, 'horizontalMove': 1, 'collideWithTileGroupBit': 1, 'animationId': " +
                      std::to_string(animation));
    }
};

void LevelFrame(benchmark::State& state) {
    const Level level;
    const bool allInView = state.range(0);
    std::vector<norv::Object*> objects;
    for (int i = 0; i < 500; ++i) {
        const Vec2 place = allInView
                               ? Vec2(static_cast<float>(20 + i * 2), static_cast<float>(150 + i % 3 * 192))
                               : Vec2(static_cast<float>(20 + i * 397 % 3800), static_cast<float>(150 + i % 14 * 192));
        objects.push_back(level.create(1 + i % 4, place));
    }
    Renderer* renderer = Director::getInstance()->getRenderer();
    const RefPtr<RenderTexture> screen = RenderTexture::create(1280, 720);
    int frames = 0;
    const auto frame = [&] {
        if (frames++ % 60 == 0) {
            const float way = frames % 120 == 1 ? 1 : -1;
            for (norv::Object* object : objects) object->getObjectMovement()->setDirection({way, 0});
        }
        level.scene->update(1 / 60.0f);
        GameManager::visitScene(renderer, level.scene, screen);
        renderer->render();
        AutoreleasePool::getInstance().clear();
    };
    for (int i = 0; i < 60; ++i) frame();
    for (auto _ : state) frame();
    state.counters["drawCalls"] = renderer->getStats().drawCalls;
    state.counters["triangles"] = renderer->getStats().triangles;
}
BENCHMARK(LevelFrame)->ArgName("allInView")->Arg(0)->Arg(1)->Unit(benchmark::kMillisecond);

} // namespace
