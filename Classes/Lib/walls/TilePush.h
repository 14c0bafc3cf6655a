#pragma once

#include "Lib/geometry/Box.h"
#include "Lib/geometry/OverlapMargin.h"
#include "Lib/tiles/TileMap.h"
#include "Lib/walls/ObjectCollision.h"

#include <vector>

namespace norv {

struct NearWalls;

// Puts an area that has just gone a small step back out of the tiles that it ran into, one axis at a time.
//
// A wall stops only objects that come from its outer side; solid tiles stop all. An object that catches a corner by a
// few units only may slide round it.
struct TilePush {
    const NearWalls& walls;
    Box area;                 // where the step has led; where the area belongs afterwards
    cocos2d::Vec2 step;       // the step that the area has just gone
    Box before;               // where the area was at the end of the last frame
    cocos2d::Vec2 move = {};  // the way of the whole frame: no slide is longer
    float slidingDepth = 0;   // of the deepest corner that the area slides round; 0: none
    bool slidesAside = false; // also round corners above and below the area
    std::vector<HitTileWall>* hits = nullptr;

    bool pushedX = false;
    bool pushedY = false;
    void run();

    // Whether a tile has a wall against an area that comes in this heading. Both boxes are as seen in the heading. A
    // wall on one side stops only areas that were before it, or in it by no more than the reach.
    static bool isWall(int sides, Heading heading, const Box& wall, const Box& before, float reach);

    // Whether a tile can stop an object that moves on these axes and stays in a box round its way. On each axis only
    // tiles across the way count, not tiles beside it.
    static bool mayStop(const TileWall& tile, const Box& way, bool movesX, bool movesY) {
        const cocos2d::Vec2 gap = way.gapTo(tile.area);
        if (gap.x > 0 || gap.y > 0) return false;
        return tile.isLimit || (movesX && gap.y <= -wallDetectionOverlapMargin) ||
               (movesY && gap.x <= -wallDetectionOverlapMargin);
    }

private:
    struct Candidate {
        const TileWall* tile;
        float distance; // of the centres, squared
        float ahead;    // more than 0: on the way
    };
    void collect();
    bool stopAt(const TileWall& tile, Box from);
    bool stopOnAxis(const TileWall& tile, Box& place, bool vertical);
    bool continuesSlope(const Box& tile, const Box& place) const;
    bool keepX(const TileWall& limit, Box& place);
    void slideRound(const TileWall& corner, Heading heading, Box& place, float push);
    bool hasNeighbour(const Tile* tile, cocos2d::Vec2 way) const;
    bool isFree(const Box& place) const;
    void shift(cocos2d::Vec2 way, Box& place);
    void note(int side, Tile* tile);

    static thread_local std::vector<Candidate> candidates; // one push at a time
};

} // namespace norv
