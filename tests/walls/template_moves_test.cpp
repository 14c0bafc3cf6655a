#include "action/Conditions.h"
#include "Lib/geometry/Direction.h"
#include "Lib/object/ObjectTemplateMove.h"
#include "Lib/scene/SceneGravity.h"
#include "walls/Room.h"

#include <cmath>

using namespace norv;
using cocos2d::Vec2;

namespace {

constexpr const char* withoutEnd = "'moveType': 0, 'horizontalMoveStartRight': true, 'horizontalInfinite': true";

// An object that goes 2 units a frame by a template. The template begins in the first frame, and the object sets out in
// the next.
class Patrol : public Room {
public:
    Patrol(const std::vector<std::string>& rows, Vec2 feet, const std::string& move, bool isThirtyFrames = false,
           const std::string& slopes = "", float gravity = -0.5f, const std::string& members = "")
        : Room(rows,
               {solid(with(members, "'group': 1, 'horizontalMove': 2, 'verticalMove': 2")), solid("'gravity': 0")},
               false, slopes),
          walker(put(1, feet)), mTicks(isThirtyFrames ? 2 : 1) {
        scene->getGravity()->setGravity({0, gravity});
        GameManager::getInstance()->setFrameProgressScale(static_cast<float>(mTicks));
        run(walker, command(0, "templateMove", move));
        frames(1);
    }
    void frames(int count) { Room::frames(count, static_cast<float>(mTicks) / 60); }
    void sixtieths(int count) { frames(count / mTicks); }
    Vec2 feet() const { return feetOf(walker); }

    Object* const walker;

private:
    int mTicks;
};

testing::AssertionResult isAt(Vec2 place, float x, float y) {
    if (place.distance({x, y}) < 0.01f) return testing::AssertionSuccess();
    return testing::AssertionFailure() << "(" << place.x << ", " << place.y << ") instead of (" << x << ", " << y
                                       << ")";
}

} // namespace

TEST(TemplateMoves, goToAndFroForTheirTime) {
    const struct {
        const char* move;
        Vec2 first;
    } cases[] = {
        {"'moveType': 0, 'horizontalMoveStartRight': true, 'horizontalMoveDuration300': 150", {60, 0}},
        {"'moveType': 0, 'horizontalMoveDuration300': 150", {-60, 0}},
        {"'moveType': 1, 'verticalMoveStartDown': true, 'verticalMoveDuration300': 150", {0, -60}},
        {"'moveType': 1, 'verticalMoveDuration300': 150", {0, 60}},
    };
    for (const bool thirtyFrames : {false, true}) {
        for (const auto& [move, first] : cases) {
            SCOPED_TRACE(std::string(move) + (thirtyFrames ? ", 30 frames" : ""));
            Patrol patrol({}, {300, 200}, move, thirtyFrames, "", 0);
            for (int i = 0; i < 3; ++i) {
                patrol.sixtieths(30);
                EXPECT_TRUE(isAt(patrol.feet(), 300 + first.x, 200 + first.y));
                patrol.sixtieths(30);
                EXPECT_TRUE(isAt(patrol.feet(), 300, 200));
            }
        }
    }
}

TEST(TemplateMoves, turnAtWallsAndEdges) {
    const std::vector<std::string> platform = {"..######..", "..........", "..........", "##########"};
    const std::vector<std::string> cell = {".#......#.", ".#......#.", ".########."};
    const struct {
        const char* name;
        const std::vector<std::string>& rows;
        std::string slopes;
        float height, left, right; // the walker's feet are 32 wide
        float accuracy = 0.01f;    // after a slope the walker's steps lie elsewhere
        const char* members = "";
    } cases[] = {
        {"edges, with a foot beyond", platform, "", 128, 64 + 16 - 2, 256 - 16 + 2},
        {"walls", cell, "", 32, 64 + 16, 256 - 16},
        {"walls, over a hill", cell,
         slope(1, {96, 32}, {160, 64}, false) + ", " + slope(2, {160, 64}, {224, 32}, false), 32, 64 + 16, 256 - 16},
        {"an edge below a slope", platform,
         slope(1, {96, 128}, {160, 160}, false) + ", " + slope(2, {160, 160}, {224, 128}, false), 128, 64 + 16 - 2,
         256 - 16 + 2, 2},
        {"edges, at half a unit a frame", platform, "", 128, 64 + 16, 256 - 16, 2, "'horizontalMove': 0.5"},
        {"edges, with speed to brake", platform, "", 128, 64 + 16, 256 - 16, 5,
         "'normalAccelMove': true, 'horizontalAccel': 0.2, 'horizontalDecel': 0.2, 'horizontalMaxMove': 2"},
        {"walls, over a steep hill", cell,
         slope(1, {96, 32}, {128, 64}, false) + ", " + slope(2, {128, 64}, {176, 64}, false) + ", " +
             slope(3, {176, 64}, {208, 32}, false),
         32, 64 + 16, 256 - 16, 0.01f, "'horizontalMove': 4.3"},
    };
    for (const bool thirtyFrames : {false, true}) {
        for (const auto& [name, rows, slopes, height, left, right, accuracy, members] : cases) {
            SCOPED_TRACE(std::string(name) + (thirtyFrames ? ", 30 frames" : ""));
            Patrol patrol(rows, {82, height}, withoutEnd, thirtyFrames, slopes, -0.5f, members);
            float farthestLeft = 640, farthestRight = 0;
            for (int i = 0; i < 800; ++i) {
                patrol.frames(1);
                farthestLeft = std::min(farthestLeft, patrol.feet().x);
                farthestRight = std::max(farthestRight, patrol.feet().x);
            }
            EXPECT_NEAR(farthestLeft, left, accuracy);
            EXPECT_NEAR(farthestRight, right, accuracy);
            EXPECT_GE(patrol.feet().y, height - 0.01f);
        }
    }
}

TEST(TemplateMoves, fallFromStepsWhenTheyMay) {
    Patrol patrol({"....", "....", "####", "....", "....", "##########"}, {82, 128},
                  std::string(withoutEnd) + ", 'fallFromStep': true");
    float before = 82;
    while (patrol.feet().y > 32.01f && patrol.feet().x > before - 0.01f) {
        before = patrol.feet().x;
        patrol.frames(1);
    }
    EXPECT_EQ(patrol.feet().y, 32) << "without turning in the air";
    EXPECT_GT(patrol.feet().x, 128 + 16);
}

// A hit starts another action and throws the walker up in its first frame.
TEST(TemplateMoves, goOnTheSameWayAfterAHitHasThrownThemUp) {
    for (const bool thirtyFrames : {false, true}) {
        Patrol patrol({"..........", "..........", "##########"}, {82, 32}, withoutEnd, thirtyFrames, "", -0.5f,
                      "'actionList': " + listed({action(), action()}));
        patrol.sixtieths(20);
        const float before = patrol.feet().x;
        patrol.walker->playAction(2, -1, -1);
        run(patrol.walker, command(4, "objectMove",
                                   "'targettingType': 1, 'targetObjectId': -2, 'angle': 0, 'moveDistance': 20,"
                                   "'dispWhileMoving': true, 'moveDuration300': 30"));
        patrol.sixtieths(60);
        EXPECT_NEAR(patrol.feet().x, before + 120, 4.01f);
    }
}

// The top of a jump is told for one frame only, and a turn rests the links for a frame.
TEST(TemplateMoves, hideNoTopOfAJumpByATurn) {
    const std::string jumper =
        "'gravity': 100, 'jumpInitialSpeed': 10, 'actionList': " + listed({action("'jumpable': true"), action()}) +
        ", 'actionLinkList': " +
        listed({actionLink(1, 2, "'changeConditionType': 0, 'linkConditionList': " + listed({condition(19)}))});
    for (int leg = 15; leg < 25; ++leg) { // the top is reached after some 20 frames
        const std::string move = "'moveType': 0, 'horizontalMoveDuration300': " + std::to_string(leg * 5);
        Patrol patrol({}, {300, 200}, move, false, "", -0.5f, jumper);
        patrol.frames(30);
        EXPECT_EQ(patrol.walker->getCurrentObjectAction()->getId(), 2) << "turning after frame " << leg;
    }
}

TEST(TemplateMoves, goToAndFroOnLifts) {
    Patrol patrol({}, {330, 170}, withoutEnd);
    Object* lift = patrol.create(2, {320, 480 - 100});
    lift->setScale(5, 1); // 160 wide, 48 high
    lift->setPushedbackByObject(false);
    patrol.frames(200);
    EXPECT_NEAR(patrol.feet().y, 148, 1);
    float left = 640, right = 0;
    for (int i = 0; i < 200; ++i) {
        patrol.frames(1);
        left = std::min(left, patrol.feet().x);
        right = std::max(right, patrol.feet().x);
    }
    EXPECT_NEAR(left, 320 - 80 + 16, 2);
    EXPECT_NEAR(right, 320 + 80 - 16, 2);
}

// In a room of 128 × 96 inside, with a step of √2 on each axis.
TEST(TemplateMoves, bounceOffWallsAndOutOfCorners) {
    const std::vector<std::string> room = {"######", "#....#", "#....#", "#....#", "######"};
    const float step = std::sqrt(2.0f);
    for (const bool thirtyFrames : {false, true}) {
        SCOPED_TRACE(thirtyFrames);
        // The walker comes to the right wall, which it meets at 144, and then to the floor at 32.
        Patrol patrol(room, {100, 72}, "'moveType': 2", thirtyFrames, "", 0, "'initialActionId': 1");
        patrol.walker->getObjectMovement()->setDirectionForce({1, -1}, false);
        run(patrol.walker, command(0, "templateMove", "'moveType': 2"));
        patrol.frames(1);
        const Vec2 start = patrol.feet();
        patrol.sixtieths(20);
        EXPECT_TRUE(isAt(patrol.feet(), start.x + 20 * step, start.y - 20 * step));
        for (int i = 0; i < 60; ++i) {
            patrol.sixtieths(20);
            const Vec2 feet = patrol.feet();
            EXPECT_TRUE(feet.x >= 48 && feet.x <= 144 && feet.y >= 32 && feet.y <= 80) << feet.x << " " << feet.y;
        }
        // The walker goes into the corner and out again the same way.
        patrol.walker->setPosition(140, 480 - 36);
        patrol.walker->setOldPosition(patrol.walker->getPosition());
        patrol.walker->getObjectMovement()->setDirectionForce({1, -1}, false);
        run(patrol.walker, command(0, "templateMove", "'moveType': 2"));
        patrol.sixtieths(24);
        const Vec2 feet = patrol.feet();
        EXPECT_NEAR(144 - feet.x, feet.y - 32, 0.01f);
        EXPECT_GT(feet.y, 50);
    }
}

TEST(TemplateMoves, strayAndRest) {
    Patrol patrol({}, {300, 200}, "'moveType': 3, 'randomMoveDuration300': 100, 'randomMoveStop300': 50", false, "", 0);
    for (int i = 0; i < 10; ++i) {
        const Vec2 start = patrol.feet();
        patrol.frames(20);
        const Vec2 end = patrol.feet();
        EXPECT_NEAR(start.distance(end), 40, 0.01f);
        patrol.frames(10);
        EXPECT_EQ(patrol.feet(), end);
    }
}

TEST(TemplateMoves, chaseAndFlee) {
    const struct {
        const char* move;
        float way; // after 20 frames; the near object stands on the right, the far one, locked, on the left
    } cases[] = {{"'moveType': 4, 'nearObjectGroup': 2", 40},
                 {"'moveType': 4, 'nearObjectGroup': -1, 'nearObjectLockedObjectPrior': true", -40},
                 {"'moveType': 5, 'apartNearObjectGroup': 2", -40},
                 {"'moveType': 4, 'nearObjectGroup': 1", 0}, // no object but the walker itself
                 {"'moveType': 6", 0}};
    for (const auto& [move, way] : cases) {
        SCOPED_TRACE(move);
        ObjectWorld world({object("'group': 1, 'horizontalMove': 2, 'verticalMove': 2"), object("'group': 2")},
                          {placed(1, 300, 200), placed(2, 400, 200), placed(2, 100, 200)});
        world.frames(1);
        world.at(3)->getPlayObjectData()->addLocking(1);
        run(world.at(1), command(0, "templateMove", move));
        world.frames(1 + 20);
        EXPECT_TRUE(isAt(world.at(1)->getPosition(), 300 + way, 200));
        EXPECT_EQ(world.at(1)->getObjectTemplateMove()->isMoving(), way != 0);
    }
}

TEST(TemplateMoves, chaseObjectsAboveOnTheFloor) {
    const std::string chase = "'moveType': 4, 'nearObjectGroup': -1";
    for (const bool thirtyFrames : {false, true}) {
        for (const char* speeds : {"'verticalMove': 0", "'horizontalMove': 3, 'verticalMove': 3"}) {
            SCOPED_TRACE(std::string(speeds) + (thirtyFrames ? ", 30 frames" : ""));
            Patrol patrol({"####################"}, {100, 32}, chase, thirtyFrames, "", -0.5f, speeds);
            patrol.put(2, {400, 32 + 88});
            patrol.frames(1);
            run(patrol.walker, command(0, "templateMove", chase));
            patrol.frames(300);
            EXPECT_NEAR(patrol.feet().x, 400, 6);
        }
    }
}

TEST(TemplateMoves, chaseObjectsAboveNoFartherThanTheEdge) {
    const std::string chase = "'moveType': 4, 'nearObjectGroup': -1";
    Patrol patrol({"####", "....", "....", "##########"}, {50, 128}, chase);
    patrol.put(2, {300, 128 + 88});
    patrol.frames(1);
    run(patrol.walker, command(0, "templateMove", chase));
    patrol.frames(200);
    EXPECT_NEAR(patrol.feet().y, 128, 1);
    EXPECT_GT(patrol.feet().x, 100);
}

TEST(ForcedMoves, leadToThePlacePastACorner) {
    const std::string walker = solid("'group': 1, 'horizontalMove': 2, 'verticalMove': 2");
    for (const bool thirtyFrames : {false, true}) {
        for (const Vec2 end : {Vec2(500, 100), Vec2(420, 40)}) {
            SCOPED_TRACE(testing::Message() << end.x << (thirtyFrames ? ", 30 frames" : ""));
            Play play({".......#....", "............", "............", "............", "............"}, {walker}, false,
                      thirtyFrames ? 2 : 1);
            play.scene->getGravity()->setGravity({});
            Object* object = play.put(1, {100, 200});
            play.ticks(2);
            run(object, command(4, "objectMove",
                                "'targettingType': 1, 'targetObjectId': -2, 'moveType': 1, 'posX': " +
                                    std::to_string(end.x) + ", 'posY': " + std::to_string(480 - end.y) +
                                    ", 'dispWhileMoving': true, 'useObjectParameter': true, 'changeMoveSpeed': 100"));
            play.ticks(400);
            EXPECT_TRUE(isAt(play.feetOf(object), end.x, end.y));
        }
    }
}

TEST(ForcedMoves, endWhenAnotherCommandTurnsTheWalkerRound) {
    Room room({}, {solid("'group': 1, 'horizontalMove': 3, 'verticalMove': 3")});
    const Object* object = room.put(1, {300, 200});
    run(object, command(4, "objectMove",
                        "'targettingType': 1, 'targetObjectId': -2, 'angle': 90, 'moveDistance': 200,"
                        "'dispWhileMoving': true, 'useObjectParameter': true, 'changeMoveSpeed': 100"));
    room.frames(10);
    EXPECT_TRUE(isAt(room.feetOf(object), 330, 200));
    run(object, command(38, "directionMove", "'direction': 270, 'directionId': -3"));
    room.frames(80);
    EXPECT_TRUE(isAt(room.feetOf(object), 330 - 240, 200));
}

// Of a step across the way, rounding leaves a tiny part that points back here.
TEST(ForcedMoves, doNotLeapToTheEndWhenATemplateTurnsTheWalkerAside) {
    Room room({}, {solid("'group': 1, 'horizontalMove': 2, 'verticalMove': 2")});
    room.scene->getGravity()->setGravity({});
    const Object* object = room.put(1, {300, 200});
    room.frames(2);
    run(object, command(4, "objectMove",
                        "'targettingType': 1, 'targetObjectId': -2, 'angle': 135, 'moveDistance': 150,"
                        "'dispWhileMoving': true, 'useObjectParameter': true, 'changeMoveSpeed': 100"));
    room.frames(5);
    EXPECT_TRUE(isAt(room.feetOf(object), 310, 190));
    object->getObjectMovement()->setDirectionForce(getVectorFromDegree(225), false);
    room.frames(3);
    EXPECT_LT(room.feetOf(object).distance({310, 190}), 10);
}

// The walker's direction is set once.
TEST(ForcedMoves, letWalkersGoOnThatAPushHasThrownBackAgainstAWall) {
    inAllWays([](bool mirrored, int scale) {
        Play play({"#...........", "############"}, {solid("'horizontalMove': 2")}, mirrored, scale);
        Object* object = play.put(1, {100, 32});
        play.walk(object, 1);
        play.ticks(10);
        const Vec2 place = object->getPosition();
        object->getObjectMovement()->startForceMovePushPull(place, place + Vec2(mirrored ? 200 : -200, 0));
        play.ticks(2);
        EXPECT_LT(play.feetOf(object).x, 51) << "at the wall";
        play.ticks(60);
        EXPECT_GT(play.feetOf(object).x, 150);
    });
}

TEST(ForcedMoves, meetWallsUnlessTheyTakeOneFrame) {
    const struct {
        int duration300;
        float end;
    } cases[] = {{0, 300}, {5, 300}, {50, 160 - 16}};
    for (const auto& [duration300, end] : cases) {
        SCOPED_TRACE(duration300);
        Room room({".....#....", ".....#....", "##########"}, {solid("'group': 1")});
        const Object* object = room.put(1, {100, 32});
        room.frames(1);
        run(object, command(4, "objectMove",
                            "'targettingType': 1, 'targetObjectId': -2, 'angle': 90, 'moveDistance': 200,"
                            "'dispWhileMoving': true, 'moveDuration300': " +
                                std::to_string(duration300)));
        room.frames(1, 0); // time may stand still at first
        room.frames(duration300 / 5 + 1);
        EXPECT_NEAR(room.feetOf(object).x, end, 0.01f);
    }
}

// A gate that stands on the floor.
TEST(ForcedMoves, liftObjectsWithoutGravityHoweverSlowly) {
    for (const int frames : {100, 1000}) {
        Room room({"##########"}, {solid("'group': 1, 'gravity': 0")});
        const Object* gate = room.put(1, {100, 32});
        room.frames(2);
        run(gate, command(4, "objectMove",
                          "'targettingType': 1, 'targetObjectId': -2, 'angle': 0, 'moveDistance': 100,"
                          "'dispWhileMoving': true, 'moveDuration300': " +
                              std::to_string(5 * frames)));
        room.frames(frames + 1);
        EXPECT_TRUE(isAt(room.feetOf(gate), 100, 132)) << frames;
    }
}
