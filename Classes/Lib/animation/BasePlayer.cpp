#include "Lib/animation/BasePlayer.h"

#include "data/AnimationData.h"
#include "data/AnimationOnlyData.h"
#include "data/ProjectData.h"
#include "data/RunningGame.h"
#include "graph/Node.h"
#include "Lib/animation/AnimationMotion.h"
#include "Lib/animation/Player.h"

using namespace cocos2d;

namespace norv {

// --- motions ---

void BasePlayer::makeMotions() {
    mMotions = __Dictionary::create();
    for (data::MotionData* record : walk<data::MotionData>(mPlayer->getAnimationData()->getMotionList())) {
        const auto motion = RefPtr<AnimationMotion>::adopt(new AnimationMotion(record, mPlayer));
        mMotions->setObject(motion, static_cast<int>(record->getId()));
    }
}

void BasePlayer::takeOver(const BasePlayer& old) {
    mMotions = old.mMotions;
    mTransform = old.mTransform;
    mLook = old.mLook;
    mObjectNode = old.mObjectNode;
    mSilent = old.mSilent;
}

AnimationMotion* BasePlayer::getCurrentAnimationMotion() const { return mPlayer->getCurrentMotion(); }

void BasePlayer::changeDirection(data::DirectionData* direction) {
    const AnimationMotion* motion = getCurrentAnimationMotion();
    if (!motion || !direction) return;
    mPlayer->play(static_cast<int>(motion->getMotionData()->getId()), static_cast<int>(direction->getId()), true,
                  mSilent);
}

int BasePlayer::getFixedFrame() const {
    const AnimationMotion* motion = getCurrentAnimationMotion();
    return motion ? motion->getFixedFrame() : -1;
}

void BasePlayer::setFixedFrame(int frame, bool now) {
    AnimationMotion* motion = getCurrentAnimationMotion();
    if (!motion) return;
    motion->setFixedFrame(frame);
    if (now) motion->update(0);
}

// --- the frame on show ---

void BasePlayer::frameTransformChanged() {
    mPlayer->placementChanged();
    if (AnimationMotion* motion = getCurrentAnimationMotion()) motion->showAgain();
}

void BasePlayer::show(const Transform& transform, const Look& look) {
    if (mTransform != transform) {
        mTransform = transform;
        mPlayer->placementChanged();
    }
    mLook = look;
    mLookDrawn = false;
}

void BasePlayer::drawLook() {
    if (mLookDrawn) return;
    mLookDrawn = true;
    Node* node = getPictureNode();
    node->setColor(mLook.color);
    node->setOpacity(mLook.opacity);
    showPicture(mLook.frame, mLook.tick);
}

// --- the picture ---

void BasePlayer::usePicture(const data::ResourceInfoData* resource, int pictureId, data::DirectionData* direction) {
    std::string name = direction ? direction->getAnimationName() : "";
    if (name.empty()) name = mPlayer->getAnimationData()->getAnimationName();
    const bool sameList = resource && mResource && resource->getImage() == mResource->getImage();
    const bool loaded = sameList && pictureId == mPictureId && name == mAnimationName;
    mResource = resource;
    mPictureId = pictureId;
    mAnimationName = std::move(name);
    if (!loaded) loadPicture(pictureId, mAnimationName.c_str());

    mPictureSize = measurePicture();
    if (mPictureSize == Size::ZERO) mPictureSize = getSizeWithoutPicture(direction);
    mOrigin = mPlayer->getAnimationData()->calcOriginPosition(mPictureSize);
    mLookDrawn = false;
}

// A missing file still leaves the walls in their place.
Size BasePlayer::getSizeWithoutPicture(data::DirectionData* direction) const {
    if (mResource && !mResource->getImage()) {
        const auto* file = data::project()->getAnimationOnlyData(mPictureId);
        if (const auto* animation = file ? file->getAnimationInfoData(mAnimationName) : nullptr) {
            return Size(animation->getImageWidth(), animation->getImageHeight());
        }
    }
    return direction ? Size(direction->getImageWidth(), direction->getImageHeight()) : Size();
}

} // namespace norv
