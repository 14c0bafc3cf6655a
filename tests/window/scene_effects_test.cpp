#include "data/AnimeParticleData.h"
#include "data/Parsed.h"
#include "data/PlayData.h"
#include "data/ProjectData.h"
#include "Lib/display/Particle.h"
#include "Lib/effects/RenderTextureCtrl.h"
#include "Lib/object/Object.h"
#include "Lib/scene/Camera.h"
#include "Lib/scene/Scene.h"
#include "Lib/scene/SceneBackground.h"
#include "Lib/scene/SceneLayer.h"
#include "Lib/scene/SceneTopMost.h"
#include "Lib/values/ValueTimers.h"
#include "manager/GameManager.h"
#include "object/World.h"
#include "PlayedGame.h"
#include "render/DrawNode.h"
#include "render/Sprite.h"
#include "window/Window.h"

#include <gtest/gtest.h>
#include <stb/stb_image_write.h>

using namespace cocos2d;
using norv::SceneLayer;
using norv::Shader;

namespace {

constexpr Color4B red(255, 0, 0, 255), green(0, 255, 0, 255), blue(0, 0, 255, 255);

// A running scene on a screen of 64 × 48. Image 1 has the same size; its left half is red and its right half green.
// Image 2 measures 16 × 16 and is red above blue. The scene's colour is white.
class DrawnScene {
public:
    explicit DrawnScene(const std::string& sceneMembers, const std::string& projectMembers = "") {
        openWindow();
        addImage("halves.png", 64, 48, [](int x, int) { return x < 32 ? red : green; });
        addImage("small.png", 16, 16, [](int, int y) { return y < 8 ? red : blue; });
        addImage("img/particle001.png", 16, 16, [](int x, int y) {
            return x > 3 && x < 12 && y > 3 && y < 12 ? Color4B::WHITE : Color4B(0, 0, 0, 0);
        });
        auto* project =
            createProject(projectMembers + R"('tileWidth': 16, 'tileHeight': 16, 'screenWidth': 64, 'screenHeight': 48,
                'imageList': [{'id': 1, 'name': '', 'filename': 'halves.png'}, {'id': 2, 'name': '', 'filename': 'small.png'}],
                'animParticleImageList': [{'id': 1}],
                'tilesetList': [{'id': 1, 'name': '', 'imageId': 2, 'horzTileCount': 1, 'vertTileCount': 1}],
                'sceneList': [{)" +
                              sceneMembers + R"('id': 1, 'name': '', 'horzScreenCount': 1, 'vertScreenCount': 1,
                    'bgColorR': 255, 'bgColorG': 255, 'bgColorB': 255, 'setBgImageFlag': true,
                    'layer1': {'name': ''}, 'layer2': {'name': ''}}])",
                          mFolder.path.string() + "/");
        GameManager* game = GameManager::getInstance();
        game->setProjectData(project);
        game->setPlayData(norv::data::PlayData::create(project));
        scene = norv::Scene::create(project->getSceneData(1), 0, norv::Scene::createStarted);
        scene->start(nullptr, true);
        target = RenderTexture::create(64, 48);
    }
    ~DrawnScene() {
        scene->end(false);
        scene = nullptr;
        GameManager::purge();
    }

    SceneLayer* layer(int id) const { return scene->getSceneLayer(id); }
    Picture seen(float dt = 0) const {
        Renderer* renderer = Director::getInstance()->getRenderer();
        scene->update(dt);
        GameManager::visitScene(renderer, scene, target);
        renderer->render();
        return readTarget(target);
    }

    RefPtr<norv::Scene> scene;
    RefPtr<RenderTexture> target;

private:
    template<class Function>
    void addImage(const char* name, int width, int height, Function color) const {
        std::vector<Color4B> texels;
        for (int y = 0; y < height; ++y) {
            for (int x = 0; x < width; ++x) texels.push_back(color(x, y));
        }
        stbi_write_png(mFolder.write(name, "").c_str(), width, height, 4, texels.data(), width * 4);
    }

    TestFolder mFolder;
};

char letterFor(const Color4B& color) {
    if (color == Color4B::WHITE) return 'w';
    return color == red ? 'r' : color == green ? 'g' : color == blue ? 'b' : color == Color4B::BLACK ? '-' : '?';
}

// One letter for the colour of each place.
std::string letters(const Picture& picture, std::initializer_list<std::pair<int, int>> places) {
    std::string text;
    for (const auto& [x, y] : places) text += letterFor(picture.at(x, y));
    return text;
}

} // namespace

// The letters are the colours at 8, 24, 40 and 56 along the middle, and at 32 of the lowest and the uppermost row.
TEST(Background, placesAndScrollsItsImage) {
    const std::string large = "'bgImageId': 1, ", small = "'bgImageId': 2, ", twoScreens = "'horzScreenCount': 2, ";
    const struct {
        const char* name;
        std::string members;
        float cameraX;
        const char* colors;
    } cases[] = {
        {"in the middle", small + "'bgImagePlacement': 0, ", 32, "wbwwww"},
        {"stretched", small + "'bgImagePlacement': 1, ", 32, "bbbbbr"},
        {"stretched, while the view shakes", small + "'bgImagePlacement': 1, ", 40, "bbbbbr"},
        {"repeated", small + "'bgImagePlacement': 2, ", 32, "bbbbbr"},
        {"fixed on the screen", large + twoScreens, 96, "rrgggg"},
        {"half as fast", large + twoScreens + "'bgMoveSpeed': 50, ", 96, "ggrrrr"},
        {"with the scene", large + twoScreens + "'bgMoveSpeed': 100, ", 80, "grrgrr"},
    };
    for (const auto& [name, members, cameraX, colors] : cases) {
        DrawnScene drawn(members);
        drawn.scene->getCamera()->setPosition({cameraX, 24}, 0);
        EXPECT_EQ(letters(drawn.seen(), {{8, 23}, {24, 23}, {40, 23}, {56, 23}, {32, 0}, {32, 47}}), colors) << name;
    }
}

TEST(Background, movesByItselfAndNeverShowsAGap) {
    DrawnScene drawn("'bgImageId': 1, 'bgImageMoveSpeed': 16, 'bgImageMoveDirection': 90, ");
    const auto row = {std::pair(8, 24), {24, 24}, {40, 24}, {56, 24}};
    EXPECT_EQ(letters(drawn.seen(), row), "rrgg");
    EXPECT_EQ(letters(drawn.seen(1 / 60.0f), row), "grrg");
    EXPECT_EQ(letters(drawn.seen(1 / 60.0f), row), "ggrr");
    drawn.seen(1 / 60.0f);
    EXPECT_EQ(letters(drawn.seen(1 / 60.0f), row), "rrgg");
}

// The scene has one tile, red above blue, in its lower left quarter. A glow lies over the tile's upper half and the
// ground beside it.
TEST(SceneEffects, withoutStrengthMoveNoPixel) {
    const std::string tile = "'layer1': {'name': '', 'tile': {'1,1': {'tilesetId': 1, 'x': 0, 'y': 0}}}, ";
    const std::function<void(norv::Camera*)> views[] = {
        [](norv::Camera*) {},
        [](norv::Camera* camera) {
            camera->setPosition({40, 20}, 0);
        },
        [](norv::Camera* camera) { camera->getCameraRotationZ()->setValue(-30, 0); },
        [](norv::Camera* camera) {
            camera->getCommandScale()->setValue({0.6f, 1.7f}, 0);
        },
    };
    for (const auto& change : views) {
        DrawnScene drawn(tile + "'disableLimitCamera': true, 'bgColorR': 60, 'bgColorG': 90, 'bgColorB': 160, ");
        DrawNode* glow = DrawNode::create();
        glow->setBlendFunc(BlendFunc::ADDITIVE);
        glow->drawSolidRect({8, 24}, {40, 40}, {0.3f, 0.5f, 0.1f, 0.5f});
        drawn.layer(1)->addChild(glow);
        drawn.scene->getCamera()->setIgnoreCorrectionPos(true);
        change(drawn.scene->getCamera());
        const Picture plain = drawn.seen();
        EXPECT_NE(plain.pixels, std::vector<uint8_t>(plain.pixels.size(), 255)) << "the tile is seen";
        for (const int target :
             {norv::Scene::backgroundTarget, 1, norv::Scene::wholeSceneTarget, norv::Scene::wholePictureTarget}) {
            drawn.scene->setShader(target, Shader::ColorGray, 0, 0);
            drawn.scene->getCamera()->setPosition(drawn.scene->getCamera()->getPosition(), 0);
            EXPECT_EQ(drawn.seen().pixels, plain.pixels) << target;
        }
    }
}

// The transparent texels of the particle's picture are black.
TEST(SmoothParticles, haveNoDarkRim) {
    DrawnScene drawn("");
    const auto record = RefPtr(norv::data::AnimeParticleData::create(
        Parsed("{'emitVolume': 1, 'instantEmit': true, 'lifetime300': 300, 'duration300': 300, 'startSize': 40,"
               "'endSize': 40, 'startR': 255, 'startG': 255, 'startB': 255, 'startAlpha': 255, 'templateId': 1}")));
    norv::Particle* particle = norv::Particle::create(record, nullptr);
    particle->setPosition(32, 24);
    drawn.layer(1)->addChild(particle);
    particle->play();
    const Picture picture = drawn.seen();
    EXPECT_GE(*std::min_element(picture.pixels.begin(), picture.pixels.end()), 253);
}

// The tileset has blue cells below the red ones.
TEST(TilePictures, neverShowTheirNeighbourInTheTileset) {
    std::string tiles;
    for (int i = 0; i < 48; ++i) {
        tiles += (i ? ", '" : "'") + std::to_string(i % 8) + "," + std::to_string(i / 8) +
                 "': {'tilesetId': 1, 'x': 0, 'y': 0}";
    }
    DrawnScene drawn("'layer1': {'name': '', 'tile': {" + tiles + "}}, ", "'tileWidth': 8, 'tileHeight': 8, ");
    for (int angle = 1; angle < 360; angle += 6) {
        drawn.scene->getCamera()->getCameraRotationZ()->setValue(static_cast<float>(angle), 0);
        const Picture picture = drawn.seen();
        int wrong = 0;
        for (int i = 0; i < 64 * 48; ++i) wrong += picture.at(i % 64, i / 64).r != 255;
        EXPECT_EQ(wrong, 0) << angle;
    }
}

// The same tiles stand in the same arrangement near the beginning and far away.
TEST(TilePictures, areAsSteadyFarAwayOnALayerThatScrollsHalfAsFast) {
    std::string tiles;
    for (const int row : {1, 3, 4, 1501, 1503, 1504}) {
        tiles += (tiles.empty() ? "'1," : ", '1,") + std::to_string(row) + "': {'tilesetId': 1, 'x': 0, 'y': 0}";
    }
    DrawnScene drawn("'vertScreenCount': 1100, 'layerMoveSpeedY': [50], 'layer1': {'name': '', 'tile': {" + tiles +
                     "}}, ");
    const auto seenFrom = [&](float top) {
        drawn.scene->getCamera()->setPosition({32, 1100 * 48 - top - 24}, 0);
        return drawn.seen().pixels;
    };
    for (const float top : {33.0f, 35.0f, 37.0f, 39.0f, 42.0f}) {
        EXPECT_TRUE(seenFrom(top) == seenFrom(top + 48000)) << top;
    }
}

// Grey followed by brown is brown.
TEST(SceneEffects, workInTheOrderOfAdding) {
    for (const bool greyFirst : {true, false}) {
        DrawnScene drawn("'bgImageId': 1, ");
        for (const auto kind :
             {greyFirst ? Shader::ColorGray : Shader::ColorSepia, greyFirst ? Shader::ColorSepia : Shader::ColorGray}) {
            drawn.scene->setShader(norv::Scene::wholeSceneTarget, kind, 1, 0);
        }
        const Color4B color = drawn.seen().at(8, 8);
        EXPECT_EQ(color.r > color.b + 10, greyFirst) << int(color.r) << " " << int(color.g) << " " << int(color.b);
    }
}

// The scene has a layer with a red box, one with a green box, and a menu with a blue one.
TEST(SceneEffects, changeOnlyTheirTarget) {
    DrawnScene drawn("");
    const auto addBox = [](Node* parent, float x, const Color4B& color) {
        DrawNode* box = DrawNode::create();
        box->drawSolidRect({x, 0}, {x + 16, 48}, Color4F(color));
        parent->addChild(box);
    };
    addBox(drawn.layer(2), 0, red);
    addBox(drawn.layer(1), 16, green);
    addBox(drawn.scene->getMenuLayer(norv::Scene::hudLayerId), 32, blue);
    const auto row = {std::pair(8, 24), {24, 24}, {40, 24}, {56, 24}};
    EXPECT_EQ(letters(drawn.seen(), row), "rgbw");
    const struct {
        int target;
        const char* dark;
    } cases[] = {{2, "-gbw"},
                 {1, "r-bw"},
                 {norv::Scene::backgroundTarget, "rgb-"},
                 {norv::Scene::wholeSceneTarget, "--b-"},
                 {norv::Scene::wholePictureTarget, "----"}};
    for (const auto& [target, dark] : cases) {
        drawn.scene->setShader(target, Shader::ColorDark, 1, 0);
        EXPECT_EQ(letters(drawn.seen(), row), dark) << target;
        drawn.scene->createEffectChain(target)->removeShader(Shader::ColorDark, 0);
        EXPECT_EQ(letters(drawn.seen(), row), "rgbw") << target;
    }
}

TEST(SceneEffects, layImagesOverTheMiddleOfTheScreen) {
    const auto places = {std::pair(32, 28), {32, 20}, {32, 8}, {8, 24}};
    for (const int target : {norv::Scene::backgroundTarget, 1, norv::Scene::wholeSceneTarget}) {
        DrawnScene drawn("'horzScreenCount': 2, ");
        drawn.scene->getCamera()->setPosition({80, 24}, 0);
        norv::ScreenEffectTarget* node = drawn.scene->getEffectTarget(target);
        node->createSceneSprite(2, 255, 0);
        EXPECT_EQ(letters(drawn.seen(), places), "rbww") << target;
        node->createSceneSprite(2, 0, 1);
        EXPECT_EQ(letters(drawn.seen(0.5f), places), "??ww") << target;
        node->createSceneSprite(2, 255, 0);
        node->removeSceneSprite(0);
        EXPECT_EQ(letters(drawn.seen(), places), "wwww") << target;
    }
}

// --- characters that are seen through tiles and objects ---

namespace {

// An object that is a box of one colour. With `hiddenBy`, the box makes tiles or objects in front of it transparent.
class Box : public norv::Object {
public:
    static Box* add(SceneLayer* layer, Rect area, const Color4B& color, int hiddenBy = 0) {
        auto* box = new Box;
        autoreleaseIf(box->init(layer, 1, -1, {}, {1, 1}, 0, -1, -1, -1, -1), box);
        box->mHiddenBy = hiddenBy;
        box->mPicture = DrawNode::create();
        box->mPicture->drawSolidRect(area.origin, {area.getMaxX(), area.getMaxY()}, Color4F(color));
        box->addChild(box->mPicture);
        box->mHole = DrawNode::create();
        box->mHole->drawSolidRect(area.origin, {area.getMaxX(), area.getMaxY()}, {0, 0, 0, 0});
        box->mHole->setBlendFunc({0, 0x0302}); // ZERO, SRC_ALPHA
        layer->addNewObject(box);
        return box;
    }
    bool isTransparentMaskSilhouette(int kind) const override { return mHiddenBy & kind; }
    void drawTransparentMaskNode(Renderer* renderer, const Mat4& transform, int kind) override {
        if (mHiddenBy & kind) mHole->visit(renderer, transform, 0);
    }

private:
    int mHiddenBy = 0;
    RefPtr<DrawNode> mPicture, mHole;
};

} // namespace

TEST(HiddenCharacters, areSeenThroughTilesAndObjectsBeforeThem) {
    const std::string objects = "'objectList': [{'id': 1, 'group': 0, 'aroundCharacterViewSetting': {"
                                "'tileOn': true, 'objectOn': true}}], ";
    constexpr Rect low(0, 0, 32, 24), left(0, 0, 16, 48), all(0, 0, 64, 48);
    enum { byTiles = 1, byObjects = 2 };
    // The lower left corner; a place beside it, outside of the character; a place above it.
    const auto places = {std::pair(8, 8), {40, 8}, {8, 40}};
    {
        DrawnScene drawn("'layer1': {'name': '', 'tile': {'0,2': {'tilesetId': 1, 'x': 0, 'y': 0},"
                         "'2,2': {'tilesetId': 1, 'x': 0, 'y': 0}}}, ",
                         objects);
        Box::add(drawn.layer(2), low, green);
        EXPECT_EQ(letters(drawn.seen(), {{8, 4}, {40, 4}}), "bb") << "tiles hide it";
        Box::add(drawn.layer(2), low, green, byTiles);
        EXPECT_EQ(letters(drawn.seen(), {{8, 4}, {40, 4}}), "gb");
    }
    // Objects that are made earlier stand farther in front.
    DrawnScene drawn("", objects);
    Box::add(drawn.layer(1), all, Color4B::BLACK);
    Box* second = Box::add(drawn.layer(1), left, blue, byObjects);
    Box::add(drawn.layer(1), all, red);
    EXPECT_EQ(letters(drawn.seen(), places), "b-b") << "it shines only through what comes after it";
    Box::add(drawn.layer(2), low, green, byObjects);
    EXPECT_EQ(letters(drawn.seen(), places), "g-b") << "this one also through objects on a layer before its own";
    second->removeSelf(false, true, 0);
    EXPECT_EQ(letters(drawn.seen(), places), "g--");
}

// The character is red and stands on the left, half behind a blue tile.
TEST(HiddenCharacters, leaveTheirSilhouetteOnlyOnTilesThatHideThem) {
    const std::string picture =
        "'originType': 2, 'resourceInfoList': [{'id': 1, 'image': true, 'imageId': 1}],"
        "'motionList': " +
        listed({motion("'directionList': " +
                       listed({direction("'directionBit': 990, 'frameList': " + listed({frame(300)}))}))});
    for (const char* alpha : {"255", "128"}) {
        const std::string view =
            "'aroundCharacterViewSettingFlag': true, 'aroundCharacterViewSetting': {'tileOn': true,"
            "'viewType': 0, 'fillR': 255, 'fillG': 255, 'fillB': 255, 'fillA': " +
            std::string(alpha) + "}";
        DrawnScene drawn("'layer1': {'name': '', 'tile': {'0,2': {'tilesetId': 1, 'x': 0, 'y': 0}}}, ",
                         "'animationList': " + listed({picture}) + ", 'objectList': " + listed({object(view)}) + ", ");
        norv::Object* hero = norv::Object::createAt(drawn.layer(2), 1, {32, 48});
        drawn.layer(2)->addNewObject(hero);
        hero->setOverlapFlag(true, 1);
        const Picture seen = drawn.seen();
        EXPECT_EQ(letters(seen, {{24, 4}, {8, 30}}), "rr") << alpha;
        EXPECT_EQ(seen.at(8, 4).b, 255) << alpha;
        EXPECT_NEAR(seen.at(8, 4).r, std::stoi(alpha), 1);
    }
}

// Darkness takes half of the layer's colours, except where the light of a fan falls. The light fades from half its
// radius on.
TEST(SceneEffects, letLightsShineIntoTheDarkness) {
    const std::string lamp =
        "'hp': 1, 'maxHp': 1, 'appearCondition': 1, 'initialActionId': 1, 'actionList': [{'id': 1}],"
        "'viewportLightSettingFlag': true, 'viewportLightSettingList': [{'id': 1, 'radius': 20,"
        "'angleRange': 360, 'scaleX': 100, 'scaleY': 100, 'objectSwitch': false,"
        "'systemSwitchId': -1, 'coloring': true, 'a': 255, 'r': 255, 'g': 0, 'b': 0,"
        "'defocusCircumferenceFlag': true, 'defocusCircumference': 50}]";
    DrawnScene drawn("'scenePartList': [{'id': 1, 'partType': 0, 'objectId': 1, 'layerIndex': 0, 'visible': true,"
                     "'x': 32, 'y': 24, 'scalingX': 100, 'scalingY': 100}], ",
                     "'objectList': [{'id': 1, " + lamp + "}], ");
    drawn.layer(1)->createSceneSprite(1, 255, 0); // its left half is red, its right half green
    drawn.scene->setShader(1, Shader::ColorDarkLayer, 1, 0);
    const Picture picture = drawn.seen();
    EXPECT_EQ(picture.at(28, 24), red) << "near the light";
    EXPECT_NEAR(picture.at(17, 24).r, 128, 16) << "towards the rim";
    EXPECT_EQ(picture.at(4, 24), Color4B::BLACK);
    EXPECT_EQ(picture.at(36, 24), Color4B::BLACK) << "red light on something green";
}
