#include "data/FilterEffect.h"
#include "data/ObjectCommands_show.h"
#include "Lib/display/ActionCommandMessageTextUi.h"
#include "Lib/display/GuiManager.h"
#include "Lib/effects/ImageOverlay.h"
#include "Lib/effects/RenderTextureCtrl.h"
#include "Lib/effects/ScreenEffectTarget.h"
#include "Lib/scene/Camera.h"
#include "Lib/tiles/TileMap.h"
#include "Lib/values/ValueTimers.h"
#include "Loading.h"
#include "Sounds.h"

#include <functional>

using namespace norv::data;

// A view that moves by itself goes on from its place, and an object that was about to vanish out of it does so. An
// object that is fixed on the screen is at its place there, though a wall stands between that place and the start. A
// dusk that has come is there. A menu that the scene doesn't have stays closed. In scene 2 no object leads the view.
// In scene 3 the last camera is switched on last, after one that an object's own switch rules.
TEST(Load, showsTheViewAsItWas) {
    const std::string wide = "'horzScreenCount': 4";
    const std::string scrolls = wide + ", 'screenAutoScroll': true, 'screenAutoScrollSpeed': 2, "
                                       "'screenAutoScrollDirection': 90, 'screenAutoScrollSwitchId': 10, "
                                       "'screenAutoScrollSwitchObjectId': 0";
    const auto camera = [](const std::string& members) {
        return "'partType': 2, 'othersType': 0, 'camera': {'courseScenePartId': -1, " + members + "}";
    };
    const TestFolder folder;
    SavingGame game(
        folder,
        gameWith(
            {object("'gravity': 0, 'switchList': [{'id': 2000, 'name': 'Near', 'toBeSaved': true}]"),
             object("'gravity': 0, 'disappearWhenOutOfCamera': true, 'reappearCondition': 3"),
             object("'gravity': 0, 'fixedInCamera': true, 'collideWithObjectGroupBit': 1"),
             object("'gravity': 0, 'pushedbackByObject': false, 'collideWithObjectGroupBit': 1"),
             object("'gravity': 0, 'operatable': true, 'fixedInCamera': true")},
            {sceneWith({placed(1, 100, 200), placed(2, 700, 200), placed(3, 50, 400), placed(4, 200, 300)}, scrolls),
             sceneWith({placed(5, 700, 200)}, wide),
             sceneWith({placed(1, 100, 200), camera("'followTargetType': 1, 'objectId': 1, 'switchId': 10"),
                        camera("'x': 640, 'switchObjectId': 1, 'switchQualifierId': -1, 'switchId': 2000"),
                        camera("'followTargetType': 0, 'x': 1180, 'switchId': 50")},
                       wide),
             sceneWith({placed(1, 10, 20)}, "'id': 99999999")},
            "'switchList': [{'id': 50, 'name': 'Tower', 'toBeSaved': true}]"));
    const auto getScene = [&game] { return game.manager()->getCurrentScene(); };
    run(at(1), command(24, "cameraAreaChange", "'xRate': 1.5, 'yRate': 1.5"));
    run(at(1), command(52, "menuShow", "'layerId': 1"));
    run(at(1),
        command(23, "sceneRotateFlip",
                "'duration300': 3000, 'type': 1, 'rotationFlag': true, 'rotation': 90, 'flipX': true, 'flipY': true"));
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
    EXPECT_EQ(getScene()->getCamera()->getCameraRotationZ()->getValue(), -90) << "it was still turning";
    EXPECT_EQ(getScene()->getCamera()->getCameraRotationY()->getValue(), 180);
    EXPECT_EQ(getScene()->getCamera()->getCameraRotationX()->getValue(), 180);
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
    at(1)->getPlayObjectData()->getSwitchData(2000)->setValue(true);
    game.turns(10);
    EXPECT_EQ(getScene()->getCamera()->getPosition().x, 960);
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
    SavingGame game(folder, {}, {}, "'sceneFilterEffectList': " + listed({darkness}));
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
    const std::string cover = "'layerIndex': -3, 'filterEffect': {'effectType': 8, 'imageId': 2, 'imagePlacement': 4}";
    const TestFolder folder;
    for (const char* name : {"game/lamp.png", "game/fog.png"}) {
        folder.write(name, readFile(FIXTURES "three_by_two.png"));
    }
    SavingGame game(folder, {}, {}, "'sceneFilterEffectList': " + listed({cover}),
                    "'imageList': [{'id': 1, 'filename': 'lamp.png'}, {'id': 2, 'filename': 'fog.png'}]");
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
    const auto countWindows = [](int speaker = 1) {
        cocos2d::__Array* windows = cocos2d::__Array::create();
        const int messages =
            GuiManager::getInstance()->getActionCommandMessageGui(at(speaker), windows) ? windows->count() : 0;
        GuiManager::getInstance()->getActionCommandScrollMessageGui(at(speaker), windows);
        return std::make_pair(messages, windows->count());
    };
    const TestFolder folder;
    SavingGame game(folder, {speaker, sleeper}, {placed(1, 100, 100), placed(2, 200, 100)}, "",
                    "'fontList': [{'id': 1, 'fontName': 'arial', 'fontSize': 20}], 'textList': [{'id': 1, "
                    "'fontId': 1, 'text': {}}]");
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

// No action has these commands.
TEST(Load, goesOnWithWhatScriptsHaveBegunInAnEarlierAction) {
    const TestFolder folder;
    SavingGame game(
        folder,
        {object("'group': 1, 'gravity': 0, 'horizontalMove': 1, 'actionList': " + listed({action(), action()}))},
        {placed(1, 100, 100)}, "",
        "'fontList': [{'id': 1, 'fontName': 'arial', 'fontSize': 20}], 'textList': [{'id': 1, "
        "'fontId': 1, 'text': {}}]");
    run(at(1), "'commandType': 26, 'messageShow': {'fontId': 1, 'durationUnlimited': true, 'adjustX': 5}");
    run(at(1), "'commandType': 27, 'scrollMessageShow': {'textId': 1, 'scrollSpeed': 0.1, 'backgroundHeight': 50}");
    run(at(1), "'commandType': 0, 'templateMove': {'moveType': 0, 'horizontalMoveStartRight': true, "
               "'horizontalInfinite': true}");
    at(1)->playAction(2, -1, -1);
    game.turns(3);
    ASSERT_TRUE(game.manager()->saveData());
    for (int i = 0; i < 2; ++i) { // the second save is made of what the first one has brought back
        load(game);
        const float x = at(1)->getPosition().x;
        game.turns(10);
        EXPECT_NEAR(at(1)->getPosition().x, x + 10, 0.01f);
        cocos2d::__Array* windows = cocos2d::__Array::create();
        ASSERT_TRUE(GuiManager::getInstance()->getActionCommandMessageGui(at(1), windows));
        const auto* window = static_cast<norv::ActionCommandMessageTextUi*>(windows->getObjectAtIndex(0));
        EXPECT_EQ(window->getData()->getAdjustX(), 5);
        EXPECT_TRUE(GuiManager::getInstance()->getActionCommandScrollMessageGui(at(1), windows));
        ASSERT_TRUE(game.manager()->saveData());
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
    SavingGame game(folder, {object("'gravity': 0, 'collideWithTileGroupBit': 1")},
                    {placed(1, 112, 300), placed(1, 240, 300), placed(1, 368, 176)},
                    "'layer1': {'name': '', 'tile': {" + tiles + "}}",
                    "'imageList': [{'id': 1, 'filename': 'tiles.png'}], 'tilesetList': [{'id': 1, "
                    "'imageId': 1, 'horzTileCount': 6, 'vertTileCount': 1, 'tilesetType': 1, 'wallSetting': [15, 15], "
                    "'tileData': {'0': {'tileAttackAreaTouched': true, 'changeTileType': 0}, "
                    "'1': {'tileAttackAreaTouched': true, 'changeTileType': 2, 'changeTileX': 0}}}]");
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

// A rhythm game would start every note that was due before the load.
TEST(Load, hidesTheOldMusicFromTheObjectsOfTheSavedScene) {
    for (const int ticks : {0, 5}) { // while the scene is prepared, and in its first frame
        const std::string listen = command(56, "soundPositionRemember",
                                           "'soundType': 2, 'variableObjectId': 0, 'variableQualifierId': -1, "
                                           "'variableId': 61");
        const TestFolder folder;
        SavingGame game(
            folder,
            {object("'group': 1, 'gravity': 0, 'actionList': " + listed({action(commands({wait(ticks), listen}))}))},
            {placed(1, 100, 200)}, "", sounds("bgmList", {5}, "song.ogg"));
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

// Else a character's tune would wait for it for ever, and each new save hold it again.
TEST(Load, forgetsMusicThatTheProjectNoLongerHas) {
    const TestFolder folder;
    SavingGame game(folder, "", "");
    game.manager()->getLoadedBgm() = {{5, true, 0, 0, 0}};
    ASSERT_TRUE(game.manager()->saveData());
    load(game);
    game.turns(5);
    EXPECT_TRUE(game.manager()->getLoadedBgm().empty());
}
