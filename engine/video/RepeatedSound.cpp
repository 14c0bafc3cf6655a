#include "video/RepeatedSound.h"

#include "audio/openal/OpenAlDevice.h"
#include "platform/Platform.h"

#define AL_ALEXT_PROTOTYPES
#include <AL/al.h>
#include <AL/alext.h>
#include <algorithm>
#include <utility>
#include <vector>
#include <vlc/vlc.h>

namespace cocos2d {

namespace {

// Microseconds; on a busy machine, the card's place in the sound isn't known more exactly.
constexpr int64_t tolerance = 15000;

int64_t toFrames(int64_t time) { return time * RepeatedSound::rate / 1000000; }
int64_t toTime(int64_t frames) { return frames * 1000000 / RepeatedSound::rate; }

// Makes the movie's own sound context the current one for this thread only. Other threads keep the context of the
// game's sounds.
class Current {
public:
    explicit Current(ALCcontext* context) { alcSetThreadContext(context); }
    ~Current() { alcSetThreadContext(nullptr); }
};

} // namespace

RepeatedSound::RepeatedSound(std::function<ALCcontext*()> openCard, std::function<int64_t()> clock)
    : mClock(std::move(clock)), mContext(std::async(std::launch::async, [this, open = std::move(openCard)] {
          ALCcontext* context = open();
          if (!context) return context;
          const Current current(context);
          alGenSources(1, &mSource);
          alSourcef(mSource, AL_MAX_GAIN, 10); // setVolume() allows more than 100 %
          return context;
      })) {}

RepeatedSound::~RepeatedSound() {
    ALCcontext* context = mContext.get();
    if (!context) return;
    {
        const Current current(context);
        alSourceStop(mSource);
        takeBackPlayed();
        alDeleteSources(1, &mSource);
    }
    ALCdevice* device = alcGetContextsDevice(context);
    alcDestroyContext(context);
    alcCloseDevice(device);
}

void RepeatedSound::attachTo(libvlc_media_player_t* player) {
    const auto play = [](void* self, const void* samples, unsigned frames, int64_t time) {
        static_cast<RepeatedSound*>(self)->play(static_cast<const int16_t*>(samples), frames, time);
    };
    const auto pause = [](void* self, int64_t) { static_cast<RepeatedSound*>(self)->setPaused(true); };
    const auto resume = [](void* self, int64_t) { static_cast<RepeatedSound*>(self)->setPaused(false); };
    libvlc_audio_set_callbacks(player, play, pause, resume, nullptr, nullptr, this);
    libvlc_audio_set_format(player, "S16N", rate, 2);
}

ALCcontext* RepeatedSound::openDefaultCard() {
    ALCdevice* device = nullptr;
    platform::callSilently([&device] { device = alcOpenDevice(nullptr); });
    return device ? experimental::OpenAlDevice::createContext(device) : nullptr;
}

int64_t RepeatedSound::getLibraryTime() { return libvlc_clock(); }

void RepeatedSound::setPaused(bool paused) {
    if (!mContext.get()) return;
    const Current current(mContext.get());
    if (paused) {
        alSourcePause(mSource);
    } else {
        alSourcePlay(mSource);
    }
}

void RepeatedSound::play(const int16_t* samples, int64_t frames, int64_t time) {
    if (!mContext.get()) return;
    const Current current(mContext.get());
    alSourcef(mSource, AL_GAIN, mVolume);
    takeBackPlayed();
    const int64_t late = getEnd() - time;
    if (late > (mIsPieceLeftOut ? 0 : tolerance)) {
        const int64_t leftOut = std::min(frames, toFrames(late));
        samples += leftOut * 2;
        frames -= leftOut;
    } else if (late < -tolerance) {
        const std::vector<int16_t> silence(toFrames(-late) * 2);
        append(silence.data(), toFrames(-late));
    }
    mIsPieceLeftOut = frames == 0;
    if (mIsPieceLeftOut) return;
    append(samples, frames);
    ALint state;
    alGetSourcei(mSource, AL_SOURCE_STATE, &state);
    if (state != AL_PLAYING) alSourcePlay(mSource);
}

void RepeatedSound::append(const int16_t* samples, int64_t frames) {
    ALuint buffer;
    alGenBuffers(1, &buffer);
    alBufferData(buffer, AL_FORMAT_STEREO16, samples, static_cast<ALsizei>(frames * 4), rate);
    alSourceQueueBuffers(mSource, 1, &buffer);
    mFrames += frames;
}

void RepeatedSound::takeBackPlayed() {
    ALint played;
    alGetSourcei(mSource, AL_BUFFERS_PROCESSED, &played);
    for (; played > 0; --played) {
        ALuint buffer;
        ALint size;
        alSourceUnqueueBuffers(mSource, 1, &buffer);
        alGetBufferi(buffer, AL_SIZE, &size);
        alDeleteBuffers(1, &buffer);
        mFrames -= size / 4;
    }
}

int64_t RepeatedSound::getEnd() const {
    // The place, in frames with 32 bits behind the point, and the nanoseconds until that sound is heard.
    ALint64SOFT values[2];
    alGetSourcei64vSOFT(mSource, AL_SAMPLE_OFFSET_LATENCY_SOFT, values);
    return mClock() + toTime(mFrames - (values[0] >> 32)) + values[1] / 1000;
}

} // namespace cocos2d
