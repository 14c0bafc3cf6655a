#include "data/AnimationData.h"
#include "data/AnimationOnlyData.h"
#include "data/ImageData.h"
#include "data/ProjectData.h"
#include "data/RunningGame.h"
#include "Lib/animation/AnimationMotion.h"
#include "Lib/animation/GifPlayer.h"
#include "Lib/animation/ImagePlayer.h"
#include "Lib/animation/Player.h"
#include "Lib/animation/SSPlayer.h"

#include <algorithm>

using namespace cocos2d;

namespace norv {

using data::AnimationOnlyData;
using data::ResourceInfoData;

namespace {

constexpr int unknownSet = -2; // a resource returns it when it has no picture for the set

enum Kind { sheet, gif, spriteAnimation };

Kind getKind(const ResourceInfoData* resource, int pictureId) {
    if (!resource) return sheet;
    const data::ProjectData* project = data::project();
    if (resource->getImage()) {
        data::ImageData* image = project->getImageData(pictureId);
        return image && GifAnimation::isGifFile(image->getFilename()) ? gif : sheet;
    }
    const AnimationOnlyData* file = project->getAnimationOnlyData(pictureId);
    const AnimationOnlyData::DataType type = file ? file->getDataType() : AnimationOnlyData::Unknown;
    if (type == AnimationOnlyData::Gif) return gif;
    return type == AnimationOnlyData::SpriteAnimation ? spriteAnimation : sheet; // of other types nothing is drawn
}

BasePlayer* createBasePlayer(Kind kind, Player* player) {
    if (kind == gif) return GifPlayer::create(player);
    if (kind == spriteAnimation) return SSPlayer::create(player);
    return ImagePlayer::create(player);
}

} // namespace

void Player::choosePicture(data::DirectionData* direction) {
    if (mBasePlayer && direction == mPictureDirection) return;
    mPictureDirection = direction;
    const ResourceInfoData* resource =
        direction ? mAnimationData->getResourceInfoData(direction->getResourceInfoId()) : nullptr;
    int pictureId = resource && mResourceSetId >= 0 ? resource->getImageIdByResourceSetId(mResourceSetId) : unknownSet;
    if (resource && pictureId == unknownSet) pictureId = resource->getImageId();

    const Kind kind = getKind(resource, pictureId);
    if (!mBasePlayer || kind != mPictureKind) {
        mPictureKind = kind;
        replaceBasePlayer(createBasePlayer(kind, this));
    }
    mBasePlayer->usePicture(resource, pictureId, direction);

    // The origin point is the drawn node's anchor: its own scale leaves that point where it is.
    const Size& size = mBasePlayer->getPictureSize();
    const Vec2 origin(-mBasePlayer->getOrigin().x, size.height - mBasePlayer->getOrigin().y);
    Node* drawn = getNodePlayer();
    drawn->setContentSize(size);
    drawn->setAnchorPoint({size.width > 0 ? origin.x / size.width : 0, size.height > 0 ? origin.y / size.height : 0});
    drawn->setPosition(origin);
    placementChanged();
}

void Player::replaceBasePlayer(BasePlayer* fresh) {
    if (BasePlayer* old = mBasePlayer) {
        fresh->takeOver(*old);
        getNodePlayer()->removeChild(old->getPictureNode());
    } else {
        fresh->makeMotions();
    }
    mBasePlayer = fresh;
    getNodePlayer()->addChild(fresh->getPictureNode());
}

// --- resource sets ---

void Player::setResourceSetId(int id) {
    if (id == mResourceSetId) return;
    mResourceSetId = id;
    if (!mCurrentMotion) return;
    data::DirectionData* direction = mCurrentDirection ? mCurrentDirection->getDirectionData() : nullptr;
    mPictureDirection = nullptr;
    choosePicture(direction);
    mCurrentMotion->setDirection(direction);
    mCurrentMotion->update(0);
}

void Player::setResourceSetName(const std::string& name) {
    const int id = getResourceSetIdByName(name);
    if (id >= 0) setResourceSetId(id);
}

int Player::getResourceSetIdByName(const std::string& name) const {
    const std::vector<std::string>& names = mAnimationData->getResourceSetNameList();
    const auto found = std::find(names.begin(), names.end(), name);
    return found == names.end() ? -1 : mAnimationData->getResourceSetIdList()[found - names.begin()];
}

} // namespace norv
