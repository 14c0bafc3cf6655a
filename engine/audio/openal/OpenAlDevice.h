#pragma once

#include "audio/AudioDevice.h"

#include <AL/alc.h>
#include <condition_variable>
#include <mutex>
#include <thread>
#include <vector>

namespace cocos2d::experimental {

class SoundStream;

// The sound card. Short sounds play from one buffer; a worker thread decodes long ones while they play.
class OpenAlDevice : public AudioDevice {
public:
    static std::unique_ptr<OpenAlDevice> open(); // the default device; null without one
    static ALCcontext* createContext(ALCdevice* device, std::vector<ALCint> attributes = {});
    // Attributes: names and values in turn.
    explicit OpenAlDevice(ALCdevice* device, std::vector<ALCint> attributes = {});
    ~OpenAlDevice() override;

    std::unique_ptr<Voice> play(std::shared_ptr<const Sound> sound, const Voice::Settings& settings) override;
    bool isReal() const override { return true; }
    bool isConnected() const override;

private:
    void work();

    ALCdevice* const mDevice;
    ALCcontext* mContext;

    std::mutex mMutex; // guards mNewStreams and mClosing
    std::vector<std::shared_ptr<SoundStream>> mNewStreams;
    bool mClosing = false;
    std::condition_variable mWake;
    std::vector<std::shared_ptr<SoundStream>> mStreams; // for the worker thread only
    std::thread mWorker;
};

} // namespace cocos2d::experimental
