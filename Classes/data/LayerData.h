#pragma once

#include "data/RecordFields.h"

namespace norv::data {

// One layer of a scene.
class LayerData : public cocos2d::Ref {
public:
    static LayerData* create(const json::Value& json, int layerId) { return createRecord<LayerData>(json, layerId); }
    virtual bool init(const json::Value& json, int layerId);

    NORV_REF(cocos2d::__Array, TileList) // Tile, column by column from the left, each from top to bottom
    NORV_TEXT(Name)
    NORV_FIELD(int, LayerId, 0) // from 1
};

} // namespace norv::data
