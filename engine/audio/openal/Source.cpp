#include "audio/openal/Source.h"

#include <AL/alext.h>
#include <algorithm>
#include <vector>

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
    // The library's usual resampler draws straight lines between samples, which adds tones that aren't in the file.
    alSourcei(mId, AL_SOURCE_RESAMPLER_SOFT, alGetInteger(AL_NUM_RESAMPLERS_SOFT) - 1); // the last one is the best
}

Source::~Source() {
    if (mId) alDeleteSources(1, &mId);
}

void fillBuffer(ALuint buffer, const SoundInfo& info, const int16_t* samples, int64_t frames, float pan) {
    std::vector<int16_t> sides;
    if (info.channels == 1 || pan != 0) {
        const float left = std::min(1.0f, 1 - pan), right = std::min(1.0f, 1 + pan);
        sides.resize(frames * 2);
        for (int64_t i = 0; i < frames; ++i) {
            const int16_t* frame = samples + i * info.channels;
            sides[i * 2] = static_cast<int16_t>(static_cast<float>(frame[0]) * left);
            sides[i * 2 + 1] = static_cast<int16_t>(static_cast<float>(frame[info.channels - 1]) * right);
        }
        samples = sides.data();
    }
    alBufferData(buffer, AL_FORMAT_STEREO16, samples, static_cast<ALsizei>(frames * 2 * sizeof(int16_t)), info.rate);
}

} // namespace cocos2d::experimental
