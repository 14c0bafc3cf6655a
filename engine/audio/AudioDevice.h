#pragma once

#include "audio/Sound.h"

#include <functional>
#include <memory>

namespace cocos2d::experimental {

// A sound that plays. It stops when this object is destroyed.
class Voice {
public:
    struct Settings {
        bool loops = false;
        float volume = 1;
        float pitch = 1; // above 0
        float pan = 0;   // -1 to 1
        double start = 0;
    };

    virtual ~Voice() = default;
    virtual void setVolume(float volume) = 0;
    virtual void setTime(double seconds) = 0;
    virtual double getTime() = 0;
    virtual bool hasEnded() = 0;
    virtual void advance(double seconds) {} // once a turn; for voices that no device drives
};

// Plays sounds. There is one implementation for each folder below; the engine picks one and forwards to it.
class AudioDevice {
public:
    virtual ~AudioDevice() = default;
    virtual std::unique_ptr<Voice> play(std::shared_ptr<const Sound> sound, const Voice::Settings& settings) = 0;
    virtual bool isReal() const = 0;
    virtual bool isConnected() const { return true; } // false once the sound card was pulled out
};

// For tests: the next devices come from this function, which gives null when there is none. An empty function restores
// the usual choice.
void setAudioDeviceMaker(std::function<std::unique_ptr<AudioDevice>()> maker);

} // namespace cocos2d::experimental
