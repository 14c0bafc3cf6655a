#include "base/Angles.h"
#include "data/AnimationData.h"
#include "data/ProjectData.h"
#include "data/RunningGame.h"
#include "Lib/animation/AnimationMotion.h"
#include "Lib/animation/BasePlayer.h"
#include "Lib/animation/Player.h"
#include "Lib/animation/PlayerEffects.h"

#include <cmath>

using namespace cocos2d;

namespace norv {

namespace {

Vec2 turned(Vec2 vector, float degrees) { // clockwise
    if (degrees == 0) return vector;
    return vector.rotate(Vec2::forAngle(-degrees * radiansPerDegree));
}

Vec2 scaled(Vec2 vector, Vec2 scale) { return {vector.x * scale.x, vector.y * scale.y}; }
Vec2 upward(Vec2 downward) { return {downward.x, -downward.y}; }

const BasePlayer::Transform noTransform;

} // namespace

// Holds the picture. Turn and frame transform together can shear it, which a node's scale and rotation can't express.
class Player::DrawnNode : public Node, public InLineMemory {
public:
    DrawnNode() { setCascadeOpacityEnabled(true); }

    void place(const Placement& placement) { // the picture's place in the player's space
        const Vec2 corner = placement.at(0, getContentSize().height);
        const Vec2 right = placement.right, up = -placement.down;
        mPlacement = {{right.x, right.y, 0, 0, up.x, up.y, 0, 0, 0, 0, 1, 0, corner.x, corner.y, 0, 1}};
        transformChanged();
    }

protected:
    void completeTransform(Mat4& transform) const override { transform = mPlacement * transform; }

private:
    Mat4 mPlacement;
};

struct Player::ControlNodes {
    Node* turn = Node::create();
    Node* frame = Node::create();
    Node* corner = Node::create();
    Node* center = Node::create();
};

Player::Player() = default;
Player::~Player() = default;

bool Player::init(data::AnimationData* animation) {
    if (!animation || !Node::init()) return false;
    mAnimationData = animation;
    const data::ProjectData* project = data::project();
    mTopView = project && project->getGameType() == 1;
    setCascadeOpacityEnabled(true);
    const auto drawn = RefPtr<DrawnNode>::adopt(new DrawnNode);
    mDrawnNode = drawn;
    addChild(drawn);
    return true;
}

// --- from the picture to the layer ---

float Player::getPictureRotation() const {
    return mIsAutoGeneration ? mCenterRotation - (mTopView ? 180 : 90) : mCenterRotation;
}

// A figure drawn facing right must not stand on its head when it heads left.
bool Player::isMirrored() const {
    const AnimationDirection* direction = getCurrentDirection();
    if (mTopView || !direction) return false;
    const data::DirectionData* record = direction->getDirectionData();
    if (!record->getAutoGeneration() || !record->getYFlip()) return false;
    const float heading = mCenterRotation - std::floor(mCenterRotation / 360) * 360;
    return heading > 180 && heading < 360;
}

// The order is: the frame's transform about its centre, the mirror, the turn about the origin point, then the given
// scale and rotation.
Player::Placement Player::calcPlacement(Vec2 scale, float rotation) const {
    const BasePlayer::Transform& frame = mBasePlayer ? mBasePlayer->getFrameTransform() : noTransform;
    const Vec2 origin = mBasePlayer ? mBasePlayer->getOrigin() : Vec2();
    const Vec2 mirror(1, isMirrored() ? -1 : 1);
    const float turn = getPictureRotation();
    const auto byFrame = [&](Vec2 vector) { return turned(scaled(vector, frame.scale), frame.rotation); };
    const auto byPlayer = [&](Vec2 vector) {
        return turned(scaled(turned(scaled(vector, mirror), turn), scale), rotation);
    };

    const Vec2 center = upward(frame.center);
    Placement result;
    result.corner = byPlayer(byFrame(origin - center) + center + upward(frame.offset));
    result.right = byPlayer(byFrame({1, 0}));
    result.down = byPlayer(byFrame({0, -1}));
    result.flippedX = frame.scale.x * scale.x < 0;
    result.flippedY = frame.scale.y * scale.y * mirror.y < 0;
    return result;
}

void Player::updatePlacement() const {
    mPlacement = calcPlacement({Node::getScaleX(), Node::getScaleY()}, Node::getRotation());
    const Size size = mBasePlayer ? mBasePlayer->getPictureSize() : Size();
    mCenter = mPlacement.at(size.width / 2, size.height / 2);
    mPlacementStale = false;
}

Vec2 Player::convertToPlayerSpace(Vec2 point) const {
    const float height = mBasePlayer ? mBasePlayer->getPictureSize().height : 0;
    return calcPlacement({1, 1}, 0).at(point.x, height - point.y);
}

Vec2 Player::convertToLayerSpacePosition(Vec2 point, bool round) const {
    const float height = mBasePlayer ? mBasePlayer->getPictureSize().height : 0;
    const Vec2 result = mRememberedPosition + getPlacement().at(point.x, height - point.y);
    return round ? Vec2(std::round(result.x), std::round(result.y)) : result;
}

// --- what moves the picture ---

void Player::setScale(float scaleX, float scaleY) {
    if (Node::getScaleX() == scaleX && Node::getScaleY() == scaleY) return;
    Node::setScale(scaleX, scaleY);
    placementChanged();
}

void Player::setRotation(float degrees) {
    if (Node::getRotation() == degrees) return;
    Node::setRotation(degrees);
    placementChanged();
}

void Player::copyTransform(const Player* other) {
    mRememberedPosition = other->mRememberedPosition;
    Node::setPosition(other->getDispPosition().x, other->getDispPosition().y);
    setScale(other->getScaleX(), other->getScaleY());
    setRotation(other->getRotation());
    setCenterRotation(other->mCenterRotation);
    getNodePlayer()->setScale(other->getNodePlayer()->getScaleX(), other->getNodePlayer()->getScaleY());
    setResourceSetId(other->mResourceSetId);
    markAreasStale();
}

// --- nodes ---

Node* Player::getNodePlayer() const { return mDrawnNode; }

void Player::placeNodes() {
    mNodesPlaced = true;
    mDrawnNode->place(calcPlacement({1, 1}, 0));
    if (!mControlNodes) return;

    const BasePlayer::Transform& frame = mBasePlayer ? mBasePlayer->getFrameTransform() : noTransform;
    const Vec2 origin = mBasePlayer ? mBasePlayer->getOrigin() : Vec2();
    const Size& size = mDrawnNode->getContentSize();
    const Vec2 center = upward(frame.center);
    mControlNodes->turn->setRotation(getPictureRotation());
    mControlNodes->turn->setScale(1, isMirrored() ? -1 : 1);
    mControlNodes->frame->setPosition(center + upward(frame.offset));
    mControlNodes->frame->setScale(frame.scale.x, frame.scale.y);
    mControlNodes->frame->setRotation(frame.rotation);
    mControlNodes->corner->setPosition(origin - center - Vec2(0, size.height));
    mControlNodes->corner->setContentSize(size);
    mControlNodes->center->setPosition(size.width / 2, size.height / 2);
}

Player::ControlNodes& Player::getControlNodes() {
    if (!mControlNodes) {
        mControlNodes = std::make_unique<ControlNodes>();
        addChild(mControlNodes->turn);
        mControlNodes->turn->addChild(mControlNodes->frame);
        mControlNodes->frame->addChild(mControlNodes->corner);
        mControlNodes->corner->addChild(mControlNodes->center);
        mNodesPlaced = false;
    }
    if (!mNodesPlaced) placeNodes();
    return *mControlNodes;
}

Node* Player::getAutoGenerationNode() { return getControlNodes().turn; }
Node* Player::getVisibleCtrlNode() { return getControlNodes().frame; }
Node* Player::getTransformNode() { return getControlNodes().corner; }
Node* Player::getCenterNode() { return getControlNodes().center; }

} // namespace norv
