#include "action/Commands.h"
#include "Allocations.h"
#include "data/PlayData.h"
#include "Lib/object/ObjectMovement.h"
#include "PlayedGame.h"

#include <benchmark/benchmark.h>

#include <algorithm>
#include <bit>
#include <ctime>
#include <malloc.h>
#include <set>

using namespace norv;
using cocos2d::Vec2;

namespace {

// A game that is nothing but a crowd. Its level has storeys of four rows of tiles, divided by walls and with steps to
// climb. The characters of 32 × 32 walk to and fro, jump up the steps, fall down, and strike characters that they run
// into.
constexpr int tile = 32, storey = 5 * tile, screenWidth = 640, screenHeight = 480, screenRows = 5;
constexpr int usualScreenColumns = 5; // 3,200 × 2,400 units

std::string tiles(int screenColumns) {
    std::string tiles;
    const int columns = screenColumns * screenWidth / tile, rows = screenRows * screenHeight / tile;
    for (int column = 0; column < columns; ++column) {
        for (int row = 0; row < rows; ++row) {
            const int height = 4 - row % 5;                // above the floor
            const int place = (column + row / 5 * 7) % 20; // in a room
            const bool isEnd = column == 0 || column == columns - 1;
            const bool isWall = place == 0 && height <= 3, isStep = place >= 9 && place <= 12 && height <= 1;
            if (height > 0 && !isEnd && !isWall && !isStep) continue;
            tiles += (tiles.empty() ? "'" : ", '") + std::to_string(column) + "," + std::to_string(row) +
                     "': {'tilesetId': 1, 'x': 0, 'y': 0}";
        }
    }
    return tiles;
}

std::string walkAnimation() {
    const std::string frames = listed({frame(40, "'imageTileX': 0"), frame(40, "'imageTileX': 1"),
                                       frame(40, "'imageTileX': 2"), frame(40, "'imageTileX': 3")});
    const std::string areas =
        listed({area(0, key(0, "0, 0, 32, 32")), area(1, key(0, "4, 4, 24, 24")), area(2, key(0, "8, 8, 16, 16"))});
    const auto facing = [&](int directions) {
        return direction("'directionBit': " + std::to_string(directions) +
                         ", 'imageHeight': 32, 'frameList': " + frames + ", 'timelineInfoList': " + areas);
    };
    return "'originType': 1, 'resourceInfoList': [{'id': 1, 'image': true, 'imageId': 1, 'hdivCount': 5,"
           "'vdivCount': 1}], 'motionList': " +
           listed({"'infiniteLoop': true, 'directionList': " + listed({facing(1 << 6), facing(1 << 4)})});
}

// --- the action program; actions with two numbers exist for the right and for the left ---

enum Action { start = 1, setOut, walk, jump = 5, fall = 7, strike = 9 };
enum Side { right, left };
constexpr int sideBits[] = {4, 2}, ground = 8;
constexpr int strikes = 101; // a variable of each character that counts them

std::string condition(int type, const std::string& member = "", const std::string& fields = "") {
    return "'type': " + std::to_string(type) + ", 'condAnd': true" +
           (member.empty() ? "" : ", '" + member + "': {" + fields + "}");
}
std::string touches(int sides) { return condition(0, "wallTouched", "'wallBit': " + std::to_string(sides)); }
std::string lasted(double seconds) { return condition(16, "waitTime", "'time': " + std::to_string(seconds)); }

std::string links(double patience) {
    const std::string hits = condition(25, "objectHit", "'wallBit': 15, 'objectType': 0, 'objectGroup': 1");
    const std::string inTheAir = touches(ground) + ", 'notFlag': true", jumpTop = condition(19);
    std::string links;
    int priority = 100; // links with a smaller number come first
    const auto link = [&](int from, int to, std::initializer_list<std::string> conditions) {
        const std::string rest = "'changeConditionType': 0, 'priority': " + std::to_string(priority) +
                                 ", 'id': " + std::to_string(priority) + ", 'linkConditionList': " + listed(conditions);
        links += (links.empty() ? "{" : ", {") + actionLink(from, to, rest) + "}";
        --priority;
    };
    link(start, setOut, {lasted(0)});
    for (const int side : {right, left}) {
        link(walk + side, walk + 1 - side, {touches(sideBits[side])});
        link(walk + side, jump + side, {touches(ground), lasted(patience)});
        link(walk + side, strike + side, {hits});
        link(walk + side, fall + side, {inTheAir});
        link(jump + side, fall + side, {jumpTop});
        link(fall + side, walk + side, {touches(ground)});
        link(strike + side, walk + side, {lasted(0.2)});
    }
    return "[" + links + "]";
}

// The kinds of characters differ in how fast they walk and how often they jump.
std::string character(int kind) {
    const auto act = [](int side, const std::string& members = "") {
        return action(with(members, side == right
                                        ? "'ignoreMoveInput': true, 'animDirectionId': 1"
                                        : "'ignoreMoveInput': true, 'animDirectionId': 2, 'moveSpeed': -100"));
    };
    const std::string count =
        commands({change("'variableObjectId': -2, 'variableId': 101, 'variableAssignOperator': 1, 'assignValue': 1"),
                  wait(30), change("'swtch': true, 'switchObjectId': -2, 'switchId': 101, 'switchValue': 2")});
    // An object gets a direction of its own when it changes into another object.
    const std::string become = commands(
        {command(3, "objectChange", "'objectId': " + std::to_string(kind) + ", 'actionId': 3, 'probability': 100")});
    const std::string leap = "'jumpable': true";
    return object("'group': 1, 'hitObjectGroupBit': 2, 'collideWithTileGroupBit': 1, 'horizontalMove': " +
                  std::to_string(1 + kind * 0.1) +
                  ", 'jumpInitialSpeed': 7, 'initialDisplayDirectionFlag': true, 'initialDisplayDirection': 90,"
                  "'minAttack': 1, 'maxAttack': 1, 'invincibleOnDamaged': true, 'reappearCondition': 2, "
                  "'invincibleDuration300': 300,"
                  "'initialDamageRate': 100,"
                  "'variableList': [{'id': 101}], 'switchList': [{'id': 101}], 'actionList': " +
                  listed({action(), action(become), act(right), act(left), act(right, leap), act(left, leap),
                          act(right), act(left), act(right, count), act(left, count)}) +
                  ", 'actionLinkList': " + links(0.3 + kind * 0.1));
}

std::string document(int count, int screenColumns) {
    std::string placements;
    const int width = screenColumns * screenWidth;
    for (int i = 0; i < count; ++i) {
        placements += (i ? ", {" : "{") +
                      placed(1 + i % 4, 2 * tile + i * 397 % (width - 4 * tile), i % 15 * storey + tile,
                             "'id': " + std::to_string(i + 1)) +
                      "}";
    }
    return projectDocument("'objectGroup': ['player', 'crowd'], 'objectList': " +
                           listed({character(1), character(2), character(3), character(4)}) +
                           ", 'animationList': " + listed({walkAnimation()}) +
                           ", 'imageList': [{'id': 1, 'filename': 'walker.png'}],"
                           "'tilesetList': [{'id': 1, 'imageId': 1, 'horzTileCount': 4, 'wallSetting': [15]}],"
                           "'sceneList': [{'id': 1, 'name': 'Storeys', 'gravityAccel': 0.35, 'gravityDirection': 180,"
                           "'horzScreenCount': " +
                           std::to_string(screenColumns) + ", 'vertScreenCount': " + std::to_string(screenRows) +
                           ", 'layer1': {'name': 'Ground', 'tile': {" + tiles(screenColumns) +
                           "}}, 'scenePartList': [" + placements + "]}]");
}

// --- the running game ---

class Crowd {
public:
    Crowd(int count, int screenColumns)
        : mGame(mFolder.write("game/data/project.json", document(count, screenColumns))) {
        std::filesystem::copy(SOURCE_FOLDER "sample/Resources/img/moss_ball.png", mFolder.path / "game/walker.png");
        cocos2d::setLogReceiver([](const std::string&) {}); // the game logs every strike
        mGame.start();
        for (int i = 0; i < 10 && !(scene() && !manager()->isSceneChanging()); ++i) mGame.turns(1);
    }

    void turns(int count) { mGame.turns(count); } // turns of the whole player

    // Stops the player's own turns; from now on, frame() runs the world alone.
    void takeOver() { manager()->getCurrentLayer()->unscheduleUpdate(); }
    // Runs a frame and gives its seconds of processor time.
    double frame() {
        mGame.turns(1);
        const std::clock_t start = std::clock();
        scene()->update(1 / 60.0f);
        const std::clock_t end = std::clock();
        manager()->getPlayData()->update(1 / 60.0f);
        return static_cast<double>(end - start) / CLOCKS_PER_SEC;
    }

    template<class Function>
    void forEach(Function function) const {
        scene()->forEachObject(Scene::sceneLayers, function);
    }
    // A checksum of the exact places of all objects.
    uint32_t checksum() const {
        uint32_t sum = 2166136261u;
        forEach([&sum](const Object* object) {
            const Vec2 place = object->getPosition();
            for (const float value : {place.x, place.y}) sum = (sum ^ std::bit_cast<uint32_t>(value)) * 16777619u;
        });
        return sum;
    }

private:
    GameManager* manager() const { return GameManager::getInstance(); }
    Scene* scene() const { return manager()->getCurrentScene(); }

    const TestFolder mFolder;
    PlayedGame mGame;
};

// Describes what is wrong with the crowd; empty when nothing is.
std::string findFault(const Crowd& crowd, int count) {
    int all = 0, airborne = 0, leftward = 0, struck = 0, strikers = 0;
    std::set<std::pair<int, int>> cells;
    crowd.forEach([&](const Object* object) {
        const data::PlayObjectData* play = object->getPlayObjectData();
        ++all;
        airborne += !object->getFloor();
        leftward += object->getObjectMovement()->getMoveX() < 0;
        struck += play->getVariableData(data::ObjectVariableHp)->getValue() < 100;
        strikers += play->getVariableData(strikes)->getValue() > 0;
        cells.insert(
            {static_cast<int>(object->getPosition().x / tile), static_cast<int>(object->getPosition().y / tile)});
    });
    const auto few = [count](int share) { return share < count / 20 || share > count * 19 / 20; };
    if (all != count) return "some are gone";
    if (static_cast<int>(cells.size()) < count / 5) return "they don't spread";
    if (few(airborne)) return "they don't jump and fall";
    if (few(leftward)) return "they don't turn";
    if (struck < count / 5 || strikers < count / 5) return "they don't strike";
    return "";
}

void crowd(benchmark::State& state) {
    const int count = static_cast<int>(state.range(0)), screenColumns = static_cast<int>(state.range(1));
    Crowd crowd(count, screenColumns);
    crowd.takeOver();
    for (int i = 0; i < 1000; ++i) crowd.frame();
    if (const std::string fault = findFault(crowd, count); !fault.empty()) return state.SkipWithError(fault.c_str());
    state.SetLabel("checksum " + std::to_string(crowd.checksum()));

    constexpr int framesPerRound = 60;
    double least = 1;
    const size_t before = allocations;
    for (auto _ : state) {
        double seconds = 0;
        for (int i = 0; i < framesPerRound; ++i) seconds += crowd.frame();
        least = std::min(least, seconds / framesPerRound);
        state.SetIterationTime(seconds / framesPerRound);
    }
    state.counters["least ms"] = least * 1000;
    state.counters["allocations"] =
        static_cast<double>(allocations - before) / static_cast<double>(state.iterations() * framesPerRound);
}

// An hour of the game with drawing. The memory that its first ten seconds needed must be enough for the rest.
void hour(benchmark::State& state) {
    Crowd crowd(static_cast<int>(state.range(0)), usualScreenColumns);
    const auto heap = [] { return static_cast<double>(mallinfo2().uordblks + mallinfo2().hblkhd); };
    crowd.turns(600);
    const double before = heap();
    const int objects = Object::_objectCount;
    for (auto _ : state) crowd.turns(60 * 60 * 60 - 600);
    state.counters["more bytes"] = heap() - before;
    state.counters["more objects"] = Object::_objectCount - objects;
}

} // namespace

// Both in the same level, and in a level that grows with the crowd.
BENCHMARK(crowd)
    ->ArgNames({"count", "screens"})
    ->Args({500, 5})
    ->Args({1000, 5})
    ->Args({2000, 5})
    ->Args({4000, 5})
    ->Args({1000, 10})
    ->Args({2000, 20})
    ->Args({4000, 40})
    ->Iterations(10)
    ->UseManualTime()
    ->Unit(benchmark::kMillisecond);
BENCHMARK(hour)->Name("crowd/hour")->Arg(500)->Iterations(1)->Unit(benchmark::kSecond);
