#include "action/Commands.h"
#include "data/OthersData.h"
#include "data/SceneData.h"
#include "data/SwitchVariableAssignData.h"
#include "data/TilesetData.h"
#include "data/TransitionData.h"
#include "files/FileUtils.h"
#include "Lib/action/ObjectAction.h"
#include "manager/DebugExecuteLogWindow.h"
#include "object/World.h"
#include "platform/Platform.h"
#include "script/ScriptEngineManager.h"
#include "script/ScriptingCore.h"

#include <gmock/gmock.h>

using namespace norv::data;
using cocos2d::__Array;
using cocos2d::ScriptingCore;
using cocos2d::ScriptValue;
using norv::DebugExecuteLogWindow;
using testing::HasSubstr;

namespace {

// One command changes a variable to the script's result, the other only runs the script.
std::string change(int id, const std::string& script, const std::string& members = "") {
    return "{" + with(members, "'id': " + std::to_string(id) +
                                   ", 'commandType': 31, 'switchVariableChange': "
                                   "{'variableAssignValueType': 3, 'assignScript': '" +
                                   script + "'}}");
}
std::string setHp(int id, const std::string& script) {
    return change(id, script,
                  "'instanceConfigurable': true, 'switchVariableChange': {'variableObjectId': -2, 'variableId': 2, "
                  "'variableAssignValueType': 3, 'assignScript': '" +
                      script + "'}");
}
std::string run(int id, const std::string& script) {
    return "{'id': " + std::to_string(id) + ", 'commandType': 50, 'scriptEvaluate': {'script': '" + script + "'}}";
}
std::string linkWith(int id, const std::string& script) {
    return "{'id': " + std::to_string(id) +
           ", 'typeIdPair': [[0, 1], [0, 1]], 'changeConditionType': 0, "
           "'linkConditionList': [{'id': 6, 'type': 24, 'script': {'script': '" +
           script + "'}}]}";
}

SwitchVariableAssignData* assignment(const char* script, bool isSwitch = false) {
    auto* entry = cocos2d::autoreleaseIf(true, new SwitchVariableAssignData);
    entry->setSwtch(isSwitch);
    entry->setVariableAssignValueType(SwitchVariableAssignData::Script);
    entry->setAssignScript(cocos2d::__String::create(script));
    return entry;
}
__Array* listOf(std::initializer_list<cocos2d::Ref*> elements) {
    __Array* list = __Array::create();
    for (cocos2d::Ref* element : elements) list->addObject(element);
    return list;
}

// A world whose scripts run, with the start scripts of the sample game.
class ScriptedWorld : public ObjectWorld {
public:
    using ObjectWorld::ObjectWorld;
    void start() {
        cocos2d::FileUtils::getInstance()->addSearchPath(SOURCE_FOLDER "sample/Resources");
        cocos2d::ScriptEngineManager::getInstance()->setScriptEngine(ScriptingCore::getInstance());
        ScriptingCore::getInstance()->start();
        DebugExecuteLogWindow::clear();
        GameManager::getInstance()->initPlugins();
    }
    ProjectData* project() const { return GameManager::getInstance()->getProjectData(); }

    // The result that the game gets for the expression; -1 for no number.
    static double ask(const char* function, std::initializer_list<ScriptValue> numbers) {
        ScriptValue result;
        ScriptingCore::getInstance()->callFunction("Norv.scriptFunctions", function, numbers, &result);
        const auto* number = std::get_if<int>(&result);
        return number ? *number : -1;
    }
    static std::string console() {
        std::string text;
        for (int i = 0; i < DebugExecuteLogWindow::getLineCount(); ++i)
            text += DebugExecuteLogWindow::getLine(i) + "\n";
        return text;
    }
};

constexpr const char* changeCommand = "execObjectActionCommandSwitchVariableChange";
constexpr const char* runCommand = "execObjectActionCommandScriptEvaluate";
constexpr const char* checkLink = "execObjectLinkConditionScript";

} // namespace

TEST(Expressions, areFoundByTheNumbersOfTheirObjects) {
    const std::string definition =
        "'damagedSettingFlag': true, 'damagedSettingList': [{'id': 4, 'damagedScript': '10 + objectId // percent'}],"
        "'actionList': [{'id': 1, " +
        action() + ", 'objCommandList': [" + change(7, "11") + "," + run(8, "return 12;") + "]}], 'actionLinkList': [" +
        linkWith(5, "13") +
        "],"
        "'commonActionSettingFlag': true, 'commonActionSettingList': [{'id': 3, 'objAction': {'objCommandList': [" +
        change(7, "14") + "]}, 'objActionLink': " + linkWith(0, "15") + ", 'objActionLink2': " + linkWith(1, "16") +
        "}], 'disappearSettingFlag': true, 'disappearSetting': {'otherObjectDecrementHp': false, 'decrement': 0,"
        "'targetObjectType': 0, 'targetObjectGroup': 0, 'targetObjectId': 0, 'damageRange': 1, 'cameraRangeAdjust': 0,"
        "'objCommandList': [" +
        change(7, "17") + "]}";
    const std::string placement = "'actionCommandListObject': {'1': [" +
                                  change(7, "21", "'instanceConfigurable': true") + "," + run(8, "return 22;") +
                                  "]}, 'commonActionCommandListObject': {'3': [" + change(7, "24") +
                                  "]}, 'disappearActionCommandList': [" + change(7, "27") + "]";
    ScriptedWorld world({object(definition)}, {placed(1, 0, 0), placed(1, 0, 0, placement)});
    world.start();

    const struct {
        const char* function;
        std::initializer_list<ScriptValue> numbers;
        int result;
    } cases[] = {
        {"execObjectDamaged", {1, 4}, 11},
        // scene, definition, instance, common, action, command
        {changeCommand, {-1, 1, 1, 0, 1, 7}, 11},
        {runCommand, {-1, 1, 1, 0, 1, 8}, 12},
        {changeCommand, {-1, 1, 1, 1, 3, 7}, 14},
        {changeCommand, {-1, 1, 1, 0, -1, 7}, 17},
        {changeCommand, {1, 1, 2, 0, 1, 7}, 21},
        {runCommand, {1, 1, 2, 0, 1, 8}, 12}, // this command can't be changed for one instance
        {changeCommand, {1, 1, 2, 1, 3, 7}, 24},
        {changeCommand, {1, 1, 2, 0, -1, 7}, 27},
        // definition, instance, link or common action, condition, which link of the common action
        {checkLink, {1, 1, 5, 6, -1}, 13},
        {checkLink, {1, 1, 3, 6, 0}, 15},
        {checkLink, {1, 1, 3, 6, 1}, 16},
    };
    int row = 0;
    for (const auto& [function, numbers, result] : cases) {
        EXPECT_EQ(world.ask(function, numbers), result) << function << " in row " << row;
        ++row;
    }
    EXPECT_EQ(world.console(), "");
}

// The object goes to another layer, where it has a new instance id, and to its end, in whatever action that comes.
TEST(Expressions, ofAPlacementGoWithItsObject) {
    const std::string definition =
        "'actionList': [{'id': 1, " + action() + ", 'objCommandList': [" + setHp(7, "11") +
        "]}], 'commonActionSettingFlag': true, 'commonActionSettingList': [{'id': 3, 'objAction': {'id': 5, " +
        action() +
        "}}], 'disappearSettingFlag': true, 'disappearSetting': {'otherObjectDecrementHp': false, 'decrement': 0, "
        "'targetObjectType': 0, 'targetObjectGroup': 0, 'targetObjectId': 0, 'damageRange': 1, 'cameraRangeAdjust': 0, "
        "'objCommandList': [" +
        setHp(7, "17") + "]}";
    const std::string placement = "'actionCommandListObject': {'1': [" + setHp(7, "21") +
                                  "]}, 'disappearActionCommandList': [" + setHp(7, "27") + "]";
    ScriptedWorld world({object(definition)}, {placed(1, 100, 100, placement)}, "'layer1': {}, 'layer2': {}");
    world.start();
    const cocos2d::RefPtr<norv::Object> moved = world.at(1);
    const auto runCommands = [&moved] {
        moved->getCurrentObjectAction()->updateOtherExecAction();
        return moved->getPlayObjectData()->getHp();
    };
    world.layer(2)->takeObjectOver(moved);
    ASSERT_NE(moved->getInstanceId(), 1);
    EXPECT_EQ(runCommands(), 21);
    moved->setup(5, -1, -1, false);
    ASSERT_TRUE(moved->getCurrentObjectAction()->getIsCommon());
    moved->removeSelf(true, false, 0);
    EXPECT_EQ(runCommands(), 27);
}

// The commands of an action and those for the end of the object have the same numbers.
TEST(Expressions, ofTheEndFollowThoseThatTheActionHasLeft) {
    const auto note = [](int digit) {
        return command(31, "switchVariableChange",
                       "'variableId': 60, 'variableAssignValueType': 3, 'assignScript': "
                       "'Norv.variables.get(60).getValue() * 10 + " +
                           std::to_string(digit) + "'",
                       "'instanceConfigurable': true");
    };
    const std::string definition =
        "'actionList': " + listed({action(commands({note(1)}))}) + ", " + atItsEnd({note(2)});
    const std::string placement = "'actionCommandListObject': {'1': " + listed({note(3)}) +
                                  "}, 'disappearActionCommandList': " + listed({note(4)});
    ScriptedWorld world({object(definition)}, {placed(1, 0, 0), placed(1, 0, 0, placement)}, "",
                        "'variableList': [{'id': 60, 'name': 'Order'}]");
    world.start();
    for (const int place : {1, 2}) {
        world.at(place)->removeSelf(true, false, 0);
        world.at(place)->getCurrentObjectAction()->updateOtherExecAction();
    }
    EXPECT_EQ(GameManager::getInstance()->getPlayData()->getCommonVariableData(60)->getValue(), 1234);
}

TEST(Expressions, areFoundByTheNumbersOfTheirPlaces) {
    const std::string course = "{'id': 9, 'partType': 2, 'othersType': 2, 'curveCourse': {'pointList': [{}, {}]}}";
    ScriptedWorld world({object()}, {}, "'scenePartList': [" + course + "]",
                        "'tilesetList': [{'id': 1, 'name': '', 'folder': true, 'children': "
                        "[{'id': 2, 'tilesetType': 1, 'horzTileCount': 8, 'tileDataList': {}}]}]");
    auto* folder = cocos2d::autoreleaseIf(true, new SceneData);
    folder->setChildren(world.project()->getSceneList());
    auto* scenes = cocos2d::__Dictionary::create();
    scenes->setObject(folder, 50);
    world.project()->setSceneList(scenes);
    const __Array* entries = listOf({assignment("0", true), assignment("31 + index")});
    const auto* part =
        static_cast<ScenePartOthersData*>(world.project()->getSceneData(1)->getScenePartOthersList()->objectForKey(9));
    const __Array* points = static_cast<OthersCourseData*>(part->getPart())->getPointList();
    static_cast<OthersData::Point*>(points->getObjectAtIndex(1))
        ->setSwitchVariableAssignList(const_cast<__Array*>(entries));

    auto* tile = cocos2d::autoreleaseIf(true, new TileData);
    auto* tileEntry = cocos2d::autoreleaseIf(true, new TileSwitchVariableAssignData);
    tileEntry->setVariableAssignValueType(SwitchVariableAssignData::Script);
    tileEntry->setAssignScript(cocos2d::__String::create("tileX * 10 + tileY"));
    tile->setSwitchVariableAssignList(listOf({tileEntry}));
    auto* tiles = cocos2d::__Dictionary::create();
    tiles->setObject(tile, 8 * 2 + 5);
    world.project()->getTilesetData(2)->setTileDataList(tiles);

    auto* link = cocos2d::autoreleaseIf(true, new FlowLinkData);
    link->setId(4);
    link->setPostMoveChangeSwitchVariable(true);
    link->setPostMoveSwitchVariableAssignList(listOf({assignment("41")}));
    world.project()->getTransitionFlow()->getFlowLinkList()->addObject(link);

    auto* way = cocos2d::autoreleaseIf(true, new MoveSettingData);
    auto* wayBack = cocos2d::autoreleaseIf(true, new MoveSettingData);
    for (MoveSettingData* setting : {way, wayBack}) {
        setting->setPreMoveSwitchVariableAssignList(listOf({assignment("51")}));
        setting->setPostMoveSwitchVariableAssignList(listOf({assignment("52")}));
    }
    way->setPreMoveChangeSwitchVariable(true);
    wayBack->setPostMoveChangeSwitchVariable(true);
    auto* portal = cocos2d::autoreleaseIf(true, new TransitionPortalData);
    portal->setId(6);
    portal->setMoveSettingList(listOf({way, wayBack}));
    world.project()->getTransitionPortalList()->addObject(portal);
    world.start();

    EXPECT_EQ(world.ask("execSceneCourseSwitchVariableChange", {1, 9, 1, 1}), 32);
    EXPECT_EQ(world.ask("execTilesetTileGimmickSwitchVariableChange", {2, 5, 2, 0}), 52);
    EXPECT_EQ(world.ask("execTransitionLinkPostMoveSwitchVariableChange", {4, 0}), 41);
    EXPECT_EQ(world.ask("execPortalPreMoveSwitchVariableChange", {6, 0, 0}), 51);
    EXPECT_EQ(world.ask("execPortalPostMoveSwitchVariableChange", {6, 1, 0}), 52);
    EXPECT_EQ(world.console(), "");
    EXPECT_EQ(world.ask("execPortalPostMoveSwitchVariableChange", {6, 0, 0}), -1) << "it is switched off";
}

TEST(Expressions, thatDontCompileAreNamedAndStopNothing) {
    ScriptedWorld world(
        {object("'damagedSettingFlag': true, 'damagedSettingList': [{'id': 4, 'damagedScript': '100% ('},"
                "{'id': 5, 'damagedScript': '50'}], 'disappearSettingFlag': true,"
                "'actionList': [{'id': 1, " +
                action() + ", 'objCommandList': [" + run(8, "if") + "]}]")},
        {placed(1, 0, 0), placed(99, 0, 0)}); // the second object's definition was deleted
    world.start();
    EXPECT_THAT(world.console(), HasSubstr("Failed to compile command script: objectDamaged(objectId: 1, damagedId: 4, "
                                           "script: 100% ().\n"));
    EXPECT_THAT(world.console(), HasSubstr("Failed to compile command script: scriptEvaluate(objectId: 1, actionId: 1, "
                                           "commandId: 8, script: if).\n"));
    EXPECT_EQ(world.ask("execObjectDamaged", {1, 5}), 50);
    EXPECT_EQ(world.ask("execObjectDamaged", {1, 4}), -1);
}

// However often they run.
TEST(Expressions, thatAreOfNoUseAreToldOnce) {
    std::vector<std::string> lines;
    cocos2d::setLogReceiver([&lines](const std::string& line) { lines.push_back(line); });
    ScriptedWorld world({object("'actionList': [{'id': 1, " + action() + ", 'objCommandList': [" + setHp(7, "Norv") +
                                "," + setHp(8, "0 / 0") + "," + setHp(9, "(") + "," + setHp(10, "5") + "]}]")},
                        {placed(1, 0, 0)});
    world.start();
    for (int run = 0; run < 2; ++run) world.at(1)->getCurrentObjectAction()->updateOtherExecAction();
    cocos2d::setLogReceiver(nullptr);
    EXPECT_THAT(lines, testing::ElementsAre(HasSubstr("(objectId: 1, actionId: 1, commandId: 9):2: SyntaxError"),
                                            "Norv: gives no number", "0 / 0: gives no number"));
}
