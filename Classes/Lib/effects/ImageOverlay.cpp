#include "Lib/effects/ImageOverlay.h"

#include "base/Containers.h"
#include "Lib/effects/TextureFile.h"
#include "Lib/values/ValueTimers.h"

#include <algorithm>

using namespace cocos2d;

namespace norv {

PlayerSprite* PlayerSprite::create(int imageId) {
    Texture2D* texture = imageId < 0 ? nullptr : getImageTexture(imageId);
    if (!texture) return nullptr;
    auto* sprite = new PlayerSprite;
    sprite->mImageId = imageId;
    return autoreleaseIf(sprite->initWithTexture(texture), sprite);
}

PlayerSprite::PlayerSprite() : mOpacityValue(TimerFloat::create(0)) { setOpacity(0); }
PlayerSprite::~PlayerSprite() = default;

void PlayerSprite::fade(float opacity, float seconds) {
    mOpacityValue->setValue(std::clamp(opacity, 0.0f, 255.0f), seconds);
    if (seconds > 0) return;
    mOpacityValue->end();
    update(0);
}

void PlayerSprite::update(float dt) {
    mOpacityValue->update(dt);
    setOpacity(static_cast<uint8_t>(mOpacityValue->getValue()));
}

ImageOverlay::ImageOverlay() : mSprites(__Array::create()) { setCascadeOpacityEnabled(true); }
ImageOverlay::~ImageOverlay() = default;

void ImageOverlay::show(int imageId, float opacity, float seconds, int source) {
    PlayerSprite* shown = nullptr;
    for (PlayerSprite* sprite : walk<PlayerSprite>(mSprites)) {
        if (sprite->getImageId() == imageId && sprite->getSource() == source) shown = sprite;
    }
    if (!shown) {
        shown = PlayerSprite::create(imageId);
        if (!shown) return;
        shown->setSource(source);
        mSprites->addObject(shown);
        addChild(shown);
    }
    shown->setRemoving(false);
    shown->fade(opacity, seconds);
}

void ImageOverlay::removeAll(float seconds) {
    for (PlayerSprite* sprite : walk<PlayerSprite>(mSprites)) {
        sprite->setRemoving(true);
        sprite->fade(0, seconds);
    }
    dropFaded();
}

void ImageOverlay::removeAllOf(int source) {
    for (PlayerSprite* sprite : walk<PlayerSprite>(mSprites)) {
        if (sprite->getSource() != source) continue;
        sprite->setRemoving(true);
        sprite->fade(0, 0);
    }
    dropFaded();
}

void ImageOverlay::update(float dt) {
    for (PlayerSprite* sprite : walk<PlayerSprite>(mSprites)) sprite->update(dt);
    dropFaded();
}

void ImageOverlay::dropFaded() {
    for (int i = mSprites->count() - 1; i >= 0; --i) {
        auto* sprite = static_cast<PlayerSprite*>(mSprites->getObjectAtIndex(i));
        if (!sprite->getRemoving() || sprite->getOpacityValue()->getValue() > 0) continue;
        removeChild(sprite);
        mSprites->removeObjectAtIndex(i);
    }
}

} // namespace norv
