#include "base/Director.h"
#include "files/FileUtils.h"
#include "platform/Platform.h"
#include "render/Texture2D.h"
#include "render/TextureCache.h"

#include <algorithm>
#include <atomic>
#include <filesystem>
#include <gtest/gtest.h>
#include <stb/stb_image_write.h>

using namespace cocos2d;

namespace {

class TextureCacheTest : public testing::Test {
protected:
    TextureCacheTest() {
        std::filesystem::create_directories(folder);
        const std::vector<uint8_t> texels(4 * 3 * 4, 255);
        for (const char* name : {"a.png", "b.png"}) stbi_write_png((folder + name).c_str(), 4, 3, 4, texels.data(), 0);
        setLogReceiver([](const std::string&) {});
    }
    ~TextureCacheTest() override {
        setLogReceiver(nullptr);
        std::filesystem::remove_all(folder);
        cache->removeAllTextures();
    }

    const std::string folder = std::filesystem::temp_directory_path() / ("textures" + std::to_string(getpid())) / "";
    TextureCache* cache = Director::getInstance()->getTextureCache();
};

} // namespace

TEST_F(TextureCacheTest, loadsInTheBackgroundAndAnswersEveryRequestOnce) {
    for (const char* headless : {"1", ""}) { // the clock of a window does not wait for the loader
        setenv("PLAYER_HEADLESS", headless, 1);
        std::vector<std::pair<std::string, Texture2D*>> answers;
        const auto request = [&](const std::string& name) {
            cache->addImageAsync(folder + name, [&, name](Texture2D* texture) { answers.emplace_back(name, texture); });
        };
        request("a.png");
        request("a.png");
        request("missing.png");
        request("b.png");
        const Texture2D* meanwhile = cache->addImage(folder + "b.png");
        EXPECT_TRUE(answers.empty());
        for (int turn = 0; turn < 200 && answers.size() < 4; ++turn) Director::getInstance()->mainLoop();

        ASSERT_EQ(answers.size(), 4u);
        std::sort(answers.begin(), answers.end());
        Texture2D* a = cache->getTextureForKey(folder + "a.png");
        ASSERT_TRUE(a);
        EXPECT_EQ(a->getPath(), folder + "a.png");
        EXPECT_EQ(a->getPixelsWide(), 4);
        EXPECT_EQ(answers[0].second, a);
        EXPECT_EQ(answers[1].second, a);
        EXPECT_EQ(answers[2].second, meanwhile);
        EXPECT_EQ(answers[3].second, nullptr);
        EXPECT_FALSE(cache->getTextureForKey(folder + "missing.png"));

        request("a.png");
        EXPECT_EQ(answers.size(), 5u) << "a known picture is answered at once";
        cache->removeAllTextures();
    }
    setenv("PLAYER_HEADLESS", "1", 1);
}

// The picture is needed first by the turn in which all pictures have come, or by a call that can't wait. The file is
// read once in both cases, even when it holds no picture.
TEST_F(TextureCacheTest, readsAFileOnceEvenWhenItIsNeededWhileLoading) {
    struct Counting : FileUtils {
        Status getContents(const std::string& name, ResizableBuffer* buffer) override {
            ++reads;
            return FileUtils::getContents(name, buffer);
        }
        std::atomic<int> reads = 0;
    };
    auto* files = new Counting;
    FileUtils::setDelegate(files);
    int answers = 0, textures = 0;
    for (const char* name : {"a.png", "missing.png", "b.png"}) {
        cache->addImageAsync(folder + name,
                             [&](const Texture2D* texture) { ++answers, textures += texture != nullptr; });
    }
    EXPECT_TRUE(cache->addImage(folder + "b.png"));
    EXPECT_FALSE(cache->addImage(folder + "missing.png"));
    Director::getInstance()->mainLoop();
    EXPECT_EQ(answers, 3);
    EXPECT_EQ(textures, 2);
    EXPECT_EQ(files->reads, 3);
    struct Plain : FileUtils {};
    FileUtils::setDelegate(new Plain);
}

TEST_F(TextureCacheTest, dropsOnlyUnusedTextures) {
    const RefPtr<Texture2D> used = cache->addImage(folder + "a.png");
    cache->addImage(folder + "b.png");
    cache->removeUnusedVolatileTextures();
    EXPECT_EQ(cache->getTextureForKey(folder + "a.png"), used);
    EXPECT_FALSE(cache->getTextureForKey(folder + "b.png"));
    cache->removeTexture(used);
    EXPECT_FALSE(cache->getTextureForKey(folder + "a.png"));
    EXPECT_EQ(used->getPixelsHigh(), 3);
}

TEST_F(TextureCacheTest, picturesAreReadThroughTheInstalledFileUtilities) {
    struct Reversing : FileUtils {
        Status getContents(const std::string& name, ResizableBuffer* buffer) override {
            const Status status = FileUtils::getContents(name, buffer);
            auto* bytes = static_cast<uint8_t*>(buffer->buffer());
            std::reverse(bytes, bytes + buffer->size());
            return status;
        }
    };
    Data file = FileUtils::getInstance()->getDataFromFile(folder + "a.png");
    std::reverse(file.bytes().begin(), file.bytes().end());
    FileUtils::getInstance()->writeDataToFile(file, folder + "a.png");
    EXPECT_FALSE(cache->addImage(folder + "a.png"));
    FileUtils::setDelegate(new Reversing);
    EXPECT_TRUE(cache->addImage(folder + "a.png"));
    struct Plain : FileUtils {};
    FileUtils::setDelegate(new Plain);
}
