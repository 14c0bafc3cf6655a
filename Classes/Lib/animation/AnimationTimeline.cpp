#include "Lib/animation/AnimationTimeline.h"

#include "data/TimelineInfoData.h"

namespace norv {

using data::TimelineInfoAreaData;

namespace {

constexpr int ticksPerKeyFrame = 5; // keys are set in 1/60 s

int getTick(int keyFrame) {
    constexpr int last = std::numeric_limits<int>::max() / ticksPerKeyFrame;
    return std::clamp(keyFrame, -last, last) * ticksPerKeyFrame;
}

} // namespace

AnimationTimeline::AnimationTimeline(data::TimelineInfoData* record)
    : mRecord(record), mId(static_cast<int>(record->getId())), mType(record->getTimelineType()) {}

TickRange AnimationTimeline::show(int tick) {
    const int keyFrame = tick / ticksPerKeyFrame;
    int next = 0;
    while (mRecord->getAreaData(next) && mRecord->getAreaData(next)->mFrame <= keyFrame) ++next;
    const TimelineInfoAreaData* from = mRecord->getAreaData(next - 1);
    const TimelineInfoAreaData* to = mRecord->getAreaData(next);

    TickRange range;
    if (from) range.start = getTick(from->mFrame);
    if (to) range.end = getTick(to->mFrame);
    mValid = from && from->mValid;
    mBackside = from && from->mBackside;
    mRect = {};
    if (!mValid) return range;

    Blend<TimelineInfoAreaData> blend{
        mRecord->getAreaData(next - 2), from, to, mRecord->getAreaData(next + 1), from->mInterpType, 0};
    if (blend.isMoving()) {
        const auto start = static_cast<float>(from->mFrame);
        blend.share = (static_cast<float>(keyFrame) - start) / (static_cast<float>(to->mFrame) - start);
        range = {getTick(keyFrame), getTick(keyFrame + 1)};
    }
    mRect = {blend(&TimelineInfoAreaData::mX), blend(&TimelineInfoAreaData::mY), blend(&TimelineInfoAreaData::mWidth),
             blend(&TimelineInfoAreaData::mHeight)};
    return range;
}

} // namespace norv
