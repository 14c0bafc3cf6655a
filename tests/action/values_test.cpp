#include "action/Commands.h"
#include "Lib/animation/AnimationMotion.h"
#include "Lib/animation/BasePlayer.h"
#include "Lib/animation/Player.h"
#include "manager/DebugExecuteLogWindow.h"
#include "platform/Platform.h"

#include <cmath>

using namespace norv;

namespace {

constexpr int speed = data::ObjectVariableJumpInitialSpeed; // a variable without effects of its own here

double valueOf(const ObjectWorld& world, int place) { return ObjectWorld::variable(world.at(place), speed); }

// Objects 1 and 2 are of one kind, 3 of another; 3 is the parent of 1, which has locked 2.
class Values : public testing::Test {
protected:
    Values()
        : world({object("'jumpInitialSpeed': 10"), object("'jumpInitialSpeed': 10")},
                {placed(1, 0, 0), placed(1, 9, 0), placed(2, 0, 0)}) {
        for (const int place : {1, 2, 3}) play(place)->getVariableData(speed)->setValue(10);
        world.at(3)->addChildObject(world.at(1), {}, -1);
        play(1)->setParentObjectInstanceId(3);
        play(2)->addLocking(1);
    }
    data::PlayObjectData* play(int place) const { return world.at(place)->getPlayObjectData(); }
    std::string values() const {
        std::string text;
        for (const int place : {1, 2, 3}) text += std::to_string(static_cast<int>(valueOf(world, place))) + " ";
        return text;
    }
    ObjectWorld world;
};

} // namespace

TEST_F(Values, areAssignedToTheObjectsThatACommandNames) {
    const struct {
        int objectId, qualifier;
        const char* values;
    } cases[] = {
        {-1, -2, "10 10 10 "}, {-2, 0, "7 10 10 "}, {-5, 0, "10 7 10 "}, {-7, 0, "10 10 7 "},   {1, -2, "7 7 10 "},
        {1, -1, "7 10 10 "},   {1, 2, "10 7 10 "},  {2, 2, "10 10 10 "}, {77, -2, "10 10 10 "}, {77, -1, "10 10 10 "},
    };
    for (const auto& [objectId, qualifier, expected] : cases) {
        for (const int place : {1, 2, 3}) play(place)->getVariableData(speed)->setValue(10);
        run(world.at(1), change("'variableId': 35, 'assignValue': 7, 'variableObjectId': " + std::to_string(objectId) +
                                ", 'variableQualifierId': " + std::to_string(qualifier)));
        EXPECT_EQ(values(), expected) << "object " << objectId << ", qualifier " << qualifier;
    }
}

TEST_F(Values, areCalculated) {
    const double none = std::nan("");
    const struct {
        const char* fields;
        double expected;
    } cases[] = {
        {"'variableAssignOperator': 1, 'assignValue': 2.5", 12.5},
        {"'variableAssignOperator': 2, 'assignValue': 2.5", 7.5},
        {"'variableAssignOperator': 3, 'assignValue': 2.5", 25},
        {"'variableAssignOperator': 4, 'assignValue': 4", 2.5},
        {"'variableAssignOperator': 4, 'assignValue': 0", none},
        {"'variableAssignOperator': 5, 'assignValue': 3.9", 1},
        {"'variableAssignOperator': 5, 'assignValue': 0.9", none},
        {"'variableAssignOperator': 5, 'assignValue': 1e300", 10},
        {"'variableAssignOperator': 9, 'assignValue': 3", 0},
        {"'variableAssignValueType': 1, 'assignVariableObjectId': -2, 'assignVariableId': 3", 100},
        {"'variableAssignValueType': 1, 'assignVariableObjectId': 2, 'assignVariableQualifierId': 3,"
         "'assignVariableId': 19",
         3},
        {"'variableAssignValueType': 1, 'assignVariableObjectId': 1, 'assignVariableQualifierId': -2,"
         "'assignVariableId': 19",
         10},
        {"'variableAssignValueType': 1, 'assignVariableObjectId': 0, 'assignVariableId': 999", 10},
        {"'variableAssignValueType': 2, 'randomMin': 5, 'randomMax': 5", 5},
        {"'variableAssignValueType': 3, 'assignScript': ''", 10},
    };
    for (const auto& [fields, expected] : cases) {
        play(1)->getVariableData(speed)->setValue(10);
        run(world.at(1), change(std::string(fields) + ", 'variableObjectId': -2, 'variableId': 35"));
        const double value = valueOf(world, 1);
        EXPECT_TRUE(value == expected || (std::isnan(value) && std::isnan(expected))) << fields << " gave " << value;
    }
}

TEST_F(Values, areDrawnFromTheWholeRange) {
    const struct { double min, max; } cases[] = {{3, 1}, {-100000, 100000}, {-2147483648.0, 2147483647}};
    for (const auto& [min, max] : cases) {
        double least = 1e300, most = -1e300;
        for (int i = 0; i < 300; ++i) {
            run(world.at(1),
                change("'variableAssignValueType': 2, 'variableObjectId': -2, 'variableId': 35, 'randomMin': " +
                       std::to_string(static_cast<int>(min)) +
                       ", 'randomMax': " + std::to_string(static_cast<int>(max))));
            least = std::min(least, valueOf(world, 1));
            most = std::max(most, valueOf(world, 1));
        }
        const double low = std::min(min, max), high = std::max(min, max), tenth = (high - low) / 10;
        EXPECT_TRUE(least >= low && least <= low + tenth) << min << " to " << max << ": " << least;
        EXPECT_TRUE(most <= high && most >= high - tenth) << min << " to " << max << ": " << most;
    }
}

TEST_F(Values, comeFromScripts) {
    const Scripts scripts;
    const std::string byScript = change("'variableAssignValueType': 3, 'assignScript': 'x%s', 'variableObjectId': -2,"
                                        "'variableId': 35, 'variableAssignOperator': 1");
    scripts.run("Norv.scriptFunctions.execObjectActionCommandSwitchVariableChange = function() { return seen; }");
    scripts.run("seen = 3");
    run(world.at(1), byScript);
    EXPECT_EQ(valueOf(world, 1), 3) << "whatever the operator";
    scripts.run("seen = '3'");
    run(world.at(1), byScript);
    EXPECT_TRUE(std::isnan(valueOf(world, 1)));
    DebugExecuteLogWindow::clear();
    scripts.run("delete Norv.scriptFunctions.execObjectActionCommandSwitchVariableChange");
    run(world.at(1), byScript);
    EXPECT_TRUE(std::isnan(valueOf(world, 1)));
    ASSERT_EQ(DebugExecuteLogWindow::getLineCount(), 1);
    const std::string line = DebugExecuteLogWindow::getLine(0);
    EXPECT_EQ(line.substr(line.find(' ') + 1), "Runtime error in switchVariableChange(objectId: 1, instanceId: 1, "
                                               "actionId: 1, commandId: 1, script: x%s).");
}

TEST_F(Values, goToPlugIns) {
    const Scripts scripts;
    scripts.run("Norv.plugins.execActionCommand = function() { seen = [].join.call(arguments); return 2; }");
    EXPECT_EQ(run(world.at(2), command(1203, "custom", "'valueJson': '[7]'")), ObjectAction::Hold);
    EXPECT_EQ(scripts.takeSeen(), "2,3,[7],1,2,1,1");
}

TEST(SwitchCommand, stopsAtTheFirstObjectWithoutTheSwitch) {
    ObjectWorld mixed({object("'switchList': [{'id': 2000}]"), object()},
                      {placed(1, 0, 0), placed(2, 0, 0), placed(1, 0, 0)});
    for (const int place : {1, 2, 3}) mixed.at(place)->getPlayObjectData()->addLocking(1);
    run(mixed.at(1), change("'swtch': true, 'switchObjectId': -5, 'switchId': 2000, 'switchValue': 2"));
    EXPECT_TRUE(mixed.at(1)->getPlayObjectData()->getSwitchData(2000)->getValue());
    EXPECT_FALSE(mixed.at(3)->getPlayObjectData()->getSwitchData(2000)->getValue());
}

TEST_F(Values, ofSwitchesTakeEffectAtOnce) {
    run(world.at(1), change("'swtch': true, 'switchObjectId': 2, 'switchQualifierId': -1, 'switchId': 6,"
                            "'switchValue': 0"));
    EXPECT_TRUE(world.at(3)->getDisabled());
    EXPECT_FALSE(world.at(3)->isVisible());
}

TEST(VariableCommand, fixesTheFrameOnShowAtOnce) {
    const std::string hold = change("'variableObjectId': -2, 'variableId': 18, 'assignValue': -2");
    SettledWorld world({object("'actionList': " + listed({action(), action(commands({hold}))}) +
                               ", 'actionLinkList': " + listed({actionLink(1, 2)}))},
                       {placed(1, 0, 0)});
    world.frames(1);
    EXPECT_EQ(world.at(1)->getCurrentMotion()->getFixedFrame(), 0);
    EXPECT_EQ(world.variable(world.at(1), data::ObjectVariableFixedAnimationFrame), 0);
}

TEST_F(Values, areResetWhereverTheCommandSays) {
    run(world.at(1), change("'variableObjectId': 0, 'variableId': 11, 'assignValue': 5"));
    play(2)->getVariableData(data::ObjectVariableHp)->setValue(1);
    play(3)->getVariableData(data::ObjectVariableHp)->setValue(1);
    run(world.at(1), command(32) + ", 'switchVariableReset': [{'swtch': false, 'objectId': 0, 'itemId': 11},"
                                   "{'swtch': false, 'objectId': 1, 'itemId': 2}]");
    EXPECT_EQ(world.play()->getCommonVariableData(11)->getValue(), 0);
    EXPECT_EQ(play(2)->getHp(), 100);
    EXPECT_EQ(play(3)->getHp(), 1);
}

TEST_F(Values, countSeconds) {
    const std::string timer = "'start': true, 'timerVariableObjectId': -2, 'timerVariableId': 35, ";
    const data::PlayVariableData* clock = play(1)->getVariableData(speed);
    run(world.at(1), command(42, "timer", timer + "'second300': 600"));
    EXPECT_EQ(clock->getValue(), 2);
    world.frames(60);
    EXPECT_EQ(clock->getValue(), 1);
    play(1)->getVariableData(speed)->setValue(2); // time won
    world.frames(119);
    EXPECT_GT(clock->getValue(), 0);
    world.frames(5);
    EXPECT_EQ(clock->getValue(), 0);

    run(world.at(1), command(42, "timer", timer + "'countUp': true, 'secondType': 1, 'secondVariableObjectId': 77"));
    world.frames(60);
    EXPECT_EQ(clock->getValue(), 0) << "no such object";
    run(world.at(1), command(42, "timer", timer + "'countUp': true, 'second300': 0"));
    world.frames(90);
    EXPECT_EQ(clock->getValue(), 1.5) << "without end";
    for (const auto& [percent, expected] : {std::pair(0, 1.5), std::pair(200, 3.5)}) {
        run(world.at(1), command(33, "gameSpeedChange",
                                 "'targetObject': true, 'targettingType': 0, 'targetObjectGroup': 0,"
                                 "'duration300': 300, 'gameSpeed': " +
                                     std::to_string(percent)));
        world.frames(60);
        EXPECT_EQ(clock->getValue(), expected) << "at speed " << percent;
    }
    run(world.at(1), command(42, "timer", "'timerVariableObjectId': -2, 'timerVariableId': 35"));
    world.frames(9);
    EXPECT_EQ(clock->getValue(), 3.5);
}

TEST_F(Values, askForTheLoadOfAGame) {
    GameManager* manager = GameManager::getInstance();
    const data::PlaySwitchData* loads = world.play()->getCommonSwitchData(data::ProjectSwitchLoadFile);
    run(world.at(1), command(55, "loadFile", ""));
    EXPECT_FALSE(loads->getValue());
    run(world.at(1), command(55, "loadFile", "'sceneAtTimeOfSave': true, 'effectType': 2, 'duration300': 60"));
    EXPECT_TRUE(loads->getValue());
    EXPECT_EQ(manager->getLoadBit(), 4);
    EXPECT_EQ(manager->getLoadEffectDuration300(), 60);
}

TEST(Database, isCopiedIntoObjects) {
    const std::string cells = "'columnList': ['HP', 'Motion', 'Set Resources'], 'rowList': ['Slime', 'Bat'],"
                              "'databaseValueList': [{'column': 0, 'row': 1, 'val': '+40.5'},"
                              "{'column': 0, 'row': 0, 'val': '-1'}, {'column': 1, 'row': 1, 'val': 'Fly'},"
                              "{'column': 2, 'row': 1, 'val': 'Red'}]";
    const std::string pictures = "'resourceSetIdNameList': [1, 'Blue', 2, 'Red'], 'motionList': " +
                                 listed({boxMotion("'name': 'Walk'"), boxMotion("'name': 'Fly'"), boxMotion()});
    ObjectWorld world({object("'databaseId': 1")}, {placed(1, 0, 0)}, "",
                      "'databaseList': " + listed({cells}) + ", 'animationList': " + listed({boxAnimation(pictures)}));
    const Object* bat = world.at(1);
    const auto reflect = [&](const std::string& fields) {
        run(bat, command(59, "databaseReflect",
                         fields + ", 'rowNumberFromValue': true, 'columnNumberFromValue': true,"
                                  "'reflectObjectId': -2"));
    };
    const std::string byId = "'databaseId': 1, 'reflectVariableId': 35, ";
    reflect(byId + "'columnIndex': 0, 'rowIndex': 1");
    EXPECT_EQ(valueOf(world, 1), 40.5);
    reflect(byId + "'columnIndex': 0, 'rowIndex': 0");
    EXPECT_EQ(valueOf(world, 1), 40.5) << "-1 stands for nothing";
    reflect(byId + "'columnIndex': 1, 'rowIndex': 1");
    EXPECT_EQ(valueOf(world, 1), 2) << "the motion's id";
    reflect(byId + "'columnIndex': -3, 'rowIndex': 99");
    EXPECT_EQ(valueOf(world, 1), 2);

    reflect("'fromObject': true, 'objectId': -2, 'fromRow': true, 'rowIndex': 1");
    EXPECT_EQ(ObjectWorld::variable(bat, data::ObjectVariableHp), 40.5) << "by the name of the column";
    EXPECT_EQ(bat->getCurrentMotion()->getMotionData()->getName(), std::string("Fly"));
    EXPECT_EQ(bat->getPlayer()->getResourceSetId(), 2);
    reflect("'databaseId': 1, 'fromRow': true, 'rowIndex': 0");
    EXPECT_EQ(bat->getCurrentMotion()->getMotionData()->getName(), std::string("Fly")) << "the row names no motion";
}
