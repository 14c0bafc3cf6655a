#include "collision/CollisionNode.h"
#include "data/ProjectData.h"
#include "Lib/Direction.h"
#include "Lib/LimitTile.h"
#include "Lib/Object.h"
#include "Lib/ObjectMovement.h"
#include "Lib/Scene.h"
#include "Lib/SceneGravity.h"
#include "Lib/SceneLayer.h"
#include "Lib/Slope.h"
#include "Lib/TilePush.h"
#include "Lib/WallStep.h"
#include "manager/GameManager.h"

#include <algorithm>
#include <cmath>

using namespace cocos2d;

namespace norv {

namespace {

template<class Value>
void addOnce(std::vector<Value>& list, const Value& value) {
    if (std::find(list.begin(), list.end(), value) == list.end()) list.push_back(value);
}

// The nearest of the eight directions, diagonals not shortened.
Vec2 directionOf(Vec2 way) {
    const auto part = [](float part, float other) {
        constexpr float tangent = 0.41421356f; // of half the angle between two directions
        return std::abs(part) < std::abs(other) * tangent || part == 0 ? 0.0f : std::copysign(1.0f, part);
    };
    return {part(way.x, way.y), part(way.y, way.x)};
}

} // namespace

// Where the areas have come to rest.
void WallStep::noteTouches() {
    Box bounds = mAreas[0].moved + push;
    for (const Area& area : mAreas) bounds = bounds.merged(area.moved + push);
    if (!mWalls.hasSearched(bounds.grown(1, 1))) mWalls.find(mObject, bounds.grown(1, 1), {});
    std::vector<Slope*>& slopes = mObject->getSlopeTouchedList();
    for (const Area& area : mAreas) {
        const Box place = area.moved + push;
        noteTiles(place, area.before, mWalls.tiles, true);
        const float margin = wallDetectionOverlapMargin;
        for (Slope* slope : mWalls.slopes) {
            if (slope->checkHitRect(place.grown(margin, margin).rect())) addOnce(slopes, slope);
        }
        if (!mIsLastPass) continue;
        noteTiles(place, area.before, mWalls.passableTiles, false);
        noteOthers(place);
        noteTilesAhead(place);
    }
}

void WallStep::noteTiles(const Box& area, const Box& before, const std::vector<Tile*>& tiles, bool stopsObject) {
    for (const Heading heading : allHeadings) {
        for (Tile* tile : tiles) {
            if (!touches(tile, heading, area, before)) continue;
            if (stopsObject) tileSides |= heading.side;
            addOnce(tileHits, {heading.side, tile});
        }
    }
}

bool WallStep::touches(const Tile* tile, Heading heading, const Box& area, const Box& before) const {
    const float margin = wallDetectionOverlapMargin, reach = 1 - margin;
    const Box wall = heading.see(Box(tile->convertToLayerSpaceRect())).grown(0, -margin), here = heading.see(area);
    if (here.right < wall.left - reach || here.top < wall.bottom || here.bottom > wall.top) return false;
    if (tile->getWallBit() == 15) return here.center().x <= wall.right - margin;
    return here.center().x <= wall.left + margin + 1 && heading.see(mMove).x >= 0 &&
           (TilePush::isWall(tile, heading, wall, here, margin) ||
            TilePush::isWall(tile, heading, wall, heading.see(before), margin));
}

// Both take note of each other, or who moves on afterwards would not know.
void WallStep::noteOthers(const Box& area) {
    const float margin = wallDetectionOverlapMargin;
    for (const Other& other : mOthers) {
        if (!other.walls.grown(margin, margin).meets(area)) continue;
        other.object->getWallTimelineList(mOtherQuads);
        for (const Vertex4& quad : mOtherQuads) {
            const int sides = ObjectCollision::getTouchedSides(area, Box(quad.getRect()));
            for (const Heading heading : allHeadings) {
                if (!(sides & heading.side)) continue;
                addOnce(mObject->getObjectWallCollision()->getSideWallObjectList(heading.side), other.object);
                addOnce(other.object->getObjectWallCollision()->getSideWallObjectList(heading.opposite()), mObject);
            }
        }
    }
}

// --- what comes next ---

// The place beside the area in the direction of its way, or where it looks; and for who stands on the ground, the
// ground there.
void WallStep::noteTilesAhead(const Box& area) {
    const Vec2 look = mMove != Vec2::ZERO ? mMove : getVectorFromDirection(mObject->getDispDirection());
    const Vec2 direction = directionOf(look);
    const data::ProjectData* project = GameManager::getInstance()->getProjectData();
    const Box place = area + Vec2(direction.x * static_cast<float>(project->getTileWidth()),
                                  direction.y * static_cast<float>(project->getTileHeight()));
    mTilesNearPlace.clear();
    mObject->getSceneLayer()->getCollisionTileList({place.left - 1, place.bottom - 1}, {place.right + 1, place.top + 1},
                                                   {}, mTilesNearPlace);
    if (mTilesNearPlace.empty()) return;
    noteTilesAt(place, direction, area);

    const ObjectMovement* movement = mObject->getObjectMovement();
    const Vec2 ownGravity = movement->getGravity();
    const Vec2 gravity = ownGravity != Vec2::ZERO ? ownGravity : mObject->getScene()->getGravity()->getGravity();
    const bool stands = ownGravity != Vec2::ZERO ? mObject->getFloor() || mObject->getPrevFloor()
                                                 : (tileSides & getFloorSide(gravity)) != 0;
    if (gravity != Vec2::ZERO && stands) {
        noteTilesAt(place + gravity.getNormalized(), directionOf(gravity), area);
    }
}

// Those that would stop somebody on his way there; each with all sides on which one does.
void WallStep::noteTilesAt(const Box& place, Vec2 direction, const Box& area) {
    const float margin = wallDetectionOverlapMargin;
    const auto stopsOn = [&](const Tile* tile, Heading heading) {
        const Box wall = heading.see(Box(tile->convertToLayerSpaceRect())).grown(-margin, -margin);
        const Box here = heading.see(place);
        return wall.meets(here) && wall.right >= here.center().x &&
               TilePush::isWall(tile, heading, wall, heading.see(area), 0);
    };
    const auto getSides = [&](const Tile* tile) {
        int sides = 0;
        for (const Heading heading : allHeadings) {
            if (heading.see(direction).x > 0 && stopsOn(tile, heading)) sides |= heading.side;
        }
        return sides;
    };
    int sides = 0;
    for (const Tile* tile : mTilesNearPlace) sides |= getSides(tile);
    for (Tile* tile : mTilesNearPlace) {
        if (sides && getSides(tile)) addOnce(tilesAhead, {sides, tile});
    }
}

} // namespace norv
