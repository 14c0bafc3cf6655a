#include "Lib/scene/SceneLayer.h"

#include "data/SceneData.h"
#include "Lib/scene/Scene.h"
#include "Lib/tiles/Slope.h"
#include "Lib/tiles/TileMap.h"
#include "plugins/OthersLoopCourse.h"

#include <algorithm>

using namespace cocos2d;

namespace norv {

namespace {

// All that an area covers on its way, from its place before the move to its place now.
Box getWay(Vec2 lower, Vec2 upper, Vec2 move) {
    const Box area(lower.x, lower.y, upper.x, upper.y);
    return area.merged(area + -move);
}

// Of the tiles from `start` on, keeps those for which the condition holds.
template<class Condition>
void keepFrom(size_t start, std::vector<Tile*>& tiles, Condition condition) {
    tiles.erase(std::remove_if(tiles.begin() + start, tiles.end(), [&](Tile* tile) { return !condition(tile); }),
                tiles.end());
}

} // namespace

template<class Function>
void SceneLayer::forEachTileMap(Function function) const {
    for (int i = 0; i < mTileMapList->count(); ++i) function(static_cast<TileMap*>(mTileMapList->getObjectAtIndex(i)));
}

void SceneLayer::getCollisionTileList(Vec2 lower, Vec2 upper, Vec2 move, std::vector<Tile*>& tiles) const {
    const Box way = getWay(lower, upper, move);
    forEachTileMap([&](const TileMap* map) {
        map->findWalls(way, tiles);
        if (!mSceneData->getDisableLimitArea()) map->findLimits(way, tiles);
    });
}

void SceneLayer::getCollisionTileList(const Box& area, std::vector<TileWall>& walls) const {
    forEachTileMap([&](const TileMap* map) {
        map->findWalls(area, walls);
        if (map->mayMeetLimits(area) && !mSceneData->getDisableLimitArea()) map->getLimits().findWalls(area, walls);
    });
}

void SceneLayer::getCollisionTileList(const Vertex4& quad, std::vector<Tile*>& tiles) const {
    const Box bounds(quad.getRect());
    forEachTileMap([&](const TileMap* map) {
        const size_t start = tiles.size();
        map->findWalls(bounds, tiles);
        keepFrom(start, tiles,
                 [&](Tile* tile) { return Vertex4::intersectsRect(quad, tile->convertToLayerSpaceRect()); });
        if (!mSceneData->getDisableLimitArea()) map->findLimits(bounds, tiles);
    });
}

void SceneLayer::getCollisionTileOverlapList(Vec2 lower, Vec2 upper, std::vector<Tile*>& tiles) const {
    const Box area = Box(lower.x, lower.y, upper.x, upper.y) + -getPosition();
    forEachTileMap([&](const TileMap* map) { map->findTiles(area, tiles); });
}

void SceneLayer::getCollisionTileOverlapMaskList(Vec2 upperLeft, Vec2 lowerRight, std::vector<Tile*>& tiles) const {
    getCollisionTileOverlapList({upperLeft.x, lowerRight.y}, {lowerRight.x, upperLeft.y}, tiles);
}

void SceneLayer::getCollisionTile2List(const Vertex4& quad, std::vector<Tile*>& tiles) const {
    const size_t start = tiles.size();
    forEachTileMap([&](const TileMap* map) { map->findTiles(Box(quad.getRect()), tiles); });
    keepFrom(start, tiles, [&](Tile* tile) {
        Vertex4 area;
        tile->convertToLayerSpaceVertex4(area);
        return Vertex4::intersectsVertex4(area, quad);
    });
}

void SceneLayer::prepareWalls() {
    refreshWalls();
    mLayersWithTiles.clear();
    for (const SceneLayer* layer :
         walk<SceneLayer>(mType == menu ? mScene->getMenuLayerList() : mScene->getSceneLayerList())) {
        const auto* map = static_cast<const TileMap*>(layer->mTileMapList->getObjectAtIndex(0));
        if (!map || !layer->mIsVisible) continue;
        const bool isInFront = layer->mLayerId < mLayerId && map->getChildrenList()->count() > 0;
        if (isInFront || map->hasActingTiles()) mLayersWithTiles.push_back(layer);
    }
}

Tile* SceneLayer::getActingTileAt(Vec2 point) const {
    const auto* map = static_cast<TileMap*>(mTileMapList->getObjectAtIndex(0)); // the other maps repeat this one
    return map ? map->getActingTileAt(point - getPosition()) : nullptr;
}

void SceneLayer::fileSlopes() {
    mSlopeAreas.clear();
    mWidestSlope = 0;
    for (Slope* slope : walk<Slope>(mSlopeList)) {
        slope->setPlace(static_cast<int>(mSlopeAreas.size()));
        mSlopeAreas.push_back({slope->getWorldSpaceRect(), slope});
        mWidestSlope = std::max(mWidestSlope, slope->getWorldSpaceRect().size.width);
    }
    std::sort(mSlopeAreas.begin(), mSlopeAreas.end(),
              [](const SlopeArea& a, const SlopeArea& b) { return a.area.getMinX() < b.area.getMinX(); });
}

void SceneLayer::getCollisionSlopeList(Vec2 lower, Vec2 upper, Vec2 move, std::vector<Slope*>& slopes) const {
    if (mSlopeAreas.empty()) return;
    constexpr float margin = 0.5f;
    const Box way = getWay(lower, upper, move).grown(margin, margin);
    const size_t start = slopes.size();
    auto next = std::partition_point(mSlopeAreas.begin(), mSlopeAreas.end(), [&](const SlopeArea& slope) {
        return slope.area.getMinX() < way.left - mWidestSlope;
    });
    for (; next != mSlopeAreas.end() && next->area.getMinX() <= way.right; ++next) {
        if (Box(next->area).meets(way)) slopes.push_back(next->slope);
    }
    std::sort(slopes.begin() + start, slopes.end(),
              [](const Slope* a, const Slope* b) { return a->getPlace() < b->getPlace(); });
}

__Array* SceneLayer::getCollisionLoopCourseList(Vec2 upperLeft, Vec2 lowerRight) const {
    const Rect area =
        Scene::getRectCocos2dFromScene({upperLeft, {lowerRight.x - upperLeft.x, lowerRight.y - upperLeft.y}}, mScene);
    __Array* courses = __Array::create();
    for (OthersLoopCourse* course : walk<OthersLoopCourse>(mLoopCourseList)) {
        if (course->getRect().intersectsRect(area)) courses->addObject(course);
    }
    return courses;
}

} // namespace norv
