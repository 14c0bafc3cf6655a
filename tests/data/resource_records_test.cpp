#include "data/FontData.h"
#include "data/ImageData.h"
#include "data/MainLanguage.h"
#include "data/Parsed.h"
#include "data/PluginData.h"
#include "data/TextData.h"

using namespace norv::data;

TEST(ResourceRecords, letterLayoutGivesTheCellsOfAnImageFont) {
    const struct {
        const char* layout;
        int rows, columns;
        const char* letters;
    } cases[] = {
        {R"(ABC\nDE)", 2, 3, "ABCDE"},
        {R"(ABC\n)", 1, 3, "ABC"},
        {R"(ABC\r\nDE\r\n)", 2, 3, "ABCDE"},
        {R"(あい\nA)", 2, 2, "あいA"}, // letters, not bytes
        {R"(\n\nA)", 3, 1, "A"},
        {"", 0, 1, ""},
    };
    for (const auto& test : cases) {
        auto* font =
            FontData::create(Parsed(std::string("{'imageFontFlag': true, 'letterLayout': '") + test.layout + "'}"));
        EXPECT_EQ(font->getMainFontSetting()->getLetterRowCount(), test.rows) << test.layout;
        EXPECT_EQ(font->getMainFontSetting()->getLetterColumnCount(), test.columns) << test.layout;
        EXPECT_STREQ(font->getLetterLayoutWithoutLF(), test.letters);
    }
}

TEST(ResourceRecords, textsAndFontsFollowTheMainLanguage) {
    auto* font =
        FontData::create(Parsed(R"({'fontName': 'own', 'localeSettings': {'en_US': {'fontName': 'english'}}})"));
    cocos2d::__Array* languages = cocos2d::__Array::create();
    languages->addObject(cocos2d::__String::create("en_US"));
    languages->addObject(cocos2d::__String::create("ja_JP"));
    auto* text = TextData::create(Parsed(R"({'text': {'en_US': 'Hello', 'fr_FR': 'Salut'}})"), languages);

    currentMainLanguage = "en_US";
    EXPECT_STREQ(font->getFontName(), "english");
    EXPECT_STREQ(text->getText(nullptr), "Hello");
    EXPECT_STREQ(text->getText("ja_JP"), "");
    EXPECT_STREQ(text->getText("fr_FR"), "") << "the project does not list this language";
    currentMainLanguage = "ja_JP";
    EXPECT_STREQ(font->getFontName(), "own");
    EXPECT_STREQ(TextData::create()->getText(nullptr), "");
    currentMainLanguage.clear();
}

TEST(ResourceRecords, pluginsGetTheirParametersAsText) {
    auto* folder = PluginData::create(Parsed(R"({'folder': true, 'children': [
        {'id': 2, 'filename': 'a.js', 'paramValueJson': {'x': [1, 'y']}}, 5]})"),
                                      "game/");
    auto* plugin = static_cast<PluginData*>(folder->getChildren()->objectForKey(2));
    EXPECT_STREQ(plugin->getFilename(), "game/a.js");
    EXPECT_STREQ(plugin->getParamValueJson(), R"({"x":[1,"y"]})");
    EXPECT_STREQ(plugin->getInternalJson(), "null");
    EXPECT_EQ(folder->getChildren()->count(), 1) << "what is no record is left out";
    EXPECT_EQ(folder->getFilename(), nullptr);
}

TEST(ResourceRecords, imagesKnowTheirSize) {
    auto* image = ImageData::create(Parsed("{'filename': 'three_by_two.png'}"), FIXTURES);
    EXPECT_EQ(image->getTexWidth(), 3);
    EXPECT_EQ(image->getTexHeight(), 2);
    EXPECT_EQ(image->getCellSize(2, 0), cocos2d::Size(1, 2));
    EXPECT_EQ(ImageData::create(Parsed("{'filename': 'missing.png'}"), FIXTURES)->getTexWidth(), 0);
}

TEST(ResourceRecords, onlyPathsWithADriveLetterStandAlone) {
    const struct {
        const char *path, *joined;
    } cases[] = {{"c:", "c:"}, {"C:/x", "C:/x"}, {"x/y", "base/x/y"}, {"1:/x", "base/1:/x"}, {"c", "base/c"}};
    for (const auto& test : cases) EXPECT_EQ(joinPath(test.path, "base/"), test.joined);
}
