#include "animation/Animations.h"
#include "data/AnimationOnlyData.h"
#include "external/spriteanimation/ResourceManager.h"
#include "Lib/animation/PlayerCopy.h"
#include "Lib/animation/SSPlayer.h"
#include "PlayedGame.h"
#include "spriteanimation/SpriteFile.h"

using namespace cocos2d;
using namespace norv;

namespace {

// A file with a walk of 30 frames, a breath of 10 and an animation without frames.
class SpritePlayers : public AnimationTest {
protected:
    void SetUp() override {
        useProject("'animationOnlyList': [{'id': 1, 'filename': 'hero.sspj', 'animationInfoList': ["
                   "{'name': 'walk', 'totalFrameCount': 30, 'imageWidth': 100, 'imageHeight': 80}]}]");
        const std::string parts = "'parts': [{'name': 'root'}]";
        // A flag that moves by 1 in each of its frames, by a time of its own.
        const std::string file = makeSpriteFile(
            "{'images': '" FIXTURES "', 'maps': [{'image': 'three_by_two.png', 'size': [3, 2]}], 'cells': [{'map': 0, "
            "'rect': [0, 0, 2, 2]}], 'packs': [{'name': 'hero', " +
            parts + ", 'animations': [{'name': 'walk', 'frames': 30}, " +
            "{'name': 'breathe', 'frames': 12, 'start': 2, 'fps': 7}, {'name': 'none', 'frames': 0}]}, "
            "{'name': 'pennant', 'parts': [{'name': 'root'}, {'name': 'cloth'}], 'animations': "
            "[{'name': 'wave', 'frames': 30, 'parts': {'cloth': {'cell': 0, 'x': {'0': 0, '29': 29}}}}]}, "
            "{'name': 'pole', 'parts': [{'name': 'root'}, {'name': 'flag', 'instance': 'pennant/wave'}], 'animations': "
            "[{'name': 'stand', 'frames': 30, 'parts': {'flag': {'instance': [0, 0, 29, 1, 1, 9]}}}]}, "
            "{'name': 'late', 'parts': [{'name': 'root'}, {'name': 'flag', 'instance': 'pennant/wave'}], 'animations': "
            "[{'name': 'begin late', 'frames': 30, 'parts': {'flag': {'instance': [15, 0, 29, 1, 1, 0]}}}]}, "
            "{'name': 'torch', 'parts': [{'name': 'root'}, {'name': 'sparks', 'effect': 'sparks'}], 'animations': "
            "[{'name': 'burn', 'frames': 30, 'parts': {'sparks': {'effect': [0, 0, 1, 0]}}}]}], 'effects': "
            "[{'name': 'sparks', 'nodes': [{}, {'parent': 0, 'emitter': true, 'cell': 0, 'elements': "
            "[['basic', 0, 20, 1, 1, 30, 2, 4, 10, 20, 0, 360], ['infinite']]}]}]}");
        GameManager::getInstance()->getProjectData()->getAnimationOnlyData(1)->setBinFilename(
            __String::create(mFolder.write("hero.ssbp", file)));
    }
    void TearDown() override {
        ss::ResourceManager::purge();
        AnimationTest::TearDown();
    }

    static RefPtr<Player> play(const std::string& animation, const std::string& frames = "") {
        return playing("'animationName': '" + animation + "'" + frames, "'infiniteLoop': true",
                       "'resourceInfoList': [{'id': 1, 'image': false, 'imageId': 1}]");
    }
    static ss::Player& shown(Player* player) {
        player->visit(Director::getInstance()->getRenderer(), Mat4::IDENTITY, 0);
        return *dynamic_cast<SSPlayer*>(player->getBasePlayer())->getPlayer();
    }

    static Rect areaOf(Player* player) {
        shown(player);
        return dynamic_cast<SSPlayer*>(player->getBasePlayer())->getDrawnArea();
    }
    static float flagOf(Player* player) { return areaOf(player).getMinX(); }

    TestFolder mFolder;
};

} // namespace

TEST_F(SpritePlayers, findTheirAnimationAndItsSize) {
    const struct {
        const char* name;
        const char* found; // null: no animation is found
        Size size;
        int length;
    } cases[] = {
        {"walk", "walk", {100, 80}, 300},        {"hero/walk", "walk", {100, 80}, 300},
        {"breathe", "breathe", {512, 512}, 428}, {"", "breathe", {512, 512}, 428}, // the file's first animation
        {"none", "none", {512, 512}, 0},         {"missing", nullptr, {512, 512}, 0},
    };
    for (const auto& [name, found, size, length] : cases) {
        const RefPtr<Player> player = play(name);
        const ss::AnimationEntry* animation = shown(player).getAnimation();
        EXPECT_STREQ(animation ? animation->name.c_str() : nullptr, found) << name;
        EXPECT_EQ(player->getBasePlayer()->getPictureSize(), size) << name;
        EXPECT_EQ(player->getBasePlayer()->getPictureLength(), length) << name;
    }
}

TEST_F(SpritePlayers, showTheFrameOfTheirMotion) {
    const RefPtr<Player> player = play("walk");
    AnimationMotion* motion = player->getBasePlayer()->getCurrentAnimationMotion();
    for (int i = 0; i < 10; ++i) player->update(step); // the last update shows tick 45
    EXPECT_EQ(shown(player).getFrame(), 4);
    for (int i = 0; i < 50; ++i) player->update(step); // tick 295
    EXPECT_EQ(shown(player).getFrame(), 29);
    player->update(step);
    EXPECT_EQ(shown(player).getFrame(), 0);

    const RefPtr<Player> breathing = play("breathe");
    motion = breathing->getBasePlayer()->getCurrentAnimationMotion();
    for (const int frame : {0, 1, 6, 9}) { // seven frames a second don't begin at whole ticks
        motion->setFixedFrame(frame);
        breathing->update(step);
        EXPECT_EQ(shown(breathing).getFrame(), 2 + frame);
    }
}

TEST_F(SpritePlayers, startWhatHasATimeOfItsOwnWithTheirMotionAndCopyItsMoment) {
    const RefPtr<Player> player = play("stand");
    const float start = flagOf(player);
    for (int i = 0; i < 20; ++i) player->update(step);
    EXPECT_FLOAT_EQ(flagOf(player), start + 10);
    const RefPtr<Player> copy = play("stand");
    showSame(copy, player);
    EXPECT_FLOAT_EQ(flagOf(copy), start + 10);

    player->play(1, 1, true, false);
    EXPECT_FLOAT_EQ(flagOf(player), start + 10) << "the same action goes on";
    player->play(1, 1, false, false);
    EXPECT_FLOAT_EQ(flagOf(player), start);
}

// Each particle player throws its particles in other directions. An inner animation that begins late keeps the last
// picture of the pass before.
TEST_F(SpritePlayers, copyParticlesAndInnerAnimations) {
    for (const char* name : {"burn", "begin late"}) {
        const RefPtr<Player> player = play(name), copy = play(name);
        for (int i = 0; i < 70; ++i) {
            player->update(step);
            shown(player);
        }
        showSame(copy, player);
        const Rect area = areaOf(player), copied = areaOf(copy);
        EXPECT_GT(area.size.width, 0) << name;
        EXPECT_EQ(copied.origin, area.origin) << name;
        EXPECT_EQ(copied.size, area.size) << name;
    }
}
