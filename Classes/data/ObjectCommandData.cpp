#include "data/ObjectCommandData.h"

#include "data/Json.h"
#include "data/ObjectCommands.h"
#include "script/JsProperties.h"

#include <algorithm>

namespace norv::data {

#define CREATE_scripted(number, Class)                                                                                 \
    Class* Class::create(void* context, void* object) { return createTypedRecord<Class>(context, object, number); }
#define CREATE_scriptRecord CREATE_scripted
#define CREATE_documentOnly(number, Class)
#define COMMAND(number, Name, Class, key, title, form)                                                                 \
    Class* Class::create(const json::Value& json) { return createTypedRecord<Class>(json, json::member(json, key)); }  \
    CREATE_##form(number, Class)
#include "data/CommandTypes.def"

// All plug-in commands share one row.
static int rowOf(int type) { return std::min<int>(type, ObjectCommandData::Custom); }

ObjectCommandData* ObjectCommandData::create(const json::Value& json) {
    switch (rowOf(json::getInt(json, "commandType"))) {
#define COMMAND(number, Name, Class, ...)                                                                              \
    case number:                                                                                                       \
        return Class::create(json);
#include "data/CommandTypes.def"
    }
    return nullptr;
}

const char* ObjectCommandData::getCommandTypeName(EnumObjCommandType type) {
    switch (rowOf(type)) {
#define COMMAND(number, Name, Class, key, title, form)                                                                 \
    case number:                                                                                                       \
        return title;
#include "data/CommandTypes.def"
    }
    return "";
}

FieldTable ObjectCommandData::getFields() {
    using Self = ObjectCommandData;
    static constexpr Field fields[] = {
        field<&Self::mId>("id", required),
        field<&Self::mCommandType>("commandType", required),
        field<&Self::mIgnored>("ignored", required),
        field<&Self::mInstanceConfigurable>("instanceConfigurable", required),
    };
    return fields;
}

bool ObjectCommandData::init(const json::Value& json) { return readFields(this, getFields(), json); }

namespace {
using Target = ObjectCommandTargetData;
constexpr Field targetFields[] = {
    field<&Target::mTargettingType>("targettingType", required),
    field<&Target::mTargetObjectGroup>("targetObjectGroup", required),
    field<&Target::mTargetObjectId>("targetObjectId", required, -1),
    field<&Target::mTargetQualifierId>("targetQualifierId", required, -1),
    field<&Target::mExcludeObjectGroupBit>("excludeObjectGroupBit", required),
};
} // namespace

FieldTable Target::getFields() { return targetFields; }
bool Target::readRest(const json::Value& own) { return readFields(this, targetFields, own); }

void Target::readTargets(void* context, void* object, int defaultGroup, const OlderGroupFlags& olderExcludeFlags) {
    readScriptFields(this, targetFields, context, object);
    mTargetObjectGroup = defaultGroup;
    getJsIntProperty(context, object, "targetObjectGroup", &mTargetObjectGroup);
    readOlderGroup(context, object, "targetObjectGroup", "targetObjectType", &mTargetObjectGroup);
    if (!hasJsProperty(context, object, "excludeObjectGroupBit"))
        mExcludeObjectGroupBit = getOlderGroupBits(context, object, olderExcludeFlags);
}

} // namespace norv::data
