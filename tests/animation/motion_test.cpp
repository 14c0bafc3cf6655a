#include "animation/Animations.h"
#include "Sounds.h"

using namespace cocos2d;
using namespace norv;

namespace {

const std::string threeFrames = "'frameList': " + listed({frame(10), frame(20), frame(30)});

AnimationMotion& motionOf(Player* player) { return *player->getBasePlayer()->getCurrentAnimationMotion(); }

std::string shownFrames(Player* player, int steps, float dt = 1 / 60.0f) {
    std::string frames;
    for (int i = 0; i < steps; ++i) {
        player->update(dt);
        frames += std::to_string(motionOf(player).getCurrentFrameNo());
    }
    return frames;
}

} // namespace

class Motion : public AnimationTest {};

TEST_F(Motion, showsEveryFrameForItsTimeInEveryLoop) {
    const struct {
        const char* members;
        const char* frames;
        int finishedAfter; // steps; 0: never
    } cases[] = {
        {"'loopCount': 1", "00111122222222", 12},
        {"'loopCount': 0", "00111122222222", 12},
        {"'loopCount': 1, 'reversePlay': true", "22222211110000", 12},
        {"'loopCount': 2", "00111122222200111122222222", 24},
        {"'infiniteLoop': true", "00111122222200111122222200", 0},
    };
    for (const auto& [members, frames, finishedAfter] : cases) {
        const RefPtr<Player> player = playing(threeFrames, members);
        for (int stepsDone = 1; stepsDone <= static_cast<int>(strlen(frames)); ++stepsDone) {
            EXPECT_EQ(shownFrames(player, 1)[0], frames[stepsDone - 1]) << members << ", step " << stepsDone;
            EXPECT_EQ(motionOf(player).isAllAnimationFinished(), finishedAfter && stepsDone >= finishedAfter)
                << members << ", step " << stepsDone;
            if (!finishedAfter) {
                EXPECT_EQ(motionOf(player).getReachedLastFrame(), stepsDone % 12 == 0) << stepsDone;
            }
        }
    }
}

TEST_F(Motion, withoutAnyLengthEndsAfterItsFirstStep) {
    const RefPtr<Player> player = playing("'frameList': " + listed({frame(0), frame(-5)}));
    EXPECT_FALSE(motionOf(player).isAllAnimationFinished());
    player->update(step);
    EXPECT_TRUE(motionOf(player).isAllAnimationFinished());
}

TEST_F(Motion, standsStillWithoutTimeAndWhileItIsIgnored) {
    const RefPtr<Player> player = playing(threeFrames);
    EXPECT_EQ(shownFrames(player, 3), "001");
    EXPECT_EQ(shownFrames(player, 9, 0), "111111111");
    motionOf(player).setIgnored(true);
    EXPECT_EQ(shownFrames(player, 9), "111111111");
    motionOf(player).setIgnored(false);
    EXPECT_EQ(shownFrames(player, 4), "1112");
}

TEST_F(Motion, holdsAFixedFrameAndGoesOnFromIt) {
    for (const char* order : {"'reversePlay': false", "'reversePlay': true"}) {
        const RefPtr<Player> player = playing(threeFrames, order);
        BasePlayer* base = player->getBasePlayer();
        base->setFixedFrame(1, true);
        EXPECT_EQ(motionOf(player).getCurrentFrameNo(), 1);
        EXPECT_EQ(shownFrames(player, 9), "111111111");
        base->setFixedFrame(-2, false); // fixes the frame that is shown now, given by its number
        EXPECT_EQ(base->getFixedFrame(), 1);
        base->setFixedFrame(-1, false);
        EXPECT_EQ(shownFrames(player, 5).substr(0, 4), "1111") << order;
        base->setFixedFrame(99, true);
        EXPECT_EQ(motionOf(player).getCurrentFrameNo(), 2);
    }
}

TEST_F(Motion, movesValuesSmoothlyToTheNextFrame) {
    const auto offsetAfter = [](const std::string& frames, int steps) {
        const RefPtr<Player> player = playing("'frameList': " + frames);
        for (int i = 0; i <= steps; ++i) player->update(1 / 60.0f);
        return player->getBasePlayer()->getOffset().x;
    };
    EXPECT_EQ(offsetAfter(listed({frame(10), frame(10, "'offsetX': 30")}), 1), 0);
    const std::string linear = listed({frame(10, "'interpType': 1"), frame(10, "'offsetX': 30, 'interpType': 1")});
    EXPECT_FLOAT_EQ(offsetAfter(linear, 1), 15);
    EXPECT_FLOAT_EQ(offsetAfter(linear, 3), 30); // after the last frame, values stay
    const std::string smooth =
        listed({frame(10, "'interpType': 2"), frame(10, "'interpType': 2, 'offsetX': 1"), frame(10)});
    EXPECT_FLOAT_EQ(offsetAfter(smooth, 1), 0.6875f);
}

TEST_F(Motion, startsTheSoundOfEveryFrameOnce) {
    useProject(sounds("seList", {3}, "loop_comments.ogg"));
    const std::string sounding = frame(5, "'playSe': true, 'playSeId': 3");
    const std::string frames = "'frameList': " + listed({sounding, sounding, sounding});
    const auto soundsOf = [](Player* player, int steps, float dt) {
        takeStartedSounds();
        for (int i = 0; i < steps; ++i) player->update(dt);
        return takeStartedSounds();
    };
    EXPECT_EQ(soundsOf(playing(frames), 9, step), 3);
    EXPECT_EQ(soundsOf(playing(frames, "'infiniteLoop': true"), 9, step), 9);
    EXPECT_EQ(soundsOf(playing(frames, "'infiniteLoop': true, 'reversePlay': true"), 9, step), 9);
    EXPECT_EQ(soundsOf(playing(frames), 2, 0.1f), 3); // skipped frames play their sounds, too
    EXPECT_EQ(soundsOf(playing(frames), 9, 0), 0);

    const RefPtr<Player> copy = playing(frames);
    copy->play(1, 1, false, true);
    EXPECT_EQ(soundsOf(copy, 9, step), 0);
}

// --- what the player plays ---

namespace {

RefPtr<Player> createWalker() {
    const std::string directions =
        "'directionList': " + listed({direction(threeFrames), direction(threeFrames), direction(threeFrames)});
    return createPlayer("'motionList': " + listed({directions, directions, directions}));
}

} // namespace

TEST_F(Motion, goesOnInANewDirectionUnlessItIsToStartAnew) {
    const RefPtr<Player> player = createWalker();
    EXPECT_FALSE(player->play(9, 1, false, false));
    EXPECT_EQ(player->getBasePlayer(), nullptr);
    ASSERT_TRUE(player->play(2, -1, false, false)); // -1 accepts any direction
    EXPECT_EQ(player->getCurrentDirectionNo(), 1);

    shownFrames(player, 4);
    player->play(2, 3, true, false);
    EXPECT_EQ(player->getCurrentDirectionNo(), 3);
    EXPECT_EQ(shownFrames(player, 3), "112");
    player->play(2, 1, false, false);
    EXPECT_EQ(shownFrames(player, 3), "001");

    shownFrames(player, 12); // plays to the end, so that the same action begins again
    player->play(2, 1, true, false);
    EXPECT_EQ(shownFrames(player, 3), "001");
    EXPECT_FALSE(player->play(9, 1, false, false));
    EXPECT_EQ(shownFrames(player, 1), "1");
}

TEST_F(Motion, isOnlyNotedInLoopMode) {
    const RefPtr<Player> player = createWalker();
    player->play(1, 1, false, false);
    player->setLoopMode(true);
    EXPECT_TRUE(player->play(3, 2, false, false));
    EXPECT_EQ(player->getPendingMotionId(), 3);
    EXPECT_EQ(player->getPendingDirectionId(), 2);
    EXPECT_EQ(player->getCurrentDirectionNo(), 1);
    player->setLoopMode(false);
    player->play(3, 2, false, false);
    EXPECT_EQ(player->getPendingMotionId(), -1);
}

TEST_F(Motion, ofACopyShowsTheMomentOfTheOriginal) {
    const RefPtr<Player> player = createWalker(), copy = createWalker();
    player->play(1, 1, false, false);
    shownFrames(player, 4);
    copy->play(1, 1, false, true);
    motionOf(copy).copyFrame(&motionOf(player));
    copy->update(0);
    EXPECT_EQ(motionOf(copy).getCurrentFrameNo(), 1);
    EXPECT_EQ(shownFrames(copy, 3), shownFrames(player, 3));
}
