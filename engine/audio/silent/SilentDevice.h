#pragma once

#include "audio/AudioDevice.h"

namespace cocos2d::experimental {

// Plays nothing, but every sound takes its time, counted in the game's time. So a game goes on the same way without a
// sound card, and a headless game always has the same result.
class SilentDevice : public AudioDevice {
public:
    std::unique_ptr<Voice> play(std::shared_ptr<const Sound> sound, const Voice::Settings& settings) override;
    bool isReal() const override { return false; }
};

} // namespace cocos2d::experimental
