#include "action/Commands.h"
#include "Allocations.h"
#include "bullet/Range.h"

#include <cmath>

using namespace norv;
using cocos2d::Vec2;

namespace {

// The frame in which each bullet of a volley is fired.
std::vector<int> leavingFrames(Range& range, int frames) {
    std::vector<int> left;
    for (int frame = 1; frame <= frames; ++frame) {
        range.turns(1);
        while (left.size() < range.bullets().size()) left.push_back(frame);
    }
    return left;
}

} // namespace

TEST(Firing, spreadsAVolley) {
    const struct {
        const char* name;
        const char* setting;
        std::vector<double> degrees;
    } rows[] = {
        {"one bullet", "'fireBulletCount': 1, 'oneDirectionSpreadRange': 60", {90}},
        {"an odd fan", "'fireBulletCount': 3, 'oneDirectionSpreadRange': 60", {90, 120, 60}},
        {"two", "'fireBulletCount': 2, 'oneDirectionSpreadRange': 60", {60, 120}},
        {"an even fan", "'fireBulletCount': 4, 'oneDirectionSpreadRange': 60", {82.5, 97.5, 67.5, 112.5}},
        {"to and fro",
         "'fireBulletCount': 8, 'oneDirectionSpreadRange': 45, 'oneDirectionSpreadType': 1",
         {90, 67.5, 45, 67.5, 90, 112.5, 135, 112.5}},
    };
    for (const auto& row : rows) {
        for (const bool isThirtyFrames : {false, true}) {
            SCOPED_TRACE(std::string(row.name) + (isThirtyFrames ? " at 30 frames" : ""));
            Range range(row.setting);
            if (isThirtyFrames) range.useThirtyFrames();
            range.fire();
            range.turns(1);
            range.turns(30 / range.steps());
            const auto bullets = range.bullets();
            ASSERT_EQ(bullets.size(), row.degrees.size());
            for (size_t i = 0; i < bullets.size(); ++i) {
                const double radians = row.degrees[i] * M_PI / 180;
                EXPECT_NEAR(Range::wayOf(bullets[i]).x, 30 * Range::speed * std::sin(radians), 0.01) << i;
                EXPECT_NEAR(Range::wayOf(bullets[i]).y, 30 * Range::speed * std::cos(radians), 0.01) << i;
            }
        }
    }
}

TEST(Firing, scattersAtRandomWithinTheRange) {
    Range range("'fireBulletCount': 50, 'oneDirectionSpreadRange': 30, 'oneDirectionSpreadType': 2");
    range.fire();
    range.turns(26);
    double lowest = 180, highest = 0;
    for (const Bullet* bullet : range.bullets()) {
        const Vec2 way = Range::wayOf(bullet);
        const double degrees = std::atan2(way.x, way.y) * 180 / M_PI;
        lowest = std::min(lowest, degrees);
        highest = std::max(highest, degrees);
        EXPECT_NEAR(way.length(), 100, 0.05);
    }
    EXPECT_GE(lowest, 59.9);
    EXPECT_LT(lowest, 75);
    EXPECT_GT(highest, 105);
    EXPECT_LE(highest, 120.1);
}

TEST(Firing, pointsWhereAFreelyTurningPictureLooks) {
    const std::string turning = listed({boxDirection("'autoGeneration': true")});
    const std::string animation =
        listed({boxAnimation("'motionList': " + listed({boxMotion("'directionList': " + turning)}))});
    for (const char* setting :
         {"'initialBulletLocus': 1", "'initialBulletLocus': 0, 'setActionDirectionToFireObjectDirection': true"}) {
        SCOPED_TRACE(setting);
        Range range(setting, {}, "", "", "'animationList': " + animation);
        range.shooter->getObjectMovement()->setDirection({1, 0});
        range.turns(1);
        range.shooter->getObjectMovement()->setDirection({}); // the shooter has stopped
        range.turns(1);
        range.fire();
        range.turns(1 + 10);
        ASSERT_EQ(range.bullets().size(), 1u);
        EXPECT_NEAR(Range::wayOf(range.bullets()[0]).x, 10 * Range::speed, 0.01);
        EXPECT_NEAR(Range::wayOf(range.bullets()[0]).y, 0, 0.01);
    }
}

TEST(Firing, letsTheBulletsOfAVolleyWaitForTheirTurn) {
    const std::string setting = "'fireBulletCount': 3, 'bulletInterval300': 30";
    {
        Range range(setting);
        range.fire();
        EXPECT_EQ(leavingFrames(range, 20), (std::vector{1, 7, 13}));
    }
    Range range(setting);
    range.useThirtyFrames();
    range.fire();
    EXPECT_EQ(leavingFrames(range, 20), (std::vector{1, 4, 7}));
    range.fire();
    range.turns(2);
    range.layer(2)->takeObjectOver(range.shooter);
    range.turns(20);
    EXPECT_EQ(range.bullets().size(), 6u) << "also from another layer";
}

TEST(Firing, keepsToTheMostBulletsThatMayFly) {
    Range range("'fireBulletCount': 3, 'dispBulletCount': 5, 'dispBulletUnlimited': false");
    for (int i = 0; i < 3; ++i) range.fire();
    range.turns(2);
    EXPECT_EQ(range.bullets().size(), 5u);
    range.bullets()[1]->removeSelf(false, false, 0);
    range.fire();
    range.turns(1);
    EXPECT_EQ(range.bullets().size(), 5u);
}

TEST(Firing, firesNothingForAnUnknownSettingOrObject) {
    Range range("'bulletObjectId': 77");
    range.fire();
    BulletManager::getInstance()->createBullet(range.shooter, 5, -1);
    range.turns(3);
    EXPECT_TRUE(range.bullets().empty());
}

TEST(Firing, dropsUnfiredBulletsWhenTheShooterEntersAnotherActionOrLeaves) {
    for (const bool goes : {false, true}) {
        Range range("'fireBulletCount': 3, 'bulletInterval300': 30", {}, "",
                    "'actionList': " + listed({action(), action()}));
        range.fire();
        range.turns(2);
        if (goes) {
            range.shooter->removeSelf(false, false, 0);
        } else {
            range.shooter->playAction(2, -1, -1);
        }
        range.turns(20);
        ASSERT_EQ(range.bullets().size(), 1u); // the first bullet flies on
        EXPECT_NEAR(Range::wayOf(range.bullets()[0]).x, 21 * Range::speed, 0.01);
    }
}

// The first bullets of a volley are on their way with the command, whatever the shooter does next.
TEST(Firing, isDoneWhenTheNextCommandBegins) {
    const std::string fire = command(9, "bulletFire", "'bulletId': 1, 'connectId': -1");
    for (const std::string& next : {actionExec(-2, -1, 1), changeInto(3), command(12), command(10), std::string()}) {
        Range range("'fireBulletCount': 2", {}, "",
                    with(next.empty() ? atItsEnd({fire}) : "",
                         "'disappearWhenHp0': true, 'actionList': " +
                             listed({action(), action(commands({fire, next})), action()})));
        if (next.empty()) {
            range.shooter->getPlayObjectData()->setHp(0);
        } else {
            range.shooter->playAction(2, -1, -1);
        }
        range.turns(5);
        EXPECT_EQ(range.bullets().size(), 2u) << next;
    }
}

TEST(Firing, isDoneAlsoByAShotThatEnds) {
    const std::string splinters = "'name': 'gun', 'bulletObjectId': 3, 'fireBulletCount': 4, "
                                  "'dispBulletUnlimited': true, 'initialBulletLocus': 3";
    Range range("", {},
                "'fireBulletSettingList': " + listed({splinters}) + ", " +
                    atItsEnd({command(9, "bulletFire", "'bulletId': 1, 'connectId': -1")}));
    range.fire();
    range.turns(2);
    range.bullets().at(0)->setLateRemove(true);
    range.turns(5);
    EXPECT_EQ(range.bullets().size(), 4u);
}

TEST(Firing, waitsForItsConnectionPoint) {
    // The point 3 is at the upper left corner of the picture, but not from the 6th to the 15th frame.
    const std::string point = "'timelineType': 3, 'id': 3, 'areaList': [" + key(0, "0, 0, 1, 1") + ", " +
                              key(6, "0, 0, 1, 1", "'valid': false") + ", " + key(16, "0, 0, 1, 1") + "]";
    const std::string picture =
        "'directionBit': 990, 'frameList': " + listed({frame(3000)}) + ", 'timelineInfoList': [{" + point + "}]";
    const std::string animation = "'originType': 2, 'motionList': " +
                                  listed({"'infiniteLoop': true, 'directionList': " + listed({direction(picture)})});
    Range range("'fireBulletCount': 3, 'bulletInterval300': 30", {}, "", "'animationId': 2",
                "'animationList': " + listed({boxAnimation(), animation}));
    range.fire(3);
    EXPECT_EQ(leavingFrames(range, 40),
              (std::vector{1, 16, 23})); // the last bullet was due in the 13th frame and lost ten
}

TEST(Firing, stopsWhileTheShooterStandsStill) {
    const struct {
        const char* name;
        void (*set)(const Range& range, bool stands);
    } cases[] = {{"its layer stands still", [](const Range& it, bool stands) { it.layer()->setActiveFlg(!stands); }},
                 {"it waits", [](const Range& it, bool stands) { it.shooter->setWaitDuration300(stands ? -1 : 0); }},
                 {"it gets no time", [](const Range& it, bool stands) { it.shooter->setTimeScale(stands ? 0 : 1); }}};
    for (const auto& [name, set] : cases) {
        Range range("'fireBulletCount': 2, 'bulletInterval300': 30");
        range.fire();
        range.turns(2);
        set(range, true);
        range.turns(20);
        EXPECT_EQ(range.bullets().size(), 1u) << name;
        set(range, false);
        range.turns(4);
        EXPECT_EQ(range.bullets().size(), 1u) << name;
        range.turns(1);
        EXPECT_EQ(range.bullets().size(), 2u) << name;
    }
}

// The shooter may go on to its next action right after that, which drops unfired bullets.
TEST(Firing, beginsWhileANewSceneSettles) {
    Range range("'fireBulletCount': 2, 'bulletInterval300': 30");
    range.fire();
    range.frames(2, 0);
    EXPECT_EQ(range.bullets().size(), 1u);
}

TEST(Firing, takesNoMemoryOnceAsManyBulletsHaveFlown) {
    Range range("'fireBulletCount': 10");
    const auto volley = [&range] {
        range.fire();
        range.turns(3);
        range.scene->forEachObject(Scene::sceneLayers, [](Object* object) {
            if (object->isBullet()) object->removeSelf(false, false, 0);
        });
        range.turns(1);
        cocos2d::AutoreleasePool::getInstance().clear();
    };
    for (int i = 0; i < 5; ++i) volley();
    const size_t before = allocations;
    for (int i = 0; i < 5; ++i) volley();
    EXPECT_EQ(allocations - before, 0u);
}
