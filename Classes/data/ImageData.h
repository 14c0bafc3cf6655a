#pragma once

#include "base/Rect.h"
#include "data/ResourceData.h"

namespace norv::data {

class ImageData : public ResourceData {
public:
    static ImageData* create(const json::Value& json, const std::string& basePath) {
        return createRecord<ImageData>(json, basePath);
    }
    virtual bool init(const json::Value& json, const std::string& basePath);
    static FieldTable getFields();

    // The size of one cell when the image is cut into so many columns and rows, in whole pixels. Games hold counts of
    // 0, which work as 1.
    cocos2d::Size getCellSize(int columns, int rows) const;

    NORV_FIELD(int, HorzDivCount, 0) // columns and rows of cells
    NORV_FIELD(int, VertDivCount, 0)
    NORV_FIELD(int, TexWidth, 0) // 0 when the file can't be read
    NORV_FIELD(int, TexHeight, 0)
};

} // namespace norv::data
