#include "action/Commands.h"
#include "AllocationCount.h"

#include <benchmark/benchmark.h>

#include <algorithm>
#include <ctime>

using namespace norv;

namespace {

// A scene of 5 × 5 screens in which 50 objects fire bullets in all directions. Each object has about 100 bullets in the
// air. These fly for two seconds or until they hit one of 200 targets, which survive the hits.
constexpr int shooters = 50, targets = 200, flightTicks = 1200, volley = 6, volleyTicks = 30;

std::string fire() { return command(9, "bulletFire", "'bulletId': 1, 'connectId': -1"); }

std::string document() {
    const std::string setting = "'name': 'gun', 'bulletObjectId': 2, 'fireBulletCount': " + std::to_string(volley) +
                                ", 'dispBulletUnlimited': true, 'initialBulletLocus': 3, 'oneDirectionAngle': 90, "
                                "'oneDirectionSpreadRange': 180, 'oneDirectionSpreadType': 2";
    const std::string again =
        "'linkConditionList': " + listed({"'type': 16, 'condAnd': true, 'waitTime': {'time': 0.1}"});
    const auto after = [](double seconds) {
        return ", 'changeConditionType': 0, 'linkConditionList': " +
               listed({"'type': 16, 'condAnd': true, 'waitTime': {'time': " + std::to_string(seconds) + "}"});
    };
    const std::string shooter =
        object("'group': 3, 'fireBulletSettingList': " + listed({setting}) + ", 'actionList': " +
               listed({action(commands({fire()})), action(commands({fire()}))}) + ", 'actionLinkList': " +
               listed({actionLink(1, 2, "'priority': 1" + after(volleyTicks / 300.0 - 0.001)),
                       actionLink(2, 1, "'priority': 1" + after(volleyTicks / 300.0 - 0.001))}));
    const std::string hits =
        "'type': 25, 'condAnd': true, 'objectHit': {'wallBit': 15, 'objectType': 0, 'objectGroup': 1}";
    const std::string bullet = object(
        "'group': 2, 'horizontalMove': 4, 'verticalMove': 4, 'hitObjectGroupBit': 2, 'animationId': 2, "
        "'actionList': " +
        listed({action(), action(commands({command(10)}))}) + ", 'actionLinkList': " +
        listed({actionLink(1, 2, "'priority': 2, 'changeConditionType': 0, 'linkConditionList': " + listed({hits})),
                actionLink(1, 2, "'priority': 1" + after(flightTicks / 300.0))}));
    const std::string target = object("'group': 1, 'hp': 1000000000, 'maxHp': 1000000000");
    std::string placements;
    for (int i = 0; i < shooters + targets; ++i) {
        placements +=
            (i ? ", {" : "{") +
            placed(i % 5 == 0 ? 1 : 3, 150 + i % 18 * 170, 150 + i / 18 * 160, "'id': " + std::to_string(i + 1)) + "}";
    }
    const std::string dot =
        with("'motionList': " +
                 listed({"'infiniteLoop': true, 'directionList': " +
                         listed({direction("'imageWidth': 8, 'imageHeight': 8, 'directionBit': 990, 'frameList': " +
                                           listed({frame(300)}) +
                                           ", 'timelineInfoList': " + listed({area(2, key(0, "0, 0, 8, 8"))}))})}),
             "'originType': 1");
    return "'objectGroup': ['player', 'target', 'bullet', 'shooter'], 'animationList': " +
           listed({boxAnimation(), dot}) + ", 'objectList': " + listed({shooter, bullet, target}) +
           ", 'sceneList': [{'id': 1, 'horzScreenCount': 5, 'vertScreenCount': 5, 'disableLimitArea': true,"
           "'layer1': {'name': 'Front'}, 'scenePartList': [" +
           placements + "]}]";
}

void bullets(benchmark::State& state) {
    World world(document());
    world.enter(1);
    const auto frame = [&world] {
        const std::clock_t start = std::clock();
        world.frames(1);
        cocos2d::AutoreleasePool::getInstance().clear();
        return static_cast<double>(std::clock() - start) / CLOCKS_PER_SEC;
    };
    for (int i = 0; i < 600; ++i) frame();

    constexpr int framesPerRound = 60;
    double least = 1, count = 0;
    const size_t before = allocations;
    for (auto _ : state) {
        double seconds = 0;
        for (int i = 0; i < framesPerRound; ++i) seconds += frame();
        least = std::min(least, seconds / framesPerRound);
        state.SetIterationTime(seconds / framesPerRound);
        count += Object::_objectCount;
    }
    const auto rounds = static_cast<double>(state.iterations());
    state.counters["least ms"] = least * 1000;
    state.counters["bullets"] = count / rounds - shooters - targets;
    state.counters["allocations"] = static_cast<double>(allocations - before) / (rounds * framesPerRound);
}

} // namespace

BENCHMARK(bullets)->Iterations(10)->UseManualTime()->Unit(benchmark::kMillisecond);
