#pragma once

#include "Lib/walls/ObjectCollision.h"

#include <vector>

namespace norv {

// Finds the tiles that would stop an object on its way, had it gone one cell farther, and the tiles that it would stand
// on there. Each tile comes with the sides of all tiles found in the same direction.
struct TilesAhead {
    Object* object;
    cocos2d::Vec2 way; // engine axes; an object at rest uses the direction in which it looks
    std::vector<HitTileWall>& found;
    void find();

private:
    void findFrom(const Box& area);
    void findAt(const Box& place, cocos2d::Vec2 direction, const Box& area);
};

} // namespace norv
