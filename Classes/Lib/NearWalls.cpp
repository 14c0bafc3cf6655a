#include "Lib/NearWalls.h"

#include "data/ObjectData.h"
#include "Lib/LimitTile.h"
#include "Lib/Object.h"
#include "Lib/Scene.h"
#include "Lib/SceneLayer.h"
#include "manager/Soon.h"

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
                if (searched.meets(Box(tile->convertToLayerSpaceRect()))) tiles.push_back(tile);
            }
        }
    }

    // Who passes all tiles leaves the limits, too.
    const int groups = object->passesTiles() ? 0 : object->getObjectData()->getCollideWithTileGroupBit();
    size_t count = 0;
    for (Tile* tile : tiles) {
        const bool isLimit = tile->getType() == Tile::limit;
        if (groups && (isLimit ? static_cast<LimitTile*>(tile)->isNeedCheck(object) : groups & tile->getGroupBit())) {
            tiles[count++] = tile;
        } else if (!isLimit) {
            passableTiles.push_back(tile);
        }
    }
    tiles.resize(count);
}

} // namespace norv
