#include "data/ObjectActionLinkConditions.h"
#include "data/ObjectCommands.h"
#include "data/ObjectData.h"
#include "Lib/action/ObjectAction.h"
#include "Lib/object/Object.h"
#include "Lib/scene/Scene.h"
#include "Lib/scene/SceneLayer.h"
#include "manager/GameManager.h"
#include "script/Norv.h"
#include "script/ScriptCall.h"
#include "script/ScriptInstance.h"

#include <string_view>

// Norv.objectInstances: the instances in the scene. Scripts can give them every command of an action program and check
// all its conditions.

namespace norv {

Object* findInstance(int objectId, int instanceId) {
    const Scene* scene = GameManager::getInstance()->getCurrentScene();
    if (!scene) return nullptr;
    Object* object = scene->getObjectInstance(objectId, instanceId, Scene::sceneLayers);
    return object ? object : scene->getObjectInstance(objectId, instanceId, Scene::menuLayers);
}

namespace {

// --- commands and conditions ---

// The instance on which a script calls a function. It is retained during the call, because a command may remove it.
// Even reading the command's description can run a script that removes it.
struct Asked {
    cocos2d::RefPtr<Object> object;
    cocos2d::RefPtr<ObjectAction> action; // the current action; null without an instance

    Asked(int objectId, int instanceId)
        : object(findInstance(objectId, instanceId)), action(object ? object->getCurrentObjectAction() : nullptr) {}
};

// Reads the description among the arguments: an object whose members have the same names as in the project document.
// The resulting record is never part of an action, so it gets no id by which an expression could be found.
template<class Record>
bool readDescription(const ScriptCall& call, bool isNeeded, cocos2d::RefPtr<Record>* record, int* objectId,
                     int* instanceId) {
    JS::RootedObject description(call.context);
    if (isNeeded) {
        if (!call.arguments.get(0).isObject()) return false;
        description = &call.arguments[0].toObject();
    }
    if (!call.getOwn("id", instanceId) || !call.getOwn("objectId", objectId)) return false;
    *record = Record::create(call.context, const_cast<JSObject**>(description.address()));
    if (*record) (*record)->setId(-1);
    return !JS_IsExceptionPending(call.context);
}

// Gives the command's result code: 1 while a push continues, 3 when the command changed the instance's own action, else
// 0.
template<class Record>
bool execCommand(ScriptCall& call) {
    cocos2d::RefPtr<Record> command;
    int objectId, instanceId;
    if (!readDescription(call, true, &command, &objectId, &instanceId)) return false;
    const Asked asked(objectId, instanceId);
    return asked.action && command ? call.give(static_cast<int>(asked.action->execute(command))) : call.giveNull();
}

template<class Record, bool hasMembers>
bool askCondition(ScriptCall& call) {
    cocos2d::RefPtr<Record> condition;
    int objectId, instanceId;
    if (!readDescription(call, hasMembers, &condition, &objectId, &instanceId)) return false;
    const Asked asked(objectId, instanceId);
    return asked.action && condition ? call.give(asked.action->holds(condition)) : call.giveNull();
}

// --- instances ---

bool getAttackerInstanceIdList(ScriptCall& call) {
    int instanceId, objectId;
    if (!call.getOwn("id", &instanceId) || !call.getOwn("objectId", &objectId)) return false;
    const Object* object = findInstance(objectId, instanceId);
    if (!object) return call.giveNull();
    const auto& ids = object->getAttackerObjectInstanceIdList();
    return call.giveList(std::vector<int>(ids.begin(), ids.end()));
}

bool getLayerId(ScriptCall& call) {
    int instanceId;
    if (!call.getOwn("id", &instanceId)) return false;
    const Object* object = findInstance(-1, instanceId);
    return object ? call.give(object->getLayerId()) : call.giveNull();
}

// Gives the place of the instance's layer among the scene's layers, counted from the front.
bool getLayerIndex(ScriptCall& call) {
    int instanceId;
    if (!call.getOwn("id", &instanceId)) return false;
    const Object* object = findInstance(-1, instanceId);
    if (!object) return call.giveNull();
    const cocos2d::__Dictionary* layers = GameManager::getInstance()->getCurrentScene()->getSceneLayerList();
    int behind = 0;
    for (const SceneLayer* layer : cocos2d::walk<SceneLayer>(layers)) {
        if (layer->getLayerId() == object->getLayerId()) return call.give(layers->count() - 1 - behind);
        ++behind;
    }
    return false; // the instance is on a menu
}

bool refuse(ScriptCall&) { return false; }

// COMMAND(7, LayerMove, ...) -> JS_FN("execCommandLayerMove", native<execCommand<ObjectCommandLayerMoveData>>, 0, 0),
#define FUNCTION_scripted(Name, ...) JS_FN(Name, (native<__VA_ARGS__>), 0, 0),
#define FUNCTION_scriptRecord(...)
#define FUNCTION_documentOnly(...)
const JSFunctionSpec instanceFunctions[] = {
    JS_FN("getAttackerInstanceIdList", native<getAttackerInstanceIdList>, 0, 0),
#define COMMAND(number, Name, Class, key, title, form) FUNCTION_##form("execCommand" #Name, execCommand<data::Class>)
#include "data/CommandTypes.def"
#define LINK_CONDITION(number, Name, Class, key, form)                                                                 \
    FUNCTION_##form("is" #Name, askCondition<data::Class, !std::string_view(key).empty()>)
#include "data/LinkConditionTypes.def"
    JS_FS_END,
};

const JSPropertySpec instanceAccessors[] = {
    JS_PSGS("layerId", native<getLayerId>, native<refuse>, JSPROP_ENUMERATE),
    JS_PSGS("layerIndex", native<getLayerIndex>, native<refuse>, JSPROP_ENUMERATE),
    JS_PSG("switches", native<getInstanceSwitches>, JSPROP_ENUMERATE),
    JS_PSG("variables", native<getInstanceVariables>, JSPROP_ENUMERATE),
    JS_PS_END,
};

ScriptObjectType instanceType("objectInstance", instanceFunctions, {}, instanceAccessors);

MemberName idName("id"), objectIdName("objectId"), instanceName(instanceType.getName());

bool getInstance(ScriptCall& call) {
    int instanceId;
    if (!call.getNumber(0, &instanceId)) return false;
    const Object* object = findInstance(-1, instanceId);
    if (!object) return call.giveNull();
    const int objectId = static_cast<int>(object->getObjectData()->getId());
    const JS::RootedObject instance(call.context, instanceType.create(call.context));
    return instance && addCopy(call.context, instance, idName, instanceId) &&
           addCopy(call.context, instance, objectIdName, objectId) && call.giveMember(instanceName, instance);
}

bool getInstanceIdByName(ScriptCall& call) {
    int objectId;
    std::string name;
    if (!call.getNumber(0, &objectId) || !call.getText(1, &name)) return false;
    const Scene* scene = GameManager::getInstance()->getCurrentScene();
    const Object* object = scene ? scene->getObjectInstanceByName(objectId, name.c_str()) : nullptr;
    return call.give(object ? object->getInstanceId() : -1);
}

const JSFunctionSpec listFunctions[] = {
    JS_FN("get", native<getInstance>, 0, 0),
    JS_FN("getIdByName", native<getInstanceIdByName>, 0, 0),
    JS_FS_END,
};

} // namespace

bool addInstanceObjects(JSContext* context, JS::HandleObject norv) {
    return addNewObject(context, norv, "objectInstances", listFunctions);
}

} // namespace norv
