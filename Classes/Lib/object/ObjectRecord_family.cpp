#include "data/ObjectCommands_show.h"
#include "data/ObjectData.h"
#include "data/ObjectSettings.h"
#include "data/ProjectData.h"
#include "data/RunningGame.h"
#include "data/SystemIds.h"
#include "Lib/display/ActionCommandMessageTextUi.h"
#include "Lib/display/ActionCommandScrollMessageTextUi.h"
#include "Lib/display/GuiManager.h"
#include "Lib/object/ConnectObject.h"
#include "Lib/object/ObjectRecord.h"

using namespace cocos2d;

// The rows for an object's parent, children, connected objects, open texts and portal.
namespace norv {

using Priority = Object::ConnectObjectDispPriority;

void passParent(const Object* before, Object* next) {
    Object* parent = before->getOwnParentObject();
    if (!parent) return;
    parent->addChildObject(next, before->getParentFollowPosOffset(), before->getParentFollowConnectId());
    next->getPlayObjectData()->setParentObjectInstanceId(parent->getInstanceId());
    next->setCreationCommand(before->getCreationCommand());
}

static std::optional<int> findDefinition(const data::ObjectConnectSettingData* setting) {
    for (const data::ObjectData* definition : walk<data::ObjectData>(data::project()->getObjectArray())) {
        const __Dictionary* settings = definition->getConnectSettingList();
        if (!settings || settings->objectForKey(static_cast<int>(setting->getId())) != setting) continue;
        return static_cast<int>(definition->getId());
    }
    return {};
}

void takeConnections(Object* object, ObjectRecord& record) {
    record.connectsInFirstFrame = object->connectsInFirstFrame();
    for (const ConnectObject* connected : walk<ConnectObject>(object->getConnectObjectList())) {
        const data::ObjectConnectSettingData* setting = connected->getObjectConnectSettingData();
        const bool isOwn = object->getConnectSetting(static_cast<int>(setting->getId())) == setting;
        record.connections.push_back(
            {connected->getInstanceId(), setting->getId(), isOwn ? std::nullopt : findDefinition(setting)});
    }
}

// Each connected object comes along by itself, so the new object must make none, unless the old one hadn't made them
// yet. After "Change Object" the present connected objects hang on the successor, unless its switch for them is off.
void giveConnections(RenewedObject& it) {
    const Object* before = it.record.before.get();
    if (!before) return it.object->setUpdateOneshot(!it.record.connectsInFirstFrame);
    for (const RefPtr<Ref>& entry : before->getConnectObjectList()->snapshot()) {
        static_cast<ConnectObject*>(entry.get())->hangOn(it.object);
    }
}

// A child that is also connected to the old object is left to giveConnections, because the successor's switch for it
// may be off.
static bool isConnectedTo(const Object* object, const Object* base) {
    return base && object->isConnectObject() &&
           static_cast<const ConnectObject*>(object)->getConnectBaseObject() == base;
}

void takeChildren(Object* object, ObjectRecord& record) {
    const ObjectAction* action = object->getCurrentObjectAction();
    for (const Object* child : walk<Object>(object->getChildrenObjectList())) {
        record.children.push_back(
            {child->getInstanceId(), child->getParentFollowPosOffset(), child->getParentFollowConnectId(), {}});
        const data::ObjectCommandData* command = child->getCreationCommand();
        if (command && action && object->getActionId(command) == action->getId()) {
            record.children.back().commandId = static_cast<int>(command->getId());
        }
    }
}

void giveChildren(RenewedObject& it) {
    for (const auto& [instanceId, offset, connectId, commandId] : it.record.children) {
        Object* child = it.renewal.find(instanceId);
        if (!child || child == it.object || isConnectedTo(child, it.record.before.get())) continue;
        child->getPlayObjectData()->setParentObjectInstanceId(it.object->getInstanceId());
        it.object->addChildObject(child, offset, connectId);
        if (commandId && !it.record.before)
            child->setCreationCommand(it.object->getCommandData(it.record.actionId, *commandId));
    }
}

void takePriorities(Object* object, ObjectRecord& record) {
    for (const Priority* entry : walk<Priority>(object->getConnectObjectDispPriorityList())) {
        const Object* other = entry->getObject();
        if (other) record.priorities.push_back({other->getInstanceId(), entry->getLowerPriority()});
    }
}

void givePriorities(RenewedObject& it) {
    for (const auto& [instanceId, lowerPriority] : it.record.priorities) {
        Object* other = it.renewal.find(instanceId);
        if (!other || isConnectedTo(other, it.record.before.get())) continue;
        it.object->addConnectObjectDispPriority(other, lowerPriority);
    }
}

// --- open texts ---

namespace {

template<class Ui, class Command>
void takeWindows(const Object* owner, bool (GuiManager::*list)(const Object*, __Array*) const,
                 ObjectRecord::Windows<Command>* taken) {
    __Array* windows = __Array::create();
    if (!(GuiManager::getInstance()->*list)(owner, windows)) return;
    taken->emplace();
    for (const Ui* window : walk<Ui>(windows)) {
        Command* command = window->getData();
        const Object* locked = window->getLockObject();
        auto& record = (*taken)->emplace_back();
        record = {owner->getActionId(command),
                  static_cast<int>(command->getId()),
                  owner->getInstanceId(),
                  locked ? locked->getInstanceId() : -1,
                  {}};
        if (record.actionId >= 0) continue;
        record.actionId = window->getFirstActionId();
        record.ofScript = command;
    }
}

// An action that begins anew opens its own texts again, so these are left out.
template<class Command>
void giveWindows(const RenewedObject& it, const ObjectRecord::Windows<Command>& windows, int commandType,
                 ActionCommandTextUi* (GuiManager::*open)(Object*, Object*, Command*)) {
    if (!windows) return;
    const bool goesOn = it.staysInAction || (it.record.rest && it.record.rest->goesOn);
    for (const auto& window : *windows) {
        const ObjectAction* action = it.object->getCurrentObjectAction();
        if (!goesOn && action && action->getId() == window.actionId) continue;
        data::ObjectCommandData* command =
            window.ofScript ? window.ofScript->get() : it.object->getCommandData(window.actionId, window.commandId);
        if (!command || command->getCommandType() != commandType) continue;
        Object* locked = window.lockedId >= 0 ? it.renewal.find(window.lockedId) : nullptr;
        ActionCommandTextUi* ui = (GuiManager::getInstance()->*open)(it.object, locked, static_cast<Command*>(command));
        if (ui) ui->setFirstActionId(window.actionId);
    }
}

} // namespace

void takeWindows(Object* object, ObjectRecord& record) {
    takeWindows<ActionCommandMessageTextUi>(object, &GuiManager::getActionCommandMessageGui, &record.messages);
    takeWindows<ActionCommandScrollMessageTextUi>(object, &GuiManager::getActionCommandScrollMessageGui,
                                                  &record.scrollMessages);
}

void giveWindows(RenewedObject& it) {
    GuiManager* gui = GuiManager::getInstance();
    __Array* open = __Array::create(); // texts that the object has opened since the record was taken
    gui->getGuiList(open, it.object);
    for (Gui* window : walk<Gui>(open)) {
        if (dynamic_cast<ActionCommandTextUi*>(window)) window->close();
    }
    giveWindows(it, it.record.messages, data::ObjectCommandData::MessageShow, &GuiManager::addActionCommandMessageGui);
    giveWindows(it, it.record.scrollMessages, data::ObjectCommandData::ScrollMessageShow,
                &GuiManager::addActionCommandScrollMessageGui);
}

// --- the portal out of which the object has come ---

void takeArrival(Object* object, ObjectRecord& record) {
    if (object->getIsPortalWarped()) record.arrivalPortalId = object->getWarpedTransitionPortalId();
}

void giveArrival(RenewedObject& it) { // or the portal would take it back at once
    it.object->setIsPortalWarped(it.record.arrivalPortalId.has_value());
    it.object->setWarpedTransitionPortalId(it.record.arrivalPortalId.value_or(-1));
}

} // namespace norv
