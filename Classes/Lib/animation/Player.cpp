#include "Lib/animation/Player.h"

#include "data/AnimationData.h"
#include "Lib/animation/AnimationMotion.h"
#include "Lib/animation/BasePlayer.h"
#include "Lib/animation/PlayerEffects.h"
#include "Lib/object/Object.h"

using namespace cocos2d;

namespace norv {

using data::DirectionData;

Player* Player::create(data::AnimationData* animation) {
    auto* player = new Player;
    return autoreleaseIf(player->init(animation), player);
}

// --- motions ---

bool Player::play(int motionId, int directionId, bool sameAction, bool copy) {
    AnimationMotion* running = mCurrentMotion;
    if (mLoopMode && running) {
        mPendingMotionId = motionId;
        mPendingDirectionId = directionId;
        return true;
    }
    const data::MotionData* record = mAnimationData->getMotionData(motionId);
    if (!record) return false;
    DirectionData* direction = record->getDirectionData(directionId);
    if (!direction) direction = record->getFirstDirectionData();

    choosePicture(direction);
    mBasePlayer->setObjectNode(copy ? nullptr : findObject());
    mBasePlayer->mSilent = copy;
    auto* motion = static_cast<AnimationMotion*>(mBasePlayer->getAnimationMotionList()->objectForKey(motionId));
    // A finished motion starts again. Otherwise a repeated action would show its last frame for ever.
    const bool goesOn = sameAction && motion == running && !motion->isAllAnimationFinished();
    mCurrentMotion = motion;
    mIsPlaying = true;
    motion->setDirection(direction);
    mCurrentDirection = motion->getCurrentDirection();
    mIsAutoGeneration = direction && direction->getAutoGeneration();
    if (!goesOn) motion->start();
    mPendingMotionId = mPendingDirectionId = -1;
    motion->update(0);
    return true;
}

Object* Player::findObject() const {
    auto* object = dynamic_cast<Object*>(getParent());
    return object && object->getPlayer() == this ? object : nullptr;
}

void Player::noteChange() {
    mStaleAreas &= ~watched;
    static std::mutex mutex; // threads share the wall steps of a large crowd
    const std::lock_guard lock(mutex);
    changed.push_back(mNumber);
}

void Player::update(float dt) {
    mCenterAtStart = getCenter();
    if (mCurrentMotion) mCurrentMotion->update(dt);
    if (mEffects) mEffects->update(dt);
    markAreasStale();
}

int Player::getCurrentDirectionNo() const {
    const AnimationDirection* direction = getCurrentDirection();
    return direction ? static_cast<int>(direction->getDirectionData()->getId()) : -1;
}

// --- drawing ---

void Player::visit(Renderer* renderer, const Mat4& parentTransform, uint32_t parentFlags) {
    if (!isVisible()) return;
    if (mBasePlayer) mBasePlayer->drawLook();
    if (!mNodesPlaced) placeNodes();
    if (mEffects && visitWithShaders(renderer, parentTransform, parentFlags)) return;
    Node::visit(renderer, parentTransform, parentFlags);
}

} // namespace norv
