#include "Lib/object/MiddleFrameStock.h"

#include "data/ObjectData.h"
#include "data/TimelineInfoData.h"
#include "Lib/animation/Player.h"
#include "Lib/geometry/Direction.h"
#include "Lib/object/Object.h"

#include <algorithm>

using namespace cocos2d;

namespace norv {

bool MiddleFrameStock::init(Object* owner) {
    mOwner = owner;
    updateEnterframe();
    return true;
}

void MiddleFrameStock::restore(int index, const std::vector<MiddleFrame>& frames) {
    if (frames.size() != std::size(mFrames)) return;
    mIndex = index == 1;
    std::copy(frames.begin(), frames.end(), mFrames);
}

void MiddleFrameStock::updateEnterframe() {
    MiddleFrame& frame = mFrames[mIndex];
    frame.changed = false;
    frame.centerRotation = mOwner->getPlayer() ? mOwner->getPlayer()->getCenterRotation() : 0;
    frame.transform = {};
    updateAnimation();
}

void MiddleFrameStock::updateAnimation() {
    if (const BasePlayer* player = mOwner->getBasePlayer()) mFrames[mIndex].transform = player->getFrameTransform();
}

// Only a body of the physics world turns its object in the course of a frame.
void MiddleFrameStock::updatePhysics() {
    const Player* player = mOwner->getPlayer();
    if (!player) return;
    MiddleFrame& frame = mFrames[mIndex];
    const Node* body = mOwner->getphysicsNode();
    if (!body) {
        frame.centerRotation = 0;
        return;
    }
    const data::ObjectData* definition = mOwner->getObjectData();
    if (definition->isGroupPlayer() && definition->getMoveDispDirectionSettingFlag()) return;
    float rotation = body->getRotation() - player->getRotation(); // the player's own is not the center's
    if (mOwner->isAutoGeneration()) rotation += getDegreeFromVector(mOwner->getHeading());
    frame.centerRotation = normalizeDegree(rotation);
    if (player->getCenterRotation() != frame.centerRotation) frame.changed = true;
}

// The animation player shows the half-way frame for a moment, to find its wall areas.
void MiddleFrameStock::updateWall() {
    MiddleFrame& frame = mFrames[mIndex];
    BasePlayer* player = mOwner->getBasePlayer();
    if (!player) frame.changed = false;
    if (frame.changed) {
        const float rotation = mOwner->getPlayer()->getCenterRotation();
        const BasePlayer::Transform transform = player->getFrameTransform();
        const auto show = [&](float centerRotation, const BasePlayer::Transform& frameTransform) {
            mOwner->getPlayer()->setCenterRotation(centerRotation);
            player->setInnerScale(frameTransform.scale);
            player->setInnerRotation(frameTransform.rotation);
            player->setOffset(frameTransform.offset);
            player->setCenter(frameTransform.center);
        };
        show(frame.centerRotation, frame.transform);
        mOwner->getTimelineList(data::TimelineInfoData::Wall, frame.wallList);
        frame.position = mOwner->getPosition();
        frame.changed = !frame.wallList.empty();
        show(rotation, transform);
    }
    mIndex = 1 - mIndex;
}

} // namespace norv
