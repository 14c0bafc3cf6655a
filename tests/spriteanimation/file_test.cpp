#include "external/spriteanimation/Player.h"
#include "external/spriteanimation/ResourceManager.h"
#include "external/spriteanimation/SpriteFile.h"
#include "external/spriteanimation/SsEffectRenderV2.h"
#include "HeadlessGame.h"
#include "platform/Platform.h"
#include "PlayedGame.h"
#include "spriteanimation/SpriteFile.h"

#include <gtest/gtest.h>

using namespace cocos2d;

namespace {

RefPtr<ss::ResourceSet> read(const std::string& file) {
    return ss::readSpriteFile({reinterpret_cast<const uint8_t*>(file.data()), file.size()}, "");
}

struct Logged {
    Logged() {
        setLogReceiver([this](const std::string& line) { lines += line + "\n"; });
    }
    ~Logged() { setLogReceiver(nullptr); }
    std::string lines;
};

class SpriteFiles : public testing::Test {
protected:
    void TearDown() override { ss::ResourceManager::purge(); }
    HeadlessGame mGame;
    Logged mLog;
};

} // namespace

TEST_F(SpriteFiles, areRefusedWhereverTheyAreCut) {
    const std::string file = makeSpriteFile(wholeSpriteFile);
    ASSERT_NE(read(file), nullptr);
    for (size_t length = 0; length < file.size(); ++length) {
        std::string cut = file.substr(0, length);
        cut.shrink_to_fit(); // so that the sanitizer notices every access behind the end
        EXPECT_EQ(read(cut), nullptr) << length;
    }
}

TEST_F(SpriteFiles, areRefusedWhenTheyContradictThemselves) {
    const auto parts = [](const std::string& parts, const std::string& animation) {
        return "{'maps': [{'image': 'a.png', 'size': [4, 4]}], 'cells': [{'map': 0, 'rect': [0, 0, 2, 2]}], 'packs': ["
               "{'name': 'p', 'parts': [" +
               parts + "], 'animations': [{'name': 'a', " + animation + "}]}]}";
    };
    const std::string two = "{'name': 'root'}, {'name': 'a'}";
    const struct {
        const char* name;
        std::string description;
    } cases[] = {
        {"no part", parts("", "'order': []")},
        {"a parent behind its child",
         parts("{'name': 'root'}, {'name': 'a', 'parent': 'b'}, {'name': 'b'}", "'end': 0")},
        {"a part that is missing in a frame", parts(two, "'order': ['a', 'a']")},
        {"a triangle without its point", parts("{'name': 'root', 'type': 'mesh'}",
                                               "'meshes': {'root': {'texture': [[0, 0]], 'triangles': [[0, 0, 1]]}}")},
    };
    EXPECT_NE(read(makeSpriteFile(parts(two, "'order': ['a', 'root']"))), nullptr);
    for (const auto& [name, description] : cases) EXPECT_EQ(read(makeSpriteFile(description)), nullptr) << name;
}

TEST_F(SpriteFiles, areLoadedOnceAndToldApartByTheirFolder) {
    const TestFolder folder;
    const std::string file = makeSpriteFile(wholeSpriteFile);
    const std::string first = folder.write("a/hero.big.ssbp", file), second = folder.write("b/hero.big.ssbp", file),
                      damaged = folder.write("c.ssbp", "nothing");
    ss::ResourceManager* files = ss::ResourceManager::getInstance();
    EXPECT_EQ(files->addData(first), "hero.big");
    EXPECT_EQ(files->addData(first), "");
    EXPECT_EQ(files->addData(second), second);
    EXPECT_EQ(files->getDataKey(second), second);
    EXPECT_NE(files->getData("hero.big"), files->getData(second));

    mLog.lines.clear();
    files->addData(damaged);
    files->addData(damaged);
    EXPECT_EQ(mLog.lines, "Can't load project data > " + damaged + "\n");
    EXPECT_FALSE(ss::Player().setData("c"));
    EXPECT_FALSE(ss::Player().setData("unknown"));
}

TEST_F(SpriteFiles, playFromTheirStartToTheirEndAsOftenAsAsked) {
    const TestFolder folder;
    ss::ResourceManager::getInstance()->addData(folder.write("a.ssbp", makeSpriteFile(wholeSpriteFile)));
    ss::Player player;
    player.setData("a");
    EXPECT_FALSE(player.play("hero/walk"));
    const auto frames = [&](float seconds, int count) {
        std::string shown;
        for (int i = 0; i < count; ++i) {
            player.update(seconds);
            shown += std::to_string(player.getFrame());
        }
        return shown;
    };
    player.play("hero/run"); // the file's frames 1 to 3, ten a second
    EXPECT_EQ(player.getFrame(), 1);
    EXPECT_EQ(frames(0.0501f, 8), "12233112");
    EXPECT_EQ(player.getTotalLoops(), 1);
    player.play("hero/run", 2);
    EXPECT_EQ(frames(0.1001f, 7), "2312333");
    EXPECT_FALSE(player.isPlaying());
    EXPECT_EQ(player.getTotalLoops(), 2);
}

// The effect emits ten particles: five at once and the others two frames later. Each lives for 20 frames after a second
// of emitting.
TEST_F(SpriteFiles, holdEffectsThatRepeatAsOftenAsAsked) {
    const auto effect = [](const char* name, const char* seed) {
        return std::string("{'name': '") + name + "', 'nodes': [{}, {'parent': 0, 'emitter': true, 'elements': [" +
               "['basic', 0, 10, 5, 2, 40, 1, 9, 20, 20, 0, 360]]}]" + seed + "}";
    };
    const RefPtr<ss::ResourceSet> set =
        read(makeSpriteFile("{'effects': [" + effect("free", "") + ", " + effect("locked", ", 'seed': 3") + "]}"));
    for (const bool isLocked : {false, true}) {
        int64_t room = 1000;
        ss::SsEffectRenderV2 renderer(set->findEffect(isLocked ? "locked" : "free"), 5, &room);
        ASSERT_EQ(renderer.getEffectTimeLength(), 60);
        renderer.setLoop(true);
        const auto show = [&](double frame) {
            renderer.setFrame(frame);
            renderer.update();
            std::vector<Vec2> positions;
            for (const auto& particle : renderer.getParticles()) positions.push_back(particle.position);
            return positions;
        };
        const std::vector<Vec2> first = show(10), again = show(130);
        EXPECT_EQ(show(1).size(), 5u);
        EXPECT_EQ(first.size(), 10u);
        EXPECT_EQ(again.size(), 10u);
        EXPECT_EQ(first == again, isLocked) << "a loop looks like the one before only with a seed of its own";
    }
}
