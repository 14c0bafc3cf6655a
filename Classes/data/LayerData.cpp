#include "data/LayerData.h"

#include "data/RecordLists.h"
#include "data/Tile.h"

#include <algorithm>
#include <vector>

namespace norv::data {

bool LayerData::init(const json::Value& json, int layerId) {
    mLayerId = layerId;
    setName(json::getString(json, "name"));

    const json::Value& cells = json::member(json, "tile");
    std::vector<cocos2d::RefPtr<Tile>> tiles;
    if (cells.IsObject()) tiles.reserve(cells.MemberCount());
    for (const auto& [cell, tile] : json::members(cells)) {
        const cocos2d::AutoreleaseScope scope;
        if (Tile* record = Tile::create(tile, cell.GetString()))
            tiles.emplace_back(record);
        else
            reportSkipped(tile);
    }
    std::sort(tiles.begin(), tiles.end(), [](const Tile* a, const Tile* b) {
        return a->mPosition.x != b->mPosition.x ? a->mPosition.x < b->mPosition.x : a->mPosition.y < b->mPosition.y;
    });
    setTileList(cocos2d::__Array::create());
    for (Tile* tile : tiles) mTileList->addObject(tile);
    return true;
}

} // namespace norv::data
