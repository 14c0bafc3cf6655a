#pragma once

#include "base/Containers.h"
#include "base/Rect.h"

namespace cocos2d {
class Node;
}

namespace norv {

class AnimationMotion;
class Player;

namespace data {
class DirectionData;
class FrameData;
} // namespace data

// The part of a player that knows a kind of picture file: sprite sheets, GIF files, sprite animations. It runs the
// motions and holds the transform of the frame on show. No engine object: its kinds derive from different sprites.
class BasePlayer {
public:
    virtual ~BasePlayer() = default;

    // The frame's own transform; offset and centre have y downward. Setting marks the player's areas stale.
    cocos2d::Vec2 getInnerScale() const { return mInnerScale; }
    void setInnerScale(cocos2d::Vec2 scale);
    float getInnerRotation() const { return mInnerRotation; }
    void setInnerRotation(float degrees);
    cocos2d::Vec2 getOffset() const { return mOffset; }
    void setOffset(cocos2d::Vec2 offset);
    cocos2d::Vec2 getCenter() const { return mCenter; }
    void setCenter(cocos2d::Vec2 center);

    cocos2d::__Dictionary* getAnimationMotionList() const { return mMotions; }
    AnimationMotion* getCurrentAnimationMotion() const { return mCurrentMotion; } // null before the first play
    void changeDirection(data::DirectionData* direction);                         // the motion goes on in it
    int getFixedFrame() const;                                                    // -1 without motion
    void setFixedFrame(int frame, bool now);

    cocos2d::Node* getObjectNode() const { return mObjectNode; } // the object whose own player this is, not retained
    void setObjectNode(cocos2d::Node* object) { mObjectNode = object; }

    cocos2d::Vec2 getOrigin() const; // of the picture's top-left corner from the origin point, y upward
    virtual cocos2d::Size getPictureSize() const = 0;
    virtual int getPictureLength() const { return 0; } // ticks
    virtual int getPictureTick(int picture) const { return 0; }
    virtual void showPicture(data::FrameData* frame, int tick) = 0;
    virtual bool loadPicture(int pictureId, const char* animationName) = 0;

protected:
    friend class Player;
    Player* mPlayer = nullptr;
    cocos2d::RefPtr<cocos2d::__Dictionary> mMotions;
    AnimationMotion* mCurrentMotion = nullptr;
    cocos2d::Node* mObjectNode = nullptr;
    cocos2d::Vec2 mInnerScale{1, 1};
    float mInnerRotation = 0;
    cocos2d::Vec2 mOffset;
    cocos2d::Vec2 mCenter;
};

} // namespace norv
