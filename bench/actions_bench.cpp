#include "action/Conditions.h"

#include <benchmark/benchmark.h>

using namespace norv;

namespace {

// Objects whose present action has ten links that don't hold, and no commands left to run.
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

// Each object begins its action anew, whose commands change a variable and a switch of the object.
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

// Every enemy checks one condition that doesn't hold. There is one player; the enemies stand in rows at some distance
// from each other.
void conditions(benchmark::State& state, const std::string& asked, int distance) {
    const std::string picture =
        boxDirection("'timelineInfoList': " + listed({area(0, key(0, "0, 0, 32, 48")), area(1, key(0, "0, 0, 32, 48")),
                                                      area(2, key(0, "0, 0, 32, 48"))}));
    ObjectWorld world(
        {object(), object("'group': 1, 'variableList': [{'id': 2001}]")}, {placed(1, 9000, 9000)},
        "'horzScreenCount': 15, 'vertScreenCount': 20",
        "'animationList': " +
            listed({boxAnimation("'motionList': " + listed({boxMotion("'directionList': " + listed({picture}))}))}));
    std::vector<ObjectAction*> asking;
    for (int i = 0; i < state.range(0); ++i) {
        asking.push_back(world.create(2, cocos2d::Vec2(20, 100) + cocos2d::Vec2(i % 50, i / 50) * distance)
                             ->getCurrentObjectAction());
    }
    const cocos2d::RefPtr<data::ObjectActionLinkData> link = linkOf({asked});
    for (auto _ : state) {
        for (ObjectAction* action : asking) {
            if (action->checkLinkCondition(link) != 0) state.SkipWithError("it holds");
        }
    }
    state.SetItemsProcessed(state.iterations() * state.range(0));
}

const struct {
    const char* name;
    std::string condition;
    int distance = 8;
} asked[] = {
    {"wait", condition(16, "waitTime", "'time': 9")},
    {"wall", condition(0, "wallTouched", "'wallBit': 8")},
    {"player near", condition(7, "objectNear", "'distanceType': 2, 'distance': 50, 'directionBit': 64")},
    {"player's attack near", condition(6, "attackAreaNear", "'distanceType': 2, 'distance': 50, 'directionBit': 64")},
    {"other enemy near", condition(7, "objectNear", "'objectGroup': 1, 'distanceType': 1, 'distance': 5000")},
    {"other enemy as near", condition(7, "objectNear", "'objectGroup': 1, 'distanceType': 2, 'distance': 80"), 100},
    {"other enemy's attack as near",
     condition(6, "attackAreaNear", "'objectGroup': 1, 'distanceType': 2, 'distance': 40"), 100},
    {"other enemy's attack near",
     condition(6, "attackAreaNear", "'objectGroup': 1, 'distanceType': 1, 'distance': 5000")},
    {"player defeated", condition(12, "hpZero", "'objectId': 1")},
    {"locked by itself", condition(14, "locked", "'lockingObjectId': -2, 'lockedObjectGroup': -1")},
    {"camera", condition(13, "cameraOutOfRange", "'objectId': -2")},
    {"player's action", condition(20, "objectActionChanged", "'objectId': 1, 'actionId': 9")},
    {"common switch", condition(17, "switchVariableChanged", "'swtch': true, 'switchObjectId': 0, 'switchId': 12")},
    {"own variable", condition(17, "switchVariableChanged",
                               "'variableObjectId': -2, 'variableId': 35,"
                               "'compareValue': -5, 'compareVariableOperator': 2")},
    {"own variable of the project", condition(17, "switchVariableChanged",
                                              "'variableObjectId': -2, 'variableId': 2001, 'compareValue': -5,"
                                              "'compareVariableOperator': 2")},
    {"player's variable", condition(17, "switchVariableChanged",
                                    "'variableObjectId': 1, 'variableQualifierId': -1, 'variableId': 35,"
                                    "'compareValue': -5, 'compareVariableOperator': 2")},
};

const bool registered = [] {
    for (const auto& [name, condition, distance] : asked) {
        benchmark::RegisterBenchmark((std::string("conditions/") + name).c_str(), conditions, condition, distance)
            ->Arg(2000)
            ->Unit(benchmark::kMicrosecond);
    }
    return true;
}();

} // namespace

BENCHMARK(links)->Name("action/links of resting objects")->Arg(2000)->Unit(benchmark::kMicrosecond);
BENCHMARK(commandRuns)->Name("action/two commands each")->Arg(2000)->Unit(benchmark::kMicrosecond);
