#include "data/SwitchVariableData.h"

#include "data/RecordLists.h"

namespace norv::data {

namespace {

// Both classes have the same fields, apart from the type of the initial value.
template<class Record, class T>
bool set(Record* record, unsigned int id, const std::string& name, T initialValue, bool toBeSaved,
         const std::string& memo) {
    record->setId(id);
    record->setName(cocos2d::__String::create(name));
    record->setInitialValue(initialValue);
    record->setToBeSaved(toBeSaved);
    record->setMemo(cocos2d::__String::create(memo));
    return true;
}

template<class Record>
bool read(Record* record, const json::Value& json) {
    if (readFolder(record, json)) return true;
    json::read(json::member(json, "initialValue"), record->mInitialValue);
    record->setToBeSaved(json::getBool(json, "toBeSaved"));
    record->setMemo(json::getString(json, "memo"));
    return true;
}

} // namespace

bool VariableData::init(unsigned int id, std::string name, double initialValue, bool toBeSaved, std::string memo) {
    return set(this, id, name, initialValue, toBeSaved, memo);
}
bool VariableData::init(const json::Value& json) { return read(this, json); }

bool SwitchData::init(unsigned int id, std::string name, bool initialValue, bool toBeSaved, std::string memo) {
    return set(this, id, name, initialValue, toBeSaved, memo);
}
bool SwitchData::init(const json::Value& json) { return read(this, json); }

} // namespace norv::data
