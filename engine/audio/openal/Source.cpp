#include "audio/openal/Source.h"

#include <AL/alext.h>
#include <cmath>

namespace cocos2d::experimental {

Source::Source(const Voice::Settings& settings) {
    alGetError();
    alGenSources(1, &mId);
    if (alGetError() != AL_NO_ERROR) {
        mId = 0;
        return;
    }
    alSourcef(mId, AL_GAIN, settings.volume);
    alSourcef(mId, AL_PITCH, settings.pitch);
    // Only the direction of a position counts: a point on a half circle in front gives the steps between the sides.
    float pan = settings.pan;
    alSourcei(mId, AL_SOURCE_RELATIVE, AL_TRUE);
    alSource3f(mId, AL_POSITION, pan, 0, -std::sqrt(1 - pan * pan));
    // A stereo sound that is placed loses the difference between its sides, so it is placed only when it must be.
    if (pan != 0) alSourcei(mId, AL_SOURCE_SPATIALIZE_SOFT, AL_TRUE);
}

Source::~Source() {
    if (mId) alDeleteSources(1, &mId);
}

} // namespace cocos2d::experimental
