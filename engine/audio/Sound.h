#pragma once

#include <algorithm>
#include <cstdint>
#include <memory>
#include <string>
#include <unordered_map>
#include <vector>

struct sf_private_tag;

namespace cocos2d::experimental {

using SoundBytes = std::shared_ptr<const std::vector<uint8_t>>; // the content of a sound file

// What is known of a sound file. Positions and lengths are in frames: one sample for each channel.
struct SoundInfo {
    int channels = 0; // 1 or 2
    int rate = 0;
    int64_t length = 0;
    uint32_t loopStart = UINT32_MAX; // as the file says; all ones when it names no loop
    uint32_t loopLength = UINT32_MAX;

    double getSeconds() const { return static_cast<double>(length) / rate; }
    // Where a looping sound jumps back, and to where: the file's own loop, else the whole.
    int64_t getLoopEnd() const {
        return hasLoop() ? std::min(static_cast<int64_t>(loopStart) + loopLength, length) : length;
    }
    int64_t getLoopStart() const { return hasLoop() ? loopStart : 0; }
    double getPlace(double seconds, bool loops) const; // where a sound stands that would have played for this time

private:
    bool hasLoop() const {
        return loopStart < length && loopLength > 0 && loopStart != UINT32_MAX && loopLength != UINT32_MAX;
    }
};

// Decodes a sound file piece by piece.
class SoundReader {
public:
    static std::unique_ptr<SoundReader> open(SoundBytes bytes); // null when it can't be played
    ~SoundReader();

    const SoundInfo& getInfo() const { return mInfo; }
    int64_t read(int16_t* samples, int64_t frames); // fewer at the end, and where a file is cut
    void seek(int64_t frame);

    // A place in the bytes, as the decoding libraries see a file.
    struct Cursor {
        SoundBytes bytes;
        int64_t place = 0;
        int64_t size() const { return static_cast<int64_t>(bytes->size()); }
        int64_t read(void* target, int64_t count);
        int64_t seek(int64_t offset, int origin);
    };

private:
    SoundReader() = default;

    Cursor mCursor;
    sf_private_tag* mFile = nullptr;
    SoundInfo mInfo;
};

// A sound file that is ready to play. Short ones are decoded as a whole, the others while they play.
struct Sound {
    static constexpr double longestDecoded = 10; // seconds

    static std::shared_ptr<const Sound> load(const std::string& file, bool decode); // legal from any thread

    SoundInfo info;
    SoundBytes bytes;             // of a long sound
    std::vector<int16_t> samples; // of a short one
    size_t getSize() const { return samples.size() * sizeof(int16_t) + (bytes ? bytes->size() : 0); }
};

// The sounds that were used, by file name, and the files that can't be played. The main thread's.
class SoundLibrary {
public:
    explicit SoundLibrary(bool decodes) : mDecodes(decodes) {}
    std::shared_ptr<const Sound> get(const std::string& file); // loads it when it is new; null when that fails
    bool has(const std::string& file) const { return mEntries.count(file); }
    void add(const std::string& file, std::shared_ptr<const Sound> sound);
    void clear();

private:
    struct Entry {
        std::shared_ptr<const Sound> sound; // null: unplayable, and said so once
        uint64_t lastUse;
        size_t getSize() const { return sound ? sound->getSize() : 0; }
    };
    const bool mDecodes;
    std::unordered_map<std::string, Entry> mEntries;
    size_t mSize = 0;
    uint64_t mUses = 0;
};

} // namespace cocos2d::experimental
