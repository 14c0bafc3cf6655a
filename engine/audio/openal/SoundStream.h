#pragma once

#include "audio/openal/Source.h"

#include <deque>
#include <mutex>
#include <optional>

namespace cocos2d::experimental {

// A long sound that is decoded while it plays. The device's worker thread keeps a few short buffers ahead, so that
// calls from the main thread never wait for decoding.
class SoundStream {
public:
    SoundStream(std::shared_ptr<const Sound> sound, const Voice::Settings& settings);
    ~SoundStream();
    bool isUsable() const { return mSource != 0; }

    // --- main thread ---
    void setVolume(float volume) { alSourcef(mSource, AL_GAIN, volume); }
    // A request, which the worker thread carries out. The sound fades in there: in the middle of a wave it would click.
    void setTime(double seconds);
    double getTime(); // until then, the requested time
    bool hasEnded();
    void stop(); // must be the last call

    // --- worker thread ---
    bool fill(); // false when the sound was stopped

private:
    static constexpr int bufferCount = 4;
    static constexpr int buffersPerSecond = 10;
    static constexpr int fadesPerSecond = 200; // so long that nothing clicks, so short that nothing is missed

    struct Piece { // what a buffer holds. No piece crosses the end of a loop
        ALuint buffer;
        int64_t start;
        int64_t frames;
    };
    void seek(double seconds);
    int64_t decode();
    void fadeIn(int64_t frames);
    void append(int64_t start, int64_t frames);
    void takeBackPlayed();
    void dropQueue();

    const std::shared_ptr<const Sound> mSound;
    const bool mLoops;
    const float mPan;

    // For the worker thread only.
    std::unique_ptr<SoundReader> mReader;
    std::vector<int16_t> mSamples;
    int64_t mNextFrame = 0;

    // For both threads. The lock is never held while a piece is decoded.
    std::mutex mMutex;
    Source mSource;
    std::vector<ALuint> mFreeBuffers;
    std::deque<Piece> mQueue;
    std::optional<double> mRequestedTime;
    bool mHasJumped = false;
    bool mAllDecoded = false;
    bool mEnded = false;
    bool mStopped = false;
};

} // namespace cocos2d::experimental
