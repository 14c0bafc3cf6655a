#include "Lib/NearWalls.h"

#include "data/ObjectData.h"
#include "Lib/Camera.h"
#include "Lib/LimitTile.h"
#include "Lib/Object.h"
#include "Lib/Scene.h"
#include "Lib/SceneLayer.h"

using namespace cocos2d;

namespace norv {

void NearWalls::find(const Object* object, const Box& area, Vec2 move) {
    tiles.clear();
    passableTiles.clear();
    slopes.clear();
    searched = area.merged(area + -move);
    const Vec2 lower(area.left, area.bottom), upper(area.right, area.top);
    const SceneLayer* layer = object->getSceneLayer();
    layer->getCollisionSlopeList(lower, upper, move, slopes);
    layer->getCollisionTileList(lower, upper, move, tiles);
    if (LimitTileSetList* restrictions = object->getLimitTileSetList()) {
        if (LimitTileSet* restriction = restrictions->getEnableLimitTileSet()) {
            restriction->UpdatePosByCamera(object->getScene()->getCamera());
            for (LimitTile* tile : restriction->getLimitTileList()) {
                const Box box(tile->convertToLayerSpaceRect());
                if (searched.meets(box)) tiles.push_back({tile, box, tile->getWallBit(), 0, true, false});
            }
        }
    }

    // Who passes all tiles leaves the limits, too.
    const int groups = object->passesTiles() ? 0 : object->getObjectData()->getCollideWithTileGroupBit();
    size_t count = 0;
    for (const TileWall& wall : tiles) {
        const bool stops = groups && (wall.isLimit ? static_cast<LimitTile*>(wall.tile)->isNeedCheck(object)
                                                   : (groups & wall.groupBit) != 0);
        if (stops) {
            tiles[count++] = wall;
        } else if (!wall.isLimit) {
            passableTiles.push_back(wall);
        }
    }
    tiles.resize(count);
    tilesAtSlopes.clear();
    for (size_t i = 0; i < count && !slopes.empty(); ++i) tilesAtSlopes.push_back(tiles[i].tile);
}

} // namespace norv
