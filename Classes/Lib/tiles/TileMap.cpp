#include "Lib/tiles/TileMap.h"

#include "data/ProjectData.h"
#include "data/RunningGame.h"
#include "data/SceneData.h"
#include "data/Tile.h"
#include "data/TilesetData.h"
#include "Lib/scene/Scene.h"
#include "Lib/scene/SceneGameSpeed.h"
#include "Lib/scene/SceneLayer.h"
#include "Lib/tiles/Tileset.h"

#include <algorithm>
#include <cmath>

using namespace cocos2d;

namespace norv {

namespace {

constexpr int tilesPerBatch = 16384;

} // namespace

TileMap* TileMap::create(__Array* tiles, SceneLayer* layer) {
    auto* map = new TileMap;
    return autoreleaseIf(map->init(tiles, layer), map);
}

TileMap::TileMap() = default;
TileMap::~TileMap() = default;

bool TileMap::init(__Array* tiles, SceneLayer* layer) {
    const data::ProjectData* project = data::project();
    mSceneLayer = layer;
    mTileSize = project->getTileSize();
    mSceneSize = project->getSceneSize(layer->getSceneData());
    mChildrenList = __Array::create();
    mUpdatedTilesetList = __Array::create();
    mUpdatedTileList = __Array::create();
    setCascadeOpacityEnabled(true);
    for (data::Tile* record : walk<data::Tile>(tiles)) addTile(record);
    createLimits();
    return true;
}

// Null when the tileset has no readable picture. Each picture is tried once.
Tileset* TileMap::getBatch(int tilesetId) {
    const auto [entry, isNew] = mBatches.try_emplace(tilesetId, nullptr);
    Tileset*& batch = entry->second;
    if (!isNew && (!batch || batch->getChildrenCount() < tilesPerBatch)) return batch;
    data::TilesetData* record = data::project()->getTilesetData(tilesetId);
    batch = record ? Tileset::create(record) : nullptr;
    if (!batch) return nullptr;
    addChild(batch, 0, "tileset" + std::to_string(tilesetId));
    if (batch->isNeedUpdate()) mUpdatedTilesetList->addObject(batch);
    return batch;
}

// Tiles whose picture is missing are left out.
void TileMap::addTile(data::Tile* record) {
    Tileset* batch = getBatch(record->getTilesetId());
    if (!batch) return;
    const float x = mTileSize.width * record->getPosition().x;
    const float y = mSceneSize.height - mTileSize.height * (record->getPosition().y + 1);
    const Size shown(std::clamp((mSceneSize.width - x) / mTileSize.width, 0.0f, 1.0f),
                     std::clamp((mTileSize.height + std::min(y, 0.0f)) / mTileSize.height, 0.0f, 1.0f));
    Tile* tile = Tile::create(record, batch->getTexture(), mSceneLayer, shown);
    if (!tile) return;
    tile->setPosition(x, std::max(y, 0.0f));
    batch->addChild(tile, 0, mChildrenList->count());
    mChildrenList->addObject(tile);
    if (tile->isNeedUpdate()) mUpdatedTileList->addObject(tile);
}

void TileMap::createLimits() {
    const data::SceneData* scene = mSceneLayer->getSceneData();
    const Rect area = scene->isMenuScene() ? Rect(0, 0, data::project()->getScreenWidth(), mSceneSize.height)
                                           : Rect(scene->getLimitAreaX(), scene->getLimitAreaY(),
                                                  scene->getLimitAreaWidth(), scene->getLimitAreaHeight());
    mLimitTileSet = LimitTileSet::create(mSceneLayer->getLayerId(), area, mTileSize, scene);
    const auto areaOf = [this](LimitTile::Side side) {
        return Box(getLimitTileList()[side]->convertToLayerSpaceRect());
    };
    const Box left = areaOf(LimitTile::left), right = areaOf(LimitTile::right), up = areaOf(LimitTile::up),
              down = areaOf(LimitTile::down);
    mWithinLimits = {left.right, down.top, right.left, up.bottom};
    mRoundLimits = left.merged(right).merged(up).merged(down);
}

void TileMap::update(float dt) {
    const auto kind = mSceneLayer->getType() == SceneLayer::menu ? SceneGameSpeed::menus : SceneGameSpeed::tiles;
    dt *= mSceneLayer->getScene()->getGameSpeed()->getTimeScale(kind);
    for (Tileset* tileset : walk<Tileset>(mUpdatedTilesetList)) tileset->update(dt);
    for (int i = 0; i < mUpdatedTileList->count(); ++i) {
        auto* tile = static_cast<Tile*>(mUpdatedTileList->getObjectAtIndex(i));
        tile->update(dt);
        if (tile->getRemoveFlag()) mUpdatedTileList->removeObjectAtIndex(i--);
    }
}

// --- the grids ---

void TileMap::initTileMap(int width, int height) {
    int lastColumn = -1, lastRow = -1; // with a tile: mostly empty scenes need no grid for their emptiness
    for (const Tile* tile : walk<Tile>(mChildrenList)) {
        lastColumn = std::max(lastColumn, tile->getTileX());
        lastRow = std::max(lastRow, tile->getTileY());
    }
    mTileMapWidth = std::clamp(width, 0, lastColumn + 1);
    mTileMapHeiht = std::clamp(height, 0, lastRow + 1);
    mWallGrid.assign(static_cast<size_t>(mTileMapWidth) * static_cast<size_t>(mTileMapHeiht), nullptr);
    mFullGrid = mWallGrid;
    mWalls.assign(mWallGrid.size(), {});
    for (Tile* tile : walk<Tile>(mChildrenList)) addTileReference(tile);
}

void TileMap::addTileReference(Tile* tile) {
    if (tile->getWallBit() != 0 && isInside(tile->getTileX(), tile->getTileY())) {
        set(mWallGrid, tile->getTileX(), tile->getTileY(), tile);
        mWalls[tile->getTileX() + tile->getTileY() * mTileMapWidth] = {static_cast<int>(tile->getGroupBit()),
                                                                       static_cast<uint8_t>(tile->getWallBit()),
                                                                       tile->getTileData() != nullptr};
    }
    set(mFullGrid, tile->getTileX(), tile->getTileY(), tile);
    if (tile->getTileData()) mHasActingTiles = true;
}

void TileMap::removeTile(int column, int row) {
    const RefPtr<Tile> tile = getTile2(column, row);
    if (!tile) return;
    removeTileReference(column, row);
    removeTile2Reference(column, row);
    mChildrenList->removeObject(tile);
    tile->removeFromParent();
    tile->setRemoveFlag(true);
    mRemovedTiles.push_back(tile);
    if (mHasPhysicsBodies) mChangedCells.emplace_back(column, row);
}

void TileMap::changeTile(int column, int row, int x, int y) {
    Tile* tile = getTile2(column, row);
    if (!tile) return;
    tile->turnInto(x, y);
    removeTileReference(column, row);
    addTileReference(tile);
    if (mHasPhysicsBodies) mChangedCells.emplace_back(column, row);
}

Tile* TileMap::at(const Grid& grid, int column, int row) const {
    return isInside(column, row) ? grid[column + row * mTileMapWidth] : nullptr;
}

void TileMap::set(Grid& grid, int column, int row, Tile* tile) {
    if (isInside(column, row)) grid[column + row * mTileMapWidth] = tile;
}

// --- queries ---

// The cells of a map that a stretch touches, borders included. Objects can get anywhere, even to places that are no
// number.
inline TileMap::Span TileMap::getSpan(float min, float max, float cellSize, int count) {
    const float start = std::max(0.0f, std::min(min / cellSize, static_cast<float>(count + 1)));
    const float end = std::max(-1.0f, std::min(max / cellSize, static_cast<float>(count - 1)));
    const int first = static_cast<int>(start);
    const bool touchesBefore = first > 0 && static_cast<float>(first) == start;
    return {first - (touchesBefore ? 1 : 0), end < 0 ? -1 : static_cast<int>(end)};
}

// Row by row: the function gets each cell's row and its place in a grid.
template<class Function>
void TileMap::forEachCell(const Box& area, Function function) const {
    const Span columns = getSpan(area.left, area.right, mTileSize.width, mTileMapWidth);
    const Span rows =
        getSpan(mSceneSize.height - area.top, mSceneSize.height - area.bottom, mTileSize.height, mTileMapHeiht);
    for (int row = rows.first; row <= rows.last; ++row) {
        const int start = row * mTileMapWidth, last = start + columns.last;
        for (int cell = start + columns.first; cell <= last; ++cell) function(row, cell);
    }
}

void TileMap::find(const Grid& grid, const Box& area, std::vector<Tile*>& tiles) const {
    forEachCell(area, [&](int, int cell) {
        if (Tile* tile = grid[cell]) tiles.push_back(tile);
    });
}

void TileMap::findWalls(const Box& area, std::vector<TileWall>& walls) const {
    forEachCell(area, [&, grid = mWallGrid.data()](int row, int cell) {
        if (!grid[cell]) return;
        const float left = static_cast<float>(cell - row * mTileMapWidth) * mTileSize.width;
        const float top = mSceneSize.height - static_cast<float>(row) * mTileSize.height;
        const Box box(left, std::max(top - mTileSize.height, 0.0f), std::min(left + mTileSize.width, mSceneSize.width),
                      top);
        const Walls& sides = mWalls[cell];
        walls.push_back({grid[cell], box, sides.groupBit, sides.sides, false, sides.acts});
    });
}

Tile* TileMap::getActingTileAt(Vec2 point) const {
    if (!mHasActingTiles) return nullptr;
    const float column = std::floor(point.x / mTileSize.width);
    const float row = std::floor((mSceneSize.height - point.y) / mTileSize.height);
    const bool isInScene = column >= 0 && column < static_cast<float>(mTileMapWidth) && row >= 0 &&
                           row < static_cast<float>(mTileMapHeiht);
    Tile* tile = isInScene ? getTile2(static_cast<int>(column), static_cast<int>(row)) : nullptr;
    return tile && tile->getTileData() ? tile : nullptr;
}

void TileMap::findLimits(const Box& area, std::vector<Tile*>& tiles) const {
    for (LimitTile* tile : mLimitTileSet->getLimitTileList()) {
        if (Box(tile->convertToLayerSpaceRect()).meets(area)) tiles.push_back(tile);
    }
}

} // namespace norv
