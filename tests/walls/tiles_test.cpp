#include "walls/Room.h"

#include "data/SceneData.h"
#include "Lib/scene/Camera.h"
#include "Lib/tiles/Tile.h"

#include <gtest/gtest.h>
#include <random>

using namespace cocos2d;
using namespace norv;

namespace {

struct Case {
    const char* name;
    std::vector<std::string> room;
    Vec2 from, way; // of the middle of the feet
    Vec2 to;
    int sides; // touched then: 1 up, 2 left, 4 right, 8 down
};

const std::vector<std::string> floorAndWall = {".....#", ".....#", "######"};
const std::vector<std::string> gap = {"####", "....", "####"};

const Case cases[] = {
    {"lands", floorAndWall, {64, 36}, {0, -8}, {64, 32}, 8},
    {"stands", floorAndWall, {64, 32}, {0, 0}, {64, 32}, 8},
    {"walks over joints", floorAndWall, {64, 32}, {6, 0}, {70, 32}, 8},
    {"lands walking", floorAndWall, {64, 33}, {6, -4}, {70, 32}, 8},
    {"runs into a wall", floorAndWall, {140, 32}, {8, 0}, {144, 32}, 12},
    {"slides down a wall", floorAndWall, {142, 60}, {6, -6}, {144, 54}, 4},
    {"lands beside a wall", floorAndWall, {143, 33}, {6, -6}, {144, 32}, 12},
    {"floats a little above the floor", floorAndWall, {64, 32.4f}, {0, 0}, {64, 32}, 8},
    {"floats clear of the floor", floorAndWall, {64, 32.7f}, {0, 0}, {64, 32.7f}, 0},
    {"is far faster than a tile is wide", floorAndWall, {20, 32}, {400, 0}, {144, 32}, 12},
    {"hits its head", {"###", "...", "...", "..."}, {48, 40}, {0, 20}, {48, 48}, 1},
    {"rises through a floor with only a top", {"---", "...", "..."}, {48, 40}, {0, 9}, {48, 49}, 0},
    {"lands on a floor with only a top", {"---", "...", "..."}, {48, 100}, {0, -9}, {48, 96}, 8},
    {"falls on when it is lower than the top", {"---", "...", "..."}, {48, 90}, {0, -9}, {48, 81}, 0},
    {"runs into a left wall", {"...|", "...|"}, {70, 4}, {20, 0}, {80, 4}, 4},
    {"leaves through a left wall", {"...|", "...|"}, {118, 4}, {-20, 0}, {98, 4}, 0},
    {"falls past an edge", {"#", "#"}, {48.3f, 64}, {0, -6}, {48.3f, 58}, 2},
};

} // namespace

TEST(TileWalls, holdObjectsWhereTheyBelong) {
    for (const Case& test : cases) {
        for (const bool mirrored : {false, true}) {
            for (const int passes : {1, 2}) {
                const Room room(test.room, {solid()}, mirrored);
                Object* object = room.put(1, test.from);
                room.go(object, test.way, passes);
                const std::string label =
                    std::string(test.name) + (mirrored ? ", mirrored" : "") + (passes > 1 ? ", in two passes" : "");
                EXPECT_NEAR(room.feetOf(object).x, test.to.x, 0.01) << label;
                EXPECT_NEAR(room.feetOf(object).y, test.to.y, 0.01) << label;
                EXPECT_EQ(room.see(object->getTileWallBit()), test.sides) << label;
            }
        }
    }
}

TEST(TileWalls, letObjectsSlideRoundCornersThatTheyHardlyCatch) {
    const struct {
        const char* name;
        std::vector<std::string> room;
        Vec2 from, way;
        bool passes;
    } cases[] = {
        {"onto a tile", {"....#", "....."}, {108, 61}, {8, 0}, true},
        {"too far below its top", {"....#", "....."}, {108, 58}, {8, 0}, false},
        {"below another tile", {"....#", "....#", "....."}, {108, 61}, {8, 0}, false},
        {"past a ceiling", {"..#", "...", "...", "..."}, {51, 46}, {0, 8}, true},
    };
    for (const auto& [name, rows, from, way, slides] : cases) {
        for (const bool mirrored : {false, true}) {
            for (const int passes : {1, 2}) {
                const Room room(rows, {solid("'moveAroundWithinDots': true, 'dotsToMoveAround': 4")}, mirrored);
                Object* object = room.put(1, from);
                for (int i = 0; i < 3; ++i) room.go(object, way, passes);
                const Vec2 gone = room.feetOf(object) - from;
                const std::string label = labelOf(name, mirrored, passes);
                EXPECT_EQ(gone.x * way.x + gone.y * way.y > 64, slides) << label;
                EXPECT_NEAR(way.x != 0 ? gone.y : -gone.x, slides ? 3 : 0, 0.01) << label; // flush with the corner
            }
        }
    }
}

// An object may start in tiles after a change of shape or place. It leaves them on the free side.
TEST(TileWalls, letOutObjectsThatStartInThem) {
    const struct {
        const char* name;
        std::vector<std::string> room;
        Vec2 from, to;
        bool isBuried;
    } cases[] = {
        {"in the floor", {"...", "###"}, {48, 22}, {48, 32}, false},
        {"in a wall", {"..#", "..#", "###"}, {60, 32}, {48, 32}, false},
        {"in a corner", {"..#", "..#", "###"}, {60, 22}, {48, 32}, false},
        {"in a ceiling with room below", {"###", "...", "...", "..."}, {48, 58}, {48, 48}, false},
        {"in a ceiling over a floor", {"###", "...", "###"}, {48, 32}, {48, 32}, true},
        {"in solid rock", {"###", "###", "###"}, {48, 32}, {48, 32}, true},
    };
    for (const auto& [name, rows, from, to, isBuried] : cases) {
        for (const bool mirrored : {false, true}) {
            const Room room(rows, {solid()}, mirrored);
            Object* object = room.put(1, from);
            for (int i = 0; i < 2; ++i) room.go(object, {});
            const std::string label = labelOf(name, mirrored, 1);
            EXPECT_NEAR(room.feetOf(object).x, to.x, 0.01) << label;
            EXPECT_NEAR(room.feetOf(object).y, to.y, 0.01) << label;
            EXPECT_EQ(object->isBuriedInWall(), isBuried) << label;
        }
    }
}

TEST(TileWalls, keepPlayersInTheLimitArea) {
    const Room room({}, {solid(), solid("'group': 1, 'collideWithObjectGroupBit': 0")});
    room.layer()->getSceneData()->setDisableLimitArea(false);
    for (const Vec2 way : {Vec2(-9, 0), Vec2(9, 0), Vec2(0, 9), Vec2(0, -9)}) {
        Object *player = room.put(1, {320, 200}), *enemy = room.put(2, {320, 200});
        for (int i = 0; i < 50; ++i) {
            room.go(player, way);
            room.go(enemy, way);
        }
        const Vec2 edge(way.x < 0 ? 16 : way.x > 0 ? 624 : 320, way.y < 0 ? 0 : way.y > 0 ? 432 : 200);
        EXPECT_NEAR(room.feetOf(player).distance(edge), 0, 0.01) << way.x << "," << way.y;
        EXPECT_NEAR(room.feetOf(enemy).distance({320, 200}), 450, 0.1) << way.x << "," << way.y;
        player->removeSelf(false, true, 0);
        enemy->removeSelf(false, true, 0);
    }
}

// A lamp over its owner's head gets into an arch while the owner walks through.
TEST(TileWalls, holdConnectedObjectsNoFartherThanTheirBase) {
    const std::string setting = "'objectId': 2, 'objectSwitch': false, 'objectSwitchId': -1, 'systemSwitchId': -1,"
                                "'positionType': 0, 'connectionId': -1, 'adjustX': 0, 'adjustY': -56";
    const std::string owner = "'horizontalMove': 3, 'connectSettingFlag': true, 'connectSettingList': ";
    for (const bool mirrored : {false, true}) {
        for (const int scale : {1, 2}) {
            Play play({"....####", "....####", "........", "........", "####################"},
                      {solid(owner + listed({setting})), solid("'group': 1, 'gravity': 0")}, mirrored, scale);
            Object* base = play.put(1, {48, 32});
            play.walk(base, 1);
            const auto feelsWalls = [base] {
                return static_cast<Object*>(base->getConnectObjectList()->getObjectAtIndex(0))->getTileWallBit() != 0;
            };
            play.ticks(30);
            EXPECT_TRUE(feelsWalls()) << labelOf("", mirrored, scale);
            play.ticks(100);
            EXPECT_FALSE(feelsWalls()) << labelOf("", mirrored, scale);
        }
    }
}

TEST(TileWalls, bringObjectsBackThatLeapHalfOutOfTheLimitArea) {
    const Room room({}, {solid()});
    room.layer()->getSceneData()->setDisableLimitArea(false);
    for (const Vec2 edge : {Vec2(16, 200), Vec2(624, 200), Vec2(320, 0), Vec2(320, 432)}) {
        for (const float way : {10.0f, 20.0f, 30.0f}) {
            const Vec2 outward = (edge - Vec2(320, 216)).getNormalized();
            const Vec2 axis(std::round(outward.x), std::round(outward.y));
            Object* player = room.put(1, edge + axis * way);
            room.go(player, {});
            EXPECT_NEAR(room.feetOf(player).distance(edge), 0, 0.01) << edge.x << "," << edge.y << " by " << way;
            player->removeSelf(false, true, 0);
        }
    }
}

// The edge of a view that scrolls by itself presses an object against a wall and passes over it.
TEST(TileWalls, holdObjectsAgainstTheEdgeOfTheView) {
    const std::string kept = "'moveRestrictionSettingFlag': true, 'moveRestrictionSettingList': " +
                             listed({"'objectSwitch': false, 'systemSwitchId': -1"});
    for (const Vec2 way : {Vec2(1, 0), Vec2(-1, 0), Vec2(0, 2.5f), Vec2(0, -2.5f)}) {
        const Room room({"#####", "#...#", "#...#", "#...#", "#####"}, {solid(kept)});
        Object* object = room.put(1, {80, 56});
        norv::Camera* camera = room.scene->getCamera();
        camera->setIgnoreCorrectionPos(true);
        for (int i = 0; i < 700; ++i) {
            camera->setPosition(Vec2(320, 240) + way * static_cast<float>(i), 0);
            room.go(object, {});
        }
        const Vec2 last = room.feetOf(object);
        EXPECT_NEAR(last.x, 80, 33) << way.x << "," << way.y;
        EXPECT_NEAR(last.y, 56, 25) << way.x << "," << way.y;
    }
}

TEST(TileWalls, leaveFreeMoversWhereTheyGet) {
    const Room room({"..#....", "..#....", "#######"}, {solid()});
    Object* object = room.put(1, {40, 32});
    const auto setFree = [object](bool free) {
        object->getPlayObjectData()->setSystemSwitchData(data::ObjectSwitchFreeMove, free);
    };
    setFree(true);
    for (int i = 0; i < 10; ++i) room.go(object, {10, 0});
    setFree(false);
    room.go(object, {}, 2);
    EXPECT_NEAR(room.feetOf(object).x, 140, 0.01);
}

namespace {

struct Place {
    Vec2 feet;
    int sides;
};

// A random way through a random room. It never ends in a solid tile.
std::vector<Place> wander(unsigned int seed, bool mirrored) {
    std::mt19937 random(seed);
    std::vector<std::string> rows(14, std::string(20, '.'));
    for (size_t row = 2; row < rows.size(); ++row) {
        for (char& cell : rows[row]) cell = "##-|!..........."[random() % 16];
    }
    rows.emplace_back(20, '#');
    const Room room(rows, {solid()}, mirrored);
    Object* object = room.put(1, {320, 420});
    std::vector<Place> places;
    for (int step = 0; step < 60; ++step) {
        const auto upTo = [&](int limit) { return static_cast<float>(random() % limit); };
        const float x = upTo(33) - 16, y = upTo(41) - 30;
        room.go(object, Vec2(x, y) * (seed % 3 ? 0.5f : 3), 1 + static_cast<int>(seed % 2));
        places.push_back({room.feetOf(object), room.see(object->getTileWallBit())});
        std::vector<Tile*> tiles;
        const Vec2 feet = room.see(places.back().feet);
        room.layer()->getCollisionTileList(feet + Vec2(-15.9f, 0.1f), feet + Vec2(15.9f, 47.9f), {}, tiles);
        for (const Tile* tile : tiles) EXPECT_NE(tile->getWallBit(), 15) << "room " << seed << ", step " << step;
    }
    return places;
}

} // namespace

TEST(TileWalls, holdInAnyRoomAndInItsMirror) {
    for (unsigned int seed = 0; seed < 60; ++seed) {
        const std::vector<Place> places = wander(seed, false), mirrored = wander(seed, true);
        for (size_t step = 0; step < places.size(); ++step) {
            const std::string label = "room " + std::to_string(seed) + ", step " + std::to_string(step);
            ASSERT_NEAR(places[step].feet.x, mirrored[step].feet.x, 0.01) << label;
            ASSERT_NEAR(places[step].feet.y, mirrored[step].feet.y, 0.01) << label;
            ASSERT_EQ(places[step].sides, mirrored[step].sides) << label;
        }
    }
}
