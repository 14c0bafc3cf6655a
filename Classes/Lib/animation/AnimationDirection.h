#pragma once

#include "base/LineMemory.h"
#include "base/Ref.h"
#include "Lib/animation/AnimationTimeline.h"

#include <vector>

namespace norv {

namespace data {
class DirectionData;
class FrameData;
} // namespace data

struct AnimationFrame {
    data::FrameData* record;
    int firstTick;
    int endTick;

    data::FrameData* getFrameData() const { return record; }
};

// A direction variant of a motion while it is played: its frames with their times, and its areas at the present tick.
class AnimationDirection : public cocos2d::Ref, public cocos2d::InLineMemory {
public:
    explicit AnimationDirection(data::DirectionData* record); // null: nothing to show, and no areas
    ~AnimationDirection() override;

    data::DirectionData* getDirectionData() const { return mRecord; }
    const cocos2d::LineVector<AnimationTimeline>& getAnimationTimelineList() const { return mTimelines; }
    const AnimationTimeline* getTimeline(int id) const;        // the first with that id, or null
    const AnimationFrame* getAnimationFrame(int index) const { // null outside the list
        return index >= 0 && index < getFrameCount() ? &mFrames[index] : nullptr;
    }
    int getFrameCount() const { return static_cast<int>(mFrames.size()); }
    int getLength() const { return mFrames.empty() ? 0 : mLength; } // ticks; 0: the length of the picture file counts
    int getFrameIndexAt(int tick) const;                            // 0 without frames
    bool hasSounds() const { return mHasSounds; }

    // The timelines take their values of a tick. False when they already have these values.
    bool showTimelines(int tick);
    TickRange getTimelinesShown() const { return mTimelinesShown; } // the ticks for which the timelines' values hold

private:
    cocos2d::RefPtr<data::DirectionData> mRecord;
    cocos2d::LineVector<AnimationFrame> mFrames;
    cocos2d::LineVector<AnimationTimeline> mTimelines;
    TickRange mTimelinesShown{0, 0};
    int mLength = 1;
    bool mHasSounds = false;
};

} // namespace norv
