#include "Lib/animation/GifPlayer.h"

#include "data/AnimationData.h"
#include "data/AnimationOnlyData.h"
#include "data/ImageData.h"
#include "data/ProjectData.h"
#include "data/RunningGame.h"
#include "render/Texture2D.h"

using namespace cocos2d;

namespace norv {

GifPlayer::GifPlayer(Player* player) : BasePlayer(player) { setAnchorPoint({0, 0}); }

GifPlayer* GifPlayer::create(Player* player) {
    auto* picture = new GifPlayer(player);
    return autoreleaseIf(picture->init(), picture);
}

bool GifPlayer::loadPicture(int pictureId, const char* animationName) {
    const data::ProjectData* project = data::project();
    data::ResourceData* file = mResource->getImage()
                                   ? static_cast<data::ResourceData*>(project->getImageData(pictureId))
                                   : project->getAnimationOnlyData(pictureId);
    const char* path = file->getFilename();
    mAnimation = path ? GifAnimation::create(path) : nullptr;
    setTexture(nullptr);
    return mAnimation != nullptr;
}

Size GifPlayer::measurePicture() const {
    return mAnimation ? Size(mAnimation->getWidth(), mAnimation->getHeight()) : Size();
}

void GifPlayer::showPicture(data::FrameData* frame, int tick) {
    if (!mAnimation) return;
    setTexture(mAnimation->getTexture(mAnimation->getFrameAt(tick % mAnimation->getLength())));
    setTextureRect({{}, getPictureSize()});
    setFlippedX(frame && frame->getFlipX());
    setFlippedY(frame && frame->getFlipY());
}

} // namespace norv
