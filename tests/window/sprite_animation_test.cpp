#include "animation/Animations.h"
#include "data/AnimationOnlyData.h"
#include "external/spriteanimation/ResourceManager.h"
#include "external/spriteanimation/SSPlayerControl.h"
#include "Lib/effects/Shader.h"
#include "PlayedGame.h"
#include "render/Sprite.h"
#include "spriteanimation/SpriteFile.h"
#include "window/Window.h"

#include <gtest/gtest.h>

using namespace cocos2d;

namespace {

// Cells of 2 × 2 texels: 0 has red and green above blue and white, 1 is red, 2 green, 3 (204, 102, 51), and 4 is cell 0
// with its pivot in the lower right corner.
constexpr char cells[] = R"("maps": [{"image": "cells.png", "size": [4, 4]}],
    "cells": [{"map": 0, "rect": [0, 0, 2, 2]}, {"map": 0, "rect": [2, 0, 2, 2]}, {"map": 0, "rect": [0, 2, 2, 2]},
              {"map": 0, "rect": [2, 2, 2, 2]}, {"map": 0, "rect": [0, 0, 2, 2], "pivot": [0.5, -0.5]}], )";

void writeCells(const TestFolder& folder) {
    constexpr uint8_t r[] = {255, 0, 0, 255}, g[] = {0, 255, 0, 255}, b[] = {0, 0, 255, 255},
                      w[] = {255, 255, 255, 255}, m[] = {204, 102, 51, 255};
    std::vector<uint8_t> texels;
    for (const uint8_t* texel : {r, g, r, r, b, w, r, r, g, g, m, m, g, g, m, m})
        texels.insert(texels.end(), texel, texel + 4);
    stbi_write_png((folder.path / "cells.png").c_str(), 4, 4, 4, texels.data(), 4 * 4);
}

char letterOf(Color4B color) {
    return color == Color4B::WHITE ? 'w' : color.r > 128 ? 'r' : color.g > 128 ? 'g' : color.b > 128 ? 'b' : '-';
}

bool isNear(Color4B a, Color4B b, int tolerance = 1) {
    return std::abs(a.r - b.r) <= tolerance && std::abs(a.g - b.g) <= tolerance && std::abs(a.b - b.b) <= tolerance;
}

// Shows the animations of a pack with their root in the middle of the window.
class SpriteAnimationPicture : public testing::Test {
protected:
    void SetUp() override {
        openWindow();
        writeCells(mFolder);
    }
    void TearDown() override { ss::ResourceManager::purge(); }

    void load(const std::string& packs, const std::string& others = "") {
        const std::string file =
            mFolder.write("a.ssbp", makeSpriteFile("{" + std::string(cells) + others + "'packs': [" + packs + "]}"));
        ASSERT_EQ(ss::ResourceManager::getInstance()->addData(file), "a");
    }
    // A pack with one part below the root. It has an animation of one frame for each text.
    static std::string onePart(const std::vector<std::string>& values, const std::string& part = "") {
        std::string animations;
        for (size_t i = 0; i < values.size(); ++i) {
            animations += (i ? ", " : "") + ("{'name': '" + std::to_string(i)) +
                          "', 'parts': {'a': {'scale x': 10, 'scale y': 10, " + values[i] + "}}}";
        }
        return "{'name': 'p', 'parts': [{'name': 'root'}, {'name': 'a'" + part + "}], 'animations': [" + animations +
               "]}";
    }

    ss::Player& play(const std::string& key) {
        mControl = RefPtr<ss::SSPlayerControl>::adopt(new ss::SSPlayerControl);
        mControl->setRootPosition({windowWidth / 2, windowHeight / 2});
        EXPECT_TRUE(mControl->getPlayer()->setData("a"));
        EXPECT_TRUE(mControl->getPlayer()->play(key)) << key;
        mControl->getPlayer()->setPaused(true);
        return *mControl->getPlayer();
    }
    Picture show(int frame = 0) {
        mControl->getPlayer()->setFrame(frame);
        mControl->getPlayer()->update(0);
        return drawn(mControl);
    }
    // The colours at points relative to the root.
    std::string look(int frame, std::initializer_list<std::pair<int, int>> points) {
        const Picture picture = show(frame);
        std::string letters;
        for (const auto& [x, y] : points) letters += letterOf(picture.at(windowWidth / 2 + x, windowHeight / 2 + y));
        return letters;
    }

    TestFolder mFolder;
    RefPtr<ss::SSPlayerControl> mControl;
};

} // namespace

TEST_F(SpriteAnimationPicture, partsAreTurnedFlippedSizedAndPivoted) {
    const struct {
        const char* values;
        int x, y; // place of the part's middle
        const char* quarters;
    } cases[] = {
        {"'cell': 0", 0, 0, "rgbw"},
        {"'cell': 0, 'x': 8, 'y': -6", 8, -6, "rgbw"},
        {"'cell': 0, 'rotation': 90", 0, 0, "gwrb"},
        {"'cell': 0, 'rotation y': 180", 0, 0, "grwb"},
        {"'cell': 0, 'flip': 'x'", 0, 0, "grwb"},
        {"'cell': 0, 'flip': 'y'", 0, 0, "bwrg"},
        {"'cell': 0, 'texture rotation': 90", 0, 0, "gwrb"},
        {"'cell': 0, 'texture scale u': -1", 0, 0, "grwb"},
        {"'cell': 0, 'shift u': 0.5", 0, 0, "rrrr"},
        {"'cell': 0, 'pivot x': 0.5", -10, 0, "rgbw"},
        {"'cell': 4", -10, 10, "rgbw"},
        {"'cell': 4, 'flip': 'x'", 10, 10, "grwb"},
        {"'cell': 0, 'scale x': 5, 'width': 4, 'scale y': 2, 'local scale y': 5", 0, 0, "rgbw"},
        {"'cell': 0, 'hidden': true", 0, 0, "----"},
        {"'x': 0", 0, 0, "----"},
    };
    std::vector<std::string> values;
    for (const auto& row : cases) values.push_back(row.values);
    load(onePart(values));
    for (size_t i = 0; i < std::size(cases); ++i) {
        const auto& [description, x, y, expected] = cases[i];
        play("p/" + std::to_string(i));
        EXPECT_EQ(look(0, {{x - 5, y + 5}, {x + 5, y + 5}, {x - 5, y - 5}, {x + 5, y - 5}}), expected) << description;
    }
}

TEST_F(SpriteAnimationPicture, partsHangOnTheirParentsAndAreDrawnInTheOrderOfTheFrame) {
    load(
        "{'name': 'p', 'parts': [{'name': 'root'}, {'name': 'arm'}, {'name': 'hand', 'parent': 'arm'}], 'animations': ["
        "{'name': 'wave', 'frames': 2, 'order': ['hand', 'root', 'arm'], 'parts': {"
        "'arm': {'cell': 1, 'rotation': [0, 90], 'scale x': 5, 'scale y': 5, 'local scale y': 0.2},"
        "'hand': {'cell': 2, 'x': 2}}}]}");
    play("p/wave");
    EXPECT_EQ(look(0, {{3, 0}, {7, 0}, {12, 0}, {12, 3}, {0, 3}}), "rggg-");
    EXPECT_EQ(look(1, {{0, 3}, {0, 7}, {0, 12}, {-3, 12}, {3, 0}}), "rggg-");
}

// A part of (0.8, 0.4, 0.2) with opacity 0.6 is drawn over (0.2, 0.4, 0.8), and a sprite of the game after each.
TEST_F(SpriteAnimationPicture, blendsInEightWaysAndLeavesNothingBehind) {
    const struct {
        const char* name;
        Color4B expected;
    } cases[] = {
        {"mix", {143, 102, 112, 255}},       {"multiply", {41, 41, 41, 255}},        {"add", {173, 163, 235, 255}},
        {"subtract", {0, 41, 173, 255}},     {"alpha multiply", {61, 82, 122, 255}}, {"screen", {214, 163, 214, 255}},
        {"exclusion", {173, 122, 173, 255}}, {"invert", {163, 61, 10, 255}},
    };
    const RefPtr<Texture2D> blue = plainTexture({51, 102, 204, 255}), halfRed = plainTexture({255, 0, 0, 153});
    const RefPtr<Sprite> ground = Sprite::createWithTexture(blue), later = Sprite::createWithTexture(halfRed);
    ground->setPosition(32, 24);
    ground->setScale(64);
    later->setPosition(10, 24);
    later->setScale(10);
    std::string packs;
    for (const auto& [name, expected] : cases) {
        packs += std::string(packs.empty() ? "" : ", ") + "{'name': '" + name +
                 "', 'parts': [{'name': 'root'}, {'name': 'a', 'blend': '" + name +
                 "'}], 'animations': [{'name': 'a', 'parts': {'a': {'cell': 3, 'scale x': 10, 'scale y': 10, "
                 "'opacity': 153}}}]}";
    }
    load(packs);
    for (const auto& [name, expected] : cases) {
        play(name + std::string("/a"));
        const Picture picture = drawn([&](Renderer* renderer) {
            for (Node* node : {static_cast<Node*>(ground), static_cast<Node*>(mControl), static_cast<Node*>(later)})
                node->visit(renderer, Mat4::IDENTITY, 0);
        });
        const Color4B color = picture.at(32, 24), after = picture.at(10, 24);
        EXPECT_TRUE(isNear(color, expected)) << name << ": " << +color.r << " " << +color.g << " " << +color.b;

        const RefPtr<RenderTexture> target = RenderTexture::create(windowWidth, windowHeight);
        target->getSprite()->setAnchorPoint({0, 0});
        const Picture shown = drawn([&](Renderer* renderer) {
            target->beginWithClear(0, 0, 0, 0);
            for (Node* node : {static_cast<Node*>(ground), static_cast<Node*>(mControl)})
                node->visit(renderer, Mat4::IDENTITY, 0);
            target->end();
            later->visit(renderer, Mat4::translation(22, 0), 0);
            target->visit(renderer, Mat4::IDENTITY, 0);
        });
        EXPECT_EQ(shown.at(32, 24), color) << name << " in a target that hides what lies behind it";
        EXPECT_TRUE(isNear(after, {173, 41, 82, 255})) << "after " << name << ": " << +after.r << " " << +after.g;
    }
}

// The part's cell is (0.8, 0.4, 0.2).
TEST_F(SpriteAnimationPicture, colorsPartsWholeAndByCorners) {
    const std::string same = "[0, 255, 0, 102], ";
    const auto each = [&](const char* blend) {
        return std::string("'cell': 3, 'colors': {'blend': '") + blend + "', 'each': [" + same + same + same +
               "[0, 255, 0, 102]]}";
    };
    const struct {
        std::string values;
        Color4B expected;
    } cases[] = {
        {"'cell': 3, 'colors': {'blend': 'mix', 'all': [0.4, 0, 255, 0, 9]}", {122, 163, 31, 255}},
        {each("mix"), {122, 163, 31, 255}},
        {each("mix") + ", 'opacity': 102", {49, 65, 12, 255}}, // on a black background
        {each("multiply"), {0, 41, 0, 255}},
        {each("add"), {82, 102, 20, 255}},
        {each("subtract"), {82, 0, 20, 255}},
        {"'cell': 3, 'colors': {'blend': 'multiply', 'all': [1, 255, 255, 255, 51]}", {41, 20, 10, 255}},
    };
    std::vector<std::string> values;
    for (const auto& row : cases) values.push_back(row.values);
    values.push_back(
        "'cell': 3, 'colors': {'blend': 'mix', 'each': [[255, 0, 0, 255], [0, 255, 0, 255], [0, 0, 255, 255],"
        "[255, 255, 255, 255]]}");
    load(onePart(values));
    for (size_t i = 0; i < std::size(cases); ++i) {
        play("p/" + std::to_string(i));
        const Color4B color = show().at(32, 24);
        EXPECT_TRUE(isNear(color, cases[i].expected))
            << cases[i].values << ": " << +color.r << " " << +color.g << " " << +color.b;
    }
    play("p/" + std::to_string(std::size(cases)));
    EXPECT_EQ(look(0, {{-9, 9}, {9, 9}, {-9, -9}}), "rgb");
    EXPECT_TRUE(isNear(show().at(32, 24), {127, 127, 127, 255}, 10)); // not the average of two opposite corners
}

TEST_F(SpriteAnimationPicture, bendsPartsByTheirCornersAndMeshesByTheirPoints) {
    load(onePart({"'cell': 1, 'corners': [[1, 0], [0, 0], [0, 0], [0, 0]]"}) +
         ", {'name': 'm', 'parts': [{'name': 'root'}, {'name': 'a', 'type': 'mesh'}], 'animations': [{'name': 'a',"
         "'meshes': {'a': {'texture': [[0, 0], [0.5, 0], [0, 0.5]], 'triangles': [[0, 1, 2]]}},"
         "'parts': {'a': {'cell': 0, 'scale x': 10, 'scale y': 10, 'points': [[-1, 1, 0], [1, 1, 0], [-1, -1, 0]]}}}, "
         "{'name': 'none', 'meshes': {'a': {'texture': [[0, 0], [0.5, 0], [0, 0.5]], 'triangles': [[0, 1, 2]]}},"
         "'parts': {'a': {'cell': 0}}}]}");
    play("p/0");
    EXPECT_EQ(look(0, {{-8, 5}, {2, 5}, {-6, -7}}), "-rr");
    play("m/a");
    EXPECT_EQ(look(0, {{-5, 5}, {3, 7}, {-7, -4}, {5, -5}}), "rgb-");
    play("m/none");
    EXPECT_EQ(look(0, {{0, 0}, {-1, 1}}), "--");
}

// The parts are squares side by side. The first mask lies over the left half of the picture, the second over its
// middle.
TEST_F(SpriteAnimationPicture, masksCutPartsThatAreDrawnBeforeThem) {
    const auto pack = [](const char* name, const char* maskMembers, const char* order) {
        const std::string wide = "'scale y': 10, 'scale x': ";
        return std::string("{'name': '") + name + "', 'parts': [{'name': 'root'}, {'name': 'cut', 'masked': true}, " +
               "{'name': 'whole'}, {'name': 'left', 'type': 'mask'" + maskMembers +
               "}, {'name': 'middle', 'type': 'mask'" + maskMembers +
               "}], 'animations': [{'name': 'a', 'order': " + order + ", 'parts': {" + "'cut': {'cell': 1, " + wide +
               "20}, 'whole': {'cell': 2, 'y': -10, 'scale y': 2, 'scale x': 20}," + "'left': {'cell': 1, 'x': -10, " +
               wide + "10}, 'middle': {'cell': 1, " + wide + "10}}}]}";
    };
    load(pack("one", "", "['root', 'cut', 'whole', 'left', 'middle']") + ", " +
         pack("count", ", 'masked': true", "['root', 'cut', 'whole', 'left', 'middle']") + ", " +
         pack("late", "", "['root', 'left', 'cut', 'whole', 'middle']"));
    const std::initializer_list<std::pair<int, int>> points = {{-15, 0}, {-5, 0}, {5, 0}, {15, 0}, {-5, -10}};
    const struct {
        const char* pack;
        const char* expected;
    } cases[] = {{"one", "---rg"}, {"count", "-r-rg"}, {"late", "r--rg"}};
    const RefPtr<Sprite> later = Sprite::createWithTexture(plainTexture({0, 0, 255, 255}));
    later->setPosition(32 - 15, 24);
    later->setScale(4);
    for (const auto& [name, expected] : cases) {
        play(name + std::string("/a"));
        EXPECT_EQ(look(0, points), expected) << name;

        // Draws the same into a target, followed by a sprite in the masked place.
        const RefPtr<RenderTexture> target = RenderTexture::create(windowWidth, windowHeight);
        drawn([&](Renderer* renderer) {
            target->beginWithClear(0, 0, 0, 0);
            mControl->visit(renderer, Mat4::IDENTITY, 0);
            later->visit(renderer, Mat4::IDENTITY, 0);
            target->end();
        });
        const Picture picture = readTarget(target);
        std::string letters;
        for (const auto& [x, y] : points) letters += letterOf(picture.at(32 + x, 24 + y));
        EXPECT_EQ(letters, "b" + std::string(expected + 1)) << name;
    }
}

// The inner animation shows a part that moves up by two texels a frame.
TEST_F(SpriteAnimationPicture, innerAnimationsStandInTheirPartAndKeepTheirOwnTime) {
    const auto outer = [](const char* name, const char* instance) {
        return std::string("{'name': '") + name +
               "', 'frames': 12, 'parts': {'a': {'x': 10, 'rotation': 90, 'instance': " + instance + "}}}";
    };
    load("{'name': 'dot', 'parts': [{'name': 'root'}, {'name': 'dot'}], 'animations': [{'name': 'up',"
         "'frames': 4, 'parts': {'dot': {'cell': 1, 'y': {'0': 0, '3': 6}}}}]},"
         "{'name': 'p', 'parts': [{'name': 'root'}, {'name': 'a', 'instance': 'dot/up'}], 'animations': [" +
         outer("once", "[2, 0, 3, 1, 1, 0]") + "," + outer("again", "[0, 0, 3, 1, 1, 1]") + "," +
         outer("back", "[0, 0, 3, 1, 1, 2]") + "," + outer("there and back", "[0, 0, 3, 1, 1, 4]") + "," +
         outer("slow", "[0, 1, 2, 1, 0.5, 1]") + "," + outer("seven tenths", "[0, 0, 3, 1, 0.7, 1]") + "," +
         outer("own time", "[0, 0, 3, 1, 1, 9]") + "]}," +
         "{'name': 'ring', 'parts': [{'name': 'root'}, {'name': 'a', 'instance': 'ring/a'}], 'animations': ["
         "{'name': 'a', 'parts': {'a': {'cell': 1}}}]}");
    // The inner frame that is seen in each outer frame. The part is turned, so that "up" is to the left.
    const auto frames = [this](int count) {
        std::string shown;
        for (int i = 0; i < count; ++i) {
            const std::string letters = look(i, {{10, 0}, {8, 0}, {6, 0}, {4, 0}});
            shown += letters == "----" ? '-' : static_cast<char>('0' + letters.find('r'));
        }
        return shown;
    };
    const struct {
        const char* name;
        const char* expected;
    } cases[] = {{"once", "--0123333333"},           {"again", "012301230123"}, {"back", "321000000000"},
                 {"there and back", "012332100000"}, {"slow", "112211221122"},  {"seven tenths", "001223001233"}};
    for (const auto& [name, expected] : cases) {
        play(std::string("p/") + name);
        EXPECT_EQ(frames(12), expected) << name;
    }
    ss::Player& player = play("p/own time");
    for (const char expected : {'1', '2', '3', '0'}) {
        player.update(1 / 30.0f);
        EXPECT_EQ(frames(1)[0], expected);
    }
    play("ring/a"); // an animation that would show itself becomes a plain part
    EXPECT_EQ(look(0, {{0, 0}}), "r");

    // The node is drawn at its present place, not at that of the last update.
    play("p/again");
    mControl->setPosition(-20, 5);
    EXPECT_EQ(letterOf(drawn(mControl).at(32 + 10 - 20, 24 + 5)), 'r');
}

// A particle rises by three texels a frame for six frames, and a new one comes every four frames. Particles of the
// second effect leave another particle behind, which stays in its place.
TEST_F(SpriteAnimationPicture, effectsComeFromTheTimeAlone) {
    const std::string rising = "['basic', 0, 8, 1, 4, 9, 3, 3, 6, 6, 0, 0]";
    load("{'name': 'p', 'parts': [{'name': 'root'}, {'name': 'a', 'effect': 'up'}, {'name': 'b', 'effect': 'trail'}],"
         "'animations': [{'name': 'a', 'frames': 20, 'parts': {'a': {'x': -20, 'effect': [2, 0, 1, 0]},"
         "'b': {'x': 20, 'effect': [0, 0, 1, 0]}}}]}",
         "'effects': [{'name': 'up', 'nodes': [{}, {'parent': 0, 'emitter': true, 'cell': 1, 'elements': [" + rising +
             "]}]}, {'name': 'trail', 'nodes': [{}, {'parent': 0, 'emitter': true, 'cell': 1, 'elements': [" + rising +
             "]}, {'parent': 1}, {'parent': 2, 'emitter': true, 'cell': 2, 'elements': ["
             "['basic', 1, 1, 1, 2, 9, 0, 0, 20, 20, 0, 0], ['delay', 1]]}]}], ");
    play("p/a");
    const auto column = [this](int frame, int x) {
        return look(frame, {{x, 0}, {x, 3}, {x, 6}, {x, 9}, {x, 12}, {x, 15}});
    };
    const std::string late = column(9, -20);
    EXPECT_EQ(column(1, -20), "------"); // before the effect's key frame
    EXPECT_EQ(column(2, -20), "r-----");
    EXPECT_EQ(column(5, -20), "---r--");
    EXPECT_EQ(column(6, -20), "r---r-");
    EXPECT_EQ(column(9, -20), late);
    EXPECT_EQ(column(3, 20), "-g-r--"); // the green particle was born on the red one
}

// An object's filters first draw the animation into textures of their own, which need masks of their own.
TEST_F(AnimationTest, spriteAnimationsStandTheSameBehindFilters) {
    openWindow();
    const TestFolder folder;
    writeCells(folder);
    useProject("'animationOnlyList': [{'id': 1, 'filename': 'a.sspj', 'animationInfoList': ["
               "{'name': 'a', 'imageWidth': 20, 'imageHeight': 10, 'originX': 3, 'originY': 2}]}]");
    const std::string file = folder.write(
        "a.ssbp",
        makeSpriteFile("{" + std::string(cells) +
                       "'packs': [{'name': 'p', 'parts': [{'name': 'root'}, {'name': 'cut', 'masked': true},"
                       "{'name': 'mask', 'type': 'mask'}, {'name': 'arm'}], 'animations': [{'name': 'a', 'parts': {"
                       "'arm': {'cell': 2, 'x': 20, 'scale x': 4, 'scale y': 4}, 'cut': {'cell': 0, 'scale x': 4, "
                       "'scale y': 4}, 'mask': {'cell': 1, 'x': 4, 'scale y': 9}}}]}]}"));
    GameManager::getInstance()->getProjectData()->getAnimationOnlyData(1)->setBinFilename(__String::create(file));
    const auto show = [&](bool isFiltered) {
        const RefPtr<norv::Player> player =
            playing("'animationName': 'a', 'imageWidth': 20, 'imageHeight': 10", "",
                    "'originType': 1, 'resourceInfoList': [{'id': 1, 'image': false, 'imageId': 1}]");
        player->setPosition(30, 20);
        if (isFiltered) {
            player->setShader(norv::Shader::ColorNega, 1, 0);
            player->setShader(norv::Shader::ColorDark, 0.001f, 0);
        }
        return drawn(player);
    };
    const Picture plain = show(false), negative = show(true);
    std::string letters, negatives;
    for (const auto& [x, y] :
         // The last place lies beyond the picture.
         {std::pair(31, 20), {34, 20}, {36, 20}, {31, 16}, {28, 20}, {53, 18}}) {
        letters += letterOf(plain.at(x, y));
        negatives += letterOf(negative.at(x, y));
    }
    EXPECT_EQ(letters, "rg-b-g");
    EXPECT_EQ(negatives, "gr-r-r");
    ss::ResourceManager::purge();
}
