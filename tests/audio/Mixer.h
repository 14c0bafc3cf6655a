#pragma once

#include "audio/openal/OpenAlDevice.h"

#include <AL/alext.h>

#include <atomic>
#include <cstdint>
#include <memory>
#include <vector>

// Stands in for the sound card: the test itself asks for the mix, which is exact and takes no time.
class Mixer {
public:
    explicit Mixer(int rate) : mRate(rate) {}

    // A device whose sound render() gives from now on.
    std::unique_ptr<cocos2d::experimental::OpenAlDevice> createDevice() {
        isPluggedIn = true;
        open();
        return std::make_unique<Device>(mDevice, getAttributes());
    }
    ALCcontext* createContext() {
        open();
        std::vector<ALCint> attributes = getAttributes();
        attributes.push_back(0);
        return alcCreateContext(mDevice, attributes.data());
    }

    std::vector<int16_t> render(int frames) { // left and right samples in turn
        static auto* renderSamples =
            reinterpret_cast<LPALCRENDERSAMPLESSOFT>(alcGetProcAddress(nullptr, "alcRenderSamplesSOFT"));
        std::vector<int16_t> samples(frames * 2);
        renderSamples(mDevice, samples.data(), frames);
        return samples;
    }

    static inline std::atomic<bool> isPluggedIn = true;

private:
    struct Device : cocos2d::experimental::OpenAlDevice {
        using OpenAlDevice::OpenAlDevice;
        bool isConnected() const override { return isPluggedIn; }
    };

    void open() {
        static auto* openLoopback =
            reinterpret_cast<LPALCLOOPBACKOPENDEVICESOFT>(alcGetProcAddress(nullptr, "alcLoopbackOpenDeviceSOFT"));
        mDevice = openLoopback(nullptr);
    }

    std::vector<ALCint> getAttributes() const {
        return {ALC_FREQUENCY, mRate, ALC_FORMAT_CHANNELS_SOFT, ALC_STEREO_SOFT,
                // The limiter would delay all sounds.
                ALC_FORMAT_TYPE_SOFT, ALC_SHORT_SOFT, ALC_OUTPUT_LIMITER_SOFT, ALC_FALSE};
    }

    const int mRate;
    ALCdevice* mDevice = nullptr;
};
