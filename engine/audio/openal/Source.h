#pragma once

#include "audio/AudioDevice.h"

#include <AL/al.h>

namespace cocos2d::experimental {

// A source of the device, set up for one sound. Its id is 0 when all of them are in use.
class Source {
public:
    explicit Source(const Voice::Settings& settings);
    ~Source();
    Source(const Source&) = delete;
    Source& operator=(const Source&) = delete;

    operator ALuint() const { return mId; }
    ALint get(ALenum what) const {
        ALint value = 0;
        alGetSourcei(mId, what, &value);
        return value;
    }

private:
    ALuint mId = 0;
};

// Every sound reaches the device as two channels, so that mono and stereo files are equally loud. With a pan, the side
// that it points away from grows softer.
void fillBuffer(ALuint buffer, const SoundInfo& info, const int16_t* samples, int64_t frames, float pan);

} // namespace cocos2d::experimental
