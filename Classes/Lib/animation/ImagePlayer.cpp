#include "Lib/animation/ImagePlayer.h"

#include "data/AnimationData.h"
#include "data/ImageData.h"
#include "data/ProjectData.h"
#include "data/RunningGame.h"
#include "Lib/effects/TextureFile.h"
#include "render/Texture2D.h"

using namespace cocos2d;

namespace norv {

ImagePlayer::ImagePlayer(Player* player) : BasePlayer(player) { setAnchorPoint({0, 0}); }

ImagePlayer* ImagePlayer::create(Player* player) {
    auto* picture = new ImagePlayer(player);
    return autoreleaseIf(picture->init(), picture);
}

bool ImagePlayer::loadPicture(int pictureId, const char* animationName) {
    setTexture(mResource && mResource->getImage() ? getImageTexture(pictureId) : nullptr);
    return getTexture() != nullptr;
}

Size ImagePlayer::measurePicture() const {
    if (!getTexture()) return {};
    const data::ImageData* image = data::project()->getImageData(mPictureId);
    return image->getCellSize(static_cast<int>(mResource->getHDivCount()), static_cast<int>(mResource->getVDivCount()));
}

void ImagePlayer::showPicture(data::FrameData* frame, int tick) {
    if (!getTexture()) return;
    const Size& cell = getPictureSize();
    const float column = frame ? static_cast<float>(frame->getImageTileX()) : 0;
    const float row = frame ? static_cast<float>(frame->getImageTileY()) : 0;
    setTextureRect({column * cell.width, row * cell.height, cell.width, cell.height});
    setFlippedX(frame && frame->getFlipX());
    setFlippedY(frame && frame->getFlipY());
}

} // namespace norv
