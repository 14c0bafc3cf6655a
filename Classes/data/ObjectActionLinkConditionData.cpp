#include "data/ObjectActionLinkConditionData.h"

#include "data/Json.h"
#include "data/ObjectActionLinkConditions.h"

#include <algorithm>

namespace norv::data {

#define CREATE_scripted(number, Class)                                                                                 \
    Class* Class::create(void* context, void* object) { return createTypedRecord<Class>(context, object, number); }
#define CREATE_documentOnly(number, Class)
#define LINK_CONDITION(number, Name, Class, key, form)                                                                 \
    Class* Class::create(const json::Value& json) { return createTypedRecord<Class>(json, json::member(json, key)); }  \
    CREATE_##form(number, Class)
#include "data/LinkConditionTypes.def"

ObjectActionLinkConditionData* ObjectActionLinkConditionData::create(const json::Value& json) {
    switch (std::min<int>(json::getInt(json, "type"), Custom)) { // all plug-in conditions share one row
#define LINK_CONDITION(number, Name, Class, ...)                                                                       \
    case number:                                                                                                       \
        return Class::create(json);
#include "data/LinkConditionTypes.def"
    }
    return nullptr;
}

FieldTable ObjectActionLinkConditionData::getFields() {
    using Self = ObjectActionLinkConditionData;
    static constexpr Field fields[] = {
        field<&Self::mId>("id", required),           field<&Self::mType>("type", required),
        field<&Self::mIgnored>("ignored", required), field<&Self::mCondAnd>("condAnd", required),
        field<&Self::mNotFlag>("notFlag", required),
    };
    return fields;
}

bool ObjectActionLinkConditionData::init(const json::Value& json) { return readFields(this, getFields(), json); }

} // namespace norv::data
