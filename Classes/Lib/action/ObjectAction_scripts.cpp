#include "base/Numbers.h"
#include "data/ObjectActionData.h"
#include "data/ObjectCommands.h"
#include "data/ObjectData.h"
#include "data/SceneData.h"
#include "data/ScenePartData.h"
#include "Lib/action/ObjectAction.h"
#include "Lib/object/Object.h"
#include "Lib/scene/Scene.h"
#include "manager/DebugExecuteLogWindow.h"
#include "manager/ExpressionResult.h"
#include "script/ScriptingCore.h"

#include <limits>

// All expressions and scripts of a game are compiled when it starts. The functions called here find a script by the ids
// of its object, action and command.

using namespace cocos2d;

namespace norv {

namespace {

ObjectAction::ExecResult toExecResult(const ScriptValue& value) {
    const int number = truncateToInt(getNumber(value).value_or(0));
    const bool isKnown = number >= ObjectAction::Next && number <= ObjectAction::Break;
    return isKnown ? static_cast<ObjectAction::ExecResult>(number) : ObjectAction::Next;
}

// Calls the function that runs the script of a command. A failure is logged under a name that authors know.
bool run(const ObjectAction* action, const data::ObjectCommandData* command, const char* function, const char* name,
         const char* script, ScriptValue* result) {
    const Object* owner = action->getOwner();
    const int objectId = static_cast<int>(action->getObjectData()->getId());
    const int instanceId = owner->getInstanceId();
    const int commandId = static_cast<int>(command->getId());
    const bool isForEnd = action->isForEnd(command); // then it belongs to no action
    const bool isCommon = action->getIsCommon() && !isForEnd;
    const int actionId = isForEnd ? -1 : isCommon ? action->getCommonActionSettingId() : action->getId();
    const bool isPlaced = action->isFromPlacement(command);
    const int sceneId = isPlaced ? owner->getSceneIdOfFirstCreated() : -1;
    const int placementId = isPlaced ? static_cast<int>(owner->getScenePartObjectData()->getId()) : -1;
    const auto call = [&](const char* name, auto... first) {
        return ScriptingCore::getInstance()->callFunction(
            "Norv.scriptFunctions", name,
            {first..., sceneId, objectId, instanceId, isCommon ? 1 : 0, actionId, commandId}, result);
    };
    const bool isFound = !isPlaced || instanceId == placementId; // false once the object has changed its layer or scene
    if (!(isFound ? call(function) : call("execOfPlacement", std::string(function), placementId))) {
        DebugExecuteLogWindow::addLog(
            "Runtime error in %s(objectId: %d, instanceId: %d, actionId: %d, commandId: %d, script: %s).", name,
            objectId, instanceId, action->getId(), commandId, script);
        return false;
    }
    return true;
}

} // namespace

// The result is the new value itself, whatever the operator. A result that is no number gives not-a-number.
std::optional<double> ObjectAction::runAssignScript(data::ObjectCommandSwitchVariableChangeData* command) const {
    const char* script = command->getAssignScript();
    if (!*script) return std::nullopt;
    ScriptValue result;
    const bool done =
        run(this, command, "execObjectActionCommandSwitchVariableChange", "switchVariableChange", script, &result);
    const std::optional<double> number = done ? getExpressionNumber(result, script) : std::nullopt;
    return number.value_or(std::numeric_limits<double>::quiet_NaN());
}

ObjectAction::ExecResult ObjectAction::execActionScriptEvaluate(data::ObjectCommandScriptEvaluate* command) {
    const char* script = command->getScript();
    if (!*script) return Next;
    ScriptValue result;
    run(this, command, "execObjectActionCommandScriptEvaluate", "scriptEvaluate", script, &result);
    return toExecResult(result);
}

// Each plug-in has a hundred command numbers.
ObjectAction::ExecResult ObjectAction::execActionCustom(data::ObjectCommandCustomData* command) {
    const int number = command->getCommandType() - data::ObjectCommandData::Custom;
    ScriptValue result;
    ScriptingCore::getInstance()->callFunction("Norv.plugins", "execActionCommand",
                                               {number / 100, number % 100, std::string(command->getValueJson()),
                                                static_cast<int>(getObjectData()->getId()), mOwner->getInstanceId(),
                                                getId(), static_cast<int>(command->getId())},
                                               &result);
    return toExecResult(result);
}

} // namespace norv
