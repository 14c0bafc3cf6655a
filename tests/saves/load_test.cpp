#include "action/Conditions.h"
#include "data/FilterEffect.h"
#include "data/ObjectData.h"
#include "flow/FlowGame.h"
#include "Lib/action/ObjectAction.h"
#include "Lib/animation/Player.h"
#include "Lib/bullet/BulletManager.h"
#include "Lib/display/EffectManager.h"
#include "Lib/display/GuiManager.h"
#include "Lib/effects/ImageOverlay.h"
#include "Lib/effects/RenderTextureCtrl.h"
#include "Lib/effects/ScreenEffectTarget.h"
#include "Lib/object/ConnectObject.h"
#include "Lib/object/ObjectMovement.h"
#include "Lib/scene/Camera.h"
#include "Lib/scene/ObjectSetNode.h"
#include "Lib/scene/SceneGravity.h"
#include "Lib/scene/SceneLayer.h"
#include "Lib/tiles/TileMap.h"
#include "object/World.h"
#include "platform/Platform.h"
#include "sample/Playthrough.h"
#include "sample/SavedAgain.h"
#include "SavingGame.h"
#include "Sounds.h"

#include <array>
#include <functional>
#include <map>

using namespace norv::data;
using norv::Object;

namespace {

// A scene with a player's object (1), a walker (2) with a child (3) that follows it, an object (4) with a connected
// one, a falling object (5), and a turned lift (8) on a course with a rider (9). Another object (10) pushes a heavy box
// (11). An object (13) that was placed below a hill (12) climbs it; the hill can be passed from below, and another
// object (14) walks out under its foot. Scene 2 holds a walker alone.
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
    const auto scene = [](const std::string& placements) {
        return "'horzScreenCount': 1, 'vertScreenCount': 1, 'gravityAccel': 0.1, 'gravityDirection': 180,"
               "'disableLimitArea': true, 'layer1': {'name': 'Front'}, 'scenePartList': " +
               placements;
    };
    return "'objectGroup': ['player', 'enemy'], 'animationList': " + listed({boxAnimation()}) + ", 'objectList': " +
           listed({object("'group': 0, 'gravity': 0"), object(walker),
                   object("'group': 1, 'followType': 1, 'gravity': 0"),
                   object("'group': 1, 'gravity': 0, 'connectSettingFlag': true, 'connectSettingList': " +
                          listed({connected})),
                   object("'group': 1"), object("'group': 1, 'gravity': 0"), object(lift),
                   object(solid + "'gravity': 100"), object(solid + "'horizontalMove': 2, 'gravity': 0"), object(box),
                   object("'group': 1, 'gravity': 100, 'horizontalMove': 2, 'collideWithTileGroupBit': 1"),
                   object(walker + ", 'collideWithTileGroupBit': 1")}) +
           ", 'sceneList': " +
           listed({scene(listed({placed(1, 40, 100), placed(2, 100, 100), placed(3, 100, 60), placed(4, 300, 200),
                                 placed(5, 400, 20), placed(2, 500, 300), course,
                                 placed(7, 0, 0, "'courseScenePartId': 7, 'courseStartPointId': 1, 'rotation': 90"),
                                 placed(8, 205, 284), placed(9, 40, 450), placed(10, 80, 450), hill,
                                 placed(11, 600, 600), placed(12, 620, 400)})),
                   scene(listed({placed(2, 77, 88)}))});
}

const std::string endlessEffect =
    "'type': 1, 'originType': 1, 'infiniteLoop': true, 'motionList': " +
    listed({"'infiniteLoop': true, 'directionList': " + listed({direction("'frameList': " + listed({frame(30)}))})});

Object* at(int instanceId) { return GameManager::getInstance()->getTargetObjectByInstanceId(instanceId); }

// The whole state of a game: the places of its objects, and all switches and variables.
std::map<std::string, double> getState() {
    std::map<std::string, double> state;
    const auto add = [&state](const std::string& name, const auto* record, const cocos2d::__Dictionary* switches,
                              const cocos2d::__Dictionary* variables) {
        for (const PlaySwitchData* data : cocos2d::walk<PlaySwitchData>(switches)) {
            state[name + " switch " + std::to_string(data->getId())] = data->getValue();
        }
        for (const PlayVariableData* data : cocos2d::walk<PlayVariableData>(variables)) {
            state[name + " variable " + std::to_string(data->getId())] = data->getValue();
        }
    };
    const PlayData* play = GameManager::getInstance()->getPlayData();
    add("common", play, play->getCommonSwitchList(), play->getCommonVariableList());
    for (const PlayObjectData* record : cocos2d::walk<PlayObjectData>(play->getObjectList())) {
        add("definition " + std::to_string(record->getId()), record, record->getSwitchList(),
            record->getVariableList());
    }
    GameManager::getInstance()->getCurrentScene()->forEachObject(norv::Scene::allLayers, [&](const Object* object) {
        const std::string name = "object " + std::to_string(object->getInstanceId());
        state[name + " x"] = object->getPosition().x;
        state[name + " y"] = object->getPosition().y;
        add(name, object, object->getPlayObjectData()->getSwitchList(), object->getPlayObjectData()->getVariableList());
    });
    return state;
}

void expectSame(const std::map<std::string, double>& now, const std::map<std::string, double>& then, int frame) {
    for (const auto& [name, value] : then) {
        const auto found = now.find(name);
        ASSERT_NE(found, now.end()) << name << " is missing in frame " << frame;
        ASSERT_NEAR(found->second, value, 0.01) << name << " in frame " << frame;
    }
    ASSERT_EQ(now.size(), then.size()) << "an object is new in frame " << frame;
}

std::string turnOn(int commonSwitch) {
    return change("'swtch': true, 'switchObjectId': 0, 'switchQualifierId': -1, 'switchValue': 0, 'switchId': " +
                  std::to_string(commonSwitch));
}

// Loads until the saved game runs: its first frame has just been played.
void load(SavingGame& game, int slot = 1) {
    game.setVariable(ProjectVariableFileSlot, slot);
    game.request({ProjectSwitchLoadFile});
    const auto* canvas = static_cast<const GameScene*>(game.manager()->getCurrentLayer());
    for (int i = 0; i < 500 && (canvas->getSceneChangeState() != GameScene::notChanging || i == 0); ++i) game.turns(1);
}

} // namespace

TEST(Load, givesTheSameGameFrameByFrame) {
    constexpr int moments = 20, framesBetween = 5, framesAfter = 30;
    const TestFolder folder;
    std::vector<std::map<std::string, double>> frames;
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
    SavingGame game(
        folder,
        "'objectGroup': ['player', 'enemy'], 'animationList': " + listed({boxAnimation()}) + ", 'objectList': " +
            listed({object(still + payer), object(still), object(still),
                    object(still + ", 'verticalMove': 2" + program({patrol})), object(still + program({open})),
                    object(still + ", 'horizontalMove': 2" + program({walk}, "'takeOverMotion': true")),
                    object(still + ", 'horizontalMove': 2" + program({walk, leap})),
                    object(still + ", 'horizontalMove': 2" + program({tremble})), object(still + stroller)}) +
            ", 'sceneList': " +
            listed({"'horzScreenCount': 1, 'vertScreenCount': 1, 'disableLimitArea': true, "
                    "'layer1': {'name': ''}, 'scenePartList': " +
                    listed({placed(1, 100, 200), placed(3, 300, 200), placed(4, 500, 200), placed(5, 400, 400),
                            placed(6, 100, 600), placed(7, 100, 700), placed(8, 300, 600), placed(9, 500, 600)})}));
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
    const std::string foot =
        boxMotion("'directionList': " +
                  listed({boxDirection("'timelineInfoList': " +
                                       listed({area(1, key(0, "0, 0, 32, 48")), area(2, key(0, "0, 0, 32, 48"))}))}));
    const TestFolder folder;
    SavingGame game(folder, "'objectGroup': ['player', 'plate'], 'animationList': " +
                                listed({boxAnimation("'motionList': " + listed({foot}))}) + ", 'objectList': " +
                                listed({object("'hitObjectGroupBit': 2" + leadsOnAndBack(25, "objectHit")),
                                        object("'group': 1" + leadsOnAndBack(5, "attackAreaTouched"))}) +
                                ", 'sceneList': " +
                                listed({"'horzScreenCount': 1, 'vertScreenCount': 1, 'disableLimitArea': true, "
                                        "'layer1': {'name': ''}, 'scenePartList': " +
                                        listed({placed(1, 100, 200), placed(2, 100, 200)})}));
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

// A rhythm game would start every note that was due before the load.
TEST(Load, hidesTheOldMusicFromTheObjectsOfTheSavedScene) {
    for (const int ticks : {0, 5}) { // while the scene is prepared, and in its first frame
        const std::string listen = command(56, "soundPositionRemember",
                                           "'soundType': 2, 'variableObjectId': 0, 'variableQualifierId': -1, "
                                           "'variableId': 61");
        const TestFolder folder;
        SavingGame game(folder, "'animationList': " + listed({boxAnimation()}) + ", " +
                                    sounds("bgmList", {5}, "song.ogg") + ", 'objectList': " +
                                    listed({object("'group': 1, 'gravity': 0, 'actionList': " +
                                                   listed({action(commands({wait(ticks), listen}))}))}) +
                                    ", 'sceneList': " +
                                    listed({"'horzScreenCount': 1, 'vertScreenCount': 1, 'layer1': {'name': ''}, "
                                            "'scenePartList': " +
                                            listed({placed(1, 100, 200)})}));
        std::filesystem::copy(FIXTURES "loop_comments.ogg", folder.path / "game/song.ogg");
        game.turns(3);
        ASSERT_EQ(game.variable(61), -1);
        ASSERT_TRUE(game.manager()->saveData());
        AudioManager::getInstance()->playBgm(5, true);
        game.turns(1);
        ASSERT_GE(AudioManager::getInstance()->getCurrentTime(AudioManager::music, 5, -1), 0);
        load(game);
        EXPECT_EQ(game.variable(61), -1) << ticks;
    }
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
    SavingGame game(
        folder,
        "'objectGroup': ['player', 'enemy'], 'animationList': " + listed({boxAnimation()}) + ", 'objectList': " +
            listed({object("'group': 1, 'gravity': 0, " + common), object("'group': 1, 'gravity': 0")}) +
            ", 'sceneList': " +
            listed({"'horzScreenCount': 1, 'vertScreenCount': 1, 'disableLimitArea': true, "
                    "'layer1': {'name': ''}, 'scenePartList': " +
                    listed({placed(1, 100, 200, "'commonActionCommandListObject': {'3': [" + create + "]}")})}));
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
    SavingGame game(
        folder,
        "'objectGroup': ['player', 'enemy'], 'animationList': " + listed({boxAnimation(), endlessEffect}) +
            ", 'objectList': " +
            listed({object("'group': 1, 'gravity': 0, 'actionList': " + listed({action(commands({lock, mark}))})),
                    object("'group': 1, 'gravity': 0")}) +
            ", 'sceneList': " +
            listed({"'horzScreenCount': 1, 'vertScreenCount': 1, 'disableLimitArea': true, "
                    "'layer1': {'name': ''}, 'scenePartList': " +
                    listed({placed(1, 100, 200), placed(2, 300, 200)})}));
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
    const TestFolder folder;
    SavingGame game(folder,
                    "'objectGroup': ['player', 'enemy'], 'animationList': " + listed({boxAnimation()}) +
                        ", 'objectList': " +
                        listed({object("'group': 0, 'gravity': 0, 'connectSettingFlag': true, "
                                       "'connectSettingList': " +
                                       listed({shield + "false", shield + "true"})),
                                object("'group': 1, 'gravity': 0"), object("'group': 1, 'gravity': 0"),
                                object("'group': 1, 'gravity': 0, 'connectSettingFlag': true, 'connectSettingList': " +
                                       listed({shield + "false"}))}) +
                        ", 'sceneList': " +
                        listed({"'horzScreenCount': 1, 'vertScreenCount': 1, 'disableLimitArea': true, "
                                "'layer1': {'name': ''}, 'scenePartList': " +
                                listed({placed(1, 100, 200), placed(3, 300, 200, "'rotation': 30"), placed(2, 110, 200),
                                        placed(4, 400, 200), placed(4, 500, 200)})}));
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

// Object 2 follows object 1, its parent, with a delay.
struct FollowGame : SavingGame {
    FollowGame(const TestFolder& folder, const std::string& delay)
        : SavingGame(folder, "'objectGroup': ['player', 'enemy'], 'objectList': " +
                                 listed({object("'group': 0, 'gravity': 0"),
                                         object("'group': 1, 'gravity': 0, 'followPrecision': 100, " + delay)}) +
                                 ", 'sceneList': " +
                                 listed({"'horzScreenCount': 2, 'vertScreenCount': 1, 'layer1': {'name': ''}, "
                                         "'scenePartList': " +
                                         listed({placed(1, 100, 100), placed(2, 100, 100)})})) {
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
        folder, "'objectGroup': ['player', 'enemy'], 'animationList': " +
                    listed({"'originType': 2, 'motionList': " + listed({sides, sides}), endlessEffect,
                            "'originType': 2, 'motionList': " + listed({turning})}) +
                    ", 'objectList': " +
                    listed({object(facesByItself), object("'group': 1, 'gravity': 0, 'hitObjectGroupBit': 1" + taking),
                            object("'group': 1, 'gravity': 0, 'followType': 2, 'followIntervalByTime300': 60, "
                                   "'followPrecision': 100"),
                            object("'group': 1, 'gravity': 0, 'animationId': 3"),
                            object("'group': 1, 'gravity': 0, 'actionList': " +
                                   listed({action(commands({command(48, "layerDisable", "'layerIndex': 1")}))}))}) +
                    ", 'sceneList': " +
                    listed({"'horzScreenCount': 1, 'vertScreenCount': 1, 'disableLimitArea': true, "
                            "'layer1': {'name': ''}, 'layer2': {'name': ''}, 'layer3': {'name': ''}, "
                            "'scenePartList': " +
                            listed({placed(1, 100, 200), placed(2, 300, 200), placed(3, 100, 300),
                                    placed(4, 300, 300, "'layerIndex': 1"), placed(5, 500, 300, "'layerIndex': 2")})}));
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

// "Save, wait, load": an object that is already in its saved action goes on behind the load.
TEST(Load, ofObjectsAloneLeavesThemInTheirActions) {
    const std::string loadObjects = command(55, "loadFile", "'objectsStatesInSceneAtTimeOfSave': true");
    const std::string pay = change("'variableId': 60, 'variableAssignOperator': 1, 'assignValue': 1");
    const TestFolder folder;
    SavingGame game(
        folder,
        "'objectGroup': ['player', 'enemy'], 'animationList': " + listed({boxAnimation(), endlessEffect}) +
            ", 'objectList': " +
            listed({object("'group': 1, 'gravity': 0, 'actionList': " +
                           listed({action(commands({wait(50), turnOn(ProjectSwitchSaveFile), wait(100), loadObjects,
                                                    wait(5), pay, turnOn(ProjectSwitchSaveFile)}))})),
                    object("'group': 0, 'gravity': 0, 'horizontalMove': 1")}) +
            ", 'sceneList': " +
            listed({"'horzScreenCount': 1, 'vertScreenCount': 1, 'disableLimitArea': true, "
                    "'layer1': {'name': ''}, 'scenePartList': " +
                    listed({placed(1, 100, 200), placed(2, 300, 200)})}));
    at(2)->getObjectMovement()->setDirection({1, 0});
    game.turns(20);
    run(at(1), command(28, "effectShow", "'effectId': 2, 'durationUnlimited': true"));
    run(at(1), command(58, "resourceSetChange", "'objectId': -2, 'resourceSetId': 3"));
    game.turns(40);
    EXPECT_EQ(EffectManager::getInstance()->getEffectList()->count(), 0) << "it has come since";
    EXPECT_EQ(at(1)->getPlayer()->getResourceSetId(), -1);
    EXPECT_EQ(game.variable(60), 1);
    EXPECT_NEAR(at(2)->getPosition().x, 340, 4) << "the walker has gone 20 steps twice";
}

// An object that has saved and ended its scene ends it again after the load. Otherwise the player would be caught
// there.
TEST(Load, endsASceneThatWasAboutToEnd) {
    const std::string save = turnOn(ProjectSwitchSaveFile);
    const std::string menu =
        "'group': 1, 'gravity': 0, 'actionList': " + listed({action(commands({wait(100), save, command(35)}))});
    FlowGame game(link(2, 1, 2, "'sceneTerminated': true"),
                  ", 'objectGroup': ['player', 'enemy'], 'animationList': " + listed({boxAnimation()}) +
                      ", 'objectList': " + listed({object(menu)}),
                  ", 'scenePartList': " + listed({placed(1, 100, 200)}));
    game.turnsUntil([&] { return game.getSceneId() == 2 && !game.isChanging(); }, 60);
    ASSERT_EQ(game.getSceneId(), 2);
    game.commonSwitch(ProjectSwitchLoadFile)->setValue(true);
    game.turnsUntil([&] { return game.getSceneId() == 1; }, 200);
    EXPECT_EQ(game.getSceneId(), 1);
    game.turnsUntil([&] { return game.getSceneId() == 2; }, 200);
    EXPECT_EQ(game.getSceneId(), 2);
}

// A title loads a game and ends like this.
TEST(Load, isNotEndedByTheSceneThatAskedForIt) {
    FlowGame game(link(2, 1, 2, "'sceneTerminated': true"));
    game.commonSwitch(ProjectSwitchSaveFile)->setValue(true);
    game.turns(1);
    game.commonSwitch(ProjectSwitchLoadFile)->setValue(true);
    game.manager()->setNeedTerminateScene(true);
    game.turns(1);
    EXPECT_TRUE(game.isChanging());
    game.turnsUntil([&] { return !game.isChanging(); }, 200);
    game.turns(10);
    EXPECT_EQ(game.getSceneId(), 1);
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
    SavingGame game(
        folder, "'objectGroup': ['player', 'enemy'], 'animationList': " + listed({boxAnimation()}) +
                    ", 'objectList': " +
                    listed({"'id': 9, 'name': '', 'folder': true, 'children': " +
                                listed({object("'group': 1, 'gravity': 0, 'fireBulletSettingList': " + listed(guns))}),
                            object(bullet), object(body), object("'gravity': 0")}) +
                    ", 'sceneList': " +
                    listed({"'horzScreenCount': 1, 'vertScreenCount': 1, 'gravityAccel': 0.1, "
                            "'gravityDirection': 180, 'disableLimitArea': true, 'layer1': {'name': ''}, "
                            "'scenePartList': " +
                            listed({placed(1, 60, 300), placed(3, 400, 50), placed(4, 500, 400)})}));
    for (const int gun : {1, 2, 3}) BulletManager::getInstance()->createBullet(at(1), gun, -1);
    game.turns(20);
    ASSERT_TRUE(game.manager()->saveData());
    std::vector<std::map<std::string, double>> frames;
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

TEST(Load, goesOnWithTheSameKeysInTheSampleGame) {
    constexpr int moments = 20, framesBetween = 200, framesAfter = 30;
    constexpr int firstSlot = 100; // the recording saves by itself, too
    const TestFolder folder;
    const std::string gameFile = SOURCE_FOLDER "sample/Resources/data/project.json";
    const auto setSlot = [](int slot) {
        GameManager::getInstance()->getPlayData()->getCommonVariableData(ProjectVariableFileSlot)->setValue(slot);
    };
    struct Frame {
        std::vector<int> keys;
        std::map<int, cocos2d::Vec2> places; // of the objects
    };
    const auto getPlaces = [] {
        std::map<int, cocos2d::Vec2> places;
        GameManager::getInstance()->getCurrentScene()->forEachObject(
            norv::Scene::sceneLayers,
            [&places](const Object* object) { places[object->getInstanceId()] = object->getPosition(); });
        return places;
    };
    std::vector<Frame> frames;
    std::vector<size_t> savedFrames;
    {
        PlayedGame game(gameFile);
        ASSERT_TRUE(game.start());
        Playthrough player(SOURCE_FOLDER "tests/sample/won.txt");
        player.play([&] {
            const GameManager* manager = GameManager::getInstance();
            frames.push_back({player.getHeldKeys(), {}});
            if (!manager->getCurrentScene()) return;
            frames.back().places = getPlaces();
            if (manager->isSceneChanging() || frames.size() < framesBetween * (savedFrames.size() + 1)) return;
            setSlot(firstSlot + static_cast<int>(savedFrames.size()));
            savedFrames.push_back(frames.size());
            EXPECT_TRUE(GameManager::getInstance()->saveData());
        });
    }
    ASSERT_GE(savedFrames.size(), moments);
    for (int moment = 0; moment < moments; ++moment) {
        SCOPED_TRACE("moment " + std::to_string(moment));
        PlayedGame game(gameFile);
        ASSERT_TRUE(game.start());
        game.turns(20);
        expectSavedAgain(game, firstSlot + moment);
    }
    for (int moment = 0; moment < moments; ++moment) {
        PlayedGame game(gameFile);
        ASSERT_TRUE(game.start());
        game.turns(20);
        Playthrough player("");
        setSlot(firstSlot + moment);
        GameManager::getInstance()->setLoadEffectType(0); // a moment for the player's keys to find the player again
        GameManager::getInstance()->setLoadEffectDuration300(60);
        GameManager::getInstance()->getPlayData()->getCommonSwitchData(ProjectSwitchLoadFile)->setValue(true);
        game.turns(1);
        const auto* canvas = static_cast<const GameScene*>(GameManager::getInstance()->getCurrentLayer());
        size_t frame = savedFrames[moment];
        while (canvas->getSceneChangeState() != GameScene::notChanging) {
            const bool isThere = canvas->getScene()->getCreateType() == norv::Scene::createLoaded;
            if (isThere) player.hold(frames[frame].keys); // earlier keys are forgotten
            game.turns(1);
        }
        const int hero = Playthrough::pip()->getInstanceId();
        for (int i = 0; i <= framesAfter; ++i) {
            const std::map<int, cocos2d::Vec2> now = getPlaces();
            for (const auto& [id, place] : frames[frame].places) {
                if (i > 0 && id != hero) continue; // objects that turn after some time begin to count anew
                constexpr double near = 10;        // a lift that was about to set out waits anew
                ASSERT_TRUE(now.contains(id)) << id << " at moment " << moment;
                ASSERT_LT(place.distance(now.at(id)), near) << id << " at moment " << moment << ", frame " << i;
            }
            player.hold(frames[++frame].keys);
            game.turns(1);
        }
    }
}

// All objects are out of view: one comes when the camera does, one has gone for good, and only a command brings the
// third back.
TEST(Load, knowsWhichObjectsAreGoneOrStillToCome) {
    const std::string enemy = "'group': 1, 'gravity': 0, 'reappearCondition': ";
    const TestFolder folder;
    const std::string document =
        "'objectGroup': ['player', 'enemy'], 'animationList': " + listed({boxAnimation()}) + ", 'objectList': " +
        listed({object("'group': 0, 'gravity': 0"), object(enemy + "3, 'appearCondition': 0"), object(enemy + "3"),
                object(enemy + "2")}) +
        ", 'sceneList': " +
        listed({"'horzScreenCount': 4, 'vertScreenCount': 1, 'layer1': {'name': ''}, 'scenePartList': " +
                listed({placed(1, 40, 100), placed(2, 2000, 100), placed(3, 2100, 100), placed(4, 2200, 100)})});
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
    const std::string scene = "'horzScreenCount': 1, 'vertScreenCount': 1, 'layer1': {'name': ''}, 'scenePartList': ";
    const TestFolder folder;
    SavingGame game(folder, "'objectGroup': ['player'], 'animationList': " + listed({boxAnimation()}) +
                                ", 'objectList': " + listed({object("'gravity': 0"), object("'gravity': 0")}) +
                                ", 'sceneList': " +
                                listed({scene + listed({placed(1, 40, 100)}),
                                        "'id': 99999999, " + scene + listed({placed(1, 0, 0), placed(2, 0, 0)})}));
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

TEST(Load, knowsThePlayerInAnyForm) {
    const std::string hero = object("'operatable': true, 'gravity': 0, 'reappearCondition': 0");
    const TestFolder folder;
    SavingGame game(folder, "'objectGroup': ['player'], 'playerCount': 1, 'playerCharacter': [[1]], 'animationList': " +
                                listed({boxAnimation()}) + ", 'objectList': " + listed({hero, hero}) +
                                ", 'sceneList': " +
                                listed({"'horzScreenCount': 4, 'vertScreenCount': 1, 'layer1': {'name': ''},"
                                        "'scenePartList': " +
                                        listed({placed(ScenePartObjectData::START_POINT_OBJECT_ID, 100, 100,
                                                       "'startPointGroupIndex': 0, 'startPointPlayerBit': 1")})}));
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

TEST(Load, leavesTheKeysToAPlayerThatCameThroughAPortal) {
    const TestFolder folder;
    PlayedGame game(SOURCE_FOLDER "sample/Resources/data/project.json");
    ASSERT_TRUE(game.start());
    ASSERT_TRUE(Playthrough(folder.write("start.txt", "scene 1\n30\nspace 3\nscene 2")).play([] {}));
    Playthrough::pip()->setScenePartsId(0); // no placed part of this scene
    Playthrough::pip()->setPortalTouched(); // for the last time
    ASSERT_TRUE(GameManager::getInstance()->saveData());
    GameManager::getInstance()->getPlayData()->getCommonSwitchData(ProjectSwitchLoadFile)->setValue(true);
    game.turns(10);
    EXPECT_EQ(Playthrough::pip()->getScenePartsId(), 0u);
    EXPECT_EQ(Playthrough::pip()->getControllerId(), 1);
    EXPECT_FALSE(Playthrough::pip()->getPlayObjectData()->isOn(ObjectSwitchPortalTouched));
}

TEST(Load, showsEachEffectAndEndsInTheSavedScene) {
    const TestFolder folder;
    SavingGame game(folder, world());
    at(1)->setPosition(222, 111);
    ASSERT_TRUE(game.manager()->saveData());
    const auto* canvas = static_cast<const GameScene*>(game.manager()->getCurrentLayer());
    for (const int effect : {-1, 0, 1, 2, 3, 4, 5, 77}) {
        at(1)->setPosition(5, 5);
        game.manager()->setLoadEffectType(effect);
        game.manager()->setLoadEffectDuration300(100);
        game.request({ProjectSwitchLoadFile});
        int turns = 0;
        while (canvas->getSceneChangeState() == GameScene::loadingData && turns < 100) ++turns, game.turns(1);
        const bool isSeen = effect >= 0 && effect <= 5;
        EXPECT_NEAR(turns, isSeen ? 24 : 4, 4) << effect;
        EXPECT_EQ(at(1)->getPosition(), cocos2d::Vec2(222, 111)) << effect;
        EXPECT_FALSE(game.manager()->isSceneChanging()) << effect;
    }
}

// Blocks that had been broken are whole again after a load, but not round an object, or it would be stuck for good. The
// second block breaks in two steps. What an author has walled in stays there.
TEST(Load, shutsNoObjectUpInATile) {
    const auto tile = [](int column, int row, int cell) {
        return "'" + std::to_string(column) + "," + std::to_string(row) +
               "': {'tilesetId': 1, 'y': 0, 'x': " + std::to_string(cell) + "}";
    };
    std::string tiles = tile(3, 5, 0) + ", " + tile(7, 5, 1);
    for (int i = 0; i < 15; ++i) tiles += ", " + tile(10 + i % 3, 3 + i / 3, 0);
    const TestFolder folder;
    std::filesystem::create_directories(folder.path / "game");
    std::filesystem::copy(FIXTURES "three_by_two.png", folder.path / "game/tiles.png");
    SavingGame game(
        folder, "'objectGroup': ['player'], 'animationList': " + listed({boxAnimation()}) +
                    ", 'objectList': " + listed({object("'gravity': 0, 'collideWithTileGroupBit': 1")}) +
                    ", 'imageList': [{'id': 1, 'filename': 'tiles.png'}], 'tilesetList': [{'id': 1, "
                    "'imageId': 1, 'horzTileCount': 6, 'vertTileCount': 1, 'tilesetType': 1, 'wallSetting': [15, 15], "
                    "'tileData': {'0': {'tileAttackAreaTouched': true, 'changeTileType': 0}, "
                    "'1': {'tileAttackAreaTouched': true, 'changeTileType': 2, 'changeTileX': 0}}}], 'sceneList': " +
                    listed({"'horzScreenCount': 1, 'vertScreenCount': 1, 'layer1': {'name': '', 'tile': {" + tiles +
                            "}}, 'scenePartList': " +
                            listed({placed(1, 112, 300), placed(1, 240, 300), placed(1, 368, 176)})}));
    const auto getMap = [] {
        return static_cast<norv::TileMap*>(at(1)->getSceneLayer()->getTileMapList()->getObjectAtIndex(0));
    };
    for (const int column : {3, 7}) getMap()->removeTile(column, 5);
    at(1)->placeAnew({112, 176});
    at(2)->placeAnew({240, 176});
    game.turns(2);
    ASSERT_TRUE(game.manager()->saveData());
    load(game);
    game.turns(2);
    for (const int column : {3, 7, 11}) EXPECT_EQ(getMap()->getTile2(column, 5) != nullptr, column == 11) << column;
    EXPECT_EQ(at(1)->getPosition(), cocos2d::Vec2(112, 176));
}

TEST(Load, restoresWhatItsBitsSay) {
    const struct {
        int bits;
        int coins;
        float playerX, walkerX;
        bool isNewScene;
    } cases[] = {{GameManager::loadVariables, 5, 9, 9, false},
                 {GameManager::loadScene, 8, 222, 100, true},
                 {GameManager::loadObjects, 8, 222, 333, false},
                 {15, 5, 222, 333, true}};
    const TestFolder folder;
    SavingGame game(folder, world());
    game.setVariable(60, 5);
    at(1)->setPosition(222, 111);
    at(2)->setPosition(333, 111);
    ASSERT_TRUE(game.manager()->saveData());
    for (const auto& [bits, coins, playerX, walkerX, isNewScene] : cases) {
        game.setVariable(60, 8);
        for (const int id : {1, 2}) at(id)->setPosition(9, 9);
        const cocos2d::RefPtr<norv::Scene> before = game.manager()->getCurrentScene();
        game.manager()->setLoadBit(bits);
        load(game);
        EXPECT_EQ(game.variable(60), coins) << bits;
        EXPECT_EQ(at(1)->getPosition().x, playerX) << bits;
        EXPECT_EQ(at(2)->getPosition().x, walkerX) << bits;
        EXPECT_EQ(game.manager()->getCurrentScene() != before, isNewScene) << bits;
        EXPECT_EQ(game.manager()->getLoadBit(), 15);
    }
    // The objects belong to another scene, which is entered first. A clock of the whole game runs on.
    game.manager()->startScene(2);
    game.turns(3);
    PlayVariableData* clock = game.manager()->getPlayData()->getCommonVariableData(61);
    game.manager()->getCurrentScene()->startVariableTimer(clock, true, 0, nullptr);
    game.manager()->setLoadBit(GameManager::loadObjects);
    load(game);
    EXPECT_EQ(Playthrough::sceneId(), 1);
    EXPECT_EQ(at(2)->getPosition().x, 333);
    const double then = clock->getValue();
    game.turns(60);
    EXPECT_NEAR(clock->getValue() - then, 1, 0.001);
}

// A view that moves by itself goes on from its place, and an object that was about to vanish out of it does so. An
// object that is fixed on the screen is at its place there, though a wall stands between that place and the start. A
// dusk that has come is there. A menu that the scene doesn't have stays closed. In scene 2 no object leads the view.
// In scene 3 the second camera is switched on last.
TEST(Load, showsTheViewAsItWas) {
    const std::string scene = "'vertScreenCount': 1, 'layer1': {'name': ''}, 'scenePartList': ";
    const auto camera = [](const std::string& members) {
        return "'partType': 2, 'othersType': 0, 'camera': {'courseScenePartId': -1, " + members + "}";
    };
    const TestFolder folder;
    SavingGame game(
        folder,
        "'switchList': [{'id': 50, 'name': 'Tower', 'toBeSaved': true}], 'objectGroup': ['player'], 'animationList': " +
            listed({boxAnimation()}) + ", 'objectList': " +
            listed({object("'gravity': 0"),
                    object("'gravity': 0, 'disappearWhenOutOfCamera': true, 'reappearCondition': 3"),
                    object("'gravity': 0, 'fixedInCamera': true, 'collideWithObjectGroupBit': 1"),
                    object("'gravity': 0, 'pushedbackByObject': false, 'collideWithObjectGroupBit': 1"),
                    object("'gravity': 0, 'operatable': true, 'fixedInCamera': true")}) +
            ", 'sceneList': [{'id': 1, 'horzScreenCount': 4, " +
            "'screenAutoScroll': true, 'screenAutoScrollSpeed': 2, 'screenAutoScrollDirection': 90, " +
            "'screenAutoScrollSwitchId': 10, 'screenAutoScrollSwitchObjectId': 0, " + scene +
            listed({placed(1, 100, 200), placed(2, 700, 200), placed(3, 50, 400), placed(4, 200, 300)}) +
            "}, {'id': 2, 'horzScreenCount': 4, " + scene + listed({placed(5, 700, 200)}) +
            "}, {'id': 3, 'horzScreenCount': 4, " + scene +
            listed({placed(1, 100, 200), camera("'followTargetType': 1, 'objectId': 1, 'switchId': 10"),
                    camera("'followTargetType': 0, 'x': 1180, 'switchId': 50")}) +
            "}, {'id': 99999999, 'horzScreenCount': 1, " + scene + listed({placed(1, 10, 20)}) + "}]");
    const auto getScene = [&game] { return game.manager()->getCurrentScene(); };
    run(at(1), command(24, "cameraAreaChange", "'xRate': 1.5, 'yRate': 1.5"));
    run(at(1), command(52, "menuShow", "'layerId': 1"));
    getScene()->setShader(norv::Scene::backgroundTarget, norv::Shader::ColorGray, 1, 5);
    game.turns(100);
    ASSERT_TRUE(getScene()->getMenuLayer(1));
    at(2)->setPosition({20, 200});
    at(3)->setPosition({at(3)->getPosition().x, 300});
    game.turns(1);
    const auto getPlaceOnScreen = [&] { return at(3)->getPosition().x - getScene()->getCamera()->getPosition().x; };
    const float placeOnScreen = getPlaceOnScreen();
    ASSERT_TRUE(game.manager()->saveData());
    const cocos2d::Vec2 place = getScene()->getCamera()->getPosition();
    EXPECT_GT(place.x, 600);
    load(game);
    EXPECT_NEAR(getScene()->getCamera()->getPosition().x, place.x, 10) << "some frames have been played";
    EXPECT_EQ(getPlaceOnScreen(), placeOnScreen);
    EXPECT_EQ(getScene()->getCamera()->getZoom(), cocos2d::Vec2(1.5f, 1.5f));
    EXPECT_EQ(
        getScene()->getEffectChain(norv::Scene::backgroundTarget)->getShader(norv::Shader::ColorGray)->getStrength(),
        1);
    EXPECT_FALSE(getScene()->getMenuLayer(1));
    game.turns(2);
    EXPECT_FALSE(at(2));

    game.manager()->startScene(2);
    game.turns(10);
    getScene()->getCamera()->setPosition({1500, 200}, 0);
    at(1)->setPosition({1500, 200});
    game.turns(10);
    EXPECT_EQ(getScene()->getCamera()->getPosition().x, 1500);
    const std::pair<const char*, std::function<void()>> reasons[] = {
        {"the player is fixed in the view", [] {}},
        {"no camera is switched on", [] { play()->getCommonSwitchData(ProjectSwitchInitialCamera)->setValue(false); }},
        {"the followed object has gone",
         [] {
             play()->getCommonSwitchData(ProjectSwitchInitialCamera)->setValue(true);
             run(at(1), command(10));
         }},
    };
    for (const auto& [reason, happens] : reasons) {
        SCOPED_TRACE(reason);
        happens();
        game.turns(2);
        game.setVariable(ProjectVariableFileSlot, 1);
        ASSERT_TRUE(game.manager()->saveData());
        load(game);
        EXPECT_EQ(getScene()->getCamera()->getPosition().x, 1500);
    }

    game.manager()->startScene(3);
    game.turns(10);
    EXPECT_EQ(getScene()->getCamera()->getPosition().x, 320);
    game.request({50});
    game.turns(10);
    game.setVariable(ProjectVariableFileSlot, 1);
    ASSERT_TRUE(game.manager()->saveData());
    load(game);
    EXPECT_EQ(getScene()->getCamera()->getPosition().x, 1500);
}

TEST(Load, leavesTheEffectsOfTheSceneAsTheyWere) {
    const std::string darkness = "'layerIndex': -1, 'filterEffect': {'effectType': 7, 'darkness': 70}";
    const TestFolder folder;
    SavingGame game(folder,
                    "'sceneList': " + listed({"'horzScreenCount': 1, 'vertScreenCount': 1, 'layer1': {'name': ''},"
                                              "'sceneFilterEffectList': " +
                                              listed({darkness})}));
    const auto strength = [&game](int target, norv::Shader::ShaderKind kind) {
        const norv::RenderTextureCtrl* chain = game.manager()->getCurrentScene()->getEffectChain(target);
        const norv::Shader* shader = chain ? chain->getShader(kind) : nullptr;
        return shader ? shader->getStrength() : -1;
    };
    constexpr int background = norv::Scene::backgroundTarget, layer = 1;
    EXPECT_FLOAT_EQ(strength(layer, norv::Shader::ColorDarkLayer), 0.7f);
    game.manager()->getCurrentScene()->getEffectChain(layer)->removeShader(norv::Shader::ColorDarkLayer, 0);
    game.manager()->getCurrentScene()->setShader(background, norv::Shader::ColorGray, 1, 1);
    const cocos2d::Color4B dusk(9, 8, 70, 60);
    game.manager()
        ->getCurrentScene()
        ->createEffectChain(layer)
        ->addShader(norv::Shader::ColorRgba, 1, 0)
        ->setShaderRgbaColor(dusk);
    game.turns(10);
    ASSERT_TRUE(game.manager()->saveData()); // in the middle of the fade
    load(game);
    game.turns(70);
    EXPECT_EQ(strength(layer, norv::Shader::ColorDarkLayer), -1) << "the lights were on";
    const norv::Shader* fill =
        game.manager()->getCurrentScene()->getEffectChain(layer)->getShader(norv::Shader::ColorRgba);
    EXPECT_EQ(fill->getShaderRgbaColor(), dusk);
    EXPECT_FLOAT_EQ(strength(background, norv::Shader::ColorDark), 0.7f);
    EXPECT_FLOAT_EQ(strength(background, norv::Shader::ColorGray), 1);
}

// The scene's own title is gone. Fog covers all, and a lamp that fades in stands before the layer.
TEST(Load, showsTheImagesThatLieOverTheScene) {
    constexpr int whole = norv::Scene::wholeSceneTarget, layer = 1, lamp = 1, fog = 2;
    const TestFolder folder;
    for (const char* name : {"game/lamp.png", "game/fog.png"}) {
        folder.write(name, readFile(FIXTURES "three_by_two.png"));
    }
    SavingGame game(
        folder,
        "'imageList': [{'id': 1, 'filename': 'lamp.png'}, {'id': 2, 'filename': 'fog.png'}], 'sceneList': " +
            listed(
                {"'horzScreenCount': 1, 'vertScreenCount': 1, 'layer1': {'name': ''}, 'sceneFilterEffectList': " +
                 listed({"'layerIndex': -3, 'filterEffect': {'effectType': 8, 'imageId': 2, 'imagePlacement': 4}"})}));
    const auto target = [&game](int id) { return game.manager()->getCurrentScene()->getEffectTarget(id); };
    ASSERT_EQ(target(whole)->getSceneSprites()->count(), 1);
    target(whole)->removeSceneSprite(0);
    target(layer)->createSceneSprite(lamp, 100, 1);
    game.manager()->getCurrentScene()->setFilterEffect(
        whole, FilterEffect::create(Parsed("{'effectType': 8, 'imageId': 2, 'imagePlacement': 2}")), 0, nullptr);
    ASSERT_TRUE(game.manager()->saveData());
    load(game);
    EXPECT_EQ(target(whole)->getSceneSprites()->count(), 0);
    ASSERT_EQ(target(layer)->getSceneSprites()->count(), 1);
    const auto* image = static_cast<const norv::PlayerSprite*>(target(layer)->getSceneSprites()->getObjectAtIndex(0));
    EXPECT_EQ(std::pair(image->getImageId(), int(image->getOpacity())), std::pair(lamp, 100));
    const norv::Shader* laid = target(whole)->getShader(norv::Shader::Image);
    ASSERT_TRUE(laid);
    EXPECT_EQ(std::pair(laid->getImage().id, laid->getImage().placement), std::pair(fog, 2));
}

TEST(Load, opensTheWindowsAgainThatTheirActionsLeftOpen) {
    const std::string window = "'commandType': 26, 'messageShow': {'fontId': 1, 'durationUnlimited': true}";
    const std::string scroll = "'commandType': 27, 'scrollMessageShow': {'textId': 1, 'scrollSpeed': 0.1, 'scrollUp': "
                               "true, 'backgroundHeight': 50}";
    const std::string speaker = object(
        "'group': 1, 'actionList': " + listed({action("'objCommandList': " + listed({window, scroll})), action()}) +
        ", 'actionLinkList': " + listed({actionLink(1, 2)}));
    const std::string disable = "'commandType': 12";
    const std::string sleeper =
        object("'group': 1, 'actionList': " + listed({action("'objCommandList': " + listed({window, disable}))}));
    const std::string document = "'fontList': [{'id': 1, 'fontName': 'arial', 'fontSize': 20}], 'textList': [{'id': 1, "
                                 "'fontId': 1, 'text': {}}],"
                                 "'objectGroup': ['player', 'enemy'], 'animationList': " +
                                 listed({boxAnimation()}) + ", 'objectList': " + listed({speaker, sleeper}) +
                                 ", 'sceneList': " +
                                 listed({"'horzScreenCount': 1, 'vertScreenCount': 1, 'disableLimitArea': true,"
                                         "'layer1': {'name': 'Front'}, 'scenePartList': " +
                                         listed({placed(1, 100, 100), placed(2, 200, 100)})});
    const auto countWindows = [](int speaker = 1) {
        cocos2d::__Array* windows = cocos2d::__Array::create();
        const int messages =
            GuiManager::getInstance()->getActionCommandMessageGui(at(speaker), windows) ? windows->count() : 0;
        GuiManager::getInstance()->getActionCommandScrollMessageGui(at(speaker), windows);
        return std::make_pair(messages, windows->count());
    };
    const TestFolder folder;
    SavingGame game(folder, document);
    game.turns(3);
    ASSERT_EQ(at(1)->getCurrentObjectAction()->getId(), 2);
    ASSERT_EQ(countWindows(), std::make_pair(1, 1));
    ASSERT_TRUE(game.manager()->saveData());
    load(game);
    EXPECT_EQ(countWindows(), std::make_pair(1, 1));
    EXPECT_EQ(countWindows(2).first, 1) << "it sleeps in the action that has opened its text";

    // A load into the running scene: open windows stay, and windows opened since the save go.
    run(at(1), "'commandType': 26, 'messageShow': {'fontId': 1, 'durationUnlimited': true}");
    ASSERT_EQ(countWindows(), std::make_pair(2, 1));
    game.manager()->setLoadBit(GameManager::loadObjects);
    load(game);
    EXPECT_EQ(countWindows(), std::make_pair(1, 1));
}

// Cuts and changed bytes all over a small save. DAMAGE_STRIDE=1 in the environment tries all of them, one by one, which
// takes minutes.
TEST(Load, refusesDamagedSavesOrMakesAGameOfThem) {
    const TestFolder folder;
    const std::string gun = "'id': 1, 'name': 'gun', 'bulletObjectId': 2, 'fireBulletCount': 1, 'dispBulletUnlimited': "
                            "true, 'initialBulletLocus': 3, 'nextBulletLocus': 3, 'boomerangTurnDuration300': 150";
    SavingGame game(
        folder, "'objectGroup': ['player'], 'animationList': " + listed({boxAnimation()}) + ", 'objectList': " +
                    listed({object("'fireBulletSettingList': " + listed({gun})), object("'reappearCondition': 3")}) +
                    ", 'sceneList': " +
                    listed({"'horzScreenCount': 1, 'vertScreenCount': 1, 'layer1': {'name': ''},"
                            "'scenePartList': " +
                            listed({placed(1, 40, 100), placed(2, 40, 100)})}));
    at(2)->removeSelf(false, false, 0);
    BulletManager::getInstance()->createBullet(at(1), 1, -1);
    game.turns(2);
    ASSERT_TRUE(game.manager()->saveData());
    std::string save;
    for (const char c : readFile(game.slot(1))) {
        if (c != ' ' && c != '\n') save += c;
    }
    cocos2d::setLogReceiver([](const std::string&) {});
    const auto takes = [&](const std::string& text) {
        folder.write("game/save/play_1.json", text);
        game.setVariable(ProjectVariableFileSlot, 1);
        if (!game.manager()->loadData()) return false;
        game.manager()->attachLoadData();
        return true;
    };
    const auto tryLoad = [&](const std::string& damaged, int place) {
        const std::map<std::string, double> before = getState();
        if (!takes(damaged)) return expectSame(getState(), before, place);
        game.turns(2);
        ASSERT_TRUE(game.manager()->saveData()) << place;
        ASSERT_TRUE(takes(save));
    };
    const char* stride = std::getenv("DAMAGE_STRIDE");
    for (size_t place = 0; place < save.size(); place += stride ? std::stoi(stride) : 211) {
        tryLoad(save.substr(0, place), static_cast<int>(place));
        for (const char c : {'9', '-', '"'}) {
            std::string changed = save;
            changed[place] = c;
            tryLoad(changed, static_cast<int>(place));
        }
        if (HasFatalFailure()) break;
    }
    cocos2d::setLogReceiver(nullptr);
}
