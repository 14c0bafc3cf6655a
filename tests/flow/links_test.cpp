#include "action/Commands.h"
#include "FlowGame.h"
#include "input/Controls.h"
#include "KeyReplay.h"

namespace {

// A condition on the switch 101, which is on, or the variable 102, which is 5.
std::string switchIs(int value) {
    return "{'swtch': true, 'switchObjectId': 0, 'switchQualifierId': 0, 'switchId': 101, 'switchValue': " +
           std::to_string(value) +
           ", 'variableObjectId': 0, 'variableQualifierId': 0, 'variableId': 0, 'compareOperator': 0,"
           "'compareValueType': 0, 'comparedValue': 0, 'comparedVariableObjectId': 0,"
           "'comparedVariableQualifierId': 0, 'comparedVariableId': 0}";
}
std::string variableIsAbove(int value) {
    return "{'swtch': false, 'switchObjectId': 0, 'switchQualifierId': 0, 'switchId': 0, 'switchValue': 0,"
           "'variableObjectId': 0, 'variableQualifierId': 0, 'variableId': 102, 'compareOperator': 4,"
           "'compareValueType': 0, 'comparedValue': " +
           std::to_string(value) +
           ", 'comparedVariableObjectId': 0, 'comparedVariableQualifierId': 0, 'comparedVariableId': 0}";
}
std::string all(const std::string& conditions) {
    return "'switchVariableChanged': true, 'switchVariableConditionList': [" + conditions + "]";
}
std::string any(const std::string& conditions) { return "'changeConditionType': 1, " + all(conditions); }

const std::string playState = ", 'switchList': [{'id': 101, 'name': '', 'initialValue': true}],"
                              "'variableList': [{'id': 102, 'name': '', 'initialValue': 5}]";

} // namespace

TEST(FlowLinks, leadToTheSceneOfTheFirstLinkThatHolds) {
    const std::string on = switchIs(0), off = switchIs(1), big = variableIsAbove(4), huge = variableIsAbove(5);
    const struct {
        const char* name;
        std::string links;
        int scene;
    } cases[] = {
        {"no link", "", 1},
        {"no conditions", link(2, 1, 2), 2},
        {"any of no conditions", link(2, 1, 2, "'changeConditionType': 1"), 1},
        {"a link of another scene", link(2, 3, 2), 1},
        {"switch on", link(2, 1, 2, all(on)), 2},
        {"switch off", link(2, 1, 2, all(off)), 1},
        {"all conditions", link(2, 1, 2, all(on + "," + big)), 2},
        {"all conditions but one", link(2, 1, 2, all(on + "," + huge)), 1},
        {"any condition", link(2, 1, 2, any(off + "," + big)), 2},
        {"equal priority: the first", link(2, 1, 2) + "," + link(3, 1, 3), 2},
        {"the higher priority", link(2, 1, 2) + "," + link(3, 1, 3, "'priority': 1"), 3},
        {"the higher priority holds not", link(2, 1, 2) + "," + link(3, 1, 3, "'priority': 1, " + all(off)), 2},
        {"an unknown screen bars the way", link(2, 1, 77) + "," + link(3, 1, 3), 1},
        {"a missing scene", link(2, 1, 4), 1},
        {"a missing scene, then one that is there", link(2, 1, 4) + "," + link(3, 1, 3), 3},
        {"no command has ended the scene", link(2, 1, 2, "'sceneTerminated': true"), 1},
    };
    for (const auto& [name, links, scene] : cases) {
        FlowGame game(links, playState);
        game.turns(10);
        EXPECT_EQ(game.getSceneId(), scene) << name;
        EXPECT_FALSE(game.isChanging()) << name;
    }
}

TEST(FlowLinks, waitForTheTimeOfTheirScene) {
    FlowGame game(link(2, 1, 2, "'timeElapsed': true, 'timeElapsed300': 302"));
    game.canvas()->initCurSceneLinkDataList(1);
    game.manager()->getCurrentScene()->setElapsedTime(0);
    EXPECT_EQ(game.turnsUntil([&] { return game.isChanging(); }, 100), 61);
}

TEST(FlowLinks, leadThroughAllScenesAndBackAgain) {
    FlowGame game(link(2, 1, 2) + "," + link(3, 2, 3) + "," + link(4, 3, 1));
    for (const int scene : {2, 3, 1, 2}) {
        EXPECT_LE(game.turnsUntil([&] { return game.getSceneId() == scene; }, 10), 10) << scene;
    }
}

TEST(EndOfAScene, takesTheLinkThatWaitsForItOrBeginsTheSceneAnew) {
    const struct {
        const char* name;
        std::string links;
        int scene;
        bool isNew;
    } cases[] = {
        {"no way out", "", 1, false},
        {"a link", link(2, 1, 2, "'sceneTerminated': true"), 2, true},
        {"a link that isn't ready", link(2, 1, 2, all(switchIs(1))), 1, true},
    };
    for (const auto& [name, links, scene, isNew] : cases) {
        FlowGame game(links, playState);
        game.turns(60);
        const float before = game.manager()->getCurrentScene()->getElapsedTime();
        game.manager()->setNeedTerminateScene(true);
        game.turns(10);
        EXPECT_EQ(game.getSceneId(), scene) << name;
        EXPECT_FALSE(game.isChanging()) << name;
        EXPECT_EQ(game.manager()->getCurrentScene()->getElapsedTime() < before, isNew) << name;
    }
}

// The player ends the scene, and has no controller before the first press.
TEST(EndOfAScene, comesOnceForEachPressOfItsKey) {
    const std::string pressed =
        "'actionLinkList': " +
        listed(
            {actionLink(1, 2,
                        "'changeConditionType': 0, 'useInput': true, 'inputConditionList': [{'id': 1, 'useKey': true,"
                        "'operationKeyId': 1, 'triggerType': 1, 'condAnd': true, 'directionBit': 0,"
                        "'directionInputType': 0, 'acceptFrameCount': 0}]")});
    const std::string ends = link(2, 1, 2, "'sceneTerminated': true") + "," + link(3, 2, 3, "'sceneTerminated': true") +
                             "," + link(4, 3, 1, "'sceneTerminated': true");
    for (const int turnsHeld : {1, 10}) {
        SCOPED_TRACE(turnsHeld);
        FlowGame game(ends,
                      ", 'inputMapping': " + mappingOf({bound(1, 0)}) +
                          ", 'playerCount': 1, 'playerCharacter': [[1]], 'objectGroup': ['player'],"
                          "'animationList': " +
                          listed({boxAnimation()}) + ", 'objectList': " +
                          listed({object("'group': 0, 'operatable': true, 'gravity': 0, 'actionList': " +
                                         listed({action(), action(commands({command(35)}))}) + ", " + pressed)}),
                      ", 'disableLimitArea': true, 'scenePartList': " +
                          listed({placed(99999999, 100, 100, "'startPointGroupIndex': 0, 'startPointPlayerBit': 1")}));
        KeyReplay replay({{'W', 5, turnsHeld}, {'W', 25, turnsHeld}});
        replay.turns(20);
        EXPECT_EQ(game.getSceneId(), 2);
        replay.turns(20);
        EXPECT_EQ(game.getSceneId(), 3);
    }
}

TEST(EndOfAScene, isWaitedForByARequestToStopTheGame) {
    FlowGame game(link(2, 1, 2, "'sceneTerminated': true, 'preMoveEffect': 1, 'preMoveDuration300': 60"));
    game.manager()->setNeedTerminateScene(true);
    game.turns(3);
    EXPECT_TRUE(game.isChanging());
    game.manager()->stopScene();
    game.turns(3);
    EXPECT_EQ(game.getSceneId(), 1);
    game.turns(20);
    EXPECT_EQ(game.manager()->getProjectData(), nullptr);
    EXPECT_EQ(game.getSceneId(), -1);
}
