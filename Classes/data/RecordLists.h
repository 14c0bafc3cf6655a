#pragma once

#include "data/Json.h"
#include "data/Mistakes.h"
#include "data/RecordFields.h"

// Reading lists of records, for the .cpp files of the data records. An element that gives no record is left out with a
// line in the log. Each list is a new one.
namespace norv::data {

inline void reportSkipped(const json::Value& element) { Mistakes::note(element, "can't be used and is left out"); }

template<class Record, class... Extra>
Record* createOrReport(const json::Value& element, const Extra&... extra) {
    Record* record = element.IsObject() ? Record::create(element, extra...) : nullptr;
    if (!record) reportSkipped(element);
    return record;
}

// Reads records in the order of the document.
template<class Record, class... Extra>
cocos2d::__Array* readArray(const json::Value& list, const Extra&... extra) {
    cocos2d::__Array* records = cocos2d::__Array::create();
    for (const json::Value& element : json::Elements(list)) {
        const cocos2d::AutoreleaseScope scope; // a project makes millions of records: the pool must not keep them all
        if (Record* record = createOrReport<Record>(element, extra...)) records->addObject(record);
    }
    return records;
}

template<class Record>
void addRecord(cocos2d::__Dictionary* records, Record* record, const json::Value& element) {
    const int id = static_cast<int>(record->getId());
    if (records->objectForKey(id)) Mistakes::note(element, Mistakes::sameId); // the later record takes the place
    records->setObject(record, id);
}

// Reads records under their ids.
template<class Record, class... Extra>
cocos2d::__Dictionary* readDictionary(const json::Value& list, const Extra&... extra) {
    cocos2d::__Dictionary* records = cocos2d::__Dictionary::create();
    for (const json::Value& element : json::Elements(list)) {
        const cocos2d::AutoreleaseScope scope;
        if (Record* record = createOrReport<Record>(element, extra...)) addRecord(records, record, element);
    }
    return records;
}

// Boxed plain values. An element of the wrong type is 0, false or the empty text, so that the others keep their places.
cocos2d::__Array* readIntegers(const json::Value& list);
cocos2d::__Array* readDoubles(const json::Value& list);
cocos2d::__Array* readBools(const json::Value& list);
cocos2d::__Array* readTexts(const json::Value& list);

// The key of an object whose member names are numbers: its leading digits, 0 when there are none.
int toKey(const json::Value& name);

// Splits the conditions of a link into groups, each an array. All conditions of a group must hold; one such group is
// enough. A condition that isn't joined to the next one ends its group.
template<class Condition>
cocos2d::__Array* groupConditions(const cocos2d::__Dictionary* conditions) {
    cocos2d::__Array* groups = cocos2d::__Array::create();
    cocos2d::__Array* open = nullptr;
    for (Condition* condition : cocos2d::walk<Condition>(conditions)) {
        if (!open) groups->addObject(open = cocos2d::__Array::create());
        open->addObject(condition);
        if (!condition->getCondAnd()) open = nullptr;
    }
    return groups;
}

// Reads the common beginning of all records that can be folders. True for a folder, which only holds records of its own
// class.
template<class Record, class... Extra>
bool readFolder(Record* record, const json::Value& json, const Extra&... extra) {
    record->setId(json::getInt(json, "id"));
    record->setName(json::getString(json, "name"));
    record->setFolder(json::getBool(json, "folder"));
    if (record->getFolder()) record->setChildren(readDictionary<Record>(json::member(json, "children"), extra...));
    return record->getFolder();
}

} // namespace norv::data
