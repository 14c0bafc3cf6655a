#include "data/SystemIds.h"
#include "Lib/animation/Player.h"
#include "Lib/scene/SceneGravity.h"
#include "Lib/scene/SceneLayer.h"
#include "Lib/values/ValueTimers.h"
#include "object/World.h"

#include <gmock/gmock.h>
#include <gtest/gtest.h>

using namespace norv;
using cocos2d::Rect;
using cocos2d::RefPtr;
using cocos2d::Vec2;
using testing::ElementsAre;

namespace {

const char* const twoScenes = R"('sceneList': [
    {'id': 1, 'horzScreenCount': 2, 'vertScreenCount': 3, 'gravityAccel': 0.5, 'gravityDirection': 180,
     'layer1': {'name': 'Front'}, 'layer2': {'name': 'Middle'}, 'layer3': {'name': 'Back'}},
    {'id': 99999999, 'horzScreenCount': 1, 'vertScreenCount': 1, 'layer1': {'name': 'Menu'}, 'layer2': {'name': 'Map'}}
])";

std::vector<int> layerIds(const cocos2d::__Dictionary* layers) {
    std::vector<int> ids;
    for (const SceneLayer* layer : cocos2d::walk<SceneLayer>(layers)) ids.push_back(layer->getLayerId());
    return ids;
}

} // namespace

TEST(Scene, listsItsLayersFromBackToFront) {
    World world(twoScenes);
    const Scene* scene = world.enter(1);
    EXPECT_THAT(layerIds(scene->getSceneLayerList()), ElementsAre(3, 2, 1));
    EXPECT_EQ(scene->getSceneLayerFront()->getName(), "Front");
    EXPECT_THAT(layerIds(scene->getMenuLayerList()), ElementsAre(9999, 99999));
    EXPECT_EQ(scene->getSceneSize(), Vec2(1280, 1440));
    EXPECT_EQ(Scene::create(nullptr, 0, Scene::createStarted), nullptr);
}

TEST(Scene, mirrorsPointsAndRectanglesAtItsHeight) {
    World world(twoScenes);
    EXPECT_EQ(Scene::getPositionCocos2dFromScene({5, 40}), Vec2()) << "no scene runs";
    EXPECT_EQ(Scene::getRectCocos2dFromScene({5, 40, 10, 20}), Rect(0, 0, 10, 20));
    world.enter(1);
    EXPECT_EQ(Scene::getPositionCocos2dFromScene({5, 40}), Vec2(5, 1400));
    EXPECT_EQ(Scene::getPositionSceneFromCocos2d(Vec2(5, 1400)), Vec2(5, 40));
    EXPECT_EQ(Scene::getRectCocos2dFromScene({5, 40, 10, 20}), Rect(5, 1380, 10, 20));
}

TEST(Scene, waitsAsLongAsItIsTold) {
    World world(twoScenes);
    Scene* scene = world.enter(1);
    scene->setWaitDuration300(60);
    world.frames(11);
    EXPECT_EQ(scene->getElapsedTime(), 0);
    world.frames(1);
    EXPECT_FLOAT_EQ(scene->getElapsedTime(), 1 / 60.0f);

    scene->setWaitDuration300(-1);
    world.frames(100);
    EXPECT_FLOAT_EQ(scene->getElapsedTime(), 1 / 60.0f);
    scene->setWaitDuration300(0);
    world.frames(1);
    EXPECT_FLOAT_EQ(scene->getElapsedTime(), 2 / 60.0f);
}

TEST(Scene, turnsSwitchesIntoRequestsForTheCanvas) {
    World world(twoScenes);
    Scene* scene = world.enter(1);
    for (const int id : {data::ProjectSwitchSaveFile, data::ProjectSwitchLoadFile}) {
        world.play()->getCommonSwitchData(id)->setValue(true);
    }
    world.frames(1);
    EXPECT_TRUE(scene->getRequestSwitchSaveFile());
    EXPECT_TRUE(scene->getRequestSwitchLoadFile());
    EXPECT_FALSE(scene->getRequestSwitchCopyFile());
    EXPECT_FALSE(world.play()->getCommonSwitchData(data::ProjectSwitchSaveFile)->getValue());
    EXPECT_FALSE(world.play()->getCommonSwitchData(data::ProjectSwitchLoadFile)->getValue());

    const float elapsed = scene->getElapsedTime();
    world.frames(1);
    EXPECT_EQ(scene->getElapsedTime(), elapsed) << "the scene stands still until the game is loaded";
}

TEST(Scene, changesGravityForATime) {
    World world(twoScenes);
    SceneGravity* gravity = world.enter(1)->getGravity();
    const auto expectGravity = [gravity](Vec2 expected) {
        EXPECT_NEAR(gravity->getGravity().x, expected.x, 1e-4);
        EXPECT_NEAR(gravity->getGravity().y, expected.y, 1e-4);
    };
    expectGravity({0, -0.5f});
    gravity->set(200, 90, 60, false, true);
    world.frames(11);
    expectGravity({1, 0});
    world.frames(1);
    expectGravity({0, -0.5f});
    gravity->set(0, 90, 60, true, true);
    world.frames(100);
    expectGravity({0, 0});
}

TEST(SceneLayer, fadesWithItsObjects) {
    const ObjectWorld world({object()}, {placed(1, 100, 100)});
    world.layer()->setFade(51, 0);
    world.layer()->update(0);
    EXPECT_EQ(world.at(1)->getPlayer()->getNodePlayer()->getDisplayedOpacity(), 51);
}

// --- menu layers ---

TEST(MenuLayer, closesWhenItsSlideIsOver) {
    World world(twoScenes);
    Scene* scene = world.enter(1);
    RefPtr<SceneLayer> menu = scene->showMenuLayer(1);
    EXPECT_THAT(layerIds(scene->getMenuLayerList()), ElementsAre(9999, 99999, 1));
    world.frames(1);
    EXPECT_THAT(layerIds(scene->getMenuLayerList()), ElementsAre(9999, 1, 99999)) << "the top-most one stays last";

    menu->getPositionValue()->setValue({0, 480}, 0.2f);
    menu->setMenuWorkMargin(2);
    menu->end();
    world.frames(12);
    EXPECT_EQ(scene->getMenuLayer(1), menu.get());
    EXPECT_TRUE(menu->isSlideout());
    world.frames(2);
    EXPECT_EQ(scene->getMenuLayer(1), nullptr);
    EXPECT_EQ(menu->getParent(), nullptr);
}

TEST(MenuLayer, staysHiddenWhileItsObjectsWorkOn) {
    World world(twoScenes);
    Scene* scene = world.enter(1);
    SceneLayer* menu = scene->showMenuLayer(1);
    menu->setFade(0, 0.1f);
    menu->setMenuWorkMargin(-1);
    menu->end();
    world.frames(10);
    EXPECT_EQ(scene->getMenuLayer(1), menu);
    EXPECT_FALSE(menu->isDisplay());
    EXPECT_TRUE(menu->isDisplayed());
    EXPECT_TRUE(menu->runsObjects(1));
}

TEST(MenuLayer, takesThePlaceOfOneWithTheSameId) {
    World world(twoScenes);
    Scene* scene = world.enter(1);
    const RefPtr<SceneLayer> first = scene->showMenuLayer(2);
    SceneLayer* second = scene->showMenuLayer(2);
    EXPECT_EQ(first->getParent(), nullptr);
    EXPECT_EQ(scene->getMenuLayer(2), second);
}
