#include "graph/Layer.h"
#include "script/ScriptingCore.h"
#include "script/ScriptObjects.h"

#include <benchmark/benchmark.h>

#include <js/PropertyAndElement.h>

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

// What the player does for every script of an action or a link.
void callOfAScriptFunction(benchmark::State& state) {
    ScriptingCore* core = startedCore();
    core->evalString("var game = {functions: {test: function(a, b, c, d, e) { return a + e; }}};");
    ScriptValue result;
    for (auto _ : state) core->callFunction("game.functions", "test", {1, 2, 3, 4, 5}, &result);
}
BENCHMARK(callOfAScriptFunction);

} // namespace
