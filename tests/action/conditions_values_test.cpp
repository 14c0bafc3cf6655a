#include "action/Conditions.h"
#include "manager/DebugExecuteLogWindow.h"

#include <limits>

using namespace norv;

namespace {

constexpr int speed = data::ObjectVariableJumpInitialSpeed; // a variable without effects of its own here
const double none = std::numeric_limits<double>::quiet_NaN();

std::string number(int value) { return std::to_string(value); }

} // namespace

TEST(ValueConditions, compareNumbersWithALittleTolerance) {
    enum { less, lessOrEqual, equal, greaterOrEqual, greater, notEqual, unknown, count };
    const struct {
        double value;
        const char* compared;
        std::initializer_list<int> holding;
    } cases[] = {
        {1, "'compareValue': 2", {less, lessOrEqual, notEqual}},
        {2, "'compareValue': 1", {greater, greaterOrEqual, notEqual}},
        {1, "'compareValue': 1.0000001", {less, lessOrEqual, equal, greaterOrEqual}},
        {1, "'compareValue': 1.000001", {less, lessOrEqual, notEqual}},
        {1, "'compareValueType': 2", {notEqual}},
        {none, "'compareValueType': 2", {lessOrEqual, equal, greaterOrEqual}},
        {3,
         "'compareValueType': 1, 'compareVariableObjectId': -2, 'compareVariableId': 35",
         {lessOrEqual, equal, greaterOrEqual}},
        {3, "'compareValueType': 1, 'compareVariableObjectId': 0, 'compareVariableId': 7777", {}},
    };
    const ObjectWorld world({object()}, {placed(1, 0, 0)});
    for (const auto& [value, compared, holding] : cases) {
        world.at(1)->getPlayObjectData()->getVariableData(speed)->setValue(value);
        for (int compareOperator = 0; compareOperator < count; ++compareOperator) {
            const bool expected = std::find(holding.begin(), holding.end(), compareOperator) != holding.end();
            EXPECT_EQ(holds(world.at(1), condition(17, "switchVariableChanged",
                                                   with(compared, "'swtch': false, 'variableObjectId': -2,"
                                                                  "'variableId': 35, 'compareVariableOperator': " +
                                                                      number(compareOperator)))),
                      expected)
                << value << ", " << compared << ", operator " << compareOperator;
        }
    }
}

TEST(ValueConditions, knowHowASwitchCameToItsValue) {
    const ObjectWorld world({object()}, {placed(1, 0, 0)});
    data::PlaySwitchData* common = world.play()->getCommonSwitchData(data::ProjectSwitchLoadingScene);
    const auto answers = [&] {
        std::string text;
        for (int type = 0; type < 5; ++type) {
            text += holds(world.at(1), condition(17, "switchVariableChanged",
                                                 "'swtch': true, 'switchObjectId': 0, 'switchId': 11,"
                                                 "'switchCondition': " +
                                                     number(type)))
                        ? '1'
                        : '0';
        }
        return text;
    };
    common->initValue(false);
    EXPECT_EQ(answers(), "01001") << "off";
    common->forceValue(true);
    EXPECT_EQ(answers(), "10101") << "turned on";
    common->forceValue(true);
    EXPECT_EQ(answers(), "10001") << "on";
    common->forceValue(false);
    EXPECT_EQ(answers(), "01011") << "turned off";
}

// Objects 1, 2 and 4 are of one kind, 3 of another. 3 is the parent of 1, which has locked 2. The single instance is 4.
TEST(ValueConditions, askTheObjectsThatTheyName) {
    const struct {
        int objectId, qualifier;
        std::string holders;          // the objects whose value alone makes the condition hold
        bool switchHolds, valueHolds; // whatever the values are
    } cases[] = {
        {-2, 0, "1", false, false},  {-7, 0, "3", false, false}, {-5, -2, "2", false, false},
        {-5, -1, "4", false, false}, {-5, 2, "", false, false},  {1, -2, "124", false, false},
        {1, -1, "4", false, false},  {2, -1, "3", false, false}, {1, 2, "", true, true},
        {-1, -2, "", false, true},   {-3, -2, "", true, true},   {9, -2, "", false, false},
        {9, -1, "", false, false},
    };
    const ObjectWorld world({object(), object()}, {placed(1, 0, 0), placed(1, 0, 0), placed(2, 0, 0), placed(1, 0, 0)});
    const auto play = [&](int place) { return world.at(place)->getPlayObjectData(); };
    world.at(3)->addChildObject(world.at(1), {}, -1);
    play(1)->setParentObjectInstanceId(3);
    play(2)->addLocking(1);
    world.play()->getVariableData(1, data::ObjectVariableSingleInstanceId)->forceValue(4);
    for (const auto& [objectId, qualifier, holders, switchHolds, valueHolds] : cases) {
        for (const bool isSwitch : {true, false}) {
            const std::string kind = isSwitch ? "switch" : "variable";
            const std::string own = condition(
                17, "switchVariableChanged",
                "'" + kind + "ObjectId': " + number(objectId) + ", '" + kind + "QualifierId': " + number(qualifier) +
                    ", 'swtch': " + (isSwitch ? "true, 'switchId': 11" : "false, 'variableId': 35, 'compareValue': 7") +
                    ", 'compareVariableOperator': 2");
            std::string found;
            for (int place = 1; place <= 4; ++place) {
                for (int each = 1; each <= 4; ++each) {
                    play(each)->getVariableData(speed)->setValue(each == place ? 7 : 0);
                    play(each)->getSwitchData(data::ObjectSwitchDisplayAfterimage)->setValue(each == place);
                }
                if (holds(world.at(1), own)) found += number(place);
            }
            EXPECT_EQ(found, (isSwitch ? switchHolds : valueHolds) ? "1234" : holders)
                << kind << " of " << objectId << ", qualifier " << qualifier;
        }
    }
}

TEST(ValueConditions, countInstancesEvenWhenThereAreNone) {
    const ObjectWorld world({object(), object()}, {placed(1, 0, 0)});
    for (const int qualifier : {-1, -2}) {
        EXPECT_TRUE(holds(world.at(1), condition(17, "switchVariableChanged",
                                                 "'swtch': false, 'variableObjectId': 2, 'variableId': 20,"
                                                 "'compareValue': 0, 'compareVariableOperator': 2,"
                                                 "'variableQualifierId': " +
                                                     number(qualifier))));
    }
}

TEST(ValueConditions, happenAsOftenAsTheySay) {
    const ObjectWorld world({object()}, {placed(1, 0, 0)});
    const auto count = [&](const char* percent) {
        auto* link = linkOf({condition(15, "probability", std::string("'probability': ") + percent)});
        int held = 0;
        for (int i = 0; i < 20000; ++i) held += world.at(1)->getCurrentObjectAction()->checkLinkCondition(link);
        return held;
    };
    EXPECT_EQ(count("0"), 0);
    EXPECT_EQ(count("100"), 20000);
    EXPECT_NEAR(count("50"), 10850, 500);
}

TEST(ScriptConditions, takeNumbersAndTruthValues) {
    const struct {
        const char* result;
        bool script, plugin;
    } cases[] = {{"true", true, true},  {"false", false, false}, {"1", true, false},     {"-3.5", true, false},
                 {"0.9", false, false}, {"'1'", false, false},   {"null", false, false}, {"1e300", false, false}};
    const Scripts scripts;
    const ObjectWorld world({object()}, {placed(1, 0, 0)});
    for (const auto& [result, script, plugin] : cases) {
        scripts.run(std::string("Norv.scriptFunctions.execObjectLinkConditionScript = Norv.plugins.execLinkCondition ="
                                "    function() { seen = Array.from(arguments).join(); return ") +
                    result + "; }");
        EXPECT_EQ(holds(world.at(1), condition(24, "script", "'script': 'x'", "'id': 6")), script) << result;
        EXPECT_EQ(scripts.takeSeen(), "1,1,0,6,-1") << "definition, instance, link, condition, place";
        EXPECT_EQ(holds(world.at(1), condition(1203, "custom", "'valueJson': '[5]'", "'id': 6")), plugin) << result;
        EXPECT_EQ(scripts.takeSeen(), "2,3,[5],1,1,1,6") << "plug-in, number, value, definition, instance, action";
    }
}

TEST(ScriptConditions, failWithALineInTheLog) {
    const Scripts scripts;
    const ObjectWorld world({object()}, {placed(1, 0, 0)});
    const auto lastLine = [] {
        const std::string& line = DebugExecuteLogWindow::getLine(DebugExecuteLogWindow::getLineCount() - 1);
        return line.substr(line.find(' ') + 1);
    };
    EXPECT_FALSE(holds(world.at(1), condition(24, "script", "'script': 'x'")));
    EXPECT_EQ(lastLine(), "Runtime error in linkConditionScript(objectId: 1, instanceId: 1, script: x).");
    EXPECT_FALSE(holds(world.at(1), condition(1203, "custom", "'valueJson': 'v'")));
    EXPECT_EQ(lastLine(), "Runtime error in linkConditionCustom(pluginId: 2, index: 3, value: v, objectId: 1, "
                          "instanceId: 1, linkId: 0).");
}

// The links of a common action are told apart by the place in its setting.
TEST(ScriptConditions, nameTheLinksOfCommonActions) {
    const Scripts scripts;
    scripts.run("Norv.scriptFunctions.execObjectLinkConditionScript = function() {"
                "    seen += Array.from(arguments).join() + ' '; return false; }");
    const std::string conditions =
        "'changeConditionType': 0, 'linkConditionList': " + listed({condition(24, "script", "'script': 'x'")});
    SettledWorld world({object("'commonActionSettingFlag': true, 'commonActionSettingList': " +
                               listed({"'objAction': {" + action("'id': 9") + "}, 'objActionLink': {" +
                                       actionLink(0, 0, with("'id': 0", conditions)) + "}, 'objActionLink2': {" +
                                       actionLink(0, 0, with("'id': 1", conditions)) + "}"}))},
                       {placed(1, 0, 0)});
    scripts.takeSeen();
    world.at(1)->getObjectAction(1)->checkActionLinkCondition();
    world.at(1)->getObjectAction(9)->checkActionLinkCondition();
    EXPECT_EQ(scripts.takeSeen(), "1,1,1,1,0 1,1,1,1,1 ");
}
