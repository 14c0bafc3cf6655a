#pragma once

#include <AL/alc.h>
#include <atomic>
#include <cstdint>
#include <functional>
#include <future>

struct libvlc_media_player_t;

namespace cocos2d {

// The sound of a movie that begins again and again. Most files have a little more sound than pictures, because encoders
// put silence around it. With the movie library's own output, the sound would fall behind by that much each time. Here
// every piece is played at its own time, and a piece that comes too late is left out.
class RepeatedSound {
public:
    // The first function gives null without a sound card. The second gives the time in microseconds.
    explicit RepeatedSound(std::function<ALCcontext*()> openCard = openDefaultCard,
                           std::function<int64_t()> clock = getLibraryTime);
    ~RepeatedSound();
    void attachTo(libvlc_media_player_t* player); // the player must be stopped
    void setVolume(float volume) { mVolume = volume; }

    // --- called by the library's threads, one at a time ---
    static constexpr int rate = 48000;
    void play(const int16_t* samples, int64_t frames, int64_t time); // left and right samples in turn
    void setPaused(bool paused);

private:
    static ALCcontext* openDefaultCard();
    static int64_t getLibraryTime();
    void append(const int16_t* samples, int64_t frames);
    void takeBackPlayed();
    int64_t getEnd() const; // the time when everything that was appended will have been heard

    const std::function<int64_t()> mClock;
    unsigned mSource = 0;
    int64_t mFrames = 0;          // queued in the source
    bool mIsPieceLeftOut = false; // whether the whole last piece was left out; the next one then fits exactly
    std::atomic<float> mVolume = 1;
    const std::shared_future<ALCcontext*> mContext; // opened by a thread, because that takes longer than a turn
};

} // namespace cocos2d
