#pragma once

#include "data/RecordFields.h"

// Commands and link conditions come in numbered types, with one class for each. CommandTypes.def and
// LinkConditionTypes.def list them. All are read alike: in a document the member named after the type holds the fields
// of the class, a script object holds them itself.
namespace norv::data {

class TypedRecord : public cocos2d::Ref {
public:
    // Which instances of an object are meant; from 0 on the id of one instance.
    enum EnumQualifierType : int { AllInstances = -2, SingleInstance = -1 };
    enum EnumSwitchCondition : int { SwitchIsOn, SwitchIsOff, SwitchTurnedOn, SwitchTurnedOff };
    enum EnumVariableCompareValueType : int { CompareConstant, CompareVariable, CompareNotANumber };

    virtual void setTypeNumber(int number) = 0;

    // These read the members that stand in no field table, after the fields. False when there can be no such record.
    virtual bool readRest(const json::Value& own) { return true; }
    virtual bool readRest(void* context, void* object) { return true; }
};

// The declarations of each class: the factory for documents and, for most, the factory for script objects. The latter
// takes the arguments of script/JsProperties.h; the object may be null. Both follow from the row of the class in its
// list. The field table stands in the .cpp.
#define NORV_TYPED_RECORD(Class)                                                                                       \
public:                                                                                                                \
    using Self = Class;                                                                                                \
    static Class* create(const rapidjson::Value& json);                                                                \
    static FieldTable getFields();
#define NORV_SCRIPT_RECORD(Class)                                                                                      \
    NORV_TYPED_RECORD(Class)                                                                                           \
    static Class* create(void* context, void* object);

template<class Record>
Record* createTypedRecord(const json::Value& json, const json::Value& own) {
    auto* record = new Record;
    const FieldTable fields = Record::getFields();
    record->init(json);
    readFields(record, fields.data(), fields.size(), own);
    return cocos2d::autoreleaseIf(static_cast<TypedRecord*>(record)->readRest(own), record);
}

template<class Record>
Record* createTypedRecord(void* context, void* object, int type) {
    auto* record = new Record;
    const FieldTable fields = Record::getFields();
    record->setTypeNumber(type);
    readScriptFields(record, fields.data(), fields.size(), context, object);
    return cocos2d::autoreleaseIf(static_cast<TypedRecord*>(record)->readRest(context, object), record);
}

// Older scripts count the object groups from 1 and use other names. Their group is taken when the object has no
// property of the present name.
void readOlderGroup(void* context, void* object, const char* name, const char* olderName, int* group);

// Even older scripts know two groups, players (bit 0) and enemies (bit 1), and have a flag for each. The result holds
// the bits of groups whose flag is present and has the value that counts.
struct OlderGroupFlags {
    const char* player;
    const char* enemy;
    bool counts;
};
int getOlderGroupBits(void* context, void* object, const OlderGroupFlags& flags);

} // namespace norv::data
