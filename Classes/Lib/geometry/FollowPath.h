#pragma once

#include "base/Vec2.h"

#include <memory>
#include <vector>

namespace norv {

namespace data {
class ObjectData;
}

// The way that a parent took lately, for a child that follows it with a delay: by time or by a length of the way. A
// ring of points in engine coordinates; when it is full, new points wait until old ones have been passed.
class FollowPath {
public:
    static std::unique_ptr<FollowPath> create(const data::ObjectData* definition); // null unless it follows so

    bool isNew() const { return mHead < 0; }
    cocos2d::Vec2 getNewest() const { return mPoints[mHead].position; } // unless it is new
    void shift(cocos2d::Vec2 way);                                      // all of it
    void begin(cocos2d::Vec2 from, cocos2d::Vec2 target);               // for a child that is not at its parent yet

    // Takes the parent's new place. Returns false when the child rests in this frame, else where it should be.
    bool follow(cocos2d::Vec2 target, float dt, float secondsPerFrame, cocos2d::Vec2* place);

private:
    struct Point {
        cocos2d::Vec2 position;
        float step = 0; // seconds or distance to the next point
    };
    int next(int index) const { return (index + 1) % static_cast<int>(mPoints.size()); }
    cocos2d::Vec2 followByTime(cocos2d::Vec2 target, float dt, float secondsPerFrame);
    bool followByLength(cocos2d::Vec2 target, cocos2d::Vec2* place);

    std::vector<Point> mPoints;
    int mHead = -1; // the newest point; -1 before the first one
    int mTail = -1;
    float mElapsed = 0; // since the child passed the tail
    bool mByTime = false;
    float mInterval = 0; // seconds or length
};

} // namespace norv
