#pragma once

#include "Lib/effects/FilterSource.h"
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
    void fade(float opacity, float seconds); // opacity from 0 to 255; changes at once when seconds is 0
    void update(float dt) override;

    NORV_PROPERTY(int, ImageId, -1)
    NORV_RETAINED(TimerFloat, OpacityValue)
    NORV_PROPERTY(bool, Removing, false) // the image is removed as soon as it is invisible
    NORV_PROPERTY(int, Source, ofCommand)
};

// Images laid over the middle of an owner, such as an object or the screen. Each has its own size and its own fading.
// The node stands at the owner's middle.
class ImageOverlay : public cocos2d::Node {
public:
    static ImageOverlay* create() { return cocos2d::autoreleaseIf(true, new ImageOverlay); }

    // An image that this source shows already fades to the new opacity.
    void show(int imageId, float opacity, float seconds, int source = ofCommand);
    void removeAll(float seconds); // images are removed when they have faded
    void removeAllOf(int source);  // at once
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
