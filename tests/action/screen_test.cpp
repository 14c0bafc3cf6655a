#include "action/Commands.h"
#include "AllocationCount.h"
#include "data/ObjectCommands.h"
#include "Lib/display/ParticleManager.h"
#include "Lib/effects/RenderTextureCtrl.h"
#include "Lib/scene/Camera.h"
#include "Lib/scene/Scene.h"
#include "Lib/scene/SceneBackground.h"
#include "Lib/scene/SceneGameSpeed.h"
#include "Lib/scene/SceneShake.h"
#include "Lib/values/ValueTimers.h"

#include <gmock/gmock.h>

using namespace norv;
using cocos2d::Vec2;
using cocos2d::walk;
using testing::ElementsAre;

namespace {

// A scene with one object and three menu layers. The first menu layer has an object, too.
std::string sceneWithMenus(const std::string& menuObject = object()) {
    return "'animationList': " + listed({boxAnimation(), "'type': 2, 'particleList': " + listed({"'loop': true"})}) +
           ", 'objectList': " + listed({object(), menuObject}) +
           ", 'sceneList': [{'id': 1, 'horzScreenCount': 1, 'vertScreenCount': 1, 'layer1': {}, 'scenePartList': " +
           listed({placed(1, 100, 100)}) +
           "}, {'id': 99999999, 'horzScreenCount': 1, 'vertScreenCount': 1, 'layer1': {}, 'layer2': {}, 'layer3': {}," +
           "'scenePartList': " + listed({placed(2, 10, 20)}) + "}]";
}

std::string showMenu(int layerId, const std::string& effect = "'useEffect': false") {
    return command(52, "menuShow", "'layerId': " + std::to_string(layerId) + ", 'duration300': 60, " + effect);
}

std::vector<int> shownMenus(const Scene* scene) {
    std::vector<int> ids;
    for (const SceneLayer* layer : walk<SceneLayer>(scene->getMenuLayerList())) {
        if (layer->getLayerId() < Scene::hudLayerId && layer->isDisplay() && !layer->isSlideout()) {
            ids.push_back(layer->getLayerId());
        }
    }
    return ids;
}

float strengthOf(const ScreenEffectTarget* target, Shader::ShaderKind kind) {
    const Shader* shader = target->getShader(kind);
    return shader ? shader->getValue()->getNextValue() : -1;
}

} // namespace

TEST(MenuCommands, showAndHideLayers) {
    World world(sceneWithMenus());
    const Object* owner = world.enter(1)->getObjectInstance(1, 1, Scene::sceneLayers);
    world.frames(1);
    run(owner, showMenu(7));
    EXPECT_THAT(shownMenus(world.scene), ElementsAre()) << "no such layer";
    run(owner, showMenu(1, "'useEffect': true, 'effectType': 2"));
    SceneLayer* menu = world.scene->getMenuLayer(1);
    ASSERT_TRUE(menu);
    EXPECT_EQ(menu->getPosition(), Vec2(640, 0)) << "beside the screen";
    world.frames(12);
    EXPECT_EQ(menu->getPosition(), Vec2());
    EXPECT_EQ(world.play()->getVariableData(2, data::ObjectVariableSingleInstanceId)->getValue(),
              Scene::menuSceneId + 1);
    SceneLayer* layer = world.scene->getSceneLayer(1);
    Object* sameInScene = Object::createAt(layer, 2, {});
    layer->addNewObject(sameInScene);
    sameInScene->removeSelf(false, false, 0);
    EXPECT_EQ(world.play()->getObjectData(2)->getInstanceCount(), 1) << "the one in the menu is still there";

    run(owner, showMenu(2));
    run(owner, showMenu(3));
    const std::string hide = "'useEffect': true, 'effectType': 0, 'duration300': 60, 'disableObjects': true";
    run(owner, command(53, "menuHide", "'hideExceptInitial': false, " + hide));
    EXPECT_THAT(shownMenus(world.scene), ElementsAre(1, 2)) << "only the last one";
    run(owner, command(53, "menuHide", "'hideExceptInitial': true, " + hide));
    EXPECT_THAT(shownMenus(world.scene), ElementsAre());
    world.frames(15);
    EXPECT_FALSE(world.scene->getMenuLayer(1)) << "gone when the slide is over";

    for (const int id : {1, 2, 3}) run(owner, showMenu(id));
    for (int i = 0; i < 2; ++i) run(owner, command(53, "menuHide", "'hideExceptInitial': false, 'useEffect': false"));
    EXPECT_THAT(shownMenus(world.scene), ElementsAre(1)) << "two hidden in one frame";
}

TEST(MenuCommands, letAMenuShowItselfAgainWithoutACrash) {
    for (const char* effect : {"'fadein': true", "'useEffect': false"}) {
        const std::string shows = action(commands({showMenu(1, effect)}));
        World world(sceneWithMenus(object("'actionList': " + listed({shows}))));
        const Object* owner = world.enter(1)->getObjectInstance(1, 1, Scene::sceneLayers);
        world.frames(1);
        run(owner, showMenu(1, effect));
        world.frames(5);
        EXPECT_THAT(shownMenus(world.scene), ElementsAre(1)) << effect;
    }
}

TEST(MenuCommands, fadeInMenusWithTheParticlesOfTheirObjects) {
    const std::string glow = "'dispDurationUnlimited': true, 'systemSwitchId': -1, 'animationType': 1, 'particleId': 2";
    World world(sceneWithMenus(object("'effectSettingFlag': true, 'effectSettingList': " + listed({glow}))));
    const Object* owner = world.enter(1)->getObjectInstance(1, 1, Scene::sceneLayers);
    world.frames(1);
    run(owner, showMenu(1, "'fadein': true"));
    EXPECT_EQ(ParticleManager::getInstance()->getParticleGroupList().size(), 1u);
}

TEST(MenuCommands, reachTheHeroAndTheHeroReachesTheMenu) {
    World world(sceneWithMenus());
    Object* hero = world.enter(1)->getObjectInstance(1, 1, Scene::sceneLayers);
    run(hero, showMenu(1));
    Object* entry = world.scene->getObjectInstance(2, -1, Scene::menuLayers);
    world.frames(2);
    const auto move = [&world](const Object* owner, int target, const std::string& place) {
        run(owner, command(4, "objectMove",
                           place + ", 'targettingType': 1, 'targetQualifierId': -1, 'targetObjectId': " +
                               std::to_string(target)));
        world.frames(2);
    };
    move(entry, 1, "'moveType': 1, 'posX': 300, 'posY': 200");
    EXPECT_EQ(hero->getPosition(), Vec2(300, 200));
    move(hero, 2, "'moveType': 1, 'posX': 50, 'posY': 60");
    EXPECT_EQ(entry->getPosition(), Vec2(50, 60));
    move(entry, 2, "'moveType': 3, 'centerObjectId': 1, 'centerQualifierId': -1");
    EXPECT_EQ(entry->getPosition(), Vec2(50, 60)) << "the hero's place isn't one of the menu";
}

TEST(LayerCommands, stopAndHideTheirLayers) {
    SettledWorld world({object()}, {placed(1, 100, 100), placed(1, 200, 100, "'layerIndex': 1")});
    const Object* owner = world.at(1);
    run(owner, command(48, "layerDisable", "'layerIndex': 0, 'exceptFlag': true"));
    EXPECT_TRUE(world.layer(1)->getActiveFlg());
    EXPECT_FALSE(world.layer(2)->getActiveFlg());
    run(owner, command(49, "layerEnable", "'layerIndex': 1, 'exceptFlag': false"));
    EXPECT_TRUE(world.layer(2)->getActiveFlg());
    run(owner, command(46, "layerHide", "'layerIndex': 1, 'exceptFlag': false"));
    EXPECT_FALSE(world.layer(2)->getIsVisible());
    EXPECT_TRUE(world.layer(1)->getIsVisible());
}

TEST(SceneEffectCommands, reachTheirTargets) {
    SettledWorld world({object()}, {placed(1, 100, 100)});
    const Object* owner = world.at(1);
    const auto effect = [](int layerIndex, const std::string& fields) {
        return command(19, "sceneEffect",
                       "'layerIndex': " + std::to_string(layerIndex) + ", 'filterEffect': {'duration300': 0, " +
                           fields + "}");
    };
    run(owner, effect(-1, "'effectType': 7, 'darkness': 60"));
    const SceneBackground* background = world.scene->getSceneBackground();
    EXPECT_FLOAT_EQ(strengthOf(background, Shader::ColorDark), 0.6f);
    EXPECT_FLOAT_EQ(strengthOf(world.layer(1), Shader::ColorDarkLayer), 0.6f) << "lights shine there";
    EXPECT_FLOAT_EQ(strengthOf(world.layer(2), Shader::ColorDarkLayer), 0.6f);
    run(owner, effect(1, "'effectType': 3, 'sepia': 100"));
    EXPECT_EQ(strengthOf(world.layer(1), Shader::ColorSepia), -1);
    EXPECT_EQ(strengthOf(world.layer(2), Shader::ColorSepia), 1);

    run(owner, command(20, "sceneEffectRemove", "'layerIndex': -1, 'removeBit': 128, 'duration300': 0"));
    world.frames(1);
    EXPECT_LE(strengthOf(background, Shader::ColorDark), 0);
    EXPECT_LE(strengthOf(world.layer(1), Shader::ColorDarkLayer), 0);
    EXPECT_EQ(strengthOf(world.layer(2), Shader::ColorSepia), 1);
}

TEST(CameraCommands, turnAndFlipThePicture) {
    SettledWorld world({object()}, {placed(1, 100, 100)});
    const Object* owner = world.at(1);
    Camera* camera = world.scene->getCamera();
    const auto turn = [&](const std::string& fields) {
        run(owner, command(23, "sceneRotateFlip", "'duration300': 30, " + fields));
        world.frames(7);
    };
    const std::string by30 = "'type': 1, 'rotationFlag': true, 'rotation': 30, 'absoluteRotation': ";
    turn(by30 + "false");
    turn(by30 + "false, 'flipX': true");
    EXPECT_EQ(camera->getCameraRotationZ()->getValue(), -60);
    EXPECT_EQ(camera->getCameraRotationY()->getValue(), 180);
    turn(by30 + "true, 'flipX': true");
    EXPECT_EQ(camera->getCameraRotationZ()->getValue(), -30);
    EXPECT_EQ(camera->getCameraRotationY()->getValue(), 0);
    turn("'type': 0");
    EXPECT_EQ(camera->getCameraRotationZ()->getValue(), 0);
    run(owner, command(23, "sceneRotateFlip", "'duration300': 30, " + by30 + "false"));
    turn("'type': 0");
    EXPECT_EQ(camera->getCameraRotationZ()->getValue(), 0) << "in the frame in which it began to turn";
}

TEST(GameSpeedCommand, coversTheObjectsThatItNames) {
    SettledWorld world({object("'group': 1"), object("'group': 2")}, {placed(1, 100, 100), placed(2, 300, 100)});
    const SceneGameSpeed* speed = world.scene->getGameSpeed();
    const auto scales = [&] {
        return std::vector<float>{speed->getTimeScale(SceneGameSpeed::objects, world.at(1)),
                                  speed->getTimeScale(SceneGameSpeed::objects, world.at(2)),
                                  speed->getTimeScale(SceneGameSpeed::tiles)};
    };
    const auto set = [&](const std::string& targets, int percent) {
        run(world.at(1), command(33, "gameSpeedChange",
                                 "'gameSpeed': " + std::to_string(percent) + ", 'duration300': 30, " + targets));
    };
    set("'targetObject': true, 'targettingType': 0, 'targetObjectGroup': 2", 50);
    EXPECT_THAT(scales(), ElementsAre(1, 0.5f, 1));
    set("'targetObject': true, 'targettingType': 1, 'targetObjectId': -2, 'targetTile': true", 200);
    EXPECT_THAT(scales(), ElementsAre(2, 0.5f, 2));
    world.frames(7);
    EXPECT_THAT(scales(), ElementsAre(1, 1, 1));
    set("'targetObject': true, 'targettingType': 1, 'targetObjectId': -3", 0);
    EXPECT_THAT(scales(), ElementsAre(1, 0, 1)) << "every other one";
    EXPECT_EQ(speed->getTimeScale(SceneGameSpeed::objects, world.create(2, {200, 100})), 0) << "one that comes later";
}

TEST(GameSpeedCommand, forgetsSpeedsThatNoLongerCount) {
    const ObjectWorld world({object("'group': 1")}, {placed(1, 100, 100)});
    const auto targets =
        cocos2d::RefPtr<data::ObjectCommandGameSpeedChangeData>::adopt(new data::ObjectCommandGameSpeedChangeData);
    targets->setTargetObjectGroup(1);
    SceneGameSpeed* speed = world.scene->getGameSpeed();
    const auto alternate = [&] {
        for (const double percent : {50, 100}) speed->set(percent, -1, targets, nullptr, world.at(1));
    };
    alternate();
    const size_t before = allocations;
    for (int i = 0; i < 100; ++i) alternate();
    EXPECT_EQ(allocations - before, 0u) << "a game may do so in every frame";
    EXPECT_EQ(speed->getTimeScale(SceneGameSpeed::objects, world.at(1)), 1);
}

// A shake of width 8 goes to the other side every 6 frames. With both fades it is strongest in the middle.
TEST(SceneShakeCommand, movesThePictureToAndFro) {
    SettledWorld world({object()}, {placed(1, 100, 100)});
    const SceneShake* shake = world.scene->getShake();
    const auto start = [&](const char* fades) {
        run(world.at(1),
            command(43, "sceneShake", std::string("'duration300': 120, 'interval300': 30, 'width': 8") + fades));
    };
    start("");
    world.frames(6);
    const float side = shake->getMoveXY().x;
    EXPECT_NEAR(std::abs(side), 8, 0.001);
    EXPECT_EQ(shake->getMoveXY().y, 0);
    world.frames(6);
    EXPECT_NEAR(shake->getMoveXY().x, -side, 0.001);
    world.frames(12);
    EXPECT_EQ(shake->getState(), SceneShake::still);
    EXPECT_EQ(shake->getMoveXY(), Vec2());

    start(", 'fadeIn': true, 'fadeOut': true");
    for (int i = 0; i < 6; ++i) {
        world.frames(1);
        const float x = shake->getMoveXY().x;
        EXPECT_EQ(x, std::round(x)) << "objects between two pixels would tremble against the ground";
    }
    EXPECT_NEAR(std::abs(shake->getMoveXY().x), 4, 0.001);
    world.frames(6);
    EXPECT_NEAR(std::abs(shake->getMoveXY().x), 8, 0.001);
    world.frames(6);
    EXPECT_NEAR(std::abs(shake->getMoveXY().x), 4, 0.001);
}
