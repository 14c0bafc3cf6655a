#include "data/FilterEffect.h"
#include "data/Parsed.h"
#include "data/PlayData.h"
#include "data/ProjectData.h"
#include "flow/FlowGame.h"
#include "manager/FileUtilsRuntime.h"
#include "object/World.h"
#include "window/Window.h"

#include <stb/stb_image_write.h>
#include <thread>

using namespace cocos2d;

namespace {

constexpr Color4B red(255, 0, 0, 255), blue(0, 0, 255, 255), green(0, 255, 0, 255), black = Color4B::BLACK;

void writePicture(const std::string& path, const Color4B& color) {
    const std::vector<Color4B> pixels(windowWidth * windowHeight, color);
    stbi_write_png(path.c_str(), windowWidth, windowHeight, 4, pixels.data(), windowWidth * 4);
}

// A red, a blue and a green scene, each filled by one tile. A link leads from the red scene to the blue one, at the
// same place.
class ColoredScenes {
public:
    // In the middle of the blue scene stands an object with a full green gauge.
    explicit ColoredScenes(const std::string& effects, const std::string& members = "") {
        openWindow();
        setenv("PLAYER_HEADLESS", "1", 1); // from here on, every turn has the same length
        writePicture(mFolder.write("1.png", ""), red);
        writePicture(mFolder.write("2.png", ""), blue);
        writePicture(mFolder.write("3.png", ""), green);
        auto* project = norv::data::ProjectData::create(
            Parsed("{" + members + R"('tileWidth': 64, 'tileHeight': 48, 'screenWidth': 64, 'screenHeight': 48,
                'transitionPortalList': [], 'playerCharacter': [],'animationList': )" +
                   listed({boxAnimation()}) + ", 'objectList': " +
                   listed({object("'additionalDisplayList': " +
                                  listed({"'paramDisplayType': 1, 'scaleX': 100, 'scaleY': 100, 'variableObjectId': -2,"
                                          "'variableId': 2, 'paramGaugeColorG': 255, 'paramGaugeColorA': 255"}))}) +
                   R"(,
                'imageList': [{'id': 1, 'name': '', 'filename': '1.png'}, {'id': 2, 'name': '', 'filename': '2.png'},
                              {'id': 3, 'name': '', 'filename': '3.png'}],
                'tilesetList': [{'id': 1, 'name': '', 'imageId': 1, 'horzTileCount': 1, 'vertTileCount': 1},
                                {'id': 2, 'name': '', 'imageId': 2, 'horzTileCount': 1, 'vertTileCount': 1},
                                {'id': 3, 'name': '', 'imageId': 3, 'horzTileCount': 1, 'vertTileCount': 1}],
                'sceneList': [{'id': 1, 'name': '', 'horzScreenCount': 1, 'vertScreenCount': 1,
                               'layer1': {'name': '', 'tile': {'0,0': {'tilesetId': 1, 'x': 0, 'y': 0}}}},
                              {'id': 2, 'name': '', 'horzScreenCount': 1, 'vertScreenCount': 1,
                               'layer1': {'name': '', 'tile': {'0,0': {'tilesetId': 2, 'x': 0, 'y': 0}}},
                               'scenePartList': )" +
                   listed({placed(1, 32, 24)}) + R"(},
                              {'id': 3, 'name': '', 'horzScreenCount': 1, 'vertScreenCount': 1,
                               'layer1': {'name': '', 'tile': {'0,0': {'tilesetId': 3, 'x': 0, 'y': 0}}}}],
                'transitionFlow': {'flowScreenList': [{'id': 0, 'scene': true, 'sceneMenuId': -1},
                    {'id': 1, 'scene': true, 'sceneMenuId': 1}, {'id': 2, 'scene': true, 'sceneMenuId': 2}],
                    'flowLinkList': [)" +
                   link(1, 0, 1) + "," + link(2, 1, 2, "'timeElapsed': true, 'timeElapsed300': 50, " + effects) +
                   "]}}"),
            mFolder.path.string() + "/");
        GameManager* game = GameManager::getInstance();
        game->setProjectData(project);
        game->setPlayData(norv::data::PlayData::create(project));
        game->startCanvas(false);
    }
    ~ColoredScenes() {
        GameManager::purge();
        Director::getInstance()->replaceScene(Scene::create());
        Director::getInstance()->mainLoop();
        unsetenv("PLAYER_HEADLESS");
    }
    bool turnsUntil(GameScene::SceneChangeState state) {
        auto* canvas = static_cast<GameScene*>(GameManager::getInstance()->getCurrentLayer());
        for (int i = 0; i < 100; ++i) {
            Director::getInstance()->mainLoop();
            if (canvas->getSceneChangeState() == state && GameManager::getInstance()->getCurrentScene()) return true;
        }
        return false;
    }

private:
    TestFolder mFolder;
};

// Reads the picture of the blue scene as slowly as a bad disk, unless the test waits for it.
class SlowDisk : public FileUtilsRuntime {
public:
    Status getContents(const std::string& name, ResizableBuffer* buffer) override {
        const bool isLoader = std::this_thread::get_id() != mMainThread;
        if (isLoader && name.ends_with("2.png")) std::this_thread::sleep_for(std::chrono::milliseconds(1500));
        return FileUtilsRuntime::getContents(name, buffer);
    }

private:
    const std::thread::id mMainThread = std::this_thread::get_id();
};

struct Corners { // lower left, lower right, upper left
    Color4B left, right, upper;
};

void expectSeen(const Corners& corners, const std::string& name) {
    const Picture picture = readWindow();
    const auto expectNear = [&](int x, int y, const Color4B& expected, const char* corner) {
        const Color4B color = picture.at(x, y);
        const int worst =
            std::max({std::abs(color.r - expected.r), std::abs(color.g - expected.g), std::abs(color.b - expected.b)});
        EXPECT_LT(worst, 20) << name << " " << corner << ": " << int(color.r) << " " << int(color.g) << " "
                             << int(color.b);
    };
    expectNear(8, 8, corners.left, "lower left");
    expectNear(56, 8, corners.right, "lower right");
    expectNear(8, 40, corners.upper, "upper left");
}

void turns(int count) {
    for (int i = 0; i < count; ++i) Director::getInstance()->mainLoop();
}

constexpr Color4B darkRed(127, 0, 0, 255), darkBlue(0, 0, 127, 255), lightRed(255, 127, 127, 255),
    lightBlue(127, 127, 255, 255);

} // namespace

// Both halves of the change take 20 turns. The table holds the colours in the middle of each half.
TEST(SceneChange, movesAndFadesPicturesOfBothScenes) {
    const struct {
        const char* name;
        int effect;
        Corners leaving, entering;
    } cases[] = {
        {"none", 0, {red, red, red}, {blue, blue, blue}},
        {"through black", 1, {darkRed, darkRed, darkRed}, {darkBlue, darkBlue, darkBlue}},
        {"through white", 2, {lightRed, lightRed, lightRed}, {lightBlue, lightBlue, lightBlue}},
        {"slide up", 3, {black, black, red}, {blue, blue, black}},
        {"slide down", 4, {red, red, black}, {black, black, blue}},
        {"slide left", 5, {red, black, red}, {black, blue, black}},
        {"slide right", 6, {black, red, black}, {blue, black, blue}},
        {"scroll up", 7, {red, red, red}, {blue, blue, red}},
        {"scroll left", 9, {red, red, red}, {red, blue, red}},
    };
    for (const auto& [name, effect, leaving, entering] : cases) {
        const std::string number = std::to_string(effect);
        ColoredScenes game("'preMoveEffect': " + number + ", 'preMoveDuration300': 100, 'postMoveEffect': " + number +
                           ", 'postMoveDuration300': 100");
        ASSERT_TRUE(game.turnsUntil(GameScene::leavingScene)) << name;
        if (effect < 7) {
            turns(10);
            expectSeen(leaving, name + std::string(", leaving"));
        }
        ASSERT_TRUE(game.turnsUntil(GameScene::enteringScene)) << name;
        turns(10);
        expectSeen(entering, name + std::string(", entering"));
        ASSERT_TRUE(game.turnsUntil(GameScene::notChanging)) << name;
        expectSeen({blue, blue, blue}, name + std::string(", afterwards"));
    }
}

TEST(SceneChange, movesAndFadesPicturesOfALoadInTheSameWay) {
    const struct {
        int effect;
        Corners leaving, entering;
    } cases[] = {{0, {darkBlue, darkBlue, darkBlue}, {darkRed, darkRed, darkRed}},
                 {1, {lightBlue, lightBlue, lightBlue}, {lightRed, lightRed, lightRed}},
                 {2, {black, black, blue}, {red, red, black}},
                 {5, {black, blue, black}, {red, black, red}}};
    ColoredScenes game("'preMoveDuration300': 0");
    GameManager* manager = GameManager::getInstance();
    ASSERT_TRUE(game.turnsUntil(GameScene::notChanging));
    ASSERT_TRUE(manager->saveData());
    for (const auto& [effect, leaving, entering] : cases) {
        ASSERT_TRUE(game.turnsUntil(GameScene::enteringScene)); // leads to the blue scene
        ASSERT_TRUE(game.turnsUntil(GameScene::notChanging));
        manager->setLoadEffectType(effect);
        manager->setLoadEffectDuration300(200);
        manager->getPlayData()->getCommonSwitchData(norv::data::ProjectSwitchLoadFile)->setValue(true);
        ASSERT_TRUE(game.turnsUntil(GameScene::loadingData));
        turns(10);
        expectSeen(leaving, "leaving " + std::to_string(effect));
        turns(22);
        expectSeen(entering, "entering " + std::to_string(effect));
    }
}

TEST(SceneChange, showsGaugesInTheSceneThatIsEntered) {
    ColoredScenes game("'postMoveDuration300': 100");
    ASSERT_TRUE(game.turnsUntil(GameScene::leavingScene));
    ASSERT_TRUE(game.turnsUntil(GameScene::enteringScene));
    for (int i = 0; i < 20; ++i, turns(1)) EXPECT_EQ(readWindow().at(32, 24), green) << "frame " << i;
}

// Only the hero's gauge is visible. Both scenes are dark, and a red fog covers everything once.
class ScrollsThroughADoor : public testing::TestWithParam<int> {}; // the dark part: the hero's layer, the whole scene

TEST_P(ScrollsThroughADoor, onceWithTheGroundAndAsDarkAsTheScene) {
    const auto area = [](int scene, int x) {
        return "'sceneId': " + std::to_string(scene) + ", 'x': " + std::to_string(x) +
               ", 'y': 0, 'width': 40, 'height': 48, 'layerIndex': 0, 'keepHorzPosition': false,"
               "'keepVertPosition': false, 'rePortalDirectionBit': 0";
    };
    const std::string move =
        link(1, 0, 1,
             "'preMoveEffect': 9, 'preMoveDuration300': 100, 'preMoveConditionType': 1,"
             "'preMoveConditionDuration300': 0, 'preMoveSwitchVariableCondition': false,"
             "'preMoveInvalidateTouchedPlayer': false, 'preMoveKeepDisplay': false,"
             "'preMoveChangeSwitchVariable': false, 'preMoveKeyInput': false, 'preMoveOperationKeyId': 0,"
             "'preMoveTouchedSwitchVariableCondition': false, 'postMoveShowPlayersInTouchedOrder': false,"
             "'postMoveShowDuration300': 0");
    const auto scene = [](int id) {
        return "'horzScreenCount': 4, 'vertScreenCount': 1, 'disableLimitArea': true, 'layer1': {'name': ''},"
               "'sceneFilterEffectList': " +
               listed({"'layerIndex': " + std::to_string(GetParam()) +
                           ", 'filterEffect': {'darkness': 60, 'effectType': " +
                           std::to_string(norv::data::FilterEffect::Darkness) + "}",
                       "'layerIndex': -3, 'filterEffect': {'imageId': 1, 'imageTransparency': 90, 'imagePlacement': 1,"
                       "'effectType': " +
                           std::to_string(norv::data::FilterEffect::Image) + "}"}) +
               ", 'scenePartList': " +
               listed({placed(99999999, 60, 46, "'startPointGroupIndex': 0, 'startPointPlayerBit': 15")}) +
               ", 'id': " + std::to_string(id);
    };
    const std::string flow = "'transitionFlow': {'flowScreenList': [{'id': 0, 'scene': true, 'sceneMenuId': -1},"
                             "{'id': 1, 'scene': true, 'sceneMenuId': 1}], 'flowLinkList': [" +
                             link(1, 0, 1) + "]}, ";
    ColoredScenes game(
        "'preMoveEffect': 0",
        flow + "'objectGroup': ['player'], 'playerCount': 1, 'playerCharacter': [[1], [1], [1], [1]], 'sceneList': [{" +
            scene(1) + "}, {" + scene(2) + "}], 'transitionPortalList': " +
            listed({"'name': '', 'folder': false, 'reverseMoveSettingSame': false, 'movableList':"
                    "[true, true], 'areaSettingList': [{" +
                    area(1, 150) + "}, {" + area(2, 0) + "}], 'moveSettingList': [" + move + ", " + move + "]"}) +
            ", 'objectList': " +
            listed({object("'group': 0, 'gravity': 0, 'additionalDisplayList': " +
                           listed({"'paramDisplayType': 1, 'scaleX': 50, 'scaleY': 100, 'adjustY': -20,"
                                   "'variableObjectId': -2, 'variableId': 2, 'paramGaugeColorG': 255,"
                                   "'paramGaugeColorA': 255"}))}) +
            ", ");
    ASSERT_TRUE(game.turnsUntil(GameScene::notChanging));
    const norv::Scene* first = GameManager::getInstance()->getCurrentScene();
    auto* hero = static_cast<norv::Object*>(first->getSceneLayer(1)->getObjectList()->getObjectAtIndex(0));
    ASSERT_TRUE(hero);
    hero->placeAnew({170, 46});
    ASSERT_TRUE(game.turnsUntil(GameScene::leavingScene));
    auto* canvas = static_cast<GameScene*>(GameManager::getInstance()->getCurrentLayer());
    const auto& copies = canvas->getMoveObjectParent()->getChildren();
    ASSERT_EQ(copies.size(), 1u);
    const float start = copies.front()->getPositionX();
    for (int frame = 0; frame < 25; ++frame, turns(1)) {
        if (!copies.empty()) {
            const float ground = canvas->getFadeSpriteBefore()->getPositionX();
            EXPECT_EQ(copies.front()->getPositionX() != start, ground != 0) << "frame " << frame;
        }
        const Picture picture = readWindow();
        int gauges = 0, brightest = 0;
        for (int x = 0, before = 0; x < windowWidth; ++x) {
            const Color4B color = picture.at(x, 22);
            const bool isGauge = color.g > color.r + 20;
            gauges += isGauge && !before;
            before = isGauge;
            if (isGauge) brightest = std::max<int>(brightest, color.g);
        }
        EXPECT_EQ(gauges, 1) << "frame " << frame;
        EXPECT_NEAR(brightest, 102 * 0.9, 2) << "frame " << frame;
        EXPECT_NEAR(picture.at(windowWidth / 2, 2).r, 25, 2) << "frame " << frame;
    }
}

INSTANTIATE_TEST_SUITE_P(SceneChange, ScrollsThroughADoor, testing::Values(0, -3));

// Effect number 4 is grey.
TEST(SceneChange, keepsTheScreensEffectsInEachFrame) {
    for (const int effect : {1, 5, 9}) {
        ColoredScenes game("'preMoveDuration300': 100, 'postMoveDuration300': 100, 'postMoveEffect': " +
                               std::to_string(effect) + ", 'preMoveEffect': " + std::to_string(effect),
                           "'screenEffectFlagList': [false, false, false, false, true],"
                           "'screenEffectValueList': [0, 0, 0, 0, 1],");
        ASSERT_TRUE(game.turnsUntil(GameScene::notChanging));
        for (int i = 0; i < 60; ++i, turns(1)) {
            const Picture picture = readWindow();
            for (const int x : {4, 60}) {
                const Color4B color = picture.at(x, 8);
                EXPECT_TRUE(color.r == color.g && color.g == color.b) << effect << " in frame " << i << " at " << x;
            }
        }
    }
}

TEST(SceneChange, showsTheLoadingSceneOnceItTakesLongUnlessItsSwitchIsOff) {
    for (const bool isWanted : {true, false}) {
        ColoredScenes game("'preMoveEffect': 1, 'preMoveDuration300': 30", "'loadingSceneId': 3,");
        ASSERT_TRUE(game.turnsUntil(GameScene::notChanging));
        const norv::data::PlayData* play = GameManager::getInstance()->getPlayData();
        play->getCommonSwitchData(norv::data::ProjectSwitchLoadingScene)->setValue(isWanted);
        FileUtils::setDelegate(new SlowDisk);
        unsetenv("PLAYER_HEADLESS"); // a headless player would wait for the disk
        std::string seen;
        for (int i = 0; i < 300 && !seen.ends_with("blue "); ++i) {
            Director::getInstance()->mainLoop();
            const Color4B color = readWindow().at(8, 8);
            const std::string name = color == red ? "red " : color == green ? "green " : color == blue ? "blue " : "";
            if (!seen.ends_with(name)) seen += name;
        }
        EXPECT_EQ(seen, isWanted ? "red green blue " : "red blue ");
        FileUtils::setDelegate(FileUtilsRuntime::create());
    }
}
