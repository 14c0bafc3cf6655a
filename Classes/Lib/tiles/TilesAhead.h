#pragma once

#include "Lib/walls/ObjectCollision.h"

#include <vector>

namespace norv {

// Finds the tiles that would stop an object on its way, had it gone one cell farther, and what it would stand on there.
// Each comes with all sides on which there is one.
struct TilesAhead {
    Object* object;
    cocos2d::Vec2 way; // engine axes; at rest the direction in which the object looks counts
    std::vector<HitTileWall>& found;
    void find();

private:
    void findFrom(const Box& area);
    void findAt(const Box& place, cocos2d::Vec2 direction, const Box& area);
};

} // namespace norv
