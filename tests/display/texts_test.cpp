#include "data/FontData.h"
#include "data/ImageData.h"
#include "data/Parsed.h"
#include "files/FileUtils.h"
#include "Lib/text/FontManager.h"
#include "Lib/text/NumberText.h"
#include "Lib/text/TextGui.h"
#include "Lib/text/TextLineNode.h"
#include "PlayedGame.h"
#include "render/Image.h"
#include "render/Label.h"
#include "render/TextureCache.h"
#include "scene/World.h"

#include <cmath>
#include <limits>

using namespace norv;
using cocos2d::Color3B;
using cocos2d::Label;
using cocos2d::Size;

namespace {

// Font 1 is TrueType in size 20. The others are pictures whose letters measure 8 × 16: font 2 has widths of its own (4
// and 16), font 3 those of the cells, font 4 lacks its picture, and font 5 has no letters. All ten letters of a row
// have an advance.
class Texts : public testing::Test {
protected:
    static constexpr const char* picture = "'imageFontFlag': true, 'imageId': 1, 'letterLayout': 'abc\\nABC',";
    World world{std::string("'imageList': [{'id': 1, 'name': '', 'filename': 'letters.png'}], 'fontList': ["
                            "{'id': 1, 'fontName': 'arial', 'fontSize': 20},") +
                "{'id': 2, " + picture + "'hankakuWidth': 4, 'zenkakuWidth': 16}, {'id': 3, " + picture +
                "'fixedWidth': true}, {'id': 4, 'imageFontFlag': true, 'imageId': 9, 'letterLayout': 'ab'},"
                "{'id': 5, 'imageFontFlag': true, 'imageId': 1, 'letterLayout': ''}]"};
    Texts() {
        const auto image = cocos2d::RefPtr<cocos2d::Image>::adopt(new cocos2d::Image);
        const std::vector<uint8_t> texels(24 * 32 * 4, 255);
        image->initWithRawData(texels.data(), 24, 32);
        cocos2d::Director::getInstance()->getTextureCache()->addImage(image, "letters.png");
        project()->getImageData(1)->setTexWidth(24);
        project()->getImageData(1)->setTexHeight(32);
    }
    static data::ProjectData* project() { return GameManager::getInstance()->getProjectData(); }
};

// Each letter on show with its height and colour: "a20#fff".
std::string describe(const TextLineNode& line) {
    std::string text;
    for (const auto& child : line.getChildren()) {
        const auto* label = static_cast<const Label*>(child.get());
        if (!label->isVisible()) continue;
        const Color3B color = label->getColor();
        char part[40];
        std::snprintf(part, sizeof part, "%s%s%g#%02x%02x%02x", text.empty() ? "" : " ", label->getString().c_str(),
                      label->getContentSize().height * label->getScaleY() / 16, color.r, color.g, color.b);
        text += part;
    }
    return text;
}

} // namespace

TEST_F(Texts, readSizeAndColourTags) {
    const struct {
        const char *text, *letters;
    } cases[] = {
        {"ab", "a1#102030 b1#102030"},
        {"a\\S[32]b\\S[]c", "a1#102030 b2#102030 c1#102030"},
        {"\\S[+16]a\\S[-24]b\\S[+x]c", "a2#102030 b0.5#102030 c0.5#102030"},
        {"\\S[-99]a\\S[0]b\\S[07]c", "c1#102030"},
        {"\\S[999999]a\\S[99999999999]b", "a625#102030 b1#102030"},
        {"\\C[#F00]a\\C[#ff8000]b\\C[]c", "a1#ff0000 b1#ff8000 c1#102030"},
        {"\\C[#12]a\\C[1,2]b\\C[300,0,7]c", "a1#ffffff b1#ffffff c1#ff0007"},
        {"\\C[255, 0, 0]a\\C[#12345g]b\\C[x]c", "a1#ffffff b1#ffffff c1#ffffff"},
        {"a\\\\b", "a1#102030 \\1#102030 b1#102030"},
        {"\\\\S[a", "\\1#102030 S1#102030 [1#102030 a1#102030"},
        {"\\S[a", "\\1#102030 S1#102030 [1#102030 a1#102030"},
        {"\xff", ""},
    };
    TextLineNode line; // one object shows all texts in turn
    for (const auto& [text, letters] : cases) {
        TextLineNode::Style style = {16, {16, 32, 48}};
        line.setText(text, project()->getFontData(3), 0, 16, style.color, &style);
        EXPECT_EQ(describe(line), letters) << text;
    }
}

TEST_F(Texts, areAsWideAsTheirLettersAndSpaces) {
    const struct {
        int font;
        const char* text;
        int space;
        Size size;
    } cases[] = {
        {3, "abc", 2, {28, 16}},
        {3, "ab\\C[]", 2, {20, 16}},
        {3, "ab", -20, {8, 16}},
        {2, "a日b", 0, {24, 16}},
        {3, "", 0, {0, 16}},
        {1, "", 0, {0, 0}},
        {3, "\\S[0]ab\\S[]c", 3, {14, 16}},
        {4, "ab", 0, {0, 0}},
        {5, "a", 0, {0, 0}},
    };
    for (const auto& [font, text, space, size] : cases) {
        TextLineNode line;
        TextLineNode::Style style = {16, Color3B::WHITE};
        line.setText(text, project()->getFontData(font), space, 16, style.color, &style);
        EXPECT_EQ(line.getContentSize(), size) << font << ": " << text;
    }
}

TEST_F(Texts, beginWithinTheirBox) {
    TextLineNode line;
    TextLineNode::Style style = {32, Color3B::WHITE};
    line.setText("jj", project()->getFontData(1), 0, 32, style.color, &style);
    const auto* first = static_cast<const Label*>(line.getChildren()[0].get());
    EXPECT_GT(first->getOverhang(), 0);
    EXPECT_EQ(first->getPositionX(), first->getOverhang());
    EXPECT_EQ(line.getContentSize().width, first->getOverhang() + 2 * first->getContentSize().width);
}

TEST_F(Texts, showTabsAsSpacesAndSoftHyphensNotAtAll) {
    const auto widthOf = [](const char* text) {
        TextLineNode line;
        TextLineNode::Style style = {20, Color3B::WHITE};
        line.setText(text, project()->getFontData(1), 0, 20, style.color, &style);
        return line.getContentSize().width;
    };
    EXPECT_EQ(widthOf("a\tb"), widthOf("a    b"));
    EXPECT_EQ(widthOf("a\u00ADb"), widthOf("ab"));
}

TEST_F(Texts, standInBoxes) {
    EXPECT_FALSE(TextGui::create(7, Color3B::WHITE, 255)) << "no such font";
    TextGui* text = TextGui::create(3, Color3B::WHITE, 255);
    text->updateText("abc\nab\n", {.lineSpace = 4});
    EXPECT_EQ(text->getRealHeight(), 36);
    EXPECT_EQ(text->getContentSize(), Size(24, 36));
    text->updateText("a\n\nb", {.letterSpace = 1, .lineSpace = 3});
    EXPECT_EQ(text->getContentSize(), Size(8, 54)) << "an empty line of picture letters has a height";
    text->updateText("abc", {.width = 41, .height = 33, .marginX = 3, .marginY = 2});
    EXPECT_EQ(text->getContentSize(), Size(36, 30)) << "made even";
    text->updateText("abc", {.width = 6, .height = 33, .marginX = 3});
    EXPECT_EQ(text->getChildrenCount(), 0) << "nothing fits between the margins";
    text->updateTextRender("\\S[9999]abc", {});
    EXPECT_LE(text->getContentSize().width, 4096) << "no picture is larger than any screen";
}

TEST(NumberText, writesTheFormatsOfWindows) {
    constexpr double infinity = std::numeric_limits<double>::infinity();
    const struct {
        double value;
        NumberFormat format;
        const char* text;
    } cases[] = {
        {1000000.891, {.comma = true}, "1,000,000.89"},
        {-5, {.limitsDigits = true, .digits = 3, .zeroPadding = true}, "-005.00"},
        {-5, {.limitsDigits = true, .digits = 3, .zeroPadding = true, .withoutDecimalPlaces = true}, "-005"},
        {987.5, {.limitsDigits = true, .digits = 2}, "87.50"},
        {-12.5, {.limitsDigits = true}, "50"},
        {-1234, {.comma = true}, "-1,234.00"},
        {-0.0, {}, "0.00"},
        {infinity, {}, ""},
        {std::nan(""), {}, ""},
    };
    for (const auto& [value, format, text] : cases) EXPECT_EQ(formatNumber(value, format), text) << value;
    EXPECT_EQ(formatNumber(-1e308, {.comma = true}).size(), 1u + 309 + 102 + 3);
    const struct {
        double value;
        const char* text;
    } plain[] = {{3, "3"}, {2.999, "2.99"}, {-0.5, "-0.50"}, {1e10, "10000000000.00"}, {-0.0, "0"}, {infinity, ""}};
    for (const auto& [value, text] : plain) EXPECT_EQ(formatNumber(value), text);
}

TEST(FontFiles, areFoundUnderAnyEndingInTheGameBeforeTheProjectFolder) {
    const TestFolder folder;
    folder.write("project/fonts/own.ttf", "");
    folder.write("project/fonts/both.ttf", "");
    folder.write("game/fonts/both.ttc", "");
    HeadlessGame game;
    cocos2d::FileUtils::getInstance()->addSearchPath(folder.path / "game/");
    GameManager::getInstance()->setProjectFilePath(
        cocos2d::__String::create((folder.path / "project/data/project.json").string()));
    const std::string project = folder.path / "project/";
    EXPECT_EQ(FontManager::getFontFilePath("fonts/own.TTF"), project + "fonts/own.ttf");
    EXPECT_EQ(FontManager::getFontFilePath("fonts/own.ttc.ttf"), project + "fonts/own.ttf");
    EXPECT_EQ(FontManager::getFontFilePath("fonts/both"), project + "fonts/both.ttf") << "this ending comes first";
    EXPECT_EQ(FontManager::getFontFilePath("fonts/none.ttf"), "fonts/none.ttf");
    GameManager::purge();
}
