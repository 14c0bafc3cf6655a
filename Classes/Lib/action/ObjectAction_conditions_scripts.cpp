#include "data/ObjectActionLinkConditions.h"
#include "data/ObjectActionLinkData.h"
#include "data/ObjectData.h"
#include "Lib/action/ObjectAction.h"
#include "Lib/object/Object.h"
#include "manager/DebugExecuteLogWindow.h"
#include "manager/ExpressionResult.h"
#include "script/ScriptingCore.h"

#include <string>

using namespace cocos2d;

namespace norv {

// All expressions were compiled at the start and are found by ids. For a common action these are the id of its setting
// and the number of the link: 0 leads to the action, 1 leads back.
bool ObjectAction::checkLinkConditionScript(data::ObjectActionLinkConditionScriptData* condition,
                                            const data::ObjectActionLinkData* link) const {
    const char* script = condition->getScript();
    if (!*script) return false;
    const int objectId = static_cast<int>(getObjectData()->getId()), instanceId = mOwner->getInstanceId();
    int linkId = static_cast<int>(link->getId()), place = -1;
    if (const data::ObjectCommonActionSettingData* common = link->getCommonActionSettingData()) {
        place = linkId > 0 ? 1 : 0;
        linkId = static_cast<int>(common->getId());
    }
    ScriptValue result;
    if (!ScriptingCore::getInstance()->callFunction(
            "Norv.scriptFunctions", "execObjectLinkConditionScript",
            {objectId, instanceId, linkId, static_cast<int>(condition->getId()), place}, &result)) {
        DebugExecuteLogWindow::addLog("Runtime error in linkConditionScript(objectId: %d, instanceId: %d, script: %s).",
                                      objectId, instanceId, script);
        return false;
    }
    return getExpressionAnswer(result, script).value_or(false);
}

// Each plug-in has a hundred condition numbers.
bool ObjectAction::checkLinkConditionCustom(data::ObjectActionLinkConditionCustomData* condition,
                                            const data::ObjectActionLinkData* link) const {
    const int number = condition->getType() - data::ObjectActionLinkConditionData::Custom;
    const int pluginId = number / 100, index = number % 100;
    const int objectId = static_cast<int>(getObjectData()->getId()), instanceId = mOwner->getInstanceId();
    ScriptValue result;
    if (!ScriptingCore::getInstance()->callFunction("Norv.plugins", "execLinkCondition",
                                                    {pluginId, index, std::string(condition->getValueJson()), objectId,
                                                     instanceId, getId(), static_cast<int>(condition->getId())},
                                                    &result)) {
        DebugExecuteLogWindow::addLog("Runtime error in linkConditionCustom(pluginId: %d, index: %d, value: %s, "
                                      "objectId: %d, instanceId: %d, linkId: %d).",
                                      pluginId, index, condition->getValueJson(), objectId, instanceId,
                                      static_cast<int>(link->getId()));
    }
    const auto* answer = std::get_if<bool>(&result);
    return answer && *answer;
}

} // namespace norv
