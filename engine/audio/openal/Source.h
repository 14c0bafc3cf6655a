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

inline ALenum formatOf(const SoundInfo& info) { return info.channels == 1 ? AL_FORMAT_MONO16 : AL_FORMAT_STEREO16; }

} // namespace cocos2d::experimental
