#include "action/Commands.h"
#include "data/TimelineInfoData.h"
#include "Lib/action/ObjectAction.h"
#include "Lib/animation/AnimationMotion.h"
#include "Lib/animation/BasePlayer.h"
#include "Lib/animation/Player.h"
#include "Lib/object/ObjectMovement.h"
#include "object/World.h"
#include "platform/Platform.h"

#include <gmock/gmock.h>

using namespace norv;
using cocos2d::Vec2;

namespace {

constexpr int bits(std::initializer_list<int> directions) {
    int set = 0;
    for (const int direction : directions) set |= 1 << direction;
    return set;
}

// One motion whose variants show these sets of directions.
std::string variants(std::initializer_list<int> sets) {
    std::string list;
    int id = 0;
    for (const int set : sets) {
        if (id++ > 0) list += ", ";
        list += "{'id': " + std::to_string(id) + ", " + boxDirection("'directionBit': " + std::to_string(set)) + "}";
    }
    return boxAnimation("'motionList': " + listed({boxMotion("'directionList': [" + list + "]")}));
}

int idOf(const data::DirectionData* direction) { return direction ? static_cast<int>(direction->getId()) : 0; }

} // namespace

TEST(ObjectActions, rememberTheLastActionThatIsNoCommonOne) {
    const std::string common = "'commonActionSettingFlag': true, 'commonActionSettingList': " +
                               listed({"'objAction': {'id': 9, 'animMotionId': 1, 'animDirectionId': -1},"
                                       "'objActionLink': {'id': 1}, 'objActionLink2': {'id': 2}"});
    ObjectWorld world({object(common + ", 'actionList': " + listed({action(), action()}))}, {placed(1, 0, 0)});
    Object* hero = world.at(1);
    EXPECT_EQ(hero->getPrevObjectActionId(), 1);
    EXPECT_EQ(hero->setup(2, 6, -1, false)->getId(), 2);
    EXPECT_EQ(hero->setup(9, 6, -1, false)->getPreActionID(), 2) << "where it leads back";
    EXPECT_EQ(hero->getPrevObjectActionId(), 2);
    EXPECT_EQ(hero->setup(77, 6, -1, false)->getId(), 9) << "the first in the list for an unknown one";
}

TEST(ObjectActions, tellAMissingMotionOfTheFirstOneToo) {
    std::vector<std::string> lines;
    cocos2d::setLogReceiver([&lines](const std::string& line) { lines.push_back(line); });
    ObjectWorld world({object("'actionList': " + listed({action("'name': 'stand', 'animMotionId': 5")}))},
                      {placed(1, 0, 0)});
    cocos2d::setLogReceiver(nullptr);
    EXPECT_THAT(lines, testing::ElementsAre("Mistake in the project: objectList 1 \"\", actionList 1 \"stand\": "
                                            "\"animMotionId\": 5 leads nowhere"));
}

TEST(ObjectActions, startTheirSpeedsAndJumpsOnlyWhenTheyAreNew) {
    ObjectWorld world({object("'actionList': " + listed({action(), action("'jumpable': true, 'moveSpeed': 50")}))},
                      {placed(1, 0, 0)});
    Object* hero = world.at(1);
    hero->getObjectMovement()->setVertVelocity({0, -5});
    hero->setup(1, 6, -1, false);
    EXPECT_EQ(hero->getObjectMovement()->getVertVelocity(), Vec2(0, -5));
    EXPECT_FALSE(hero->getJumpActionFlag());
    hero->setup(2, 6, -1, false);
    EXPECT_EQ(hero->getObjectMovement()->getVertVelocity(), Vec2()) << "a jump begins from rest";
    EXPECT_TRUE(hero->getJumpActionFlag());
    EXPECT_EQ(hero->getObjectMovement()->getMoveSpeed().getTarget(), 50);
}

TEST(ObjectActions, keepTheMotionThatTheyTakeOver) {
    ObjectWorld world({object("'actionList': " + listed({action(), action("'takeOverMotion': true, 'animMotionId': 2"),
                                                         action("'animMotionId': 2"), action("'animMotionId': 5")}))},
                      {placed(1, 100, 200)}, "",
                      "'animationList': " +
                          listed({boxAnimation("'motionList': " + listed({boxMotion(), boxMotion()}))}));
    Object* hero = world.at(1);
    const auto playing = [hero] { return static_cast<int>(hero->getCurrentMotion()->getMotionData()->getId()); };
    hero->setup(2, hero->getMoveDirection(), -1, false);
    EXPECT_EQ(playing(), 1);
    EXPECT_EQ(hero->getTakeOverAnimMotionId(), 1);
    hero->setup(3, 6, -1, false);
    EXPECT_EQ(playing(), 2);
    EXPECT_EQ(hero->getTakeOverAnimMotionId(), -1);

    hero->setup(4, 6, -1, false);
    EXPECT_FALSE(hero->getPlayer()) << "the animation has no such motion";
    EXPECT_EQ(hero->getPosition(), Vec2(100, 200));
    hero->setup(1, 6, -1, false);
    ASSERT_TRUE(hero->getPlayer());
    EXPECT_EQ(hero->getPosition(), Vec2(100, 200));
}

TEST(ObjectActions, resumeAfterAPauseEvenIfAnotherActionRunsByThen) {
    ObjectWorld world({object("'actionList': " + listed({action(), action()}))}, {placed(1, 0, 0)});
    Object* hero = world.at(1);
    hero->pauseAction(0.05f);
    hero->pauseAnimation(0.05f);
    EXPECT_TRUE(hero->getObjectAction(1)->getIgnored());
    EXPECT_TRUE(hero->getCurrentMotion()->getIgnored());
    hero->setup(2, 6, -1, false);
    world.frames(10);
    EXPECT_FALSE(hero->getObjectAction(1)->getIgnored());
    EXPECT_FALSE(hero->getObjectAction(2)->getIgnored());
    EXPECT_FALSE(hero->getCurrentMotion()->getIgnored());
}

TEST(ObjectDirections, chooseTheVariantThatFitsBest) {
    const struct {
        const char* name;
        std::initializer_list<int> sets;
        int wanted, currentId, expectedId;
    } cases[] = {
        {"a single direction wins over a pair", {bits({4, 6}), bits({6})}, 6, 1, 2},
        {"else the same set as now", {bits({1, 2, 3}), bits({2, 3, 6})}, 2, 2, 2},
        {"else by the row of the present one", {bits({1, 2, 3}), bits({1, 4, 7}), bits({1, 7, 8})}, 7, 1, 2},
        {"one candidate is left to the motion", {bits({1, 2, 3}), bits({8, 9})}, 8, 1, 2},
        {"a damaged set is none of a single direction", {INT_MIN, bits({6})}, 6, 1, 2},
    };
    for (const auto& [name, sets, wanted, currentId, expectedId] : cases) {
        ObjectWorld world({object()}, {placed(1, 0, 0)}, "", "'animationList': " + listed({variants(sets)}));
        data::MotionData* motion = world.at(1)->getCurrentMotion()->getMotionData();
        const auto* found =
            world.at(1)->getDirectionData(1 << wanted, 1 << 6, motion, motion->getDirectionData(currentId));
        EXPECT_EQ(idOf(found), expectedId) << name;
    }
}

// Otherwise the object's first shot would go into the ground.
TEST(ObjectDirections, areStraightInSideViewBeforeTheObjectMoves) {
    const std::pair<int, int> cases[] = {
        {bits({3, 6, 9}), 6}, {bits({1, 4, 7}), 4}, {bits({7, 8, 9}), 8}, {bits({1, 2, 3, 4, 6, 7, 8, 9}), 6}};
    for (const auto& [set, expected] : cases) {
        const ObjectWorld world({object()}, {placed(1, 0, 0)}, "",
                                "'gameType': 0, 'animationList': " + listed({variants({set})}));
        EXPECT_EQ(world.at(1)->getDispDirection(), expected);
    }
}

TEST(ObjectDirections, showWhereTheObjectMoves) {
    ObjectWorld world({object()}, {placed(1, 0, 0)}, "",
                      "'animationList': " + listed({variants({bits({4}), bits({6}), bits({2, 8})})}));
    Object* hero = world.at(1);
    hero->playAction(-1, 4, -1);
    EXPECT_EQ(hero->getDispDirection(), 4);
    EXPECT_TRUE(hero->getFacesLeft());
    EXPECT_EQ(hero->getPlayer()->getCurrentDirectionNo(), 1);
    hero->playAction(-1, 8, -1);
    EXPECT_EQ(hero->getDispDirection(), 8);
    EXPECT_TRUE(hero->getFacesLeft()) << "up and down have no side";
    EXPECT_EQ(hero->getPlayer()->getCurrentDirectionNo(), 3);
}

// Commands of the same frame may ask for a connection point or go on where the picture points.
TEST(ObjectDirections, turnThePictureAtOnce) {
    const std::string turning = boxMotion("'directionList': " + listed({boxDirection("'autoGeneration': true")}));
    const std::string actions = "'gravity': 0, 'horizontalMove': 2, 'verticalMove': 2, 'actionList': " +
                                listed({action(), action("'animMotionId': 2")});
    for (const int group : {0, 1}) { // the players and others
        SCOPED_TRACE(group);
        ObjectWorld world({object(actions + ", 'group': " + std::to_string(group))}, {placed(1, 100, 200)}, "",
                          "'gameType': 1, 'animationList': " +
                              listed({boxAnimation("'motionList': " + listed({turning, boxMotion()}))}));
        Object* car = world.at(1);
        const auto isTurnedTo = [car](float degrees) { return car->getPlayer()->getCenterRotation() == degrees; };
        car->getObjectMovement()->setDirection({1, 0});
        world.frames(2);
        EXPECT_TRUE(isTurnedTo(90));
        car->playAction(2, 6, -1);
        EXPECT_TRUE(isTurnedTo(0)) << "a drawn picture is upright";
        car->playAction(1, 6, -1);
        EXPECT_TRUE(isTurnedTo(90));

        car->getObjectMovement()->setDirection({});
        world.frames(1);
        for (const int degrees : {0, 90, 0}) { // it stands, then it drives
            const Vec2 start = car->getPosition();
            car->getPlayObjectData()->setSystemVariableData(data::ObjectVariableDisplayDirection, degrees);
            run(car, command(54, "displayDirectionMove"));
            world.frames(10);
            EXPECT_EQ(car->getPosition(), start + (degrees == 0 ? Vec2(0, -20) : Vec2(20, 0)));
        }
    }
}

// Fireworks rely on it.
TEST(ObjectDirections, leadATurningPictureUpInItsFirstFrame) {
    const std::string turning = boxMotion("'directionList': " + listed({boxDirection("'autoGeneration': true")}));
    const std::string turn = change("'variableObjectId': -2, 'variableId': 37, 'assignValue': 0");
    const std::string go = command(54, "displayDirectionMove");
    for (const std::string& program : {commands({go}), commands({turn, go})}) {
        ObjectWorld world(
            {object("'group': 1, 'gravity': 0, 'verticalMove': 2, 'horizontalMove': 2, 'actionList': " +
                    listed({action(program)}))},
            {}, "", "'gameType': 0, 'animationList': " + listed({boxAnimation("'motionList': " + listed({turning}))}));
        world.frames(1);
        const Object* spark = world.create(1, {100, 200});
        world.frames(10);
        EXPECT_EQ(spark->getPosition(), Vec2(100, 180)) << program;
    }
}

TEST(ObjectAreas, lieInTheLayerAndVanishWithADisabledObject) {
    const std::string areas =
        "'timelineInfoList': " + listed({area(0, key(0, "0, 0, 32, 48")), area(2, key(0, "4, 8, 10, 10")),
                                         area(2, key(0, "20, 8, 10, 12")), area(3, key(0, "30, 6, 0, 0"))});
    ObjectWorld world(
        {object()}, {placed(1, 100, 200)}, "",
        "'animationList': " +
            listed({boxAnimation("'motionList': " +
                                 listed({boxMotion("'directionList': " + listed({boxDirection(areas)}))}))}));
    Object* hero = world.at(1);
    std::vector<Vertex4> quads;
    hero->getTimelineList(data::TimelineInfoData::Attack, quads);
    ASSERT_EQ(quads.size(), 2u);
    EXPECT_EQ(quads[0].getRect(), cocos2d::Rect(88, 480 - 170, 10, 10));

    Vec2 position;
    cocos2d::Size size;
    hero->getAreaTotalRect(data::TimelineInfoData::Attack, position, size);
    EXPECT_EQ(size, cocos2d::Size(10, 12)) << "the last one";
    EXPECT_EQ(position, Vec2(104, 480 - 172));
    EXPECT_TRUE(hero->existsArea(4));
    Vertex4 point;
    ASSERT_TRUE(hero->getTimeline(data::TimelineInfoData::Connection, 4, point));
    EXPECT_EQ(point[0], Vec2(114, 480 - 158));

    hero->setDisabled(true);
    hero->getTimelineList(data::TimelineInfoData::Attack, quads);
    EXPECT_TRUE(quads.empty());
    EXPECT_FALSE(hero->existsArea(4));
    EXPECT_FALSE(hero->getAreaNode(data::TimelineInfoData::Wall));
}
