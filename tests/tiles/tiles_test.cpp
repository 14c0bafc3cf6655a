#include "data/SceneData.h"
#include "Lib/geometry/Vertex4.h"
#include "Lib/scene/SceneLayer.h"
#include "Lib/tiles/TileMap.h"
#include "render/SpriteBatchNode.h"
#include "scene/World.h"

#include <gmock/gmock.h>
#include <gtest/gtest.h>

using namespace cocos2d;
using namespace norv;
using testing::ElementsAre;
using testing::IsEmpty;

namespace {

// A scene with tiles of 32 × 32 on its layer 1. Cell 0 of the tileset is solid, 1 has no walls, 2 only a top, 3 moves.
struct TiledScene : World {
    explicit TiledScene(const std::string& tiles, const std::string& screen = "")
        : World(screen + R"('imageList': [{'id': 1, 'filename': ')" FIXTURES R"(three_by_two.png'}],
            'tilesetList': [{'id': 1, 'imageId': 1, 'horzTileCount': 4, 'vertTileCount': 1, 'wallSetting': [15, 0, 1, 0],
                             'tileData': {'3': {'tileAnimation': [[3, 0, 30], [1, 2, 60]]}}},
                            {'id': 2, 'imageId': 7, 'horzTileCount': 4, 'wallSetting': [15]}],
            'sceneList': [{'id': 1, 'horzScreenCount': 1, 'vertScreenCount': 1, 'limitAreaWidth': 640,
                           'limitAreaHeight': 480, 'layer1': {'tile': {)" +
                tiles + "}}}]"),
          record(GameManager::getInstance()->getProjectData()->getSceneData(1)) {}
    SceneLayer* show() { return enter(1)->getSceneLayer(1); }
    const TileMap* showMap() { return static_cast<TileMap*>(show()->getTileMapList()->getObjectAtIndex(0)); }

    data::SceneData* const record;
};

std::string tileAt(int column, int row, int cell = 0, int tileset = 1) {
    return "'" + std::to_string(column) + "," + std::to_string(row) + "': {'tilesetId': " + std::to_string(tileset) +
           ", 'x': " + std::to_string(cell) + ", 'y': 0}";
}

std::vector<std::string> describe(const std::vector<Tile*>& tiles) {
    std::vector<std::string> names;
    for (const Tile* tile : tiles) {
        names.push_back(tile->getType() == Tile::limit
                            ? tile->getName()
                            : std::to_string(tile->getTileX()) + "," + std::to_string(tile->getTileY()));
    }
    return names;
}

std::vector<std::string> wallsNear(const SceneLayer* layer, Rect area, Vec2 move = {}) {
    std::vector<Tile*> tiles;
    layer->getCollisionTileList(area.origin, {area.getMaxX(), area.getMaxY()}, move, tiles);
    return describe(tiles);
}

} // namespace

TEST(Tiles, areFoundFromEverySideAsSoonAsAnAreaTouchesThem) {
    TiledScene scene(tileAt(5, 6));
    const SceneLayer* layer = scene.show();
    const Rect tile(160, 256, 32, 32);
    const Size size(20, 40);
    const struct {
        const char* side;
        Vec2 touching; // lower left corner of the area
        Vec2 away;
    } cases[] = {
        {"left", {tile.getMinX() - size.width, 260}, {-1, 0}},
        {"right", {tile.getMaxX(), 260}, {1, 0}},
        {"below", {165, tile.getMinY() - size.height}, {0, -1}},
        {"above", {165, tile.getMaxY()}, {0, 1}},
        {"corner", {tile.getMaxX(), tile.getMaxY()}, {1, 1}},
        {"opposite corner", {tile.getMinX() - size.width, tile.getMinY() - size.height}, {-1, -1}},
    };
    for (const auto& [side, touching, away] : cases) {
        EXPECT_THAT(wallsNear(layer, {touching, size}), ElementsAre("5,6")) << side;
        EXPECT_THAT(wallsNear(layer, {touching + away * 0.5f, size}), IsEmpty()) << side;
        EXPECT_THAT(wallsNear(layer, {touching + away * 100, size}, away * 150), ElementsAre("5,6"))
            << side << " moved";
    }
}

TEST(Tiles, comeRowByRowWithTheLimitsOfTheScene) {
    TiledScene scene(tileAt(0, 0) + "," + tileAt(1, 0, 1) + "," + tileAt(0, 1, 2) + "," + tileAt(1, 1));
    const SceneLayer* layer = scene.show();
    const Rect corner(1, 420, 40, 70);
    EXPECT_THAT(wallsNear(layer, corner), ElementsAre("0,0", "0,1", "1,1", "limitTileUp"));
    EXPECT_THAT(wallsNear(layer, {-500, -500, 2000, 2000}),
                ElementsAre("0,0", "0,1", "1,1", "limitTileLeft", "limitTileRight", "limitTileUp", "limitTileDown"));
    const float nowhere = std::numeric_limits<float>::quiet_NaN();
    EXPECT_THAT(wallsNear(layer, {nowhere, nowhere, 32, 32}), testing::Not(testing::Contains("0,0")));

    std::vector<Tile*> all;
    layer->getCollisionTileOverlapList(corner.origin, {corner.getMaxX(), corner.getMaxY()}, all);
    EXPECT_THAT(describe(all), ElementsAre("0,0", "1,0", "0,1", "1,1"));

    // The bounds of this turned square hold all four tiles, but the square itself reaches only two.
    const Vertex4 diamond({16, 464}, {31, 449}, {16, 434}, {1, 449});
    std::vector<Tile*> reached;
    layer->getCollisionTileList(diamond, reached);
    EXPECT_THAT(describe(reached), ElementsAre("0,0", "0,1"));

    scene.record->setDisableLimitArea(true);
    EXPECT_THAT(wallsNear(layer, corner), ElementsAre("0,0", "0,1", "1,1"));
}

TEST(Tiles, limitsStandRoundTheArea) {
    TiledScene scene(tileAt(0, 0));
    scene.record->setLimitAreaX(64);
    scene.record->setLimitAreaY(32);
    scene.record->setLimitAreaWidth(320);
    scene.record->setLimitAreaHeight(160);
    const TileMap* map = scene.showMap();
    const Rect expected[] = {{32, 288, 32, 160}, {384, 288, 32, 160}, {64, 448, 320, 32}, {64, 256, 320, 32}};
    for (int side = 0; side < 4; ++side) {
        const LimitTile* limit = map->getLimitTileList()[side];
        EXPECT_EQ(limit->convertToLayerSpaceRect(), expected[side]) << limit->getName();
        EXPECT_EQ(limit->getWallBit(), 15);
    }
}

TEST(Tiles, areCutWhereTheSceneEnds) {
    TiledScene scene(tileAt(0, 3) + "," + tileAt(3, 0) + "," + tileAt(3, 3) + "," + tileAt(1, 1),
                     "'screenWidth': 104, 'screenHeight': 120, ");
    const struct {
        int column, row;
        Rect area;
    } cases[] = {{1, 1, {32, 56, 32, 32}}, {3, 0, {96, 88, 8, 32}}, {0, 3, {0, 0, 32, 24}}, {3, 3, {96, 0, 8, 24}}};
    const TileMap* map = scene.showMap();
    for (const auto& [column, row, area] : cases) {
        ASSERT_TRUE(map->getTile(column, row)) << column << "," << row;
        EXPECT_EQ(map->getTile(column, row)->convertToLayerSpaceRect(), area) << column << "," << row;
    }
    EXPECT_FALSE(map->getTile(4, 0));
    EXPECT_FALSE(map->getTile(-1, 0));
}

TEST(Tiles, ofFourPiecesAreCutWhereTheSceneEnds) {
    TiledScene quartered("'3,3': {'tilesetId': 1, 'x': 0, 'y': 0, 'subtileInfo': [[0, 0], [1, 0], [0, 1], [1, 1]]}",
                         "'screenWidth': 116, 'screenHeight': 120, ");
    const Tile* tile = quartered.showMap()->getTile2(3, 3);
    EXPECT_EQ(tile->convertToLayerSpaceRect(), Rect(96, 0, 20, 24));
    const Rect areas[] = {{0, 8, 16, 16}, {16, 8, 4, 16}, {0, 0, 16, 8}, {16, 0, 4, 8}};
    for (int i = 0; i < 4; ++i) {
        const Node* quarter = tile->getChildren()[i];
        EXPECT_EQ(Rect(quarter->getPosition(), quarter->getContentSize()), areas[i]) << i;
    }
}

TEST(Tiles, withoutPictureAreLeftOut) {
    TiledScene scene(tileAt(0, 0, 0, 2) + "," + tileAt(1, 0, 0, 77) + "," + tileAt(2, 0));
    EXPECT_THAT(wallsNear(scene.show(), {1, 440, 90, 20}), ElementsAre("2,0"));
}

TEST(Tiles, comeOnceForEachMapOfASceneThatRepeats) {
    TiledScene scene(tileAt(2, 2));
    scene.record->setHorizontalLoop(true);
    EXPECT_THAT(wallsNear(scene.show(), {70, 400, 10, 10}), ElementsAre("2,2", "2,2", "2,2"));
}

TEST(Tiles, showTheirAnimationWholeAndInQuarters) {
    TiledScene scene(tileAt(0, 0, 3) + ", '1,0': {'tilesetId': 1, 'x': 3, 'y': 0, "
                                       "'subtileInfo': [[6, 0], [7, 0], [6, 1], [7, 1]]}");
    const TileMap* map = scene.showMap();
    Tile* whole = map->getTile2(0, 0);
    Tile* quartered = map->getTile2(1, 0);
    ASSERT_EQ(quartered->getChildrenCount(), 4);
    const auto* lowerLeft = static_cast<Sprite*>(quartered->getChildren()[2].get());
    EXPECT_EQ(lowerLeft->getPosition(), Vec2(0, 0));
    EXPECT_EQ(quartered->convertToLayerSpaceRect(), Rect(32, 448, 32, 32));

    const struct {
        float seconds; // since the frame before
        Vec2 whole, quarter;
    } frames[] = {{0, {96, 0}, {96, 16}},    {0.095f, {96, 0}, {96, 16}}, {0.01f, {32, 64}, {32, 80}},
                  {0.2f, {96, 0}, {96, 16}}, {0.3f, {96, 0}, {96, 16}},   {0.1f, {32, 64}, {32, 80}}};
    for (const auto& [seconds, wholePlace, quarterPlace] : frames) {
        whole->update(seconds);
        quartered->update(seconds);
        EXPECT_EQ(whole->getTextureRect().origin, wholePlace) << whole->getDelta();
        EXPECT_EQ(lowerLeft->getTextureRect().origin, quarterPlace) << whole->getDelta();
    }
}

TEST(Tiles, goToTheGraphicsCardOnlyWhenTheirPictureChanges) {
    TiledScene scene(tileAt(0, 0) + "," + tileAt(1, 0, 3) + "," + tileAt(2, 0) + "," + tileAt(3, 0));
    auto* map = static_cast<TileMap*>(scene.show()->getTileMapList()->getObjectAtIndex(0));
    ASSERT_EQ(map->getChildrenCount(), 1);
    auto* batch = static_cast<SpriteBatchNode*>(map->getChildren()[0].get());
    std::vector<int> uploads;
    for (int frame = 0; frame < 8; ++frame) {
        map->update(1 / 60.0f);
        map->visit();
        uploads.push_back(batch->getUploadedQuads());
    }
    EXPECT_THAT(uploads, ElementsAre(4, 0, 0, 0, 0, 1, 0, 0)); // the second picture comes after 30 ticks
}
