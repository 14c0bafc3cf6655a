#include "action/Commands.h"
#include "data/ObjectActionData.h"
#include "manager/DebugExecuteLogWindow.h"

using namespace norv;

namespace {

// An object whose first action leads on at once, so that a test sees when the second action begins.
std::string twoActions(std::initializer_list<std::string> list, const std::string& members = "") {
    return object(with(members, "'name': 'Hero', 'actionList': " +
                                    listed({action(), action("'name': 'Run', " + commands(list)), action()}) +
                                    ", 'actionLinkList': " + listed({actionLink(1, 2)})));
}

// A line of the action log, counted from the last one, without its number.
std::string lastLine(int before = 0) {
    const std::string line = DebugExecuteLogWindow::getLine(DebugExecuteLogWindow::getLineCount() - 1 - before);
    return line.substr(line.find(' ') + 1);
}

} // namespace

TEST(ActionProgram, obeysTheAnswersOfScripts) {
    const struct {
        const char* answer;
        const char* frames[4]; // the commands that run in each frame
    } cases[] = {
        {"0", {"123", "", "", ""}},         {"1, 1, 0", {"123", "2", "2", ""}}, // runs again; the other commands go on
        {"2, 2, 0", {"12", "2", "23", ""}},                                     // runs again; the other commands wait
        {"3", {"12", "3", "", ""}},         {"2.9, 0", {"12", "23", "", ""}},
        {"-1", {"123", "", "", ""}},        {"'2'", {"123", "", "", ""}},
    };
    for (const auto& [answer, frames] : cases) {
        SettledWorld world({twoActions({script(), script(), script()})}, {placed(1, 0, 0)});
        const Scripts scripts;
        scripts.run("answers[2] = [" + std::string(answer) + "]");
        for (const char* frame : frames) {
            world.frames(1);
            EXPECT_EQ(scripts.takeSeen(), frame) << answer;
        }
    }
}

TEST(ActionProgram, waitsInTheTimeOfTheObject) {
    const struct {
        float speed;
        int ticks, frames;
    } cases[] = {{1, 60, 12}, {0.5f, 10, 4}, {0.1f, 5, 10}, {1, 1, 1}};
    for (const auto& [speed, ticks, frames] : cases) {
        SettledWorld world({twoActions({wait(ticks), script()})}, {placed(1, 0, 0)});
        const Scripts scripts;
        world.at(1)->setTimeScale(speed);
        world.frames(frames);
        EXPECT_EQ(scripts.takeSeen(), "") << ticks << " ticks at speed " << speed;
        world.frames(1);
        EXPECT_EQ(scripts.takeSeen(), "2") << ticks << " ticks at speed " << speed;
    }
}

TEST(ActionProgram, countsTimeFromItsFirstFrame) {
    SettledWorld world({twoActions({})}, {placed(1, 0, 0)});
    Object* hero = world.at(1);
    for (const char* cause : {"a link", "another object"}) {
        for (const int frame : {0, 1, 2}) {
            world.frames(1);
            EXPECT_FLOAT_EQ(hero->getCurrentObjectAction()->getDuration(), frame / 60.0f) << cause;
        }
        hero->playAction(3, 6, -1);
    }
}

TEST(ActionProgram, followsLinksWhileItWaitsButNotInTheFirstFrame) {
    const std::string onwards = ", 'actionLinkList': " + listed({actionLink(1, 2), actionLink(2, 3)});
    SettledWorld world(
        {object("'actionList': " + listed({action(), action(commands({wait(300)})), action()}) + onwards)},
        {placed(1, 0, 0)});
    for (const int expected : {2, 2, 3}) {
        world.frames(1);
        world.frames(2, 0); // without time nothing goes on
        EXPECT_EQ(world.at(1)->getCurrentObjectAction()->getId(), expected);
    }
}

TEST(ActionProgram, stopsTheWholeSceneWhenAWaitSaysSo) {
    SettledWorld world({twoActions({wait(10, "'stopGame': true"), script()}), object()},
                       {placed(1, 0, 0), placed(2, 9, 9)});
    const Scripts scripts;
    world.frames(1);
    const int frame = world.at(2)->getFrameCount();
    world.frames(1);
    EXPECT_EQ(world.at(2)->getFrameCount(), frame);
    world.frames(2);
    EXPECT_GT(world.at(2)->getFrameCount(), frame);
    EXPECT_EQ(scripts.takeSeen(), "2");
}

TEST(ActionProgram, endsWithItsObject) {
    const std::string intoOther = "'objectId': 2, 'probability': 100, 'takeOverParentChild': true";
    SettledWorld world({twoActions({command(3, "objectChange", intoOther), script()}), object()}, {placed(1, 0, 0)});
    const Scripts scripts;
    world.frames(3);
    EXPECT_FALSE(world.at(1));
    EXPECT_EQ(scripts.takeSeen(), "");
}

TEST(ActionProgram, doesNotSaveAgainRightAfterALoad) {
    const std::string save = change("'swtch': true, 'switchObjectId': 0, 'switchId': 6, 'switchValue': 0");
    SettledWorld world({object("'actionList': " + listed({action(commands({save}))}))}, {placed(1, 0, 0)});
    ObjectAction* action = world.at(1)->getCurrentObjectAction();
    const data::PlaySwitchData* saves = world.play()->getCommonSwitchData(data::ProjectSwitchSaveFile);
    action->setDisableChangingFileSaveSwitchNextExecOtherAction(true);
    action->update(0);
    EXPECT_FALSE(saves->getValue());
    action->setup(true);
    action->update(0);
    EXPECT_TRUE(saves->getValue());
}

TEST(ActionProgram, logsWhatRuns) {
    const std::string ignored = command(60, "", "", "'ignored': true");
    SettledWorld world({twoActions({command(60), ignored, command(40, "actionExec", "'objectId': -2, 'actionId': 3")})},
                       {placed(1, 0, 0, "'name': 'Gate'")});
    DebugExecuteLogWindow::clear();
    world.frames(1);
    EXPECT_EQ(DebugExecuteLogWindow::getLineCount(), 2);
    EXPECT_EQ(lastLine(1), "[Gate->Run]:Vibrate Controller");
    EXPECT_EQ(lastLine(), "[Gate->]:Execute Object Action") << "the action that the owner has by then";
}

// The placement may replace the first two of the three commands, and replaces only one.
TEST(ActionProgram, runsTheCommandsThatAPlacedObjectBringsAlong) {
    const std::string own = "'instanceConfigurable': true";
    const auto answering = [](const std::string& text, const std::string& members) {
        return command(50, "scriptEvaluate", "'script': '" + text + "'", members);
    };
    const std::string list = commands({answering("a", own), answering("b", own), answering("c", "")});
    ObjectWorld world({object("'actionList': " + listed({action(list)}))},
                      {placed(1, 0, 0, "'actionCommandListObject': {'1': " + listed({answering("A", own)}) + "}")});
    const Scripts scripts;
    scripts.run("Norv.scriptFunctions.execObjectActionCommandScriptEvaluate = function() {"
                "    seen += Array.prototype.join.call(arguments) + ' '; };");
    world.frames(1);
    EXPECT_EQ(scripts.takeSeen(), "1,1,1,0,1,1 -1,1,1,0,1,2 -1,1,1,0,1,3 ") << "which names the scripts";
}

TEST(ActionLog, keepsTheLastLinesUnderTheirNumbers) {
    DebugExecuteLogWindow::clear();
    DebugExecuteLogWindow::addLog("%s", "100%");
    const int first = std::stoi(DebugExecuteLogWindow::getLine(0));
    for (int i = 1; i < 1005; ++i) DebugExecuteLogWindow::addLog("%d", i);
    EXPECT_EQ(DebugExecuteLogWindow::getLineCount(), 1001);
    EXPECT_EQ(std::stoi(DebugExecuteLogWindow::getLine(0)), first + 4);
    EXPECT_EQ(lastLine(), "1004");
    DebugExecuteLogWindow::addLog("%s", std::string(5000, 'x').c_str());
    EXPECT_EQ(lastLine(), std::string(1023, 'x'));
}
