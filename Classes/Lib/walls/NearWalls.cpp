#include "Lib/walls/NearWalls.h"

#include "data/ObjectData.h"
#include "Lib/object/Object.h"
#include "Lib/scene/Camera.h"
#include "Lib/scene/Scene.h"
#include "Lib/scene/SceneLayer.h"
#include "Lib/tiles/LimitTile.h"

using namespace cocos2d;

namespace norv {

void NearWalls::find(const Object* object, const Box& area, Vec2 move) {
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

    // An object that passes all tiles leaves the limits, too.
    tileGroups = object->passesTiles() ? 0 : object->getObjectData()->getCollideWithTileGroupBit();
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
    for (const TileWall& wall : tiles) tilesAtSlopes.push_back(wall.tile);
}

} // namespace norv
