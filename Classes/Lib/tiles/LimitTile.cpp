#include "Lib/tiles/LimitTile.h"

#include "data/ObjectData.h"
#include "data/PlayData.h"
#include "data/PlayObjectData.h"
#include "data/ProjectData.h"
#include "data/RunningGame.h"
#include "data/SceneData.h"
#include "Lib/object/Object.h"
#include "Lib/scene/Camera.h"
#include "Lib/scene/Scene.h"
#include "Lib/tiles/TileMap.h"

using namespace cocos2d;

namespace norv {

LimitTile* LimitTile::create(int layerId, Size size) {
    auto* tile = new LimitTile;
    tile->setLayerId(layerId);
    tile->setContentSize(size);
    return autoreleaseIf(true, tile);
}

LimitTile::LimitTile() {
    mType = limit;
    mWallBit = 15;
}

bool LimitTile::isNeedCheck(const Object* object) const {
    if (!object) return false;
    return mObject ? object == mObject : object->getObjectData()->getGroup() == 0;
}

void LimitTile::setSide(Side side) {
    static constexpr const char* names[] = {"limitTileLeft", "limitTileRight", "limitTileUp", "limitTileDown"};
    mSide = side;
    setName(names[side]);
}

// --- the walls round a rectangle ---

LimitTileSet::LimitTileSet(int layerId, Size tileSize, const data::SceneData* scene)
    : mIsOnMenu(scene->isMenuScene() && layerId != Scene::topMostLayerId),
      mSceneHeight(data::project()->getSceneSize(scene).height), mTileSize(tileSize) {
    for (const LimitTile::Side side : {LimitTile::left, LimitTile::right, LimitTile::up, LimitTile::down}) {
        mLimitTileList[side] = LimitTile::create(layerId, {});
        mLimitTileList[side]->setSide(side);
    }
}

std::unique_ptr<LimitTileSet> LimitTileSet::create(int layerId, Rect rect, Size tileSize,
                                                   const data::SceneData* scene) {
    auto set = std::make_unique<LimitTileSet>(layerId, tileSize, scene);
    set->layOut(rect);
    return set;
}

std::unique_ptr<LimitTileSet> LimitTileSet::create(int layerId, const data::ObjectMoveRestrictionSettingData* setting,
                                                   Size tileSize, const data::SceneData* scene, const Object* owner) {
    auto set = std::make_unique<LimitTileSet>(layerId, tileSize, scene);
    set->mSettingData = setting;
    for (LimitTile* tile : set->mLimitTileList) tile->setObject(owner);
    return set;
}

// The corners outside the rectangle stay open.
void LimitTileSet::layOut(Rect rect) {
    const float left = rect.getMinX(), right = rect.getMaxX();
    const float top = mSceneHeight - rect.getMinY(), bottom = mSceneHeight - rect.getMaxY();
    const auto place = [&](LimitTile::Side side, Vec2 corner, Size size) {
        LimitTile* tile = mLimitTileList[side];
        tile->setContentSize(size);
        tile->setInitPos(corner);
        tile->setPosition(corner);
    };
    place(LimitTile::left, {left - mTileSize.width, bottom}, {mTileSize.width, rect.size.height});
    place(LimitTile::right, {right, bottom}, {mTileSize.width, rect.size.height});
    place(LimitTile::up, {left, top}, {rect.size.width, mTileSize.height});
    place(LimitTile::down, {left, bottom - mTileSize.height}, {rect.size.width, mTileSize.height});
}

void LimitTileSet::UpdatePosByCamera(const Camera* camera) {
    const Vec2 zoom = camera->getZoom();
    const Size view = mIsOnMenu
                          ? camera->getScreenSize()
                          : Size(camera->getDisplaySize().width * zoom.x, camera->getDisplaySize().height * zoom.y);
    if (view != mScreenSize) {
        mScreenSize = view;
        const auto left = static_cast<float>(mSettingData->getLeft()), top = static_cast<float>(mSettingData->getTop());
        layOut({left, top, view.width - static_cast<float>(mSettingData->getRight()) - left,
                view.height - static_cast<float>(mSettingData->getBottom()) - top});
    }
    // The walls were laid out for a view in the scene's upper left corner. A view that scrolls by itself pushes its
    // objects to where its edge is going to be seen. Objects fixed to the view go along anyway.
    const Object* owner = mLimitTileList[0]->getObject();
    const bool goesAlong = owner && owner->isFixedInCamera();
    const Vec2 corner = mIsOnMenu ? Vec2() : goesAlong ? camera->getNodePosition() : camera->getNextNodePosition();
    const Vec2 scroll = corner - Vec2(0, mSceneHeight - view.height);
    for (LimitTile* tile : mLimitTileList) tile->setPosition(tile->getInitPos() + scroll);
}

void LimitTileSet::findWalls(const Box& area, std::vector<TileWall>& walls) const {
    for (LimitTile* tile : mLimitTileList) {
        const Box box(tile->convertToLayerSpaceRect());
        if (area.meets(box)) walls.push_back({tile, box, 0, 15, true, false});
    }
}

bool LimitTileSet::isSwitchEnable(bool* found) const {
    const data::PlaySwitchData* data =
        mSettingData->getObjectSwitch()
            ? mLimitTileList[0]->getObject()->getPlayObjectData()->getSwitchData(mSettingData->getObjectSwitchId())
            : data::play()->getCommonSwitchData(mSettingData->getSystemSwitchId());
    *found = data;
    return !data || data->getValue();
}

LimitTileSet* LimitTileSetList::getEnableLimitTileSet() const {
    LimitTileSet* withoutSwitch = nullptr;
    for (const auto& set : mSets) {
        bool hasSwitch;
        if (!set->isSwitchEnable(&hasSwitch)) continue;
        if (hasSwitch) return set.get();
        if (!withoutSwitch) withoutSwitch = set.get();
    }
    return withoutSwitch;
}

} // namespace norv
