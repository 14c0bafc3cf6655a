#pragma once

#include "Lib/values/Property.h"

#include "base/Vec2.h"

namespace norv {

// How far an object or a camera has come on a course. The course knows nothing of its followers.
class CourseProgress {
public:
    NORV_PROPERTY(bool, IsFirst, false)     // the next step puts the follower on the course
    NORV_PROPERTY(float, MoveDist, 0)       // from the course's first point
    NORV_PROPERTY(int, CurrentPointId, 0)   // the point at which the follower starts
    NORV_PROPERTY(int, CurrentPointIdx, 0)  // the last point that the follower has reached
    NORV_PROPERTY(int, LoopCount, 0)        // rounds done
    NORV_PROPERTY(bool, ReverseMove, false) // the follower has turned back
    NORV_PROPERTY(bool, ReverseCourse, false)
    NORV_PROPERTY(cocos2d::Vec2, Move, {})       // of the last frame, engine axes
    NORV_PROPERTY(cocos2d::Vec2, CurrentPos, {}) // engine coordinates
};

// How far an object had come on its course when it was saved.
class CourseMoveLoadData : public cocos2d::Ref, public CourseProgress {
public:
    static CourseMoveLoadData* create(const CourseProgress& progress = {}) {
        auto* data = new CourseMoveLoadData;
        static_cast<CourseProgress&>(*data) = progress;
        return cocos2d::autoreleaseIf(true, data);
    }
};

} // namespace norv
