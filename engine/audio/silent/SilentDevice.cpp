#include "audio/silent/SilentDevice.h"

#include <cmath>

namespace cocos2d::experimental {

namespace {

class SilentVoice final : public Voice {
public:
    SilentVoice(const SoundInfo& info, const Settings& settings)
        : mSettings(settings), mLength(info.getSeconds()), mLoopEnd(1.0 * info.getLoopEnd() / info.rate),
          mLoopStart(1.0 * info.getLoopStart() / info.rate), mTime(settings.start) {}

    void setVolume(float) override {}
    void setTime(double seconds) override { mTime = seconds; }
    double getTime() override { return mTime; }
    bool hasEnded() override { return mTime >= mLength && (!mSettings.loops || mLength == 0); }

    void advance(double seconds) override {
        double before = mTime;
        mTime += seconds * mSettings.pitch;
        if (!mSettings.loops || mLength == 0) return;
        // A sound started behind its loop plays to the end of the file first.
        double end = before < mLoopEnd ? mLoopEnd : mLength;
        if (mTime >= end) mTime = mLoopStart + std::fmod(mTime - end, mLoopEnd - mLoopStart);
    }

private:
    const Settings mSettings;
    const double mLength, mLoopEnd, mLoopStart;
    double mTime;
};

} // namespace

std::unique_ptr<Voice> SilentDevice::play(std::shared_ptr<const Sound> sound, const Voice::Settings& settings) {
    return std::make_unique<SilentVoice>(sound->info, settings);
}

} // namespace cocos2d::experimental
