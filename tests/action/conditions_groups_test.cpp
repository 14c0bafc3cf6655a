#include "action/Conditions.h"
#include "Allocations.h"
#include "input/Controls.h"
#include "KeyReplay.h"
#include "script/ScriptObjects.h"

using namespace norv;

namespace {

// A condition that holds ("1") or fails ("0"); "!" inverts it, "-" has it ignored and "|" ends its group.
std::string simple(const std::string& text) {
    const auto has = [&text](char flag) { return text.find(flag) != std::string::npos ? "true" : "false"; };
    return condition(16, "waitTime", text.find('1') != std::string::npos ? "'time': 0" : "'time': 9",
                     std::string("'notFlag': ") + has('!') + ", 'ignored': " + has('-') +
                         ", 'condAnd': " + (text.find('|') != std::string::npos ? "false" : "true"));
}

// A condition that a script answers; the script notes that it was asked.
std::string scripted(bool answer, bool endsGroup = false) {
    return condition(24, "script", answer ? "'script': 'true'" : "'script': 'false'",
                     endsGroup ? "'condAnd': false" : "");
}

} // namespace

TEST(LinkConditions, holdWhenAllConditionsOfOneGroupHold) {
    const struct {
        std::initializer_list<std::string> conditions;
        int answer;
    } cases[] = {
        {{}, -1},
        {{"1"}, 1},
        {{"0"}, 0},
        {{"!1"}, 0},
        {{"!0"}, 1},
        {{"1", "0"}, 0},
        {{"1", "1|", "0"}, 1},
        {{"0", "1|", "1"}, 1},
        {{"0|", "1", "0"}, 0},
        {{"-1"}, -1},
        {{"-0", "1"}, 1},
        {{"-1", "0"}, 0},
        {{"-1|", "0"}, 0},
        {{"-1|", "1"}, 1},
    };
    const ObjectWorld world({object()}, {placed(1, 0, 0)});
    for (const auto& [conditions, answer] : cases) {
        std::string text, list = "[";
        for (const std::string& each : conditions) {
            list += (text.empty() ? "{" : ", {") + simple(each) + ", 'id': " + std::to_string(text.size() + 1) + "}";
            text += each + " ";
        }
        auto* link = data::ObjectActionLinkData::create(
            Parsed("{" + actionLink(1, 1, "'linkConditionList': " + list + "]") + "}"));
        EXPECT_EQ(world.at(1)->getCurrentObjectAction()->checkLinkCondition(link), answer) << text;
    }
}

TEST(LinkConditions, letScriptsRunWhateverTheOtherGroupsAndTheInputSay) {
    const Scripts scripts;
    scripts.run("Norv.scriptFunctions.execObjectLinkConditionScript = function(o, i, l, id) {"
                "    seen += id; return answers[id]; }; answers = {1: true, 2: false, 3: true, 4: true};");
    const std::string list =
        "'linkConditionList': " + listed({scripted(true, true), scripted(false), scripted(true, true), scripted(true)});
    for (const char* input : {"'useInput': false", "'useInput': true"}) {
        SettledWorld world({object("'actionLinkList': " +
                                   listed({actionLink(1, 1, with(input, "'changeConditionType': 0, " + list))}))},
                           {placed(1, 0, 0)});
        const bool needsInput = std::string(input).find("true") != std::string::npos;
        EXPECT_EQ(world.at(1)->getCurrentObjectAction()->checkActionLinkCondition(), needsInput ? -1 : 1);
        EXPECT_EQ(scripts.takeSeen(), "124") << "each group up to its first condition that fails; " << input;
    }
}

TEST(LinkConditions, bearScriptsThatRemoveTheirObject) {
    static Object* victim;
    const Scripts scripts;
    const auto remove = [](JSContext*, unsigned, JS::Value*) {
        victim->removeSelf(false, false, 0);
        return true;
    };
    {
        const cocos2d::ScriptScope scope;
        JS_DefineFunction(scope.context(), cocos2d::ScriptingCore::getInstance()->getGlobalObject(), "remove", remove,
                          0, 0);
    }
    scripts.run(
        "Norv.scriptFunctions.execObjectLinkConditionScript = function(o, i, l, id) {"
        "    seen += 'c' + id; remove(); return true; }; answers = {1: [1, 1, 1]};"); // the command repeats itself
    const std::string link = "'changeConditionType': 0, 'linkConditionList': " +
                             listed({scripted(true, true), scripted(true), condition(7, "objectNear")});
    SettledWorld world({object("'actionList': " + listed({action(commands({script()}))}) +
                               ", 'actionLinkList': " + listed({actionLink(1, 1, link), actionLink(1, 1, link)}))},
                       {placed(1, 0, 0)});
    victim = world.at(1);
    scripts.takeSeen();
    world.frames(2);
    EXPECT_FALSE(world.at(1));
    EXPECT_EQ(scripts.takeSeen(), "c1") << "no other condition, no command";
}

TEST(LinkConditions, onInputAskForKeysAndDirections) {
    constexpr int jump = 1, up = 9, left = 11, stickUp = 13;
    // The keys are W, A and D; S is that of the stick. Each case presses some and names the conditions.
    const auto key = [](const char* fields) { return std::string("'useKey': true, 'operationKeyId': 1, ") + fields; };
    const struct {
        const char* name;
        const char* keys;
        int turnsHeld;
        std::string members, condition;
        bool holds;
    } cases[] = {
        {"a key goes down", "D", 1, "", key("'triggerType': 1"), true},
        {"it is held", "D", 9, "", key("'triggerType': 1"), false},
        {"it is pressed", "D", 9, "", key("'triggerType': 0"), true},
        {"it is let go", "D", 1, "", key("'triggerType': 2"), false},
        {"it is up", "", 1, "", key("'triggerType': 3"), true},
        {"an unknown trigger", "D", 9, "", key("'triggerType': 7"), false},
        {"a direction", "W", 9, "", "'directionBit': 256", true},
        {"one of two directions", "A", 9, "", "'directionBit': 272", true},
        {"a diagonal needs both keys", "W", 9, "", "'directionBit': 128", false},
        {"a diagonal", "WA", 9, "", "'directionBit': 128", true},
        {"no direction", "WA", 9, "", "'directionBit': 33", false},
        {"the stick", "W", 9, "", "'directionBit': 256, 'directionInputType': 1", false},
        {"the stick's own key", "S", 9, "", "'directionBit': 256, 'directionInputType': 1", true},
        {"an unknown set of keys", "S", 9, "", "'directionBit': 256, 'directionInputType': 5", false},
        {"conditions that don't count", "W", 9, "'useInput': false", "'directionBit': 256", false},
        {"no input at all", "", 1, "'useInput': false, 'noInput': true", "", true},
        {"some input", "S", 9, "'useInput': false, 'noInput': true", "", false},
    };
    for (const auto& [name, keys, turnsHeld, members, condition, expected] : cases) {
        const Controls controls({bound(jump, 3), bound(up, 0), bound(left, 1), bound(stickUp, 2)});
        std::vector<KeyPress> presses;
        for (const char* each = keys; *each; ++each) presses.push_back({*each, turnsHeld > 1 ? 0 : 1, turnsHeld});
        KeyReplay(presses).turns(2);
        auto* link = linkOf({}, with(members, "'useInput': true, 'inputConditionList': [{" +
                                                  with(condition, "'id': 1, 'condAnd': true, 'useKey': false,"
                                                                  "'operationKeyId': 0, 'triggerType': 0,"
                                                                  "'directionBit': 0, 'directionInputType': 0,"
                                                                  "'acceptFrameCount': 0") +
                                                  "}]"));
        EXPECT_EQ(controls.at(1)->getCurrentObjectAction()->checkInputCondition(link), expected) << name;
    }
}

TEST(LinkConditions, takeNoMemory) {
    const struct {
        const char* name;
        std::string condition;
    } cases[] = {
        {"walls", condition(0, "wallTouched", "'wallBit': 8")},
        {"others", condition(7, "objectNear", "'objectGroup': 1, 'distanceType': 2, 'distance': 9")},
        {"areas", condition(6, "attackAreaNear", "'objectGroup': 1, 'distanceType': 2, 'distance': 9")},
        {"locks", condition(14, "locked", "'lockingObjectId': -2, 'lockedObjectGroup': -1")},
        {"switches", condition(17, "switchVariableChanged",
                               "'swtch': true, 'switchObjectId': 1, 'switchId': 1,"
                               "'switchQualifierId': -2")},
        {"variables", condition(17, "switchVariableChanged",
                                "'variableObjectId': 1, 'variableId': 9,"
                                "'variableQualifierId': -1, 'compareValue': -5")},
        {"actions", condition(20, "objectActionChanged", "'objectId': 1, 'actionId': 2")},
    };
    const ObjectWorld world({object(), object("'group': 1")}, {placed(1, 0, 0), placed(2, 300, 0)});
    for (const auto& [name, condition] : cases) {
        auto* link = linkOf({condition});
        ObjectAction* action = world.at(1)->getCurrentObjectAction();
        action->checkLinkCondition(link);
        const size_t before = allocations;
        EXPECT_EQ(action->checkLinkCondition(link), 0) << name;
        EXPECT_EQ(allocations - before, 0u) << name;
    }
}
