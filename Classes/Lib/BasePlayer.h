#pragma once

#include "base/Color.h"
#include "base/Containers.h"
#include "base/Rect.h"

#include <string>

namespace cocos2d {
class Node;
}

namespace norv {

class AnimationMotion;
class Player;

namespace data {
class AnimationData;
class DirectionData;
class FrameData;
class ResourceInfoData;
} // namespace data

// The part of a player that knows a kind of picture file: sprite sheets, GIF files, sprite animations. It holds the
// motions and the transform of the frame on show. No engine object, because its kinds derive from different sprites: it
// lives as long as its picture node, and the player replaces it when a motion needs another kind.
class BasePlayer {
public:
    // What a frame does to the picture; offset and centre have y downward, the centre counts from the origin point.
    struct Transform {
        cocos2d::Vec2 scale{1, 1};
        float rotation = 0;
        cocos2d::Vec2 offset;
        cocos2d::Vec2 center;
        bool operator==(const Transform&) const = default;
    };
    struct Look {
        data::FrameData* frame = nullptr; // null in a direction without frames
        int tick = 0;
        cocos2d::Color3B color = cocos2d::Color3B::WHITE;
        uint8_t opacity = 255;
    };

    explicit BasePlayer(Player* player);
    BasePlayer(const BasePlayer&) = delete;
    BasePlayer& operator=(const BasePlayer&) = delete;
    virtual ~BasePlayer();

    // Picture and areas follow at once. The next step of the motion writes the frame's own values again.
    const cocos2d::Vec2& getInnerScale() const { return mTransform.scale; }
    void setInnerScale(const cocos2d::Vec2& scale) { change(&Transform::scale, scale); }
    float getInnerRotation() const { return mTransform.rotation; }
    void setInnerRotation(float degrees) { change(&Transform::rotation, degrees); }
    const cocos2d::Vec2& getOffset() const { return mTransform.offset; }
    void setOffset(const cocos2d::Vec2& offset) { change(&Transform::offset, offset); }
    const cocos2d::Vec2& getCenter() const { return mTransform.center; }
    void setCenter(const cocos2d::Vec2& center) { change(&Transform::center, center); }

    cocos2d::__Dictionary* getAnimationMotionList() const { return mMotions; }    // AnimationMotion by id
    AnimationMotion* getCurrentAnimationMotion() const { return mCurrentMotion; } // null before the first play
    void changeDirection(data::DirectionData* direction);                         // the motion goes on in it
    int getFixedFrame() const;                                                    // -1 without motion
    void setFixedFrame(int frame, bool now);

    cocos2d::Node* getObjectNode() const { return mObjectNode; } // the object whose own player this is, not retained
    void setObjectNode(cocos2d::Node* object) { mObjectNode = object; }

    const cocos2d::Vec2& getOrigin() const {
        return mOrigin;
    } // of the picture's upper left corner, from the origin
      // point, y upward
    const cocos2d::Size& getPictureSize() const { return mPictureSize; }

    // --- what the kinds do ---
    virtual cocos2d::Node* getPictureNode() = 0;
    virtual int getPictureLength() const { return 0; }          // ticks that the file's own animation lasts
    virtual int getPictureTick(int picture) const { return 0; } // when it begins; beyond the last: as the last
    virtual bool loadPicture(int pictureId, const char* animationName) = 0; // false: there is nothing to show
    virtual void showPicture(data::FrameData* frame, int tick) = 0;

protected:
    virtual cocos2d::Size measurePicture(const data::ResourceInfoData& resource) const = 0; // zero without picture

private:
    friend class AnimationMotion;
    friend class Player;

    template<class Value>
    void change(Value Transform::*member, const Value& value) {
        mTransform.*member = value;
        transformChanged();
    }
    void transformChanged();
    void usePicture(data::ResourceInfoData* resource, int pictureId, data::DirectionData* direction);
    cocos2d::Size getSizeWithoutPicture(data::ResourceInfoData* resource, int pictureId,
                                        data::DirectionData* direction) const;
    void takeOver(BasePlayer& old);
    void drawLook();

    Player* mPlayer;
    AnimationMotion* mCurrentMotion = nullptr;
    Transform mTransform;
    Look mLook;
    bool mLookDrawn = false; // the picture node shows it
    cocos2d::Size mPictureSize;
    cocos2d::Vec2 mOrigin;
    cocos2d::Node* mObjectNode = nullptr;
    bool mIsSilent = false; // plays no sounds
    cocos2d::RefPtr<cocos2d::__Dictionary> mMotions;
    int mPictureId = -1;
    std::string mAnimationName;
};

} // namespace norv
