#include "data/LayerData.h"

#include "data/Json.h"
#include "data/Mistakes.h"
#include "data/Tile.h"

#include <algorithm>
#include <utility>
#include <vector>

namespace norv::data {

namespace {

// Sorting a million tiles by a number beside the pointer is quicker than by looking into the tiles.
struct PlacedTile {
    int64_t place; // rises from top to bottom, then from column to column
    cocos2d::RefPtr<Tile> tile;

    explicit PlacedTile(cocos2d::RefPtr<Tile> placed)
        : place((static_cast<int64_t>(placed->mPosition.x) << 32) + static_cast<int64_t>(placed->mPosition.y)),
          tile(std::move(placed)) {}
    bool operator<(const PlacedTile& other) const { return place < other.place; }
};

} // namespace

bool LayerData::init(const json::Value& json, int layerId) {
    mLayerId = layerId;
    setName(json::getString(json, "name"));

    const json::Value& cells = json::member(json, "tile");
    std::vector<PlacedTile> tiles;
    if (cells.IsObject()) tiles.reserve(cells.MemberCount());
    int lastTileset = -1; // mostly the next tile's tileset, too
    for (const auto& [cell, value] : json::members(cells)) {
        auto tile = cocos2d::RefPtr<Tile>::adopt(new Tile);
        if (tile->init(value, cell.GetString())) {
            if (std::exchange(lastTileset, tile->getTilesetId()) != tile->getTilesetId())
                Mistakes::noteNumber(json::member(value, "tilesetId"), "tilesetId", value);
            tiles.emplace_back(std::move(tile));
        } else {
            Mistakes::note(value, "is left out: its name should be a column and a row, such as \"3,12\"");
        }
    }
    std::sort(tiles.begin(), tiles.end());
    setTileList(cocos2d::__Array::create());
    for (const PlacedTile& placed : tiles) mTileList->addObject(placed.tile);
    return true;
}

} // namespace norv::data
