#include "audio/Fixtures.h"
#include "audio/Mixer.h"
#include "audio/openal/SoundStream.h"

#include <cmath>

using namespace cocos2d::experimental;

namespace {

// Everything in the files' own rate.
class OpenAl : public testing::Test {
protected:
    std::vector<int16_t> render(int frames) { return mixer.render(frames); }

    Mixer mixer{TestSound::rate};
    std::unique_ptr<OpenAlDevice> device = mixer.createDevice();
};

double levelOf(const std::vector<int16_t>& samples, int side) {
    double sum = 0;
    for (size_t i = side; i < samples.size(); i += 2) sum += std::abs(samples[i]);
    return sum / (samples.size() / 2);
}

TEST_F(OpenAl, aLongSoundLoopsWithoutASeam) {
    constexpr int loopStart = 3000, loopEnd = 8500, start = 5000;
    TestSound file("long.wav", 11, SF_FORMAT_WAV | SF_FORMAT_PCM_16, loopStart, loopEnd);
    Voice::Settings settings;
    settings.loops = true;
    settings.start = 1.0 * start / TestSound::rate;
    SoundStream stream(Sound::load(file.path, true), settings);
    int64_t frame = start;
    int wrong = 0;
    for (int i = 0; i < 100; ++i) {
        stream.fill();
        EXPECT_NEAR(stream.getTime() * TestSound::rate, frame, 1);
        std::vector<int16_t> heard = render(200);
        for (int n = 0; n < 200; ++n) {
            wrong += std::abs(heard[2 * n] - TestSound::valueAt(frame)) > 1;
            if (++frame == loopEnd) frame = loopStart;
        }
    }
    EXPECT_EQ(wrong, 0);
}

TEST_F(OpenAl, aJumpIsAnsweredAtOnceAndHeardWithTheNextFilling) {
    TestSound file("long.wav", 11);
    SoundStream stream(Sound::load(file.path, true), {});
    stream.fill();
    render(500);
    stream.setTime(1.5);
    EXPECT_EQ(stream.getTime(), 1.5);
    stream.fill();
    std::vector<int16_t> heard = render(500);
    EXPECT_NEAR(heard[2 * 499], TestSound::valueAt(12499), 2);
    EXPECT_NEAR(stream.getTime(), 12500.0 / TestSound::rate, 0.001);

    stream.setTime(10.9);
    for (int i = 0; i < 10; ++i) {
        stream.fill();
        render(200);
    }
    EXPECT_TRUE(stream.hasEnded());
    stream.stop();
    EXPECT_FALSE(stream.fill());
}

TEST_F(OpenAl, thePanMovesASoundBySteps) {
    std::shared_ptr<const Sound> sound = Sound::load(FIXTURES "loop_comments.ogg", true);
    double lastBalance = -1.1;
    for (float pan : {-1.0f, -0.5f, 0.0f, 0.5f, 1.0f}) {
        Voice::Settings settings;
        settings.pan = pan;
        settings.start = 1;
        std::unique_ptr<Voice> voice = device->play(sound, settings);
        render(500);
        std::vector<int16_t> heard = render(500);
        double left = levelOf(heard, 0), right = levelOf(heard, 1);
        double balance = (right - left) / (left + right);
        EXPECT_GT(balance, lastBalance + 0.05) << pan;
        EXPECT_TRUE(pan != 0 || std::abs(left - right) < 1);
        lastBalance = balance;
    }
}

TEST_F(OpenAl, whenAllSourcesAreBusyNothingStarts) {
    TestSound file("short.wav", 3);
    std::shared_ptr<const Sound> sound = Sound::load(file.path, true);
    std::vector<std::unique_ptr<Voice>> voices;
    while (std::unique_ptr<Voice> voice = device->play(sound, {})) {
        voices.push_back(std::move(voice));
        ASSERT_LT(voices.size(), 5000u);
    }
    EXPECT_GE(voices.size(), 100u);
    voices.pop_back();
    EXPECT_TRUE(device->play(sound, {}));
}

} // namespace
