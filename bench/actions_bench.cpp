#include "actions/Commands.h"

#include <benchmark/benchmark.h>

using namespace norv;

namespace {

// Objects whose present action has ten links that don't hold and nothing left to run.
void links(benchmark::State& state) {
    std::string list = "[";
    for (int i = 1; i <= 100; ++i) {
        list += (i > 1 ? ", {" : "{") +
                actionLink(i % 10 + 1, 1, "'changeConditionType': 0, 'priority': " + std::to_string(i % 3)) +
                ", 'id': " + std::to_string(i) + "}";
    }
    std::string actions = "[";
    for (int i = 1; i <= 10; ++i) actions += (i > 1 ? ", {" : "{") + action() + ", 'id': " + std::to_string(i) + "}";
    ObjectWorld world({object("'actionList': " + actions + "], 'actionLinkList': " + list + "]")}, {});
    std::vector<ObjectAction*> running;
    for (int i = 0; i < state.range(0); ++i) {
        running.push_back(world.create(1, {static_cast<float>(i % 600), 100})->getCurrentObjectAction());
    }
    for (auto _ : state) {
        for (ObjectAction* action : running) {
            benchmark::DoNotOptimize(action->checkActionLinkCondition());
            action->update(1 / 60.0f);
        }
    }
}

// Each object enters its action anew, which changes a variable and a switch of its own.
void commandRuns(benchmark::State& state) {
    const std::string own = "'switchObjectId': -2, 'switchId': 2, 'switchValue': 2, 'variableObjectId': -2,"
                            "'variableId': 35, 'variableAssignOperator': 1, 'assignValue': 1";
    const std::string list = commands({change(own), change("'swtch': true, " + own)});
    ObjectWorld world({object("'actionList': " + listed({action(list)}))}, {});
    std::vector<ObjectAction*> running;
    for (int i = 0; i < state.range(0); ++i) {
        running.push_back(world.create(1, {static_cast<float>(i % 600), 100})->getCurrentObjectAction());
    }
    for (auto _ : state) {
        for (ObjectAction* action : running) {
            action->setup(true);
            action->update(1 / 60.0f);
        }
    }
}

} // namespace

BENCHMARK(links)->Name("actions/links of resting objects")->Arg(2000)->Unit(benchmark::kMicrosecond);
BENCHMARK(commandRuns)->Name("actions/two commands each")->Arg(2000)->Unit(benchmark::kMicrosecond);
