#include "Lib/tiles/TileMap.h"
#include "physics/PhysicsGame.h"

using namespace cocos2d;
using namespace norv;

// Solid tiles share boxes as far as neighbouring columns are alike.
TEST(PhysicsTiles, shareBoxes) {
    using Cells = std::vector<std::pair<int, int>>;
    const struct {
        const char* name;
        Cells cells;
        Cells owners; // of each one's box
    } cases[] = {
        {"column by column", {{2, 2}, {2, 3}, {3, 2}, {3, 3}, {4, 2}, {4, 3}}, Cells(6, {2, 2})},
        {"a longer column at the end",
         {{2, 2}, {2, 3}, {3, 2}, {3, 3}, {4, 2}, {4, 3}, {4, 4}},
         {{2, 2}, {2, 2}, {2, 2}, {2, 2}, {4, 2}, {4, 2}, {4, 2}}},
        {"alone", {{2, 2}}, {{-1, -1}}},
    };
    for (const auto& [name, cells, owners] : cases) {
        std::string tiles;
        for (const auto& [column, row] : cells) {
            tiles += (tiles.empty() ? "'" : ", '") + std::to_string(column) + "," + std::to_string(row) +
                     "': {'tilesetId': 1, 'x': 0, 'y': 0}";
        }
        PhysicsGame game({body(disk, 500, 50, 20, 20)}, {}, "'layer1': {'name': 'Front', 'tile': {" + tiles + "}}");
        const auto* map = static_cast<TileMap*>(game.layer()->getTileMapList()->getObjectAtIndex(0));
        Cells found;
        for (const auto& [column, row] : cells) {
            const Tile* tile = map->getTile(column, row);
            ASSERT_NE(tile, nullptr) << name;
            found.emplace_back(tile->getPhysicsMargedTileX(), tile->getPhysicsMargedTileY());
        }
        EXPECT_EQ(found, owners) << name;
    }
}
