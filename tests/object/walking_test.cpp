#include "object/Mover.h"

using namespace norv;
using cocos2d::Vec2;

namespace {

const char* const weightless = "'gravity': 0, 'horizontalMove': 2, 'verticalMove': 3";

} // namespace

TEST(Walking, takesSpeedsOfObjectActionAndGround) {
    for (const bool thirtyFrames : {false, true}) {
        SCOPED_TRACE(thirtyFrames);
        Mover mover(std::string(weightless) +
                        ", 'actionList': " + listed({action("'moveSpeed': 50, 'upDownMoveSpeed': 200")}),
                    thirtyFrames);
        const float frame = thirtyFrames ? 2 : 1;
        mover.movement->setDirection({1, -1});
        EXPECT_WAY(mover.frames(1), 1 * frame, -6 * frame);
        EXPECT_WAY(mover.frames(1, 0.25f), 0.25f * frame, -1.5f * frame);
        mover.movement->getWallMoveSpeed().current = 2; // for one frame, unless the wall step sets it again
        mover.movement->getWallMoveSpeed().reset();
        EXPECT_WAY(mover.frames(1), 2 * frame, -10 * frame);
        EXPECT_WAY(mover.frames(1), 1 * frame, -6 * frame);
        mover.movement->setDirection({});
        EXPECT_WAY(mover.frames(1), 0, 0);
        mover.movement->setWallMoveX(4);
        EXPECT_WAY(mover.frames(1, 0.5f), 4 * frame, 0) << "a conveyor knows no slow motion";
        EXPECT_WAY(mover.frames(1, 0), 0, 0);
    }
}

TEST(Walking, ignoresSpeedsThatAreNoNumbers) {
    Mover mover(weightless);
    mover.setVariable(data::ObjectVariableHorizontalMove, std::nan(""));
    mover.movement->setDirection({1, 1});
    EXPECT_WAY(mover.frames(1), 0, 3);
}

TEST(Walking, isNoFasterDiagonallyWhenTheObjectWantsIt) {
    Mover mover("'gravity': 0, 'horizontalMove': 3, 'verticalMove': 3, 'diagonalMoveWithPolar': true");
    const struct {
        Vec2 direction, way;
    } cases[] = {{{1, 1}, {2.1213f, 2.1213f}},
                 {{-1, 1}, {-2.1213f, 2.1213f}},
                 {{1, -1}, {2.1213f, -2.1213f}},
                 {{1, 0}, {3, 0}},
                 {{0.5f, 1}, {1.5f, 3}}};
    for (const auto& [direction, way] : cases) {
        mover.movement->setDirection(direction);
        EXPECT_WAY(mover.frames(1), way.x, way.y);
    }
}

TEST(Walking, goesOnOnSlipperyGround) {
    const struct { float slip, way; } cases[] = {{0, 0}, {80, 1.6f + 1.2f + 0.8f + 0.4f}, {100, 20}};
    for (const auto& [slip, way] : cases) {
        Mover mover(weightless);
        mover.movement->getWallSlip().current = slip;
        mover.movement->setDirection({1, 0});
        mover.frames(1);
        mover.movement->setDirection({});
        EXPECT_WAY(mover.frames(10), way, 0) << "slip " << slip;
    }
}

TEST(Walking, changesItsSpeedEvenlyFromActionToAction) {
    Mover mover(std::string(weightless) +
                ", 'actionList': " + listed({action(), action("'moveSpeed': 50"), action("'moveSpeed': 0")}));
    mover.setVariable(data::ObjectVariableAccelTakeoverDuration, 0.2); // 12 frames
    mover.movement->setDirectionForce({1, 0}, true);
    mover.frames(1);
    mover.hero->setup(2, 6, -1, true);
    EXPECT_WAY(mover.frames(12), 2 * (12 - 0.5f / 12 * 66), 0); // 100 % down to 54.2 %
    EXPECT_WAY(mover.frames(1), 1, 0);
    mover.hero->setup(1, 6, -1, true);
    mover.frames(6);
    mover.hero->setup(3, 6, -1, true);
    EXPECT_WAY(mover.frames(1), 2, 0) << "from the last target, not from the 75 % that were reached";
}

TEST(AcceleratedWalking, speedsUpToItsLimitAndSlowsDown) {
    for (const bool thirtyFrames : {false, true}) {
        SCOPED_TRACE(thirtyFrames);
        Mover mover("'group': 1, 'gravity': 0, 'normalAccelMove': true, 'horizontalAccel': 0.2, 'horizontalMaxMove': 2,"
                    "'horizontalDecel': 0.4",
                    thirtyFrames);
        mover.setVariable(data::ObjectVariableAccelTakeoverDuration, 0);
        const auto sixtieths = [&](int count) { return mover.frames(thirtyFrames ? count / 2 : count); };
        mover.movement->setDirection({-1, 0});
        EXPECT_WAY(sixtieths(10), -0.2f * 55, 0);
        EXPECT_WAY(sixtieths(10), -20, 0);
        mover.movement->setDirection({});
        EXPECT_WAY(sixtieths(10), -(1.6f + 1.2f + 0.8f + 0.4f), 0);
    }
}

TEST(AcceleratedWalking, rollsOutByTheGroundsSlip) {
    const struct {
        float slip, way;
    } cases[] = {{0, 0}, {25, 0.8f}, {50, 1.6f + 1.2f + 0.8f + 0.4f}, {75, 9 * 0.2f * 5}, {100, 20}};
    for (const auto& [slip, way] : cases) {
        Mover mover("'group': 1, 'gravity': 0, 'normalAccelMove': true, 'horizontalAccel': 2, 'horizontalMaxMove': 2,"
                    "'horizontalDecel': 0.4");
        mover.setVariable(data::ObjectVariableAccelTakeoverDuration, 0);
        mover.movement->setDirection({1, 0});
        mover.frames(1);
        mover.movement->setDirection({});
        mover.movement->getWallSlip().current = slip;
        EXPECT_WAY(mover.frames(10), way, 0) << "slip " << slip;
    }
}

TEST(ForcedDirections, endAfterTheirDistance) {
    for (const bool thirtyFrames : {false, true}) {
        SCOPED_TRACE(thirtyFrames);
        Mover mover(weightless, thirtyFrames);
        mover.movement->setDirectionForce({1, 0}, false);
        mover.movement->setDistanceMax(5);
        mover.movement->setMovedDistance(0);
        EXPECT_WAY(mover.frames(5), 5, 0);
        EXPECT_FALSE(mover.movement->getDirectionForceFlag());
        mover.movement->setDisplayDistanceMove({0, -1}, 7);
        EXPECT_WAY(mover.frames(5), 0, -7);
        EXPECT_FALSE(mover.movement->getDirectionForceFlag());
        mover.movement->setDisplayDistanceMove({0, -1}, -1);
        EXPECT_WAY(mover.frames(10), 0, thirtyFrames ? -60 : -30);

        mover.movement->setDirectionForce({1, 0}, false);
        mover.movement->setDistanceMax(10);
        mover.frames(1);
        mover.movement->setDirectionForce({-1, 0}, false);
        EXPECT_WAY(mover.frames(10), thirtyFrames ? -40 : -20, 0) << "the limit was that of the direction before";
        mover.movement->setDisplayDistanceMove({0, -1}, 10);
        mover.frames(1);
        mover.movement->setDirectionForce({1, 0}, false);
        EXPECT_WAY(mover.frames(10), thirtyFrames ? 40 : 20, 0);
    }
}

TEST(ForcedDirections, winOverTheObjectsOwnUntilTheyEnd) {
    Mover mover(weightless);
    ObjectMovement* movement = mover.movement;
    movement->setDirection({1, 0});
    movement->setDirectionForce({0, 1}, false);
    EXPECT_EQ(movement->getDirectionOld(), Vec2(1, 0));
    movement->setDirection({-1, 0});
    EXPECT_EQ(movement->getDirection(), Vec2(0, 1));
    movement->resetX();
    movement->resetY();
    EXPECT_EQ(movement->getDirectionOld(), Vec2(0, 1)) << "the direction before the wall";
    movement->resetDirectionForce();
    EXPECT_EQ(movement->getDirectionOld(), Vec2(0, 1)) << "which the second stop leaves alone";
    EXPECT_EQ(movement->getDirection(), Vec2());
}

TEST(WallStops, spareVehiclesAndActionsThatPushOn) {
    const struct {
        const char* name;
        const char* object;
        const char* action;
        bool keepsDirection, stops;
    } cases[] = {
        {"a walker", "'moveType': 0", "", false, true},
        {"a tank", "'moveType': 1", "", false, false},
        {"an action that goes its own way", "'moveType': 0", "'ignoreMoveInput': true", false, false},
        {"a direction that outlives walls", "'moveType': 0", "", true, true},
    };
    for (const auto& [name, objectMembers, actionMembers, keepsDirection, stops] : cases) {
        SCOPED_TRACE(name);
        Mover mover(std::string(objectMembers) + ", 'actionList': " + listed({action(actionMembers)}));
        mover.movement->setDirectionForce({1, 0}, keepsDirection);
        mover.movement->setMoveX(3);
        mover.movement->resetX();
        EXPECT_EQ(mover.movement->getMoveX(), stops ? 0 : 3);
        EXPECT_EQ(mover.movement->getDirection().x, stops && !keepsDirection ? 0 : 1);
    }
}
