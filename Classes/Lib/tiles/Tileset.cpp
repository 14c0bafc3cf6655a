#include "Lib/tiles/Tileset.h"

#include "data/ImageData.h"
#include "data/ProjectData.h"
#include "data/RunningGame.h"
#include "data/TilesetData.h"
#include "Lib/animation/GifAnimation.h"
#include "render/Texture2D.h"

using namespace cocos2d;

namespace norv {

Tileset* Tileset::create(data::TilesetData* record) {
    auto* tileset = new Tileset;
    return autoreleaseIf(tileset->init(record), tileset);
}

Tileset::Tileset() = default;
Tileset::~Tileset() = default;

bool Tileset::init(data::TilesetData* record) {
    const data::ProjectData* project = data::project();
    data::ImageData* image = project->getImageData(record->getImageId());
    const char* file = image ? image->getFilename() : nullptr;
    if (!file) return false;
    mTilesetData = record;
    constexpr int capacity = 29;
    if (norv::GifAnimation::isGifFile(file)) {
        mGifAnimation = norv::GifAnimation::create(file);
        if (!mGifAnimation || !initWithTexture(mGifAnimation->getCurrentTexture(), capacity)) return false;
    } else if (!initWithFile(file, capacity)) {
        return false;
    }
    getTexture()->setAliasTexParameters(); // neighbouring tiles must not shine through
    return true;
}

void Tileset::update(float dt) {
    if (!mGifAnimation->update(dt)) return;
    setTexture(mGifAnimation->getCurrentTexture());
    getTexture()->setAliasTexParameters();
}

} // namespace norv
