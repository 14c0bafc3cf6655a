#include "Lib/tiles/Tile.h"

#include "data/ProjectData.h"
#include "data/RunningGame.h"
#include "data/SceneData.h"
#include "data/Tile.h"
#include "data/TilesetData.h"
#include "Lib/scene/SceneLayer.h"
#include "Lib/values/Clock.h"

#include <algorithm>

using namespace cocos2d;

namespace norv {

namespace {

void showLook(Sprite* sprite, const data::TileData* look) {
    const auto share = [](int value) { return static_cast<uint8_t>(value); };
    sprite->setOpacity(look ? share(look->getA()) : 255);
    sprite->setColor(look ? Color3B(share(look->getR()), share(look->getG()), share(look->getB())) : Color3B::WHITE);
}

} // namespace

Tile* Tile::create(data::Tile* record, Texture2D* texture, SceneLayer* layer, Size scale) {
    auto* tile = new Tile;
    return autoreleaseIf(tile->init(record, texture, layer, scale), tile);
}

Tile::Tile() { setAnchorPoint({0, 0}); }

Tile::~Tile() = default;

bool Tile::init(data::Tile* record, Texture2D* texture, SceneLayer* layer, Size scale) {
    const data::ProjectData* project = data::project();
    mTilesetData = project->getTilesetData(record->getTilesetId());
    if (!mTilesetData || !initWithTexture(texture)) return false;
    mSceneLayer = layer;
    msceneId = layer->getSceneData()->getId();
    mLayerId = layer->getLayerId();
    mTilesetId = record->getTilesetId();
    mTilesetType = mTilesetData->getTilesetType();
    mTileX = static_cast<int>(record->getPosition().x);
    mTileY = static_cast<int>(record->getPosition().y);
    mTileSize = project->getTileSize();
    mTileScale = scale;
    setCell(record->getX(), record->getY());
    if (record->getSubtileX(0, 0) >= 0) createSubtiles(record, texture);
    return true;
}

void Tile::setCell(int x, int y) {
    mX = x;
    mY = y;
    const int cell = mTilesetData->getTileNumber(x, y);
    mTileData = mTilesetData->getTileData(cell);
    mWallBit = mTilesetData->getWallSetting(cell);
    mGroup = mTileData ? mTileData->getGroup() & 31 : 0;
    mShownUntil = 0;
    showPicture(x, y);
    showLook(this, mTileData);
}

void Tile::showPicture(int x, int y) {
    setTextureRect({static_cast<float>(x) * mTileSize.width, static_cast<float>(y) * mTileSize.height,
                    mTileSize.width * mTileScale.width, mTileSize.height * mTileScale.height});
}

// A tile of quarters shows nothing else. The quarters hang from the upper edge, and the scene's edges cut them like
// whole tiles.
void Tile::createSubtiles(const data::Tile* record, Texture2D* texture) {
    const Size half = mTileSize * 0.5f, size = Sprite::getContentSize();
    for (const int row : {0, 1}) {
        for (const int column : {0, 1}) {
            const Vec2 corner(half.width * static_cast<float>(column), half.height * static_cast<float>(row));
            const Size shown(std::clamp(size.width - corner.x, 0.0f, half.width),
                             std::clamp(size.height - corner.y, 0.0f, half.height));
            Subtile* quarter = Subtile::create(texture, record->getSubtileX(column, row),
                                               record->getSubtileY(column, row), half, shown);
            if (!quarter) continue;
            quarter->setPosition(corner.x, size.height - corner.y - shown.height);
            showLook(quarter, mTileData);
            addChild(quarter);
        }
    }
    setOpacity(0);
}

void Tile::transformChanged() {
    Sprite::transformChanged();
    mArea = {Sprite::getPosition(), Sprite::getContentSize()};
}

void Tile::convertToWorldSpaceVertex4(Vertex4& quad) const {
    quad = {{mArea.getMinX(), mArea.getMaxY()},
            {mArea.getMaxX(), mArea.getMaxY()},
            {mArea.getMaxX(), mArea.getMinY()},
            {mArea.getMinX(), mArea.getMinY()}};
}

Vec2 Tile::getAnchoredPosition() const { return {mArea.getMidX(), mArea.getMidY()}; }

// --- changes over time ---

bool Tile::isNeedUpdate() const {
    const data::TileData* data = mTileData;
    return data && (data->getPlayerMoveType() != 0 || data->getTileAttackAreaTouched() || data->getTimePassed() ||
                    data->getSwitchVariableCondition() || data->getChangeTileType() != 1 || data->getPlaySe() ||
                    data->getAppearObject() || data->getShowEffect() || data->getShowParticle() ||
                    data->getSwitchVariableAssign() || data->getTileAnimationData());
}

void Tile::update(float dt) {
    if (mRemoveFlag) return;
    mBeforeChangeGroup = -1;
    if (!mTileData) return;
    addFrame(mDelta, dt);
    if (mTileData->getTileAnimationData()) showAnimation();
    if (mTilesetType == gimmickTiles) updateGimmick();
}

// Quarters keep their places relative to the first picture's cell.
void Tile::showAnimation() {
    const int tick = static_cast<int>(mDelta * 300);
    if (tick < mShownUntil) return;
    const int length = mTileData->getTileAnimationMaxFrame300();
    if (length <= 0) return;
    const auto frames = walk<data::TileAnimationData>(mTileData->getTileAnimationData());
    const data::TileAnimationData* first = *frames.begin();
    int start = tick - tick % length;
    for (const data::TileAnimationData* frame : frames) {
        const int end = start + frame->getFrame300();
        if (start <= tick && tick < end) {
            mShownUntil = end;
            if (getChildren().empty()) showPicture(frame->getX(), frame->getY());
            for (const RefPtr<Node>& child : getChildren()) {
                static_cast<Subtile*>(child.get())->show(frame->getX() - first->getX(), frame->getY() - first->getY());
            }
            return;
        }
        start = end;
    }
}

// --- quarters ---

Subtile* Subtile::create(Texture2D* texture, int x, int y, Size size, Size shown) {
    auto* quarter = new Subtile;
    quarter->setAnchorPoint({0, 0});
    quarter->mSize = size;
    quarter->mShown = shown;
    quarter->mX = x;
    quarter->mY = y;
    return autoreleaseIf(quarter->initWithTexture(texture) && (quarter->show(0, 0), true), quarter);
}

void Subtile::show(int cellsRight, int cellsDown) {
    setTextureRect(
        {{static_cast<float>(mX + 2 * cellsRight) * mSize.width, static_cast<float>(mY + 2 * cellsDown) * mSize.height},
         mShown});
}

} // namespace norv
