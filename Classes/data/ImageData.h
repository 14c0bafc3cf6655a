#pragma once

#include "data/ResourceData.h"

namespace norv::data {

class ImageData : public ResourceData {
public:
    static ImageData* create(const json::Value& json, const std::string& basePath) {
        return createRecord<ImageData>(json, basePath);
    }
    virtual bool init(const json::Value& json, const std::string& basePath);

    NORV_FIELD(int, HorzDivCount, 0) // columns and rows of cells; 0 in some games, so don't divide by them
    NORV_FIELD(int, VertDivCount, 0)
    NORV_FIELD(int, TexWidth, 0) // 0 when the file can't be read
    NORV_FIELD(int, TexHeight, 0)
};

} // namespace norv::data
