#include "Lib/animation/AnimationMotion.h"

#include "data/AnimationData.h"
#include "Lib/animation/BasePlayer.h"
#include "Lib/animation/Player.h"
#include "Lib/object/MiddleFrameStock.h"
#include "Lib/object/Object.h"
#include "Lib/values/Clock.h"
#include "manager/AudioManager.h"

#include <algorithm>
#include <cmath>

namespace norv {

using data::FrameData;

namespace {

constexpr double ticksPerSecond = 300;
constexpr double tolerance = 0.01; // ticks: steps in single precision must not cost a frame

uint8_t toByte(float value) { return static_cast<uint8_t>(std::clamp(value, 0.0f, 255.0f) + 0.5f); }

} // namespace

AnimationMotion::AnimationMotion(data::MotionData* record, Player* player)
    : mIsReverse(record->mReversePlay), mRecord(record), mPlayer(player) {}
AnimationMotion::~AnimationMotion() = default;

void AnimationMotion::start() {
    mElapsed = 0;
    mPosition = -1;
    mPassesDone = 0;
    mFixedFrame = -1;
    mIgnored = false;
    mPlayer->getBasePlayer()->restart();
    showAgain();
}

void AnimationMotion::setDirection(data::DirectionData* direction) {
    showAgain();
    if (!direction || !mDirection || mDirection->getDirectionData() != direction) mDirection = findDirection(direction);
    mLength = 1;
    mHasSounds = false;
    mHasMovingFile = mPlayer->getBasePlayer()->getPictureLength() > 0;
    if (!mDirection) return;
    const bool hasFrames = mDirection->getFrameCount() > 0;
    mLength = hasFrames ? mDirection->getLength() : std::max(1, mPlayer->getBasePlayer()->getPictureLength());
    mHasSounds = mDirection->hasSounds();
}

AnimationDirection* AnimationMotion::findDirection(data::DirectionData* record) {
    if (!record) return nullptr;
    for (AnimationDirection* known : mDirections) {
        if (known->getDirectionData() == record) return known;
    }
    return mDirections.emplace_back(cocos2d::RefPtr<AnimationDirection>::adopt(new AnimationDirection(record)));
}

// --- time ---

int AnimationMotion::getPassCount() const { return std::max(1, static_cast<int>(mRecord->mLoopCount)); }

int AnimationMotion::getPassesPlayed() const { return static_cast<int>((mElapsed + tolerance) / mLength); }

bool AnimationMotion::getReachedLastFrame() const { return mElapsed >= mLength - tolerance; }

bool AnimationMotion::isAllAnimationFinished() const {
    return !mRecord->mInfiniteLoop && getReachedLastFrame() && getPassesPlayed() >= getPassCount() - mPassesDone;
}

void AnimationMotion::update(float dt) {
    const double ticks = std::min<double>(dt * ticksPerSecond, 1e9); // at any game speed an int can count the passes
    if (mHasMovingFile && ticks > 0 && !mIgnored) mPlayer->getBasePlayer()->advance(dt);
    if (!(ticks > 0) || mIgnored || mFixedFrame >= 0) return show(getTickOnShow());

    const int previous = mPosition;
    const bool wrapped = getReachedLastFrame() && beginNextPass();
    mPosition = std::min(static_cast<int>(mElapsed + tolerance), mLength - 1);
    mElapsed += ticks;
    if (frameRate.steps >= 2) showMiddleFrame(wrapped ? -1 : previous);
    show(getTickOnShow());
    if (mHasSounds) playSounds(previous, wrapped);
}

// False when no pass is left: the last moment stays.
bool AnimationMotion::beginNextPass() {
    const int played = getPassesPlayed();
    if (!mRecord->mInfiniteLoop) {
        if (played >= getPassCount() - mPassesDone) {
            mPassesDone = getPassCount();
            mElapsed = mLength;
            return false;
        }
        mPassesDone += played;
    }
    mElapsed -= static_cast<double>(played) * mLength;
    return true;
}

void AnimationMotion::copyFrame(const AnimationMotion* other) {
    mElapsed = other->mElapsed;
    mPosition = other->mPosition;
    mPassesDone = other->mPassesDone;
    mFixedFrame = other->mFixedFrame;
    mPlayer->getBasePlayer()->copyTime(*other->mPlayer->getBasePlayer());
    showAgain();
}

// --- frames ---

int AnimationMotion::getTickOnShow() const {
    const int last = mLength - 1;
    const int position = std::clamp(mPosition, 0, last);
    return mIsReverse ? last - position : position;
}

int AnimationMotion::getCurrentFrameNo() const {
    return mDirection && mDirection->getFrameCount() ? getIndexOnShow() : 0;
}

int AnimationMotion::getIndexOnShow() const {
    if (!mDirection) return 0;
    const int tick = getTickOnShow();
    if (const int count = mDirection->getFrameCount())
        return mFixedFrame >= 0 ? std::min(mFixedFrame, count - 1) : mDirection->getFrameIndexAt(tick);
    int picture = 0;
    while (getTicks(picture).end <= tick) ++picture;
    return picture;
}

TickRange AnimationMotion::getTicks(int index) const {
    if (mDirection && mDirection->getFrameCount()) {
        const AnimationFrame* frame = mDirection->getAnimationFrame(std::min(index, mDirection->getFrameCount() - 1));
        return {frame->firstTick, frame->endTick};
    }
    const BasePlayer& file = *mPlayer->getBasePlayer();
    index = std::min(index, mLength); // no picture is shorter than a tick
    const int start = file.getPictureTick(index), next = file.getPictureTick(index + 1);
    return {start, next > start ? next : mLength};
}

// The first position of these ticks in playing order.
int AnimationMotion::getFirstPosition(TickRange ticks) const {
    return std::clamp(mIsReverse ? mLength - ticks.end : ticks.start, 0, mLength - 1);
}

void AnimationMotion::setFixedFrame(int frame) {
    if (frame == mFixedFrame) return;
    if (frame == -2) {
        mFixedFrame = getIndexOnShow();
    } else {
        mFixedFrame = std::max(frame, -1);
        if (mFixedFrame >= 0) mElapsed = mPosition = getFirstPosition(getTicks(mFixedFrame));
    }
    showAgain();
}

void AnimationMotion::change(int tick) {
    BasePlayer& player = *mPlayer->getBasePlayer();
    BasePlayer::Transform transform;
    BasePlayer::Look look;
    look.tick = tick;
    mShown = {};
    if (mDirection && mDirection->getFrameCount()) readFrame(tick, &transform, &look);
    if (mDirection) {
        if (mDirection->showTimelines(tick)) mPlayer->shapesChanged();
        mShown.narrow(mDirection->getTimelinesShown());
    }
    if (player.getPictureLength() > 0 || !mShown.holds(tick)) mShown = {tick, tick + 1};
    player.show(transform, look);
}

void AnimationMotion::readFrame(int tick, BasePlayer::Transform* transform, BasePlayer::Look* look) {
    const int index = getIndexOnShow();
    const auto record = [&](int i) -> const FrameData* {
        const AnimationFrame* frame = mDirection->getAnimationFrame(i);
        return frame ? frame->record : nullptr;
    };
    const TickRange ticks = getTicks(index);
    const float share =
        static_cast<float>(tick - ticks.start) / static_cast<float>(std::max(1, ticks.end - ticks.start));
    const Blend<FrameData> blend{record(index - 1),          record(index),
                                 record(index + 1),          record(index + 2),
                                 record(index)->mInterpType, std::clamp(share, 0.0f, 1.0f)};
    constexpr float percent = 0.01f;
    transform->scale = {blend(&FrameData::mScalingX) * percent, blend(&FrameData::mScalingY) * percent};
    transform->rotation = blend(&FrameData::mRotation);
    transform->offset = {blend(&FrameData::mOffsetX), blend(&FrameData::mOffsetY)};
    transform->center = {blend(&FrameData::mCenterX), blend(&FrameData::mCenterY)};
    look->frame = mDirection->getAnimationFrame(index)->record;
    look->color = {toByte(blend(&FrameData::mR)), toByte(blend(&FrameData::mG)), toByte(blend(&FrameData::mB))};
    look->opacity = toByte(blend(&FrameData::mAlpha));
    mShown.narrow(blend.isMoving() ? TickRange{tick, tick + 1} : ticks);
}

void AnimationMotion::updateTransform() { mPlayer->placementChanged(); }

// --- what a step tells other parts ---

// In a frame of two halves, walls look at the moment in the middle, too.
void AnimationMotion::showMiddleFrame(int previousPosition) {
    Object* object = mPlayer->getBasePlayer()->getObjectNode();
    if (!object) return;
    const int position = mPosition;
    if (previousPosition >= 0) mPosition = (previousPosition + position) / 2;
    show(getTickOnShow());
    object->getMiddleFrameStock().updateAnimation();
    mPosition = position;
}

// Plays the sounds of every frame whose first moment was reached by this step, with frames that it stepped over.
void AnimationMotion::playSounds(int previousPosition, bool wrapped) const {
    if (mPlayer->getBasePlayer()->mSilent) return;
    Object* object = mPlayer->getBasePlayer()->getObjectNode();
    auto* sounds = AudioManager::getInstance();
    for (int i = 0; i < mDirection->getFrameCount(); ++i) {
        const TickRange ticks = getTicks(i);
        const int first = getFirstPosition(ticks);
        const bool begins =
            wrapped ? first > previousPosition || first <= mPosition : first > previousPosition && first <= mPosition;
        if (!begins || ticks.start == ticks.end) continue;
        const FrameData& frame = *mDirection->getAnimationFrame(i)->record;
        const int se = frame.mPlaySe ? frame.mPlaySeId : -1, voice = frame.mPlayVoice ? frame.mPlayVoiceId : -1;
        if (se >= 0) object ? object->playSeObject(se) : void(sounds->playSe(se));
        if (voice >= 0) object ? object->playVoiceObject(voice) : void(sounds->playVoice(voice));
    }
}

} // namespace norv
