#include "Lib/walls/NearWalls.h"

#include "data/ObjectData.h"
#include "Lib/object/Object.h"
#include "Lib/scene/Camera.h"
#include "Lib/scene/Scene.h"
#include "Lib/scene/SceneLayer.h"
#include "Lib/tiles/LimitTile.h"
#include "Lib/walls/TilePush.h"

using namespace cocos2d;

namespace norv {

void NearWalls::find(Object* object, const Box& area, Vec2 move) {
    mObject = object;
    tiles.clear();
    passableTiles.clear();
    slopes.clear();
    searched = area.merged(area + -move);
    const SceneLayer* layer = object->getSceneLayer();
    if (layer->getSlopeList()->count() > 0) {
        layer->getCollisionSlopeList(area.origin(), {area.right, area.top}, move, slopes);
    }
    layer->getCollisionTileList(searched, tiles);
    if (LimitTileSetList* restrictions = object->getLimitTileSetList()) {
        if (LimitTileSet* restriction = restrictions->getEnableLimitTileSet()) {
            restriction->UpdatePosByCamera(object->getScene()->getCamera());
            restriction->findWalls(searched, tiles);
        }
    }

    const data::ObjectData* definition = object->getObjectData();
    slopesStop = definition->getCollideWithTileGroupBit() || definition->isGroupPlayer();
    // An object that passes all tiles leaves the limits, too.
    tileGroups = object->passesTiles() ? 0 : definition->getCollideWithTileGroupBit();
    size_t count = 0;
    for (const TileWall& wall : tiles) {
        const bool stops = tileGroups && (wall.isLimit ? static_cast<LimitTile*>(wall.tile)->isNeedCheck(object)
                                                       : (tileGroups & wall.groupBit) != 0);
        if (stops) {
            tiles[count++] = wall;
        } else if (!wall.isLimit) {
            passableTiles.push_back(wall);
        }
    }
    tiles.erase(tiles.begin() + static_cast<ptrdiff_t>(count), tiles.end());
    if (slopes.empty()) return;
    tilesAtSlopes.clear();
    for (const TileWall& wall : tiles) {
        if (!isPassed(wall)) tilesAtSlopes.push_back(wall.tile);
    }
}

bool NearWalls::isPassed(const Slope* slope) const {
    const std::vector<Slope*>& passed = mObject->getPassableSlopeTouchedList();
    return std::find(passed.begin(), passed.end(), slope) != passed.end();
}

// An object that was before none of a tile's walls is on its way through the tile, or beside it.
bool NearWalls::isPassed(const TileWall& tile) const {
    const auto& areas = mObject->getLastWallAreas();
    return !areas.empty() && std::none_of(areas.begin(), areas.end(), [&tile](const Box& area) {
        return std::any_of(std::begin(allHeadings), std::end(allHeadings), [&](Heading heading) {
            return TilePush::isWall(tile.sides, heading, heading.see(tile.area), heading.see(area),
                                    wallDetectionOverlapMargin + 1);
        });
    });
}

} // namespace norv
