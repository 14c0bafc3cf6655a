#include "base/Angles.h"
#include "graph/Node.h"
#include "physics/PhysicsBody.h"

namespace cocos2d {

void Node::transformChanged() {
    mTransformDirty = true;
    if (mPhysicsBody) mPhysicsBody->nodeMoved();
}

void Node::setPosition(float x, float y) {
    if (mPosition == Vec2(x, y)) return;
    mPosition = {x, y};
    transformChanged();
}

void Node::setScale(float scaleX, float scaleY) {
    if (mScaleX == scaleX && mScaleY == scaleY) return;
    mScaleX = scaleX;
    mScaleY = scaleY;
    transformChanged();
}

void Node::setRotation(float degrees) {
    if (mRotation == degrees && !mUseQuaternion) return;
    mRotation = degrees;
    mUseQuaternion = false;
    transformChanged();
}

void Node::setRotationQuat(const Quaternion& rotation) {
    mRotationQuat = rotation;
    mUseQuaternion = true;
    transformChanged();
}

Quaternion Node::getRotationQuat() const {
    return mUseQuaternion ? mRotationQuat : Quaternion::forRotationZ(-mRotation * radiansPerDegree);
}

void Node::setAnchorPoint(const Vec2& anchor) {
    if (mAnchorPoint == anchor) return;
    mAnchorPoint = anchor;
    transformChanged();
}

void Node::setIgnoreAnchorPointForPosition(bool ignore) {
    mIgnoreAnchor = ignore;
    transformChanged();
}

void Node::setContentSize(const Size& size) {
    if (mContentSize == size) return;
    mContentSize = size;
    transformChanged();
}

// T(position) × R × S × T(-pivot), the pivot being the anchor in units of the node.
const Mat4& Node::getNodeToParentTransform() const {
    if (!mTransformDirty) return mTransform;
    mTransformDirty = false;

    Mat4& result = mTransform;
    if (mUseQuaternion) {
        result = mRotationQuat.toMat4() * Mat4::scaling(mScaleX, mScaleY);
    } else {
        const float angle = -mRotation * radiansPerDegree;
        const float c = mRotation == 0 ? 1 : std::cos(angle);
        const float s = mRotation == 0 ? 0 : std::sin(angle);
        result = {{c * mScaleX, s * mScaleX, 0, 0, -s * mScaleY, c * mScaleY, 0, 0, 0, 0, 1, 0, 0, 0, 0, 1}};
    }
    const Vec2 pivot(mAnchorPoint.x * mContentSize.width, mAnchorPoint.y * mContentSize.height);
    const Vec2 moved = mPosition - result.transformPoint(pivot) + (mIgnoreAnchor ? pivot : Vec2::ZERO);
    result.m[12] = moved.x;
    result.m[13] = moved.y;
    completeTransform(result);
    return result;
}

Mat4 Node::getNodeToWorldTransform() const {
    Mat4 transform = getNodeToParentTransform();
    for (const Node* node = mParent; node; node = node->mParent)
        transform = node->getNodeToParentTransform() * transform;
    return transform;
}

Vec2 Node::convertToNodeSpace(const Vec2& world) const {
    return getNodeToWorldTransform().getInversed().transformPoint(world);
}

Vec2 Node::convertToWorldSpace(const Vec2& local) const { return getNodeToWorldTransform().transformPoint(local); }

Rect Node::getBoundingBox() const {
    const Mat4& transform = getNodeToParentTransform();
    Rect box(transform.transformPoint({0, 0}), Size::ZERO);
    box.merge({transform.transformPoint({mContentSize.width, 0}), Size::ZERO});
    box.merge({transform.transformPoint({0, mContentSize.height}), Size::ZERO});
    box.merge({transform.transformPoint({mContentSize.width, mContentSize.height}), Size::ZERO});
    return box;
}

} // namespace cocos2d
