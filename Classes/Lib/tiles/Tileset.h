#pragma once

#include "Lib/values/Property.h"
#include "render/SpriteBatchNode.h"

namespace norv {

class GifAnimation;

namespace data {
class TilesetData;
}

// All tiles of one tileset in one map, drawn at once. When the picture is a GIF file, it moves in all tiles together.
class Tileset : public cocos2d::SpriteBatchNode {
public:
    static Tileset* create(data::TilesetData* record); // null without a readable picture
    ~Tileset() override;
    bool isNeedUpdate() const { return mGifAnimation; }
    void update(float dt) override;

    NORV_RETAINED(data::TilesetData, TilesetData)
    NORV_RETAINED(norv::GifAnimation, GifAnimation)

private:
    Tileset();
    bool init(data::TilesetData* record);
};

} // namespace norv
