#include "action/Conditions.h"
#include "data/ObjectData.h"
#include "data/SwitchVariableAssignData.h"
#include "Lib/action/ObjectAction.h"
#include "Lib/animation/Player.h"
#include "Lib/bullet/BulletManager.h"
#include "Lib/display/EffectManager.h"
#include "Lib/object/ConnectObject.h"
#include "Lib/object/ObjectMovement.h"
#include "Lib/scene/Camera.h"
#include "Lib/scene/ObjectSetNode.h"
#include "Lib/scene/SceneGravity.h"
#include "Loading.h"

#include <array>

using namespace norv::data;
using norv::Object;

namespace {

// A scene with a player's object (1), a walker (2) with a child (3) that follows it, an object (4) with a connected
// one, a falling object (5), and a turned lift (8) on a course with a rider (9). Another object (10) pushes a heavy box
// (11). An object (13) that was placed below a hill (12) climbs it; the hill can be passed from below, and another
// object (14) walks out under its foot.
std::string world() {
    const std::string connected = "'objectId': 6, 'objectSwitch': true, 'objectSwitchId': -1, 'systemSwitchId': -1,"
                                  "'positionType': 0, 'connectionId': -1, 'adjustX': 10, 'adjustY': 0";
    const std::string walker = "'group': 1, 'horizontalMove': 2, 'gravity': 0";
    const std::string course = "'partType': 2, 'layerIndex': 0, 'othersType': 1, 'lineCourse': {'x': 200, 'y': 300,"
                               "'loopUnlimited': true, 'pointList': [{'id': 1, 'offsetX': 0, 'offsetY': 0, 'move': 3},"
                               "{'id': 2, 'offsetX': 70, 'offsetY': 0, 'move': 2}, {'id': 3, 'offsetX': 70, "
                               "'offsetY': 50, 'move': 3}]}";
    const std::string solid = "'group': 1, 'collideWithObjectGroupBit': 3, ";
    const std::string lift = solid + "'pushedbackByObject': false, 'gravity': 0";
    const std::string box = solid + "'gravity': 0, 'physicsSettingFlag': true, 'physicsSetting': {'physicsAffected': "
                                    "true, 'affectPhysics': true, 'templateId': -1, 'density': 1}";
    const std::string hill = "'partType': 2, 'layerIndex': 0, 'othersType': 4, 'slope': {'startX': 500, 'startY': 400, "
                             "'endX': 900, 'endY': 200, 'passableFromLower': true, 'objectGroupBit': 3}";
    const std::string gravity = "'gravityAccel': 0.1, 'gravityDirection': 180";
    return gameWith(
        {object("'group': 0, 'gravity': 0"), object(walker), object("'group': 1, 'followType': 1, 'gravity': 0"),
         object("'group': 1, 'gravity': 0, 'connectSettingFlag': true, 'connectSettingList': " + listed({connected})),
         object("'group': 1"), object("'group': 1, 'gravity': 0"), object(lift), object(solid + "'gravity': 100"),
         object(solid + "'horizontalMove': 2, 'gravity': 0"), object(box),
         object("'group': 1, 'gravity': 100, 'horizontalMove': 2, 'collideWithTileGroupBit': 1"),
         object(walker + ", 'collideWithTileGroupBit': 1")},
        {sceneWith({placed(1, 40, 100), placed(2, 100, 100), placed(3, 100, 60), placed(4, 300, 200),
                    placed(5, 400, 20), placed(2, 500, 300), course,
                    placed(7, 0, 0, "'courseScenePartId': 7, 'courseStartPointId': 1, 'rotation': 90"),
                    placed(8, 205, 284), placed(9, 40, 450), placed(10, 80, 450), hill, placed(11, 600, 600),
                    placed(12, 620, 400)},
                   gravity)});
}

// Its picture is its hit area and its attack area.
const std::string strikingAnimation = boxAnimation(
    "'motionList': " +
    listed({boxMotion("'directionList': " +
                      listed({boxDirection("'timelineInfoList': " + listed({area(1, key(0, "0, 0, 32, 48")),
                                                                            area(2, key(0, "0, 0, 32, 48"))}))}))}));

} // namespace

TEST(Load, givesTheSameGameFrameByFrame) {
    constexpr int moments = 20, framesBetween = 5, framesAfter = 30;
    const TestFolder folder;
    std::vector<GameState> frames;
    {
        SavingGame game(folder, world());
        game.turns(2);
        at(2)->getObjectMovement()->setDirection({1, 0});
        at(10)->getObjectMovement()->setDirection({1, 0});
        at(13)->getObjectMovement()->setDirection({1, 0});
        at(13)->placeAnew({550, 330});
        at(14)->getObjectMovement()->setDirection({-1, 0});
        at(2)->addChildObject(at(3), {5, -40}, -1);
        at(3)->getPlayObjectData()->setParentObjectInstanceId(2);
        at(6)->removeSelf(false, true, 0);
        game.setVariable(60, 7);
        game.manager()->getCurrentScene()->getGravity()->set(50, 180, 300, false, true); // for one second
        game.turns(2);
        at(5)->getPlayObjectData()->setHp(55);
        for (int frame = 0; frame < moments * framesBetween + framesAfter; ++frame) {
            if (frame % framesBetween == 0 && frame < moments * framesBetween) {
                game.setVariable(ProjectVariableFileSlot, 1 + frame / framesBetween);
                ASSERT_TRUE(game.manager()->saveData());
                game.setVariable(ProjectVariableFileSlot, 1);
            }
            game.turns(1);
            frames.push_back(getState());
        }
    }
    for (const char* moves : {"object 2 x", "object 3 x", "object 5 y", "object 9 x", "object 11 x", "object 13 y"}) {
        EXPECT_GT(std::abs(frames[9][moves] - frames[0][moves]), 1) << moves;
    }
    for (int moment = 0; moment < moments; ++moment) {
        SCOPED_TRACE(moment);
        SavingGame game(folder, world());
        load(game, 1 + moment);
        game.setVariable(ProjectVariableFileSlot, 1);
        for (int frame = 0; frame < framesAfter; ++frame) {
            expectSame(getState(), frames[moment * framesBetween + frame], frame);
            if (HasFatalFailure()) return;
            game.turns(1);
        }
    }
}

// Old saves may hold unknown members, which are passed over.
TEST(Load, takesOldSaves) {
    const TestFolder folder;
    SavingGame game(folder, world());
    at(2)->getObjectMovement()->setDirection({1, 0});
    game.turns(20);
    ASSERT_TRUE(game.manager()->saveData());
    std::string save = readFile(game.slot(1));
    const std::string member = "\"middleFrameStock\"", older = R"("program": {"pending": [], "wait300": 9.0}, )";
    size_t count = 0;
    for (size_t place = 0; (place = save.find(member, place)) != std::string::npos; ++count) {
        save.insert(place, older);
        place += older.size() + member.size();
    }
    ASSERT_GT(count, 0u);
    folder.write("game/save/play_1.json", save);
    game.turns(30);
    const cocos2d::Vec2 walker = at(2)->getPosition(), faller = at(5)->getPosition();
    load(game);
    game.turns(29); // the first frame has been played
    EXPECT_LT(at(2)->getPosition().distance(walker), 0.01f);
    EXPECT_LT(at(5)->getPosition().distance(faller), 0.01f);
}

// An action runs again from its first command: an object that has paid a coin pays it again. But it neither saves again
// at once nor makes a second child. A walker keeps the way that an earlier action gave it, and a door goes on opening.
TEST(Load, beginsEachActionAnew) {
    const auto pay = [](int coins) {
        return change("'variableId': 60, 'variableAssignOperator': 1, 'assignValue': " + std::to_string(coins));
    };
    const auto create = [](const std::string& fields) {
        return command(2, "objectCreate", with(fields, "'objectId': 2, 'probability': 100"));
    };
    const std::string patrol = command(0, "templateMove", "'moveType': 1, 'verticalMoveDuration300': 100");
    const std::string tremble = command(0, "templateMove", "'moveType': 0, 'horizontalMoveDuration300': 5");
    const auto carry = [](const std::string& fields) {
        return command(4, "objectMove",
                       with(fields, "'moveType': 0, 'angle': 90, 'moveDistance': 100, 'useObjectParameter': false, "
                                    "'targettingType': 1, 'targetQualifierId': -1, 'dispWhileMoving': true"));
    };
    const std::string open = carry("'targetObjectId': 3, 'moveDuration300': 400");
    const std::string leap = carry("'targetObjectId': -2, 'moveDuration300': 50");
    const std::string still = "'group': 1, 'gravity': 0";
    const std::string walk = command(38, "directionMove", "'direction': 90, 'directionId': -3");
    const auto program = [](std::initializer_list<std::string> first, const std::string& second = "") {
        return ", 'actionList': " + listed({action(commands(first)), action(second)}) +
               ", 'actionLinkList': " + listed({actionLink(1, 2)});
    };
    const std::string stroll = carry("'targetObjectId': -2, 'useObjectParameter': true, 'changeMoveSpeed': 100");
    const std::string stroller =
        ", 'horizontalMove': 2, 'actionList': " + listed({action(commands({stroll}) + ", 'moveSpeed': 0"), action()}) +
        ", 'actionLinkList': " + listed({actionLink(1, 2)});
    const std::string payer =
        ", 'actionList': " +
        listed({action(commands(
            {turnOn(ProjectSwitchSaveFile), pay(1), create("'childObject': true"), create(""), wait(300), pay(10)}))});
    const TestFolder folder;
    SavingGame game(folder,
                    {object(still + payer), object(still), object(still),
                     object(still + ", 'verticalMove': 2" + program({patrol})), object(still + program({open})),
                     object(still + ", 'horizontalMove': 2" + program({walk}, "'takeOverMotion': true")),
                     object(still + ", 'horizontalMove': 2" + program({walk, leap})),
                     object(still + ", 'horizontalMove': 2" + program({tremble})), object(still + stroller)},
                    {placed(1, 100, 200), placed(3, 300, 200), placed(4, 500, 200), placed(5, 400, 400),
                     placed(6, 100, 600), placed(7, 100, 700), placed(8, 300, 600), placed(9, 500, 600)});
    const auto countCreated = [] {
        return GameManager::getInstance()->getCurrentScene()->getObjectAll(2, norv::Scene::allLayers, -1)->count();
    };
    game.turns(40);
    EXPECT_EQ(game.variable(60), 1);
    EXPECT_EQ(countCreated(), 2);
    ASSERT_TRUE(game.manager()->saveData());
    const auto written = last_write_time(game.slot(1));
    game.turns(10);
    const cocos2d::Vec2 door = at(2)->getPosition(), walker = at(3)->getPosition(), runner = at(5)->getPosition(),
                        leaper = at(6)->getPosition(), trembler = at(7)->getPosition(), late = at(8)->getPosition();
    load(game);
    game.turns(9);
    EXPECT_EQ(game.variable(60), 2);
    EXPECT_EQ(countCreated(), 3) << "the one that is no child is made again";
    EXPECT_EQ(last_write_time(game.slot(1)), written);
    EXPECT_LT(at(2)->getPosition().distance(door), 0.01f);
    EXPECT_LT(at(3)->getPosition().distance(walker), 0.01f);
    EXPECT_LT(at(5)->getPosition().distance(runner), 0.01f);
    EXPECT_LT(at(6)->getPosition().distance(leaper), 0.01f);
    EXPECT_LT(at(7)->getPosition().distance(trembler), 0.01f) << "it turns in nearly every frame";
    EXPECT_GT(late.x, 530);
    EXPECT_LT(at(8)->getPosition().distance(late), 0.01f) << "it couldn't walk yet when its way began";
    game.turns(40);
    EXPECT_EQ(game.variable(60), 2);
    game.turns(20);
    EXPECT_EQ(game.variable(60), 12);
}

// The object goes to a written place in its next step only.
TEST(Load, putsObjectsWhereAVariableHasJustSentThem) {
    const TestFolder folder;
    SavingGame game(folder, {object("'gravity': 0")}, {placed(1, 40, 100)});
    const PlayObjectData* play = at(1)->getPlayObjectData();
    play->getVariableData(ObjectVariableX)->setValue(333);
    play->getVariableData(ObjectVariableY)->setAssigned(SwitchVariableAssignData::Add, 105);
    ASSERT_TRUE(game.manager()->saveData());
    load(game);
    EXPECT_EQ(at(1)->getPosition(), cocos2d::Vec2(333, 105));
}

// The commands for its end wait behind the "Disable" that it has already run, and have the same numbers.
TEST(Load, letsAnObjectDieThatHasLostItsHpAsleep) {
    const std::string pay = change("'variableId': 60, 'variableAssignOperator': 1, 'assignValue': 1");
    const TestFolder folder;
    SavingGame game(folder,
                    {object("'gravity': 0, 'disappearWhenHp0': true, " + atItsEnd({wait(30), pay}) +
                            ", 'actionList': " + listed({action(commands({wait(5), command(12)}))}))},
                    {placed(1, 40, 100)});
    game.turns(5);
    ASSERT_TRUE(at(1)->getDisabled());
    at(1)->getPlayObjectData()->addHp(-100);
    game.turns(5);
    ASSERT_TRUE(game.manager()->saveData());
    load(game);
    ASSERT_TRUE(at(1)->getDisabled());
    at(1)->setDisabled(false);
    game.turns(30);
    EXPECT_FALSE(at(1));
    EXPECT_EQ(game.variable(60), 1);
}

// A plate under a hero's foot stays pressed, and the foot on it. Else the plate would count as left once after each
// load.
TEST(Load, leavesHitObjectsInTheirActions) {
    const auto leadsOnAndBack = [](int type, const std::string& member) {
        const auto touched = [&](const std::string& others) {
            return "'changeConditionType': 0, 'linkConditionList': " +
                   listed({condition(type, member, "'wallBit': 15, 'objectType': 0, 'objectGroup': -1", others)});
        };
        const std::string pay = change("'variableId': 60, 'variableAssignOperator': 1, 'assignValue': 1");
        return ", 'gravity': 0, 'actionList': " + listed({action(), action(), action(commands({pay}))}) +
               ", 'actionLinkList': " +
               listed({actionLink(1, 2, touched("")), actionLink(2, 3, touched("'notFlag': true"))});
    };
    const TestFolder folder;
    SavingGame game(folder,
                    {object("'hitObjectGroupBit': 2" + leadsOnAndBack(25, "objectHit")),
                     object("'group': 1" + leadsOnAndBack(5, "attackAreaTouched"))},
                    {placed(1, 100, 200), placed(2, 100, 200)}, "", "'animationList': " + listed({strikingAnimation}));
    const auto expectPressed = [&] {
        for (const int id : {1, 2}) EXPECT_EQ(at(id)->getCurrentObjectAction()->getId(), 2) << id;
        EXPECT_EQ(game.variable(60), 0);
    };
    game.turns(5);
    expectPressed();
    ASSERT_TRUE(game.manager()->saveData());
    load(game);
    expectPressed();
    game.turns(5);
    expectPressed();
    at(1)->placeAnew({300, 200});
    game.turns(3);
    EXPECT_EQ(game.variable(60), 2) << "both notice the end of the hit";
}

// The game is saved in the frame of the hit. The shot's link, which ends it, comes in the next frame.
TEST(Load, letsNoShotHitTwice) {
    const std::string gun = "'id': 1, 'name': 'gun', 'bulletObjectId': 2, 'fireBulletCount': 1, 'dispBulletUnlimited': "
                            "true, 'initialBulletLocus': 3, 'oneDirectionAngle': 90";
    const std::string hit = condition(25, "objectHit", "'wallBit': 15, 'objectType': 0, 'objectGroup': -1");
    const std::string shot =
        "'gravity': 0, 'horizontalMove': 4, 'hitObjectGroupBit': 2, 'minAttack': 10, 'maxAttack': 10, 'actionList': " +
        listed({action(), action(commands({command(10)}))}) + ", 'actionLinkList': " +
        listed({actionLink(1, 2, "'changeConditionType': 0, 'linkConditionList': " + listed({hit}))});
    const TestFolder folder;
    SavingGame game(folder,
                    {object("'gravity': 0, 'fireBulletSettingList': " + listed({gun})), object(shot),
                     object("'group': 1, 'gravity': 0, 'initialDamageRate': 100")},
                    {placed(1, 60, 300), placed(3, 200, 300)}, "", "'animationList': " + listed({strikingAnimation}));
    const auto getHp = [] { return at(2)->getPlayObjectData()->getHp(); };
    BulletManager::getInstance()->createBullet(at(1), 1, -1);
    for (int i = 0; i < 60 && getHp() == 100; ++i) game.turns(1);
    ASSERT_EQ(getHp(), 90);
    ASSERT_TRUE(game.manager()->saveData());
    load(game);
    game.turns(5);
    EXPECT_EQ(getHp(), 90);
}

// The author may have set the command for a placed object alone, in an action that all others can lead to.
TEST(Load, bringsNoSecondChildOfACommonAction) {
    const std::string create = "{" +
                               command(2, "objectCreate", "'objectId': 2, 'probability': 100, 'childObject': true",
                                       "'id': 7, 'instanceConfigurable': true") +
                               "}";
    const std::string later = "{'id': 6, " + wait(10) + "}, " + create;
    const std::string common = "'commonActionSettingFlag': true, 'commonActionSettingList': [{'id': 3, 'objAction': "
                               "{'id': 5, " +
                               action("'objCommandList': [" + later + "]") + "}}]";
    const TestFolder folder;
    SavingGame game(folder, {object("'group': 1, 'gravity': 0, " + common), object("'group': 1, 'gravity': 0")},
                    {placed(1, 100, 200, "'commonActionCommandListObject': {'3': [" + create + "]}")});
    const auto countChildren = [] { return at(1)->getChildrenObjectList()->count(); };
    at(1)->setup(5, -1, -1, false);
    game.turns(6);
    ASSERT_EQ(countChildren(), 1);
    ASSERT_TRUE(game.manager()->saveData());
    load(game);
    game.turns(6);
    EXPECT_EQ(countChildren(), 1);
}

// The mark on a locked object is endless, so it is saved. The action that has shown it begins anew.
TEST(Load, doublesNoMarkOnLockedObjects) {
    const std::string lock = command(1, "objectLock", "'objectGroup': -1, 'useType': 2");
    const std::string mark = command(28, "effectShow", "'positionType': 1, 'effectId': 2, 'durationUnlimited': true");
    const TestFolder folder;
    SavingGame game(folder,
                    {object("'group': 1, 'gravity': 0, 'actionList': " + listed({action(commands({lock, mark}))})),
                     object("'group': 1, 'gravity': 0")},
                    {placed(1, 100, 200), placed(2, 300, 200)}, "",
                    "'animationList': " + listed({boxAnimation(), endlessEffect}));
    const auto countMarks = [] { return EffectManager::getInstance()->getEffectBackupList(at(2)).size(); };
    game.turns(5);
    ASSERT_EQ(countMarks(), 1u);
    ASSERT_TRUE(game.manager()->saveData());
    load(game);
    game.turns(5);
    EXPECT_EQ(countMarks(), 1u);
}

// An object connected to a hero stays before the hero, as its child or not. Both stay before an object that was placed
// after the hero.
TEST(Load, drawsAndRunsAllInTheSameOrder) {
    const std::string shield = "'objectId': 2, 'objectSwitch': true, 'objectSwitchId': -1, 'systemSwitchId': -1, "
                               "'positionType': 0, 'connectionId': -1, 'adjustX': 10, 'adjustY': 0, 'childObject': ";
    const auto connecting = [](std::initializer_list<std::string> settings) {
        return "'connectSettingFlag': true, 'connectSettingList': " + listed(settings);
    };
    const TestFolder folder;
    SavingGame game(folder,
                    {object("'group': 0, 'gravity': 0, " + connecting({shield + "false", shield + "true"})),
                     object("'group': 1, 'gravity': 0"), object("'group': 1, 'gravity': 0"),
                     object("'group': 1, 'gravity': 0, " + connecting({shield + "false"}))},
                    {placed(1, 100, 200), placed(3, 300, 200, "'rotation': 30"), placed(2, 110, 200),
                     placed(4, 400, 200), placed(4, 500, 200)});
    const auto getOrder = [&game] {
        std::vector<int> ids;
        norv::SceneLayer* layer = game.manager()->getCurrentScene()->getSceneLayer(1);
        for (const cocos2d::Node* node : layer->getObjectSetNode()->getDrawingOrder()) {
            if (const auto* object = dynamic_cast<const Object*>(node)) ids.push_back(object->getInstanceId());
        }
        for (const Object* object : cocos2d::walk<Object>(layer->getObjectList())) {
            ids.push_back(object->getInstanceId());
        }
        return ids;
    };
    run(at(2), command(3, "objectChange", "'objectId': 2, 'probability': 100")); // the new one takes its turn
    run(at(4), command(3, "objectChange", "'objectId': 3, 'probability': 100, 'takeOverParentChild': true"));
    run(at(5), command(3, "objectChange", "'objectId': 1, 'probability': 100")); // its shield stays behind
    game.turns(5);
    const std::vector<int> order = getOrder();
    ASSERT_EQ(order.size(), 22u);
    const auto getSetting = [] { return static_cast<norv::ConnectObject*>(at(8))->getObjectConnectSettingData(); };
    const ObjectConnectSettingData* setting = getSetting();
    ASSERT_TRUE(game.manager()->saveData());
    load(game);
    game.turns(5);
    EXPECT_EQ(getOrder(), order);
    at(1)->setPosition({100, 300});
    at(11)->setPosition({400, 300});
    game.turns(1);
    for (const int shield : {6, 8}) EXPECT_GT(at(shield)->getPosition().y, 250) << shield;
    EXPECT_EQ(getSetting(), setting) << "another definition has one with the same id";
    for (const int id : order) EXPECT_EQ(at(id)->getRotation(), 0) << "what stood there before was turned, not " << id;

    // This hero is new when the game is saved. Its shields are yet to come.
    run(at(order.front()), command(3, "objectChange", "'objectId': 1, 'probability': 100"));
    ASSERT_TRUE(game.manager()->saveData());
    game.turns(5);
    const std::vector<int> withNewShields = getOrder();
    ASSERT_EQ(withNewShields.size(), order.size() + 4);
    load(game);
    game.turns(5);
    EXPECT_EQ(getOrder(), withNewShields);
}

// Object 2 follows object 1, its parent, with a delay. Without pictures, their positions are their centres.
struct FollowGame : SavingGame {
    FollowGame(const TestFolder& folder, const std::string& delay)
        : SavingGame(folder,
                     {object("'group': 0, 'gravity': 0"),
                      object("'group': 1, 'gravity': 0, 'followPrecision': 100, " + delay)},
                     {placed(1, 100, 100), placed(2, 100, 100)}, "'horzScreenCount': 2", "'animationList': []") {
        at(1)->addChildObject(at(2), {}, -1);
    }
    // Moves the parent and tells where the child is then.
    cocos2d::Vec2 walk(cocos2d::Vec2 step, int frames) {
        for (int i = 0; i < frames; ++i) {
            at(1)->setPosition(at(1)->getPosition() + step);
            turns(1);
        }
        return at(2)->getPosition();
    }
};

// Straight to its parent, a wall could hold the child.
TEST(Load, letsChildrenFollowOnRoundTheCorner) {
    const TestFolder folder;
    FollowGame game(folder, "'followType': 3, 'followIntervalByLocusLength': 40");
    game.walk({2, 0}, 30);
    game.walk({0, 2}, 10);
    ASSERT_TRUE(game.manager()->saveData());
    load(game);
    const cocos2d::Vec2 place = game.walk({0, 2}, 5);
    EXPECT_NEAR(place.x, 148, 3);
    EXPECT_EQ(place.y, 100);
}

// A child that follows with a delay in time waits as long and goes as fast as without the load. The first save is made
// before it has set out.
TEST(Load, letsChildrenFollowInTime) {
    for (const int savedAfter : {20, 90}) {
        const TestFolder folder;
        FollowGame game(folder, "'followType': 2, 'followIntervalByTime300': 300");
        game.turns(1);
        game.walk({3, 0}, savedAfter);
        ASSERT_TRUE(game.manager()->saveData());
        const float soon = game.walk({3, 0}, 30).x, later = game.walk({3, 0}, 30).x;
        load(game);
        EXPECT_NEAR(game.walk({3, 0}, 30).x, soon, 4) << savedAfter;
        EXPECT_NEAR(game.walk({3, 0}, 30).x, later, 4) << savedAfter;
    }
}

// The commands' actions are over. The hero looks to the left while it goes to the right.
TEST(Load, keepsWhatCommandsHaveChangedForGood) {
    const std::string sides = "'infiniteLoop': true, 'directionList': " +
                              listed({boxDirection("'directionBit': 64"), boxDirection("'directionBit': 16")});
    const std::string turning =
        "'infiniteLoop': true, 'directionList': " + listed({boxDirection("'autoGeneration': true")});
    const std::string facesByItself =
        "'group': 0, 'gravity': 0, 'moveDispDirectionSettingFlag': true, 'moveDispDirectionSetting': "
        "{'upOperationKeyId': -1, 'downOperationKeyId': -1, 'leftOperationKeyId': -1, 'rightOperationKeyId': -1, "
        "'actionInfoList': [{'id': 1, 'actionId': 1, 'disabled': false}]}";
    const std::string taking =
        ", 'actionList': " + listed({action(), action("'animMotionId': 2"), action("'takeOverMotion': true")}) +
        ", 'actionLinkList': " + listed({actionLink(1, 2), actionLink(2, 3)});
    const TestFolder folder;
    SavingGame game(
        folder,
        {object(facesByItself), object("'group': 1, 'gravity': 0, 'hitObjectGroupBit': 1" + taking),
         object("'group': 1, 'gravity': 0, 'followType': 2, 'followIntervalByTime300': 60, 'followPrecision': 100"),
         object("'group': 1, 'gravity': 0, 'animationId': 3"),
         object("'group': 1, 'gravity': 0, 'actionList': " +
                listed({action(commands({command(48, "layerDisable", "'layerIndex': 1")}))}))},
        {placed(1, 100, 200), placed(2, 300, 200), placed(3, 100, 300), placed(4, 300, 300, "'layerIndex': 1"),
         placed(5, 500, 300, "'layerIndex': 2")},
        "'layer3': {'name': ''}",
        "'animationList': " + listed({"'originType': 2, 'motionList': " + listed({sides, sides}), endlessEffect,
                                      "'originType': 2, 'motionList': " + listed({turning})}));
    run(at(1), command(8, "attackSetting", "'attackChange': 250, 'hitTileFlag': true, 'tileGroupBit': 6"));
    run(at(2), command(8, "attackSetting", "'attackChange': 100, 'hitObjectFlag': true, 'objectGroupBit': 0"));
    run(at(1), command(28, "effectShow", "'effectId': 2, 'durationUnlimited': true"));
    run(at(1), command(58, "resourceSetChange", "'objectId': -2, 'resourceSetId': 3"));
    run(at(2), command(1, "objectLock", "'objectGroup': -1, 'useType': 2"));
    at(1)->setMoveDirection(6);
    at(1)->setDispDirection(4);
    at(1)->playAction(1, 6, -1);
    at(4)->getObjectMovement()->setDirection({1, 0});
    at(4)->getPlayer()->setCenterRotation(90);
    game.turns(3);
    at(1)->addChildObject(at(3), {0, 10}, -1);
    const auto check = [] {
        const Object* hero = at(1);
        EXPECT_EQ(hero->getVariableAttackRate(), 250);
        EXPECT_EQ(hero->getPlayObjectData()->getHitTileGroupBit(), 6);
        EXPECT_EQ(at(2)->getPlayObjectData()->getHitObjectGroupBit(), 0) << "harmless";
        EXPECT_EQ(hero->getResourceSetId(), 3);
        EXPECT_EQ(EffectManager::getInstance()->getEffectList()->count(), 1);
        EXPECT_TRUE(hero->getPlayObjectData()->isLocked(2));
        EXPECT_EQ(at(2)->getCurrentMotion()->getMotionData()->getId(), 2u) << "taken over from the action before";
        EXPECT_EQ(hero->getDispDirection(), 4);
        EXPECT_EQ(hero->getCurrentDirectionBit(), 16);
        EXPECT_GT(hero->getLocalZOrder(), at(2)->getLocalZOrder()) << "the hero stands in front";
        EXPECT_EQ(at(4)->getPlayer()->getCenterRotation(), 90) << "its layer stands still";
        EXPECT_GT(at(3)->getPosition().y, 280) << "the child follows after some time";
    };
    check();
    for (int i = 0; i < 2; ++i) {
        ASSERT_TRUE(game.manager()->saveData());
        load(game);
        check();
    }
    game.turns(30);
    EXPECT_LT(at(3)->getPosition().y, 250);

    at(1)->removeSelf(false, true, 0);
    game.turns(1);
    ASSERT_TRUE(game.manager()->saveData());
    game.manager()->setLoadBit(GameManager::loadScene);
    load(game);
    EXPECT_EQ(at(1), nullptr) << "the hero was dead";
}

// Bullets that are slow, come back or home in on an object, of a gunner whose definition lies in a folder; and a body
// that the physics world moves.
TEST(Load, letsBulletsAndFallingBodiesGoOn) {
    constexpr int framesAfter = 60;
    std::vector<std::string> guns;
    for (const char* gun : {"'freeBulletMoveSpeedFlag': true, 'freeBulletMoveSpeed': 50",
                            "'nextBulletLocus': 3, 'boomerangTurnDuration300': 150, 'boomerangDecelBeforeTurn': true, "
                            "'boomerangComebackPerformance': 50",
                            "'nextBulletLocus': 2, 'followObjectInsideCameraPerformance': 20, "
                            "'followObjectInsideCameraTargetObjectGroupBit': 1"}) {
        guns.push_back("'id': " + std::to_string(guns.size() + 1) + ", 'name': 'gun', 'bulletObjectId': 2, " +
                       "'fireBulletCount': 1, 'dispBulletUnlimited': true, 'initialBulletLocus': 3, "
                       "'oneDirectionAngle': 60, " +
                       gun);
    }
    const std::string body = "'group': 1, 'physicsSettingFlag': true, 'physicsSetting': {'physicsAffected': true, "
                             "'affectPhysics': true, 'templateId': -1, 'density': 1}";
    const std::string bullet = "'group': 1, 'gravity': 0, 'horizontalMove': 4, 'verticalMove': 4";
    const TestFolder folder;
    SavingGame game(folder,
                    {"'id': 9, 'name': '', 'folder': true, 'children': " +
                         listed({object("'group': 1, 'gravity': 0, 'fireBulletSettingList': " + listed(guns))}),
                     object(bullet), object(body), object("'gravity': 0")},
                    {placed(1, 60, 300), placed(3, 400, 50), placed(4, 500, 400)},
                    "'gravityAccel': 0.1, 'gravityDirection': 180");
    for (const int gun : {1, 2, 3}) BulletManager::getInstance()->createBullet(at(1), gun, -1);
    game.turns(20);
    ASSERT_TRUE(game.manager()->saveData());
    std::vector<GameState> frames;
    for (int frame = 0; frame < framesAfter; ++frame) {
        game.turns(1);
        frames.push_back(getState());
    }
    load(game);
    for (int frame = 0; frame < framesAfter; ++frame) {
        expectSame(getState(), frames[frame], frame);
        if (HasFatalFailure()) return;
        game.turns(1);
    }
    for (const int gun : {1, 2, 3}) EXPECT_EQ(BulletManager::getInstance()->getBulletCount(at(1), gun), 1);
    norv::ObjectMovement* slow = at(4)->getObjectMovement();
    slow->resetY();
    EXPECT_NE(slow->getDirection().y, 0) << "a wall ends the way of a shot";
}

// All objects are out of view: one comes when the camera does, one has gone for good, and only a command brings the
// third back.
TEST(Load, knowsWhichObjectsAreGoneOrStillToCome) {
    const std::string enemy = "'group': 1, 'gravity': 0, 'reappearCondition': ";
    const TestFolder folder;
    const std::string document =
        gameWith({object("'group': 0, 'gravity': 0"), object(enemy + "3, 'appearCondition': 0"), object(enemy + "3"),
                  object(enemy + "2")},
                 {sceneWith({placed(1, 40, 100), placed(2, 2000, 100), placed(3, 2100, 100), placed(4, 2200, 100)},
                            "'horzScreenCount': 4")});
    const auto isThere = [] { return std::array{at(2) != nullptr, at(3) != nullptr, at(4) != nullptr}; };
    const auto comeAndSee = [&](SavingGame& game) {
        norv::SceneLayer* layer = game.manager()->getCurrentScene()->getSceneLayer(1);
        EXPECT_EQ(isThere(), (std::array{false, false, false}));
        layer->reappearObjectByAction(4);
        game.manager()->getCurrentScene()->getCamera()->setPosition({2000, 100}, 0);
        game.turns(3);
        EXPECT_EQ(isThere(), (std::array{true, false, true}));
        game.manager()->startScene(1);
        game.turns(3);
        EXPECT_EQ(at(3), nullptr);
    };
    {
        SavingGame game(folder, document);
        EXPECT_EQ(isThere(), (std::array{false, true, true}));
        for (const int id : {3, 4}) at(id)->removeSelf(false, false, 0);
        game.turns(1);
        ASSERT_TRUE(game.manager()->saveData());
        comeAndSee(game);
        load(game); // in the same run
        comeAndSee(game);
    }
    SavingGame game(folder, document);
    load(game);
    comeAndSee(game);

    load(game);
    game.manager()->getCurrentScene()->getSceneLayer(1)->reappearObjectByAction(3);
    game.manager()->startScene(1);
    game.turns(3);
    EXPECT_TRUE(at(3)) << "the object that was brought back stays";
}

TEST(Load, countsNoObjectsOfMenusThatItClosed) {
    const TestFolder folder;
    SavingGame game(folder, gameWith({object("'gravity': 0"), object("'gravity': 0")},
                                     {sceneWith({placed(1, 40, 100)}),
                                      sceneWith({placed(1, 0, 0), placed(2, 0, 0)}, "'id': 99999999")}));
    const auto counts = [&] {
        const PlayData* play = game.manager()->getPlayData();
        return std::array{play->getObjectData(1)->getInstanceCount(), play->getObjectData(2)->getInstanceCount(),
                          play->getVariableData(2, ObjectVariableSingleInstanceId)->getIntValue()};
    };
    for (int round = 0; round < 2; ++round) {
        run(at(1), command(52, "menuShow", "'layerId': 1"));
        game.turns(2);
        EXPECT_EQ(counts(), (std::array{2, 1, norv::Scene::menuSceneId + 2})) << round;
        ASSERT_TRUE(game.manager()->saveData());
        load(game);
        EXPECT_EQ(counts(), (std::array{1, 0, 0})) << round;
    }
}

// Menu 1 leads on to menu 2. Menu 3 belongs to an object that is still there, and can show it again. What is in a menu
// begins anew, as it may have saved the game on the way to the title.
TEST(Load, opensTheMenusOfObjectsThatAreGone) {
    const std::string show = "'layerId': ";
    const TestFolder folder;
    SavingGame game(folder, gameWith({object("'gravity': 0, 'actionList': " + listed({action(), action()})),
                                      object("'group': 1, 'gravity': 0")},
                                     {sceneWith({placed(1, 40, 100), placed(2, 90, 100)}),
                                      sceneWith({placed(1, 0, 0)}, "'layer3': {'name': ''}, 'id': 99999999")}));
    const auto isOpen = [&](int menu) { return game.manager()->getCurrentScene()->getMenuLayer(menu) != nullptr; };
    run(at(2), command(52, "menuShow", show + "1"));
    run(at(norv::Scene::menuSceneId + 1), command(52, "menuShow", show + "2"));
    run(at(1), command(52, "menuShow", show + "3"));
    at(2)->removeSelf(false, true, 0);
    for (int round = 0; round < 2; ++round) {
        at(norv::Scene::menuSceneId + 1)->playAction(2, -1, -1);
        ASSERT_TRUE(game.manager()->saveData());
        load(game);
        EXPECT_TRUE(isOpen(1) && isOpen(2)) << round;
        EXPECT_FALSE(isOpen(3)) << round;
        EXPECT_EQ(at(norv::Scene::menuSceneId + 1)->getCurrentObjectAction()->getId(), 1) << round;
    }
    game.manager()->setLoadBit(GameManager::loadScene);
    load(game);
    EXPECT_TRUE(at(2)) << "it can show them again";
    EXPECT_FALSE(isOpen(1) || isOpen(2));

    game.manager()->setLoadBit(GameManager::loadEverything);
    load(game);
    run(at(1), command(53, "menuHide", "'fadeout': true, 'duration300': 100"));
    ASSERT_TRUE(game.manager()->saveData());
    load(game);
    EXPECT_TRUE(isOpen(1));
    EXPECT_FALSE(isOpen(2)) << "it was fading out";

    run(at(1), command(53, "menuHide"));
    game.manager()->setNeedTerminateScene(true);
    ASSERT_TRUE(game.manager()->saveData());
    load(game);
    EXPECT_TRUE(isOpen(1)) << "it had closed on the way to the next scene";
}

TEST(Load, knowsThePlayerInAnyForm) {
    const std::string hero = object("'operatable': true, 'gravity': 0, 'reappearCondition': 0");
    const TestFolder folder;
    SavingGame game(folder, {hero, hero},
                    {placed(ScenePartObjectData::START_POINT_OBJECT_ID, 100, 100,
                            "'startPointGroupIndex': 0, 'startPointPlayerBit': 1")},
                    "'horzScreenCount': 4", "'playerCount': 1, 'playerCharacter': [[1]]");
    run(at(1), command(3, "objectChange", "'objectId': 2, 'probability': 100"));
    game.turns(2);
    ASSERT_TRUE(game.manager()->saveData());
    load(game);
    Object* next = at(static_cast<int>(game.variable(ProjectVariableInstance1)));
    ASSERT_TRUE(next);
    EXPECT_EQ(next->getObjectData()->getId(), 2u);
    EXPECT_EQ(next->getControllerId(), 1);
    for (const float x : {2000.0f, 100.0f}) { // the player leaves the start's view and comes back
        next->setPosition(x, 100);
        game.turns(20);
        EXPECT_EQ(game.manager()->getCurrentScene()->getObjectAll(norv::Scene::sceneLayers)->count(), 1) << x;
    }
}
