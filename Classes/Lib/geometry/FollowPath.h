#pragma once

#include "base/Rect.h"

#include <memory>
#include <vector>

namespace norv {

namespace data {
class ObjectData;
}

// The latest way of a parent, for a child that follows with a delay in time or distance. The points form a ring, in
// engine coordinates. When the ring is full, new points wait until the child has passed old ones.
class FollowPath {
public:
    // Null unless the definition asks for such a delay.
    static std::unique_ptr<FollowPath> create(const data::ObjectData* definition);

    bool isNew() const { return mHead < 0; }
    // Moves all points when the parent is set farther away than the reach. Gives how far.
    cocos2d::Vec2 leap(cocos2d::Vec2 target, cocos2d::Size reach);
    std::vector<cocos2d::Vec2> getWay() const; // from the child to its parent
    // For a child that isn't at its parent yet.
    void begin(const std::vector<cocos2d::Vec2>& way, float secondsPerFrame);
    void resume(const std::vector<cocos2d::Vec2>& way, float secondsPerFrame); // with the way of a saved game

    // Takes the parent's new place. Gives false when the child rests in this frame, else the child's new place.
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
    cocos2d::Vec2 mTarget; // the parent's place in the last frame
    cocos2d::Vec2 mStep;   // how far the parent went then; leaps don't count
    int mHead = -1;        // the newest point; -1 before the first one
    int mTail = -1;
    float mElapsed = 0; // since the child passed the last point
    bool mByTime = false;
    float mInterval = 0; // seconds or distance by which the child follows
};

} // namespace norv
