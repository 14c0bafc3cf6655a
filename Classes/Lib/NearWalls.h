#pragma once

#include "Lib/Box.h"

#include <vector>

namespace norv {

class Object;
class Slope;
class Tile;

// The tiles and slopes that an object may run into. Whoever keeps one and fills it again and again takes no memory.
struct NearWalls {
    // Round the way that has led to this area; the sides of the way count.
    void find(const Object* object, const Box& area, cocos2d::Vec2 move);
    bool hasSearched(const Box& area) const {
        return area.left >= searched.left && area.bottom >= searched.bottom && area.right <= searched.right &&
               area.top <= searched.top;
    }

    std::vector<Tile*> tiles;         // that stop the object
    std::vector<Tile*> passableTiles; // with walls that stop only others
    std::vector<Slope*> slopes;

private:
    Box searched;
};

} // namespace norv
