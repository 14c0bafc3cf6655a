#pragma once

#include "base/Vec2.h"
#include "data/RecordFields.h"

#include <memory>

namespace norv::data {

// One cell of a layer, showing one tile of a tileset. A project can hold a million of them. So a record keeps nothing
// that can be derived, and has room for quarter tiles only where there are some.
class Tile : public cocos2d::Ref {
public:
    static Tile* create(const json::Value& json, const char* cell) { return createRecord<Tile>(json, cell); }
    virtual bool init(const json::Value& json, const char* cell); // the cell as "column,row"; false for another text

    virtual cocos2d::__String* getId() const; // the cell as text, a new one each time
    const char* getId() { return static_cast<const Tile*>(this)->getId()->getCString(); }
    virtual void setId(cocos2d::__String* id); // moves the tile to that cell

    // A tile can be put together from quarters of other tiles, h and v being 0 or 1. Places are counted in half tiles;
    // -1 when the tile is whole.
    int getSubtileX(int h, int v) const { return mSubtiles ? mSubtiles[2 * (h + 2 * v)] : -1; }
    int getSubtileY(int h, int v) const { return mSubtiles ? mSubtiles[2 * (h + 2 * v) + 1] : -1; }

    NORV_FIELD(int, TilesetId, 0)
    NORV_FIELD(int, X, 0) // column and row in the tileset
    NORV_FIELD(int, Y, 0)
    NORV_FIELD(cocos2d::Vec2, Position, {}) // column and row on the layer

private:
    std::unique_ptr<int[]> mSubtiles; // x and y of upper left, upper right, lower left, lower right
};

} // namespace norv::data
