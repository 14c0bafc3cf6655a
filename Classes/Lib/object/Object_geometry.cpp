#include "data/PlayObjectData.h"
#include "data/ProjectData.h"
#include "data/RunningGame.h"
#include "data/SceneData.h"
#include "Lib/animation/AnimationMotion.h"
#include "Lib/animation/BasePlayer.h"
#include "Lib/animation/Player.h"
#include "Lib/geometry/FollowPath.h"
#include "Lib/object/Object.h"
#include "Lib/object/ObjectAfterImage.h"

#include <cmath>

using namespace cocos2d;

namespace norv {

void Object::setSceneData(data::SceneData* scene) {
    mSceneData = scene;
    if (!scene) return;
    mSceneHeight = data::project()->getSceneSize(scene).height;
    if (mPlayer) takePlayerPlace();
}

// --- position ---

void Object::setPosition(float x, float y) {
    if (getphysicsNode()) carryPhysicsBody(toEngine({x, y}) - toEngine(mScenePosition));
    mScenePosition = {x, y};
    if (mPlayer) movePlayer(roundPosition(toEngine(mScenePosition)));
}

// The object takes its position from the animation player, so that both always round alike.
void Object::movePlayer(Vec2 position) {
    mPlayer->setPosition(position);
    mScenePosition = toEngine(position);
}

// Scripts can reach the animation player as a child of this node and place it.
void Object::takePlayerPlace() {
    mScenePosition = toEngine(mPlayer->getPosition());
    mScale = {mPlayer->getScaleX(), mPlayer->getScaleY()};
    mRotation = mPlayer->getRotation();
}

void Object::addPosition(const Vec2& distance) { setPosition(getPosition() + Vec2(distance.x, -distance.y)); }

void Object::placeAnew(Vec2 position) {
    setPosition(position);
    const Vec2 place = getPosition();
    mBeforeMove = mBeforeWalls = mAtFrameStart = place;
    mShown = getDispPosition();
    noteWallAreas();
    if (mFollowPath) mFollowPath = FollowPath::create(mObjectData);
    putPhysicsBody();

    // Variables that were written for the old place no longer count.
    for (const int id : {data::ObjectVariableX, data::ObjectVariableY}) {
        if (data::PlayVariableData* variable = mPlayObjectData->findMadeVariable(id)) variable->resetExternalValue();
    }
    writeLive(data::liveX, mShown.x);
    writeLive(data::liveY, mShown.y);
}

Vec2 Object::getDispPosition() const {
    if (mPlayer) return mScenePosition;
    const Vec2 position = toEngine(mScenePosition);
    return toEngine({std::trunc(position.x), std::trunc(position.y)});
}

// --- derived places; only the centre takes rotation into account ---

BasePlayer* Object::getBasePlayer() const { return mPlayer ? mPlayer->getBasePlayer() : nullptr; }
AnimationMotion* Object::getCurrentMotion() const { return mPlayer ? mPlayer->getCurrentMotion() : nullptr; }

// The picture's rectangle for an object at this position: scaled, but not turned.
Rect Object::getPictureRect(Vec2 position) const {
    const Size size = getContentSize();
    Vec2 scale(getScaleX(), getScaleY()), corner;
    if (const BasePlayer* player = getBasePlayer()) {
        scale = {scale.x * player->getInnerScale().x, scale.y * player->getInnerScale().y};
        corner = {player->getOrigin().x * scale.x, -player->getOrigin().y * scale.y};
    }
    return {position + corner, {size.width * scale.x, size.height * scale.y}};
}

Vec2 Object::getCenterDispPosition() const {
    const Rect picture = getPictureRect(getDispPosition());
    return {picture.getMidX(), picture.getMidY()};
}

Vec2 Object::getCenterPosition() const {
    if (getBasePlayer()) return toEngine(mPlayer->getCenterNodePosition());
    const Rect picture = getPictureRect(getPosition());
    return {picture.getMidX(), picture.getMidY()};
}

Vec2 Object::getFootPosition() const { return getCenterPosition() + Vec2(0, getContentSize().height * 0.5f); }

Vec2 Object::getLeftDownPosition() const {
    const BasePlayer* player = getBasePlayer();
    return player ? getPosition() + Vec2(player->getOrigin().x, -player->getOrigin().y) : getPosition();
}

Rect Object::getRect() const { return getPictureRect(getPosition()); }

// --- size, scale, rotation ---

const Size& Object::getContentSize() const {
    const Node* drawn = mPlayer ? mPlayer->getNodePlayer() : nullptr;
    return drawn ? drawn->getContentSize() : Size::ZERO;
}

void Object::setScale(float scaleX, float scaleY) {
    mScale = {scaleX, scaleY};
    if (mPlayer) mPlayer->setScale(scaleX, scaleY);
}

Vec2 Object::getScaleByVariables() const {
    return {static_cast<float>(getLiveVariable(data::liveScalingX) * 0.01),
            static_cast<float>(getLiveVariable(data::liveScalingY) * 0.01)};
}

void Object::setRotation(float degrees) {
    mRotation = degrees;
    if (mPlayer) mPlayer->setRotation(degrees);
}

// --- drawing ---

// The animation player is drawn here only. Any other visit of the node tree finds it hidden.
void Object::visit(Renderer* renderer, const Mat4& parentTransform, uint32_t parentFlags) {
    if (getObjectAfterImage()) getObjectAfterImage()->drawAfterimage(renderer, parentTransform);
    if (mPlayer) mPlayer->setVisible(mPlayerVisible);
    Node::visit(renderer, parentTransform, parentFlags);
    if (mPlayer) mPlayer->setVisible(false);
}

// -1 plays on; -2 holds the present frame and writes its number to the variable.
void Object::updateFixedFrame(int frame) {
    mFixedAnimationFrame = frame;
    AnimationMotion* motion = getCurrentMotion();
    if (!motion || motion->getFixedFrame() == frame) return;
    motion->setFixedFrame(frame);
    if (frame == -2) {
        mPlayObjectData->setSystemVariableData(data::ObjectVariableFixedAnimationFrame, motion->getFixedFrame());
    }
}

} // namespace norv
