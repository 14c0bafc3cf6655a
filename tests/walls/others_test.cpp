#include "action/Conditions.h"
#include "data/SwitchVariableAssignData.h"
#include "walls/Room.h"

#include <cmath>
#include <ctime>
#include <gmock/gmock.h>
#include <gtest/gtest.h>
#include <numeric>
#include <random>

using namespace cocos2d;
using namespace norv;
using testing::ElementsAre;

namespace {

const std::vector<std::string> hall = {"............#", "............#", "#############"};
const std::string unmoved = solid("'pushedbackByObject': false");

// Some objects that go their ways for some frames, in this order.
struct Meeting {
    struct Member {
        int definition; // 1 can be pushed, 2 can't
        Vec2 from, way, to;
        int sides; // touched by other objects at the end
    };
    const char* name;
    int frames;
    std::vector<Member> members;
};

const Meeting meetings[] = {
    {"pushes", 5, {{1, {100, 32}, {4, 0}, {120, 32}, 4}, {1, {140, 32}, {}, {152, 32}, 2}}},
    {"pushes as far as a wall", 8, {{1, {320, 32}, {4, 0}, {336, 32}, 4}, {1, {360, 32}, {}, {368, 32}, 2}}},
    {"stops", 5, {{1, {100, 32}, {4, 0}, {108, 32}, 4}, {2, {140, 32}, {}, {140, 32}, 2}}},
    {"sweeps away", 5, {{2, {140, 32}, {-4, 0}, {120, 32}, 2}, {1, {100, 32}, {}, {88, 32}, 4}}},
    {"pushes a row",
     5,
     {{1, {100, 32}, {4, 0}, {120, 32}, 4}, {1, {134, 32}, {}, {152, 32}, 6}, {1, {170, 32}, {}, {184, 32}, 2}}},
    {"pushes a row as far as its end lets it",
     5,
     {{1, {100, 32}, {4, 0}, {106, 32}, 4}, {1, {134, 32}, {}, {138, 32}, 6}, {2, {170, 32}, {}, {170, 32}, 2}}},
    {"meets its like", 5, {{1, {100, 32}, {4, 0}, {104, 32}, 4}, {1, {140, 32}, {-4, 0}, {136, 32}, 2}}},
    {"pushes on a slower one", 5, {{1, {100, 32}, {4, 0}, {110, 32}, 4}, {1, {132, 32}, {-2, 0}, {142, 32}, 2}}},
    {"pushes on a slower one from an odd place",
     5,
     {{1, {100.3f, 32}, {12, 0}, {130.3f, 32}, 4}, {1, {132.3f, 32}, {-6, 0}, {162.3f, 32}, 2}}},
    {"is held up by a slower one that moves first",
     5,
     {{1, {132, 32}, {-2, 0}, {142, 32}, 2}, {1, {100, 32}, {4, 0}, {110, 32}, 4}}},
    {"follows at the same speed", 5, {{1, {100, 32}, {4, 0}, {120, 32}, 4}, {1, {132, 32}, {4, 0}, {152, 32}, 2}}},
    {"gets away from a slower one", 5, {{1, {132, 32}, {4, 0}, {152, 32}, 0}, {1, {100, 32}, {3, 0}, {115, 32}, 0}}},
    {"gets away from a slower one that can't be pushed",
     5,
     {{1, {132, 32}, {4, 0}, {152, 32}, 0}, {2, {100, 32}, {3, 0}, {115, 32}, 0}}},
    {"presses down a slower one",
     1,
     {{1, {100, 100}, {-1, -2}, {99, 72}, 0}, {1, {122, 150}, {0, -30}, {122, 120}, 8}}},
    {"presses against the lower of two",
     5,
     {{2, {140, 80}, {}, {140, 80}, 8}, {2, {140, 32}, {}, {140, 32}, 3}, {1, {100, 32}, {4, 0}, {108, 32}, 4}}},
    {"follows one to a wall", 12, {{1, {300, 32}, {4, 0}, {336, 32}, 4}, {1, {332, 32}, {4, 0}, {368, 32}, 2}}},
    {"follows one to an object that stops it",
     5,
     {{1, {100, 32}, {4, 0}, {108, 32}, 4}, {1, {132, 32}, {4, 0}, {140, 32}, 6}, {2, {172, 32}, {}, {172, 32}, 2}}},
    {"pushes another to one that walks against a wall",
     9,
     {{1, {280, 32}, {6, 0}, {304, 32}, 4}, {1, {368, 32}, {6, 0}, {368, 32}, 2}, {1, {312, 32}, {}, {336, 32}, 6}}},
    {"carries one to an object that stops it",
     5,
     {{2, {140, 80}, {}, {140, 80}, 10}, {1, {100, 80}, {}, {108, 80}, 12}, {1, {100, 32}, {4, 0}, {120, 32}, 1}}},
    {"is put half into a wall and one that can't be pushed",
     1,
     {{2, {368, 32}, {}, {368, 32}, 1}, {1, {372, 72}, {}, {368, 80}, 8}}},
    {"lifts two, of which a ceiling holds up one",
     5,
     {{2, {100, 32}, {0, 3}, {100, 32}, 1},
      {1, {84, 80}, {0, -1}, {84, 80}, 9},
      {1, {117, 80}, {0, -1}, {117, 80}, 8},
      {2, {60, 128}, {}, {60, 128}, 8}}},
    {"lands on one", 5, {{1, {100, 90}, {0, -4}, {100, 80}, 8}, {1, {110, 32}, {}, {110, 32}, 1}}},
};

} // namespace

TEST(ObjectWalls, stopAndPushOthers) {
    for (const Meeting& meeting : meetings) {
        for (const bool mirrored : {false, true}) {
            for (const int passes : {1, 2}) {
                const Room room(hall, {solid(), unmoved}, mirrored);
                std::vector<Object*> objects;
                for (const auto& member : meeting.members) objects.push_back(room.put(member.definition, member.from));
                for (int frame = 0; frame < meeting.frames; ++frame)
                    room.go(
                        objects, [&](int i) { return meeting.members[i].way; }, passes);
                for (size_t i = 0; i < objects.size(); ++i) {
                    const std::string label = labelOf(meeting.name, mirrored, passes) + ", " + std::to_string(i);
                    EXPECT_NEAR(room.feetOf(objects[i]).x, meeting.members[i].to.x, 0.01) << label;
                    EXPECT_NEAR(room.feetOf(objects[i]).y, meeting.members[i].to.y, 0.01) << label;
                    EXPECT_EQ(room.see(objects[i]->getObjectWallBit()), meeting.members[i].sides) << label;
                }
            }
        }
    }
}

// A row that is pressed together goes with the difference of the longest ways to both sides.
TEST(ObjectWalls, pressAgainstOthersWhicheverMovesFirst) {
    const struct {
        std::vector<float> ways;
        float gone;
    } rows[] = {{{2, -1}, 1}, {{2, 0, -2}, 0}, {{2, 2, -2}, 0}, {{3, 2, -2}, 1}, {{4, 0, -2, -2}, 2}};
    for (const auto& [ways, gone] : rows) {
        std::vector<int> order(ways.size());
        std::iota(order.begin(), order.end(), 0);
        do {
            for (const bool mirrored : {false, true}) {
                for (const int passes : {1, 2}) {
                    const Room room(hall, {solid()}, mirrored);
                    std::vector<Object*> objects;
                    for (const int place : order) objects.push_back(room.put(1, {120 + 32.0f * place, 32}));
                    const auto wayOf = [&](int i) { return Vec2(ways[order[i]] * passes, 0); };
                    for (int frame = 0; frame < 4; ++frame) room.go(objects, wayOf, passes);
                    for (size_t i = 0; i < order.size(); ++i) {
                        const float to = 120 + 32.0f * order[i] + gone * 4 * passes;
                        EXPECT_NEAR(room.feetOf(objects[i]).x, to, 0.01)
                            << testing::PrintToString(ways) << " in the order " << testing::PrintToString(order)
                            << labelOf("", mirrored, passes);
                    }
                }
            }
        } while (std::next_permutation(order.begin(), order.end()));
    }
}

TEST(ObjectWalls, carryObjectsThatStandOnThem) {
    for (const bool mirrored : {false, true}) {
        for (const int passes : {1, 2}) {
            const Room room(hall, {solid(), unmoved}, mirrored);
            Object *lift = room.put(2, {120, 32}), *rider = room.put(1, {110, 80});
            Vec2 expected(110, 80);
            for (const Vec2 way :
                 {Vec2(), Vec2(3, 0), Vec2(0, 3), Vec2(-2, -2.5f), Vec2(0, 2), Vec2(0, 0.4f), Vec2(1.5f, -2)}) {
                for (int frame = 0; frame < 4; ++frame) {
                    room.go(
                        {lift, rider}, [&](int i) { return i == 0 ? way : Vec2(); }, passes);
                    expected += way;
                    const std::string label = labelOf(testing::PrintToString(way.x).c_str(), mirrored, passes);
                    EXPECT_NEAR(room.feetOf(rider).x, expected.x, 1) << label; // riders keep whole units of distance
                    EXPECT_NEAR(room.feetOf(rider).y, expected.y, 0.01) << label;
                }
            }
            EXPECT_THAT(lift->getObjectMovement()->getObjectMoveLiftList(), ElementsAre(rider));
        }
    }
}

TEST(ObjectWalls, carryRidersFromTheirFirstFrameOn) {
    for (const Vec2 way : {Vec2(1, 0), Vec2(0, -1)}) {
        inAllWays([&](bool mirrored, int scale) {
            Play play({}, {solid(), with("'gravity': 0, 'horizontalMove': 3, 'verticalMove': 3", unmoved)}, mirrored,
                      scale);
            Object *lift = play.create(2, {320, 280}), *rider = play.create(1, {320, 232});
            for (int frame = 0; frame < 10; ++frame) {
                play.walk(lift, way.x, way.y);
                play.frames(1, static_cast<float>(scale) / 60);
                EXPECT_EQ(rider->getPosition(), lift->getPosition() - Vec2(0, 48)) << frame;
            }
            EXPECT_NE(lift->getPosition(), Vec2(320, 280));
        });
    }
}

TEST(ObjectWalls, keepRidersThatLandOnThemOnTheirWayDown) {
    inAllWays([](bool mirrored, int scale) {
        for (const bool isFirst : {false, true}) {
            Play play({}, {solid("'gravity': 200"), solid("'gravity': 0, 'verticalMove': 4")}, mirrored, scale);
            Object* lift = isFirst ? play.put(2, {320, 380}) : nullptr;
            Object* rider = play.put(1, {320, 448});
            if (!isFirst) lift = play.put(2, {320, 380});
            play.walk(lift, 0, -1);
            while (!rider->getFloorObject()) play.ticks(scale);
            for (int tick = 0; tick < 30; tick += scale) {
                play.ticks(scale);
                EXPECT_NEAR(play.feetOf(rider).y, play.feetOf(lift).y + 48, 0.01) << tick << isFirst;
            }
        }
    });
}

// The sum takes effect after the walls of its frame, so the rider comes after by one frame. It may begin another action
// meanwhile.
TEST(ObjectWalls, carryRidersWhenASumIsAddedToTheirPlace) {
    for (const Vec2 way : {Vec2(2, 0), Vec2(-5, 0), Vec2(0, 2), Vec2(0, -3)}) {
        inAllWays([&](bool mirrored, int scale) {
            Play play({}, {solid("'actionList': " + listed({action(), action()})), with("'gravity': 0", unmoved)},
                      mirrored, scale);
            Object *lift = play.put(2, {300, 200}), *rider = play.put(1, {290, 248});
            play.ticks(10);
            for (int frame = 1; frame < 30; ++frame) {
                const Vec2 before = play.feetOf(lift);
                if (frame == 15) rider->playAction(2, -1, -1);
                for (const int id : {data::ObjectVariableX, data::ObjectVariableY}) {
                    data::PlayVariableData* place = lift->getPlayObjectData()->getVariableData(id);
                    const float sum = id == data::ObjectVariableY ? -way.y : mirrored ? -way.x : way.x;
                    place->setAssigned(data::SwitchVariableAssignData::Add, place->getValue() + sum);
                }
                play.ticks(scale);
                EXPECT_EQ(play.feetOf(rider), before + Vec2(-10, 48)) << frame;
                EXPECT_TRUE(rider->getFloorObject()) << frame;
            }
        });
    }
}

// A floor button comes up again when nothing stands on it.
TEST(ObjectWalls, keepRidersWhenANewPictureIsLower) {
    const auto motion = [](const char* size) {
        return boxMotion("'directionList': " +
                         listed({boxDirection("'imageWidth': 32, 'imageHeight': 12, 'timelineInfoList': " +
                                              listed({area(0, key(0, size))}))}));
    };
    const std::string button =
        "'animationList': " +
        listed(
            {boxAnimation(), boxAnimation("'motionList': " + listed({motion("0, 0, 32, 12"), motion("0, 6, 32, 6")}))});
    const std::string any = "'wallBit': 1, 'objectType': 0, 'objectTypeByType': 0, 'objectGroup': -1";
    const auto when = [](const std::string& condition) {
        return "'changeConditionType': 0, 'linkConditionList': " + listed({condition});
    };
    const std::string links = "'animationId': 2, 'actionList': " + listed({action(), action("'animMotionId': 2")}) +
                              ", 'actionLinkList': " +
                              listed({actionLink(1, 2, when(condition(4, "objectWallTouched", any))),
                                      actionLink(2, 1, when(condition(23, "noObjectWallTouched", any)))});
    for (const float height : {50.0f, 90.0f, 137.0f}) {
        inAllWays([&](bool mirrored, int scale) {
            Play play(hall, {solid(), with(links, unmoved)}, mirrored, scale, "", "'tileData': {}", button);
            const Object *rider = play.put(1, {200, height}), *plate = play.put(2, {200, 32});
            while (!rider->getFloor()) play.ticks(scale);
            for (int frame = 0; frame < 10; ++frame) {
                play.ticks(scale);
                EXPECT_EQ(plate->getCurrentObjectAction()->getId(), 2) << frame;
                EXPECT_TRUE(rider->getFloor()) << frame;
                EXPECT_NEAR(play.feetOf(rider).y, 38, 0.01) << frame;
            }
        });
    }
}

TEST(ObjectWalls, carryOthersThroughSlopesThatTheyPassWhenEmpty) {
    const std::string lift = with("'group': 1, 'gravity': 0, 'collideWithTileGroupBit': 0, 'verticalMove': 2", unmoved);
    inAllWays([&](bool mirrored, int scale) {
        for (const bool isOpen : {false, true}) {
            Play play(hall, {lift, solid("'gravity': 100")}, mirrored, scale,
                      slope(1, {80, 140}, {110, 108}, mirrored, isOpen ? "'passableFromLower': true" : ""));
            Object *carrier = play.put(1, {120, 40}), *rider = play.put(2, {130, 88});
            for (int tick = 0; tick < 60; tick += scale) {
                play.walk(carrier, 0, 1);
                play.ticks(scale);
                EXPECT_NEAR(play.feetOf(carrier).x, 120, 0.01) << tick;
            }
            EXPECT_NEAR(play.feetOf(carrier).y, 40 + 2 * 60, 4);
            EXPECT_NEAR(play.feetOf(rider).y, play.feetOf(carrier).y + 48, 0.01);
        }
    });
}

TEST(ObjectWalls, meetFlyersInsideAHillThatTheseFlyThrough) {
    const std::string flyer = solid("'group': 1, 'gravity': 0, 'collideWithTileGroupBit': 0, 'horizontalMove': 2");
    inAllWays([&](bool mirrored, int scale) {
        for (const bool isPushed : {false, true}) {
            Play play(hall, {flyer, solid("'horizontalMove': 2")}, mirrored, scale,
                      slope(1, {100, 32}, {340, 152}, mirrored));
            Object* object = play.put(1, {isPushed ? 220.0f : 60.0f, 70});
            Object* walker = play.put(2, {isPushed ? 80.0f : 220.0f, 100});
            for (int tick = 0; tick < 120; tick += scale) {
                play.walk(isPushed ? walker : object, 1);
                play.ticks(scale);
                EXPECT_NEAR(play.feetOf(object).y, 70, 0.1) << isPushed << tick;
            }
        }
    });
}

TEST(ObjectWalls, leaveRidersAtTheLowEndOfASlope) {
    inAllWays([](bool mirrored, int scale) {
        Play play(hall, {solid("'horizontalMove': 2")}, mirrored, scale, slope(1, {200, 100}, {300, 200}, mirrored));
        Object *carrier = play.put(1, {140, 32}), *rider = play.put(1, {140, 80});
        for (int tick = 0; tick < 60; tick += scale) {
            for (Object* object : {carrier, rider}) play.walk(object, 1);
            play.ticks(scale);
            EXPECT_LT(play.feetOf(rider).y, 80.1f) << tick;
        }
    });
}

// A gondola of a big wheel goes to and fro like this for some minutes.
TEST(ObjectWalls, keepRidersInPlaceDespiteRounding) {
    const Room room({}, {solid(), unmoved});
    Object *gondola = room.put(2, {500, 32}), *rider = room.put(1, {507, 80});
    for (int frame = 0; frame < 10000; ++frame) {
        const float to = 500 + 60 * std::sin(static_cast<float>(std::max(frame - 2, 0)) / 48);
        room.go({gondola, rider}, [&](int i) { return Vec2(i == 0 ? to - room.feetOf(gondola).x : 0, 0); });
    }
    EXPECT_NEAR(room.feetOf(rider).x - room.feetOf(gondola).x, 7, 0.1);
}

// Floors that move side by side, as logs or wagons do, are one floor to an object that stands on both. Their places are
// rounded differently.
TEST(ObjectWalls, carryRidersOnTheirSeamOnce) {
    for (const bool mirrored : {false, true}) {
        for (const int passes : {1, 2}) {
            const Room room(hall, {solid(), unmoved}, mirrored);
            Object *left = room.put(2, {120.3f, 32}), *right = room.put(2, {152.6f, 32}),
                   *rider = room.put(1, {136, 80});
            for (int frame = 0; frame < 100; ++frame) {
                const float way = frame > 0 ? 1.4f : 0; // the rider settles first
                room.go(
                    {left, right, rider}, [way](int i) { return Vec2(i < 2 ? way : 0, 0); }, passes);
            }
            EXPECT_NEAR(room.feetOf(rider).x, 136 + 99 * 1.4, 1) << labelOf("", mirrored, passes);
        }
    }
}

TEST(ObjectWalls, carryRidersThatLeanAgainstTheirPost) {
    for (const bool mirrored : {false, true}) {
        const std::string platform = area(0, key(0, mirrored ? "0, 32, 24, 16" : "8, 32, 24, 16")),
                          post = area(0, key(0, mirrored ? "24, 0, 8, 48" : "0, 0, 8, 48"));
        const std::string shape =
            "'directionList': " + listed({boxDirection("'timelineInfoList': " + listed({platform, post}))});
        const Room room(hall, {solid(), with("'animationId': 2", unmoved)}, mirrored, "", "'tileData': {}",
                        "'animationList': " +
                            listed({boxAnimation(), boxAnimation("'motionList': " + listed({boxMotion(shape)}))}));
        Object *lift = room.put(2, {120, 92}), *rider = room.put(1, {128, 108});
        for (int frame = 0; frame < 4; ++frame) {
            EXPECT_NEAR(room.feetOf(rider).y, 108 - 2 * std::max(frame - 1, 0), 0.01) << mirrored << frame;
            room.go({lift, rider}, [frame](int i) { return i == 0 && frame > 0 ? Vec2(0, -2) : Vec2(); });
        }
    }
}

// A gate, train or wall of several blocks, which goes until something stops the foremost one, and then back.
TEST(ObjectWalls, setOutTogetherInWhateverOrderTheyWerePlaced) {
    const std::string block = with("'gravity': 0, 'horizontalMove': 5, 'verticalMove': 5", unmoved);
    for (const Vec2 way : {Vec2(1, 0), Vec2(0, 1)}) {
        std::vector<int> order = {0, 1, 2};
        do {
            inAllWays([&](bool mirrored, int scale) {
                Play play(hall, {block}, mirrored, scale);
                const Vec2 first(200, 150), next(way.x * 32, way.y * 48);
                Object* blocks[3] = {};
                for (const int i : order) blocks[i] = play.put(1, first + next * static_cast<float>(i));
                for (int tick = 0; tick < 60; tick += scale) {
                    const float side = tick < 40 ? 1 : -1;
                    for (Object* object : blocks) play.walk(object, way.x * side, way.y * side);
                    play.ticks(scale);
                    for (const int i : {1, 2}) {
                        const Vec2 distance = play.feetOf(blocks[i]) - play.feetOf(blocks[i - 1]);
                        EXPECT_NEAR(distance.distance(next), 0, 0.01) << i << testing::PrintToString(order) << tick;
                    }
                }
                EXPECT_NE(play.feetOf(blocks[0]), first);
            });
        } while (std::next_permutation(order.begin(), order.end()));
    }
}

// A child moves right after its hero, and so all that was placed before the hero moves one by one, too.
TEST(ObjectWalls, pushWalkersOnWhetherAHeroHasAChildOrNot) {
    const std::string walker = "'gravity': 0, 'horizontalMove': 2";
    inAllWays([&](bool mirrored, int scale) {
        float places[2];
        for (const bool hasChild : {false, true}) {
            Play play({}, {solid(walker), with(walker, unmoved), with("'gravity': 0, 'followType': 1", unmoved)},
                      mirrored, scale);
            Object *ahead = play.put(1, {232, 100}), *block = play.put(2, {200, 100});
            Object *hero = play.put(1, {400, 100}), *child = play.put(3, {440, 100});
            if (hasChild) hero->addChildObject(child, {mirrored ? -40.0f : 40.0f, 0}, -1);
            play.ticks(10);
            for (Object* object : {ahead, block}) play.walk(object, 1);
            play.ticks(10);
            places[hasChild] = play.feetOf(ahead).x;
        }
        EXPECT_EQ(places[0], places[1]);
    });
}

// A hero with a skirt, or on his own board.
TEST(ObjectWalls, areGroundForTheirLeaderOnlyUnderHisFeet) {
    for (const bool isUnder : {false, true}) {
        inAllWays([isUnder](bool mirrored, int scale) {
            Play play({}, {solid(), with("'gravity': 0, 'followType': 1", unmoved)}, mirrored, scale);
            Object *hero = play.put(1, {300, 300}), *part = play.put(2, {300, 200});
            hero->addChildObject(part, {0, isUnder ? 72.0f : 48.0f}, -1); // from its middle
            play.ticks(30);
            EXPECT_EQ(play.feetOf(hero).y > 290, isUnder) << play.feetOf(hero).y;
        });
    }
}

// Each makes its move of a frame before the next one begins its action.
TEST(ObjectWalls, leapSideBySide) {
    inAllWays([](bool mirrored, int scale) {
        Play play({}, {solid("'gravity': 0, 'actionList': " + listed({action(), action()}))}, mirrored, scale);
        Object *rear = play.put(1, {100, 100}), *front = play.put(1, {132, 100});
        play.ticks(10);
        for (Object* object : {rear, front}) {
            object->playAction(2, -1, -1);
            object->addPosition({play.mirrored ? -32.0f : 32.0f, 0});
            object->setOldPosition(object->getPosition());
        }
        play.ticks(2);
        EXPECT_EQ(play.feetOf(rear), Vec2(132, 100));
        EXPECT_EQ(play.feetOf(front), Vec2(164, 100));
    });
}

// Two fighters that are knocked down in the same frame.
TEST(ObjectWalls, partSidewaysWhereTheyLieOnTheFloor) {
    const std::string lying = "'directionList': " + listed({boxDirection("'imageWidth': 48, 'imageHeight': 16, "
                                                                         "'timelineInfoList': " +
                                                                         listed({area(0, key(0, "0, 0, 48, 16"))}))});
    inAllWays([&](bool mirrored, int scale) {
        for (const bool isFirst : {false, true}) {
            Play play(hall, {solid()}, mirrored, scale, "", "'tileData': {}",
                      "'animationList': " + listed({boxAnimation("'motionList': " + listed({boxMotion(lying)}))}));
            const float places[] = {348, 360}; // the wall is at 384
            const Object *one = play.put(1, {places[isFirst], 32}), *other = play.put(1, {places[!isFirst], 32});
            play.ticks(10);
            EXPECT_NEAR(play.feetOf(isFirst ? one : other).x, 360, 0.01) << isFirst;
            EXPECT_NEAR(play.feetOf(isFirst ? other : one).x, 312, 0.01) << isFirst;
        }
    });
}

TEST(ObjectWalls, rememberADeepPush) {
    const Room room(hall, {solid(), unmoved});
    Object *crusher = room.put(2, {100, 32}), *victim = room.put(1, {140, 32});
    room.go({crusher, victim}, [](int i) { return i == 0 ? Vec2(10, 0) : Vec2(); });
    EXPECT_FALSE(victim->isBuriedInWall());
    room.go({crusher, victim}, [](int i) { return i == 0 ? Vec2(30, 0) : Vec2(); });
    EXPECT_TRUE(victim->isBuriedInWall());
}

TEST(ObjectWalls, areForgottenSoonAfterAnActionThatLeavesThem) {
    const Room room(hall, {solid(), unmoved});
    Object *lift = room.put(2, {120, 32}), *rider = room.put(1, {120, 80});
    const auto jump = [&](float height) { room.go({lift, rider}, [=](int i) { return Vec2(0, i ? height : 0); }); };
    jump(0);
    EXPECT_EQ(rider->getObjectSameLayerWallBit(), 8);
    rider->setChangeActionFlag(true);
    jump(10);
    rider->setChangeActionFlag(false);
    jump(10);
    EXPECT_EQ(rider->getObjectSameLayerWallBit(), 0);
}

// A block changes its picture again and again. A hero that jumps against it touches it for one frame.
TEST(ObjectWalls, feelABumpInEachFrame) {
    const std::string later = "'priority': 1, 'changeConditionType': 0, 'linkConditionList': " +
                              listed({condition(16, "waitTime", "'time': 0.1")});
    const std::string bumped =
        "'changeConditionType': 0, 'linkConditionList': " +
        listed({condition(4, "objectWallTouched", "'wallBit': 8, 'objectType': 0, 'objectGroup': -1")});
    const std::string block = solid(
        "'gravity': 0, 'pushedbackByObject': false, 'actionList': " + listed({action(), action(), action()}) +
        ", 'actionLinkList': " +
        listed({actionLink(1, 2, later), actionLink(2, 1, later), actionLink(1, 3, bumped), actionLink(2, 3, bumped)}));
    const std::string jumper =
        solid("'jumpInitialSpeed': 9, 'actionList': " + listed({action(), action("'jumpable': true")}));
    for (int moment = 0; moment < 14; ++moment) {
        Play play(hall, {jumper, block}, false, 1);
        Object *hero = play.put(1, {100, 32}), *bump = play.put(2, {100, 130});
        play.frames(5 + moment);
        hero->setup(2, 6, -1, false);
        play.frames(30);
        EXPECT_EQ(bump->getCurrentObjectAction()->getId(), 3) << moment;
    }
}

namespace {

const std::string walker = solid("'horizontalMove': 2, 'jumpInitialSpeed': 9"), faster = solid("'horizontalMove': 3");

} // namespace

TEST(Crowds, dontDisturbObjectsOnWhichAnotherLands) {
    inAllWays([](bool mirrored, int scale) {
        Play play(hall, {walker}, mirrored, scale);
        Object *below = play.put(1, {100, 32}), *above = play.put(1, {140, 160});
        play.walk(below, 1);
        float x = 100;
        for (int tick = 0; tick < 60; tick += scale) {
            play.ticks(scale);
            x += 2 * static_cast<float>(scale);
            ASSERT_NEAR(play.feetOf(below).x, x, 0.01) << tick;
            ASSERT_NEAR(play.feetOf(below).y, 32, 0.01) << tick;
        }
        EXPECT_NEAR(play.feetOf(above).y, 80, 0.01);
    });
}

TEST(Crowds, standWhereTheyLandOnAnother) {
    inAllWays([](bool mirrored, int scale) {
        for (float height = 20; height < 140; height += 1.3f) {
            Play play(hall, {walker}, mirrored, scale);
            play.put(1, {100, 32});
            const Object* above = play.put(1, {129, 80 + height}); // 3 of its 32 units are over the other object
            play.ticks(120);
            EXPECT_NEAR(play.feetOf(above).x, 129, 0.01) << height;
            EXPECT_NEAR(play.feetOf(above).y, 80, 0.01) << height;
        }
    });
}

TEST(Crowds, rideOnAnotherFromTheFrameOnInWhichTheyLand) {
    inAllWays([](bool mirrored, int scale) {
        for (float height = 20; height < 60; height += 1.3f) {
            Play play(hall, {walker}, mirrored, scale);
            Object *below = play.put(1, {80, 32}), *above = play.put(1, {110, 80 + height});
            play.walk(below, 1);
            while (play.feetOf(above).y > 80.01f) play.ticks(scale);
            const float ahead = play.feetOf(above).x - play.feetOf(below).x;
            play.ticks(10);
            EXPECT_NEAR(play.feetOf(above).x - play.feetOf(below).x, ahead, 1) << height;
        }
    });
}

TEST(Crowds, stayOutOfTheWallThatTheyArePressedAgainst) {
    inAllWays([](bool mirrored, int scale) {
        Play play(hall, {walker, faster}, mirrored, scale);
        Object *pressed = play.put(1, {368, 32}), *pusher = play.put(2, {320, 32});
        play.walk(pressed, -1);
        play.walk(pusher, 1);
        play.ticks(60);
        EXPECT_NEAR(play.feetOf(pressed).x, 368, 0.01);
        EXPECT_NEAR(play.feetOf(pressed).y, 32, 0.01);
        play.walk(pusher, -1);
        play.ticks(60);
        EXPECT_LT(play.feetOf(pressed).x, 320) << "still has its direction when the pusher has gone";
    });
}

TEST(Crowds, pressOthersThatComeTowardsThemAgainstAWall) {
    inAllWays([](bool mirrored, int scale) {
        for (const bool isFirst : {false, true}) {
            Play play(hall, {walker, solid("'horizontalMove': 8")}, mirrored, scale);
            Object* pressed = isFirst ? play.put(1, {360, 32}) : nullptr;
            Object* pusher = play.put(2, {200, 32});
            if (!isFirst) pressed = play.put(1, {360, 32});
            for (int tick = 0; tick < 60; tick += scale) {
                play.walk(pressed, -1);
                play.walk(pusher, 1);
                play.ticks(scale);
                EXPECT_GT(play.feetOf(pressed).x - play.feetOf(pusher).x, 31) << isFirst << tick;
            }
            EXPECT_NEAR(play.feetOf(pusher).x, 336, 2) << isFirst;
        }
    });
}

TEST(Crowds, canJumpWhileAnotherObjectPushesThem) {
    inAllWays([](bool mirrored, int scale) {
        for (const bool isFirst : {false, true}) {
            Play play(hall, {walker}, mirrored, scale);
            Object* one = play.put(1, {isFirst ? 100.0f : 130.0f, 32});
            Object* other = play.put(1, {isFirst ? 130.0f : 100.0f, 32});
            Object *pusher = isFirst ? one : other, *pushed = isFirst ? other : one;
            play.walk(pusher, 1);
            play.ticks(10);
            pushed->setJumpActionFlag(true);
            float highest = 0;
            for (int tick = 0; tick < 40; tick += scale) {
                play.ticks(scale);
                highest = std::max(highest, play.feetOf(pushed).y);
            }
            EXPECT_NEAR(highest, 32 + 76.5, 15) << isFirst;
        }
    });
}

// The objects also pass the place where the wall's next tile begins.
TEST(Crowds, arePushedAlongTheWallThatTheyWalkAgainst) {
    const std::vector<std::string> wall(12, "#...................");
    inAllWays([&](bool mirrored, int scale) {
        for (float start = 100; start < 132; start += 5) {
            Play play(wall, {with("'verticalMove': 2", walker), solid("'horizontalMove': 1")}, mirrored, scale);
            play.scene->getGravity()->setGravity({});
            Object *pusher = play.put(1, {50, start - 49}), *pushed = play.put(2, {48, start});
            for (int tick = 0; tick < 60; tick += scale) {
                play.walk(pusher, 0, 1);
                play.walk(pushed, -1);
                play.ticks(scale);
            }
            EXPECT_NEAR(play.feetOf(pushed).x, 48, 0.01) << start;
            EXPECT_GT(play.feetOf(pushed).y, start + 110) << start;
        }
    });
}

TEST(Crates, arePushedRightToTheWallInTopView) {
    inAllWays([](bool mirrored, int scale) {
        for (const char* speed : {"3", "5", "8"}) {
            for (const Vec2 way : {Vec2(0, 1), Vec2(0, -1), Vec2(1, 0)}) {
                const std::vector<std::string> room(9, "..........#"), wall(1, "###########");
                std::vector<std::string> rows = wall;
                rows.insert(rows.end(), room.begin(), room.end());
                rows.push_back("###########");
                const std::string members = std::string("'horizontalMove': ") + speed + ", 'verticalMove': " + speed;
                Play play(rows, {solid(members)}, mirrored, scale);
                play.scene->getGravity()->setGravity({});
                Object *pusher = play.put(1, {160, 150}), *crate = play.put(1, Vec2(160, 150) + way * 70);
                for (int tick = 0; tick < 90; tick += scale) {
                    play.walk(pusher, way.x, way.y);
                    play.ticks(scale);
                }
                const Vec2 place = play.feetOf(crate);
                const float gap = way.x > 0 ? 320 - 16 - place.x : way.y > 0 ? 320 - 48 - place.y : place.y - 32;
                EXPECT_NEAR(gap, 0, 0.01) << speed << ", " << way.x << ", " << way.y;
            }
        }
    });
}

TEST(Crates, fallIntoHolesAsWideAsThemselves) {
    inAllWays([&](bool mirrored, int scale) {
        for (const float start : {160.0f, 161.0f, 161.5f}) {
            const std::vector<std::string> floor = {"............", "#####.######", "#####.######", "############"};
            Play play(floor, {walker}, mirrored, scale);
            Object *pusher = play.put(1, {start - 64, 96}), *crate = play.put(1, {start - 30, 96});
            play.walk(pusher, 1);
            play.ticks(120);
            EXPECT_NEAR(play.feetOf(crate).x, 176, 0.01) << start;
            EXPECT_NEAR(play.feetOf(crate).y, 32, 0.01) << start;
            EXPECT_GT(play.feetOf(pusher).x, 176) << "goes on over it";
        }
    });
}

TEST(Crates, keepRidersWhenTheyGoDown) {
    inAllWays([](bool mirrored, int scale) {
        for (const bool isFirst : {false, true}) {
            Play play(hall, {with("'gravity': 0, 'verticalMove': 3", walker), walker}, mirrored, scale);
            Object* crate = isFirst ? play.put(1, {100, 250}) : nullptr;
            Object *rider = play.put(2, {110, 298}), *upper = play.put(2, {90, 346});
            if (!isFirst) crate = play.put(1, {100, 250});
            play.ticks(20);
            for (int tick = 0; tick < 60; tick += scale) {
                play.walk(crate, 0, -1);
                play.ticks(scale);
                const float height = play.feetOf(crate).y;
                EXPECT_NEAR(play.feetOf(rider).y, height + 48, 0.01) << tick << isFirst;
                const float lag = isFirst ? 0 : 3; // a step, for a rider that moves before its carrier
                EXPECT_NEAR(play.feetOf(upper).y, height + 96 + lag, 0.01) << tick << isFirst;
            }
            EXPECT_LT(play.feetOf(crate).y, 75);
        }
    });
}

TEST(Crates, arePushedUpSlopesAtTheirPushersSpeedUpToACeiling) {
    inAllWays([](bool mirrored, int scale) {
        for (const bool hasCeiling : {false, true}) {
            const std::vector<std::string> low = {"########....", "............", "............",
                                                  "............", "............", "############"};
            Play play(hasCeiling ? low : hall, {with("'horizontalMove': 4", walker)}, mirrored, scale,
                      slope(1, {160, 32}, {320, 192}, mirrored));
            Object *pusher = play.put(1, {80, 32}), *crate = play.put(1, {120, 32});
            for (int tick = 0; tick < 50; tick += scale) {
                play.walk(pusher, 1);
                play.ticks(scale);
            }
            if (hasCeiling) {
                EXPECT_NEAR(play.feetOf(crate).x, 224, 0.2);
            } else {
                EXPECT_GT(play.feetOf(crate).x, 240);
            }
            EXPECT_NEAR(play.feetOf(crate).y, play.feetOf(crate).x + 16 - 128, 1);
        }
    });
}

TEST(Crates, arePushedUpSlopesOnWhichTheySlip) {
    inAllWays([](bool mirrored, int scale) {
        Play play(hall, {with("'horizontalMove': 4", walker), with("'slipOnSlope': true", walker)}, mirrored, scale,
                  slope(1, {160, 32}, {480, 192}, mirrored));
        Object *pusher = play.put(1, {80, 32}), *lower = play.put(2, {114, 32}), *upper = play.put(2, {148, 32});
        for (int tick = 0; tick < 120; tick += scale) {
            play.walk(pusher, 1);
            play.ticks(scale);
        }
        EXPECT_GT(play.feetOf(lower).x, 210);
        EXPECT_NEAR(play.feetOf(upper).x - play.feetOf(lower).x, 32, 1);
        for (const Object* crate : {lower, upper}) {
            const Vec2 feet = play.feetOf(crate);
            EXPECT_NEAR(feet.y, 32 + (feet.x + 16 - 160) / 2, 1);
        }
    });
}

// Each object pushes the objects before it. A push that reached them again on every way through the crowd would hold
// the game for minutes.
TEST(Crowds, pressRoundOnePlaceWithoutHoldingTheGame) {
    Play play(hall, {with("'verticalMove': 2", walker)}, false, 1);
    play.scene->getGravity()->setGravity({});
    std::vector<Object*> crowd;
    std::minstd_rand random(1);
    const auto within = [&random](float from, unsigned range) { return from + static_cast<float>(random() % range); };
    for (int i = 0; i < 600; ++i) crowd.push_back(play.put(1, {within(30, 580), within(40, 400)}));
    const std::clock_t start = std::clock();
    for (int tick = 0; tick < 60; ++tick) {
        for (Object* hunter : crowd) {
            const Vec2 way = (Vec2(320, 240) - hunter->getPosition()).getNormalized();
            play.walk(hunter, way.x, -way.y);
        }
        play.ticks(1);
    }
    EXPECT_LT(std::clock() - start, 20 * CLOCKS_PER_SEC); // the frames take a fiftieth of that
}
