#pragma once

#include "Lib/tiles/TileMap.h"

#include <vector>

namespace norv {

class Object;
class Slope;

// The tiles and slopes that an object may run into. Whoever keeps one and fills it again and again takes no memory.
struct NearWalls {
    // Round the way that has led to this area; the sides of the way count.
    void find(const Object* object, const Box& area, cocos2d::Vec2 move);
    bool hasSearched(const Box& area) const {
        return area.left >= searched.left && area.bottom >= searched.bottom && area.right <= searched.right &&
               area.top <= searched.top;
    }

    std::vector<TileWall> tiles;         // that stop the object
    std::vector<TileWall> passableTiles; // with walls that stop only others
    std::vector<Slope*> slopes;
    std::vector<Tile*> tilesAtSlopes; // those that stop it, once more, when there are slopes

private:
    Box searched;
};

} // namespace norv
