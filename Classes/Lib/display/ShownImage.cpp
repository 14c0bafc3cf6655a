#include "Lib/display/ShownImage.h"

#include "data/ImageData.h"
#include "data/ObjectCommands_show.h"
#include "data/ProjectData.h"
#include "data/RunningGame.h"
#include "Lib/effects/TextureFile.h"
#include "Lib/scene/SceneLayer.h"
#include "Lib/values/Ticks.h"
#include "manager/input/InputManager.h"
#include "render/Sprite.h"
#include "render/Texture2D.h"

#include <utility>

using namespace cocos2d;

namespace norv {

Image::Image() = default;
Image::~Image() = default;

Image* Image::create(Object* object, data::ObjectCommandImageShowData* command) {
    auto* image = new Image;
    return autoreleaseIf(image->init(object, command), image);
}

bool Image::init(Object* object, data::ObjectCommandImageShowData* command) {
    mImageShowData = command;
    const data::ImageData* record = data::project()->getImageData(command->getImageId());
    Texture2D* texture = record ? getImageTexture(command->getImageId()) : nullptr;
    const Size size = texture ? texture->getContentSize() : Size();
    if (!texture || !ShownPicture::init(object, command, size)) return false;
    place(Sprite::createWithTexture(texture));
    if (!command->getDurationUnlimited()) {
        mEventTimer = EventTimer::create();
        mEventTimer->start(toSeconds(command->getDuration300()), nullptr);
    }
    return true;
}

void Image::update(float dt) {
    if (mEventTimer) mEventTimer->update(dt);
    ShownPicture::update(dt);
    getObjectLayer()->fade(getSprite());
}

bool Image::isOver() {
    const bool wasNew = std::exchange(mIsNew, false);
    const bool isConfirmed =
        mImageShowData->getCloseByOk() && !wasNew && InputManager::getInstance()->isTriggered(okKey);
    if (isConfirmed && mImageShowData->stopsObjects()) InputManager::getInstance()->forgetEvents();
    // The same key may have led the object to its next image already.
    if (isConfirmed && !mImageShowData->stopsObjects()) getSprite()->setVisible(false);
    const int state = mEventTimer ? mEventTimer->getState() : EventTimer::processing;
    return isConfirmed || state == EventTimer::idle || state == EventTimer::ending || hasActionChanged();
}

} // namespace norv
