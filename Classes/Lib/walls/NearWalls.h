#pragma once

#include "collision/CollisionNode.h"
#include "Lib/tiles/TileMap.h"

#include <algorithm>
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

    bool isEmpty() const { return tiles.empty() && passableTiles.empty() && slopes.empty(); }

    static bool isInside(const Box& area, const TileWall& tile) {
        const cocos2d::Vec2 gap = area.gapTo(tile.area);
        return tile.sides == 15 && gap.x <= -wallDetectionOverlapMargin && gap.y <= -wallDetectionOverlapMargin;
    }
    bool isBuried(const Box& area) const { // in solid tiles
        return std::any_of(tiles.begin(), tiles.end(), [&area](const TileWall& tile) { return isInside(area, tile); });
    }

    int tileGroups = 0;                  // that stop the object; 0 when it passes all tiles
    std::vector<TileWall> tiles;         // that stop the object
    std::vector<TileWall> passableTiles; // with walls that stop only others
    std::vector<Slope*> slopes;
    std::vector<Tile*> tilesAtSlopes; // those that stop it, once more, when there are slopes

private:
    Box searched;
};

} // namespace norv
