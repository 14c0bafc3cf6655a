#pragma once

#include "Lib/values/Property.h"

#include "base/Vec2.h"

namespace norv {

// How far an object had come on its course when it was saved.
class CourseMoveLoadData : public cocos2d::Ref {
public:
    static CourseMoveLoadData* create() { return cocos2d::autoreleaseIf(true, new CourseMoveLoadData); }

    NORV_PROPERTY(bool, IsFirst, false)
    NORV_PROPERTY(float, MoveDist, 0)
    NORV_PROPERTY(int, CurrentPointId, 0)
    NORV_PROPERTY(int, CurrentPointIdx, 0)
    NORV_PROPERTY(int, LoopCount, 0)
    NORV_PROPERTY(bool, ReverseMove, false)
    NORV_PROPERTY(bool, ReverseCourse, false)
    NORV_PROPERTY(cocos2d::Vec2, Move, {})
    NORV_PROPERTY(cocos2d::Vec2, CurrentPos, {})
};

} // namespace norv
