#include "action/Commands.h"
#include "data/ObjectReappearData.h"
#include "data/SystemIds.h"
#include "Lib/scene/Camera.h"
#include "Lib/scene/ObjectSetNode.h"
#include "object/World.h"

#include <gmock/gmock.h>
#include <gtest/gtest.h>
#include <map>
#include <set>

using namespace norv;
using cocos2d::Vec2;
using testing::ElementsAre;

namespace {

// Scene 1 with these objects placed on its front layer, and an empty scene 2.
std::string twoScenes(const std::string& definitions, const std::string& placements,
                      const std::string& sceneMembers = "") {
    const std::string size = "'horzScreenCount': 2, 'vertScreenCount': 1, 'layer1': {'name': 'Front'}";
    return "'objectGroup': ['player', 'enemy'], 'animationList': " + listed({boxAnimation()}) +
           ", 'objectList': " + definitions +
           ", 'sceneList': " + listed({with(sceneMembers, size + ", 'scenePartList': " + placements), size});
}

std::string startPoint(int group, int players, int x) {
    return placed(data::ScenePartObjectData::START_POINT_OBJECT_ID, x, 100,
                  "'startPointGroupIndex': " + std::to_string(group) +
                      ", 'startPointPlayerBit': " + std::to_string(players));
}

std::vector<int> instanceIds(const cocos2d::__Array* objects) {
    std::vector<int> ids;
    for (const Object* object : cocos2d::walk<Object>(objects)) ids.push_back(object->getInstanceId());
    return ids;
}

} // namespace

TEST(Placing, placedObjectsKeepTheirIdsAndCreatedOnesGetHigherOnes) {
    World world(twoScenes(listed({object("'name': 'Hero'")}),
                          listed({placed(1, 0, 0, "'id': 4"), placed(1, 0, 0, "'id': 7, 'name': 'Gate'")})));
    Scene* scene = world.enter(1);
    EXPECT_THAT(instanceIds(scene->getObjectAll(Scene::allLayers)), ElementsAre(4, 7));

    SceneLayer* layer = scene->getSceneLayer(1);
    Object* created = Object::createAt(layer, 1, {10, 20});
    layer->addNewObject(created);
    layer->addObject(created); // listed once all the same
    EXPECT_THAT(instanceIds(layer->getObjectList()), ElementsAre(4, 7, 8));
    EXPECT_EQ(scene->getObjectInstance(1, 8, Scene::sceneLayers), created);
    EXPECT_EQ(scene->getObjectInstanceByName(-1, "Gate")->getInstanceId(), 7);
    EXPECT_EQ(scene->getObjectInstanceByName(-1, "Hero"), created);
}

TEST(Placing, aDamagedIdLeavesRoomForIdsOfCreatedObjects) {
    World world(twoScenes(listed({object()}), listed({placed(1, 0, 0, "'id': 2147483647")})));
    EXPECT_GT(world.enter(1)->getObjectInstanceId(1, false), 0);
    EXPECT_GT(world.enter(1)->getObjectInstanceId(1, true), 0);
}

TEST(Placing, theSingleInstanceIsTheChosenOneOrTheFirst) {
    const struct {
        const char* sceneMembers;
        int single;
    } cases[] = {{"", 1}, {"'objectSingleIdHash': {'1': 2}", 2}, {"'objectSingleIdHash': {'1': 77}", 1}};
    for (const auto& [members, single] : cases) {
        World world(twoScenes(listed({object()}), listed({placed(1, 0, 0), placed(1, 0, 0)}), members));
        world.enter(1);
        const data::PlayObjectData* record = world.play()->getObjectData(1);
        EXPECT_EQ(record->getVariableData(data::ObjectVariableSingleInstanceId)->getIntValue(), single) << members;
        EXPECT_EQ(record->getInstanceCount(), 2);
    }
}

// What happens to a removed object of each reappear condition: whether it is back at once, with the next visit, and by
// command.
TEST(Placing, removedObjectsComeBackAsTheirDefinitionSays) {
    const struct {
        int condition;
        bool atOnce, nextVisit, byCommand;
    } cases[] = {{1, true, true, false}, {2, false, true, true}, {3, false, false, true}};
    for (const auto& expected : cases) {
        SCOPED_TRACE(expected.condition);
        World world(twoScenes(listed({object("'reappearCondition': " + std::to_string(expected.condition))}),
                              listed({placed(1, 0, 0)})));
        Scene* scene = world.enter(1);
        const auto isThere = [&] { return scene->getObjectInstance(1, 1, Scene::sceneLayers) != nullptr; };
        scene->getObjectInstance(1, 1, Scene::sceneLayers)->removeSelf(false, false, 0);
        EXPECT_FALSE(isThere());
        world.frames(1);
        EXPECT_EQ(isThere(), expected.atOnce);

        world.enter(2);
        scene = world.enter(1);
        EXPECT_EQ(isThere(), expected.nextVisit);
        scene->getSceneLayer(1)->reappearObjectByAction(1);
        EXPECT_EQ(scene->getObjectAll(Scene::sceneLayers)->count(), expected.nextVisit || expected.byCommand);
    }
}

// In the second visit it waits again, and it is also one of the objects that fell in the first one.
TEST(Placing, anObjectThatWaitsForACommandComesOnce) {
    World world(twoScenes(listed({object("'appearCondition': 2, 'reappearCondition': 2")}), listed({placed(1, 0, 0)})));
    for (const char* visit : {"first visit", "second visit"}) {
        Scene* scene = world.enter(1);
        scene->getSceneLayer(1)->reappearObjectByAction(1);
        ASSERT_EQ(scene->getObjectAll(Scene::sceneLayers)->count(), 1) << visit;
        scene->getObjectInstance(1, 1, Scene::sceneLayers)->removeSelf(false, false, 0);
        world.enter(2);
    }
}

TEST(Placing, anObjectThatTurnsIntoAnotherComesBackWhenThatIsGone) {
    for (const int condition : {0, 1}) {
        SCOPED_TRACE(condition);
        const std::string snail = object("'gravity': 0, 'reappearCondition': " + std::to_string(condition));
        World world(
            twoScenes(listed({snail, object("'gravity': 0"), object("'gravity': 0")}), listed({placed(1, 100, 100)})));
        const Scene* scene = world.enter(1);
        const auto find = [scene](int definition) {
            return scene->getObjectInstance(definition, -1, Scene::sceneLayers);
        };
        const auto look = [&](float x) { // the view goes there and back
            for (const float place : {x, 0.0f}) {
                scene->getCamera()->setPosition({place, 240}, 0);
                world.frames(5);
            }
        };
        world.frames(2);
        for (const int next : {2, 3}) {
            run(find(next - 1), command(3, "objectChange", "'probability': 100, 'objectId': " + std::to_string(next)));
            look(1000);
            EXPECT_EQ(scene->getObjectAll(Scene::sceneLayers)->count(), 1) << next;
        }
        find(3)->removeSelf(false, false, 0);
        look(1000);
        ASSERT_TRUE(find(1));
        EXPECT_EQ(scene->getObjectAll(Scene::sceneLayers)->count(), 1);
    }
}

TEST(Placing, anObjectThatComesBackLeavesItsIdToTheObjectThatHasTakenIt) {
    ObjectWorld world({object("'reappearCondition': 1")}, {placed(1, 0, 0)});
    world.at(1)->removeSelf(false, false, 0);
    const Object* other = world.create(1, {100, 100});
    other->getPlayObjectData()->setInstanceId(1);
    world.scene->objectsChanged();
    world.frames(1);
    ASSERT_EQ(world.scene->getObjectAll(Scene::sceneLayers)->count(), 2);
    EXPECT_EQ(world.at(1), other);
}

TEST(Placing, createdObjectsComeBackOnlyByCommand) {
    World world(twoScenes(listed({object("'reappearCondition': 1")}), "[]"));
    Scene* scene = world.enter(1);
    SceneLayer* layer = scene->getSceneLayer(1);
    layer->addNewObject(Object::createAt(layer, 1, {10, 20}));
    scene->getObjectInstance(1, -1, Scene::sceneLayers)->removeSelf(false, false, 0);
    world.frames(2);
    EXPECT_EQ(scene->getObjectAll(Scene::sceneLayers)->count(), 0);
    layer->reappearObjectByAction(1);
    const Object* restored = scene->getObjectInstance(1, -1, Scene::sceneLayers);
    ASSERT_TRUE(restored);
    EXPECT_EQ(restored->getPosition(), Vec2(10, 20));
}

// A scene may stay open for hours, with sparks all the time.
TEST(Placing, onlyTheLastCreatedObjectsOfADefinitionAreRemembered) {
    ObjectWorld world({object(), object()});
    world.create(2, {0, 0})->removeSelf(false, false, 0);
    for (int i = 0; i < 150; ++i) world.create(1, {static_cast<float>(i), 0})->removeSelf(false, false, 0);
    for (const int definition : {1, 2}) world.layer()->reappearObjectByAction(definition);
    EXPECT_EQ(world.scene->getObjectAll(1, Scene::sceneLayers, -1)->count(), 100);
    EXPECT_EQ(world.scene->getObjectAll(2, Scene::sceneLayers, -1)->count(), 1);
    EXPECT_EQ(static_cast<Object*>(world.layer()->getObjectList()->getObjectAtIndex(0))->getPosition().x, 50);
}

TEST(Placing, objectsCanBeFoundAsTheyWereLeft) {
    World world(twoScenes(listed({object("'takeoverStatesAtSceneEnd': true")}), listed({placed(1, 0, 0)})));
    Scene* scene = world.enter(1);
    Object* object = scene->getObjectInstance(1, 1, Scene::sceneLayers);
    object->getPlayObjectData()->setHp(1);
    object->setPosition(Vec2(50, 60));
    world.enter(2);
    scene = world.enter(1);
    ASSERT_EQ(scene->getObjectAll(Scene::sceneLayers)->count(), 1);
    object = scene->getObjectInstance(1, 1, Scene::sceneLayers);
    EXPECT_EQ(object->getPlayObjectData()->getHp(), 1);
    EXPECT_EQ(object->getPosition(), Vec2(50, 60));
}

TEST(Placing, objectsAreFoundOnTheLayerToWhichTheyHadMoved) {
    World world(twoScenes(listed({object("'takeoverStatesAtSceneEnd': true")}),
                          listed({placed(1, 0, 0), placed(1, 0, 0, "'layerIndex': 1")}),
                          "'layer2': {'name': 'Bridge'}"));
    Scene* scene = world.enter(1);
    for (const int id : {1, 2}) {
        Object* object = scene->getObjectInstance(1, id, Scene::sceneLayers);
        object->getPlayObjectData()->setHp(id);
        scene->getSceneLayer(3 - id)->takeObjectOver(object);
    }
    for (int visit = 2; visit <= 3; ++visit) {
        world.enter(2);
        scene = world.enter(1);
        ASSERT_EQ(scene->getObjectAll(Scene::sceneLayers)->count(), 2);
        for (const Object* object : walk<Object>(scene->getObjectAll(Scene::sceneLayers))) {
            EXPECT_EQ(object->getPlayObjectData()->getHp(), 3 - object->getLayerId());
        }
    }
}

// An opened chest stays open, whether and when closed chests come back.
TEST(Placing, aLaterFormOfAnObjectIsFoundAsItWasLeft) {
    for (const char* condition : {"1", "2", "3"}) {
        SCOPED_TRACE(condition);
        const std::string chest =
            object("'gravity': 0, 'takeoverStatesAtSceneEnd': true, 'reappearCondition': " + std::string(condition));
        World world(twoScenes(listed({chest, chest}), listed({placed(1, 100, 100)})));
        Scene* scene = world.enter(1);
        world.frames(2);
        run(scene->getObjectInstance(1, 1, Scene::sceneLayers),
            command(3, "objectChange", "'probability': 100, 'objectId': 2"));
        for (int visit = 2; visit <= 3; ++visit) {
            world.enter(2);
            scene = world.enter(1);
            world.frames(2);
            ASSERT_EQ(scene->getObjectAll(Scene::sceneLayers)->count(), 1) << visit;
            const Object* open = scene->getObjectInstance(2, -1, Scene::sceneLayers);
            ASSERT_TRUE(open) << visit;
            EXPECT_GT(scene->getObjectInstanceId(1, false), open->getInstanceId()) << "no new object gets its id";
        }
    }
}

// A lift that has grown and has a timer of its own goes on. A destroyed lift comes back as it was placed.
TEST(Placing, anObjectThatIsFoundAsItWasLeftGoesOn) {
    const std::string course = "'partType': 2, 'layerIndex': 0, 'othersType': 1, 'lineCourse': {'x': 200, 'y': 200,"
                               "'loopUnlimited': true, 'pointList': [{'id': 1, 'offsetX': 0, 'offsetY': 0, 'move': 1},"
                               "{'id': 2, 'offsetX': 600, 'offsetY': 0, 'move': 1}]}";
    World world(twoScenes(
        listed({object("'gravity': 0, 'takeoverStatesAtSceneEnd': true, 'reappearCondition': 1")}),
        listed({placed(1, 0, 0, "'courseScenePartId': 2, 'courseStartPointId': 1, 'scalingX': 150"), course})));
    Scene* scene = world.enter(1);
    const auto lift = [&scene] { return scene->getObjectInstance(1, 1, Scene::sceneLayers); };
    world.frames(11);
    lift()->setScale(2, 0.5f);
    const auto age = [&lift] { return lift()->getPlayObjectData()->getVariableData(data::ObjectVariableMaxAttack); };
    scene->startVariableTimer(age(), true, 0, lift());
    world.frames(60);
    for (int visit = 1; visit <= 2; ++visit) {
        world.enter(2);
        world.frames(60);
        scene = world.enter(1);
        world.frames(60);
        EXPECT_NEAR(lift()->getPosition().x, 270 + 60 * visit, 2);
        EXPECT_EQ(Vec2(lift()->getScaleX(), lift()->getScaleY()), Vec2(2, 0.5f));
        EXPECT_NEAR(age()->getValue(), 1 + visit, 0.001);
    }
    lift()->removeSelf(false, false, 0);
    world.frames(2);
    EXPECT_NEAR(lift()->getPosition().x, 200, 2);
    EXPECT_EQ(lift()->getScaleX(), 1.5f);
}

TEST(Placing, aSceneThatStartsAgainHoldsEachObjectOnce) {
    ObjectWorld world({object("'takeoverStatesAtSceneEnd': true")}, {placed(1, 10, 10)});
    world.scene->stop();
    world.scene->start(nullptr, true);
    EXPECT_EQ(world.scene->getObjectAll(Scene::sceneLayers)->count(), 1);
    world.frames(1);
    EXPECT_EQ(world.scene->getObjectAll(Scene::sceneLayers)->count(), 1);

    const cocos2d::__Array* states = GameManager::getInstance()->getSceneEndTakeoverStatesObjectList();
    world.scene->end(true);
    world.scene->end(true);
    EXPECT_EQ(states->count(), 1);
}

TEST(Players, appearOnTheStartPointsOfTheirGroup) {
    const std::string document =
        "'playerCount': 2, 'playerCharacter': [[1], [2]], " +
        twoScenes(listed({object(), object()}),
                  listed({startPoint(0, 3, 10), startPoint(2, 1, 20), startPoint(2, 2, 30), startPoint(2, 2, 40)}));
    const struct {
        int group;
        std::vector<float> places;
    } cases[] = {{2, {20, 30}}, {7, {10, 10}}, {-1, {}}};
    for (const auto& [group, places] : cases) {
        SCOPED_TRACE(group);
        World world(document);
        const Scene* scene = world.enter(1, group);
        const auto common = [&](int id) { return world.play()->getCommonVariableData(id)->getIntValue(); };
        EXPECT_EQ(common(data::ProjectVariablePlayerCount), static_cast<int>(places.size()));
        std::vector<float> found;
        for (int player = 1; player <= static_cast<int>(places.size()); ++player) {
            const int id = common(data::ProjectVariableInstance1 + player - 1);
            const Object* object = scene->getObjectInstance(player, id, Scene::sceneLayers);
            ASSERT_TRUE(object) << player;
            EXPECT_EQ(object->getPlayerId(), player);
            found.push_back(object->getPosition().x);
        }
        EXPECT_EQ(found, places);
    }
}

// Each object is the same player as before, at its start point and with an id of its own, in whatever order the players
// have died.
TEST(Players, ofOneCharacterComeBackAsTwo) {
    for (const std::string& starts :
         {listed({startPoint(0, 3, 100)}), listed({startPoint(0, 1, 100), startPoint(0, 2, 200)})}) {
        World world("'playerCount': 2, 'playerCharacter': [[1], [1]], " +
                    twoScenes(listed({object("'operatable': true, 'gravity': 0, 'reappearCondition': 3")}), starts));
        const Scene* scene = world.enter(1);
        world.frames(2);
        std::map<int, Vec2> atFirst;
        for (const Object* hero : walk<Object>(scene->getObjectAll(Scene::sceneLayers))) {
            atFirst[hero->getPlayerId()] = hero->getPosition();
        }
        EXPECT_EQ(atFirst.size(), 2u);
        for (const std::vector<int>& dead : std::vector<std::vector<int>>{{1}, {2}, {1, 2}, {2, 1}, {2, 1}}) {
            for (const int player : dead) {
                const int id =
                    world.play()->getCommonVariableData(data::ProjectVariableInstance1 + player - 1)->getIntValue();
                scene->getObjectInstance(-1, id, Scene::sceneLayers)->removeSelf(false, false, 0);
            }
            scene->getSceneLayer(1)->reappearObjectByAction(1);
            world.frames(2);
            std::map<int, Vec2> players;
            std::set<int> ids;
            for (const Object* hero : walk<Object>(scene->getObjectAll(Scene::sceneLayers))) {
                players[hero->getPlayerId()] = hero->getPosition();
                ids.insert(hero->getInstanceId());
            }
            EXPECT_EQ(players, atFirst);
            EXPECT_EQ(ids.size(), 2u);
            GameManager::getInstance()->getCurrentScene()->setRequestSwitchInit(true); // as "New game" does
            GameManager::getInstance()->checkRequestVariableAndSwitch();
        }
    }
}

TEST(Order, loopsOverObjectsPassOverGoneAndNewOnes) {
    ObjectWorld world({object()}, {placed(1, 0, 0), placed(1, 0, 0), placed(1, 0, 0), placed(1, 0, 0)});
    std::vector<int> reached;
    world.scene->forEachObject(Scene::sceneLayers, [&](Object* object) {
        reached.push_back(object->getInstanceId());
        if (reached.size() > 1) return;
        world.at(1)->removeSelf(false, true, 0); // the first object, too
        world.at(3)->removeSelf(false, true, 0);
        world.create(1, {0, 0});
    });
    EXPECT_THAT(reached, ElementsAre(1, 2, 4));
}

TEST(Order, carriersMoveFirstAndParentsBeforeTheirChildren) {
    ObjectWorld world({object(), object("'pushedbackByObject': false")},
                      {placed(1, 0, 0), placed(1, 50, 0), placed(2, 100, 0), placed(1, 150, 0)});
    const auto found = [&world] { return instanceIds(world.scene->getObjectAll(1, Scene::sceneLayers, -1)); };
    EXPECT_THAT(found(), ElementsAre(1, 2, 4));
    world.at(4)->addChildObject(world.at(1), {}, -1);
    world.frames(1);
    EXPECT_THAT(found(), ElementsAre(2, 4, 1));
    EXPECT_THAT(instanceIds(world.scene->getObjectAll(Scene::sceneLayers)), ElementsAre(3, 2, 4, 1));
}

TEST(Order, ofLookUpsIsThatOfTheLayersInMenusToo) {
    const std::string scene = "'horzScreenCount': 1, 'vertScreenCount': 1, 'layer1': {'name': ''}";
    World world("'animationList': " + listed({boxAnimation()}) + ", 'objectList': " + listed({object()}) +
                ", 'sceneList': [{'id': 1, " + scene + "}, {'id': 99999999, " + scene + "}]");
    SceneLayer* menu = world.enter(1)->showMenuLayer(1);
    const auto found = [&world] { return instanceIds(world.scene->getObjectAll(1, Scene::menuLayers, -1)); };
    EXPECT_THAT(found(), ElementsAre());
    for (int i = 0; i < 3; ++i) menu->addNewObject(Object::createAt(menu, 1, {}));
    EXPECT_THAT(found(), ElementsAre(100000000, 100000001, 100000002));
}

TEST(Order, higherPrioritiesAreDrawnInFront) {
    ObjectWorld world({object()}, {placed(1, 0, 0), placed(1, 0, 0, "'dispPriority': 2"), placed(1, 0, 0)});
    const auto drawn = [&world] {
        world.layer()->updateObjectDispPriority();
        std::vector<int> ids;
        for (const auto& node : world.layer()->getObjectSetNode()->getDrawingOrder()) {
            ids.push_back(static_cast<const Object*>(node)->getInstanceId());
        }
        return ids;
    };
    EXPECT_THAT(drawn(), ElementsAre(3, 1, 2)) << "later ones have a lower z-order";
    world.at(3)->getPlayObjectData()->setSystemVariableData(data::ObjectVariableDisplayPriority, 5);
    EXPECT_THAT(drawn(), ElementsAre(1, 2, 3));
    world.at(3)->addConnectObjectDispPriority(world.at(1), true);
    EXPECT_THAT(drawn(), ElementsAre(2, 1, 3));
    world.at(3)->removeSelf(false, true, 0);
    EXPECT_THAT(drawn(), ElementsAre(1, 2));
}

// The definition's rules for its return don't matter here.
TEST(Players, areThereOnceWhenTheyTurnIntoAnotherObjectAndWhenTheyBeginAnew) {
    for (const int condition : {0, 1, 2, 3}) {
        SCOPED_TRACE(condition);
        const std::string hero =
            object("'operatable': true, 'gravity': 0, 'reappearCondition': " + std::to_string(condition));
        World world("'playerCount': 1, 'playerCharacter': [[1]], " +
                    twoScenes(listed({hero, hero}), listed({startPoint(0, 1, 100)})));
        Scene* scene = world.enter(1);
        world.frames(2);
        run(scene->getObjectInstance(1, -1, Scene::sceneLayers),
            command(3, "objectChange", "'objectId': 2, 'probability': 100"));
        Object* next = scene->getObjectInstance(2, -1, Scene::sceneLayers);
        for (const float x : {1200.0f, 100.0f}) { // out of view of the start, and back
            next->setPosition(x, 100);
            world.frames(20);
            EXPECT_EQ(scene->getObjectAll(Scene::sceneLayers)->count(), 1) << x;
        }
        next->removeSelf(false, false, 0);
        world.enter(2);
        scene = world.enter(1);
        EXPECT_EQ(scene->getObjectAll(Scene::sceneLayers)->count(), 1) << "another try";
    }
}

// The hero has turned into an object whose id belongs to another object in the next scene.
TEST(Players, areNoObjectsThatHaveTheIdOfAFormerPlayer) {
    World world(gameWith({object("'operatable': true"), object(), object("'operatable': true")},
                         {sceneWith({startPoint(0, 1, 100)}), sceneWith({placed(3, 100, 100), placed(3, 200, 100)})},
                         "'playerCount': 1, 'playerCharacter': [[1]]"));
    const auto change = [](const Object* object, int to) {
        run(object, command(3, "objectChange", "'probability': 100, 'objectId': " + std::to_string(to)));
    };
    change(world.enter(1)->getObjectInstance(1, -1, Scene::sceneLayers), 2);
    ASSERT_TRUE(world.scene->getObjectInstance(2, 2, Scene::sceneLayers));
    world.enter(2);
    change(world.scene->getObjectInstance(3, 1, Scene::sceneLayers), 3); // players without an object are looked for
    EXPECT_EQ(world.scene->getObjectInstance(3, 2, Scene::sceneLayers)->getPlayerId(), 0);
}

// As when the second player joins in and chooses a character.
TEST(Players, keepTheControllerThatTheyGetInTheFrameInWhichTheyChange) {
    World world("'playerCount': 2, 'playerCharacter': [[1], [1]], " +
                twoScenes(listed({object("'operatable': true"), object("'operatable': true")}),
                          listed({startPoint(0, 3, 100)})));
    const Scene* scene = world.enter(1);
    world.frames(2);
    const auto common = [&world](int id) { return world.play()->getCommonVariableData(id); };
    constexpr int controller2 = data::ProjectVariableController1 + 1;
    EXPECT_EQ(common(controller2)->getValue(), -1);
    common(controller2)->setValue(3);
    const int second = common(data::ProjectVariableInstance1 + 1)->getIntValue();
    run(scene->getObjectInstance(1, second, Scene::sceneLayers),
        command(3, "objectChange", "'objectId': 2, 'probability': 100, 'takeOverVariables': true"));
    world.frames(2);
    EXPECT_EQ(common(controller2)->getValue(), 3);
}
