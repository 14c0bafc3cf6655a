#pragma once

#include "base/Rect.h"
#include "Lib/geometry/Interpolation.h"

namespace norv {

namespace data {
class TimelineInfoData;
}

// One area or connection point of the playing direction, at the moment on show.
class AnimationTimeline {
public:
    explicit AnimationTimeline(data::TimelineInfoData* record);

    data::TimelineInfoData* getTimelineInfoData() const { return mRecord; } // lives as long as the animation
    int getId() const { return mId; }
    int getType() const { return mType; }                  // 0 wall, 1 hit, 2 attack, 3 connection
    const cocos2d::Rect& getRect() const { return mRect; } // in the picture, y downward; zero unless valid
    bool getValid() const { return mValid; }
    bool getBackside() const { return mBackside; }

    TickRange show(int tick); // takes the values of that tick and returns how long they hold

private:
    data::TimelineInfoData* mRecord;
    int mId;
    int mType;
    cocos2d::Rect mRect;
    bool mValid = false;
    bool mBackside = false;
};

} // namespace norv
