#include "script/Expressions.h"

#include "data/ObjectActionData.h"
#include "data/ObjectActionLinkConditions.h"
#include "data/ObjectActionLinkData.h"
#include "data/ObjectCommands.h"
#include "data/ObjectData.h"
#include "data/ObjectSettings.h"
#include "data/OthersData.h"
#include "data/ProjectData.h"
#include "data/SceneData.h"
#include "data/ScenePartData.h"
#include "data/SwitchVariableAssignData.h"
#include "data/TilesetData.h"
#include "data/TransitionData.h"
#include "manager/DebugExecuteLogWindow.h"
#include "script/ScriptingCore.h"

using namespace cocos2d;

namespace norv {

using namespace data;

namespace {

struct Kind {
    const char* name;
    const char* parameters;
    const char* title; // the expression's name in the console
    bool isExpression = true;
};

constexpr const char* commandParameters = "objectId, instanceId, actionId, commandId, isCommonAction, sceneId";

constexpr Kind damaged = {"objectDamaged", "objectId", "command script: objectDamaged"};
constexpr Kind commandChange = {"objectActionCommandSwitchVariableChange", commandParameters,
                                "command script: switchVariableChange"};
constexpr Kind commandScript = {"objectActionCommandScriptEvaluate", commandParameters,
                                "command script: scriptEvaluate", false};
constexpr Kind linkCondition = {"objectLinkConditionScript",
                                "objectId, instanceId, linkId, conditionId, commonActionLinkIndex",
                                "condition script: script"};
constexpr Kind courseChange = {"sceneCourseSwitchVariableChange", "sceneId, scenePartId, pointIndex, index",
                               "course script: pointSwitchVariableChange"};
constexpr Kind tileChange = {"tilesetTileGimmickSwitchVariableChange", "tilesetId, tileX, tileY, index",
                             "tile script: gimmickSwitchVariableChange"};
constexpr Kind linkChange = {"transitionLinkPostMoveSwitchVariableChange", "transitionLinkId, index",
                             "transition link script: postMoveSwitchVariableAssign"};
constexpr Kind portalPreChange = {"portalPreMoveSwitchVariableChange", "portalId, abId, index",
                                  "portal script: preMoveSwitchVariableChange"};
constexpr Kind portalPostChange = {"portalPostMoveSwitchVariableChange", "portalId, abId, index",
                                   "portal script: postMoveSwitchVariableChange"};

// Names and numbers for the console's line about a text that doesn't compile: named("objectId", 5, "linkId", 2).
std::string named() { return ""; }
template<class... Rest>
std::string named(const char* name, int number, Rest... rest) {
    return std::string(name) + ": " + std::to_string(number) + ", " + named(rest...);
}

void compile(const Kind& kind, std::initializer_list<int> key, const std::string& script, const std::string& place) {
    std::string function = std::string("Norv.scriptFunctions.") + kind.name + "['";
    for (const int& number : key) function += (&number == key.begin() ? "" : ",") + std::to_string(number);
    function += std::string("'] = function(") + kind.parameters + "){ ";
    function += kind.isExpression ? "return (" + script + "\n); }" : script + "\n}";
    // The file name in errors names the place of the text: "command script: objectDamaged(objectId: 12, damagedId: 3)".
    const std::string file = std::string(kind.title) + "(" + place.substr(0, place.size() - 2) + ")";
    if (ScriptingCore::getInstance()->evalString(function, file.c_str())) return;
    DebugExecuteLogWindow::addLog("Failed to compile %s(%sscript: %s).", kind.title, place.c_str(), script.c_str());
}

std::string textOf(const char* text) { return text ? text : ""; }
std::string textOf(const __String* text) { return text ? text->getValue() : ""; }

// The expression behind a change of a variable; empty when the change uses none. All records that change switches and
// variables have the same names for these fields.
template<class Assignment>
std::string expressionOf(Assignment* assignment) {
    constexpr int script = SwitchVariableAssignData::Script;
    const bool isScript = static_cast<int>(assignment->getVariableAssignValueType()) == script;
    return !assignment->getSwtch() && isScript ? textOf(assignment->getAssignScript()) : "";
}

// Calls the function with place and text of each entry that has an expression.
template<class Assignment, class Function>
void forEachExpression(const __Array* assignments, Function function) {
    int index = 0;
    for (Assignment* assignment : walk<Assignment>(assignments)) {
        const std::string script = expressionOf(assignment);
        if (!script.empty()) function(index, script);
        ++index;
    }
}

// --- commands and conditions ---

// The owner of a list of commands. Commands of a definition belong to no scene (-1). The disappear setting counts as
// action -1.
struct CommandOwner {
    int sceneId, ownerId;
    bool isCommon;
    int actionId;
    std::string place;
};

void compileCommand(const CommandOwner& owner, ObjectCommandData* command) {
    const int id = static_cast<int>(command->getId());
    const auto compileAs = [&](const Kind& kind, const std::string& script) {
        if (script.empty()) return;
        compile(kind, {owner.sceneId, owner.ownerId, owner.isCommon, owner.actionId, id}, script,
                owner.place + named("commandId", id));
    };
    if (command->getCommandType() == ObjectCommandData::SwitchVariableChange) {
        compileAs(commandChange, expressionOf(static_cast<ObjectCommandSwitchVariableChangeData*>(command)));
    } else if (command->getCommandType() == ObjectCommandData::ScriptEvaluate) {
        compileAs(commandScript, textOf(static_cast<ObjectCommandScriptEvaluate*>(command)->getScript()));
    }
}

void compileCommands(const CommandOwner& owner, const __Dictionary* commands) {
    for (ObjectCommandData* command : walk<ObjectCommandData>(commands)) compileCommand(owner, command);
}

// The third number of the key is the link, or the common action that the link belongs to.
void compileConditions(int objectId, int commonLinkIndex, int linkId, const __Dictionary* conditions,
                       const std::string& place) {
    for (auto* condition : walk<ObjectActionLinkConditionData>(conditions)) {
        if (condition->getType() != ObjectActionLinkConditionData::Script) continue;
        const std::string script = textOf(static_cast<ObjectActionLinkConditionScriptData*>(condition)->getScript());
        const int id = static_cast<int>(condition->getId());
        if (script.empty()) continue;
        compile(linkCondition, {objectId, commonLinkIndex, linkId, id}, script, place + named("conditionId", id));
    }
}

void compileCommonAction(int objectId, const ObjectCommonActionSettingData* setting) {
    const int id = static_cast<int>(setting->getId());
    if (const ObjectActionData* action = setting->getObjAction()) {
        compileCommands({-1, objectId, true, id, named("objectId", objectId, "commonActionSettingId", id)},
                        action->getObjCommandList());
    }
    int index = 0;
    for (const ObjectActionLinkData* link : {setting->getObjActionLink(), setting->getObjActionLink2()}) {
        if (link) {
            compileConditions(objectId, index, id, link->getLinkConditionList(),
                              named("objectId", objectId, "commonActionId", id, "commonActionLinkIndex", index));
        }
        ++index;
    }
}

// --- scenes, tilesets, links and portals ---

void compileCourse(int sceneId, const ScenePartOthersData* part) {
    const int type = part->getOthersType();
    if (type < ScenePartOthersData::LineCourse || type > ScenePartOthersData::CircleCourse || !part->getPart()) return;
    const int partId = static_cast<int>(part->getId());
    int pointIndex = 0;
    for (const auto* point :
         walk<OthersData::Point>(static_cast<const OthersCourseData*>(part->getPart())->getPointList())) {
        forEachExpression<SwitchVariableAssignData>(
            point->getSwitchVariableAssignList(), [&](int index, const std::string& script) {
                compile(courseChange, {sceneId, partId, pointIndex, index}, script,
                        named("sceneId", sceneId, "scenePartId", partId, "pointIndex", pointIndex, "index", index));
            });
        ++pointIndex;
    }
}

void compileTileset(const TilesetData* tileset) {
    const int columns = tileset->getHorzTileCount();
    constexpr int reacting = 1;
    if (tileset->getTilesetType() != reacting || columns <= 0 || !tileset->getTileDataList()) return;
    const int id = tileset->getId();
    for (const auto& [tile, text, data] : *tileset->getTileDataList()) {
        const int x = tile % columns, y = tile / columns;
        forEachExpression<TileSwitchVariableAssignData>(
            static_cast<TileData*>(data.get())->getSwitchVariableAssignList(),
            [&](int index, const std::string& script) {
                compile(tileChange, {id, x, y, index}, script,
                        named("tilesetId", id, "tileX", x, "tileY", y, "index", index));
            });
    }
}

void compileTilesets(const __Dictionary* tilesets) {
    for (const TilesetData* tileset : walk<TilesetData>(tilesets)) {
        compileTilesets(tileset->getChildren());
        compileTileset(tileset);
    }
}

void compileLink(const FlowLinkData* link) {
    if (!link->getPostMoveChangeSwitchVariable()) return;
    const int id = link->getId();
    forEachExpression<SwitchVariableAssignData>(
        link->getPostMoveSwitchVariableAssignList(), [&](int index, const std::string& script) {
            compile(linkChange, {id, index}, script, named("transitionLinkId", id, "index", index));
        });
}

void compilePortal(const TransitionPortalData* portal) {
    const int id = portal->getId();
    int end = 0;
    for (const MoveSettingData* setting : walk<MoveSettingData>(portal->getMoveSettingList())) {
        const auto compileList = [&](const Kind& kind, const __Array* assignments) {
            forEachExpression<SwitchVariableAssignData>(assignments, [&](int index, const std::string& script) {
                compile(kind, {id, end, index}, script, named("portalId", id, "abId", end, "index", index));
            });
        };
        if (setting->getPreMoveChangeSwitchVariable()) {
            compileList(portalPreChange, setting->getPreMoveSwitchVariableAssignList());
        }
        if (setting->getPostMoveChangeSwitchVariable()) {
            compileList(portalPostChange, setting->getPostMoveSwitchVariableAssignList());
        }
        ++end;
    }
}

void compilePortals(const __Array* portals) {
    for (const auto* portal : walk<TransitionPortalData>(portals)) {
        compilePortals(portal->getChildren());
        compilePortal(portal);
    }
}

void compileDefinitions(const __Dictionary* definitions) {
    for (ObjectData* definition : walk<ObjectData>(definitions)) {
        compileDefinitions(definition->getChildren());
        compileObjectExpressions(definition);
    }
}

void compileScenes(const ProjectData* project, const __Dictionary* scenes) {
    for (const SceneData* scene : walk<SceneData>(scenes)) {
        compileScenes(project, scene->getChildren());
        for (const auto* part : walk<ScenePartOthersData>(scene->getScenePartOthersList())) {
            compileCourse(scene->getId(), part);
        }
        for (auto* placement : walk<ScenePartObjectData>(scene->getScenePartObjectList())) {
            compilePlacementExpressions(project, scene->getId(), placement);
        }
    }
}

} // namespace

// The script side of a game finds the functions of a placement by the scene and the instance id. An object that has
// another id than its placement has them filed under its own, only while they are called: it may be that of another
// placement.
static constexpr const char* execOfPlacement = R"(
if (globalThis.Norv?.scriptFunctions) {
    Norv.scriptFunctions.execOfPlacement = function (name, placementId, sceneId, objectId, instanceId, ...place) {
        const table = this[name.replace('execO', 'o')];
        const key = [sceneId, instanceId, ...place], other = table[key];
        table[key] = table[[sceneId, placementId, ...place]];
        try {
            return this[name](sceneId, objectId, instanceId, ...place);
        } finally {
            if (other) table[key] = other;
            else delete table[key];
        }
    };
})";

void compileProjectExpressions(const ProjectData* project) {
    ScriptingCore::getInstance()->evalString(execOfPlacement, "execOfPlacement");
    compileDefinitions(project->getObjectList());
    compileScenes(project, project->getSceneList());
    compileTilesets(project->getTilesetList());
    for (const FlowLinkData* link : walk<FlowLinkData>(project->getTransitionFlow()->getFlowLinkList())) {
        compileLink(link);
    }
    compilePortals(project->getTransitionPortalList());
}

void compileObjectExpressions(ObjectData* definition) {
    const int id = static_cast<int>(definition->getId());
    if (definition->getDamagedSettingFlag()) {
        for (auto* setting : walk<ObjectDamagedSettingData>(definition->getDamagedSettingList())) {
            const std::string script = textOf(setting->getDamagedScript());
            const int settingId = static_cast<int>(setting->getId());
            if (setting->getDamagedRateFlag() || script.empty()) continue;
            compile(damaged, {id, settingId}, script, named("objectId", id, "damagedId", settingId));
        }
    }
    for (const ObjectActionData* action : walk<ObjectActionData>(definition->getActionList())) {
        const int actionId = static_cast<int>(action->getId());
        compileCommands({-1, id, false, actionId, named("objectId", id, "actionId", actionId)},
                        action->getObjCommandList());
    }
    if (definition->getCommonActionSettingFlag()) {
        for (const auto* setting : walk<ObjectCommonActionSettingData>(definition->getCommonActionSettingList())) {
            compileCommonAction(id, setting);
        }
    }
    if (definition->getDisappearSettingFlag() && definition->getDisappearSetting()) {
        compileCommands({-1, id, false, -1, named("objectId", id) + "disappearSetting, "},
                        definition->getDisappearSetting()->getObjCommandList());
    }
    for (const ObjectActionLinkData* link : walk<ObjectActionLinkData>(definition->getActionLinkList())) {
        const int linkId = static_cast<int>(link->getId());
        compileConditions(id, -1, linkId, link->getLinkConditionList(), named("objectId", id, "linkId", linkId));
    }
}

// A placed object with commands of its own has functions of its own.
void compilePlacementExpressions(const ProjectData* project, int sceneId, ScenePartObjectData* placement) {
    const ObjectData* definition =
        placement->isStartPointObject() ? nullptr : project->getObjectData(placement->getObjectId());
    if (!definition) return;
    const int id = static_cast<int>(placement->getId());
    const std::string place = named("sceneId", sceneId, "objectId", placement->getObjectId(), "instanceId", id);
    const auto listsOf = [](const __Dictionary* lists, auto function) {
        if (!lists) return;
        for (const auto& [actionId, text, commands] : *lists) {
            function(actionId, static_cast<const __Dictionary*>(commands.get()));
        }
    };
    listsOf(placement->getActionCommandListObject(), [&](int actionId, const __Dictionary* commands) {
        const CommandOwner owner = {sceneId, id, false, actionId, place + named("actionId", actionId)};
        for (ObjectCommandData* command : walk<ObjectCommandData>(commands)) {
            if (command->getInstanceConfigurable()) compileCommand(owner, command);
        }
    });
    if (definition->getCommonActionSettingFlag()) {
        listsOf(placement->getCommonActionCommandListObject(), [&](int settingId, const __Dictionary* commands) {
            compileCommands({sceneId, id, true, settingId, place + named("commonActionSettingId", settingId)},
                            commands);
        });
    }
    if (definition->getDisappearSettingFlag()) {
        compileCommands({sceneId, id, false, -1, place + "disappearSetting, "},
                        placement->getDisappearActionCommandList());
    }
}

} // namespace norv
