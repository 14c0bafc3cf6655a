#include "manager/DebugExecuteLogWindow.h"
#include "SavingGame.h"
#include "script/ScriptingCore.h"

#include <gmock/gmock.h>

using norv::DebugExecuteLogWindow;
using testing::HasSubstr;

namespace {

std::string console() {
    std::string text;
    for (int i = 0; i < DebugExecuteLogWindow::getLineCount(); ++i) text += DebugExecuteLogWindow::getLine(i) + "\n";
    return text;
}

bool run(const char* script) { return cocos2d::ScriptingCore::getInstance()->evalString(script); }

void bringStartScripts(const TestFolder& folder) {
    for (const std::string name : {"plugins/prepare.js", "plugins/init.js"}) {
        folder.write("game/" + name, readFile(SOURCE_FOLDER "sample/Resources/" + name));
    }
}

} // namespace

TEST(Norv, isMadeAnewForEachStartOfTheGame) {
    const TestFolder folder;
    DebugExecuteLogWindow::clear();
    SavingGame game(folder); // without start scripts
    EXPECT_THAT(console(), HasSubstr("Runtime error in plugins/prepare.js\n"));
    EXPECT_TRUE(run("Norv.old = true; Norv.log('a', 1, 2.5, null, true, undefined, {}); Norv.log('100%s')"));
    EXPECT_THAT(console(), HasSubstr("a, 1, 2.500000, null, true, undefined, Object\n"));
    EXPECT_THAT(console(), HasSubstr("100%s\n"));
    EXPECT_FALSE(run("no.such.thing"));
    EXPECT_THAT(console(), HasSubstr("no filename:1:ReferenceError"));

    EXPECT_TRUE(run("Norv.reset()"));
    game.turns(2);
    EXPECT_TRUE(run("if (Norv.old || Norv.version !== 'player 1.0.0') throw Norv.version"));
}

// Authors have only these lines to find a mistake. An error that comes in every frame is told once.
TEST(ScriptPlugins, tellTheirErrorsOnStandardErrorOnceWithFileAndLine) {
    const TestFolder folder;
    bringStartScripts(folder);
    folder.write("game/tools/throws.js", "({\n update() {\n  Norv.log('here');\n  oops(); } })");
    folder.write("game/tools/late.js", "({ async initialize() {\n  await null;\n  lost(); } })");
    folder.write("game/tools/unfinished.js", "({\n update() {");
    folder.write("game/tools/uncalled.js", "(function () { return { update() {} }; })");
    std::string log;
    cocos2d::setLogReceiver([&log](const std::string& line) { log += line + "\n"; });
    SavingGame game(folder, R"('pluginList': [
        {'id': 1, 'name': '', 'filename': 'tools/throws.js', 'enabled': true},
        {'id': 2, 'name': '', 'filename': 'tools/unfinished.js', 'enabled': true},
        {'id': 3, 'name': '', 'filename': 'tools/gone.js', 'enabled': true},
        {'id': 4, 'name': '', 'filename': 'tools/late.js', 'enabled': true},
        {'id': 5, 'name': '', 'filename': 'tools/uncalled.js', 'enabled': true}])");
    game.turns(10);
    for (int i = 0; i < 2; ++i) run("Norv.plugins.execActionCommand(7, 3, '{}', 1, 2, 5, 6)");
    cocos2d::setLogReceiver(nullptr);
    EXPECT_THAT(log, HasSubstr("execActionCommand 3 of plug-in 7, which is not loaded (object 1, action 5)"));
    EXPECT_THAT(log, HasSubstr("plug-in 5 is a function, not an object"));
    const std::string tools = (folder.path / "game/tools/").string();
    for (const std::string line :
         {"throws.js:3: here\n", "throws.js:4: ReferenceError: oops is not defined\n", "unfinished.js:3: SyntaxError",
          "late.js:3: ReferenceError", "gone.js: the script is missing or empty\n"}) {
        const size_t place = log.find(tools + line);
        EXPECT_NE(place, std::string::npos) << line << log;
        EXPECT_EQ(log.find(tools + line, place + 1), std::string::npos) << line << log;
    }
}

TEST(ScriptPlugins, runWithTheGameAndKeepTheirStateInSaves) {
    const TestFolder folder;
    bringStartScripts(folder);
    folder.write("game/tools/Count.js", "\xEF\xBB\xBF({count: 0, update(seconds) { if (seconds > 0) ++this.count; },"
                                        "getInternal() { return {count: this.count}; },"
                                        "setInternal(state) { this.count = state.count; }, setParamValue(values) {"
                                        "count = this; this.step = values.step; }}) // the end");
    // Scripts can't catch a wrong call of a native function. That and a state in a ring concern no other plug-in.
    folder.write("game/tools/wrong.js", "({update() { Norv.variables.get('coins'); },"
                                        "getInternal() { const ring = {}; ring.ring = ring; return ring; }})");
    DebugExecuteLogWindow::clear();
    SavingGame game(folder, R"('pluginList': [
        {'id': 4, 'name': '', 'filename': 'tools/wrong.js', 'enabled': true},
        {'id': 1, 'name': '', 'filename': 'tools/Count.COFFEE', 'enabled': true, 'internalJson': {'count': 100},
         'paramValueJson': {'step': 3}},
        {'id': 2, 'name': '', 'filename': 'tools/missing.js', 'enabled': true},
        {'id': 3, 'name': '', 'filename': 'tools/off.js', 'enabled': false}])");
    EXPECT_THAT(console(), HasSubstr("tools/missing.js is not found or empty."));
    EXPECT_THAT(console(), testing::Not(HasSubstr("off.js")));
    EXPECT_TRUE(run("if (count.step !== 3 || count.count <= 100) throw count.count"));

    EXPECT_TRUE(run("attempt = 1")); // scripts of a game may use any name
    EXPECT_TRUE(run("count.count = 555"));
    EXPECT_TRUE(game.manager()->saveData());
    EXPECT_THAT(console(), HasSubstr("the state of plug-in 4 can't be saved"));
    EXPECT_TRUE(run("count.count = 7"));
    EXPECT_TRUE(game.manager()->loadData());
    EXPECT_TRUE(run("if (count.count !== 555) throw count.count")) << console();
}
