#include "audio/Mixer.h"
#include "video/RepeatedSound.h"

#include <cstdlib>
#include <gtest/gtest.h>

using cocos2d::RepeatedSound;

// The movie has half a second of pictures and 0.53 s of sound, which begins with silence 0.03 s before the pictures.
TEST(RepeatedSounds, stayInStepWithTheirPicturesWithoutAGap) {
    constexpr int pieceFrames = RepeatedSound::rate / 100, silentPieces = 3, heardPieces = 50, rounds = 20;
    Mixer mixer(RepeatedSound::rate);
    int64_t now = 0, wrong = 0;
    RepeatedSound sound([&] { return mixer.createContext(); }, [&] { return now; });
    for (int round = 0; round < rounds; ++round) {
        for (int piece = -silentPieces; piece < heardPieces; ++piece) {
            const std::vector<int16_t> samples(pieceFrames * 2, piece < 0 ? 0 : 1000 + 100 * piece);
            sound.play(samples.data(), pieceFrames, (round + 1) * 500000 + piece * 10000);
        }
        const std::vector<int16_t> heard = mixer.render(heardPieces * pieceFrames);
        now += 500000;
        for (int piece = 0; round > 0 && piece < heardPieces; ++piece) {
            const int middle = piece * pieceFrames + pieceFrames / 2;
            wrong += std::abs(heard[middle * 2] - (1000 + 100 * piece)) > 10;
        }
    }
    EXPECT_EQ(wrong, 0);
}
