#include "audio/openal/OpenAlDevice.h"

#include "audio/openal/SoundStream.h"
#include "platform/Platform.h"

#include <AL/alext.h>
#include <algorithm>
#include <chrono>
#include <cstdlib>

namespace cocos2d::experimental {

namespace {

// At four times the speed, the buffers that a stream has ahead last for a tenth of a second.
constexpr auto fillingInterval = std::chrono::milliseconds(10);

// Far more than may be heard at once: a stopped sound keeps its source for a moment.
constexpr ALCint mostSources = 2048;

// While there is no card, the engine looks for one every second, and the library would write a line each time. The
// variable is set before there are threads that could read the environment.
[[maybe_unused]] const int isMixerQuiet = setenv("ALSOFT_LOGLEVEL", "0", 0);

class ShortVoice final : public Voice {
public:
    ShortVoice(std::shared_ptr<const Sound> sound, const Settings& settings)
        : mSound(std::move(sound)), mSource(settings) {
        if (!mSource) return;
        const SoundInfo& info = mSound->info;
        alGenBuffers(1, &mBuffer);
        fillBuffer(mBuffer, info, mSound->samples.data(), info.length, settings.pan);
        const ALint loop[] = {static_cast<ALint>(info.getLoopStart()), static_cast<ALint>(info.getLoopEnd())};
        if (settings.loops && info.length > 0) alBufferiv(mBuffer, AL_LOOP_POINTS_SOFT, loop);
        alSourcei(mSource, AL_BUFFER, mBuffer);
        alSourcei(mSource, AL_LOOPING, settings.loops);
        if (settings.start > 0) setTime(settings.start);
        alSourcePlay(mSource);
    }
    ~ShortVoice() override {
        if (!mSource) return;
        alSourceStop(mSource);
        alSourcei(mSource, AL_BUFFER, 0);
        alDeleteBuffers(1, &mBuffer);
    }
    bool isUsable() const { return mSource; }

    void setVolume(float volume) override { alSourcef(mSource, AL_GAIN, volume); }
    void setTime(double seconds) override {
        int64_t frame = std::min(static_cast<int64_t>(seconds * mSound->info.rate), mSound->info.length - 1);
        alSourcei(mSource, AL_SAMPLE_OFFSET, static_cast<ALint>(std::max<int64_t>(0, frame)));
    }
    double getTime() override { return static_cast<double>(mSource.get(AL_SAMPLE_OFFSET)) / mSound->info.rate; }
    bool hasEnded() override { return mSource.get(AL_SOURCE_STATE) == AL_STOPPED; }

private:
    const std::shared_ptr<const Sound> mSound;
    Source mSource;
    ALuint mBuffer = 0;
};

class StreamedVoice final : public Voice {
public:
    explicit StreamedVoice(std::shared_ptr<SoundStream> stream) : mStream(std::move(stream)) {}
    ~StreamedVoice() override { mStream->stop(); } // the worker thread releases the stream later
    void setVolume(float volume) override { mStream->setVolume(volume); }
    void setTime(double seconds) override { mStream->setTime(seconds); }
    double getTime() override { return mStream->getTime(); }
    bool hasEnded() override { return mStream->hasEnded(); }

private:
    const std::shared_ptr<SoundStream> mStream;
};

} // namespace

std::unique_ptr<OpenAlDevice> OpenAlDevice::open() {
    ALCdevice* device = nullptr;
    // The sound system's own libraries write lines, too.
    platform::callSilently([&device] { device = alcOpenDevice(nullptr); });
    return device ? std::make_unique<OpenAlDevice>(device) : nullptr;
}

// With headphones, the library would imitate how speakers in a room are heard: it colours all sounds and moves those of
// one side to the middle. Players who want that turn it on in the library's settings, which come before this wish.
ALCcontext* OpenAlDevice::createContext(ALCdevice* device, std::vector<ALCint> attributes) {
    attributes.insert(attributes.end(), {ALC_HRTF_SOFT, ALC_FALSE, 0});
    return alcCreateContext(device, attributes.data());
}

OpenAlDevice::OpenAlDevice(ALCdevice* device, std::vector<ALCint> attributes) : mDevice(device) {
    attributes.insert(attributes.end(), {ALC_MONO_SOURCES, mostSources});
    mContext = createContext(device, std::move(attributes));
    alcMakeContextCurrent(mContext);
    mWorker = std::thread([this] { work(); });
}

OpenAlDevice::~OpenAlDevice() {
    {
        std::lock_guard lock(mMutex);
        mClosing = true;
    }
    mWake.notify_one();
    mWorker.join();
    mStreams.clear();
    mNewStreams.clear();
    alcMakeContextCurrent(nullptr);
    alcDestroyContext(mContext);
    alcCloseDevice(mDevice);
}

bool OpenAlDevice::isConnected() const {
    ALCint connected = ALC_TRUE;
    alcGetIntegerv(mDevice, ALC_CONNECTED, 1, &connected);
    return connected;
}

std::unique_ptr<Voice> OpenAlDevice::play(std::shared_ptr<const Sound> sound, const Voice::Settings& settings) {
    if (!sound->isLong()) {
        auto voice = std::make_unique<ShortVoice>(std::move(sound), settings);
        return voice->isUsable() ? std::move(voice) : nullptr;
    }
    auto stream = std::make_shared<SoundStream>(std::move(sound), settings);
    if (!stream->isUsable()) return nullptr;
    if (settings.start > 0) stream->setTime(settings.start); // as a jump, so that it fades in
    {
        std::lock_guard lock(mMutex);
        mNewStreams.push_back(stream);
    }
    mWake.notify_one();
    return std::make_unique<StreamedVoice>(std::move(stream));
}

// --- worker ---

void OpenAlDevice::work() {
    std::unique_lock lock(mMutex);
    while (!mClosing) {
        mStreams.insert(mStreams.end(), mNewStreams.begin(), mNewStreams.end());
        mNewStreams.clear();
        lock.unlock();
        if (!mStreams.empty() && isConnected()) {
            std::erase_if(mStreams, [](const auto& stream) { return !stream->fill(); });
        }
        lock.lock();
        if (!mNewStreams.empty() || mClosing) continue;
        if (mStreams.empty()) {
            mWake.wait(lock);
        } else {
            mWake.wait_for(lock, fillingInterval);
        }
    }
}

} // namespace cocos2d::experimental
