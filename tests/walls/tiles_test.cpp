#include "walls/Room.h"

#include <gtest/gtest.h>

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
