#include "data/DatabaseData.h"

#include "data/RecordLists.h"

namespace norv::data {

FieldTable DatabaseData::getFields() {
    static constexpr Field fields[] = {field<&DatabaseData::mTemplateType>("type", required)};
    return fields;
}

DatabaseData* DatabaseData::create(const json::Value& json) { return createRecord<DatabaseData>(json); }

bool DatabaseData::init(const json::Value& json) {
    if (readFolder(this, json)) return true;
    readFields(this, getFields(), json);
    for (const json::Value& name : json::elements(json, "columnList")) mColumnList.emplace_back(json::text(name));
    for (const json::Value& name : json::elements(json, "rowList")) mRowList.emplace_back(json::text(name));
    for (const json::Value& cell : json::elements(json, "databaseValueList")) {
        const std::pair place(json::getInt(cell, "column"), json::getInt(cell, "row"));
        mValueMap.emplace(place, json::text(json::member(cell, "val"))); // the first entry of a cell counts
    }
    return true;
}

std::string DatabaseData::getDatabaseValue(int column, int row) const {
    const auto found = mValueMap.find({column, row});
    return found == mValueMap.end() ? std::string() : found->second;
}

std::string DatabaseData::getDatabaseColumnName(int column) const {
    return static_cast<size_t>(column) < mColumnList.size() ? mColumnList[column] : std::string();
}

} // namespace norv::data
