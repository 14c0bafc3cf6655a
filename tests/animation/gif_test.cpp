#include "animation/GifFile.h"
#include "Lib/animation/GifAnimation.h"

#include <gtest/gtest.h>

using namespace cocos2d;
using namespace norv;

namespace {

RefPtr<GifAnimation> load(const TestFolder& folder, const std::string& name, const std::string& content) {
    return GifAnimation::create(folder.write(name, content));
}

// A letter for each pixel: red, green, blue or transparent.
std::string pixelsOf(const GifAnimation* animation, int index) {
    std::string letters;
    const GifAnimation::Bitmap* bitmap = animation->getBitmap(index);
    for (const uint8_t* pixel = bitmap->data; pixel < bitmap->data + bitmap->length; pixel += 4)
        letters += !pixel[3] ? '-' : pixel[0] ? 'r' : pixel[1] ? 'g' : 'b';
    return letters;
}

} // namespace

TEST(Gif, showsEveryPictureForItsTimeAndRepeats) {
    const TestFolder folder;
    const RefPtr<GifAnimation> animation =
        load(folder, "two.gif", makeGif(1, 1, {{0, 0, 1, 1, 0, 10}, {0, 0, 1, 1, 1, 20}}));
    EXPECT_EQ(animation->getLength(), 90);
    for (const bool changes : {true, false, true, true}) EXPECT_EQ(animation->update(0.1f), changes);
    EXPECT_FALSE(animation->update(0));
    EXPECT_FALSE(animation->update(9)); // whole rounds of the animation
    EXPECT_EQ(animation->getCurrentBitmap(), animation->getBitmap(1));
    animation->play(-5);
    EXPECT_EQ(animation->getCurrentBitmap(), animation->getBitmap(0));
    EXPECT_EQ(load(folder, "still.gif", makeGif(1, 1, {{0, 0, 1, 1, 0, 0}}))->getLength(), 30);
}

TEST(Gif, drawsImagesOverTheRestOfEarlierOnes) {
    const TestFolder folder;
    const auto pictures = [&](int disposal) {
        const std::string file =
            makeGif(2, 2, {{0, 0, 2, 2, 0}, {1, 1, 5, 5, 1, 10, disposal}, {0, 0, 1, 1, 2}, {0, 0, 2, 2, 3}});
        const RefPtr<GifAnimation> animation = load(folder, std::to_string(disposal) + ".gif", file);
        std::string all;
        for (int i = 0; i < animation->getFrameCount(); ++i) all += pixelsOf(animation, i) + " ";
        return all;
    };
    EXPECT_EQ(pictures(1), "rrrr rrrg brrg brrg ");
    EXPECT_EQ(pictures(2), "rrrr rrrg brr- brr- ");
    EXPECT_EQ(pictures(3), "rrrr rrrg brrr brrr ");
}

TEST(Gif, endsWhereTheFileIsDamaged) {
    const TestFolder folder;
    const std::string file = makeGif(40, 40, {{0, 0, 40, 40, 0}, {0, 0, 40, 40, 1}, {0, 0, 40, 40, 2}});
    int count = 0;
    for (size_t length = file.size() % 7; length <= file.size(); length += 7) {
        const RefPtr<GifAnimation> animation =
            load(folder, "cut" + std::to_string(length) + ".gif", file.substr(0, length));
        const int now = animation ? animation->getFrameCount() : 0;
        EXPECT_GE(now, count) << length;
        count = now;
    }
    EXPECT_EQ(count, 3);

    std::string huge = file; // changes the canvas to 65535 × 65535
    huge.replace(6, 4, 4, '\xff');
    EXPECT_EQ(load(folder, "huge.gif", huge), nullptr);
    EXPECT_EQ(GifAnimation::create("missing.gif"), nullptr);
}
