#include "data/ObjectReappearData.h"
#include "data/ScenePartData.h"
#include "data/SystemIds.h"
#include "Lib/Object.h"
#include "Lib/ObjectSetNode.h"
#include "Lib/SceneLayer.h"
#include "world/World.h"

#include <gmock/gmock.h>
#include <gtest/gtest.h>

using namespace norv;
using cocos2d::RefPtr;
using cocos2d::Vec2;
using testing::ElementsAre;

namespace {

// Definitions of one action each and placements of 100 % size, given by what is special about them.
std::string definition(int id, const std::string& members = "") {
    return "{'id': " + std::to_string(id) + ", 'name': 'Object" + std::to_string(id) +
           "', 'animationId': -1, 'initialActionId': 1, 'appearCondition': 1, 'pushedbackByObject': true, 'hp': 3, "
           "'maxHp': 3, 'actionList': [{'id': 1, 'animMotionId': -1}]" +
           (members.empty() ? "" : ", " + members) + "}";
}
std::string placed(int id, int objectId, const std::string& members = "") {
    return "{'partType': 0, 'id': " + std::to_string(id) + ", 'name': 'Part" + std::to_string(id) +
           "', 'objectId': " + std::to_string(objectId) +
           ", 'layerIndex': 0, 'visible': true, 'initialActionId': -1, 'courseScenePartId': -1, 'scalingX': 100, "
           "'scalingY': 100" +
           (members.empty() ? "" : ", " + members) + "}";
}
std::string startPoint(int id, int group, int players, int x) {
    return placed(id, data::ScenePartObjectData::START_POINT_OBJECT_ID,
                  "'startPointGroupIndex': " + std::to_string(group) +
                      ", 'startPointPlayerBit': " + std::to_string(players) + ", 'x': " + std::to_string(x));
}

std::string project(const std::string& definitions, const std::string& parts, const std::string& sceneMembers = "") {
    return "'objectList': [" + definitions +
           "], 'sceneList': [{'id': 1, 'horzScreenCount': 2, 'vertScreenCount': 1, 'layer1': {'name': 'Front'}, "
           "'layer2': {'name': 'Back'}, 'scenePartList': [" +
           parts + "]" + (sceneMembers.empty() ? "" : ", " + sceneMembers) +
           "}, {'id': 2, 'horzScreenCount': 1, 'vertScreenCount': 1, 'layer1': {'name': 'Other'}}]";
}

std::vector<int> instanceIds(const cocos2d::__Array* objects) {
    std::vector<int> ids;
    for (const Object* object : cocos2d::walk<Object>(objects)) ids.push_back(object->getInstanceId());
    return ids;
}

} // namespace

TEST(Placing, placedObjectsKeepTheirIdsAndCreatedOnesGetHigherOnes) {
    World world(project(definition(5), placed(4, 5) + "," + placed(7, 5)));
    Scene* scene = world.enter(1);
    EXPECT_THAT(instanceIds(scene->getObjectAll(Scene::allLayers)), ElementsAre(4, 7));

    SceneLayer* layer = scene->getSceneLayer(1);
    Object* created = Object::create(layer, 5, -1, {10, 20}, {1, 1}, 0, -1, -1, -1, -1);
    layer->addNewObject(created);
    layer->addObject(created); // listed once all the same
    EXPECT_THAT(instanceIds(layer->getObjectList()), ElementsAre(4, 7, 8));
    EXPECT_EQ(scene->getObjectInstance(5, 8, Scene::sceneLayers), created);
    EXPECT_EQ(scene->getObjectInstanceByName(-1, "Part7")->getInstanceId(), 7);
    EXPECT_EQ(scene->getObjectInstanceByName(-1, "Object5"), created);
}

TEST(Placing, theSingleInstanceIsTheChosenOneOrTheFirst) {
    const struct {
        const char* sceneMembers;
        int single;
    } cases[] = {{"", 4}, {"'objectSingleIdHash': {'5': 9}", 9}, {"'objectSingleIdHash': {'5': 77}", 4}};
    for (const auto& [members, single] : cases) {
        World world(project(definition(5), placed(4, 5) + "," + placed(9, 5), members));
        world.enter(1);
        const data::PlayObjectData* record = world.play()->getObjectData(5);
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
        World world(project(definition(5, "'reappearCondition': " + std::to_string(expected.condition)), placed(4, 5)));
        Scene* scene = world.enter(1);
        const auto isThere = [&] { return scene->getObjectInstance(5, 4, Scene::sceneLayers) != nullptr; };
        scene->getObjectInstance(5, 4, Scene::sceneLayers)->removeSelf(false, false, 0);
        EXPECT_FALSE(isThere());
        world.frames(1);
        EXPECT_EQ(isThere(), expected.atOnce);

        world.enter(2);
        scene = world.enter(1);
        EXPECT_EQ(isThere(), expected.nextVisit);
        scene->getSceneLayer(1)->reappearObjectByAction(5);
        EXPECT_EQ(scene->getObjectAll(Scene::sceneLayers)->count(), expected.nextVisit || expected.byCommand);
    }
}

TEST(Placing, createdObjectsComeBackOnlyByCommand) {
    World world(project(definition(5, "'reappearCondition': 1"), ""));
    Scene* scene = world.enter(1);
    SceneLayer* layer = scene->getSceneLayer(1);
    layer->addNewObject(Object::create(layer, 5, -1, {10, 20}, {1, 1}, 0, -1, -1, -1, -1));
    scene->getObjectInstance(5, -1, Scene::sceneLayers)->removeSelf(false, false, 0);
    world.frames(2);
    EXPECT_EQ(scene->getObjectAll(Scene::sceneLayers)->count(), 0);
    layer->reappearObjectByAction(5);
    const Object* restored = scene->getObjectInstance(5, -1, Scene::sceneLayers);
    ASSERT_TRUE(restored);
    EXPECT_EQ(restored->getPosition(), Vec2(10, 20));
}

TEST(Placing, objectsCanBeFoundAsTheyWereLeft) {
    World world(project(definition(5, "'takeoverStatesAtSceneEnd': true"), placed(4, 5)));
    Scene* scene = world.enter(1);
    Object* object = scene->getObjectInstance(5, 4, Scene::sceneLayers);
    object->getPlayObjectData()->setHp(1);
    object->setPosition(Vec2(50, 60));
    world.enter(2);
    scene = world.enter(1);
    ASSERT_EQ(scene->getObjectAll(Scene::sceneLayers)->count(), 1);
    object = scene->getObjectInstance(5, 4, Scene::sceneLayers);
    EXPECT_EQ(object->getPlayObjectData()->getHp(), 1);
    EXPECT_EQ(object->getPosition(), Vec2(50, 60));
}

TEST(Players, appearOnTheStartPointsOfTheirGroup) {
    const std::string document =
        "'playerCount': 2, 'playerCharacter': [[5], [6]], " +
        project(definition(5) + "," + definition(6), startPoint(1, 0, 3, 10) + "," + startPoint(2, 2, 1, 20) + "," +
                                                         startPoint(3, 2, 2, 30) + "," + startPoint(4, 2, 2, 40));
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
            const Object* object = scene->getObjectInstance(4 + player, id, Scene::sceneLayers);
            ASSERT_TRUE(object) << player;
            EXPECT_EQ(object->getPlayerId(), player);
            found.push_back(object->getPosition().x);
        }
        EXPECT_EQ(found, places);
    }
}

TEST(Order, carriersMoveFirstAndParentsBeforeTheirChildren) {
    World world(project(definition(5) + "," + definition(6, "'pushedbackByObject': false"),
                        placed(1, 5) + "," + placed(2, 5) + "," + placed(3, 6) + "," + placed(4, 5)));
    Scene* scene = world.enter(1);
    scene->getObjectInstance(-1, 4, 0)->addChildObject(scene->getObjectInstance(-1, 1, 0), {}, -1);
    world.frames(1);
    EXPECT_THAT(instanceIds(scene->getObjectAll(Scene::sceneLayers)), ElementsAre(3, 2, 4, 1));
}

TEST(Order, higherPrioritiesAreDrawnInFront) {
    World world(project(definition(5), placed(1, 5) + "," + placed(2, 5, "'dispPriority': 2") + "," + placed(3, 5)));
    Scene* scene = world.enter(1);
    const auto drawn = [scene] {
        scene->getSceneLayer(1)->updateObjectDispPriority();
        std::vector<int> ids;
        for (const auto& node : scene->getSceneLayer(1)->getObjectSetNode()->getDrawingOrder()) {
            ids.push_back(static_cast<Object*>(node.get())->getInstanceId());
        }
        return ids;
    };
    const auto object = [scene](int id) { return scene->getObjectInstance(5, id, Scene::sceneLayers); };
    EXPECT_THAT(drawn(), ElementsAre(3, 1, 2)) << "later ones have a lower z-order";
    object(3)->getPlayObjectData()->setSystemVariableData(data::ObjectVariableDisplayPriority, 5);
    EXPECT_THAT(drawn(), ElementsAre(1, 2, 3));
    object(3)->addConnectObjectDispPriority(object(1), true);
    EXPECT_THAT(drawn(), ElementsAre(2, 1, 3));
    object(3)->removeSelf(false, true, 0);
    EXPECT_THAT(drawn(), ElementsAre(1, 2));
}
