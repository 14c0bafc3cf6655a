#pragma once

#include "base/LineMemory.h"
#include "Lib/animation/BasePlayer.h"
#include "Lib/geometry/Vertex4.h"

#include <vector>

namespace norv {

class Object;

// How an object's animation and wall areas stood half-way in a frame.
struct MiddleFrame {
    bool changed = false; // physics has turned the object, so the wall areas below count
    cocos2d::Vec2 position;
    float centerRotation = 0;
    BasePlayer::Transform transform;
    std::vector<Vertex4> wallList;
};

// Two half-way frames in turn: one is filled in the current frame, the other is read.
class MiddleFrameStock : public cocos2d::InLineMemory {
public:
    bool init(Object* owner);
    MiddleFrame* getUpdatedMiddleFrame() { return &mFrames[1 - mIndex]; }
    const MiddleFrame& getFrame(int place) const { return mFrames[place]; }
    int getIndex() const { return mIndex; } // the place of the frame that is filled
    void restore(int index, const std::vector<MiddleFrame>& frames);
    void updateEnterframe(); // each frame before phase 1
    void updateAnimation();
    void updatePhysics(); // this and updateWall: after the physics step
    void updateWall();

    // --- only for plug-ins: no part of the program calls these ---
    MiddleFrame* getUpdatingMiddleFrame() { return &mFrames[mIndex]; }

private:
    Object* mOwner = nullptr;
    int mIndex = 0;
    MiddleFrame mFrames[2];
};

} // namespace norv
