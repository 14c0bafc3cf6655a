#include "Lib/walls/TilesAhead.h"

#include "data/ProjectData.h"
#include "data/RunningGame.h"
#include "Lib/geometry/Direction.h"
#include "Lib/geometry/OverlapMargin.h"
#include "Lib/object/Object.h"
#include "Lib/object/ObjectMovement.h"
#include "Lib/scene/Scene.h"
#include "Lib/scene/SceneGravity.h"
#include "Lib/scene/SceneLayer.h"
#include "Lib/tiles/TileMap.h"
#include "Lib/walls/TilePush.h"

#include <algorithm>
#include <cmath>

using namespace cocos2d;

namespace norv {

namespace {

// The nearest of the eight directions, diagonals not shortened.
Vec2 directionOf(Vec2 way) { return getVectorFromDirection(getDirectionFromDegree(getDegreeFromVector(way))); }

std::vector<TileWall> tiles; // near the area under test

} // namespace

void TilesAhead::find() {
    found.clear();
    static std::vector<Box> areas;
    object->getWallBoxes(areas);
    for (const Box& area : areas) findFrom(area);
}

void TilesAhead::findFrom(const Box& area) {
    const Vec2 direction = way != Vec2::ZERO ? directionOf(way) : getVectorFromDirection(object->getDispDirection());
    const Size cell = data::project()->getTileSize();
    const Box place = area + Vec2(direction.x * cell.width, direction.y * cell.height);
    tiles.clear();
    object->getSceneLayer()->getCollisionTileList(place.grown(1, 1), tiles);
    std::erase_if(tiles, [this](const TileWall& tile) {
        return tile.isLimit && !static_cast<const LimitTile*>(tile.tile)->isNeedCheck(object);
    });
    findAt(place, direction, area);

    const Vec2 ownGravity = object->getObjectMovement()->getGravity();
    const Vec2 gravity = ownGravity != Vec2::ZERO ? ownGravity : object->getScene()->getGravity()->getGravity();
    const bool stands = ownGravity != Vec2::ZERO ? object->getFloor() || object->getPrevFloor()
                                                 : (object->getTileWallBit() & getFloorSide(gravity)) != 0;
    if (gravity != Vec2::ZERO && stands) findAt(place + gravity.getNormalized(), directionOf(gravity), area);
}

void TilesAhead::findAt(const Box& place, Vec2 direction, const Box& area) {
    const float margin = wallDetectionOverlapMargin;
    const auto getSides = [&](const TileWall& tile) {
        int sides = 0;
        for (const Heading heading : allHeadings) {
            if (heading.see(direction).x <= 0) continue;
            const Box wall = heading.see(tile.area.grown(-margin, -margin));
            const Box there = heading.see(place);
            if (!wall.meets(there) || wall.right < there.center().x) continue;
            if (TilePush::isWall(tile.sides, heading, wall, heading.see(area), 0)) sides |= heading.side;
        }
        return sides;
    };
    int sides = 0;
    for (const TileWall& tile : tiles) sides |= getSides(tile);
    for (const TileWall& tile : tiles) {
        const HitTileWall hit{sides, tile.tile};
        if (getSides(tile) && std::find(found.begin(), found.end(), hit) == found.end()) found.push_back(hit);
    }
}

} // namespace norv
