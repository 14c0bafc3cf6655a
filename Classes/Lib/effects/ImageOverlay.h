#pragma once

#include "Lib/values/Property.h"
#include "render/Sprite.h"

namespace cocos2d {
class __Array;
}

namespace norv {

class TimerFloat;

// One image of an overlay, in its own size.
class PlayerSprite : public cocos2d::Sprite {
public:
    static PlayerSprite* create(int imageId); // null when the image can't be loaded
    PlayerSprite();
    ~PlayerSprite() override;
    void fade(float opacity, float seconds); // 0 to 255; at once without a time
    void update(float dt) override;

    NORV_PROPERTY(int, ImageId, -1)
    NORV_RETAINED(TimerFloat, OpacityValue)
    NORV_PROPERTY(bool, Removing, false) // goes as soon as it can't be seen any more
};

// Images laid over the middle of something, each in its own size and with its own fading. Stands where that middle is.
class ImageOverlay : public cocos2d::Node {
public:
    static ImageOverlay* create() { return cocos2d::autoreleaseIf(true, new ImageOverlay); }

    void show(int imageId, float opacity, float seconds); // one that is there already goes to the new opacity
    void removeAll(float seconds);                        // when they have faded
    void update(float dt) override;
    cocos2d::__Array* getSprites() const { return mSprites; } // PlayerSprite

protected:
    ImageOverlay();
    ~ImageOverlay() override;

private:
    void dropFaded();
    cocos2d::RefPtr<cocos2d::__Array> mSprites;
};

} // namespace norv
