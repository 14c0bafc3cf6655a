#pragma once

#include "files/FileUtils.h"

#include <algorithm>
#include <cstdint>
#include <memory>
#include <string>
#include <vector>

struct sf_private_tag;

namespace cocos2d::experimental {

using SoundBytes = std::shared_ptr<const std::vector<uint8_t>>; // the content of a sound file

// What is known of a sound file. Positions and lengths are in frames: one sample for each channel.
struct SoundInfo {
    int channels = 0; // 1 or 2
    int rate = 0;
    int64_t length = 0;
    uint32_t loopStart = UINT32_MAX; // as the file says; all ones when the file names no loop
    uint32_t loopLength = UINT32_MAX;

    double getSeconds() const { return static_cast<double>(length) / rate; }
    // Where a looping sound jumps back, and to where: the file's own loop, else the whole.
    int64_t getLoopEnd() const {
        return hasLoop() ? std::min(static_cast<int64_t>(loopStart) + loopLength, length) : length;
    }
    int64_t getLoopStart() const { return hasLoop() ? loopStart : 0; }
    double getPlace(double seconds, bool loops) const; // where a sound stands after playing for this time

private:
    bool hasLoop() const {
        return loopStart < length && loopLength > 0 && loopStart != UINT32_MAX && loopLength != UINT32_MAX;
    }
};

// Decodes a sound file piece by piece. More than two channels are mixed to two.
class SoundReader {
public:
    // Reads from the file piece by piece. A file that can only be read whole is kept as bytes; a caller that has them
    // already passes them on. Null when the file can't be played.
    static std::unique_ptr<SoundReader> open(const std::string& file, SoundBytes bytes = nullptr);
    ~SoundReader();

    const SoundInfo& getInfo() const { return mInfo; }
    const SoundBytes& getBytes() const { return mContent.bytes; }
    int64_t read(int16_t* samples, int64_t frames); // fewer at the end, and where a file is cut
    void seek(int64_t frame);

private:
    // The file as the decoding libraries read it.
    struct Content {
        FileUtils::Stream stream{nullptr, std::fclose}; // null: the bytes are read instead
        SoundBytes bytes;
        int64_t place = 0;
        int64_t size = 0;
        int64_t read(void* target, int64_t count);
        int64_t seek(int64_t offset, int origin);
    };

    SoundReader() = default;
    bool openContent(const std::string& file, SoundBytes bytes);
    void readCommentLoop();
    void readSamplerLoop();

    Content mContent;
    sf_private_tag* mFile = nullptr;
    SoundInfo mInfo;
    std::string mSides; // where each channel of the file is heard: left, right or in the centre
    std::vector<float> mSamples;
};

// A sound file that is ready to play. Short sounds are decoded as a whole, long ones while they play.
struct Sound {
    static constexpr double longestDecoded = 10; // seconds

    static std::shared_ptr<const Sound> load(const std::string& file, bool decode); // may be called from any thread

    bool isLong() const { return info.getSeconds() > longestDecoded; }
    size_t getSize() const { return samples.size() * sizeof(int16_t) + (bytes ? bytes->size() : 0); }

    std::string file;
    SoundInfo info;
    SoundBytes bytes;             // only of a long sound whose file can't be read in pieces
    std::vector<int16_t> samples; // only of a short sound
};

} // namespace cocos2d::experimental
