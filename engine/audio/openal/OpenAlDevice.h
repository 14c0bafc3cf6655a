#pragma once

#include "audio/AudioDevice.h"

#include <AL/alc.h>
#include <condition_variable>
#include <deque>
#include <mutex>
#include <thread>
#include <vector>

namespace cocos2d::experimental {

class SoundStream;

// The sound card. Short sounds play from one buffer, long ones are decoded by the worker, which also loads sounds
// ahead.
class OpenAlDevice : public AudioDevice {
public:
    static std::unique_ptr<OpenAlDevice> open(); // the default device; null without one
    OpenAlDevice(ALCdevice* device, const ALCint* attributes);
    ~OpenAlDevice() override;

    std::unique_ptr<Voice> play(std::shared_ptr<const Sound> sound, const Voice::Settings& settings) override;
    void preload(const std::string& file, std::function<void(bool)> callback) override;
    bool isReal() const override { return true; }
    bool isConnected() const override;

private:
    void work();

    ALCdevice* const mDevice;
    ALCcontext* const mContext;
    std::shared_ptr<bool> mAlive = std::make_shared<bool>(true); // results of the worker may arrive after the end

    std::mutex mMutex; // guards the three below
    std::deque<std::function<void()>> mJobs;
    std::vector<std::shared_ptr<SoundStream>> mNewStreams;
    bool mClosing = false;
    std::condition_variable mWake;
    std::vector<std::shared_ptr<SoundStream>> mStreams; // the worker's
    std::thread mWorker;
};

} // namespace cocos2d::experimental
