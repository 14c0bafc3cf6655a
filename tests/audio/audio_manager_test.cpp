#include "audio/AudioDevice.h"
#include "audio/AudioEngine.h"
#include "audio/Fixtures.h"
#include "audio/Mixer.h"
#include "data/SystemIds.h"
#include "object/World.h"
#include "Sounds.h"

#include <atomic>
#include <chrono>
#include <functional>
#include <thread>

using cocos2d::experimental::AudioEngine;
using norv::Object;

namespace {

constexpr int rate = TestSound::rate;
constexpr int all = AudioManager::allInstances;
AudioManager* audio() { return AudioManager::getInstance(); }

// A game whose sound is recorded. The samples of the music 1 and 2 and of the voice 1 tell their place in the file.
class RecordedGame : public testing::Test {
protected:
    RecordedGame() {
        cocos2d::experimental::setAudioDeviceMaker([this] { return mixer.createDevice(); });
    }
    ~RecordedGame() override { cocos2d::experimental::setAudioDeviceMaker(nullptr); }

    // Plays on for some seconds and keeps the last sound in `mix`. Volumes change from turn to turn, and the device
    // smoothes the steps.
    void play(double seconds) {
        for (const double end = played + seconds; played + 0.001 < end; played += 1 / 60.0) {
            world.application.turns(1);
            const int frames = static_cast<int>((played + 1 / 60.0) * rate) - static_cast<int>(played * rate);
            mix = mixer.render(frames);
            recorded.insert(recorded.end(), mix.begin(), mix.end());
        }
    }
    int level(int side) const { // side: 0 left, 1 right
        int loudest = 0;
        for (size_t i = side; i < mix.size(); i += 2) loudest = std::max(loudest, std::abs(mix[i]));
        return loudest;
    }
    // Pulls the device out and waits for the next device, which comes within a second.
    void changeDevice() {
        Mixer::isPluggedIn = false;
        for (int i = 0; i < 500 && !Mixer::isPluggedIn; ++i) {
            world.application.turns(1);
            std::this_thread::sleep_for(std::chrono::milliseconds(5));
        }
    }
    // The volume at which the sample that belongs to this time of the file is heard.
    double loudness(double seconds) const {
        return mix[mix.size() - 2] / static_cast<double>(TestSound::valueAt(llround(seconds * rate)));
    }

    TestSound file{"numbered.wav", 3.5}, looping{"looping.wav", 3, SF_FORMAT_WAV | SF_FORMAT_PCM_16, rate, 2 * rate};
    Mixer mixer{rate};
    ObjectWorld world = ObjectWorld({object()}, {placed(1, 0, 0)}, "",
                                    sounds("bgmList", {1, 2}, file.path, "'volume': 40, 'pan': 0, 'pitch': 0") + "," +
                                        sounds("voiceList", {1}, looping.path) + "," +
                                        sounds("seList", {1, 2}, file.path, "'volume': 100, 'pan': 30, 'pitch': 50"));
    double played = 0;
    std::vector<int16_t> mix; // left and right samples in turn
    std::vector<int16_t> recorded;
};

TEST_F(RecordedGame, volumesMultiply) {
    const struct {
        const char* name;
        int volume, variable;
        float master;
        bool mute;
        double heard;
    } cases[] = {{"the record's own", 0, 100, 1, false, 0.4},
                 {"asked for", 80, 100, 1, false, 0.8},
                 {"with all others", 80, 50, 0.5f, false, 0.2},
                 {"muted", 80, 100, 1, true, 0}};
    for (const auto& row : cases) {
        world.play()->getCommonVariableData(norv::data::ProjectVariableBgmVolume)->setValue(row.variable);
        audio()->setBgmVolume(row.master, 0);
        audio()->setMute(row.mute);
        ASSERT_TRUE(audio()->playBgm(1, false, row.volume, 0, 0, 0, 0));
        play(1);
        EXPECT_NEAR(loudness(1), row.heard, 0.01) << row.name;
        audio()->stopAll(0);
        play(0.1);
        EXPECT_LE(level(0), 1);
    }
}

TEST_F(RecordedGame, musicFadesInAndOut) {
    audio()->playBgm(1, false, 100, 0, 0, 1, 0);
    for (const double time : {0.25, 0.5, 0.75, 1.0, 1.25}) {
        play(0.25);
        EXPECT_NEAR(loudness(time), std::min(time, 1.0), 0.03) << time;
    }
    audio()->stopBgm(1, 1, all);
    play(0.5);
    EXPECT_NEAR(loudness(1.75), 0.5, 0.03);
    EXPECT_TRUE(audio()->isPlayingBgm(1));
    audio()->stopBgm(1, 0, all); // stopped while it fades: it ends at once
    play(0.05);
    EXPECT_LE(level(0), 1);
    EXPECT_FALSE(audio()->isPlayingBgm(1));
}

TEST_F(RecordedGame, pitchAndPanAreTheRecordsUnlessAskedFor) {
    const struct {
        int pan, pitch;
        double speed;
        int side; // -1 left, 1 right
    } cases[] = {{0, 0, 4, 1}, {-30, -50, 0.25, -1}, {50, 25, 2.5, 1}};
    for (const auto& row : cases) {
        audio()->playSe(1, false, 0, row.pan, row.pitch, 0, 0);
        play(0.5);
        EXPECT_NEAR(audio()->getSeCurrentTime(1, all), 0.5 * row.speed, 0.01) << row.pitch;
        EXPECT_GT(row.side * (level(1) - level(0)), level(0) / 4) << row.pan;
    }
}

TEST_F(RecordedGame, aSoundRepeatsTheLoopOfItsFile) {
    const struct {
        double start, after, place;
    } cases[] = {{-1, 0.5, 0.5}, {0, 2.5, 1.5}, {1.75, 0.5, 1.25}, {2.75, 0.1, 1.85}};
    for (const auto& row : cases) {
        audio()->playVoice(1, true, 0, 0, 0, 0, static_cast<float>(row.start));
        play(row.after);
        EXPECT_NEAR(loudness(row.place), 1, 0.01) << row.start;
        audio()->stopAllVoice(0);
        play(0.05);
    }
}

TEST_F(RecordedGame, soundsGoOnWhereTheyWereWhenTheDeviceChanges) {
    AudioManager::AudioInfo* heard = audio()->playBgm(1, true, 100, 0, 0, 0, 0);
    const AudioManager::AudioInfo* held = audio()->playBgm(2, true, 100, 0, 0, 0, 0);
    audio()->pauseBgm(2);
    world.at(1)->playVoiceObject(1, true, 100, 0, 0, 0, 0);
    audio()->stopVoice(1, 0.75f, all);
    play(0.5);
    const int oldId = heard->getAudioId();
    changeDevice();
    EXPECT_NE(heard->getAudioId(), oldId);
    EXPECT_FALSE(audio()->isPlayingVoice(1)) << "its fade went on";
    play(0.5);
    EXPECT_NEAR(loudness(1), 1, 0.02) << "one is heard, the others are silent";
    EXPECT_EQ(audio()->getBgmCurrentTime(2, held->getAudioId()), 0);
    audio()->stopBgm(1, 0, heard->getAudioId());
    audio()->resumeBgm(2);
    play(0.5);
    EXPECT_NEAR(loudness(0.5), 1, 0.02);
}

TEST_F(RecordedGame, soundsThatAreCutOffDontClick) {
    const auto cutOff = [this](const char* name, auto act) {
        play(1);
        recorded = mix;
        act();
        play(0.2);
        int largestStep = 0;
        for (size_t i = 2; i < recorded.size(); ++i) {
            largestStep = std::max(largestStep, std::abs(recorded[i] - recorded[i - 2]));
        }
        EXPECT_LT(largestStep, 200) << name; // of a full wave of 8,000
    };
    audio()->playBgm(1, false, 100, 0, 0, 0, 0);
    cutOff("paused", [] { audio()->pauseBgm(1); });
    EXPECT_LE(level(0), 1);
    cutOff("resumed", [] { audio()->resumeBgm(1); });
    EXPECT_GT(level(0), 1000);
    cutOff("stopped", [] { audio()->stopBgm(1, 0, all); });
    EXPECT_LE(level(0), 1);
    audio()->playSe(1, false, 100, 0, -1, 0, 0);
    cutOff("started again", [] { audio()->playSe(1, false, 100, 0, -1, 0, 0); });
    EXPECT_GT(level(1), 1000);
}

// The device mixes pieces that are longer than a turn.
TEST_F(RecordedGame, thePlaceOfMusicMovesOnEvenly) {
    audio()->playBgm(1, true, 100, 0, 25, 0, 0);
    double last = 0;
    for (int i = 0; i < 60; ++i) {
        world.application.turns(1);
        if (i % 2 == 0) mixer.render(2 * rate / 60);
        const double place = audio()->getBgmCurrentTime(1, all);
        if (i > 5) {
            EXPECT_NEAR(place - last, 2.5 / 60, 0.001) << i;
        }
        last = place;
    }
    EXPECT_NEAR(last, 2.5, 0.1);
}

TEST_F(RecordedGame, musicBeginsAlsoWhenAllVoicesAreInUse) {
    int voices = 0;
    while (audio()->playVoice(1, true, 0, 0, 0, 0, 0)) ++voices;
    EXPECT_GE(voices, 100);
    EXPECT_TRUE(audio()->playBgm(1, true));
    EXPECT_FALSE(audio()->playVoice(1));
    EXPECT_EQ(audio()->getVoiceIdList()->count(), 1);
    EXPECT_EQ(heardMusic(), std::vector<int>{1});
}

TEST_F(RecordedGame, soundsGoOnWhenTheCardIsBack) {
    static std::atomic<bool> isAway;
    isAway = true;
    cocos2d::experimental::setAudioDeviceMaker([this] { return isAway ? nullptr : mixer.createDevice(); });
    audio()->playBgm(1, true, 100, 0, 0, 0, 0);
    play(0.5);
    Mixer::isPluggedIn = false;
    const auto waitUntil = [&](bool isReal) {
        for (int i = 0; i < 1000 && AudioManager::isAudioEngine() != isReal; ++i) {
            world.application.turns(1);
            std::this_thread::sleep_for(std::chrono::milliseconds(5));
        }
        ASSERT_EQ(AudioManager::isAudioEngine(), isReal);
    };
    waitUntil(false);
    const float place = audio()->getBgmCurrentTime(1, all);
    EXPECT_NEAR(place, 0.5, 0.05);
    isAway = false;
    waitUntil(true);
    for (int i = 0; i < 1000 && level(0) <= 1000; ++i) { // the music file is read anew, which takes some turns
        play(1 / 60.0);
        std::this_thread::sleep_for(std::chrono::milliseconds(5));
    }
    EXPECT_GT(level(0), 1000);
    EXPECT_EQ(heardMusic(), std::vector<int>{1});
}

// A sound that keeps its source after its end would leave the device without sources.
TEST_F(RecordedGame, tenThousandSoundsLeaveNothingBehind) {
    audio()->playBgm(1, true);
    for (int i = 0; i < 5000; ++i) {
        ASSERT_TRUE(audio()->playSe(1 + i % 2)) << i;
        ASSERT_TRUE(audio()->playBgm(2, i % 3 == 0)) << i;
        if (i % 5 == 0) audio()->stopBgm(2, 0, all);
        if (i % 5 == 0) world.application.turns(1);
        if (i == 2500) changeDevice();
    }
    audio()->stopAllSe(0);
    audio()->stopBgm(2, 0, all);
    audio()->update(0);
    EXPECT_EQ(heardMusic(), std::vector<int>{1});
    int free = 0;
    while (AudioEngine::play2d(file.path) >= 0) ++free;
    EXPECT_EQ(free, 255);
}

// --- owners of sounds, without a device ---

class Sounding : public testing::Test {
protected:
    ObjectWorld world =
        ObjectWorld({object()}, {placed(1, 0, 0), placed(1, 0, 0)}, "",
                    sounds("bgmList", {1, 2}) + "," + sounds("voiceList", {1}) + "," + sounds("seList", {1, 2}));
};

TEST_F(Sounding, aSoundEffectNeverOverlapsItselfAndStartsTenTimesAFrame) {
    for (int i = 0; i < 10; ++i) EXPECT_TRUE(audio()->playSe(1));
    EXPECT_FALSE(audio()->playSe(1));
    EXPECT_TRUE(audio()->playSe(2));
    audio()->update(0);
    EXPECT_EQ(takeStartedSounds(), 2) << "the last of each";
    EXPECT_TRUE(audio()->playSe(1));
}

TEST_F(Sounding, theEndOfOneInstanceIsNoneOfTheOthers) {
    int ended = 0;
    const auto note = [&](AudioManager::AudioInfo* info) { ended = info->getAudioId(); };
    AudioManager::AudioInfo* late = audio()->playVoice(1);
    AudioManager::AudioInfo* early = audio()->playVoice(1, false, 0, 0, 0, 0, 3);
    const int lateId = late->getAudioId(), earlyId = early->getAudioId();
    for (AudioManager::AudioInfo* info : {late, early}) info->setFinishedCallback(note);
    world.application.turns(70);
    EXPECT_EQ(ended, earlyId);
    EXPECT_TRUE(audio()->isPlayingVoice(1));
    world.application.turns(200);
    EXPECT_EQ(ended, lateId);
    EXPECT_FALSE(audio()->isPlayingVoice(1));
}

TEST_F(Sounding, anObjectStopsItsOwnMusicOnly) {
    Object *first = world.at(1), *second = world.at(2);
    const struct {
        const char* name;
        std::function<void()> act;
        std::vector<int> left;
    } cases[] = {
        {"one of its own", [&] { first->stopBgmObject(1, 0); }, {1, 1, 2}},
        {"all of its own", [&] { first->stopAllBgmObject(0); }, {1, 1}},
        {"that of no object", [] { audio()->stopAllBgmNonObject(0); }, {1, 1, 2}},
        {"what the first has left behind, too",
         [&] {
             first->removeSelf(false, false, 0);
             audio()->stopAllBgmNonObject(0);
         },
         {1}},
    };
    for (const auto& [name, act, left] : cases) {
        audio()->playBgm(1, true);
        first->playBgmObject(1);
        second->playBgmObject(1);
        first->playBgmObject(2);
        act();
        EXPECT_EQ(heardMusic(), left) << name;
        audio()->stopAllBgm(0);
        audio()->update(0);
    }
}

} // namespace
