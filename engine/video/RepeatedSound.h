#pragma once

#include <AL/alc.h>
#include <atomic>
#include <cstdint>
#include <functional>
#include <future>

struct libvlc_media_player_t;

namespace cocos2d {

// The sound of a movie that begins again and again. Most files have a little more sound than pictures, as encoders put
// silence around it. The movie library's own output would fall behind by as much each time; here every piece is heard
// when its time has come, and what comes too late is left out.
class RepeatedSound {
public:
    // The first function gives null without a sound card, the second tells the time in microseconds.
    explicit RepeatedSound(std::function<ALCcontext*()> openCard = openDefaultCard,
                           std::function<int64_t()> clock = getLibraryTime);
    ~RepeatedSound();
    void attachTo(libvlc_media_player_t* player); // which has to stop first
    void setVolume(float volume) { mVolume = volume; }

    // --- the library's threads, one at a time ---
    static constexpr int rate = 48000;
    void play(const int16_t* samples, int64_t frames, int64_t time); // left and right in turn
    void setPaused(bool paused);

private:
    static ALCcontext* openDefaultCard();
    static int64_t getLibraryTime();
    void append(const int16_t* samples, int64_t frames);
    void takeBackPlayed();
    int64_t getEnd() const; // the time when all that was appended will have been heard

    const std::function<int64_t()> mClock;
    unsigned mSource = 0;
    int64_t mFrames = 0;          // that the source holds
    bool mIsPieceLeftOut = false; // the last one, as a whole; then the next one fits exactly
    std::atomic<float> mVolume = 1;
    const std::shared_future<ALCcontext*> mContext; // opening it takes longer than a turn of the game; uses the others
};

} // namespace cocos2d
