#pragma once

#include "data/RecordFields.h"

#include <string>

// The definitions of switches and variables. The play state keeps their values at run time.
namespace norv::data {

class VariableData : public cocos2d::Ref {
public:
    static VariableData* create(const json::Value& json) { return createRecord<VariableData>(json); }
    static VariableData* create(unsigned int id, std::string name, double initialValue, bool toBeSaved,
                                std::string memo) {
        return createRecord<VariableData>(id, name, initialValue, toBeSaved, memo);
    }
    virtual bool init(unsigned int id, std::string name, double initialValue, bool toBeSaved, std::string memo);
    virtual bool init(const json::Value& json);

    NORV_FIELD(unsigned int, Id, 0)
    NORV_TEXT(Name)
    NORV_FIELD(double, InitialValue, 0)
    NORV_FIELD(bool, ToBeSaved, false)
    NORV_TEXT(Memo)
    NORV_FIELD(bool, Folder, false)
    NORV_REF(cocos2d::__Dictionary, Children)
};

class SwitchData : public cocos2d::Ref {
public:
    static SwitchData* create(const json::Value& json) { return createRecord<SwitchData>(json); }
    static SwitchData* create(unsigned int id, std::string name, bool initialValue, bool toBeSaved, std::string memo) {
        return createRecord<SwitchData>(id, name, initialValue, toBeSaved, memo);
    }
    virtual bool init(unsigned int id, std::string name, bool initialValue, bool toBeSaved, std::string memo);
    virtual bool init(const json::Value& json);

    NORV_FIELD(unsigned int, Id, 0)
    NORV_TEXT(Name)
    NORV_FIELD(bool, InitialValue, false)
    NORV_FIELD(bool, ToBeSaved, false)
    NORV_TEXT(Memo)
    NORV_FIELD(bool, Folder, false)
    NORV_REF(cocos2d::__Dictionary, Children)
};

} // namespace norv::data
