#include "object/Mover.h"

using namespace norv;
using cocos2d::Vec2;

// Forward means along the heading, which is up at first.

namespace {

void head(Mover& mover, Vec2 input, Vec2 heading = {0, 1}) {
    mover.movement->setDirection(heading);
    mover.movement->setInputDirection(input);
}

} // namespace

TEST(Vehicles, driveAlongTheirHeadingAndStopAtOnce) {
    const struct {
        Vec2 input, heading, way;
    } cases[] = {{{0, 1}, {0, 1}, {0, 3}},
                 {{0, 1}, {1, 0}, {3, 0}},
                 {{0, -1}, {1, 0}, {-1, 0}},
                 {{0, 1}, {-1, -1}, {-2.1213f, -2.1213f}},
                 {{0, 0}, {1, 0}, {0, 0}}};
    for (const bool thirtyFrames : {false, true}) {
        for (const int type : {1, 2}) {
            Mover mover("'gravity': 0, 'forwardMove': 3, 'backwardMove': 1, 'moveType': " + std::to_string(type),
                        thirtyFrames);
            for (const auto& [input, heading, way] : cases) {
                SCOPED_TRACE(testing::Message() << type << ": " << input.y << " to " << heading.x << ", " << heading.y);
                head(mover, input, heading);
                mover.frames(3); // to reverse takes a moment
                EXPECT_WAY(mover.frames(1) / (thirtyFrames ? 2 : 1), way.x, way.y);
            }
        }
    }
}

TEST(Vehicles, turnATankOnTheSpotAndACarOnlyAsItMoves) {
    for (const bool isCar : {false, true}) {
        SCOPED_TRACE(isCar);
        Mover mover(std::string("'gravity': 0, 'forwardMove': 3, 'rightTurn': 30, 'leftTurn': 90, 'moveType': ") +
                    (isCar ? "2" : "1"));
        head(mover, {1, 0});
        mover.frames(3);
        EXPECT_WAY(mover.movement->getDirection(), isCar ? 0 : 1, isCar ? 1 : 0);
        head(mover, {0, 1});
        mover.frames(1);
        head(mover, {-1, 0});
        mover.frames(1);
        EXPECT_WAY(mover.movement->getDirection(), -1, 0);
    }
}

TEST(AcceleratedVehicles, driftOnWhileTheyTurn) {
    Mover car("'gravity': 0, 'moveType': 2, 'carAccelMove': true, 'forwardAccel': 0.5, 'forwardMaxMove': 3.1,"
              "'forwardDecel': 0.25, 'backwardAccel': 0.5, 'backwardMaxMove': 1, 'backwardDecel': 0.25");
    head(car, {0, 1});
    EXPECT_WAY(car.frames(6), 0, 0.5f + 1 + 1.5f + 2 + 2.5f + 3);
    EXPECT_WAY(car.frames(2), 0, 6);
    head(car, {0, 1}, {1, 0});
    EXPECT_WAY(car.frames(1), 0.5f, 2.5f) << "the new push takes the place of the oldest one";
    EXPECT_WAY(car.frames(1), 1, 2);
    head(car, {0, 0}, {1, 0});
    EXPECT_WAY(car.frames(1), 1, 1.75f) << "the oldest speed is lost first";
    EXPECT_WAY(car.frames(20), 0.75f + 0.5f + 0.25f + 7, 1.5f + 1.25f + 1 + 0.75f + 0.5f + 0.25f);
}

TEST(AcceleratedVehicles, doTheSameAtAnotherPace) {
    for (const float pace : {0.5f, 1.0f, 2.0f}) {
        Mover car("'gravity': 0, 'moveType': 2, 'carAccelMove': true, 'forwardAccel': 0.02, 'forwardMaxMove': 3,"
                  "'forwardDecel': 0.02");
        head(car, {0, 1});
        const auto frames = [&](int count) { return car.frames(static_cast<int>(count / pace), pace).y; };
        EXPECT_NEAR(frames(150), 0.02f * 150 * 150 / 2, 4) << "it speeds up at " << pace;
        EXPECT_NEAR(frames(20), 60, 0.01f);
        head(car, {0, 0});
        EXPECT_NEAR(frames(160), 0.02f * 150 * 150 / 2, 4) << "it rolls out";
    }
}

TEST(AcceleratedVehicles, brakeBeforeTheyReverse) {
    Mover tank("'gravity': 0, 'moveType': 1, 'tankAccelMove': true, 'forwardAccel': 1, 'forwardMaxMove': 2.5,"
               "'backwardAccel': 0.5, 'backwardMaxMove': 1");
    head(tank, {0, 1});
    tank.frames(2);
    head(tank, {0, -1});
    EXPECT_WAY(tank.frames(1), 0, 1) << "half is eaten, half pushes back";
    EXPECT_WAY(tank.frames(1), 0, 0);
    EXPECT_WAY(tank.frames(10), 0, -0.5f - 9) << "up to its own limit";
}

TEST(AcceleratedVehicles, rollOnByTheGroundsSlip) {
    const struct { float slip, way; } cases[] = {{0, 0}, {50, 1 + 0}, {100, 20}};
    for (const auto& [slip, way] : cases) {
        Mover car("'gravity': 0, 'moveType': 2, 'carAccelMove': true, 'forwardAccel': 2, 'forwardMaxMove': 2,"
                  "'forwardDecel': 1");
        head(car, {0, 1});
        car.frames(1);
        head(car, {0, 0});
        car.movement->getWallSlip().current = slip;
        EXPECT_WAY(car.frames(10), 0, way) << "slip " << slip;
    }
}
