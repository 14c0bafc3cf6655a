#include "data/ObjectData.h"
#include "data/SwitchVariableData.h"
#include "script/Norv.h"
#include "script/ScriptCollection.h"

// Norv.objects: the definitions of objects, not the instances in a scene

namespace norv {

using data::ObjectData;

namespace {

bool addObjectLists(JSContext* context, JS::HandleObject object, ObjectData* definition);

bool getOperatable(ScriptCall& call);
bool setOperatable(ScriptCall& call);
const JSPropertySpec objectAccessors[] = {
    JS_PSGS("operatable", native<getOperatable>, native<setOperatable>, JSPROP_ENUMERATE),
    JS_PS_END,
};

constexpr Collection<ObjectData> objects = {
    .name = "objects",
    .record = "object",
    .key = "objectId",
    .list = &data::ProjectData::getObjectList,
    .find = &data::ProjectData::getObjectData,
    .findByName = &data::ProjectData::getObjectDataByName,
    .listing = Listing::topLevel,
    .fields = {"animationId"},
    .accessors = objectAccessors,
    .addLists = addObjectLists,
};

// The only value of the project that scripts can change. The change holds for all instances until the project is loaded
// anew.
bool getOperatable(ScriptCall& call) {
    ObjectData* definition = nullptr;
    return findSelf<objects>(call, &definition) && definition && call.give(definition->getOperatable());
}
bool setOperatable(ScriptCall& call) {
    ObjectData* definition = nullptr;
    const JS::HandleValue value = call.arguments.get(0);
    if ((!value.isBoolean() && !value.isNumber()) || !findSelf<objects>(call, &definition) || !definition) return false;
    definition->setOperatable(value.isBoolean() ? value.toBoolean() : value.toNumber() != 0);
    return true;
}

constexpr Collection<data::ObjectFireBulletSettingData, decltype(objects)> bullets = {
    .name = "bullets",
    .record = "bullet",
    .key = "bulletId",
    .owner = &objects,
    .list = &ObjectData::getFireBulletSettingList,
    .find = &ObjectData::getFireBulletSettingData,
    .isUsed = &ObjectData::getFireBulletSettingFlag,
    .hasOwnerKeys = false,
};
constexpr Collection<data::ObjectActionData, decltype(objects)> actions = {
    .name = "actions",
    .record = "action",
    .key = "actionId",
    .owner = &objects,
    .list = &ObjectData::getActionList,
    .find = &ObjectData::getActionData,
    .hasOwnerKeys = false,
};
constexpr Collection<data::ObjectViewportLightSettingData, decltype(objects)> viewports = {
    .name = "viewports",
    .record = "viewport",
    .key = "viewportId",
    .owner = &objects,
    .list = &ObjectData::getViewportLightSettingList,
    .find = &ObjectData::getViewportLightSettingData,
    .isUsed = &ObjectData::getViewportLightSettingFlag,
    .hasOwnerKeys = false,
};
constexpr Collection<data::SwitchData, decltype(objects)> switches = {
    .name = "switches",
    .record = "switch",
    .key = "switchId",
    .owner = &objects,
    .list = &ObjectData::getSwitchList,
    .find = &ObjectData::getSwitchData,
    .findByName = &ObjectData::getSwitchDataByName,
    .hasOwnerKeys = false,
};
constexpr Collection<data::VariableData, decltype(objects)> variables = {
    .name = "variables",
    .record = "variable",
    .key = "variableId",
    .owner = &objects,
    .list = &ObjectData::getVariableList,
    .find = &ObjectData::getVariableData,
    .findByName = &ObjectData::getVariableDataByName,
    .hasOwnerKeys = false,
};

bool addObjectLists(JSContext* context, JS::HandleObject object, ObjectData*) {
    return addCollection<bullets>(context, object) && addCollection<actions>(context, object) &&
           addCollection<viewports>(context, object) && addCollection<switches>(context, object) &&
           addCollection<variables>(context, object);
}

} // namespace

bool addDefinitionObjects(JSContext* context, JS::HandleObject norv) { return addCollection<objects>(context, norv); }

} // namespace norv
