#include "plugins/Collision.h"
#include "plugins/TextureFromFile.h"

#include <gtest/gtest.h>
#include <rapidjson/document.h>

using namespace cocos2d;
using norv::Collision;
using norv::Shape;

namespace {

RefPtr<Collision> read(const char* text) {
    rapidjson::Document document;
    document.Parse(text);
    return Collision::create(document);
}

} // namespace

TEST(FrameAreas, areReadAsTheFigureThatTheirTypeNames) {
    const struct {
        const char* text;
        Shape::Type type;
        Rect rect;
    } cases[] = {
        {R"({"type": "circle", "x": 5, "y": 6, "width": 3})", Shape::Type::Circle, {2, 3, 6, 6}},
        {R"({"type": "circle", "x": 5, "width": 3})", Shape::Type::Circle, {-3, -3, 6, 6}},
        {R"({"x": 1, "width": 4, "height": "tall"})", Shape::Type::Rectangle, {1, 0, 4, 0}},
        {R"([])", Shape::Type::Rectangle, {}},
    };
    for (const auto& [text, type, rect] : cases) {
        const RefPtr<Shape> shape = Collision::getShape(read(text));
        ASSERT_TRUE(shape) << text;
        EXPECT_EQ(shape->getType(), type) << text;
        EXPECT_EQ(shape->getRect(), rect) << text;
    }
    EXPECT_EQ(Collision::getShape(read(R"({"type": "none"})")), nullptr);
    EXPECT_EQ(Collision::getShape(read(R"({"samePrevFrame": true})")), nullptr);
}

TEST(FrameAreas, areBlendedBetweenFrames) {
    const auto first = read(R"({"x": 0, "width": 10})"), second = read(R"({"x": 20, "width": 10})");
    EXPECT_EQ(Collision::getLinear(first, second, 10, 2.5f)->getRect().origin.x, 5);
    EXPECT_EQ(Collision::getReLinear(first, second, 10, 2.5f)->getRect().origin.x, 15);
    EXPECT_EQ(Collision::getLinear(first, second, 0, 0)->getRect().origin.x, 20);
    EXPECT_EQ(Collision::getLinear(first, read(R"({"ignored": true})"), 10, 5)->getRect().origin.x, 0);
    EXPECT_EQ(Collision::getLinear(first, read(R"({"type": "circle"})"), 10, 5), nullptr);
}

TEST(TextureFile, aMissingImageIsNoTexture) {
    float width = 1, height = 1;
    std::vector<uint8_t> pixels(1);
    EXPECT_EQ(createTextureFromFile("missing.png", true, &pixels, &width, &height), nullptr);
    EXPECT_EQ(width + height + static_cast<float>(pixels.size()), 0);
}

TEST(TextureFile, paddingLeavesTheImageInTheFirstCorner) {
    float width, height;
    std::vector<uint8_t> pixels;
    const auto texture = createTextureFromFile(FIXTURES "three_by_two.png", true, &pixels, &width, &height);
    ASSERT_TRUE(texture);
    EXPECT_EQ(Size(width, height), Size(3, 2));
    EXPECT_EQ(texture->getContentSize(), Size(4, 2));
    ASSERT_EQ(pixels.size(), 4u * 2 * 4);
    for (int y : {0, 1}) {
        EXPECT_NE(pixels[(y * 4 + 2) * 4 + 3], 0) << "opaque";
        EXPECT_EQ(pixels[(y * 4 + 3) * 4 + 3], 0) << "empty";
    }
}
