#include "data/ObjectData.h"
#include "data/TimelineInfoData.h"
#include "Lib/animation/Player.h"
#include "Lib/object/ConnectObject.h"
#include "Lib/object/Object.h"
#include "Lib/object/ObjectDamageInvincible.h"
#include "Lib/object/ObjectVisible.h"
#include "Lib/scene/Portal.h"
#include "Lib/scene/Scene.h"
#include "Lib/scene/SceneLayer.h"
#include "Lib/walls/ObjectCollision.h"

#include <algorithm>

using namespace cocos2d;

namespace norv {

namespace {

Object* objectOf(const CollisionNode* node) { return static_cast<Object*>(node->getObject()); }

// Shots and the family of a player's object open no portal. A companion that comes out behind its player would take the
// player back at once. What is dying would die once more behind the portal.
bool opensPortals(const Object* object) {
    if (object->isBullet() || object->getDisappearFlag()) return false;
    if (object->isLedByPlayer()) return true;
    const Object* above = object->getOwnParentObject();
    if (!above && object->isConnectObject()) above = static_cast<const ConnectObject*>(object)->getConnectBaseObject();
    while (above && !above->isLedByPlayer()) above = above->getOwnParentObject();
    return !above;
}

} // namespace

// --- what a frame notes ---

void Object::clearCollision() {
    mAttackObjectList.clear();
    if (!mHasCollisionNotes) return;
    mCollisionWallWallList.clear();
    mCollisionPortalHitList.clear();
    mCollisionWallWallChecked = false;
    // The links of an object without time in this frame haven't seen the hits yet. A hit that stops the time must still
    // lead to the next action.
    if (standsStill()) return;
    mHasCollisionNotes = false;
    mCollisionAttackHitList.clear();
    mCollisionHitAttackList.clear();
    mAttackerObjectInstanceIdList.clear();
}

bool Object::isCollision() const {
    return !mCollisionAttackHitList.empty() || !mCollisionHitAttackList.empty() || !mCollisionWallWallList.empty() ||
           !mCollisionPortalHitList.empty() || mCollisionWallWallChecked;
}

void Object::updateCollision() { mObjectCollision->update(); }

void Object::noteNoHits() {
    if (mHitThisFrame) mHitThisFrame = false;
    if (mIsPortalWarped) endPortalArrival();
}

void Object::noteAttacked(const ObjectRef& target) { mAttackObjectList.addOnce(target); }

ObjectHitRef::ObjectHitRef(const ObjectWallIntersectTemp& hit) : object(hit.object), wallBit(hit.wallBit) {}

void Object::noteHit(Object* target, int sides) {
    mHasCollisionNotes = true;
    mCollisionAttackHitList.push_back({target, sides});
}

// An object for which no time passes keeps its notes, each attacker once.
void Object::noteHitBy(Object* attacker, int sides) {
    mHasCollisionNotes = true;
    if (standsStill()) mCollisionHitAttackList.remove(attacker);
    mCollisionHitAttackList.push_back({attacker, sides});
}

void Object::noteAttacker(int instanceId) {
    if (standsStill()) std::erase(mAttackerObjectInstanceIdList, instanceId);
    mAttackerObjectInstanceIdList.push_back(instanceId);
}

void Object::notePortal(Portal* portal) {
    mHasCollisionNotes = true;
    mCollisionPortalHitList.push_back(portal);
}

bool Object::canBeHurt() const { return mVisibleRests || (!mIsProtected && mObjectVisible->canBeHurt()); }

void Object::updatePortalActivation() {
    if (!opensPortals(this)) return;
    for (Portal* portal : mCollisionPortalHitList) {
        if (portal->addTouchObject(this)) return;
    }
}

bool Object::checkAttackableObject(const Object* other) const { return !mLateRemove && other != getSparedObject(); }

const Object* Object::getSparedObject() const {
    return mObjectData->getUnattackableToParent() ? mOwnParentObject.get() : nullptr;
}

// --- the broad phase reports ---

void Object::callbackDetactionWallCollision(CollisionNode* node) {
    Object* other = objectOf(node);
    if (!other || other == this || other->getLayerId() != mLayerId) return;
    if (mObjectData->isCollideWithObjectGroup(other->getObjectData()->getGroup())) {
        mObjectWallCollision->addObject(other);
    }
}

void Object::callbackDetectionWallCollision(CollisionNode* node) {
    Object* other = objectOf(node);
    if (other && other != this) mCollisionWallWallList.addOnce(other);
}

// Collects candidates first, then keeps the objects whose wall areas really meet one of this object's.
void Object::updateCollisionWallWallList() {
    if (mCollisionWallWallChecked) return;
    mCollisionWallWallChecked = mHasCollisionNotes = true;
    mCollisionWallWallList.clear();
    if (!getScene() || !mPlayer) return;
    mSceneLayer->updateWallCollision(this, [this](CollisionNode* node) { callbackDetectionWallCollision(node); });
    if (mCollisionWallWallList.empty()) return;

    std::vector<Vertex4> areas;
    getTimelineList(data::TimelineInfoData::Wall, areas);
    ObjectList touching;
    for (const Vertex4& area : areas) {
        ObjectCollision::collectTouchingWallObjects(Box(area.getRect()), mCollisionWallWallList, touching);
    }
    mCollisionWallWallList = std::move(touching);
}

} // namespace norv
