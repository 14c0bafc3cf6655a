#include "action/Commands.h"
#include "Lib/animation/Player.h"
#include "Lib/object/ConnectObject.h"
#include "Lib/object/ObjectDamageInvincible.h"
#include "Lib/object/ObjectMovement.h"
#include "Lib/object/ObjectVisible.h"
#include "Lib/scene/Camera.h"
#include "Lib/scene/ObjectSetNode.h"
#include "platform/Platform.h"

#include <gmock/gmock.h>

using namespace norv;
using cocos2d::Vec2;

namespace {

std::string playing(const ObjectWorld& world, std::initializer_list<int> places) {
    std::string ids;
    for (const int place : places) ids += std::to_string(world.at(place)->getCurrentObjectAction()->getId());
    return ids;
}

} // namespace

// Object 1 locks other objects. Object 2 is of its kind; 3 and 4 are enemies, and 4 has 50 of 100 HP.
TEST(LockCommand, locksTheObjectsThatItNames) {
    const struct {
        const char* name;
        const char* fields;
        const char* locked;
    } cases[] = {
        {"all objects", "'objectGroup': -1, 'useType': 2", "1234"},
        {"a group", "'objectGroup': 1, 'useType': 2", "34"},
        {"a definition", "'objectType': 1, 'objectId': 3, 'useType': 2", "4"},
        {"no definition", "'objectType': 1, 'objectId': -1, 'useType': 2", ""},
        {"by a switch", "'objectGroup': -1, 'useType': 0, 'switchId': 1, 'switchCondition': 1", "234"},
        {"by a switch that no object has", "'objectGroup': -1, 'useType': 0, 'switchId': 999", ""},
        {"by a variable",
         "'objectGroup': -1, 'useType': 1, 'variableId': 2, 'compareVariableOperator': 0,"
         "'compareValue': 100",
         "4"},
        {"by another object's variable",
         "'objectGroup': -1, 'useType': 1, 'variableId': 2, 'compareValueType': 1,"
         "'compareVariableOperator': 2, 'compareVariableObjectId': 3,"
         "'compareVariableQualifierId': -1, 'compareVariableId': 2",
         "4"},
        {"by a variable that is missing",
         "'objectGroup': 0, 'useType': 1, 'variableId': 2, 'compareValueType': 1,"
         "'compareVariableObjectId': 77, 'compareVariableId': 2",
         "12"},
        {"by what is a number",
         "'objectGroup': 1, 'useType': 1, 'variableId': 2, 'compareValueType': 2,"
         "'compareVariableOperator': 5",
         "34"},
    };
    for (const auto& [name, fields, locked] : cases) {
        ObjectWorld world({object(), object("'group': 1"), object("'group': 1, 'hp': 50")},
                          {placed(1, 0, 0), placed(1, 9, 0), placed(2, 99, 0), placed(3, 200, 0)});
        world.at(1)->getPlayObjectData()->getSwitchData(1)->setValue(true);
        run(world.at(1), command(1, "objectLock", fields));
        std::string found;
        for (int place = 1; place <= 4; ++place) {
            const data::PlayObjectData* play = world.at(place)->getPlayObjectData();
            if (play->isLocked(1) && play->getSwitchData(3)->getValue()) found += std::to_string(place);
        }
        EXPECT_EQ(found, locked) << name;
    }
}

TEST(LockCommand, endsWhenTheLastLockerUnlocks) {
    ObjectWorld world({object()}, {placed(1, 0, 0), placed(1, 9, 0)});
    const std::string lock = command(1, "objectLock", "'objectGroup': -1, 'useType': 2");
    const std::string unlock = command(57, "objectUnlock", "'objectGroup': -1");
    run(world.at(1), lock);
    run(world.at(2), lock);
    const data::PlayObjectData* play = world.at(2)->getPlayObjectData();
    run(world.at(1), unlock);
    EXPECT_TRUE(play->getSwitchData(3)->getValue());
    run(world.at(2), unlock);
    EXPECT_FALSE(play->getSwitchData(3)->getValue());

    for (int i = 0; i < 1000; ++i) run(world.at(1), lock);
    EXPECT_LE(play->getLockingObjectIdList()->count(), 100) << "an object that never unlocks must not fill saved games";
}

TEST(ActionCommand, playsTheActionOfTheObjectsThatItNames) {
    const struct {
        int objectId, qualifier;
        const char* actions;
        ObjectAction::ExecResult result;
        int dying = 0; // an object in one of its last commands
    } cases[] = {
        {-2, 0, "2111", ObjectAction::Break},   {-1, -2, "1111", ObjectAction::Next},
        {1, -2, "2211", ObjectAction::Break},   {2, -2, "1122", ObjectAction::Next},
        {2, -1, "1121", ObjectAction::Next},    {2, 4, "1112", ObjectAction::Next},
        {2, 1, "1111", ObjectAction::Next},     {2, -3, "1111", ObjectAction::Next},
        {2, -2, "1112", ObjectAction::Next, 3}, {-2, 0, "2111", ObjectAction::Break, 1},
        {1, -2, "1211", ObjectAction::Next, 1}, {1, -1, "2111", ObjectAction::Break, 1},
    };
    for (const auto& [objectId, qualifier, actions, result, dying] : cases) {
        const std::string two = object("'actionList': " + listed({action(), action()}));
        ObjectWorld world({two, two}, {placed(1, 0, 0), placed(1, 9, 0), placed(2, 0, 0), placed(2, 9, 0)});
        if (dying) {
            world.at(dying)->setDisappearFlag(true);
            world.at(dying)->setIsEnding(true);
            world.at(dying)->getCurrentObjectAction()->setIsRunning(dying == 1);
        }
        EXPECT_EQ(run(world.at(1), actionExec(objectId, qualifier, 2)), result);
        EXPECT_EQ(playing(world, {1, 2, 3, 4}), actions) << "object " << objectId << ", qualifier " << qualifier;
    }
}

// The owner looks to the left since it was placed, or has just turned.
TEST(ActionCommand, andChangeCommandKeepWhereTheOwnerLooks) {
    const std::string left = "'initialDisplayDirectionFlag': true, 'initialDisplayDirection': 270";
    for (const bool isPlacedSo : {true, false}) {
        for (const bool changes : {false, true}) {
            SCOPED_TRACE(testing::Message() << isPlacedSo << changes);
            ObjectWorld world({object("'actionList': " + listed({action(), action()})), object()},
                              {placed(1, 100, 200, isPlacedSo ? left : "")});
            if (!isPlacedSo) run(world.at(1), command(38, "directionMove", "'direction': 270, 'directionId': -2"));
            run(world.at(1), changes ? changeInto(2) : actionExec(-2, 0, 2));
            const Object* next = world.scene->getObjectInstance(changes ? 2 : 1, -1, Scene::allLayers);
            ASSERT_TRUE(next);
            EXPECT_EQ(next->getDispDirection(), 4);
            if (isPlacedSo) {
                EXPECT_EQ(next->getObjectMovement()->getDirection(), Vec2()) << "it doesn't set out";
            }
        }
    }
}

TEST(ActionCommand, reportsAnObjectThatDoesNotExist) {
    std::vector<std::string> lines;
    cocos2d::setLogReceiver([&lines](const std::string& line) { lines.push_back(line); });
    SettledWorld world({object("'actionList': " + listed({action(commands({actionExec(222, -2, 1)}))}))},
                       {placed(1, 0, 0)});
    world.frames(2);
    cocos2d::setLogReceiver(nullptr);
    EXPECT_THAT(lines, testing::ElementsAre(testing::HasSubstr("actionExec: \"objectId\": 222 leads nowhere")));
}

TEST(CreateCommand, goesByChance) {
    ObjectWorld world({object()}, {placed(1, 0, 0)});
    const auto create = [&](int objectId, int percent) {
        for (int i = 0; i < 200; ++i) {
            run(world.at(1),
                command(2, "objectCreate",
                        "'objectId': " + std::to_string(objectId) + ", 'probability': " + std::to_string(percent)));
        }
        return world.layer()->getObjectList()->count();
    };
    EXPECT_EQ(create(-1, 100), 1);
    EXPECT_EQ(create(77, 100), 1);
    const int some = create(1, 50);
    EXPECT_GT(some, 50);
    EXPECT_LT(some, 160);
    EXPECT_EQ(create(1, 100), some + 200);
}

TEST(CreateCommand, servesScriptsOnTheLayerThatTheyName) {
    ObjectWorld world({object(), object("'testplayOnly': true")}, {placed(1, 0, 0)});
    GameManager::getInstance()->setCurrentScene(world.scene);
    const int id = ObjectAction::execActionObjectCreateForScript(1, 40, 50, 2);
    const Object* created = world.at(id);
    ASSERT_TRUE(created);
    EXPECT_EQ(created->getPosition(), Vec2(40, 50));
    EXPECT_EQ(created->getLayerId(), 2);
    EXPECT_EQ(ObjectAction::execActionObjectCreateForScript(2, 0, 0, 1), -1);
    EXPECT_EQ(ObjectAction::execActionObjectCreateForScript(1, 0, 0, 3), -1);
    EXPECT_EQ(ObjectAction::execActionObjectCreateForScript(77, 0, 0, 1), -1);
}

TEST(ChangeCommand, putsAnotherObjectInItsPlace) {
    ObjectWorld world({object("'hp': 70"), object("'group': 1"), object()},
                      {placed(1, 100, 200), placed(3, 50, 50), placed(3, 60, 60)});
    Object* hero = world.at(1);
    world.at(2)->addChildObject(hero, {50, 150}, -1);
    hero->addChildObject(world.at(3), {1, 2}, -1);
    hero->getPlayObjectData()->getSwitchData(2)->setValue(true);
    world.scene->getCamera()->setTargetObject(hero, false);
    hero->setDispDirection(4);
    hero->setup(-1, 4, -1, false);
    run(hero, changeInto(2, "'takeOverVariables': true, 'takeOverSwitches': true, 'takeOverParentChild': true,"
                            "'adjustX': 7"));
    const Object* next = world.scene->getObjectInstance(2, -1, Scene::allLayers);
    ASSERT_TRUE(next);
    EXPECT_FALSE(world.scene->getObjectInstance(1, -1, Scene::allLayers));
    EXPECT_EQ(next->getPosition(), Vec2(107, 176)) << "where the centre of the old one was";
    EXPECT_EQ(next->getDispDirection(), 4);
    EXPECT_EQ(ObjectWorld::variable(next, data::ObjectVariableHp), 70);
    EXPECT_TRUE(next->getPlayObjectData()->getSwitchData(2)->getValue());
    EXPECT_EQ(next->getOwnParentObject(), world.at(2));
    EXPECT_EQ(world.scene->getCamera()->getTargetObject(), next);
    EXPECT_EQ(next->getPlayObjectData()->getParentObjectInstanceId(), 2);
    EXPECT_EQ(world.at(3)->getOwnParentObject(), next);
    EXPECT_EQ(world.at(3)->getPlayObjectData()->getParentObjectInstanceId(), next->getInstanceId());
    EXPECT_EQ(world.layer()->getObjectList()->getIndexOfObject(next), 0) << "in its turn, too";
}

// Keys move the new hero afterwards, whichever of the two turns first.
TEST(ChangeCommand, letsHeroAndCompanionChangePlaces) {
    for (const bool heroFirst : {true, false}) {
        ObjectWorld world({object("'operatable': true"), object()}, {placed(1, 100, 200), placed(2, 300, 200)});
        data::play()->getCommonVariableData(data::ProjectVariableCharacter1)->forceValue(1);
        const cocos2d::RefPtr<Object> hero = world.at(1), companion = world.at(2);
        hero->getPlayObjectData()->setPlayerId(1);
        world.scene->getCamera()->setTargetObject(hero, false);
        if (heroFirst) run(hero, changeInto(2));
        run(companion, changeInto(1));
        if (!heroFirst) run(hero, changeInto(2));
        const Object* next = world.scene->getObjectInstance(1, -1, Scene::allLayers);
        ASSERT_TRUE(next);
        EXPECT_EQ(next->getPosition().x, 300);
        EXPECT_EQ(next->getPlayerId(), 1);
        EXPECT_EQ(world.scene->getObjectInstance(2, -1, Scene::allLayers)->getPlayerId(), 0);
        EXPECT_EQ(world.scene->getCamera()->getTargetObject(), next);
    }
}

// Look-ups return the first match in the order of the layers, whether or not the index was built anew.
TEST(ChangeCommand, leavesObjectsFoundInTheSameOrder) {
    ObjectWorld world({object(), object("'group': 1"), object()},
                      {placed(1, 0, 0), placed(2, 0, 0), placed(1, 0, 0), placed(3, 0, 0), placed(2, 0, 0),
                       placed(1, 0, 0, "'layerIndex': 1"), placed(3, 0, 0, "'layerIndex': 1")});
    const auto found = [&world] {
        std::vector<const cocos2d::Ref*> objects;
        for (int definition = 1; definition <= 3; ++definition) {
            for (const Object* object : walk<Object>(world.scene->getObjectAll(definition, Scene::allLayers, -1)))
                objects.push_back(object);
            objects.push_back(nullptr);
        }
        for (int id = 0; id < 30; ++id) objects.push_back(world.at(id));
        return objects;
    };
    const int changes[][2] = {{1, 2}, {3, 3}, {7, 1}, {4, 3}, {2, 1}, {5, 2}, {6, 3}};
    for (const auto& [id, definition] : changes) {
        run(world.at(id), changeInto(definition));
        const auto kept = found();
        world.scene->objectsChanged();
        EXPECT_EQ(kept, found()) << "after " << id << " became " << definition;
    }
}

// Bombs that a hero lays behind its picture explode there, any number of them.
TEST(ChangeCommand, leavesTheObjectBehindItsMaker) {
    ObjectWorld world({object(), object(), object()}, {placed(1, 100, 200)});
    Object* hero = world.at(1);
    for (int i = 0; i < 5; ++i) {
        run(hero, command(2, "objectCreate", "'objectId': 2, 'probability': 100, 'lowerPriority': true"));
        run(world.scene->getObjectInstance(2, -1, Scene::allLayers), changeInto(3));
        world.layer()->updateObjectDispPriority();
        EXPECT_EQ(world.layer()->getObjectSetNode()->getDrawingOrder().back(), hero);
        world.scene->getObjectInstance(3, -1, Scene::allLayers)->removeSelf(false, false, 0);
    }
    EXPECT_LE(hero->getConnectObjectDispPriorityList()->count(), 2);
}

// If the successor has the same connection, its setting counts.
TEST(ChangeCommand, keepsConnectedObjects) {
    const auto connected = [](const std::string& isChild) {
        return object("'connectSettingFlag': true, 'connectSettingList': " +
                      listed({"'objectId': 3, 'objectSwitch': false, 'objectSwitchId': -1, 'systemSwitchId': -1, "
                              "'childObject': " +
                              isChild}));
    };
    const std::pair<std::string, std::string> cases[] = {{connected("true"), object()},
                                                         {connected("false"), connected("true")}};
    for (const auto& [first, second] : cases) {
        SCOPED_TRACE(second);
        SettledWorld world({first, second, object()}, {placed(1, 100, 200)});
        const cocos2d::RefPtr<Object> sword = world.scene->getObjectInstance(3, -1, Scene::allLayers);
        ASSERT_TRUE(sword);
        run(world.at(1), changeInto(2, "'takeOverParentChild': true"));
        Object* next = world.scene->getObjectInstance(2, -1, Scene::allLayers);
        ASSERT_TRUE(next);
        next->setPosition(300, 300);
        world.frames(2);
        EXPECT_EQ(sword->getOwnParentObject(), next);
        EXPECT_EQ(sword->getPlayObjectData()->getParentObjectInstanceId(), next->getInstanceId());
        EXPECT_TRUE(static_cast<ConnectObject*>(sword.get())->getIsConnecting());
        next->removeSelf(false, true, 0);
        EXPECT_FALSE(static_cast<ConnectObject*>(sword.get())->getIsConnecting());
    }
}

// The rest is kept whatever else the command takes over. An attack of 1 HP in every frame hurts each object once.
TEST(ChangeCommand, keepsTheRestOfAnInvincibility) {
    const std::string hurt = "'invincibleOnDamaged': true, 'collideWithObjectGroupBit': 0, ";
    const struct {
        const char* name;
        std::string next;
        int firstHurtAgain; // frames after the change
    } cases[] = {{"the same time", hurt + "'invincibleDuration300': 300", 50},
                 {"a shorter one of its own", hurt + "'invincibleDuration300': 30", 50},
                 {"none of its own", "'invincibleOnDamaged': false", 50}};
    for (const auto& [name, next, firstHurtAgain] : cases) {
        SCOPED_TRACE(name);
        ObjectWorld world({object(hurt + "'invincibleDuration300': 300"), object(next)}, {placed(1, 100, 200)});
        Object* hero = world.at(1);
        EXPECT_TRUE(hero->getObjectVisible()->getObjectDamageInvincible()->start(true));
        world.frames(10);
        run(hero, changeInto(2));
        const Object* small = world.scene->getObjectInstance(2, -1, Scene::allLayers);
        int frames = 0;
        for (; small->getObjectVisible()->isInvincible() && frames < 100; ++frames) world.frames(1);
        EXPECT_NEAR(frames, firstHurtAgain, 2);
        EXPECT_FALSE(small->getPlayObjectData()->isOn(data::ObjectSwitchInvincible));
    }
}

TEST(ChangeCommand, letsAJumpGoOn) {
    for (const float dt : {1 / 60.0f, 1 / 30.0f}) {
        float rises[2];
        for (const bool changes : {false, true}) {
            ObjectWorld world({object(), object()}, {placed(1, 100, 400)},
                              "'gravityAccel': 0.5, 'gravityDirection': 180");
            GameManager::getInstance()->setFrameProgressScale(dt * 60);
            Object* hero = world.at(1);
            world.frames(1, dt);
            hero->getObjectMovement()->setVertVelocity({0, 9});
            hero->setJumping(true);
            world.frames(6, dt);
            if (changes) run(hero, changeInto(2));
            if (changes) hero = world.scene->getObjectInstance(2, -1, Scene::allLayers);
            const float start = hero->getPosition().y;
            float top = start;
            for (int i = 0; i < 30; ++i) {
                world.frames(1, dt);
                top = std::min(top, hero->getPosition().y);
            }
            rises[changes] = start - top;
        }
        EXPECT_GT(rises[0], 5);
        EXPECT_NEAR(rises[1], rises[0], 0.1);
    }
}

// Wherever it looks.
TEST(ChangeCommand, letsAWalkToAPlaceGoOn) {
    for (const int end : {250, 20}) {
        const std::string walker = object("'horizontalMove': 4, 'verticalMove': 4");
        ObjectWorld world({walker, walker}, {placed(1, 100, 200)});
        run(world.at(1),
            command(4, "objectMove",
                    "'targettingType': 1, 'targetObjectId': -2, 'moveType': 1, 'posX': " + std::to_string(end) +
                        ", 'posY': 200, 'useObjectParameter': true, 'changeMoveSpeed': 100"));
        world.frames(10);
        world.at(1)->getCurrentObjectAction()->setDispDirection(2);
        run(world.at(1), changeInto(2, "'takeOverVariables': true"));
        world.frames(60);
        const Vec2 place = world.scene->getObjectInstance(2, -1, Scene::allLayers)->getPosition();
        EXPECT_NEAR(place.x, end, 0.01);
        EXPECT_NEAR(place.y, 200, 0.01);
    }
}

// An object that takes over no variables is another thing.
TEST(ChangeCommand, leavesAnExplosionWhereItsMissileWas) {
    ObjectWorld world({object(), object()}, {placed(1, 100, 200)});
    run(world.at(1), command(4, "objectMove",
                             "'targettingType': 1, 'targetObjectId': -2, 'angle': 90, 'moveDistance': 300,"
                             "'moveDuration300': 300"));
    world.frames(30);
    run(world.at(1), changeInto(2));
    const Object* explosion = world.scene->getObjectInstance(2, -1, Scene::allLayers);
    const float x = explosion->getPosition().x;
    EXPECT_GT(x, 200);
    world.frames(30);
    EXPECT_EQ(explosion->getPosition().x, x);
}

TEST(ChangeCommand, letsTimersOfItsVariablesGoOn) {
    const std::string own = "'variableList': " + listed({"'id': 2001, 'name': 'Torch'"});
    ObjectWorld world({object(own), object("'variableList': " + listed({"'id': 2005, 'name': 'Torch'"}))},
                      {placed(1, 100, 200)});
    Object* hero = world.at(1);
    world.scene->startVariableTimer(hero->getPlayObjectData()->getVariableData(2001), true, 0, hero);
    world.frames(60);
    run(hero, changeInto(2, "'takeOverVariables': true"));
    const Object* next = world.scene->getObjectInstance(2, -1, Scene::allLayers);
    world.frames(60);
    EXPECT_NEAR(ObjectWorld::variable(next, 2005), 2, 0.001);
}

// After "Change Object", locks on the old object pass to its successor. Locks by the old object end, as when it is
// destroyed.
TEST(LockCommand, outlivesTheLockedObjectButNotTheLocker) {
    ObjectWorld world({object(), object("'group': 1"), object("'group': 2")}, {placed(1, 0, 0), placed(2, 99, 0)});
    const auto lock = [&world](int locker, int group) {
        run(world.at(locker), command(1, "objectLock", "'useType': 2, 'objectGroup': " + std::to_string(group)));
    };
    const auto isMarked = [](const Object* object) {
        return object->getPlayObjectData()->getSwitchData(3)->getValue();
    };
    lock(2, 0);
    lock(1, 1);
    lock(1, 1);
    run(world.at(1), changeInto(3));
    const Object* next = world.scene->getObjectInstance(3, -1, Scene::allLayers);
    EXPECT_TRUE(next->getPlayObjectData()->isLocked(2));
    EXPECT_TRUE(isMarked(next));
    EXPECT_FALSE(isMarked(world.at(2)));
    EXPECT_FALSE(world.at(2)->getPlayObjectData()->getLock());
    world.at(2)->removeSelf(false, true, 0);
    EXPECT_FALSE(isMarked(next));
}

TEST(ChangeCommand, mayOnlyRemove) {
    ObjectWorld world({object()}, {placed(1, 0, 0)});
    run(world.at(1), changeInto(77));
    EXPECT_FALSE(world.at(1)->getLateRemove());
    run(world.at(1), changeInto(-1));
    EXPECT_TRUE(world.at(1)->getLateRemove());
    EXPECT_EQ(world.layer()->getObjectList()->count(), 1);
}

TEST(DisableCommand, hidesTheObjectUntilItIsEnabled) {
    ObjectWorld world({object()}, {placed(1, 0, 0)});
    run(world.at(1), command(12));
    EXPECT_TRUE(world.at(1)->getDisabled());
    EXPECT_FALSE(world.at(1)->isVisible());
    run(world.at(1), command(13, "disableObjectEnable", "'objectId': 1"));
    EXPECT_FALSE(world.at(1)->getDisabled());
    EXPECT_TRUE(world.at(1)->isVisible());
}

TEST(AttackCommand, leavesWhatItDoesNotSet) {
    ObjectWorld world({object("'hitObjectGroupBit': 6")}, {placed(1, 0, 0)});
    data::PlayObjectData* play = world.at(1)->getPlayObjectData();
    play->setHitObjectGroupBit(6);
    play->setHitTileGroupBit(3);
    play->setAttackAttribute(9);
    run(world.at(1), command(8, "attackSetting", "'attackChange': 150, 'objectGroupBit': 1, 'tileGroupBit': 1"));
    EXPECT_EQ(world.at(1)->getVariableAttackRate(), 150);
    EXPECT_EQ(play->getHitObjectGroupBit(), 6);
    EXPECT_EQ(play->getHitTileGroupBit(), 0) << "tiles are not spared by a missing flag";
    EXPECT_EQ(play->getAttackAttribute(), 9);
}
