#include "action/Commands.h"
#include "bullet/Range.h"

#include <cmath>

using namespace norv;
using cocos2d::Vec2;

namespace {

constexpr double degree = M_PI / 180;

// The way to the middle of an object, from which bullets measure all ways. Its position is the middle of its lower
// edge.
Vec2 middleOf(const Object* object) {
    const Vec2 middle = object->getCenterPosition();
    return {middle.x - 1600, 1000 - middle.y};
}

} // namespace

TEST(Flight, aimsAtTheNearestObjectInViewOfItsGroups) {
    // The view shows 640 × 480 units round the shooter.
    Range range("'initialBulletLocus': 2, 'towardObjectGroupBit': 2",
                {placed(3, 1800, 1224, "'id': 2"), placed(3, 1400, 1024, "'id': 3"), placed(3, 2400, 1024, "'id': 4"),
                 placed(1, 1610, 1024, "'id': 5"), placed(3, 1700, 1024, "'id': 6")});
    range.at(6)->setDisabled(true);
    range.fire();
    range.turns(26);
    ASSERT_EQ(range.bullets().size(), 1u);
    EXPECT_NEAR(Range::wayOf(range.bullets()[0]).x, -100, 0.01);
    EXPECT_NEAR(Range::wayOf(range.bullets()[0]).y, 0, 0.01);
}

TEST(Flight, aSpeedAndAShareOfGravityOfItsOwn) {
    Range range("'freeBulletMoveSpeedFlag': true, 'freeBulletMoveSpeed': 50, 'freeBulletGravityFlag': true,"
                "'freeBulletGravity': 75",
                {}, "", "'gravity': 0", "", "'gravityAccel': 0.5, 'gravityDirection': 180, ");
    range.fire();
    range.turns(1 + 20);
    ASSERT_EQ(range.bullets().size(), 1u);
    EXPECT_NEAR(Range::wayOf(range.bullets()[0]).x, 20 * Range::speed / 2, 0.01);
    EXPECT_NEAR(Range::wayOf(range.bullets()[0]).y, -0.125 * 20 * 21 / 2, 0.01); // a quarter of the scene's gravity
}

TEST(Flight, homesInAfterItsDelay) {
    for (const int steps : {1, 2}) {
        Range range("'nextBulletLocus': 1, 'oneDirectionAngle': 0, 'followLockedObjectPerformance': 100,"
                    "'followLockedObjectStartDelayStart300': 50, 'followLockedObjectStartDelayEnd300': 50",
                    {placed(3, 2000, 1024, "'id': 2")});
        if (steps == 2) range.useThirtyFrames();
        range.at(2)->getPlayObjectData()->addLocking(range.shooter->getInstanceId());
        range.fire();
        range.turns(1 + 8 / steps);
        const Bullet* bullet = range.bullets().at(0);
        EXPECT_NEAR(Range::wayOf(bullet).x, 0, 0.01);
        EXPECT_NEAR(Range::wayOf(bullet).y, 8 * Range::speed, 0.01);
        // The bullet arrives and stays on its target, however the target moves.
        range.turns(120 / steps);
        EXPECT_NEAR(middleOf(bullet).distance(middleOf(range.at(2))), 0, 0.01);
        range.at(2)->getObjectMovement()->setDirection({0, 1});
        range.turns(20 / steps);
        EXPECT_NEAR(middleOf(bullet).distance(middleOf(range.at(2))), 0, 0.01);
    }
}

TEST(Flight, turnsByAShareOfTheAngleInEachFrame) {
    // The first of two bullets starts 30 degrees to the left of its target.
    Range range("'fireBulletCount': 2, 'nextBulletLocus': 2, 'oneDirectionSpreadRange': 60,"
                "'followObjectInsideCameraPerformance': 50, 'followObjectInsideCameraTargetObjectGroupBit': 2",
                {placed(3, 1900, 1024, "'id': 2")});
    range.fire();
    range.turns(1);
    Vec2 expected = middleOf(range.bullets().at(0));
    const Vec2 target = middleOf(range.at(2));
    double heading = 60 * degree; // 0 up; the first frame of the flight chooses the target
    for (int frame = 0; frame < 40; ++frame) {
        range.turns(1);
        if (frame > 0) {
            const Vec2 way = target - expected;
            heading += (std::atan2(way.x, way.y) - heading) / 4; // a performance of 50 % turns by a quarter
        }
        expected += Vec2(static_cast<float>(std::sin(heading)), static_cast<float>(std::cos(heading))) * Range::speed;
        EXPECT_NEAR(middleOf(range.bullets().at(0)).distance(expected), 0, 0.01 + 0.001 * frame) << frame;
    }
}

TEST(Flight, fliesStraightOnWithoutATarget) {
    Range range("'nextBulletLocus': 1, 'followLockedObjectPerformance': 100", {placed(3, 1600, 800, "'id': 2")});
    range.fire();
    range.turns(31);
    EXPECT_NEAR(Range::wayOf(range.bullets().at(0)).x, 30 * Range::speed, 0.01);
    EXPECT_NEAR(Range::wayOf(range.bullets().at(0)).y, 0, 0.01);
}

TEST(Flight, fliesOnWhenItsTargetFallsAsleep) {
    for (const int turnsBefore : {11, 70}) { // on its way, and when it stays on the target
        Range range("'nextBulletLocus': 2, 'followObjectInsideCameraPerformance': 100,"
                    "'followObjectInsideCameraTargetObjectGroupBit': 2",
                    {placed(3, 1800, 1024, "'id': 2")});
        range.fire();
        range.turns(turnsBefore);
        range.at(2)->setDisabled(true);
        range.turns(60);
        EXPECT_GT(Range::wayOf(range.bullets().at(0)).x, 250) << turnsBefore;
    }
}

TEST(Flight, aBoomerangSlowsDownTurnsAndComesBackFaster) {
    for (const int steps : {1, 2}) {
        Range range("'nextBulletLocus': 3, 'boomerangTurnDuration300': 150, 'boomerangDecelBeforeTurn': true,"
                    "'boomerangComebackPerformance': 100");
        if (steps == 2) range.useThirtyFrames();
        range.fire();
        range.turns(1);
        const double ticks = 5 * steps;
        double way = Range::speed * steps; // its first frame at full speed
        for (double t = 2 * ticks; t < 150; t += ticks) way += std::pow((150 - t) / 150, 2) * Range::speed * steps;
        range.turns(30 / steps);
        const Bullet* bullet = range.bullets().at(0);
        EXPECT_NEAR(Range::wayOf(bullet).x, way, 0.01);
        const Vec2 turningPoint = middleOf(bullet);
        double wayBack = 0;
        for (double t = ticks; t <= 70; t += ticks) wayBack += std::pow(t / 150, 2) * Range::speed * steps;
        range.turns(static_cast<int>(70 / ticks));
        EXPECT_NEAR(middleOf(bullet).distance(turningPoint), wayBack, 0.01);
        const double left = middleOf(bullet).length(); // straight to the middle of the shooter
        EXPECT_NEAR(left + wayBack, turningPoint.length(), 0.01);
    }
}

TEST(Flight, aBoomerangWithoutTurnTimeTurnsAtOnce) {
    Range range("'nextBulletLocus': 3, 'boomerangTurnDuration300': 0, 'boomerangDecelBeforeTurn': true,"
                "'boomerangComebackPerformance': 0");
    range.fire();
    range.turns(1 + 1 + 10); // out in the first frame
    const Vec2 way = Range::wayOf(range.bullets().at(0));
    EXPECT_TRUE(std::isfinite(way.x) && std::isfinite(way.y));
    EXPECT_LT(way.x, 0);
}

TEST(Flight, takesTheSameWayInSlowMotion) {
    for (const char* next :
         {"'nextBulletLocus': 3, 'boomerangTurnDuration300': 100, 'boomerangComebackPerformance': 40",
          "'fireBulletCount': 2, 'nextBulletLocus': 2, 'oneDirectionSpreadRange': 120,"
          "'followObjectInsideCameraPerformance': 20, 'followObjectInsideCameraTargetObjectGroupBit': 2"}) {
        SCOPED_TRACE(next);
        Vec2 ends[2];
        for (const int frames : {1, 2}) { // for the way of one
            Range range(next, {placed(3, 1900, 1024, "'id': 2")});
            run(range.shooter, command(33, "gameSpeedChange",
                                       "'targetObject': true, 'targettingType': 0, 'targetObjectGroup': 2,"
                                       "'durationUnlimited': true, 'gameSpeed': " +
                                           std::to_string(100 / frames)));
            range.fire();
            range.turns(1 + 35 * frames);
            ends[frames - 1] = middleOf(range.bullets().at(0));
        }
        EXPECT_LT(ends[0].distance(ends[1]), 2 * Range::speed);
    }
}

TEST(Flight, takesTheSameWayAfterAWait) {
    Vec2 ends[2];
    for (const bool waits : {false, true}) {
        Range range("'nextBulletLocus': 3, 'boomerangTurnDuration300': 100, 'boomerangComebackPerformance': 40");
        range.fire();
        range.turns(10);
        Bullet* bullet = range.bullets().at(0);
        bullet->setWaitDuration300(waits ? -1 : 0);
        if (waits) range.turns(30);
        bullet->setWaitDuration300(0);
        range.turns(20);
        ends[waits] = middleOf(bullet);
    }
    EXPECT_EQ(ends[0], ends[1]);
}

TEST(Flight, aBoomerangFliesOnOverTheLastPlaceOfItsShooter) {
    Range range("'nextBulletLocus': 3, 'boomerangTurnDuration300': 100, 'boomerangComebackPerformance': 100");
    range.fire();
    range.turns(10);
    range.shooter->removeSelf(false, false, 0);
    cocos2d::AutoreleasePool::getInstance().clear();
    range.turns(30);
    EXPECT_LT(middleOf(range.bullets().at(0)).length(), 2 * Range::speed);
    range.turns(60);
    EXPECT_LT(Range::wayOf(range.bullets().at(0)).x, -200);
}

TEST(Flight, aBoomerangFindsAShooterThatWasHiddenOrHasChanged) {
    for (const bool changes : {false, true}) {
        Range range("'nextBulletLocus': 3, 'boomerangTurnDuration300': 100, 'boomerangComebackPerformance': 100");
        range.fire();
        range.turns(25);
        if (changes) {
            run(range.shooter, changeInto(3, "'useConnect': false, 'adjustY': 40"));
        } else {
            range.shooter->setDisabled(true);
            range.turns(1);
            range.shooter->setDisabled(false);
        }
        range.turns(60);
        const Object* shooter = range.scene->getObjectInstance(changes ? 3 : 1, -1, Scene::sceneLayers);
        ASSERT_TRUE(shooter);
        EXPECT_LT(middleOf(range.bullets().at(0)).distance(middleOf(shooter)), 2 * Range::speed) << changes;
    }
}

TEST(Flight, endsWhenAnActionOfItsOwnBegins) {
    Range range("'nextBulletLocus': 3, 'boomerangTurnDuration300': 50, 'boomerangComebackPerformance': 100", {},
                "'actionList': " + listed({action(), action()}));
    range.fire();
    range.turns(5);
    Bullet* bullet = range.bullets().at(0);
    bullet->playAction(2, -1, -1);
    EXPECT_TRUE(bullet->getBulletIgnored());
    const Vec2 place = Range::wayOf(bullet);
    range.turns(30);
    EXPECT_GE(Range::wayOf(bullet).x, place.x);
}

TEST(Flight, survivesItsShooterAndItsTarget) {
    for (const char* next : {"'nextBulletLocus': 1, 'followLockedObjectPerformance': 50",
                             "'nextBulletLocus': 3, 'boomerangTurnDuration300': 20, 'initialBulletLocus': 2,"
                             "'towardObjectGroupBit': 2, 'boomerangComebackPerformance': 50"}) {
        Range range(next, {placed(3, 1800, 1024, "'id': 2")});
        range.at(2)->getPlayObjectData()->addLocking(range.shooter->getInstanceId());
        range.fire();
        range.turns(3);
        range.at(2)->removeSelf(false, false, 0);
        range.shooter->removeSelf(false, false, 0);
        cocos2d::AutoreleasePool::getInstance().clear();
        range.turns(60);
        ASSERT_EQ(range.bullets().size(), 1u);
        EXPECT_TRUE(std::isfinite(Range::wayOf(range.bullets()[0]).x));
    }
}
