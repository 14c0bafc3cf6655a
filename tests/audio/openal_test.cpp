#include "audio/Fixtures.h"
#include "audio/Mixer.h"
#include "audio/openal/SoundStream.h"

#include <chrono>
#include <cmath>
#include <complex>
#include <fstream>
#include <thread>

using namespace cocos2d::experimental;

namespace {

// Mixes at the files' own rate, so that samples arrive unchanged.
class OpenAl : public testing::Test {
protected:
    std::vector<int16_t> render(int frames) { return mixer.render(frames); }

    Mixer mixer{TestSound::rate};
    std::unique_ptr<OpenAlDevice> device = mixer.createDevice();
};

TEST_F(OpenAl, aLongSoundLoopsWithoutASeam) {
    constexpr int loopStart = 3000, loopEnd = 8500, start = 5000;
    TestSound file("long.wav", 11, SF_FORMAT_WAV | SF_FORMAT_PCM_16, loopStart, loopEnd);
    Voice::Settings settings;
    settings.loops = true;
    settings.start = 1.0 * start / TestSound::rate;
    const auto inPieces = Sound::load(file.path, true);
    auto whole = std::make_shared<Sound>(*inPieces); // decoded from memory, as files that can't be read in pieces
    std::ifstream content(file.path, std::ios::binary);
    whole->file = "";
    whole->bytes = std::make_shared<std::vector<uint8_t>>(std::istreambuf_iterator<char>(content),
                                                          std::istreambuf_iterator<char>());
    for (const std::shared_ptr<const Sound>& sound : {inPieces, std::shared_ptr<const Sound>(whole)}) {
        SoundStream stream(sound, settings);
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

TEST_F(OpenAl, aLongSoundThatBeginsInTheMiddleOfAWaveFadesIn) {
    TestSound file("long.wav", 11);
    Voice::Settings settings;
    settings.start = 1.5;
    const std::unique_ptr<Voice> voice = device->play(Sound::load(file.path, true), settings);
    int last = 0, largestStep = 0;
    for (int i = 0; i < 1000 && last < 12000; ++i) {
        std::this_thread::sleep_for(std::chrono::milliseconds(1)); // another thread decodes
        const std::vector<int16_t> heard = render(20);
        for (size_t n = 0; n < heard.size(); n += 2) {
            largestStep = std::max(largestStep, std::abs(heard[n] - last));
            last = heard[n];
        }
    }
    EXPECT_GE(last, 12000);
    EXPECT_LT(largestStep, 1000);
}

// The louder side is as loud as the file, for files with one channel and with two.
TEST_F(OpenAl, thePanOnlyTakesFromOneSide) {
    const std::string path = testing::TempDir() + "steady.wav";
    for (const int channels : {1, 2}) {
        writeSound(path, SF_FORMAT_WAV | SF_FORMAT_PCM_16, channels, TestSound::rate, std::vector<float>(8000, 0.25f));
        const std::shared_ptr<const Sound> sound = Sound::load(path, true);
        for (const float pan : {-1.0f, -0.5f, 0.0f, 0.02f, 1.0f}) {
            Voice::Settings settings;
            settings.pan = pan;
            const std::unique_ptr<Voice> voice = device->play(sound, settings);
            render(500);
            const std::vector<int16_t> heard = render(1);
            EXPECT_NEAR(heard[0], 8192 * std::min(1.0f, 1 - pan), 2) << channels << " " << pan;
            EXPECT_NEAR(heard[1], 8192 * std::min(1.0f, 1 + pan), 2) << channels << " " << pan;
        }
    }
    std::filesystem::remove(path);
}

TEST_F(OpenAl, samplesAndChannelsOfEveryKindAreHeard) {
    constexpr int wav = SF_FORMAT_WAV, ogg = SF_FORMAT_OGG | SF_FORMAT_VORBIS;
    const struct {
        int format;
        std::vector<float> frame;
        double left, right;
    } cases[] = {
        {wav | SF_FORMAT_PCM_16, {0.5f, -0.25f}, 0.5, -0.25},
        {wav | SF_FORMAT_PCM_U8, {0.5f, -0.25f}, 0.5, -0.25},
        {wav | SF_FORMAT_FLOAT, {0.5f, -0.25f}, 0.5, -0.25},
        {wav | SF_FORMAT_DOUBLE, {0.5f, -0.25f}, 0.5, -0.25},
        {wav | SF_FORMAT_FLOAT, {7, -7}, 1, -1},
        {wav | SF_FORMAT_PCM_16, {0.4f, 0.2f, 0.1f, 0, 0.3f, 0}, (0.4 + 0.3 + 0.05) / 3, (0.2 + 0.05) / 3},
        {ogg, {0, 0, 0.4f, 0, 0, 0}, 0, 0.4 / 3}, // in Ogg files, the second channel is the centre
    };
    const std::string path = testing::TempDir() + "kind";
    for (const auto& row : cases) {
        std::vector<float> samples;
        for (int i = 0; i < 4000; ++i) { // all formats keep a tone of 50 Hz
            for (const float value : row.frame) samples.push_back(value * std::sin(static_cast<float>(i * M_PI / 80)));
        }
        writeSound(path, row.format, static_cast<int>(row.frame.size()), TestSound::rate, samples);
        const std::shared_ptr<const Sound> sound = Sound::load(path, true);
        ASSERT_TRUE(sound) << row.format;
        ASSERT_EQ(sound->samples.size(), 8000u);
        constexpr int top = 1960; // frame at the top of a wave
        EXPECT_NEAR(sound->samples[top * 2] / 32768.0, row.left, 0.01) << row.format;
        EXPECT_NEAR(sound->samples[top * 2 + 1] / 32768.0, row.right, 0.01) << row.format;
    }
    std::filesystem::remove(path);
}

double strengthOf(double frequency, const std::vector<int16_t>& samples, int rate) { // on the left side
    std::complex<double> sum;
    for (size_t i = 0; i < samples.size(); i += 2) {
        sum += std::polar<double>(samples[i], M_PI * frequency * static_cast<double>(i) / rate);
    }
    return std::abs(sum);
}

TEST(OpenAlOfAnotherRate, addsNoTonesToASound) {
    constexpr int rate = 48000;
    const std::string path = testing::TempDir() + "tone.wav";
    std::vector<float> samples;
    for (int i = 0; i < 11025; ++i)
        samples.push_back(0.5f * std::sin(static_cast<float>(i) * 2 * float(M_PI) * 3000 / 11025));
    writeSound(path, SF_FORMAT_WAV | SF_FORMAT_PCM_16, 1, 11025, samples);
    Mixer mixer(rate);
    const std::unique_ptr<OpenAlDevice> device = mixer.createDevice();
    const std::unique_ptr<Voice> voice = device->play(Sound::load(path, true), {});
    mixer.render(rate / 10);
    const std::vector<int16_t> heard = mixer.render(rate / 2);
    EXPECT_LT(strengthOf(11025 - 3000, heard, rate), strengthOf(3000, heard, rate) / 200);
    std::filesystem::remove(path);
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
