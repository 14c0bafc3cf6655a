#include "audio/AudioDevice.h"
#include "audio/AudioEngine.h"
#include "audio/Fixtures.h"
#include "audio/openal/OpenAlDevice.h"
#include "audio/silent/SilentDevice.h"
#include "HeadlessGame.h"
#include "platform/Platform.h"

#include <fstream>
#include <sstream>
#include <thread>

using namespace cocos2d;
using namespace cocos2d::experimental;

namespace {

// Each turn lasts a sixtieth of a second.
class AudioEngineTest : public testing::Test {
protected:
    int play(const TestSound& sound, bool loop = false, float pitch = 1, float start = 0) {
        int id = AudioEngine::play2d(sound.path, loop, 1, pitch, nullptr, start);
        AudioEngine::setFinishCallback(id, [this](int id, const std::string&) { ended.push_back(id); });
        return id;
    }

    HeadlessGame game;
    std::vector<int> ended;
};

TEST_F(AudioEngineTest, aSoundEndsOnceInItsTime) {
    TestSound second("second.wav", 1);
    int fast = play(second, false, 2);
    int looping = play(second, true, 2);
    int stopped = play(second, false, 2);
    int late = play(second, false, 1, 0.5f);
    game.turns(28);
    EXPECT_TRUE(ended.empty());
    EXPECT_NEAR(AudioEngine::getCurrentTime(fast), 28 / 30.0, 0.001);
    AudioEngine::stop(stopped);
    game.turns(4);
    EXPECT_EQ(ended, (std::vector<int>{fast, late}));
    EXPECT_EQ(AudioEngine::getCurrentTime(fast), 0);
    EXPECT_NEAR(AudioEngine::getCurrentTime(looping), 2 / 30.0, 0.001);
    game.turns(100);
    EXPECT_EQ(ended.size(), 2u);
}

TEST_F(AudioEngineTest, pausedSoundsWait) {
    TestSound second("second.wav", 1);
    int id = play(second);
    AudioEngine::pause(id);
    game.turns(100);
    AudioEngine::resume(id);
    AudioEngine::pauseAll();
    game.turns(100);
    EXPECT_EQ(AudioEngine::getCurrentTime(id), 0);
    AudioEngine::resumeAll();
    game.turns(61);
    EXPECT_EQ(ended.size(), 1u);
}

TEST_F(AudioEngineTest, aSoundStoppedByTheEndOfAnotherCallsNoCallback) {
    TestSound second("second.wav", 1);
    int other = -1;
    int first = AudioEngine::play2d(second.path);
    AudioEngine::setFinishCallback(first, [&](int, const std::string&) { AudioEngine::stop(other); });
    other = play(second);
    game.turns(70);
    EXPECT_TRUE(ended.empty());
}

TEST_F(AudioEngineTest, filesNameTheirLoops) {
    TestSound plain("plain.wav", 1), looping("loop.wav", 4, SF_FORMAT_WAV | SF_FORMAT_PCM_16, 8000, 24000);
    const struct {
        std::string file;
        unsigned channels, rate, start, length;
    } cases[] = {
        {FIXTURES "loop_comments.ogg", 1, 44100, 44100, 88200},
        {looping.path, 2, 8000, 8000, 16000},
        {plain.path, 2, 8000, 0xFFFFFFFF, 0xFFFFFFFF},
        {"missing.ogg", 0, 0, 0xFFFFFFFF, 0xFFFFFFFF},
    };
    unsigned channels, rate, start, length;
    for (auto& row : cases) {
        AudioEngine::getLoopInfo(row.file.c_str(), &channels, &rate, &start, &length);
        EXPECT_EQ(std::tie(channels, rate, start, length), std::tie(row.channels, row.rate, row.start, row.length))
            << row.file << " " << start << " " << length;
    }

    int id = play(looping, true);
    AudioEngine::getLoopInfo(id, &channels, &rate, &start, &length);
    EXPECT_EQ(start, 8000u);
    game.turns(210); // 3.5 s: behind the loop's end at 3 s
    EXPECT_NEAR(AudioEngine::getCurrentTime(id), 1.5, 0.001);
}

TEST_F(AudioEngineTest, filesThatAreNoSoundsAreRefused) {
    int lines = 0;
    setLogReceiver([&](const std::string&) { ++lines; });
    std::string path = testing::TempDir() + "noise.ogg";
    for (const char* content : {"", "neither a header nor a sound", "OggS\2, and then nothing of a sound"}) {
        std::ofstream(path, std::ios::binary) << content;
        EXPECT_EQ(AudioEngine::play2d(path), -1);
        EXPECT_EQ(AudioEngine::play2d(path), -1);
        AudioEngine::uncacheAll();
    }
    EXPECT_EQ(lines, 3) << "one for each";
    setLogReceiver(nullptr);
    std::filesystem::remove(path);
    EXPECT_EQ(AudioEngine::play2d("missing.ogg"), -1);
    std::vector<bool> results;
    AudioEngine::preload("missing.ogg", [&](bool loaded) { results.push_back(loaded); });
    AudioEngine::preload(FIXTURES "loop_comments.ogg", [&](bool loaded) { results.push_back(loaded); });
    AudioEngine::preload("missing.ogg", nullptr);
    EXPECT_TRUE(results.empty());
    game.turns(1);
    EXPECT_EQ(results, (std::vector<bool>{false, true}));
    EXPECT_FALSE(AudioEngine::isAudioEngineImpl());
}

TEST_F(AudioEngineTest, aFileThatWasCutEndsWhereItsSoundEnds) {
    std::ostringstream content;
    content << std::ifstream(FIXTURES "loop_comments.ogg", std::ios::binary).rdbuf();
    std::string path = testing::TempDir() + "cut.ogg";
    std::ofstream(path, std::ios::binary) << content.str().substr(0, content.str().size() * 2 / 3);
    int id = AudioEngine::play2d(path);
    AudioEngine::setFinishCallback(id, [this](int id, const std::string&) { ended.push_back(id); });
    game.turns(30);
    EXPECT_TRUE(ended.empty());
    game.turns(4 * 60);
    EXPECT_EQ(ended, std::vector<int>{id});
    std::filesystem::remove(path);
}

TEST_F(AudioEngineTest, soundsOutliveTheirDeviceUntilItIsChanged) {
    static bool connected = true;
    struct LooseDevice : SilentDevice {
        bool isConnected() const override { return connected; }
    };
    setAudioDeviceMaker([] { return std::make_unique<LooseDevice>(); });
    TestSound second("second.wav", 1);
    AudioEngine::preload(second.path, nullptr);
    game.turns(1);
    int ids[] = {play(second), play(second, true), play(second)};
    game.turns(30);
    connected = false;
    game.turns(60);
    EXPECT_TRUE(ended.empty());
    for (int id : ids) EXPECT_NEAR(AudioEngine::getCurrentTime(id), 0.5, 0.001);
    EXPECT_TRUE(AudioEngine::checkChangeDevice());
    EXPECT_FALSE(AudioEngine::checkChangeDevice());
    connected = true;
    AudioEngine::changeDevice();
    EXPECT_EQ(AudioEngine::getCurrentTime(ids[1]), 0);
    EXPECT_GT(play(second), ids[2]);
    setAudioDeviceMaker(nullptr);
}

// Uses a device that keeps real time but isn't heard.
TEST_F(AudioEngineTest, theSoundCardPlaysShortAndLongSounds) {
    setenv("ALSOFT_DRIVERS", "null", 1);
    setAudioDeviceMaker([] { return OpenAlDevice::open(); });
    TestSound brief("brief.wav", 0.1), lengthy("lengthy.flac", 12, SF_FORMAT_FLAC | SF_FORMAT_PCM_16);
    ASSERT_TRUE(AudioEngine::isAudioEngineImpl());
    auto waitUntil = [&](auto isSo) {
        for (int i = 0; i < 1000 && !isSo(); ++i) {
            std::this_thread::sleep_for(std::chrono::milliseconds(5));
            game.turns(1);
        }
        return isSo();
    };
    std::vector<bool> results;
    AudioEngine::preload(lengthy.path, [&](bool loaded) { results.push_back(loaded); });
    AudioEngine::preload("missing.ogg", [&](bool loaded) { results.push_back(loaded); });
    EXPECT_TRUE(waitUntil([&] { return results.size() == 2; }));
    EXPECT_EQ(results, (std::vector<bool>{true, false}));

    int shortOne = play(brief), longOne = play(lengthy, false, 1, 11.8f), other = play(lengthy);
    AudioEngine::setCurrentTime(other, 1.1f);
    EXPECT_FLOAT_EQ(AudioEngine::getCurrentTime(other), 1.1f);
    EXPECT_TRUE(waitUntil([&] { return ended.size() == 2; }));
    EXPECT_EQ(ended, (std::vector<int>{shortOne, longOne}));
    EXPECT_TRUE(waitUntil([&] { return AudioEngine::getCurrentTime(other) > 1.1f; }));
    EXPECT_LT(AudioEngine::getCurrentTime(other), 11);
    setAudioDeviceMaker(nullptr);
}

} // namespace
