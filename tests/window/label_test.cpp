#include "render/Font.h"
#include "render/Image.h"
#include "render/Label.h"
#include "render/TextureCache.h"
#include "window/Window.h"

#include <gtest/gtest.h>

using namespace cocos2d;

TEST(LabelDrawing, glyphsStandOnTheBaseLineInTheColourOfTheLabel) {
    openWindow();
    const std::string sans = "/usr/share/fonts/truetype/liberation/LiberationSans-Regular.ttf";
    Label* label = Label::createWithTTF({sans, 30, 126}, "g");
    ASSERT_TRUE(label);
    label->setAnchorPoint({0, 0});
    label->setPosition(10, 5);
    label->setColor({200, 100, 50});
    const Picture picture = drawn(label);

    Font* font = Font::get(sans);
    const Font::Bitmap glyph = font->draw('g', 30, 126);
    const int left = 10 + glyph.left, top = 5 - font->getDescender(30) + glyph.top;
    for (int y = 0; y < glyph.height; ++y) {
        for (int x = 0; x < glyph.width; ++x) {
            const bool isSet = glyph.coverage[y * glyph.width + x];
            ASSERT_EQ(picture.at(left + x, top - 1 - y).r, isSet ? 200 : 0) << x << ", " << y;
        }
    }
}

TEST(LabelDrawing, lettersOfAPictureAreFoundByTheirPlaceInTheLayout) {
    TextureCache* cache = openWindow()->getTextureCache();
    std::vector<uint8_t> texels; // 2 x 2 cells of 8 x 16, each with its own grey
    for (int y = 0; y < 32; ++y) {
        for (int x = 0; x < 16; ++x)
            texels.insert(texels.end(), 3, 50 * (1 + x / 8 + y / 16 * 2)), texels.push_back(255);
    }
    const auto image = RefPtr<Image>::adopt(new Image);
    image->initWithRawData(texels.data(), 16, 32);
    cache->addImage(image, "letters");
    Label* label = Label::createWithCharMap("letters", 8, 16, "AB\nCD");
    ASSERT_TRUE(label);
    label->setAnchorPoint({0, 0});
    label->setString("DxB");
    const Picture picture = drawn(label);
    const int greys[] = {200, 200, 0, 0, 100, 100, 0};
    const int places[] = {0, 7, 8, 15, 16, 23, 24};
    for (size_t i = 0; i < std::size(places); ++i) EXPECT_EQ(picture.at(places[i], 8).r, greys[i]) << places[i];
    cache->removeTextureForKey("letters");
}
