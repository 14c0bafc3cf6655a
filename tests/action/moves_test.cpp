#include "action/Commands.h"
#include "Lib/object/ObjectForceMove.h"
#include "Lib/object/ObjectMovement.h"
#include "Lib/object/ObjectVisible.h"
#include "Lib/scene/Camera.h"

#include <cmath>

using namespace norv;
using cocos2d::Vec2;

namespace {

constexpr const char* walker = "'group': 1, 'gravity': 0, 'horizontalMove': 2, 'verticalMove': 2";

testing::AssertionResult isAt(const Object* object, float x, float y) {
    const Vec2 place = object->getPosition();
    if (place.distance({x, y}) < 0.01f) return testing::AssertionSuccess();
    return testing::AssertionFailure() << "(" << place.x << ", " << place.y << ") instead of (" << x << ", " << y
                                       << ")";
}

std::string toOwner(const std::string& fields) { // a command that moves its owner
    return command(4, "objectMove",
                   with(fields,
                        "'targettingType': 1, 'targetObjectId': -2, 'targetQualifierId': -1, 'dispWhileMoving': "
                        "true, 'changeMoveSpeed': 100, 'centerQualifierId': -1"));
}

// Scenes of 60 and of 30 frames a second.
template<class Test>
void inBothModes(Test test, const std::string& members = "") {
    for (const int ticks : {1, 2}) {
        SCOPED_TRACE(ticks == 2 ? "30 frames" : "60 frames");
        SettledWorld world({object(with(members, walker)), object("'group': 2, 'gravity': 0")},
                           {placed(1, 100, 200), placed(2, 300, 200)}, "'horzScreenCount': 2, 'vertScreenCount': 2");
        GameManager::getInstance()->setFrameProgressScale(static_cast<float>(ticks));
        GameManager::getInstance()->setFrameRate(60 / ticks);
        test(world, [&](int sixtieths) { world.frames(sixtieths / ticks, static_cast<float>(ticks) / 60); });
    }
}

} // namespace

TEST(MoveObject, carriesObjectsToAPlaceInTime) {
    const struct {
        const char* fields;
        Vec2 end;
    } cases[] = {
        {"'moveType': 0, 'angle': 90, 'moveDistance': 120", {220, 200}},
        {"'moveType': 0, 'angle': 180, 'moveDistance': 60", {100, 260}},
        {"'moveType': 1, 'posX': 40, 'posY': 110", {40, 110}},
        {"'moveType': 3, 'centerObjectId': 2, 'centerAdjustX': 7, 'centerAdjustY': -5", {307, 195}},
        {"'moveType': 2, 'centerObjectId': 2", {300, 176}},
        {"'moveType': 2, 'centerObjectId': -1", {100, 200}},
        {"'moveType': 2, 'centerObjectId': 2, 'centerQualifierId': -2", {100, 200}}, // several objects are no place
    };
    for (const auto& [fields, end] : cases) {
        SCOPED_TRACE(fields);
        inBothModes([&](const ObjectWorld& world, auto pass) {
            const Object* object = world.at(1);
            run(object, toOwner(std::string(fields) + ", 'moveDuration300': 100"));
            pass(10);
            EXPECT_TRUE(isAt(object, (100 + end.x) / 2, (200 + end.y) / 2));
            pass(10);
            EXPECT_TRUE(isAt(object, end.x, end.y));
            pass(10);
            EXPECT_TRUE(isAt(object, end.x, end.y));
        });
    }
}

TEST(MoveObject, putsAnObjectToAPlaceAtOnceThatBeginsATemplateMoveThere) {
    SettledWorld world({object(walker)}, {placed(1, 100, 200)});
    run(world.at(1), toOwner("'moveType': 1, 'posX': 300, 'posY': 200, 'moveDuration300': 0"));
    run(world.at(1), command(0, "templateMove",
                             "'moveType': 0, 'horizontalMoveStartRight': true,"
                             "'horizontalInfinite': true"));
    world.frames(11);
    EXPECT_TRUE(isAt(world.at(1), 320, 200));
}

TEST(MoveObject, endsWhenAKeyLeadsElsewhereThatTheActionHeeds) {
    for (const bool isIgnored : {false, true}) {
        SCOPED_TRACE(isIgnored);
        const std::string dash = listed({action(isIgnored ? "'ignoreMoveInput': true" : "")});
        inBothModes(
            [&](const ObjectWorld& world, auto pass) {
                world.at(1)->setInputDirectionId(6);
                run(world.at(1), toOwner("'moveType': 0, 'angle': 270, 'moveDistance': 60, 'moveDuration300': 100"));
                pass(20);
                EXPECT_TRUE(isAt(world.at(1), isIgnored ? 40 : 100, 200));
            },
            "'actionList': " + dash);
    }
}

TEST(MoveObject, takesNoFrameLongerThanItsTime) {
    inBothModes([&](const ObjectWorld& world, auto pass) {
        for (int i = 0; i < 40; ++i) {
            run(world.at(1),
                toOwner("'moveType': 1, 'moveDuration300': 60, 'posX': " + std::to_string(100 + i * 37 % 401) +
                        ", 'posY': " + std::to_string(100 + i * 53 % 301)));
            pass(14); // in the last frame the object is already there
            EXPECT_FALSE(world.at(1)->getObjectMovement()->isForced()) << i;
        }
    });
}

TEST(MoveObject, endsExactlyAtThePlaceAfterALongWay) { // conditions compare with the numbers of the command
    inBothModes([&](const ObjectWorld& world, auto pass) {
        for (const Vec2 end : {Vec2(317, 181), Vec2(29, 430), Vec2(491, 92)}) {
            run(world.at(1), toOwner("'moveType': 1, 'moveDuration300': 3000, 'posX': " + std::to_string(int(end.x)) +
                                     ", 'posY': " + std::to_string(int(end.y))));
            pass(602);
            EXPECT_EQ(world.at(1)->getPosition().x, end.x);
            EXPECT_EQ(world.at(1)->getPosition().y, end.y);
        }
    });
}

TEST(MoveObject, letsObjectsWalkThereAtTheirOwnSpeed) {
    const struct {
        const char* fields;
        int frames;
        Vec2 end;
    } cases[] = {
        {"'moveType': 0, 'angle': 90, 'moveDistance': 120", 60, {220, 200}},
        {"'moveType': 1, 'posX': 100, 'posY': 101", 50, {100, 101}},
        {"'moveType': 1, 'posX': 200, 'posY': 300", 50, {200, 300}}, // 2 on each axis
        {"'moveType': 0, 'angle': 90, 'moveDistance': 120, 'changeMoveSpeed': 50", 120, {220, 200}},
        {"'moveType': 0, 'angle': 90, 'moveDistance': 120, 'changeMoveSpeed': 200", 30, {220, 200}},
    };
    for (const auto& [fields, frames, end] : cases) {
        SCOPED_TRACE(fields);
        inBothModes([&, frames = frames, end = end](const ObjectWorld& world, auto pass) {
            const Object* object = world.at(1);
            run(object, toOwner(std::string(fields) + ", 'useObjectParameter': true"));
            pass(frames - 4);
            EXPECT_FALSE(isAt(object, end.x, end.y));
            pass(4);
            EXPECT_TRUE(isAt(object, end.x, end.y));
            pass(20);
            EXPECT_TRUE(isAt(object, end.x, end.y));
            EXPECT_FALSE(object->getObjectMovement()->isForced());
        });
    }
}

// The object is on its way from 100 to 220 when the second command comes.
TEST(MoveObject, endsAWalkWhenAnotherCommandSendsTheWalkerElsewhere) {
    const auto head = [](const std::string& fields) {
        return command(38, "directionMove", "'directionId': -3, 'moveDistanceEnabled': true, " + fields);
    };
    const struct {
        std::string second;
        Vec2 end;
    } cases[] = {
        {toOwner("'moveType': 0, 'angle': 270, 'moveDistance': 60, 'moveDuration300': 60"), {100, 200}},
        {head("'direction': 0, 'moveDistance': 100"), {160, 100}},
        {head("'direction': 90, 'moveDistance': 100"), {260, 200}},
        {head("'direction': 45, 'moveDistance': 50"), {160 + 50 / std::sqrt(2.0f), 200 - 50 / std::sqrt(2.0f)}},
        {command(54, "displayDirectionMove", "'distanceOverride': true, 'moveDistance': 100"), {260, 200}},
    };
    for (const auto& [second, end] : cases) {
        SCOPED_TRACE(second);
        inBothModes([&, &second = second, end = end](const ObjectWorld& world, auto pass) {
            run(world.at(1), toOwner("'moveType': 1, 'posX': 220, 'posY': 200, 'useObjectParameter': true"));
            pass(30);
            EXPECT_TRUE(isAt(world.at(1), 160, 200));
            run(world.at(1), second);
            pass(100);
            EXPECT_TRUE(isAt(world.at(1), end.x, end.y));
        });
    }
}

TEST(MoveObject, losesNoPushThatComesInTheFrameInWhichAnotherCommandEndsTheWalk) {
    inBothModes([](const ObjectWorld& world, auto pass) {
        const Object* object = world.at(1);
        run(world.at(1), toOwner("'moveType': 1, 'posX': 220, 'posY': 200, 'useObjectParameter': true"));
        pass(30);
        const Vec2 place = object->toEngine(object->getPosition());
        object->getObjectMovement()->startForceMovePushPull(place, place + Vec2(0, 50));
        run(world.at(1), command(38, "directionMove", "'directionId': -3, 'direction': 270"));
        pass(30);
        EXPECT_NEAR(object->getPosition().y, 150, 0.01);
        EXPECT_LT(object->getPosition().x, 120);
    });
}

TEST(MoveObject, letsAWalkGoOnAfterPushes) {
    for (const Vec2 push : {Vec2(-30, 0), Vec2(0, 30), Vec2(10, -10)}) {
        SCOPED_TRACE(testing::Message() << push.x << " " << push.y);
        inBothModes([push](const ObjectWorld& world, auto pass) {
            const Object* object = world.at(1);
            run(object, toOwner("'moveType': 1, 'posX': 220, 'posY': 200, 'useObjectParameter': true"));
            pass(20);
            for (int i = 0; i < 3; ++i) {
                const Vec2 place = object->toEngine(object->getPosition());
                object->getObjectMovement()->startForceMovePushPull(place, place + push);
                pass(2);
            }
            EXPECT_FALSE(isAt(object, 220, 200));
            pass(140);
            EXPECT_TRUE(isAt(object, 220, 200));
            EXPECT_FALSE(object->getObjectMovement()->isForced());
        });
    }
}

TEST(MoveObject, leadsStraightToThePlace) {
    const struct {
        const char* name;
        std::string members;
        float ground; // what the ground adds to the speeds
        Vec2 end;
    } cases[] = {
        {"with acceleration",
         "'normalAccelMove': true, 'horizontalAccel': 0.1, 'verticalAccel': 0.1, 'horizontalMaxMove': 3,"
         "'verticalMaxMove': 3, 'horizontalDecel': 0.1, 'verticalDecel': 0.1",
         0,
         {190, 420}},
        {"slower up and down",
         "'actionList': " + listed({action("'moveSpeed': 70, 'upDownMoveSpeed': 40")}),
         0,
         {250, 290}},
        {"through mud, without a vertical speed", "'verticalMove': 0", -1, {200, 200}},
    };
    for (const auto& [name, members, ground, end] : cases) {
        SCOPED_TRACE(name);
        inBothModes(
            [&, ground = ground, end = end](const ObjectWorld& world, auto pass) {
                const Object* object = world.at(1);
                object->getObjectMovement()->getWallMoveSpeed().init(ground);
                object->getObjectMovement()->setMoveVelocity({-2, 0}); // left from an earlier move
                run(object, toOwner("'moveType': 1, 'useObjectParameter': true, 'posX': " + std::to_string(end.x) +
                                    ", 'posY': " + std::to_string(end.y)));
                const Vec2 start(100, 200), way = end - start;
                for (int i = 0; i < 20; ++i) {
                    pass(2);
                    EXPECT_NEAR((object->getPosition() - start).cross(way) / way.length(), 0, 0.01f);
                }
                EXPECT_FALSE(isAt(object, end.x, end.y));
                pass(200);
                EXPECT_TRUE(isAt(object, end.x, end.y));
            },
            members);
    }
}

TEST(MoveObject, followsTheScreen) {
    inBothModes([](const ObjectWorld& world, auto pass) {
        Camera* camera = world.scene->getCamera();
        const auto look = [&](float x, float y) {
            camera->setTargetType(0);
            camera->setPosition({x, y}, 0);
        };
        look(400, 500);
        pass(2);
        const Vec2 corner = camera->getNodePosition() + Vec2(0, 480);
        run(world.at(1), toOwner("'moveType': 1, 'posX': 30, 'posY': 40, 'moveInDisplayCoordinates': true,"
                                 "'followCameraMoving': true, 'moveDuration300': 100"));
        pass(10);
        look(460, 480);
        pass(10);
        EXPECT_NE(camera->getNodePosition() + Vec2(0, 480), corner);
        const Vec2 end = camera->getNodePosition() + Vec2(30, 480 - 40);
        EXPECT_TRUE(isAt(world.at(1), end.x, 960 - end.y));
    });
}

// The view scrolls by one unit a frame. The first and the third object are fixed in it, the second isn't.
TEST(MoveObject, leadsWhatIsFixedInTheViewToItsGoalThere) {
    const struct {
        const char* fields;
        Vec2 end;
        bool isInView = true;
    } cases[] = {
        {"'moveType': 0, 'angle': 180, 'moveDistance': 60", {100, 260}},
        {"'moveType': 1, 'posX': 160, 'posY': 200, 'moveInDisplayCoordinates': true", {160, 200}},
        {"'moveType': 1, 'posX': 160, 'posY': 200, 'moveInDisplayCoordinates': true, 'followCameraMoving': true",
         {160, 200}},
        {"'moveType': 3, 'centerObjectId': 3", {100, 300}},
        {"'moveType': 3, 'centerObjectId': 2", {300, 200}, false},
    };
    const std::string fixed = object(with("'fixedInCamera': true", walker));
    for (const auto& [fields, end, isInView] : cases) {
        for (const bool inTime : {false, true}) {
            if (inTime && !isInView) continue;
            SCOPED_TRACE(std::string(fields) + (inTime ? " in time" : " at its own speed"));
            SettledWorld world({fixed, object("'group': 2, 'gravity': 0"), fixed},
                               {placed(1, 100, 200), placed(2, 300, 200), placed(3, 100, 300)},
                               "'horzScreenCount': 3, 'screenAutoScroll': true, 'screenAutoScrollSpeed': 1,"
                               "'screenAutoScrollDirection': 90");
            const Object* object = world.at(1);
            const auto getScroll = [&] { return world.scene->getCamera()->getNodePosition().x; };
            const float scroll = getScroll();
            run(object, toOwner(with(fields, inTime ? "'moveDuration300': 100" : "'useObjectParameter': true")));
            for (int i = 0; i < 200 && object->getObjectMovement()->isForced(); ++i) world.frames(1);
            EXPECT_TRUE(isAt(object, end.x + (isInView ? getScroll() - scroll : 1), end.y));
        }
    }
}

TEST(MoveObject, hidesAndPausesObjectsOnTheWay) {
    SettledWorld world({object(walker)}, {placed(1, 100, 200)});
    const Object* object = world.at(1);
    const std::string move = toOwner("'moveType': 0, 'angle': 90, 'moveDistance': 60, 'moveDuration300': 50,"
                                     "'dispWhileMoving': false, 'stopActionWhileMoving': true");
    run(object, move);
    world.frames(5);
    run(object, move); // a second move before the first has ended
    world.frames(5);
    run(object, command(31, "switchVariableChange", "'swtch': true, 'switchObjectId': -2, 'switchId': 11"));
    EXPECT_FALSE(object->isVisible()) << "whichever of its switches is written";
    EXPECT_TRUE(object->getCurrentObjectAction()->getIgnored());
    world.frames(8);
    EXPECT_TRUE(object->isVisible());
    EXPECT_FALSE(object->getCurrentObjectAction()->getIgnored());
}

TEST(PushPull, pushesObjectsInTheField) {
    constexpr const char* ring = "'rectangle': false, 'circleDistance': 100, 'arcAngle': 360";
    constexpr const char* right = "'effectDirectionType': 0, 'effectDirection': 90, 'effectValue': 10";
    const struct {
        const char* name;
        std::string fields;
        float near, far; // ways by five frames of pushes, of objects 50 and 150 to the right of the field's middle
    } cases[] = {
        {"all round", std::string(ring) + "," + right, 50, 0},
        {"once", std::string(ring) + ", 'oneTimeEffect': true, " + right, 10, 0},
        {"weaker with the distance",
         std::string(ring) + ", 'oneTimeEffect': true, 'distanceEffect': true, 'nearValue': 100, 'farValue': 0, " +
             right,
         5, 0},
        {"a beam",
         std::string("'rectangle': true, 'rectangleDistance': 140, 'rectangleHeight': 10, 'angle': 90,") + right, 50,
         10}, // out of the field
        {"a beam the other way",
         std::string("'rectangle': true, 'rectangleDistance': 140, 'rectangleHeight': 10, 'angle': 270,") + right, 0,
         0},
        {"a fan to the right",
         std::string("'rectangle': false, 'circleDistance': 100, 'arcAngle': 60, 'angle': 90,") + right, 50, 0},
        {"without reach",
         std::string("'rectangle': false, 'arcAngle': 360, 'distanceEffect': true, 'nearValue': 100,") + right, 0, 0},
    };
    for (const auto& [name, fields, near, far] : cases) {
        SCOPED_TRACE(name);
        const std::string field =
            command(5, "objectPushPull", "'targettingType': 0, 'targetObjectGroup': -1, " + fields);
        ObjectWorld world({object(std::string(walker) + ", 'actionList': " + listed({action(commands({field}))})),
                           object("'group': 2, 'gravity': 0")},
                          {placed(1, 100, 200), placed(2, 150, 200), placed(2, 250, 200)});
        world.frames(6);
        EXPECT_TRUE(isAt(world.at(1), 100, 200));
        EXPECT_TRUE(isAt(world.at(2), 150 + near, 200));
        EXPECT_TRUE(isAt(world.at(3), 250 + far, 200));
    }
}

TEST(PushPull, carriesAsFarInLongerFrames) {
    const std::string push = command(5, "objectPushPull",
                                     "'targettingType': 0, 'targetObjectGroup': -1, 'rectangle': false,"
                                     "'circleDistance': 900, 'arcAngle': 360, 'effectDirectionType': 0,"
                                     "'effectDirection': 90, 'effectValue': 10");
    inBothModes(
        [](ObjectWorld& world, auto pass) {
            pass(2);
            const float before = world.at(2)->getPosition().x;
            pass(6);
            EXPECT_FLOAT_EQ(world.at(2)->getPosition().x - before, 60);

            world.frames(20, 0);
            pass(6);
            EXPECT_FLOAT_EQ(world.at(2)->getPosition().x - before, 120) << "the pushes of a stopped game don't add up";

            world.at(2)->setWaitDuration300(100);
            pass(20);
            const float rested = world.at(2)->getPosition().x;
            pass(2);
            EXPECT_LE(world.at(2)->getPosition().x - rested, 40) << "nor do those of its rest";
        },
        "'actionList': " + listed({action(commands({push}))}));
}

// A leap and a stop take effect in the object's next step, after both commands.
TEST(MoveObject, beginsBehindTheCommandBeforeIt) {
    const std::string leap = toOwner("'moveType': 1, 'posX': 300, 'posY': 200, 'moveDuration300': 0"),
                      stop = command(0, "templateMove", "'moveType': 6");
    for (const std::string& first : {leap, stop}) {
        for (const char* pace : {"'useObjectParameter': true", "'moveDuration300': 100"}) {
            SCOPED_TRACE(first + pace);
            inBothModes([&](const ObjectWorld& world, auto pass) {
                if (first == stop)
                    run(world.at(1), command(38, "directionMove", "'directionId': -3, 'direction': 270"));
                pass(10);
                run(world.at(1), first);
                run(world.at(1), toOwner(std::string("'moveType': 0, 'angle': 90, 'moveDistance': 40, ") + pace));
                pass(60);
                EXPECT_TRUE(isAt(world.at(1), first == leap ? 340 : 120, 200));
            });
        }
    }
}

// Pushes by 50 to the right. An attack of the same frame hits its victim where that stands at the end of the frame.
TEST(PushPull, throwsInTheNextFrameWhicheverActsFirst) {
    const std::string push =
        action(commands({command(5, "objectPushPull",
                                 "'targettingType': 0, 'targetObjectGroup': 2, 'rectangle': false,"
                                 "'circleDistance': 900, 'arcAngle': 360, 'effectDirection': 90, 'effectValue': 50,"
                                 "'oneTimeEffect': true")}));
    ObjectWorld world(
        {object("'group': 2, 'gravity': 0"), object("'group': 1, 'gravity': 0, 'actionList': " + listed({push}))},
        {placed(1, 100, 200), placed(2, 300, 200), placed(1, 100, 300)});
    for (const float x : {100, 150, 150}) {
        world.frames(1);
        EXPECT_TRUE(isAt(world.at(1), x, 200));
        EXPECT_TRUE(isAt(world.at(3), x, 300));
    }
    run(world.at(1), command(3, "objectChange", "'objectId': 1, 'actionId': 1, 'probability': 100"));
    world.frames(3);
    EXPECT_EQ(world.at(1)->getPosition().x, 150) << "its successor isn't thrown again";
}

// A push by 50 to the right comes in the frame in which the object begins something else.
TEST(PushPull, addsToWhatBeginsInTheSameFrame) {
    const struct {
        const char* name;
        std::string command;
        float end;
    } cases[] = {
        {"a walk by 60", toOwner("'moveType': 0, 'angle': 90, 'moveDistance': 60, 'useObjectParameter': true"), 210},
        {"a walk to 160", toOwner("'moveType': 1, 'posX': 160, 'posY': 200, 'useObjectParameter': true"), 160},
        {"a slide", toOwner("'moveType': 0, 'angle': 270, 'moveDistance': 30, 'moveDuration300': 50"), 120},
        {"a leap", toOwner("'moveType': 1, 'posX': 300, 'posY': 200, 'moveDuration300': 0"), 350},
        {"a template move", command(0, "templateMove", "'moveType': 6"), 150},
    };
    for (const auto& [name, begin, end] : cases) {
        for (const bool isPushedFirst : {true, false}) {
            SCOPED_TRACE(std::string(name) + (isPushedFirst ? " after the push" : " before the push"));
            inBothModes([&, &begin = begin, end = end](const ObjectWorld& world, auto pass) {
                const auto push = [&] { world.at(1)->getObjectMovement()->startForceMovePushPull({}, {25, 0}); };
                push();
                if (isPushedFirst) push();
                run(world.at(1), begin);
                if (!isPushedFirst) push();
                pass(60);
                EXPECT_TRUE(isAt(world.at(1), end, 200));
            });
        }
    }
}

// An object that is carried is put to its carrier's place in every frame.
TEST(PushPull, throwsNothingThatIsCarried) {
    SettledWorld world({object(walker)}, {placed(1, 100, 200)});
    for (int i = 0; i < 10; ++i) {
        run(world.at(1), toOwner("'moveType': 1, 'posX': 300, 'posY': 200, 'moveDuration300': 0"));
        if (i < 8) world.at(1)->getObjectMovement()->startForceMovePushPull({}, {25, 0});
        world.frames(1);
    }
    world.frames(5);
    EXPECT_TRUE(isAt(world.at(1), 300, 200));
}

TEST(PushPull, keepsNoDirectionForTheNextAction) {
    SettledWorld world({object(std::string(walker) + ", 'actionList': " + listed({action(), action("'id': 2")}))},
                       {placed(1, 300, 200)});
    run(world.at(1), command(38, "directionMove", "'directionId': -3, 'direction': 270"));
    world.at(1)->getObjectMovement()->startForceMovePushPull({}, {50, 0});
    world.frames(1);
    world.at(1)->playAction(2, -1, -1);
    world.frames(10);
    EXPECT_TRUE(isAt(world.at(1), 350, 200));
}

TEST(DirectionMoves, goTheirWay) {
    const struct {
        const char* name;
        std::string move;
        Vec2 way; // after 30 frames
    } cases[] = {
        {"for ever", command(38, "directionMove", "'direction': 270, 'directionId': -2"), {-60, 0}},
        {"for a distance",
         command(38, "directionMove",
                 "'direction': 45, 'directionId': -2, 'moveDistanceEnabled': true, 'moveDistance': 20"),
         {20 / std::sqrt(2.0f), -20 / std::sqrt(2.0f)}},
        {"where it looks", command(54, "displayDirectionMove", ""), {-60, 0}},
        {"backwards for a distance",
         command(54, "displayDirectionMove", "'reverse': true, 'distanceOverride': true, 'moveDistance': 31"),
         {31, 0}},
    };
    for (const auto& [name, move, way] : cases) {
        SCOPED_TRACE(name);
        inBothModes([&, &move = move, way = way](const ObjectWorld& world, auto pass) {
            Object* object = world.at(1);
            object->setDispDirection(4);
            object->updateDisplayDirectionVariable();
            run(object, command(0, "templateMove", "'moveType': 0, 'horizontalInfinite': true")); // ends with the next
            pass(2);
            const Vec2 start = object->getPosition();
            run(object, move);
            pass(30);
            EXPECT_TRUE(isAt(object, start.x + way.x, start.y + way.y));
        });
    }
}

TEST(DirectionMoves, driveTanks) {
    const struct {
        int pedal, wheel;
        Vec2 way;
        bool turns;
    } cases[] = {{1, 0, {60, 0}, false}, {2, 0, {-30, 0}, false}, {0, 1, {0, 0}, true}, {0, 0, {0, 0}, false}};
    for (const auto& [pedal, wheel, way, turns] : cases) {
        SCOPED_TRACE(testing::Message() << pedal << " " << wheel);
        SettledWorld world({object("'group': 1, 'gravity': 0, 'moveType': 1, 'forwardMove': 2, 'backwardMove': 1,"
                                   "'rightTurn': 3")},
                           {placed(1, 300, 200)});
        Object* object = world.at(1);
        object->getObjectMovement()->setDirection({1, 0});
        run(object, command(39, "forthBackMoveTurn",
                            "'moveType': " + std::to_string(pedal) + ", 'turnType': " + std::to_string(wheel) +
                                ", 'directionId': -2"));
        world.frames(30);
        EXPECT_TRUE(isAt(object, 300 + way.x, 200 + way.y));
        EXPECT_EQ(object->getObjectMovement()->getDirection() != Vec2(1, 0), turns);
    }
}

TEST(MoveLayer, takesAllThatBelongsToTheObject) {
    for (const int from : {1, 2}) { // the layer that is updated later, then the other layer
        SCOPED_TRACE(from);
        const int to = 3 - from;
        const std::string move = command(7, "layerMove", "'layerIndex': " + std::to_string(to - 1));
        SettledWorld world({object(walker), object()}, {placed(2, 300, 200), placed(2, 200, 200)});
        Object* object = world.create(1, {100, 200}, from);
        object->getObjectMovement()->setDirection({1, 0});
        object->addChildObject(world.at(1), {}, -1);
        world.at(2)->getPlayObjectData()->addLocking(object->getInstanceId());
        world.scene->getCamera()->setTargetObject(object, true);
        const ObjectRef remembered = object;
        world.frames(1);
        const int count = world.play()->getObjectData(1)->getInstanceCount();

        object->getCurrentObjectAction()->getObjCommandList().emplace_back(
            data::ObjectCommandData::create(Parsed("{" + with(move, "'id': 1") + "}")));
        world.frames(10);
        EXPECT_TRUE(isAt(object, 100 + 22, 200)) << "no frame is lost or had twice";
        EXPECT_EQ(object->getLayerId(), to);
        EXPECT_EQ(world.at(object->getInstanceId()), object);
        EXPECT_EQ(remembered.get(), object);
        EXPECT_EQ(world.play()->getObjectData(1)->getInstanceCount(), count);
        EXPECT_EQ(world.scene->getCamera()->getTargetObject(), object);
        EXPECT_TRUE(world.at(2)->getPlayObjectData()->isLocked(object->getInstanceId()));
        EXPECT_EQ(world.at(1)->getOwnParentObject(), object);
        EXPECT_EQ(world.at(1)->getPlayObjectData()->getParentObjectInstanceId(), object->getInstanceId());
        run(object, move); // the object is already on that layer
        object->removeSelf(false, false, 0);
        EXPECT_FALSE(remembered);
        world.frames(1);
    }
}
