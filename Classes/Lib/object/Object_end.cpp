#include "data/ObjectData.h"
#include "data/ObjectReappearData.h"
#include "data/PlayObjectData.h"
#include "data/SceneData.h"
#include "data/ScenePartData.h"
#include "Lib/action/ObjectAction.h"
#include "Lib/animation/AnimationMotion.h"
#include "Lib/animation/BasePlayer.h"
#include "Lib/animation/Player.h"
#include "Lib/bullet/BulletManager.h"
#include "Lib/display/EffectManager.h"
#include "Lib/display/GuiManager.h"
#include "Lib/display/ImageManager.h"
#include "Lib/display/MovieManager.h"
#include "Lib/display/ParticleManager.h"
#include "Lib/geometry/FollowPath.h"
#include "Lib/object/ConnectObject.h"
#include "Lib/object/MiddleFrameStock.h"
#include "Lib/object/Object.h"
#include "Lib/object/ObjectAfterImage.h"
#include "Lib/object/ObjectCourseMove.h"
#include "Lib/object/ObjectMovement.h"
#include "Lib/object/ObjectSceneLoop.h"
#include "Lib/object/ObjectTemplateMove.h"
#include "Lib/object/ObjectVisible.h"
#include "Lib/object/PhysicsState.h"
#include "Lib/object/SeeThrough.h"
#include "Lib/scene/Scene.h"
#include "Lib/scene/SceneLayer.h"
#include "Lib/tiles/LimitTile.h"
#include "Lib/values/EventTimer.h"
#include "Lib/walls/ObjectCollision.h"
#include "manager/GameManager.h"
#include "physics/PhysicsBody.h"

#include <utility>

using namespace cocos2d;

namespace norv {

namespace {

// Objects whose variable "Parent Object Instance ID" may name another one.
ObjectList withParentId;

} // namespace

Object::~Object() {
    mPresence.end();
    --_objectCount;
    if (mPlayObjectData) mPlayObjectData->endLiving(&mLive);
}

void Object::finalize(unsigned int flags) {
    const RefPtr<Object> alive = this;
    leaveManagers();
    clearCollisionLists();
    mCollisionAttackHitList.clear(); // entries hold the other object, which may hold this one
    mCollisionHitAttackList.clear();
    leaveRelatives(flags);
    const bool goesOn = flags & keepsParent; // behind a portal
    if (!goesOn && ObjectRef(this)) beForgotten();
    if (isBullet()) BulletManager::getInstance()->removeBullet(this);
    removeFromParent();
}

void Object::leaveManagers() {
    GuiManager::getInstance()->removeGui(this);
    ParticleManager::getInstance()->detachParticlesOfFollowed(this, -2);
    if (!GameManager::getInstance()->checkPortalTouched(this)) mObjectVisible->leaveScene();
    EffectManager::getInstance()->removeEffectAll(this, true);
    MovieManager::getInstance()->removeMovie(this);
    ImageManager::getInstance()->removeImage(this);
    BulletManager::getInstance()->removeParentObject(this, false);
}

void Object::clearCollisionLists() {
    // Between two frames, as in a door, its links haven't seen the last hits yet.
    if (mTimeScaleTmp >= 0) clearCollision();
    mCollisionPortalHitList.clear();
    mTouchedInFrame.clear();
    mObjectCollision->reset();
    mObjectCollision->getPortalList().clear();
    mObjectWallCollision->reset();
    for (auto* list : {&mLeftWallObjectList, &mRightWallObjectList, &mUpWallObjectList, &mDownWallObjectList}) {
        list->clear();
    }
}

// The parent and the base of a leaving object release it, unless it leaves with its whole family. An object that dies
// while they are in a portal would come out of it once more and die again.
void Object::leaveRelatives(unsigned int flags) {
    if (Object* parent = getOwnParentObject()) {
        parent->removeConnectObjectDispPriority(this);
        if (!(flags & staysInChildrenLists)) parent->removeChildObject(this);
        if (!(flags & keepsParent)) mOwnParentObject = {};
    }
    if (isConnectObject()) {
        auto* connected = static_cast<ConnectObject*>(this);
        if (Object* base = connected->getConnectBaseObject()) {
            base->removeConnectObjectDispPriority(this);
            if (GameManager::getInstance()->checkPortalTouched(this)) connected->unconnect();
            if (!(flags & staysInConnectLists)) base->mConnectObjectList->removeObject(this);
        }
    }
}

void Object::beForgotten() {
    mChildrenObjectList->removeAllObjects();
    mConnectObjectList->removeAllObjects();
    tellChildren(getInstanceId(), -1);
    mPresence.end();
}

void Object::tellChildren(int idBefore, int id) const {
    for (const Object* child : walk<Object>(mChildrenObjectList)) {
        child->mPlayObjectData->setParentObjectInstanceId(id);
    }
    for (const Object* other : withParentId) {
        data::PlayObjectData* record = other->mPlayObjectData;
        if (other == this || record->getParentObjectInstanceId() != idBefore || !other->getParent()) continue;
        const bool isOfSameKind = other->mSceneLayer->getType() == mSceneLayer->getType(); // menus have own ids
        if (isOfSameKind) record->setParentObjectInstanceId(id);
    }
}

// After a load this id is all that a child knows of its parent.
void Object::noteParentId() {
    if (!std::exchange(mHadParentId, true)) withParentId.push_back(this);
}

} // namespace norv
