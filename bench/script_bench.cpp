#include "graph/Layer.h"
#include "object/World.h"
#include "PlayedGame.h"
#include "script/ScriptingCore.h"
#include "script/ScriptObjects.h"
#include "script/ScriptPlugins.h"

#include <benchmark/benchmark.h>

#include <js/PropertyAndElement.h>

#include <malloc.h>

using namespace cocos2d;

namespace {

ScriptingCore* startedCore() {
    ScriptingCore* core = ScriptingCore::getInstance();
    if (core->getGlobalContext()) return core;
    core->addRegisterCallback(registerEngineBindings);
    core->start();
    return core;
}

// A script function that calls a native one a thousand times.
void thousandNativeCalls(benchmark::State& state) {
    ScriptingCore* core = startedCore();
    core->evalString("var node = cc.Node.create();"
                     "function work() { for (var i = 0; i < 1000; ++i) node.setScaleX(i); }");
    for (auto _ : state) core->callFunction("", "work", {});
}
BENCHMARK(thousandNativeCalls)->Unit(benchmark::kMicrosecond);

// The call that the player makes for every script of an action or a link.
void callOfAScriptFunction(benchmark::State& state) {
    ScriptingCore* core = startedCore();
    core->evalString("var game = {functions: {test: function(a, b, c, d, e) { return a + e; }}};");
    ScriptValue result;
    for (auto _ : state) core->callFunction("game.functions", "test", {1, 2, 3, 4, 5}, &result);
}
BENCHMARK(callOfAScriptFunction);

// --- a running game of 500 objects, each with a script that reads its place and counts in a variable of its own ---

constexpr const char* plugin = R"(({
    objects: [],
    update(seconds) {
        if (this.objects.length == 0) {
            for (let id = 1; id <= 500; ++id) {
                const variables = Norv.objectInstances.get(id).variables;
                this.objects.push({
                    x: variables.get(variables.XId), count: variables.get(101),
                    update(seconds) { this.count.setValue(this.x.getValue() + seconds); }});
            }
        }
        for (const object of this.objects) object.update(seconds);
    },
}))";

class ScriptedGame {
public:
    ScriptedGame() : mGame(mFolder.write("game/data/project.json", getDocument())) {
        mFolder.write("game/crowd.js", plugin);
        std::filesystem::copy(SOURCE_FOLDER "sample/Resources/plugins", mFolder.path / "game/plugins");
        setLogReceiver([](const std::string&) {});
        mGame.start();
        turns(30);
    }
    void turns(int count) { mGame.turns(count); }

private:
    static std::string getDocument() {
        std::string placements;
        for (int i = 1; i <= 500; ++i) {
            placements += (i > 1 ? ", {" : "{") + placed(1, i, 100, "'id': " + std::to_string(i)) + "}";
        }
        return projectDocument("'objectGroup': ['player'], 'objectList': " +
                               listed({object("'name': 'One', 'variableList': [{'id': 101}]")}) +
                               ", 'animationList': " + listed({boxAnimation()}) +
                               ", 'seList': [{'id': 3, 'name': 'Wave', 'filename': 'wave.ogg'}],"
                               "'pluginList': [{'id': 1, 'enabled': true, 'filename': 'crowd.js', 'internalJson': {},"
                               "'paramValueJson': {}}], 'sceneList': [{'id': 1, 'name': 'Field',"
                               "'disableLimitArea': true, 'horzScreenCount': 1, 'vertScreenCount': 1,"
                               "'layer1': {'name': 'One'}, 'scenePartList': [" +
                               placements + "]}]");
    }

    const TestFolder mFolder;
    PlayedGame mGame;
};

void thousandTimes(benchmark::State& state, const char* expression) {
    ScriptedGame game;
    ScriptingCore* core = ScriptingCore::getInstance();
    core->evalString("var hero = Norv.objectInstances.get(1), gold = hero.variables.get(101);"
                     "var kind = Norv.objects.get(1);"
                     "function work() { let last; for (let i = 0; i < 1000; ++i) last = " +
                     std::string(expression) + "; return last !== null && last !== undefined; }");
    ScriptValue result;
    core->callFunction("", "work", {}, &result);
    if (result != ScriptValue(true)) return state.SkipWithError("no answer");
    for (auto _ : state) core->callFunction("", "work", {});
}
BENCHMARK_CAPTURE(thousandTimes, property, "kind.operatable")->Unit(benchmark::kMicrosecond);
BENCHMARK_CAPTURE(thousandTimes, property of an instance, "hero.layerId")->Unit(benchmark::kMicrosecond);
BENCHMARK_CAPTURE(thousandTimes, value, "gold.getValue()")->Unit(benchmark::kMicrosecond);
BENCHMARK_CAPTURE(thousandTimes, record by id, "Norv.ses.get(3)")->Unit(benchmark::kMicrosecond);
BENCHMARK_CAPTURE(thousandTimes, instance by id, "Norv.objectInstances.get(500)")->Unit(benchmark::kMicrosecond);

void pluginWith500Updates(benchmark::State& state) {
    ScriptedGame game;
    for (auto _ : state) updateScriptPlugins(1 / 60.0f);
    ScriptValue count;
    ScriptingCore::getInstance()->evalString("function read() {"
                                             "return Norv.objectInstances.get(500).variables.get(101).getValue(); }");
    ScriptingCore::getInstance()->callFunction("", "read", {}, &count);
    if (!std::holds_alternative<double>(count)) state.SkipWithError("nothing was counted");
}
BENCHMARK(pluginWith500Updates)->Unit(benchmark::kMillisecond);

// An hour of the game. The memory that its first ten seconds needed must be enough for the rest.
void scriptHour(benchmark::State& state) {
    ScriptedGame game;
    const auto measure = [] {
        JSContext* context = ScriptingCore::getInstance()->getGlobalContext();
        JS_GC(context);
        return std::pair(static_cast<double>(mallinfo2().uordblks + mallinfo2().hblkhd),
                         static_cast<double>(JS_GetGCParameter(context, JSGC_BYTES)));
    };
    game.turns(600);
    const auto [heap, scripts] = measure();
    for (auto _ : state) game.turns(60 * 60 * 60 - 600);
    const auto [heapAfter, scriptsAfter] = measure();
    state.counters["more bytes"] = heapAfter - heap;
    state.counters["more bytes of scripts"] = scriptsAfter - scripts;
}
BENCHMARK(scriptHour)->Iterations(1)->Unit(benchmark::kSecond);

} // namespace
