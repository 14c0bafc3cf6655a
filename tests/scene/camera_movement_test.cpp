#include "action/Commands.h"
#include "data/ObjectReappearData.h"
#include "data/SystemIds.h"
#include "Lib/animation/Player.h"
#include "Lib/display/EffectAnimation.h"
#include "Lib/display/EffectManager.h"
#include "Lib/scene/Camera.h"
#include "Lib/scene/Portal.h"
#include "Lib/values/ValueTimers.h"
#include "object/World.h"

#include <array>
#include <cmath>
#include <gtest/gtest.h>
#include <set>

using namespace cocos2d;
using namespace norv;

namespace {

const std::string hero = object("'group': 0, 'operatable': true, 'gravity': 0");
const std::string wide = "'horzScreenCount': 3";

// A camera that the author placed. Common switch 10 turns the initial camera on.
std::string cameraPart(const std::string& members, int switchId = data::ProjectSwitchInitialCamera) {
    return "'partType': 2, 'othersType': 0, 'camera': {" +
           with(members, "'objectId': -1, 'courseScenePartId': -1, 'switchId': " + std::to_string(switchId)) + "}";
}

struct FollowedWorld : ObjectWorld {
    using ObjectWorld::ObjectWorld;
    norv::Camera* camera() const { return scene->getCamera(); }
    float x() const { return camera()->getPosition().x; }
    void put(int place, float x, float y = 240) const { at(place)->setPosition({x, y}); }
    void setPlayer(int place, int number) const {
        at(place)->getPlayObjectData()->getVariableData(data::ObjectVariablePlayerId)->forceValue(number);
        scene->notePlayer(at(place));
    }
};

} // namespace

TEST(CameraMovement, followsSmoothlyAndStopsAtTheScenesEdges) {
    FollowedWorld world({hero}, {placed(1, 100, 240)}, wide);
    EXPECT_EQ(world.x(), 320) << "it begins where it belongs";
    world.put(1, 700);
    world.frames(1);
    EXPECT_GT(world.x(), 320);
    EXPECT_LT(world.x(), 700);
    world.frames(6);
    EXPECT_EQ(world.x(), 700);
    world.put(1, 1900);
    world.frames(10);
    EXPECT_EQ(world.x(), 1600);
    world.camera()->getCameraRotationZ()->setValue(-90, 0);
    world.frames(10);
    EXPECT_EQ(world.x(), 1680) << "the screen's height of 480 now shows the scene's width";
}

// Enemies that wait until they are seen would otherwise be there from the start, wherever the start point is.
TEST(CameraMovement, beginsWhereThePlayerComesIn) {
    const std::string enemy = object("'group': 1, 'gravity': 0, 'appearCondition': 0");
    const std::string start = placed(data::ScenePartObjectData::START_POINT_OBJECT_ID, 100, 240,
                                     "'startPointGroupIndex': 0, 'startPointPlayerBit': 1");
    const RefPtr<PortalTouchedData> player = RefPtr<PortalTouchedData>::adopt(new PortalTouchedData(nullptr, 1));
    player->setAppearPosition({1700, 240});
    for (const char* named : {"-1", "1"}) { // the hero isn't placed
        FollowedWorld world({hero, enemy},
                            {placed(2, 200, 240), placed(2, 1000, 240), placed(2, 1800, 240), start,
                             cameraPart("'x': 640, 'followTargetType': 1, 'objectId': " + std::string(named))},
                            wide);
        const auto see = [&world] {
            return std::array{world.at(1) != nullptr, world.at(2) != nullptr, world.at(3) != nullptr};
        };
        EXPECT_EQ(see(), (std::array{true, false, false})) << named;
        world.leave();
        GameManager::getInstance()->setPortalTouchedPlayerList(__Array::create());
        GameManager::getInstance()->getPortalTouchedPlayerList()->addObject(player);
        world.enter(1);
        EXPECT_EQ(see(), (std::array{false, false, true})) << named;
    }
}

TEST(CameraMovement, leavesARunnerAtItsPixelOfTheScreen) {
    for (const float speed : {2.7f, 2.5f, 0.8f}) {
        FollowedWorld world({hero}, {placed(1, 400, 240)}, wide);
        std::set<long> pixels;
        for (int i = 0; i < 120; ++i) {
            const float x = 400 + speed * static_cast<float>(i);
            world.put(1, x);
            world.frames(1);
            // An object between two pixels is shown at the lower one.
            if (i > 30) pixels.insert(std::lround(x - 0.002f - world.camera()->getNodePosition().x));
        }
        EXPECT_EQ(pixels.size(), 1) << speed;
    }
}

// The whole scene would tremble if the view were rounded with the hero alone.
TEST(CameraMovement, scrollsEvenlyAtAnotherSpeedThanTheHero) {
    const struct {
        const char* name;
        float speed, otherSpeed;
        int limitWidth;
        float longestStep; // of the view
    } cases[] = {
        {"two players", 2.7f, -1.5f, 1900, 1},
        {"a place that is too narrow", 2.7f, 2.7f, 401, 0},
        {"the first steps", 0.7f, 0.7f, 1900, 1},
    };
    for (const auto& [name, speed, otherSpeed, limitWidth, longestStep] : cases) {
        FollowedWorld world({hero},
                            {placed(1, 800, 240), placed(1, 800, 240),
                             cameraPart("'followTargetType': 1, 'scrollToShowAllPlayers': true, 'maxScaling': 100")},
                            "'limitCameraHeight': 480, 'limitCameraWidth': " + std::to_string(limitWidth) + ", " +
                                wide);
        world.setPlayer(1, 1);
        world.setPlayer(2, 2);
        world.frames(5);
        for (int i = 0; i < 60; ++i) {
            const float from = world.x();
            world.put(1, 800.3f + speed * static_cast<float>(i));
            world.put(2, 800.3f + otherSpeed * static_cast<float>(i));
            world.frames(1);
            EXPECT_GE(world.x(), from) << name << ", frame " << i;
            EXPECT_LE(world.x(), from + longestStep) << name << ", frame " << i;
        }
    }
}

TEST(CameraMovement, jumpsWithoutDurationEvenInTheMiddleOfAMove) {
    FollowedWorld world({hero}, {placed(1, 100, 240)}, wide);
    world.put(1, 700);
    world.frames(2);
    world.camera()->setMoveDuration(0);
    world.camera()->update(0);
    EXPECT_EQ(world.x(), 700);
}

// The edges of this world are joined. The hero, a shot and the view go round it together, and an enemy half-way stays
// away.
TEST(CameraMovement, leapsWithAGoalThatIsSetFartherThanItReaches) {
    const std::string shot = object("'group': 1, 'gravity': 0, 'disappearWhenOutOfCamera': true");
    const std::string enemy = object("'group': 1, 'gravity': 0, 'appearCondition': 0");
    FollowedWorld world({hero, shot, enemy}, {placed(1, 1900, 240), placed(2, 1950, 240), placed(3, 1200, 240)},
                        "'horzScreenCount': 4");
    const auto go = [&world](float x) {
        for (const int id : {1, 2}) {
            data::PlayObjectData* record = world.at(id)->getPlayObjectData();
            record->getVariableData(data::ObjectVariableX)->setValue(x + 50 * static_cast<float>(id - 1));
        }
        world.frames(1);
        return x - world.x();
    };
    float behind = 0;
    for (float x = 1900; x < 2000; x += 5) behind = go(x);
    EXPECT_GT(behind, 5);
    EXPECT_NEAR(go(400), behind, 1) << "which is 1600 back and a step of 5 on";
    world.frames(2);
    EXPECT_TRUE(world.at(2));
    EXPECT_FALSE(world.at(3));
    EXPECT_GT(go(900), 100) << "within its reach it scrolls";
}

TEST(CameraMovement, keepsWithinLimits) {
    const struct {
        const char* name;
        std::string members;
        float x;
    } cases[] = {
        {"a part of the scene", "'limitCameraX': 400, 'limitCameraWidth': 700, 'limitCameraHeight': 480", 720},
        {"narrower than the view", "'limitCameraX': 400, 'limitCameraWidth': 200, 'limitCameraHeight': 480", 500},
        {"none", "'disableLimitCamera': true", 100},
    };
    for (const auto& [name, members, x] : cases) {
        FollowedWorld world({hero}, {placed(1, 100, 240)}, members + ", " + wide);
        EXPECT_EQ(world.x(), x) << name;
    }
}

TEST(CameraMovement, staysForOneUpdateWhereItIsPut) {
    FollowedWorld world({hero}, {placed(1, 700, 240)}, wide);
    world.camera()->setPosition({1000, 240}, 0);
    world.frames(1);
    EXPECT_EQ(world.x(), 1000);
    world.frames(8);
    EXPECT_EQ(world.x(), 700);
}

TEST(CameraMovement, findsASuccessorForTheFollowedObject) {
    FollowedWorld world({hero, object("'group': 1")}, {placed(1, 700, 240), placed(1, 1000, 240), placed(2, 400, 240)},
                        wide);
    EXPECT_EQ(world.camera()->getTargetObject(), world.at(1));
    world.at(1)->removeSelf(false, true, 0);
    world.frames(10);
    EXPECT_EQ(world.x(), 1000);
    world.at(2)->removeSelf(false, true, 0);
    world.frames(10);
    EXPECT_EQ(world.x(), 1000) << "no player is left to be followed";
}

TEST(CameraMovement, findsTheNamedObjectInItsNextForm) {
    FollowedWorld world({object("'gravity': 0"), object("'gravity': 0")},
                        {placed(1, 700, 240), cameraPart("'followTargetType': 1, 'objectId': 1")}, wide);
    const RefPtr<Object> boss = world.at(1);
    run(boss, command(3, "objectChange", "'objectId': 2, 'actionId': -1, 'probability': 100"));
    world.put(boss->getObjectReappearData()->getSuccessorId(), 1000);
    world.camera()->setTargetObject(nullptr); // as after a load, or when another camera was on
    world.frames(10);
    EXPECT_EQ(world.x(), 1000);
}

TEST(CameraMovement, followsThePlayerWhenItsHeroHasComeAsAnotherObject) {
    const auto see = [](const std::string& named) {
        FollowedWorld world({named, hero}, {placed(2, 700, 240), cameraPart("'followTargetType': 1, 'objectId': 1")},
                            wide);
        world.setPlayer(1, 1);
        world.frames(10);
        return world.x();
    };
    EXPECT_EQ(see(hero), 700);
    EXPECT_EQ(see(object("'group': 1")), 320) << "a boss that isn't there";
}

// It goes after the commands for its end, and comes back in the next frame.
TEST(CameraMovement, waitsForAPlayerThatIsBackAtOnce) {
    const std::string mortal =
        object("'gravity': 0, 'disappearWhenHp0': true, 'reappearCondition': 1, " + atItsEnd({wait(20)}));
    const auto start = [](int player, int x) {
        return placed(data::ScenePartObjectData::START_POINT_OBJECT_ID, x, 240,
                      "'startPointGroupIndex': 0, 'startPointPlayerBit': " + std::to_string(player));
    };
    FollowedWorld world({mortal}, {start(1, 100), start(2, 1500)}, wide,
                        "'playerCount': 2, 'playerCharacter': [[1], [1]]");
    const RefPtr<Object> before = world.at(1);
    before->getPlayObjectData()->addHp(-100);
    for (int i = 0; i < 20; ++i) {
        world.frames(1);
        EXPECT_EQ(world.x(), 320) << "frame " << i;
    }
    EXPECT_NE(world.camera()->getTargetObject(), before);
    EXPECT_EQ(world.camera()->getTargetObject()->getPlayerId(), 1);
}

TEST(CameraMovement, followsAnyObjectThatIsAPlayer) {
    FollowedWorld world({object("'group': 1, 'gravity': 0")}, {placed(1, 400, 240), placed(1, 700, 240)}, wide);
    world.at(2)->getPlayObjectData()->setPlayerId(1); // only the variable says so
    world.frames(10);
    EXPECT_EQ(world.x(), 700);
}

// A driver is often disabled in the vehicle, and may have been from the start, as after a load.
TEST(CameraMovement, goesWithAVehicleUntilItsDriverIsBack) {
    FollowedWorld world({hero}, {placed(1, 1000, 240), placed(1, 400, 240)}, wide);
    world.setPlayer(2, 1);
    world.camera()->setTargetObject(nullptr);
    const auto see = [&world](bool isDriving, float vehicle) {
        world.at(2)->setDisabled(isDriving);
        world.put(1, vehicle);
        world.frames(10);
        return world.x();
    };
    EXPECT_EQ(see(true, 1000), 1000);
    EXPECT_EQ(see(false, 1000), 400);
    EXPECT_EQ(see(true, 1000), 400) << "the hero only sleeps: what is out of view is no vehicle of its own";
    EXPECT_EQ(see(false, 600), 400);
    EXPECT_EQ(see(true, 600), 600);
    EXPECT_EQ(see(true, 1500), 1500);
}

TEST(CameraMovement, showsAllPlayers) {
    const auto see = [](const std::string& members) {
        FollowedWorld world({hero}, {placed(1, 500, 240), placed(1, 1300, 240), cameraPart(members)}, wide);
        world.setPlayer(1, 1);
        world.setPlayer(2, 2);
        world.frames(10);
        return std::pair(world.x(), world.camera()->getZoom().x);
    };
    const std::string follow = "'followTargetType': 1, ";
    EXPECT_EQ(see(follow + "'maxScaling': 200"), std::pair(500.0f, 1.0f));
    EXPECT_EQ(see(follow + "'scrollToShowAllPlayers': true, 'maxScaling': 200"), std::pair(900.0f, 1.0f));
    // There are 800 between the players, and a picture of 32 and a tile of 32 on both sides.
    const auto [x, zoom] =
        see(follow + "'scrollToShowAllPlayers': true, 'scaleToShowAllPlayers': true, 'maxScaling': 200");
    EXPECT_EQ(x, 900);
    EXPECT_FLOAT_EQ(zoom, 896 / 640.0f);
    EXPECT_EQ(see(follow + "'scaleToShowAllPlayers': true, 'maxScaling': 200"), std::pair(900.0f, 1.4f))
        << "a wider view is no use when it stays with the first";
    const auto [nearFirst, little] = see(follow + "'scaleToShowAllPlayers': true, 'maxScaling': 120");
    EXPECT_FLOAT_EQ(little, 1.2f);
    EXPECT_LT(nearFirst, 500 + 1.2f * 320) << "the followed player stays in a view that can't show all";
    EXPECT_FLOAT_EQ(see(follow + "'scaleToShowAllPlayers': true, 'maxScaling': 1.2").second, 1.2f);
}

TEST(CameraMovement, neverShowsPlacesBeyondTheLimitsWhileItWidens) {
    FollowedWorld world({hero},
                        {placed(1, 320, 240), placed(1, 320, 240),
                         cameraPart("'followTargetType': 1, 'scaleToShowAllPlayers': true, 'maxScaling': 200")},
                        "'horzScreenCount': 2, 'vertScreenCount': 2");
    world.setPlayer(1, 1);
    world.setPlayer(2, 2);
    world.frames(5);
    for (int x = 320; x < 1200; x += 20) {
        world.put(2, static_cast<float>(x));
        world.frames(1);
        EXPECT_GE(world.camera()->getNodePosition().x, 0) << x;
        EXPECT_GE(world.camera()->getNodePosition().y, 0) << x;
    }
    EXPECT_GT(world.camera()->getZoom().x, 1.2f);
}

TEST(CameraMovement, keepsAHeroAtTheScenesEndInAViewThatNarrows) {
    FollowedWorld world({hero}, {placed(1, 50, 240)}, wide);
    for (const float scale : {2.0f, 1.0f, 0.5f}) {
        world.camera()->getCommandScale()->setValue({scale, scale}, 0);
        for (int frame = 0; frame < 10; ++frame) {
            world.frames(1);
            EXPECT_LE(world.camera()->getNodePosition().x, 34) << scale << " in frame " << frame;
        }
    }
}

// Such a room holds the view in height all the time, but not sideways.
TEST(CameraMovement, goesOnEvenlyWhileItNarrowsInARoomAsHighAsTheScreen) {
    FollowedWorld world({hero}, {placed(1, 500, 400)}, wide);
    float x = 500;
    const auto walk = [&world, &x] {
        const float before = world.x();
        world.put(1, x += 4, 400);
        world.frames(1);
        return world.x() - before;
    };
    for (int frame = 0; frame < 10; ++frame) walk();
    world.camera()->getCommandScale()->setValue({0.5f, 0.5f}, 0.5f);
    for (int frame = 0; frame < 40; ++frame) EXPECT_NEAR(walk(), 4, 0.51f) << frame;
}

// The hero jumps meanwhile.
TEST(CameraMovement, scrollsByItself) {
    FollowedWorld world({hero}, {placed(1, 320, 240)},
                        "'screenAutoScroll': true, 'screenAutoScrollSpeed': 2, 'screenAutoScrollDirection': 90,"
                        "'screenAutoScrollSwitchId': 10, 'vertScreenCount': 2, " +
                            wide);
    world.frames(20);
    const float from = world.x();
    world.put(1, 1000, 500);
    world.frames(60);
    EXPECT_NEAR(world.x(), from + 120, 1);
    EXPECT_EQ(world.camera()->getPosition().y, 460) << "on the other axis it follows";

    world.scene->setWaitDuration300(-1); // as images that stop the game do
    world.frames(60);
    world.scene->setWaitDuration300(0);
    world.camera()->update(0.1f); // as when a scene change takes its picture
    EXPECT_NEAR(world.x(), from + 120, 5.01f) << "it stands still with the world";

    world.play()->getCommonSwitchData(10)->setValue(false);
    world.frames(10);
    const float to = world.x();
    world.frames(10);
    EXPECT_EQ(world.x(), to);
}

// The hero stays at its pixel of the screen while it runs along with the view.
TEST(CameraMovement, scrollsEvenlyWhileTheHeroRuns) {
    for (const float speed : {1.3f, 2.7f}) {
        SCOPED_TRACE(speed);
        FollowedWorld world({hero}, {placed(1, 320, 240)},
                            "'screenAutoScroll': true, 'screenAutoScrollSpeed': 1.3, 'screenAutoScrollDirection': 90, "
                            "'layerMoveSpeed': [100, 200], " +
                                wide);
        world.frames(20);
        const auto seeFrontLayer = [&world] {
            return world.layer(2)->getPosition().x - world.camera()->getNodePosition().x;
        };
        std::set<float> places;
        for (int i = 0; i < 60; ++i) {
            const float from = world.x(), layerFrom = seeFrontLayer(), place = 320.45f + speed * static_cast<float>(i);
            world.put(1, place);
            world.frames(1);
            EXPECT_NEAR(world.x(), from + 1.5f, 0.5f) << i; // whole units
            EXPECT_NEAR(seeFrontLayer(), layerFrom - 2.5f, 0.5f) << i;
            if (speed == 1.3f && i > 5) places.insert(std::round(place) - world.x());
        }
        EXPECT_LE(places.size(), 1u);
    }
}

// Another camera must not throw the view back to the start of the level. A hero that is put elsewhere has to be seen.
TEST(CameraMovement, goesOnScrollingFromWhereItIs) {
    constexpr int other = 101;
    FollowedWorld world({hero}, {placed(1, 320, 240), cameraPart("'followTargetType': 1", other)},
                        "'screenAutoScroll': true, 'screenAutoScrollSpeed': 2, 'screenAutoScrollDirection': 90,"
                        "'screenAutoScrollSwitchId': 10, " +
                            wide,
                        "'switchList': [{'id': 101, 'name': ''}]");
    world.frames(100);
    const float from = world.x();
    EXPECT_GT(from, 500);
    world.play()->getCommonSwitchData(other)->setValue(true);
    world.frames(20);
    EXPECT_NEAR(world.x(), from + 40, 1);

    world.put(1, 1400);
    GameManager::getInstance()->warmUp(world.scene, true); // as after a portal or a load
    EXPECT_EQ(world.x(), 1400);
    world.frames(20);
    EXPECT_NEAR(world.x(), 1440, 8);
}

// The view would run away with such a hero: each follows the other.
TEST(CameraMovement, staysWhenItsTargetIsFixedToIt) {
    FollowedWorld world({object("'group': 0, 'operatable': true, 'gravity': 0, 'fixedInCamera': true")},
                        {placed(1, 700, 240)}, wide);
    EXPECT_EQ(world.x(), 700) << "it begins where it belongs";
    world.put(1, 800);
    world.frames(20);
    EXPECT_EQ(world.x(), 700);
    EXPECT_EQ(world.at(1)->getPosition().x, 800);
}

TEST(CameraMovement, takesAlongObjectsThatAreFixedToIt) {
    FollowedWorld world({hero, object("'fixedInCamera': true, 'group': 1")},
                        {placed(1, 320, 240), placed(2, 100, 100), placed(2, 100, 100, "'layerIndex': 1")},
                        "'layerMoveSpeed': [100, 50], " + wide);
    world.put(1, 1000);
    world.frames(20);
    for (const int id : {2, 3}) {
        const Object* object = world.at(id);
        EXPECT_EQ(object->getPosition().x + object->getSceneLayer()->getPosition().x, 1000 - 320 + 100) << id;
    }
}

// The view comes to rest while the game waits.
TEST(CameraMovement, takesFixedObjectsAlongWhileTheGameWaits) {
    FollowedWorld world({hero, object("'fixedInCamera': true, 'group': 1, 'gravity': 0")},
                        {placed(1, 320, 240), placed(2, 100, 100)}, wide);
    world.frames(5);
    world.put(1, 600);
    world.frames(2);
    for (const int wait300 : {-1, 0}) {
        world.scene->setWaitDuration300(wait300);
        world.frames(10);
        EXPECT_EQ(world.at(2)->getPosition().x, 600 - 320 + 100);
    }
}

// The view moves on between the frame that makes an object and the object's first one.
TEST(CameraMovement, leavesTheNextFormOfAFixedObjectInItsPlace) {
    const std::string ship = "'fixedInCamera': true, 'group': 1, 'gravity': 0, 'disappearWhenHp0': true, ";
    const std::string make = command(2, "objectCreate", "'objectId': 2, 'probability': 100, 'adjustY': 24");
    const std::string dies = change("'variableObjectId': -2, 'variableId': 2");
    const std::pair<const char*, std::string> cases[] = {
        {"changes", "'actionList': " + listed({action(commands({changeInto(2, "'adjustY': 24")}))})},
        {"is replaced", "'actionList': " + listed({action(commands({make, command(10)}))})},
        {"dies", "'actionList': " + listed({action(commands({dies}))}) + ", " + atItsEnd({make})}};
    for (const auto& [name, members] : cases) {
        FollowedWorld world({hero, object("'fixedInCamera': true, 'group': 1, 'gravity': 0"), object(ship + members)},
                            {placed(1, 320, 240)},
                            "'screenAutoScroll': true, 'screenAutoScrollSpeed': 4, 'screenAutoScrollDirection': 90, " +
                                wide);
        world.frames(5);
        world.create(3, {100 + world.x(), 100});
        int framesThere = 0;
        for (int frame = 0; frame < 6; ++frame) {
            world.frames(1);
            const Object* next = world.scene->getObjectInstance(2, -1, norv::Scene::allLayers);
            if (!next) continue;
            ++framesThere;
            EXPECT_EQ(next->getPosition(), Vec2(100 + world.x(), 100)) << name << " in frame " << frame;
        }
        EXPECT_GE(framesThere, 2) << name;
    }
}

TEST(CameraMovement, takesAlongWhatHangsOnFixedObjects) {
    const std::string gun = "'objectId': 3, 'objectSwitch': true, 'objectSwitchId': -1, 'systemSwitchId': -1,"
                            "'positionType': 0, 'connectionId': -1, 'adjustX': 20, 'adjustY': 0";
    const std::string flame = "'type': 1, 'originType': 1, 'infiniteLoop': true, 'motionList': " +
                              listed({"'infiniteLoop': true, 'directionList': " +
                                      listed({direction("'frameList': " + listed({frame(60)}))})});
    FollowedWorld world({hero,
                         object("'fixedInCamera': true, 'group': 1, 'gravity': 0, 'connectSettingFlag': true,"
                                "'connectSettingList': " +
                                listed({gun})),
                         object("'group': 1, 'gravity': 0, 'followType': 1")},
                        {placed(1, 320, 240), placed(2, 100, 100)},
                        "'screenAutoScroll': true, 'screenAutoScrollSpeed': 1.5, 'screenAutoScrollDirection': 90, " +
                            wide,
                        "'animationList': " + listed({boxAnimation(), flame}));
    Object* ship = world.at(2);
    ship->setDispDirection(6);
    Object* shield = world.create(3, {100, 100});
    ship->addChildObject(shield, {0, 30}, -1);
    data::AnimationData* animation = GameManager::getInstance()->getProjectData()->getAnimationData(2);
    const auto* burning = EffectManager::getInstance()->addEffectAnimation(ship, {}, -1, -1, animation, false);
    world.frames(2);
    const auto* connected = static_cast<Object*>(ship->getConnectObjectList()->getObjectAtIndex(0));
    const float start = ship->getPosition().x;
    for (int i = 0; i < 20; ++i) {
        world.frames(1);
        const Vec2 middle = ship->getCenterPosition();
        EXPECT_EQ(connected->getPosition(), middle + Vec2(20, 0));
        EXPECT_EQ(shield->getPosition(), middle + Vec2(0, 30));
        EXPECT_EQ(burning->getPlayer()->getPosition(), ship->toEngine(middle));
    }
    EXPECT_NEAR(ship->getPosition().x, start + 30, 1);
}

TEST(CameraMovement, pushesObjectsWithItsEdge) {
    const std::string kept = "'moveRestrictionSettingFlag': true, 'moveRestrictionSettingList': " +
                             listed({"'objectSwitch': false, 'systemSwitchId': -1"});
    for (const char* speed : {"0.5", "1.5", "2"}) {
        SCOPED_TRACE(speed);
        FollowedWorld world(
            {object("'group': 0, 'operatable': true, 'gravity': 0, 'collideWithTileGroupBit': 1, " + kept)},
            {placed(1, 20, 240)},
            "'screenAutoScroll': true, 'screenAutoScrollDirection': 90, 'screenAutoScrollSpeed': " +
                std::string(speed) + ", " + wide);
        world.frames(40);
        for (int i = 0; i < 20; ++i) {
            world.frames(1);
            EXPECT_NEAR(world.at(1)->getPosition().x - 16, world.camera()->getNodePosition().x, 0.01f);
        }
    }
}

// The boss turns its camera on, and is gone one day.
TEST(CameraMovement, leavesARoomWhoseBossIsNotThere) {
    const std::string room =
        cameraPart("'x': 900, 'width': 640, 'height': 480, 'switchObjectId': 2, 'switchQualifierId': -1", 2000);
    const std::string boss = object("'gravity': 0, 'switchList': [{'id': 2000, 'name': 'Near'}]");
    FollowedWorld world({hero, boss, object("'gravity': 0")}, {placed(1, 500, 240), room}, wide);
    EXPECT_EQ(world.x(), 500) << "before the boss is made";
    const cocos2d::RefPtr<Object> made = world.create(2, {1200, 240});
    made->getPlayObjectData()->getSwitchData(2000)->setValue(true);
    world.frames(10);
    EXPECT_EQ(world.x(), 1220);
    run(made, command(3, "objectChange", "'objectId': 3, 'actionId': -1, 'probability': 100"));
    world.frames(10);
    EXPECT_EQ(world.x(), 1220) << "its second form fights on";
    world.at(made->getObjectReappearData()->getSuccessorId())->removeSelf(false, false, 0);
    world.frames(10);
    EXPECT_EQ(world.x(), 500);
}

TEST(CameraMovement, isRuledByTheFirstOfTheCamerasThatAreOnFromTheStart) {
    const std::string boss = object("'gravity': 0, 'switchList': [{'id': 2000, 'name': '', 'initialValue': true}]");
    const std::string place = "'width': 640, 'height': 480, 'x': ";
    FollowedWorld world({boss},
                        {placed(1, 1200, 240), cameraPart(place + "100"),
                         cameraPart(place + "900, 'switchObjectId': 1, 'switchQualifierId': -1", 2000)},
                        wide);
    EXPECT_EQ(world.x(), 420);
}

TEST(CameraMovement, isRuledByTheCameraThatWasSwitchedOnLast) {
    constexpr int first = 101, second = 102;
    FollowedWorld world({hero},
                        {placed(1, 700, 240), cameraPart("'x': 100, 'width': 640, 'height': 480", first),
                         cameraPart("'x': 900, 'width': 320, 'height': 240", second)},
                        wide, "'switchList': [{'id': 101, 'name': ''}, {'id': 102, 'name': ''}]");
    const auto switchTo = [&](int id, bool on) {
        world.play()->getCommonSwitchData(id)->setValue(on);
        world.frames(10);
        return world.x();
    };
    EXPECT_EQ(world.x(), 700);
    EXPECT_EQ(switchTo(second, true), 1060);
    EXPECT_EQ(world.camera()->getDisplaySize(), Size(320, 240));
    EXPECT_EQ(switchTo(first, true), 420);
    EXPECT_EQ(switchTo(first, false), 1060);
    EXPECT_EQ(switchTo(second, false), 700);
    EXPECT_EQ(switchTo(data::ProjectSwitchInitialCamera, false), 700);
    world.put(1, 1000);
    world.frames(10);
    EXPECT_EQ(world.x(), 700) << "no camera is on";
}
