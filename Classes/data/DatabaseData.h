#pragma once

#include "data/RecordFields.h"

#include <map>
#include <string>
#include <utility>
#include <vector>

namespace norv::data {

// A table of texts that the project's author filled, or a folder of them. Columns and rows count from 0.
class DatabaseData : public cocos2d::Ref {
public:
    static DatabaseData* create(const json::Value& json);
    virtual bool init(const json::Value& json);
    static FieldTable getFields();

    const std::vector<std::string>& getColumnList() const { return mColumnList; }
    const std::vector<std::string>& getRowList() const { return mRowList; }
    std::string getDatabaseValue(int column, int row) const; // empty where nothing was filled in
    std::string getDatabaseColumnName(int column) const;     // empty outside the list

    NORV_FIELD(unsigned int, Id, 0)
    NORV_TEXT(Name)
    NORV_FIELD(bool, Folder, false)
    NORV_REF(cocos2d::__Dictionary, Children)
    NORV_FIELD(int, TemplateType, 0)

    // --- only for plug-ins: no part of the program calls these ---
    int getDatabaseTemplateType() const { return getTemplateType(); }

private:
    std::vector<std::string> mColumnList;
    std::vector<std::string> mRowList;
    std::map<std::pair<int, int>, std::string> mValueMap; // by column and row
};

} // namespace norv::data
