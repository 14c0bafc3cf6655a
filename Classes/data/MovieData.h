#pragma once

#include "data/ResourceData.h"

namespace norv::data {

class MovieData : public ResourceData {
public:
    static MovieData* create(const json::Value& json, const std::string& basePath) {
        return createRecord<MovieData>(json, basePath);
    }
    virtual bool init(const json::Value& json, const std::string& basePath);
    static FieldTable getFields();

    NORV_FIELD(int, Volume, 100) // percent
    NORV_FIELD(int, Width, 1)    // of the picture on the screen
    NORV_FIELD(int, Height, 1)
};

} // namespace norv::data
