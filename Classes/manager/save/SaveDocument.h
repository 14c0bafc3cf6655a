#pragma once

#include <rapidjson/document.h>

namespace norv {

class Object;

namespace data {
class ObjectReappearData;
}

// What a save slot holds: the running scene with its effects and music, every object, and all switches and variables.
// Objects name each other by instance id.
rapidjson::Document createSaveDocument();

rapidjson::Value buildObjectStateJson(Object* object, rapidjson::Document::AllocatorType& allocator);
rapidjson::Value buildReappearJson(const data::ObjectReappearData* record,
                                   rapidjson::Document::AllocatorType& allocator);

} // namespace norv
