#include "Lib/animation/AnimationDirection.h"

#include "data/AnimationData.h"
#include "data/TimelineInfoData.h"

namespace norv {

using cocos2d::walk;
using data::FrameData;
using data::TimelineInfoData;

namespace {
constexpr int64_t longest = 1 << 30; // ticks of a direction; a longer one would leave the range of int
}

AnimationDirection::AnimationDirection(data::DirectionData* record) : mRecord(record) {
    int64_t tick = 0;
    for (FrameData* frame : walk<FrameData>(record->getFrameList())) {
        const int64_t end = std::min(tick + std::max(frame->getFrameCount300(), 0), longest);
        mFrames.push_back({frame, static_cast<int>(tick), static_cast<int>(end)});
        tick = end;
        mHasSounds = mHasSounds || frame->getPlaySe() || frame->getPlayVoice();
    }
    mLength = std::max(1, static_cast<int>(tick));
    for (TimelineInfoData* timeline : walk<TimelineInfoData>(record->getTimelineInfoList()))
        mTimelines.emplace_back(timeline);
}

AnimationDirection::~AnimationDirection() = default;

const AnimationTimeline* AnimationDirection::getTimeline(int id) const {
    for (const AnimationTimeline& timeline : mTimelines) {
        if (timeline.getId() == id) return &timeline;
    }
    return nullptr;
}

// The frame whose time holds the tick. Frames without time are never shown.
int AnimationDirection::getFrameIndexAt(int tick) const {
    for (int index = 0; index < getFrameCount(); ++index) {
        if (tick < mFrames[index].endTick) return index;
    }
    return std::max(0, getFrameCount() - 1);
}

bool AnimationDirection::showTimelines(int tick) {
    if (mTimelinesShown.holds(tick)) return false;
    mTimelinesShown = {};
    for (AnimationTimeline& timeline : mTimelines) mTimelinesShown.narrow(timeline.show(tick));
    return true;
}

} // namespace norv
