#include "action/Commands.h"
#include "action/Conditions.h"
#include "Lib/tiles/Slope.h"
#include "Lib/tiles/TileMap.h"
#include "walls/Room.h"

#include <gtest/gtest.h>

using namespace cocos2d;
using namespace norv;

namespace {

const std::vector<std::string> valley = {"............#", "............#", "#############"};

// The floor's height under an object, on a floor with a hill of 64.
float groundUnder(float x) { return 32 + std::clamp(64 + 16 - std::abs(x - 256), 0.0f, 64.0f); }

// Gives all objects a motion for each of these shapes.
std::string shapes(const std::vector<Size>& sizes) {
    std::vector<std::string> motions;
    for (const Size& size : sizes) {
        const std::string width = std::to_string(size.width), height = std::to_string(size.height);
        motions.push_back(boxMotion(
            "'directionList': " +
            listed({boxDirection("'imageWidth': " + width + ", 'imageHeight': " + height + ", 'timelineInfoList': " +
                                 listed({area(0, key(0, "0, 0, " + width + ", " + height))}))})));
    }
    return "'animationList': " + listed({boxAnimation("'motionList': " + listed(motions))});
}

} // namespace

// With the movement's own gravity, at 60 and at 30 frames a second.
TEST(Walking, leadsOverAHillToTheWall) {
    for (const bool mirrored : {false, true}) {
        for (const int scale : {1, 2}) {
            const std::string hill =
                slope(1, {192, 32}, {256, 96}, mirrored) + ", " + slope(2, {256, 96}, {320, 32}, mirrored);
            Room room(valley, {solid("'horizontalMove': 3")}, mirrored, hill);
            room.scene->getGravity()->setGravity({0, -0.35f});
            GameManager::getInstance()->setFrameProgressScale(static_cast<float>(scale));
            Object* object = room.put(1, {100, 100});
            object->getObjectMovement()->setDirection({mirrored ? -1.0f : 1.0f, 0});
            bool hasLanded = false;
            for (int tick = 0; tick < 120; tick += scale) {
                room.frames(1, static_cast<float>(scale) / 60);
                const std::string label = labelOf(std::to_string(tick).c_str(), mirrored, scale);
                const Vec2 feet = room.feetOf(object);
                const float ground = groundUnder(feet.x);
                EXPECT_GE(feet.y, ground - 0.01) << label;
                if (hasLanded) {
                    EXPECT_TRUE(object->getFloor()) << label;
                    EXPECT_LE(feet.y, ground + 1.25) << label;
                }
                hasLanded |= object->getFloor();
            }
            EXPECT_NEAR(room.feetOf(object).x, 368, 0.01);
            EXPECT_NEAR(room.feetOf(object).y, 32, 0.01);
            EXPECT_EQ(room.see(object->getTileWallBit()), 12);
            GameManager::getInstance()->setFrameProgressScale(1);
        }
    }
}

TEST(Walking, goesOnEvenlyWhereSlopesMeet) {
    const struct {
        const char* name;
        float speed;
        Vec2 slopes[3]; // two, from point to point
        float from, to;
    } cases[] = {
        {"a steep hill from its high side", 2, {{192, 32}, {256, 160}, {320, 64}}, 310, 230},
        {"a steep hill from its low side", 2, {{192, 32}, {256, 160}, {320, 64}}, 200, 290},
        {"a valley with one gentle side", 3, {{64, 50}, {264, 40}, {328, 104}}, 200, 310},
        {"the same back", 3, {{64, 50}, {264, 40}, {328, 104}}, 310, 100},
        {"fast from a steep slope onto a nearly level one", 20, {{130, 190}, {216, 64}, {352, 67}}, 150, 330},
        {"faster", 24, {{130, 190}, {216, 64}, {352, 67}}, 140, 330},
    };
    for (const auto& [name, speed, slopes, from, to] : cases) {
        SCOPED_TRACE(name);
        inAllWays([&, from = from, to = to](bool mirrored, int scale) {
            Play play(valley, {solid("'horizontalMove': " + std::to_string(speed))}, mirrored, scale,
                      slope(1, slopes[0], slopes[1], mirrored) + ", " + slope(2, slopes[1], slopes[2], mirrored));
            Object* object = play.put(1, {from, 200});
            play.ticks(60); // the walker lands
            const float way = to > from ? 1 : -1;
            play.walk(object, way);
            float x = from;
            for (int tick = 0; tick < 200 && (to - x) * way > 0; tick += scale) {
                play.ticks(scale);
                const float next = play.feetOf(object).x;
                EXPECT_GT((next - x) * way, 0.25 * speed) << tick;
                x = next;
            }
            EXPECT_GE((x - to) * way, 0);
        });
    }
}

// An object of 32 × 48 goes on as far as there is room, and no farther.
TEST(Walking, leadsUpASlopeUnderACeiling) {
    const struct {
        const char* name;
        const char* ceiling; // 64 above the floor
        Vec2 slopes[3];      // two, from point to point
        float to;
    } cases[] = {
        {"with the back still under its end", "....#", {{160, 32}, {256, 128}, {384, 128}}, 160},
        {"into a tunnel of its own height", "......######", {{96, 32}, {192, 48}, {384, 48}}, 368},
    };
    for (const auto& [name, ceiling, slopes, to] : cases) {
        SCOPED_TRACE(name);
        inAllWays([&, ceiling = ceiling, slopes = slopes, to = to](bool mirrored, int scale) {
            Play play({ceiling, ".............", "............#", "#############"}, {solid("'horizontalMove': 3")},
                      mirrored, scale,
                      slope(1, slopes[0], slopes[1], mirrored) + ", " + slope(2, slopes[1], slopes[2], mirrored));
            Object* object = play.put(1, {80, 32});
            for (int tick = 0; tick < 200; tick += scale) {
                play.walk(object, 1);
                play.ticks(scale);
                EXPECT_LE(play.feetOf(object).y + 48, 96.2f) << tick;
            }
            EXPECT_NEAR(play.feetOf(object).x, to, 0.3);
        });
    }
}

// A hill begins at the ledge's edge.
TEST(Jumps, leadOntoALedgeThatTheJumperPressesAgainst) {
    for (const Vec2 top : {Vec2(288, 160), Vec2(288, 96), Vec2(288, 110)}) {
        inAllWays([top](bool mirrored, int scale) {
            const std::vector<std::string> ledge = {"......####", "......####", "##########"};
            Play play(ledge, {solid("'horizontalMove': 2, 'jumpInitialSpeed': 9")}, mirrored, scale,
                      slope(1, {192, 96}, top, mirrored));
            Object* object = play.put(1, {176, 32});
            play.walk(object, 1);
            play.ticks(20);
            object->setJumpActionFlag(true);
            for (int tick = 0; tick < 60; tick += scale) {
                play.walk(object, 1);
                play.ticks(scale);
            }
            EXPECT_GE(play.feetOf(object).y, 96);
            EXPECT_GT(play.feetOf(object).x, 200);
        });
    }
}

// Above the one-way floor, there is room for 32 units.
TEST(Jumps, endOnNoFloorWithoutRoomAboveIt) {
    inAllWays([](bool mirrored, int scale) {
        for (const int height : {32, 33}) {
            Play play({"....##....", "..........", "....--....", "..........", "..........", "##########"},
                      {solid("'horizontalMove': 2, 'jumpInitialSpeed': 13")}, mirrored, scale, "", "'tileData': {}",
                      shapes({{32, static_cast<float>(height)}}));
            play.scene->getGravity()->setGravity({0, -0.8f});
            Object* object = play.put(1, {150, 32});
            play.ticks(4);
            object->setJumpActionFlag(true);
            play.ticks(60);
            EXPECT_NEAR(play.feetOf(object).y, height > 32 ? 32 : 128, 0.01) << height;
        }
    });
}

// The jump ends with the feet under the slope.
TEST(Jumps, goOnThroughASlopeWhenTheJumperTurnsIntoAnotherObject) {
    inAllWays([](bool mirrored, int scale) {
        for (int tick = 8; tick < 24; tick += 4) {
            Play play(valley, {solid("'jumpInitialSpeed': 8"), solid()}, mirrored, scale,
                      slope(1, {100, 100}, {200, 130}, mirrored, "'passableFromLower': true"));
            Object* jumper = play.put(1, {150, 32});
            play.ticks(4);
            jumper->setJumpActionFlag(true);
            play.ticks(tick);
            run(jumper, command(3, "objectChange", "'objectId': 2, 'probability': 100, 'adjustY': 24"));
            play.ticks(60);
            const auto* successor = static_cast<Object*>(play.layer()->getObjectList()->getObjectAtIndex(0));
            EXPECT_EQ(successor->getObjectData()->getId(), 2);
            EXPECT_NEAR(play.feetOf(successor).y, 32, 0.01) << tick;
        }
    });
}

TEST(Jumps, endWhenTheJumperTurnsIntoAnObjectWithoutGravity) { // such as an explosion
    inAllWays([](bool mirrored, int scale) {
        for (const int tick : {6, 24}) { // on the way up and down
            Play play({"############"}, {solid("'jumpInitialSpeed': 8"), solid("'gravity': 0")}, mirrored, scale);
            Object* jumper = play.put(1, {150, 32});
            play.ticks(4);
            jumper->setJumpActionFlag(true);
            play.ticks(tick);
            const Vec2 place = play.feetOf(jumper);
            run(jumper, command(3, "objectChange", "'objectId': 2, 'probability': 100, 'adjustY': 24"));
            play.ticks(20);
            const auto* successor = static_cast<Object*>(play.layer()->getObjectList()->getObjectAtIndex(0));
            EXPECT_EQ(play.feetOf(successor), place) << tick;
        }
    });
}

// An object on its way through a floor or slope from below isn't on it yet, whatever goes on there.
TEST(Jumps, leadOntoNoGroundAboveTheirTop) {
    const struct {
        const char* name;
        std::vector<std::string> rows;
        std::vector<Vec2> line; // slopes from point to point
        const char* slopeMembers;
    } cases[] = {
        {"a slope leads down from a one-way floor", {"....---", "#######"}, {{224, 64}, {288, 32}}, ""},
        {"a slope leads up from a one-way floor", {"....---", ".......", "#######"}, {{224, 96}, {352, 160}}, ""},
        {"an open slope leads up to solid ground",
         {".......#", "........", "........", "#######"},
         {{96, 64}, {224, 128}},
         "'passableFromLower': true"},
        {"an open hill", {"############"}, {{96, 96}, {192, 128}, {288, 96}}, "'passableFromLower': true"},
        {"an open valley narrower than the jumper",
         {"############"},
         {{196, 96}, {206, 80}, {216, 96}},
         "'passableFromLower': true"},
        {"a slope begins in the air", {"############"}, {{208, 96}, {272, 224}}, ""},
    };
    // The highest rise in a frame that neither a jump nor a slope explains.
    const auto findLeap = [](Play& play, Object* object, int jump) {
        const auto bySlope = static_cast<float>(6 * play.scale);
        float leap = 0, rise = static_cast<float>(jump * play.scale), height = play.feetOf(object).y;
        object->setJumpActionFlag(true);
        for (int tick = 0; tick < 50; tick += play.scale) {
            play.walk(object, 1);
            play.ticks(play.scale);
            const float most = std::max(rise, bySlope);
            rise = play.feetOf(object).y - std::exchange(height, play.feetOf(object).y);
            leap = std::max(leap, rise - most);
        }
        return leap;
    };
    for (const auto& test : cases) {
        inAllWays([&](bool mirrored, int scale) {
            std::string slopes;
            for (size_t i = 1; i < test.line.size(); ++i) {
                slopes += (i > 1 ? ", " : "") +
                          slope(static_cast<int>(i), test.line[i - 1], test.line[i], mirrored, test.slopeMembers);
            }
            for (const float start : {130.0f, 150.0f, 170.0f, 190.0f}) {
                for (const int jump : {4, 5, 6, 7, 8, 9, 10}) {
                    Play play(test.rows, {solid("'horizontalMove': 3, 'jumpInitialSpeed': " + std::to_string(jump))},
                              mirrored, scale, slopes);
                    Object* object = play.put(1, {start, 32});
                    play.ticks(4);
                    EXPECT_LT(findLeap(play, object, jump), 2) << test.name << " from " << start << " with " << jump;
                }
            }
        });
    }
}

TEST(Walking, leadsSlowlyFromALevelSlopeOntoTheGround) {
    inAllWays([](bool mirrored, int scale) {
        for (const float way : {-1.0f, 1.0f}) {
            Play play({"####....####", "............"}, {solid("'horizontalMove': 0.5")}, mirrored, scale,
                      slope(1, {128, 64}, {256, 64}, mirrored));
            play.scene->getGravity()->setGravity({0, -0.7f});
            Object* object = play.put(1, {192 + way * 40, 64});
            for (int tick = 0; tick < 120; tick += scale) {
                play.walk(object, way);
                play.ticks(scale);
            }
            EXPECT_NEAR(play.feetOf(object).x, 192 + way * 100, 1) << way;
        }
    });
}

// An object that still touched the wall could jump off it in the air.
TEST(Falls, leaveAWallInTheFrameInWhichItEnds) {
    inAllWays([](bool mirrored, int scale) {
        Play play({"....#", "....#", ".....", ".....", "....."}, {solid("'horizontalMove': 3")}, mirrored, scale);
        Object* object = play.put(1, {112, 150});
        for (int tick = 0; tick < 24; tick += scale) {
            play.walk(object, 1);
            play.ticks(scale);
            const bool isBesideIt = play.feetOf(object).y + 48 > 96;
            EXPECT_EQ(play.see(object->getTileWallBit()), isBesideIt ? 4 : 0) << tick;
        }
    });
}

// A new action knows the floor that the one before stood on.
TEST(Falls, beginAtAnEdgeAlsoWithANewActionInEachFrame) {
    const std::string inTurns = "'horizontalMove': 3, 'actionList': " + listed({action(), action()}) +
                                ", 'actionLinkList': " + listed({actionLink(1, 2), actionLink(2, 1)});
    inAllWays([&](bool mirrored, int scale) {
        Play play({"##...", ".....", "....."}, {solid(inTurns)}, mirrored, scale);
        Object* object = play.put(1, {40, 96});
        for (int tick = 0; tick < 40; tick += scale) {
            play.walk(object, 1);
            play.ticks(scale);
        }
        EXPECT_LT(play.feetOf(object).y, 60);
    });
}

// By two actions that leave their picture as it is.
TEST(Guards, walkToAndFroBetweenEdgesAndBetweenWalls) {
    const struct {
        std::vector<std::string> rows;
        std::string turns;
    } cases[] = {{{".#########.."}, condition(3, "noWallAhead", "'wallBit': 8")},
                 {{"#.........#", "###########"}, condition(2, "wallAhead", "'wallBit': 6")}};
    for (const auto& [rows, turns] : cases) {
        SCOPED_TRACE(turns);
        const auto walk = [](int degrees) {
            return action(
                commands({command(38, "directionMove", "'directionId': -3, 'direction': " + std::to_string(degrees))}));
        };
        const std::string when = "'changeConditionType': 0, 'linkConditionList': " + listed({turns});
        inAllWays([&, &rows = rows](bool mirrored, int scale) {
            Play play(rows,
                      {solid("'horizontalMove': 3, 'actionList': " + listed({walk(90), walk(270)}) +
                             ", 'actionLinkList': " + listed({actionLink(1, 2, when), actionLink(2, 1, when)}))},
                      mirrored, scale);
            const Object* guard = play.put(1, {160, 32});
            float left = 160, right = 160;
            for (int tick = 0; tick < 300; tick += scale) {
                play.ticks(scale);
                left = std::min(left, play.feetOf(guard).x);
                right = std::max(right, play.feetOf(guard).x);
            }
            EXPECT_LT(left, 80);
            EXPECT_GT(right, 270);
        });
    }
}

// Slopes and tiles leave just the room that the walker needs.
TEST(Walking, neverLeadsIntoAWallBesideASlope) {
    const struct {
        const char* name;
        float gravity;
        std::vector<std::string> rows;
        Vec2 slopes[3]; // from point to point
        Vec2 from;      // of an object of 32 × 48, which jumps as often as it can
        float way;
    } cases[] = {
        {"up a steep slope under a ceiling",
         0.5f,
         {"....####", "........", ".....###", ".....###", ".....###", "########"},
         {{128, 32}, {160, 128}, {256, 128}},
         {80, 32},
         1},
        {"in a shaft as wide as the walker, beside a slope's upper end",
         0.5f,
         {"#.........#", "#.........#", "#.........#", "###########"},
         {{64, 64}, {224, 32}, {320, 64}},
         {48, 32},
         1},
        {"in top view, against the end of a cut corner",
         0,
         {".....#", "....#.", "......"},
         {{160, 32}, {192, 64}, {192, 96}},
         {250, 40},
         -1},
    };
    for (const auto& [name, gravity, rows, slopes, from, way] : cases) {
        SCOPED_TRACE(name);
        inAllWays(
            [&, gravity = gravity, rows = rows, slopes = slopes, from = from, way = way](bool mirrored, int scale) {
                Play play(rows, {solid("'horizontalMove': 5, 'jumpInitialSpeed': 9, 'fallOnCollideWithWall': true")},
                          mirrored, scale,
                          slope(1, slopes[0], slopes[1], mirrored) + ", " + slope(2, slopes[1], slopes[2], mirrored));
                play.scene->getGravity()->setGravity({0, -gravity});
                Object* object = play.put(1, from);
                for (int tick = 0; tick < 100; tick += scale) {
                    const Vec2 last = play.feetOf(object);
                    play.walk(object, way);
                    if (object->getFloor()) object->setJumpActionFlag(true);
                    play.ticks(scale);
                    EXPECT_LT(play.feetOf(object).distance(last), 12 * scale) << tick;
                    std::vector<Box> areas;
                    std::vector<TileWall> walls;
                    object->getWallBoxes(areas);
                    play.layer()->getCollisionTileList(areas[0].grown(-1, -1), walls);
                    EXPECT_TRUE(walls.empty()) << tick;
                }
            });
    }
}

TEST(Walking, passesBesideASlopeInTopView) {
    inAllWays([](bool mirrored, int scale) {
        Play play(valley, {solid("'verticalMove': 3")}, mirrored, scale, slope(1, {352, 416}, {384, 448}, mirrored));
        play.scene->getGravity()->setGravity({});
        Object* object = play.put(1, {336, 300});
        for (float y = 300; y < 420; y += 3 * static_cast<float>(scale)) {
            EXPECT_NEAR(play.feetOf(object).y, y, 0.01);
            play.walk(object, 0, 1);
            play.ticks(scale);
        }
    });
}

// Two diagonal fences that lead away from one point to the same side.
TEST(Walking, endsAtATipOfTwoSlopesInTopView) {
    inAllWays([](bool mirrored, int scale) {
        for (const float y : {192, 200, 208}) { // the tip is level with the lower half, the middle and the upper half
            Play play(valley, {solid("'horizontalMove': 2")}, mirrored, scale,
                      slope(1, {256, 216}, {352, 256}, mirrored) + ", " + slope(2, {256, 216}, {352, 176}, mirrored));
            play.scene->getGravity()->setGravity({});
            Object* object = play.put(1, {200, y});
            for (int tick = 0; tick < 60; tick += scale) {
                play.walk(object, 1);
                play.ticks(scale);
                EXPECT_NEAR(play.feetOf(object).y, y, 0.01) << tick;
            }
            EXPECT_NEAR(play.feetOf(object).x, 240, 1.1);
        }
    });
}

TEST(Walking, endsInACornerOfTwoSlopesInTopView) {
    const Vec2 corner(300, 200);
    for (const float side : {1.0f, -1.0f}) { // the corner lies below or above
        for (const Vec2 end : {Vec2(400, 200 + side * 100), Vec2(400, 200 + side * 50)}) {
            inAllWays([&](bool mirrored, int scale) {
                Play play({}, {solid("'verticalMove': 3")}, mirrored, scale,
                          slope(1, {200, 200 + side * 100}, corner, mirrored) + ", " + slope(2, corner, end, mirrored));
                play.scene->getGravity()->setGravity({});
                Object* object = play.put(1, {300, side > 0 ? 290.0f : 62.0f});
                object->getObjectMovement()->setGravity({});
                Vec2 before;
                for (int tick = 0; tick < 80; tick += scale) {
                    play.walk(object, 0, -side);
                    play.ticks(scale);
                    const Vec2 feet = play.feetOf(object);
                    EXPECT_TRUE(tick < 60 || feet.distance(before) < 0.5) << tick;
                    before = feet;
                }
            });
        }
    }
}

TEST(Walking, leadsOnAlongASingleWallInTopView) {
    const struct {
        const char* name;
        std::vector<std::pair<Vec2, Vec2>> slopes;
        Vec2 way, from;
    } cases[] = {
        {"nearly upright", {{{337, 224}, {340, 160}}}, {1, 0.18f}, {280, 155}},
        {"bent away", {{{169, 272}, {265, 261}}, {{265, 261}, {340, 320}}}, {0.75f, 1}, {187, 191}},
        {"put into it", {{{200, 100}, {350, 250}}}, {1, -0.2f}, {275, 167}},
    };
    for (const auto& [name, slopes, way, from] : cases) {
        inAllWays([&](bool mirrored, int scale) {
            std::string parts;
            for (int i = 0; i < static_cast<int>(slopes.size()); ++i) {
                parts += (i > 0 ? ", " : "") + slope(i + 1, slopes[i].first, slopes[i].second, mirrored);
            }
            Play play({}, {solid("'horizontalMove': 4, 'verticalMove': 4")}, mirrored, scale, parts);
            play.scene->getGravity()->setGravity({});
            Object* object = play.put(1, from);
            object->getObjectMovement()->setGravity({});
            Vec2 before;
            for (int tick = 0; tick < 90; tick += scale) {
                if (tick == 60) before = play.feetOf(object);
                play.walk(object, way.x, way.y);
                play.ticks(scale);
            }
            EXPECT_GT(play.feetOf(object).distance(before), 5) << name;
        });
    }
}

TEST(Walking, leadsDiagonallyPastTheLowEndOfASlopeInTopView) {
    inAllWays([](bool mirrored, int scale) {
        Play play({".....#", "......#", "......#"}, {solid("'horizontalMove': 2, 'verticalMove': 2")}, mirrored, scale,
                  slope(1, {192, 96}, {224, 64}, mirrored));
        play.scene->getGravity()->setGravity({});
        Object* object = play.put(1, {303, 126});
        for (int tick = 0; tick < 50; tick += scale) {
            play.walk(object, -1, -1);
            play.ticks(scale);
        }
        EXPECT_NEAR(play.feetOf(object).x, 240, 0.2);
        EXPECT_NEAR(play.feetOf(object).y, 26, 4);
    });
}

// The walker is a unit before the passage at the end of one frame, and would be a unit past it at the end of the next.
TEST(Walking, leadsDiagonallyIntoAPassageAsWideAsTheWalker) {
    const std::vector<std::string> passage = {"####.####", ".........", ".........", ".........", "........."};
    inAllWays([&](bool mirrored, int scale) {
        Play play(passage, {solid("'horizontalMove': 2, 'verticalMove': 2")}, mirrored, scale);
        play.scene->getGravity()->setGravity({});
        Object* object = play.put(1, {61, 20});
        for (int tick = 0; tick < 120; tick += scale) {
            play.walk(object, 1, 1);
            play.ticks(scale);
        }
        EXPECT_GT(play.feetOf(object).y, 150);
    });
}

TEST(Belts, carryAcceleratingWalkersAtTheBeltsSpeed) {
    const std::string accelerates =
        "'normalAccelMove': true, 'horizontalAccel': 0.2, 'horizontalMaxMove': 3, 'horizontalDecel': 0.3";
    inAllWays([&](bool mirrored, int scale) {
        const std::string belt =
            "'tileData': {'4': {'tileGroup': 0, 'conditionType': 0, 'objectGroupBit': 7, 'moveXFlag': "
            "true, 'moveX': " +
            std::string(mirrored ? "-1" : "1") + "}}";
        Play play({"#..................#", "#xxxxxxxxxxxxxxxxxx#"}, {solid(accelerates)}, mirrored, scale, "", belt);
        Object* object = play.put(1, {100, 32});
        const auto speedOf = [&](float way) {
            for (int tick = 0; tick < 40; tick += scale) {
                play.walk(object, way);
                object->setInputDirectionId(way != 0 ? 6 : -1);
                play.ticks(scale);
            }
            const float x = play.feetOf(object).x;
            play.walk(object, way);
            play.ticks(2);
            return (play.feetOf(object).x - x) / 2;
        };
        EXPECT_NEAR(speedOf(0), 1, 0.01);
        EXPECT_NEAR(speedOf(1), 4, 0.01);
        EXPECT_NEAR(speedOf(-1), -2, 0.01);
        play.walk(object, 1);
        play.ticks(300);
        EXPECT_NEAR(play.feetOf(object).x, 592, 0.01);
        EXPECT_NEAR(speedOf(-1), -2, 0.01) << "away from the wall that it leads to";
    });
}

// The walker's direction is set once, and the walker is slower than the belt at first.
TEST(Belts, letWalkersLeaveTheWallThatTheyLeadTo) {
    inAllWays([&](bool mirrored, int scale) {
        const std::string belt = "'tileData': {'4': {'tileGroup': 0, 'conditionType': 0, 'objectGroupBit': 7,"
                                 "'moveXFlag': true, 'moveX': " +
                                 std::string(mirrored ? "-1" : "1") + "}}";
        Play play({"#..................#", "#xxxxxxxxxxxxxxxxxx#"},
                  {solid("'group': 1, 'normalAccelMove': true, 'horizontalAccel': 0.2, 'horizontalMaxMove': 3")},
                  mirrored, scale, "", belt);
        Object* object = play.put(1, {500, 32});
        play.walk(object, 1);
        play.ticks(60);
        EXPECT_NEAR(play.feetOf(object).x, 592, 0.01);
        EXPECT_EQ(object->getObjectMovement()->getDirection(), Vec2());
        play.walk(object, -1);
        play.ticks(120);
        EXPECT_LT(play.feetOf(object).x, 450);
    });
}

// The wall stops the walker only in the first of two passes and isn't noted. A walker that lost its direction there
// would never turn round.
TEST(Walking, goesOnPastAWallThatEndsWithinAFrame) {
    for (const bool mirrored : {false, true}) {
        const Room room({".....#....", "..........", "..........", ".........."}, {solid()}, mirrored);
        Object* object = room.put(1, {208, 60}); // its upper 12 units are beside the wall
        object->getObjectMovement()->setDirection({mirrored ? 1.0f : -1.0f, 0});
        room.go(object, {-8, -40}, 2);
        EXPECT_NEAR(room.feetOf(object).x, 204, 0.01);
        EXPECT_NE(object->getObjectMovement()->getDirection().x, 0);
    }
}

TEST(Walking, leavesAWallBesideASlopeAtOnce) {
    const std::string accelerates =
        "'normalAccelMove': true, 'horizontalAccel': 0.2, 'horizontalMaxMove': 6, 'horizontalDecel': 0.3";
    inAllWays([&](bool mirrored, int scale) {
        Play play(valley, {solid(accelerates)}, mirrored, scale, slope(1, {384, 80}, {224, 32}, mirrored));
        Object* object = play.put(1, {300, 100});
        const auto walk = [&](float way, int ticks) {
            for (int tick = 0; tick < ticks; tick += scale) {
                play.walk(object, way);
                object->setInputDirectionId(way > 0 ? 6 : 4);
                play.ticks(scale);
            }
        };
        walk(1, 100);
        EXPECT_NEAR(play.feetOf(object).x, 368, 0.01);
        walk(-1, 10);
        EXPECT_LT(play.feetOf(object).x, 361);
    });
}

// The walker turns with a new action, which may shift its feet by a rounding. On these slopes it does.
TEST(Walking, turnsOnASlopeWithoutLeavingIt) {
    const auto then = [](int from, int to) {
        return actionLink(from, to, "'linkConditionList': " + listed({condition(16, "waitTime", "'time': 0.4")}));
    };
    const std::string inTurns = "'horizontalMove': 2.5, 'actionList': " + listed({action(), action()}) +
                                ", 'actionLinkList': " + listed({then(1, 2), then(2, 1)});
    for (const float top : {169.0f, 228.0f}) {
        inAllWays([&](bool mirrored, int scale) {
            Play play(valley, {solid(inTurns)}, mirrored, scale, slope(1, {64, 32}, {256, top}, mirrored));
            Object* object = play.put(1, {120, 80});
            for (int tick = 0; tick < 200; tick += scale) {
                play.walk(object, object->getCurrentObjectAction()->getId() == 1 ? 1 : -1);
                play.ticks(scale);
                const Vec2 feet = play.feetOf(object);
                const float ground = 32 + (feet.x + 16 - 64) * (top - 32) / 192;
                EXPECT_NEAR(feet.y, tick > 30 ? ground : feet.y, 0.2) << tick;
            }
        });
    }
}

TEST(Walking, staysOnASlopeWhenItsPlaceIsRoundedUp) { // as low down in high scenes
    for (const int passes : {1, 2}) {
        SCOPED_TRACE(passes);
        const Room room(valley, {solid()}, false, slope(1, {64, 32}, {256, 96}, false));
        Object* object = room.put(1, {160, 80});
        for (int frame = 0; frame < 4; ++frame) room.go(object, {0, -6}, passes);
        const float height = room.feetOf(object).y;
        room.go(object, {-3, 0.0001f}, passes);
        EXPECT_NEAR(room.feetOf(object).y, height - 1, 0.06);
    }
}

TEST(Walking, leavesASlopeAtOnceInTopView) {
    inAllWays([](bool mirrored, int scale) {
        Play play(
            {".....#", "......", "......"},
            {solid("'normalAccelMove': true, 'horizontalAccel': 0.2, 'horizontalMaxMove': 6, 'horizontalDecel': 0.3,"
                   "'verticalAccel': 0.2, 'verticalMaxMove': 6, 'verticalDecel': 0.3")},
            mirrored, scale, slope(1, {64, 160}, {160, 64}, mirrored));
        play.scene->getGravity()->setGravity({});
        Object* object = play.put(1, {60, 10});
        const auto walk = [&](Vec2 way, int ticks) {
            for (int tick = 0; tick < ticks; tick += scale) {
                play.walk(object, way.x, way.y);
                object->setInputDirectionId(6);
                play.ticks(scale);
            }
        };
        walk({1, 1}, 100);
        const float y = play.feetOf(object).y;
        walk({0, -1}, 10);
        EXPECT_LT(play.feetOf(object).y, y - 5);
    });
}

// The walker is slow: in a frame it gets over the tile by less than the tile needs to carry it.
TEST(Walking, leadsFromASteepSlopeOntoATileAtItsFeet) {
    inAllWays([](bool mirrored, int scale) {
        const std::vector<std::string> rows = {"#####....", "#####....", "#########"};
        Play play(rows, {solid("'horizontalMove': 2")}, mirrored, scale, slope(1, {176, 32}, {208, 160}, mirrored));
        Object* object = play.put(1, {184, 130});
        for (int tick = 0; tick < 100; tick += scale) {
            play.walk(object, -1);
            play.ticks(scale);
        }
        EXPECT_LT(play.feetOf(object).x, 130);
    });
}

// The edge between two tiles of the wall lies at the height of the feet.
TEST(Walking, staysOnASlopeAtTheWallAtItsFoot) {
    inAllWays([](bool mirrored, int scale) {
        Play play({"....#", "....#", "....#", "#####"}, {solid("'horizontalMove': 3")}, mirrored, scale,
                  slope(1, {32, 128}, {128, 32}, mirrored));
        Object* object = play.put(1, {60, 128});
        for (int tick = 0; tick < 80; tick += scale) {
            play.walk(object, 1);
            play.ticks(scale);
            EXPECT_TRUE(object->getFloor() || tick < 40) << tick;
        }
        EXPECT_NEAR(play.feetOf(object).x, 112, 0.01);
    });
}

// An object is buried when its shape has changed, or when a door has closed on it.
TEST(Burial, endsOnTheShortestWayWithRoom) {
    const std::vector<std::string> rows = {"....#####", ".........", "######---", "#########"};
    const struct {
        const char* name;
        float width, gravity;
        Vec2 from, to;
    } cases[] = {
        {"turns beside a corner", 32, 0, {112.8f, 118}, {112, 118}},
        {"is thin, with its feet in a corner", 16, 0, {124, 112}, {120, 112}},
        {"stands up with half its width under an edge", 32, 0.5f, {128.5f, 64}, {112, 64}},
        {"drops through a one-way floor, with its head in the ceiling", 32, 0.5f, {240, 54}, {240, 32}},
    };
    for (const auto& [name, width, gravity, from, to] : cases) {
        inAllWays([&, width = width, gravity = gravity, from = from, to = to](bool mirrored, int scale) {
            Play play(rows, {solid()}, mirrored, scale, "", "'tileData': {}", shapes({{width, 48}}));
            play.scene->getGravity()->setGravity({0, -gravity});
            const Object* object = play.put(1, from);
            play.ticks(20);
            for (int tick = 0; tick < 10; tick += scale) {
                play.ticks(scale);
                EXPECT_NEAR(play.feetOf(object).x, to.x, 0.5) << name << tick;
                EXPECT_NEAR(play.feetOf(object).y, to.y, 0.01) << name << tick;
            }
        });
    }
}

TEST(Burial, endsOnTopOfTwoPostsWhenAFallerSpreadsItsWingsBetweenThem) {
    inAllWays([](bool mirrored, int scale) {
        const std::string actions = listed({action(), action("'animMotionId': 2")});
        Play play({"...#.#...", "#########"}, {solid("'actionList': " + actions)}, mirrored, scale, "",
                  "'tileData': {}", shapes({{32, 24}, {64, 24}}));
        Object* object = play.put(1, {144, 39}); // below the posts' tops
        play.ticks(2);
        object->setup(2, 6, -1, false);
        play.ticks(10);
        EXPECT_NEAR(play.feetOf(object).y, 64, 0.01);
    });
}

TEST(Slopes, mayBeTooLongForThePhysicsWorld) { // in damaged games
    for (const char* end : {"'startX': -1e30", "'endY': 1e300"}) {
        Play play({"############"}, {solid("'horizontalMove': 2")}, false, 1,
                  slope(1, {100, 32}, {200, 60}, false, end));
        Object* object = play.put(1, {100, 32});
        play.walk(object, 1);
        play.ticks(10);
        EXPECT_TRUE(std::isfinite(play.feetOf(object).x)) << end;
    }
}

// The frames of a game at speed 0 have no time, nor have the first ones after a load.
TEST(Slopes, letNothingSlipWhileTimeStandsStill) {
    Room room(valley, {solid("'slipOnSlope': true")}, false, slope(1, {128, 96}, {256, 32}, false));
    room.scene->getGravity()->setGravity({0, -0.35f});
    const Object* object = room.put(1, {170, 96});
    room.frames(20); // the object has landed and slips
    const Vec2 place = room.feetOf(object);
    room.frames(20, 0);
    EXPECT_EQ(room.feetOf(object), place);
    room.frames(5);
    EXPECT_GT(room.feetOf(object).x, place.x + 1);
}

TEST(Walking, fallsFromASlopeThatEndsAboveTheFloor) {
    for (const bool mirrored : {false, true}) {
        for (const int above : {0, 3}) {
            const float end = 32 + static_cast<float>(above);
            Room room(valley, {solid("'horizontalMove': 3")}, mirrored, slope(1, {128, 96}, {192, end}, mirrored));
            room.scene->getGravity()->setGravity({0, -0.35f});
            Object* object = room.put(1, {150, 96});
            room.frames(20); // the object lands
            object->getObjectMovement()->setDirection({mirrored ? -1.0f : 1.0f, 0});
            int framesInTheAir = 0;
            for (int frame = 0; frame < 50; ++frame) {
                room.frames(1);
                framesInTheAir += !object->getFloor();
            }
            EXPECT_EQ(framesInTheAir > 0, above > 0) << labelOf(std::to_string(above).c_str(), mirrored, 1);
            EXPECT_EQ(room.feetOf(object).y, 32);
        }
    }
}

// Both hills can be passed from below.
TEST(Walking, leadsFromUnderOneHillUpTheNext) {
    inAllWays([](bool mirrored, int scale) {
        const std::string passable = "'passableFromLower': true";
        Play play(valley, {solid("'horizontalMove': 3")}, mirrored, scale,
                  slope(1, {60, 128}, {220, 32}, mirrored, passable) + ", " +
                      slope(2, {220, 32}, {380, 128}, mirrored, passable));
        Object* object = play.put(1, {40, 32});
        play.walk(object, 1);
        play.ticks(90);
        EXPECT_GT(play.feetOf(object).y, 80);
    });
}

// The post stands on one foot. Its lower edge presses down a walker that comes up to it, and the slope lifts the
// walker.
TEST(Walking, endsAtAPostOnASteepSlope) {
    inAllWays([](bool mirrored, int scale) {
        for (const char* speed : {"2", "3", "5"}) {
            Play play({"############"},
                      {solid(std::string("'horizontalMove': ") + speed), solid("'pushedbackByObject': false")},
                      mirrored, scale, slope(1, {100, 32}, {260, 272}, mirrored), "'tileData': {}", shapes({{32, 32}}));
            Object *walker = play.put(1, {60, 32}), *post = play.put(2, {170, 170});
            play.ticks(20);
            play.walk(walker, 1);
            play.ticks(160);
            EXPECT_LT(play.feetOf(walker).y + 32, play.feetOf(post).y + 4) << speed;
            EXPECT_GT(play.feetOf(walker).x, 120) << speed;
        }
    });
}

// The slopes hang lower than the walker is high, and let objects through from below.
TEST(Ceilings, leaveWalkersUnderAValleyOnTheFloor) {
    inAllWays([](bool mirrored, int scale) {
        for (const float lowest : {64.0f, 72.0f}) {
            for (const float speed : {2.0f, 4.0f}) {
                const std::string passable = "'passableFromLower': true";
                Play play(valley, {solid("'horizontalMove': " + std::to_string(speed))}, mirrored, scale,
                          slope(1, {136, lowest + 64}, {200, lowest}, mirrored, passable) + ", " +
                              slope(2, {200, lowest}, {264, lowest + 64}, mirrored, passable));
                Object* object = play.put(1, {100, 32});
                play.ticks(10);
                play.walk(object, 1);
                for (int tick = 0; tick < 100; tick += scale) {
                    play.ticks(scale);
                    ASSERT_NEAR(play.feetOf(object).y, 32, 0.01) << lowest << " " << speed << " " << tick;
                }
                EXPECT_GT(play.feetOf(object).x, 290);
            }
        }
    });
}

// The walker is 48 high.
TEST(Ceilings, letThroughWalkersThatHardlyTouchThem) {
    for (const bool mirrored : {false, true}) {
        for (const float room : {48.0f, 47.0f}) {
            const Room hall(valley, {solid()}, mirrored, slope(1, {150, 32 + room}, {250, 32 + room}, mirrored));
            Object* object = hall.put(1, {100, 32});
            for (int frame = 0; frame < 50; ++frame) hall.go(object, {4, 0});
            EXPECT_NEAR(hall.feetOf(object).x, room < 48 ? 133.9 : 300, 0.01) << room << mirrored;
            EXPECT_NEAR(hall.feetOf(object).y, 32, 0.01) << room << mirrored;
        }
    }
}

TEST(Ceilings, holdJumpersThatPressAgainstTheWallUnderThem) {
    inAllWays([](bool mirrored, int scale) {
        for (const int speed : {8, 9, 10, 11}) {
            Play play({"...#....", "........", "........", "########"},
                      {solid("'horizontalMove': 5, 'jumpInitialSpeed': " + std::to_string(speed))}, mirrored, scale,
                      slope(1, {128, 128}, {192, 64}, mirrored), "'tileData': {}", shapes({{12, 40}}));
            Object* object = play.put(1, {150, 32});
            play.walk(object, -1);
            object->setJumpActionFlag(true);
            float fall = 0;
            for (int tick = 0; tick < 50; tick += scale) {
                const float before = play.feetOf(object).y;
                play.walk(object, -1);
                play.ticks(scale);
                const float way = before - play.feetOf(object).y;
                EXPECT_LT(way, std::max(fall, 0.0f) + 5) << speed << " after " << tick;
                fall = way;
            }
        }
    });
}

TEST(Ceilings, leadUpAlongThemWithoutALeap) {
    const std::vector<std::string> shaft(9, "........#");
    for (const bool mirrored : {false, true}) {
        for (const bool hasWall : {false, true}) {
            const std::string ceiling = slope(1, {50, 100}, {350, 250}, mirrored);
            const Room room(hasWall ? shaft : std::vector<std::string>{}, {solid()}, mirrored, ceiling);
            Object* object = room.put(1, {238, 130});
            for (int frame = 0; frame < 10; ++frame) {
                const Vec2 before = room.feetOf(object);
                room.go(object, {0, 5});
                const Vec2 feet = room.feetOf(object);
                const std::string label = labelOf(std::to_string(frame).c_str(), mirrored, 1);
                EXPECT_LE(feet.distance(before), 5.01f) << label;
                EXPECT_GE(feet.y, before.y - 0.01f) << label;
                EXPECT_LE(feet.y + 48, 100 + (feet.x - 16 - 50) / 2) << label;
            }
            EXPECT_EQ(room.feetOf(object).x > 270, !hasWall) << mirrored;
        }
    }
}

// After a load or on a later visit, an object that was on its way through a slope goes on.
TEST(Slopes, takeObjectsHalfThroughForPassingOnes) {
    const struct {
        const char* name;
        Vec2 corner;
        bool passes;
    } cases[] = {
        {"half through", {180, 110}, true}, {"beside the high end", {200, 110}, false}, {"on top", {150, 150}, false}};
    for (const bool mirrored : {false, true}) {
        const Room room({}, {solid()}, mirrored,
                        slope(1, {100, 100}, {200, 150}, mirrored, "'passableFromLower': true"));
        const auto* hill = static_cast<norv::Slope*>(room.layer()->getSlopeList()->getObjectAtIndex(0));
        for (const auto& [name, corner, passes] : cases) {
            const float left = mirrored ? 640 - corner.x - 32 : corner.x;
            EXPECT_EQ(hill->isPassedBy({left, corner.y, 32, 48}), passes) << labelOf(name, mirrored, 1);
        }
    }
}

TEST(Ceilings, leadOutWalkersThatAreStuckInThemWithoutALeap) {
    inAllWays([](bool mirrored, int scale) {
        const std::string slopes = // closer together toward their upper ends
            slope(1, {96, 32}, {192, 96}, mirrored) + ", " + slope(2, {128, 128}, {192, 160}, mirrored);
        Play play({"####################"}, {solid("'horizontalMove': 3")}, mirrored, scale, slopes, "'tileData': {}",
                  shapes({{32, 64}}));
        Object* object = play.put(1, {60, 34});
        play.walk(object, 1);
        for (int tick = 0; tick < 100; tick += scale) {
            const float before = play.feetOf(object).x;
            play.ticks(scale);
            EXPECT_LE(play.feetOf(object).x - before, 3.1f * static_cast<float>(scale)) << tick;
        }
    });
}

TEST(Ceilings, makeRoomAtOnceForAnObjectThatStandsUpUnderThem) {
    inAllWays([](bool mirrored, int scale) {
        const std::string actions = listed({action(), action("'animMotionId': 2")});
        Play play({"####################"}, {solid("'actionList': " + actions)}, mirrored, scale,
                  slope(1, {160, 80}, {320, 160}, mirrored), "'tileData': {}", shapes({{32, 24}, {32, 64}}));
        Object* object = play.put(1, {190, 32});
        play.ticks(2);
        object->setup(2, 6, -1, false);
        play.ticks(2);
        EXPECT_NEAR(play.feetOf(object).x, 208, 0.2); // there the slope is as high as the object
    });
}
