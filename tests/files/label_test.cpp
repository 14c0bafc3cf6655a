#include "base/Utf8.h"
#include "platform/Platform.h"
#include "render/Font.h"
#include "render/Label.h"

#include <filesystem>
#include <gtest/gtest.h>
#include <set>
#include <stb/stb_image_write.h>

using namespace cocos2d;

namespace {
const std::string sans = "/usr/share/fonts/truetype/liberation/LiberationSans-Regular.ttf";
}

TEST(Label, heightDependsOnFontAndSizeOnly) {
    Label* label = Label::createWithTTF({sans, 20}, "i");
    ASSERT_TRUE(label);
    const Size narrow = label->getContentSize();
    EXPECT_EQ(narrow.height, 22) << "ascender 18.1 and descender 4.2, each rounded";
    label->setString("W");
    EXPECT_GT(label->getContentSize().width, narrow.width);
    EXPECT_EQ(label->getContentSize().height, narrow.height);
    const Size wide = label->getContentSize();
    label->setString("W\xFFi"); // a byte that belongs to no letter
    EXPECT_EQ(label->getContentSize(), Size(wide.width + narrow.width, wide.height));
    label->setString("");
    EXPECT_EQ(label->getContentSize(), Size(0, narrow.height));
}

TEST(Label, glyphsOfHugeTextsAreEnlarged) {
    const Label* large = Label::createWithTTF({sans, 512}, "A");
    const Label* huge = Label::createWithTTF({sans, 5120}, "A");
    EXPECT_EQ(huge->getContentSize(), large->getContentSize() * 10);
}

TEST(Label, isNullWhenItCannotBeShown) {
    std::vector<std::string> lines;
    setLogReceiver([&](const std::string& line) { lines.push_back(line); });
    EXPECT_FALSE(Label::createWithTTF({sans, 0}, "a"));
    EXPECT_FALSE(Label::createWithTTF({"none.ttf", 20}, "a"));
    EXPECT_FALSE(Label::createWithTTF({SOURCE_FOLDER "README.md", 20}, "a"));
    EXPECT_FALSE(Label::createWithCharMap("none.png", 8, 8, "ab"));
    EXPECT_FALSE(Label::createWithCharMap("none.png", 0, 8, "ab"));
    setLogReceiver(nullptr);
    EXPECT_EQ(lines.size(), 3u) << "one for each file";
}

TEST(Label, lettersOfAPictureAreAsWideAsACell) {
    const std::string file = std::filesystem::temp_directory_path() / ("letters" + std::to_string(getpid()) + ".png");
    const std::vector<uint8_t> texels(16 * 32 * 4, 255);
    stbi_write_png(file.c_str(), 16, 32, 4, texels.data(), 0);
    Label* label = Label::createWithCharMap(file, 8, 16, "AB\nCD");
    std::filesystem::remove(file);
    ASSERT_TRUE(label);
    EXPECT_EQ(label->getContentSize(), Size(0, 16));
    label->setString("Dx日");
    EXPECT_EQ(label->getContentSize(), Size(24, 16));
    ASSERT_TRUE(label->initWithTTF({sans, 20}, "i")) << "a label may change its kind";
    EXPECT_LT(label->getContentSize().width, 8);
}

TEST(Font, thresholdLeavesNoSmoothEdges) {
    Font* font = Font::get(sans);
    ASSERT_TRUE(font);
    const Font::Bitmap smooth = font->draw('S', 30, -1), hard = font->draw('S', 30, 126);
    const std::set<uint8_t> steps(smooth.coverage.begin(), smooth.coverage.end());
    EXPECT_GT(steps.size(), 10u);
    ASSERT_EQ(hard.coverage.size(), smooth.coverage.size());
    for (size_t i = 0; i < hard.coverage.size(); ++i) EXPECT_EQ(hard.coverage[i], smooth.coverage[i] > 126 ? 255 : 0);
}

TEST(Utf8, bothWays) {
    std::u32string letters = U"before";
    EXPECT_FALSE(utf8ToCodePoints("a\xE6\x97", &letters));
    EXPECT_EQ(letters, U"before");
    ASSERT_TRUE(utf8ToCodePoints("a日😀", &letters));
    EXPECT_EQ(letters, U"a日😀");
    EXPECT_EQ(codePointsToUtf8(letters + char32_t(0xD800)), "a日😀");
}
