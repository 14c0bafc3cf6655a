#pragma once

#include "audio/AudioDevice.h"

#include <AL/alc.h>
#include <condition_variable>
#include <mutex>
#include <thread>
#include <vector>

namespace cocos2d::experimental {

class SoundStream;

// The sound card. Short sounds play from one buffer, long ones are decoded by the worker while they play.
class OpenAlDevice : public AudioDevice {
public:
    static std::unique_ptr<OpenAlDevice> open(); // the default device; null without one
    explicit OpenAlDevice(ALCdevice* device, std::vector<ALCint> attributes = {}); // names and values in turn
    ~OpenAlDevice() override;

    std::unique_ptr<Voice> play(std::shared_ptr<const Sound> sound, const Voice::Settings& settings) override;
    bool isReal() const override { return true; }
    bool isConnected() const override;

private:
    void work();

    ALCdevice* const mDevice;
    ALCcontext* mContext;

    std::mutex mMutex; // guards the two below
    std::vector<std::shared_ptr<SoundStream>> mNewStreams;
    bool mClosing = false;
    std::condition_variable mWake;
    std::vector<std::shared_ptr<SoundStream>> mStreams; // the worker's
    std::thread mWorker;
};

} // namespace cocos2d::experimental
