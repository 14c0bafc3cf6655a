#include "data/ObjectReappearData.h"
#include "Lib/object/ObjectCourseMove.h"
#include "Lib/object/ObjectMovement.h"
#include "Lib/scene/Camera.h"
#include "Lib/walls/ObjectCollision.h"
#include "object/World.h"
#include "plugins/ObjectLoopMove.h"

#include <gtest/gtest.h>

#include <cmath>

using namespace cocos2d;
using namespace norv;

namespace {

enum { line = 1, curve = 2, circle = 3 };

std::string point(int id, int x, int y, double speed, const std::string& members = "") {
    return with(members, "'id': " + std::to_string(id) + ", 'offsetX': " + std::to_string(x) +
                             ", 'offsetY': " + std::to_string(y) + ", 'move': " + std::to_string(speed));
}

// A course at (200, 200); its part stands second in the scene's list.
std::string course(int type, std::initializer_list<std::string> points, const std::string& members = "") {
    std::string list;
    for (const std::string& one : points) list += (list.empty() ? "{" : ", {") + one + "}";
    const char* const names[] = {"", "lineCourse", "curveCourse", "circleCourse"};
    return "'partType': 2, 'layerIndex': 0, 'othersType': " + std::to_string(type) + ", '" + names[type] + "': {" +
           with(members, "'x': 200, 'y': 200, 'radiusX': 100, 'radiusY': 100, 'pointList': [" + list + "]") + "}";
}

std::string follower(int startPointId = 1) {
    return placed(1, 0, 0, "'courseScenePartId': 2, 'courseStartPointId': " + std::to_string(startPointId));
}

// A running scene at one of the two frame rates. Tests count frames of 1/60 s.
class CourseWorld : public ObjectWorld {
public:
    CourseWorld(bool isThirtyFrames, std::initializer_list<std::string> objects,
                std::initializer_list<std::string> placements, const std::string& sceneMembers = "",
                const std::string& projectMembers = "")
        : ObjectWorld(objects, placements, sceneMembers, projectMembers), mStep(isThirtyFrames ? 2 : 1) {
        GameManager::getInstance()->setFrameProgressScale(static_cast<float>(mStep));
        run(mStep); // the frame that puts followers on their courses
    }
    void run(int count) { frames(count / mStep, static_cast<float>(mStep) / 60); }

private:
    const int mStep;
};

const std::string plain = object("'gravity': 0");
const std::string platform = object("'gravity': 0, 'pushedbackByObject': false, 'collideWithObjectGroupBit': 7");

#define EXPECT_PLACE(object, expectedX, expectedY, tolerance)                                                          \
    EXPECT_NEAR((object)->getPosition().x, expectedX, tolerance);                                                      \
    EXPECT_NEAR((object)->getPosition().y, expectedY, tolerance)

struct Ride {
    const char* name;
    std::string course;
    struct Stop {
        int frame;
        float x, y; // from the course's own place
    };
    std::vector<Stop> stops;
    int startPointId = 1;
    float tolerance = 0.01f;
};

const std::string thereAndBack = "'endReverseMove': true, 'loopCount': 2";
const std::string endless = "'loopUnlimited': true";

const Ride rides[] = {
    {"stays at the end",
     course(line, {point(1, 0, 0, 5), point(2, 100, 0, 5)}),
     {{10, 50, 0}, {20, 100, 0}, {30, 100, 0}}},
    {"turns back once",
     course(line, {point(1, 0, 0, 5), point(2, 100, 0, 10)}, thereAndBack),
     {{20, 100, 0}, {26, 40, 0}, {30, 0, 0}, {40, 0, 0}}},
    {"each span has its own speed",
     course(line, {point(1, 0, 0, 4), point(2, 30, 0, 8), point(3, 30, 40, 5)},
            "'connectEndAndStart': true," + endless),
     {{6, 24, 0}, {8, 30, 4}, {12, 30, 36}, {20, 7.5f, 10}, {24, 6, 0}}},
    {"starts in the middle",
     course(line, {point(1, 0, 0, 5), point(7, 50, 0, 5), point(3, 50, 50, 5)}),
     {{4, 50, 20}, {20, 50, 50}},
     7},
    {"clockwise",
     course(circle, {point(1, 0, -100, 6.2832)}, endless),
     {{26, 99.8f, 6.28f}, {50, 0, 100}, {150, 0, 100}},
     1,
     0.1f},
    {"counter-clockwise, once",
     course(circle, {point(1, 0, -100, 6.2832)}, "'reverseCourse': true"),
     {{24, -99.8f, -6.28f}, {50, 0, 100}, {102, 0, -100}, {140, 0, -100}},
     1,
     0.1f},
    {"an ellipse from its right end",
     course(circle, {point(1, 100, 0, 5), point(2, 0, 50, 5)}, "'radiusY': 50"),
     {{24, 1.1f, 50}, {100, 100, 0}},
     9, // unknown: the first
     0.1f},
    {"nowhere to go", course(line, {point(1, 10, 0, 5)}, endless), {{10, 10, 0}}},
    {"no points", course(circle, {}), {{10, 0, -100}}},
};

} // namespace

TEST(Course, leadsItsFollowers) {
    for (const Ride& ride : rides) {
        for (const bool thirtyFrames : {false, true}) {
            SCOPED_TRACE(std::string(ride.name) + (thirtyFrames ? ", 30 frames" : ""));
            CourseWorld world(thirtyFrames, {plain}, {follower(ride.startPointId), ride.course});
            int frame = 0;
            for (const Ride::Stop& stop : ride.stops) {
                world.run(stop.frame - frame);
                frame = stop.frame;
                SCOPED_TRACE(frame);
                EXPECT_PLACE(world.at(1), 200 + stop.x, 200 + stop.y, ride.tolerance);
            }
        }
    }
}

TEST(Course, followsTheSpeedOfTheGame) {
    CourseWorld world(false, {plain}, {follower(), course(line, {point(1, 0, 0, 4), point(2, 300, 0, 4)})});
    for (const float speed : {0.5f, 2.0f}) {
        const float before = world.at(1)->getPosition().x;
        world.at(1)->setTimeScale(speed);
        world.run(10);
        EXPECT_NEAR(world.at(1)->getPosition().x - before, 40 * speed, 0.01f);
    }
}

TEST(Course, bendsThroughThePointsOfACurve) {
    CourseWorld world(false, {plain},
                      {follower(), course(curve, {point(1, 0, 0, 2), point(2, 100, -100, 2), point(3, 200, 0, 2)})});
    for (int frame = 0; frame < 60; ++frame) {
        world.run(1);
        const Vec2 place = world.at(1)->getPosition() - Vec2(200, 200);
        const float share = place.x / 100; // of the first span; a natural spline is a cubic there
        EXPECT_NEAR(place.y, -150 * share + 50 * share * share * share, 0.2f) << frame;
    }
    world.run(300);
    EXPECT_PLACE(world.at(1), 400, 200, 0.01f);
}

TEST(Course, startsAgainWithoutMovingThere) {
    CourseWorld world(false, {plain}, {follower(), course(line, {point(1, 0, 0, 5), point(2, 100, 0, 5)}, endless)});
    for (const float expected : {100.0f, 0.0f, 5.0f}) {
        world.run(expected == 100 ? 20 : 1);
        EXPECT_PLACE(world.at(1), 200 + expected, 200, 0.01f);
        EXPECT_EQ(world.at(1)->getObjectCourseMove()->getMove(), Vec2(expected == 0 ? 0 : 5, 0));
    }
}

// A new scene settles in two frames without time.
TEST(Course, startsInAWallWithoutALeapOutOfIt) {
    const std::string hill = "'partType': 2, 'layerIndex': 0, 'othersType': 4, 'slope': {'startX': 100, 'startY': 220,"
                             "'endX': 300, 'endY': 160}";
    ObjectWorld world({platform}, {placed(1, 200, 200, "'courseScenePartId': 2, 'courseStartPointId': 1"),
                                   course(line, {point(1, 0, 0, 5), point(2, 100, 0, 5)}), hill});
    world.frames(2, 0);
    EXPECT_PLACE(world.at(1), 200, 200, 0.01f);
}

// Each object waits at the point by itself, and every arrival counts.
TEST(Course, holdsObjectsWhereASwitchIsOffAndCountsArrivals) {
    const std::string gate = "'switchObjectId': 0, 'switchId': 100",
                      count = "'switchVariableAssignList': [{'swtch': false, 'switchId': -1, 'switchObjectId': -1,"
                              "'switchQualifierId': -1, 'switchValue': 0, 'variableId': 100, 'variableObjectId': 0,"
                              "'variableQualifierId': -1, 'variableAssignValueType': 0, 'variableAssignOperator': 1,"
                              "'assignValue': 1, 'assignVariableId': -1, 'assignVariableObjectId': -1,"
                              "'assignVariableQualifierId': -1, 'randomMin': 0, 'randomMax': 0, 'assignScript': ''}]";
    const std::string held = course(
        line, {point(1, 0, 0, 5), point(2, 50, 0, 5, with(gate, count)), point(3, 100, 0, 5), point(4, 150, 0, 5)});
    for (const bool thirtyFrames : {false, true}) {
        CourseWorld world(thirtyFrames, {plain}, {follower(), held, follower(3)}, "",
                          "'switchList': [{'id': 100}], 'variableList': [{'id': 100}]");
        world.run(30);
        EXPECT_PLACE(world.at(1), 250, 200, 0.01f);
        EXPECT_PLACE(world.at(3), 350, 200, 0.01f);
        EXPECT_EQ(world.play()->getCommonVariableData(100)->getValue(), 1);
        world.play()->getCommonSwitchData(100)->setValue(true);
        world.run(4);
        EXPECT_PLACE(world.at(1), 270, 200, 0.01f);
        EXPECT_EQ(world.play()->getCommonVariableData(100)->getValue(), 1);
    }
}

TEST(Course, goesOnFromWhereItWasSaved) {
    CourseWorld world(false, {plain},
                      {follower(), course(line, {point(1, 0, 0, 5), point(2, 100, 0, 7), point(3, 100, 50, 3)},
                                          "'endReverseMove': true," + endless)});
    Object *first = world.at(1), *restored = world.create(1, {0, 0});
    for (const int frames : {7, 30, 40}) { // on its way there and back
        world.run(frames);
        CourseMoveLoadData* saved = CourseMoveLoadData::create();
        static_cast<CourseProgress&>(*saved) = *first->getObjectCourseMove();
        restored->getObjectReappearData()->setInitialCourseId(2);
        restored->getObjectReappearData()->setInitialCoursePointId(1);
        restored->setPosition(first->getPosition());
        restored->setCourseMoveLoadData(saved);
        restored->setUpdateOneshot(true);
        for (int frame = 0; frame < 30; ++frame) {
            world.run(1);
            EXPECT_EQ(restored->getPosition(), first->getPosition()) << frames << ", " << frame;
        }
    }

    CourseMoveLoadData* damaged = CourseMoveLoadData::create();
    damaged->setMoveDist(std::nanf(""));
    damaged->setCurrentPointIdx(99);
    restored->setCourseMoveLoadData(damaged);
    restored->setUpdateOneshot(true);
    world.run(1);
    EXPECT_TRUE(Rect(200, 200, 100, 50).containsPoint(restored->getPosition()));
}

TEST(Course, movesNothingWhenTheSceneLacksIt) {
    CourseWorld world(false, {plain}, {placed(1, 120, 130, "'courseScenePartId': 7, 'courseStartPointId': 1")});
    EXPECT_PLACE(world.at(1), 120, 130, 0);
}

TEST(Course, leadsCameras) {
    const std::string camera = "'partType': 2, 'othersType': 0, 'camera': {'followTargetType': 0, 'objectId': -1,"
                               "'courseScenePartId': 2, 'startPointId': 1, 'switchId': 10}";
    CourseWorld world(false, {plain}, {camera, course(line, {point(1, 200, 40, 5), point(2, 300, 40, 5)})},
                      "'horzScreenCount': 2");
    const auto x = [&world] { return world.scene->getCamera()->getPosition().x; };
    EXPECT_EQ(x(), 400) << "it begins at the start of the course";
    world.run(10);
    world.scene->setWaitDuration300(-1);
    world.run(30);
    EXPECT_NEAR(x(), 450, 5.01f) << "the course stands still with the world";
    world.scene->setWaitDuration300(0);
    world.run(20);
    EXPECT_NEAR(x(), 500, 0.01f);

    data::PlaySwitchData* isOn = world.play()->getCommonSwitchData(data::ProjectSwitchInitialCamera);
    isOn->setValue(false);
    world.run(1);
    isOn->setValue(true);
    world.run(12);
    EXPECT_NEAR(x(), 450, 5.01f) << "a second ride begins anew";
}

// --- lifts ---

TEST(Lift, carriesObjectsThatStandOnIt) {
    const struct {
        const char* name;
        int x, y; // of the lift's way, in 40 frames
    } ways[] = {{"up", 0, -80},       {"down", 0, 80},           {"left", -80, 0},
                {"right", 80, 0},     {"up and right", 60, -80}, {"down and left", -60, 80},
                {"fast down", 0, 200}};
    for (const auto& way : ways) {
        for (const bool thirtyFrames : {false, true}) {
            SCOPED_TRACE(std::string(way.name) + (thirtyFrames ? ", 30 frames" : ""));
            const double length = std::hypot(way.x, way.y);
            CourseWorld world(thirtyFrames, {platform, object("'collideWithObjectGroupBit': 7")},
                              {follower(),
                               course(line, {point(1, 0, 0, length / 40), point(2, way.x, way.y, 1)},
                                      "'endReverseMove': true," + endless),
                               placed(2, 205, 152)},
                              "'gravityAccel': 0.5, 'gravityDirection': 180");
            for (int frame = 0; frame < 36; frame += 2) {
                world.run(2);
                const Vec2 distance = world.at(3)->getPosition() - world.at(1)->getPosition();
                EXPECT_NEAR(distance.x, 5, 1.01f) << frame; // the whole units between lift and object stay the same
                EXPECT_NEAR(distance.y, -48, 0.01f) << frame;
            }
        }
    }
}

TEST(Lift, carriesObjectsThatStandOnItsChild) {
    const std::string board = with("'followType': 1", platform), rider = object("'collideWithObjectGroupBit': 7");
    for (const Vec2 way : {Vec2(80, 0), Vec2(-80, 0), Vec2(0, 80), Vec2(0, -80)}) { // in 40 frames
        for (const int step : {1, 2}) {
            SCOPED_TRACE(testing::Message() << way.x << ", " << way.y << ", frames of " << step);
            CourseWorld world(
                step == 2, {platform, rider, board},
                {follower(),
                 course(line, {point(1, 0, 0, 2), point(2, static_cast<int>(way.x), static_cast<int>(way.y), 1)}),
                 placed(2, 305, 152), placed(3, 300, 200)},
                "'gravityAccel': 0.5, 'gravityDirection': 180");
            world.at(1)->addChildObject(world.at(4), {100, 24}, -1);
            for (int frame = 0; frame < 36; frame += 2) {
                world.run(2);
                const Vec2 distance = world.at(3)->getPosition() - world.at(4)->getPosition();
                EXPECT_NEAR(distance.x, 5, 1.01f) << frame;
                EXPECT_NEAR(distance.y, -48, 0.01f) << frame;
            }
        }
    }
}

TEST(Lift, carriesObjectsThatStandOnTheTrayOfAWalker) {
    const std::string tray = with("'followType': 1", platform), rider = object("'collideWithObjectGroupBit': 7");
    ObjectWorld world({object("'gravity': 0, 'horizontalMove': 3"), rider, tray},
                      {placed(1, 200, 200), placed(2, 305, 152), placed(3, 300, 200)},
                      "'gravityAccel': 0.5, 'gravityDirection': 180");
    world.at(1)->addChildObject(world.at(3), {100, 24}, -1);
    world.frames(2);
    for (const float way : {1.0f, -1.0f}) {
        world.at(1)->getObjectMovement()->setDirection({way, 0});
        for (int frame = 0; frame < 5; ++frame) {
            world.frames(1);
            EXPECT_EQ(world.at(2)->getPosition().x - world.at(3)->getPosition().x, 5) << way << ", frame " << frame;
        }
    }
    EXPECT_EQ(world.at(3)->getPosition().x, 300);
}

// --- loopings ---

namespace {

// A circle of radius 100 whose foot is (300, 400), with ramps of 50. Its part stands second in the scene's list.
std::string looping(const std::string& members = "") {
    return "'partType': 2, 'layerIndex': 0, 'othersType': 5, 'loop': {" +
           with(members, "'x': 300, 'y': 300, 'radius': 100, 'startX': 250, 'startY': 400, 'endX': 350, 'endY': 400") +
           "}";
}

// An object that runs at 10 units a frame to the looping's entry from the left, or to its exit from the right.
struct Runner : CourseWorld {
    Runner(bool thirtyFrames, const std::string& loop, int direction = 1)
        : CourseWorld(thirtyFrames, {object("'gravity': 0, 'horizontalMove': 10")},
                      {placed(1, 300 - direction * 90, 400), loop}),
          hero(at(1)), direction(direction) {
        hero->getObjectMovement()->setDirection({static_cast<float>(direction), 0});
        run(4);
        hero->getObjectCollision()->updateLoopCourse();
    }
    bool isLooping() const { return hero->getObjectLoopMove() && hero->getObjectLoopMove()->getMoving(); }

    Object* const hero;
    const int direction;
};

} // namespace

TEST(Looping, turnsARunningObjectAndReleasesItAtTheEnd) {
    const float round = 2 * static_cast<float>(M_PI) * 100;
    for (const bool thirtyFrames : {false, true}) {
        for (const int direction : {1, -1}) {
            SCOPED_TRACE(direction * (thirtyFrames ? 30 : 60));
            Runner runner(thirtyFrames, looping("'moveToEnd': true"), direction);
            ASSERT_TRUE(runner.isLooping());
            EXPECT_TRUE(runner.hero->isLoopingByItself());
            runner.run(4);
            EXPECT_PLACE(runner.hero, 300 - direction * 10, 400, 0.01f);
            runner.run(32);
            const float angle = (360 - 50) / round * 2 * static_cast<float>(M_PI);
            EXPECT_PLACE(runner.hero, 300 + direction * 100 * std::sin(angle), 300 + 100 * std::cos(angle), 0.01f);
            EXPECT_NEAR(std::remainder(runner.hero->getRotation() + direction * angle * 180 / M_PI, 360), 0, 0.01);
            runner.run(36);
            EXPECT_TRUE(runner.isLooping()) << "after 72 frames";
            runner.run(2);
            EXPECT_FALSE(runner.isLooping());
            EXPECT_EQ(runner.hero->getRotation(), 0);
            const float x = runner.hero->getPosition().x;
            runner.run(2);
            EXPECT_PLACE(runner.hero, x + direction * 20, 400, 0.01f);
        }
    }
}

TEST(Looping, isLeftWhenNoKeySteersAlong) {
    Runner runner(false, looping());
    for (int frame = 0; frame < 20; ++frame) {
        runner.hero->setInputDirectionId(6);
        runner.hero->getObjectLoopMove()->update(1 / 60.0f);
    }
    EXPECT_TRUE(runner.isLooping());
    EXPECT_NE(runner.hero->getRotation(), 0);
    runner.hero->setInputDirectionId(4);
    runner.hero->getObjectLoopMove()->update(1 / 60.0f);
    EXPECT_FALSE(runner.isLooping());
    EXPECT_EQ(runner.hero->getRotation(), 0);
}

TEST(Looping, isClosedToSomeObjects) {
    const struct {
        const char* members;
        int direction;
        bool enters;
    } cases[] = {{"'disabledFromLeft': true", 1, false},
                 {"'disabledFromLeft': true", -1, true},
                 {"'disabledFromRight': true", -1, false},
                 {"'needMoveFlag': true, 'needMove': 10", 1, true},
                 {"'needMoveFlag': true, 'needMove': 11", 1, false}};
    for (const auto& [members, direction, enters] : cases) {
        for (const bool thirtyFrames : {false, true}) {
            const Runner runner(thirtyFrames, looping(members), direction);
            EXPECT_EQ(runner.isLooping(), enters) << members << direction << thirtyFrames;
            EXPECT_EQ(runner.hero->getSlopeBit(), enters ? 0 : 8) << members; // else it stands on it
        }
    }
}
