#include "action/Commands.h"
#include "data/ImageData.h"
#include "Lib/animation/Player.h"
#include "Lib/display/GuiManager.h"
#include "Lib/scene/Camera.h"
#include "Lib/scene/SceneShake.h"
#include "Lib/values/ValueTimers.h"
#include "render/DrawNode.h"
#include "render/Label.h"
#include "render/TextureCache.h"
#include "window/Window.h"

#include <gmock/gmock.h>
#include <set>

using namespace cocos2d;
using norv::Object;

namespace {

// A scene of two by two screens of 320 × 240. Font 1 is a usual one, font 2 has letters of all kinds, font 3 is a
// picture of digits. Object 1 has its natural size. Object 2 hasn't, so its texts are drawn as pictures.
class DrawnTexts {
public:
    DrawnTexts() {
        openWindow();
        setDefaultFontName("mplus-1m-regular"); // this font has the letters that font 1 lacks
        addDigits();
        auto* project = createProject(
            "'tileWidth': 16, 'tileHeight': 16, 'screenWidth': 320, 'screenHeight': 240, 'gameInformation': "
            "{'language': ['en_US']},"
            "'imageList': [{'id': 1, 'name': '', 'filename': 'digits.png'}],"
            "'fontList': [{'id': 1, 'fontName': 'arial', 'fontSize': 12, 'antialiasDisabled': true},"
            "{'id': 2, 'fontName': 'mplus-1m-regular', 'fontSize': 14},"
            "{'id': 3, 'imageFontFlag': true, 'imageId': 1, 'letterLayout': '01234\\n56789', 'hankakuWidth': 10}],"
            "'textList': " +
            listed({text(1, "One\\ntwo three", 1, 3), text(1, "\\\\S[20]Big\\\\S[-8]ger\\n\\\\C[#f80]or\\\\C[]ange"),
                    text(1, "犬と鳥 and 猫\\n長い文章。", 0, 2), text(2, "犬と鳥 and 猫\\n長い文章。", 0, 2),
                    text(3, "1\\\\S[24]23\\\\S[]x\\n4567", 1), text(1, "Donaudampfschifffahrt")}) +
            ", 'animationList': " +
            listed({boxAnimation(),
                    "'type': 2, 'particleList': " +
                        listed({"'emitVolume': 9, 'instantEmit': true, 'lifetime300': 300, 'duration300': 300,"
                                "'startSize': 9, 'endSize': 9, 'startR': 255, 'startAlpha': 255, 'middleR': 255,"
                                "'middleAlpha': 255"})}) +
            ", 'objectList': " +
            listed({object(), displayed(),
                    object("'additionalDisplayList': " +
                           listed({"'paramDisplayType': 1, 'scaleX': 100, 'scaleY': 100, 'adjustY': 20,"
                                   "'variableObjectId': -2, 'variableId': 2, 'paramGaugeColorB': 255,"
                                   "'paramGaugeColorA': 255"}))}) +
            ", 'sceneList': [{'id': 1, 'horzScreenCount': 2, 'vertScreenCount': 2, 'disableLimitArea': true,"
            "'bgColorR': 40, 'bgColorG': 60, 'bgColorB': 90, 'layer1': {'name': ''}, 'scenePartList': " +
            listed({placed(1, 50, 470), placed(1, 80, 470, "'scalingX': 200")}) +
            "}, {'id': 99999999, 'horzScreenCount': 1, 'vertScreenCount': 1, 'layer1': {'name': ''}, "
            "'scenePartList': " +
            listed({placed(1, 20, 100)}) + "}]");
        project->getImageData(1)->setTexWidth(40);
        project->getImageData(1)->setTexHeight(32);
        GameManager* game = GameManager::getInstance();
        game->setProjectData(project);
        game->setPlayData(norv::data::PlayData::create(project));
        scene = norv::Scene::create(project->getSceneData(1), 0, norv::Scene::createStarted);
        scene->start(nullptr, true);
        target = RenderTexture::create(320, 240);
        scene->update(0);
    }
    ~DrawnTexts() {
        scene->end(false);
        scene = nullptr;
        GameManager::purge();
    }

    // Shows nine windows with the text aligned in all ways, and others for the remaining settings of texts. They stand
    // on the screen, wherever the camera is.
    void showWindows(const Object* object, const std::string& members = "'priority': false") const {
        const auto show = [&](int x, int y, const std::string& fields) {
            run(object,
                command(26, "messageShow",
                        with(with(fields, members), "'textFlag': true, 'positionType': 2, 'durationUnlimited': true,"
                                                    "'colorR': 255, 'colorG': 255, 'colorB': 255, 'colorA': 255,"
                                                    "'windowWidth': 78, 'windowHeight': 44, 'topBottomMargin': 4,"
                                                    "'leftRightMargin': 6, 'adjustX': " +
                                                        std::to_string(x) + ", 'adjustY': " + std::to_string(y))));
        };
        for (int i = 0; i < 9; ++i) {
            show(42 + i % 3 * 82, 25 + i / 3 * 48,
                 "'textId': 1, 'horzAlign': " + std::to_string(i % 3) + ", 'vertAlign': " + std::to_string(i / 3));
        }
        const std::string white = "'templateId': 2, 'colorR': 20, 'colorG': 40, 'colorB': 0, ";
        show(284, 25, "'textId': 2, 'templateId': 1, 'windowWidth': 68");
        show(284, 73, "'textId': 6, 'windowWidth': 68, 'windowTransparency': 50, 'colorA': 128");
        show(284, 121, "'textId': 5, 'windowWidth': 68, 'windowType': -1");
        show(62, 180, white + "'textId': 3, 'windowWidth': 118, 'windowHeight': 50");
        show(184, 180, white + "'textId': 4, 'windowWidth': 118, 'windowHeight': 50");
        show(282, 180,
             "'windowType': 1, 'imageId': 1, 'windowTransparency': 60, 'textFlag': false, 'fontId': 3,"
             "'variableObjectId': -2, 'variableId': 2, 'withoutDecimalPlaces': true, 'windowWidth': 60");
    }
    Object* at(int place) const { return scene->getObjectInstance(-1, place, norv::Scene::allLayers); }
    Picture seen() const {
        scene->getCamera()->update(0);
        GuiManager::getInstance()->update(0);
        Renderer* renderer = Director::getInstance()->getRenderer();
        GameManager::visitScene(renderer, scene, target);
        renderer->render();
        return readTarget(target);
    }

    RefPtr<norv::Scene> scene;
    RefPtr<RenderTexture> target;

private:
    // Object 3 shows a text, two numbers and two gauges.
    static std::string displayed() {
        const std::string colors = "'textColorR': 255, 'textColorG': 200, 'textColorA': 255, 'paramTextColorB': 255,"
                                   "'paramTextColorA': 160, 'paramTextFontId': 1, 'paramGaugeColorR': 255,"
                                   "'paramGaugeColorA': 255, 'paramGaugeBgColorA': 128, 'scaleX': 100, 'scaleY': 100,"
                                   "'variableObjectId': -2, 'variableId': 2";
        return object("'hp': 30, 'maxHp': 80, 'additionalDisplayList': " +
                      listed({with("'showText': true, 'textId': 1, 'adjustY': -76", colors),
                              with("'adjustX': -40, 'adjustY': -30, 'rotation': 90", colors),
                              with("'adjustX': 40, 'adjustY': -30, 'scaleX': 200, 'scaleY': 300", colors),
                              with("'paramDisplayType': 1, 'adjustY': 12, 'scaleX': 300, 'variableMaxEnabled': true,"
                                   "'variableMaxObjectId': -2, 'variableMaxVariableId': 3",
                                   colors),
                              with("'paramDisplayType': 1, 'adjustY': 30, 'rotation': -15, 'scaleX': 200", colors)}));
    }
    static std::string text(int font, const char* words, int letterSpacing = 0, int lineSpacing = 0) {
        return "'fontId': " + std::to_string(font) + ", 'letterSpacing': " + std::to_string(letterSpacing) +
               ", 'lineSpacing': " + std::to_string(lineSpacing) + ", 'text': {'en_US': '" + words + "'}";
    }
    // The digits have cells of 8 × 16. Each cell has its own colour and an empty column at its right.
    static void addDigits() {
        std::vector<Color4B> texels;
        for (int y = 0; y < 32; ++y) {
            for (int x = 0; x < 40; ++x) {
                texels.emplace_back(x / 8 * 60, y < 16 ? 255 : 100, y % 16 * 12, x % 8 < 7 ? 255 : 0);
            }
        }
        const auto image = RefPtr<Image>::adopt(new Image);
        image->initWithRawData(reinterpret_cast<const uint8_t*>(texels.data()), 40, 32);
        Director::getInstance()->getTextureCache()->addImage(image, "digits.png");
    }
};

} // namespace

TEST(DrawnTexts, lookLikeTheirPictureInEachWayOfClipping) {
    for (const int object : {1, 2}) {
        DrawnTexts drawn;
        drawn.showWindows(drawn.at(object));
        EXPECT_TRUE(drawn.seen().looksLike("texts.png")) << "object " << object;
        drawn.scene->getCamera()->setPosition({333, 222}, 0);
        const Picture still = drawn.seen();
        EXPECT_TRUE(still.looksLike("texts.png")) << "object " << object << ", elsewhere in the scene";
        drawn.scene->getShake()->setMoveXY({3, 2});
        const Picture shaken = drawn.seen();
        int changed = 0;
        for (int y = 90; y < 238; ++y) { // farther down, an enlarged image has texels that end within a pixel
            for (int x = 0; x < 317; ++x) changed += shaken.at(x + 3, y + 2) != still.at(x, y);
        }
        EXPECT_EQ(changed, 0) << "object " << object << ", shaken";
    }
}

TEST(DrawnTexts, ofMenusStandOnTheScreenWhateverTheyAreDrawnOver) {
    for (const char* place : {"'priority': false", "'priority': true, 'priorityType': 0",
                              "'priority': true, 'priorityType': 1", "'priority': true, 'priorityType': 2"}) {
        DrawnTexts drawn;
        norv::SceneLayer* menu = drawn.scene->showMenuLayer(1);
        drawn.scene->getCamera()->setPosition({333, 222}, 0);
        drawn.showWindows(static_cast<Object*>(menu->getObjectList()->getObjectAtIndex(0)), place);
        EXPECT_TRUE(drawn.seen().looksLike("texts.png")) << place;
    }
}

TEST(DrawnTexts, fadeTogetherWithTheirMenu) {
    DrawnTexts drawn;
    const Picture empty = drawn.seen();
    norv::SceneLayer* menu = drawn.scene->showMenuLayer(1);
    auto* object = static_cast<Object*>(menu->getObjectList()->getObjectAtIndex(0));
    const std::string here = "'positionType': 0, 'durationUnlimited': true, 'adjustY': 20, 'adjustX': ";
    for (const char* place : {"'priority': false", "'priority': true, 'priorityType': 2"}) {
        drawn.showWindows(object, place);
        run(object, command(30, "imageShow", "'imageId': 1, 'defaultSize': true, " + here + "90, " + place));
    }
    run(object, command(41, "particleShow", "'particleId': 2, " + here + "130"));
    drawn.scene->update(0);
    const Picture whole = drawn.seen();
    menu->setFade(128, 0);
    drawn.scene->update(0);
    const Picture half = drawn.seen();
    menu->setFade(0, 0);
    drawn.scene->update(0);
    EXPECT_EQ(drawn.seen().pixels, empty.pixels);
    int solid = 0;
    for (int i = 0; i < 320 * 240; ++i) {
        const int x = i % 320, y = i / 320;
        solid += whole.at(x, y) != empty.at(x, y) && half.at(x, y) == whole.at(x, y);
    }
    EXPECT_EQ(solid, 0);
}

TEST(DrawnTexts, staySharpInAViewThatIsZoomed) {
    DrawnTexts drawn;
    drawn.scene->getCamera()->getCommandScale()->setValue({0.5f, 0.5f}, 0);
    run(drawn.at(1), command(26, "messageShow",
                             "'textFlag': true, 'textId': 1, 'positionType': 0, 'durationUnlimited': true,"
                             "'colorR': 255, 'colorG': 255, 'colorB': 255, 'colorA': 255, 'templateId': 1,"
                             "'windowWidth': 61, 'windowHeight': 40, 'adjustY': -40"));
    drawn.scene->getCamera()->setPosition({80, 60}, 0);
    const Picture picture = drawn.seen();
    std::set<int> reds;
    for (int i = 0; i < 320 * 240; ++i) reds.insert(picture.at(i % 320, i / 320).r);
    EXPECT_THAT(reds, testing::ElementsAre(0, 40, 255)) << "window, ground and letters";
}

// Collects the distances, in columns, in 47 pictures. Each must always be the same.
TEST(DrawnTexts, keepTheirDistanceToARunningCharacterThatKeepsItsPlaceOnTheScreen) {
    for (const float speed : {1.5f, 2.37f, 3.3f, 4.3f, 5.9f, 6.3f}) {
        DrawnTexts drawn;
        Object* object = Object::createAt(drawn.scene->getSceneLayer(1), 3, {170, 300});
        drawn.scene->getSceneLayer(1)->addNewObject(object);
        DrawNode* figure = DrawNode::create();
        figure->drawSolidRect({0, 0}, {8, 16}, {0, 1, 0, 1});
        object->getPlayer()->addChild(figure);
        run(object, command(26, "messageShow",
                            "'fontId': 1, 'durationUnlimited': true, 'templateId': 2,"
                            "'adjustY': -30, 'windowWidth': 20, 'windowHeight': 10"));
        drawn.scene->getCamera()->setTargetObject(object, true);
        std::set<int> toWindow, toGauge, toScreen;
        for (int i = 0; i < 48; ++i) {
            object->addPosition({speed, 0});
            drawn.scene->update(1 / 60.0f);
            const Picture picture = drawn.seen();
            if (i == 0) continue; // the first picture shows the window's beginning
            const auto findColumn = [&](const Color4B& color) {
                int place = 0;
                while (place < 320 * 240 && picture.at(place / 240, place % 240) != color) ++place;
                return place / 240;
            };
            const int column = findColumn({0, 255, 0, 255});
            toWindow.insert(findColumn(Color4B::WHITE) - column);
            toGauge.insert(findColumn({0, 0, 255, 255}) - column);
            if (i > 20) toScreen.insert(column);
        }
        EXPECT_THAT(toWindow, testing::SizeIs(1)) << speed;
        EXPECT_THAT(toGauge, testing::SizeIs(1)) << speed;
        EXPECT_THAT(toScreen, testing::SizeIs(1)) << speed;
    }
}

TEST(DrawnTexts, standBesideObjectsAndScroll) {
    DrawnTexts drawn;
    drawn.scene->getCamera()->setPosition({160, 120}, 0);
    Object* object = Object::createAt(drawn.scene->getSceneLayer(1), 2, {70, 360});
    drawn.scene->getSceneLayer(1)->addNewObject(object);
    drawn.scene->update(0);
    for (const char* up : {"true", "false"}) {
        run(object, command(27, "scrollMessageShow",
                            std::string("'textId': 4, 'colorR': 255, 'colorA': 255, 'backgroundWidth': 120,"
                                        "'backgroundHeight': 50, 'backgroundTransparency': 30, 'adjustX': 150,"
                                        "'horzAlign': 1, 'scrollSpeed': 30, 'scrollUp': ") +
                                up + ", 'adjustY': " + (*up == 't' ? "-40" : "40")));
    }
    drawn.seen();
    EXPECT_TRUE(drawn.seen().looksLike("displays.png"));
}
