#pragma once

#include <gtest/gtest.h>

#include <filesystem>
#include <sndfile.h>
#include <string>
#include <vector>

// Writes samples from -1 to 1; the samples of the channels alternate.
inline void writeSound(const std::string& path, int format, int channels, int rate, const std::vector<float>& samples) {
    SF_INFO info{};
    info.samplerate = rate;
    info.channels = channels;
    info.format = format;
    SNDFILE* file = sf_open(path.c_str(), SFM_WRITE, &info);
    sf_write_float(file, samples.data(), static_cast<sf_count_t>(samples.size()));
    sf_close(file);
}

// A stereo sound file of 8,000 frames a second in the folder for temporary files. Frame n has the value n on the left
// and -n on the right, so that every sample tells its place in the file.
class TestSound {
public:
    static constexpr int rate = 8000;

    TestSound(const char* name, double seconds, int format = SF_FORMAT_WAV | SF_FORMAT_PCM_16, int loopStart = 0,
              int loopEnd = 0)
        : path(testing::TempDir() + name) {
        SF_INFO info{};
        info.samplerate = rate;
        info.channels = 2;
        info.format = format;
        SNDFILE* file = sf_open(path.c_str(), SFM_WRITE, &info);
        if (loopEnd) {
            SF_INSTRUMENT instrument{};
            instrument.loop_count = 1;
            instrument.loops[0].mode = SF_LOOP_FORWARD;
            instrument.loops[0].start = loopStart;
            instrument.loops[0].end = loopEnd;
            sf_command(file, SFC_SET_INSTRUMENT, &instrument, sizeof instrument);
        }
        std::vector<int16_t> samples;
        for (int n = 0; n < seconds * rate; ++n) samples.insert(samples.end(), {valueAt(n), int16_t(-valueAt(n))});
        sf_writef_short(file, samples.data(), samples.size() / 2);
        sf_close(file);
    }
    ~TestSound() { std::filesystem::remove(path); }

    static int16_t valueAt(int64_t frame) { return static_cast<int16_t>(frame % 32000); }

    const std::string path;
};
