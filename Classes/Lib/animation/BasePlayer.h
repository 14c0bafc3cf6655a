#pragma once

#include "base/Color.h"
#include "base/Containers.h"
#include "base/LineMemory.h"
#include "base/Rect.h"
#include "Lib/object/ObjectRef.h"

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
// motions and the transform of the frame on show. It is no engine object, because its kinds derive from different
// sprites. It lives as long as its picture node, and the player replaces it when a direction needs another kind.
class BasePlayer : public cocos2d::InLineMemory {
public:
    // A frame's own transform. Offset and centre have y downward, the centre counts from the origin point.
    struct Transform {
        cocos2d::Vec2 scale{1, 1};
        float rotation = 0;
        cocos2d::Vec2 offset;
        cocos2d::Vec2 center;
        bool operator==(const Transform&) const = default;
    };

    explicit BasePlayer(Player* player) : mPlayer(player) {}
    BasePlayer(const BasePlayer&) = delete;
    BasePlayer& operator=(const BasePlayer&) = delete;
    virtual ~BasePlayer() = default;

    // Picture and areas follow a change at once; the next step of the motion writes the frame's values again.
    const Transform& getFrameTransform() const { return mTransform; }
    const cocos2d::Vec2& getInnerScale() const { return mTransform.scale; }
    void setInnerScale(const cocos2d::Vec2& scale) { change(&Transform::scale, scale); }
    float getInnerRotation() const { return mTransform.rotation; }
    void setInnerRotation(float degrees) { change(&Transform::rotation, degrees); }
    const cocos2d::Vec2& getOffset() const { return mTransform.offset; }
    void setOffset(const cocos2d::Vec2& offset) { change(&Transform::offset, offset); }
    const cocos2d::Vec2& getCenter() const { return mTransform.center; }
    void setCenter(const cocos2d::Vec2& center) { change(&Transform::center, center); }

    cocos2d::__Dictionary* getAnimationMotionList() const { return mMotions; } // AnimationMotion by id
    AnimationMotion* getCurrentAnimationMotion() const;                        // null before the first play
    void changeDirection(data::DirectionData* direction);                      // the motion goes on
    int getFixedFrame() const;                                                 // -1 without motion
    void setFixedFrame(int frame, bool now);                                   // now: shown before the next update

    Object* getObjectNode() const { return mObjectNode.get(); } // the object whose own player this is
    void setObjectNode(const Object* object) { mObjectNode = object; }

    // The way from the origin point to the picture's upper left corner, y upward.
    const cocos2d::Vec2& getOrigin() const { return mOrigin; }
    const cocos2d::Size& getPictureSize() const { return mPictureSize; }

    // --- what each kind does ---
    virtual cocos2d::Node* getPictureNode() = 0;
    virtual int getPictureLength() const { return 0; }          // ticks that the file's own animation lasts
    virtual int getPictureTick(int picture) const { return 0; } // its first tick; beyond the last picture: as the last
    // The id is that of an image or of an animation-only resource, as the resource says. False when there is nothing to
    // show.
    virtual bool loadPicture(int pictureId, const char* animationName) = 0;
    virtual void showPicture(data::FrameData* frame, int tick) = 0; // frame null: the direction has no frames
    // For parts of a file that go by their own time: the seconds that passed, also while a frame is held.
    virtual void advance(float dt) {}
    virtual void restart() {}
    virtual void copyTime(const BasePlayer& other) {}

protected:
    virtual cocos2d::Size measurePicture() const = 0; // zero without picture
    void drawAgain() { mLookDrawn = false; }          // the picture changes also when the frame doesn't

    const data::ResourceInfoData* mResource = nullptr;
    int mPictureId = -1;

private:
    friend class AnimationMotion;
    friend class Player;

    struct Look {
        data::FrameData* frame = nullptr;
        int tick = 0;
        cocos2d::Color3B color = cocos2d::Color3B::WHITE;
        uint8_t opacity = 255;
    };

    template<class Value>
    void change(Value Transform::*member, const Value& value) {
        mTransform.*member = value;
        frameTransformChanged();
    }
    void frameTransformChanged();
    void show(const Transform& transform, const Look& look);
    void drawLook(); // hands the look to the picture node; only visible players need that

    void makeMotions();
    void takeOver(const BasePlayer& old);
    void usePicture(const data::ResourceInfoData* resource, int pictureId, data::DirectionData* direction);
    cocos2d::Size getSizeWithoutPicture(data::DirectionData* direction) const;

    Player* mPlayer;
    Transform mTransform;
    Look mLook;
    bool mLookDrawn = false;
    bool mSilent = false; // frames start no sounds
    cocos2d::Size mPictureSize;
    cocos2d::Vec2 mOrigin;
    ObjectRef mObjectNode;
    cocos2d::RefPtr<cocos2d::__Dictionary> mMotions;
    std::string mAnimationName;
};

} // namespace norv
