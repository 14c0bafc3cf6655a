#include "data/ObjectData.h"
#include "data/ObjectReappearData.h"
#include "data/PlayObjectData.h"
#include "data/SceneData.h"
#include "data/ScenePartData.h"
#include "Lib/action/ObjectAction.h"
#include "Lib/animation/AnimationMotion.h"
#include "Lib/animation/BasePlayer.h"
#include "Lib/animation/Player.h"
#include "Lib/geometry/FollowPath.h"
#include "Lib/object/ConnectObject.h"
#include "Lib/object/CourseMoveLoadData.h"
#include "Lib/object/MiddleFrameStock.h"
#include "Lib/object/Object.h"
#include "Lib/object/ObjectMovement.h"
#include "Lib/object/ObjectVisible.h"
#include "Lib/scene/Scene.h"
#include "Lib/scene/SceneLayer.h"
#include "Lib/tiles/LimitTile.h"
#include "Lib/values/EventTimer.h"
#include "Lib/walls/ObjectCollision.h"
#include "manager/EffectManager.h"
#include "manager/GameManager.h"
#include "manager/ImageManager.h"
#include "manager/Later.h"
#include "manager/MovieManager.h"
#include "physics/PhysicsBody.h"

#include <algorithm>
#include <cassert>

using namespace cocos2d;

namespace norv {

namespace {

enum FinalizeFlags : unsigned int { staysInChildrenLists = 1, staysInConnectLists = 2, keepsParent = 4 };

} // namespace

Object::~Object() {
    --_objectCount;
    if (mPlayObjectData) mPlayObjectData->endLiving(&mLive);
    if (mPlayer && mPlayer->getBasePlayer()) mPlayer->getBasePlayer()->setObjectNode(nullptr);
}

void Object::finalize(unsigned int flags) {
    const RefPtr<Object> alive = this;
    leaveManagers();
    clearCollisionLists();

    const RefPtr<Object> parent = mOwnParentObject;
    if (!(flags & keepsParent)) mOwnParentObject = nullptr;
    RefPtr<Object> base;
    if (isConnectObject() && GameManager::getInstance()->checkPortalTouched(this)) {
        auto* connected = static_cast<ConnectObject*>(this);
        base = connected->getConnectBaseObject();
        connected->unconnect();
    }
    const Scene* scene = getScene();
    assert(mIsKnown || !scene || scene->isEnded() || !isListed());
    if (mIsKnown && scene && !scene->isEnded()) { // else all of them go
        const int instanceId = getInstanceId();
        // Those of hidden menu layers too.
        const __Dictionary* layers =
            mSceneLayer->getType() == SceneLayer::menu ? scene->getMenuLayerList() : scene->getSceneLayerList();
        for (const SceneLayer* layer : walk<SceneLayer>(layers)) {
            const __Array* objects = layer->getObjectList();
            for (int i = 0; i < objects->count(); ++i) {
                auto* other = static_cast<Object*>(objects->getObjectAtIndex(i));
                if (other != this && other->mayKnowOthers()) other->forget(this, instanceId, flags, parent, base);
            }
        }
        assert(!isListed());
    }
    if (isBullet()) BulletManager::getInstance()->removeBullet(this);
    mPlayObjectData->clearObjectReference();
    mPresence.end();
    removeFromParent();
}

void Object::leaveManagers() {
    if (!mRemoveLayerMoveFlag) {
        GuiManager::getInstance()->removeGui(this);
        ParticleManager::getInstance()->detachParticlesOfFollowed(this, -2);
        if (!GameManager::getInstance()->checkPortalTouched(this)) mObjectVisible->leaveScene();
    }
    EffectManager::getInstance()->removeEffectAll(this, true);
    MovieManager::getInstance()->removeMovie(this);
    ImageManager::getInstance()->removeImage(this);
    DebugSceneTools::objectRemoved(this);
    BulletManager::getInstance()->removeParentObject(this, false);
}

void Object::clearCollisionLists() {
    mKeepCollision = false;
    clearCollision();
    mObjectCollision->reset();
    mObjectCollision->getPortalList().clear();
    mObjectWallCollision->reset();
    for (auto* list : {&mLeftWallObjectList, &mRightWallObjectList, &mUpWallObjectList, &mDownWallObjectList}) {
        list->clear();
    }
}

// Only for assertions: whether a list that doesn't keep its objects alive still holds this one.
bool Object::isListed() const {
    const __Dictionary* layers =
        mSceneLayer->getType() == SceneLayer::menu ? getScene()->getMenuLayerList() : getScene()->getSceneLayerList();
    for (const SceneLayer* layer : walk<SceneLayer>(layers)) {
        for (const Object* other : walk<Object>(layer->getObjectList())) {
            if (other != this && other->lists(this)) return true;
        }
    }
    return false;
}

bool Object::lists(const Object* object) const {
    const auto holds = [object](const std::vector<Object*>& list) {
        return std::find(list.begin(), list.end(), object) != list.end();
    };
    const auto notes = [object](const std::vector<ObjectWallIntersectTemp>& list) {
        return std::any_of(list.begin(), list.end(), [object](const auto& note) { return note.object == object; });
    };
    for (ObjectCollision* collision : {mObjectCollision.get(), mObjectWallCollision.get()}) {
        if (holds(collision->getObjectList()) || holds(collision->getHitObjectList()) ||
            holds(collision->getWallObjectList())) {
            return true;
        }
        for (const int side : {1, 2, 4, 8}) {
            if (holds(collision->getSideWallObjectList(side))) return true;
        }
    }
    return holds(mAttackObjectList) || holds(mCollisionWallWallList) || notes(mCollisionAttackHitList) ||
           notes(mCollisionHitAttackList) || holds(mLeftWallObjectList) || holds(mRightWallObjectList) ||
           holds(mUpWallObjectList) || holds(mDownWallObjectList) || holds(mObjectMovement->getObjectMoveLiftList());
}

// Asked of everybody for each one that goes, so it looks at nothing but a few values.
bool Object::mayKnowOthers() const {
    return !mAttackObjectList.empty() || mHasCollisionNotes || mHasNewTouches || mObjectWallBit ||
           mObjectMoveLiftFlag || mHasRelatives || mHadParent;
}

// Another object leaves the scene. Who is on the way through a portal keeps its own children and connected objects:
// they are made again on the other side.
void Object::forget(Object* gone, int goneInstanceId, unsigned int flags, const Object* parentOfGone,
                    const Object* baseOfGone) {
    std::erase(mAttackObjectList, gone);
    if (mHasCollisionNotes) {
        removeCollisionAttackHit(gone);
        removeCollisionHitAttack(gone);
        removeCollisionWallWall(gone);
        mObjectCollision->forget(gone);
    }
    for (auto* list : {&mLeftWallObjectList, &mRightWallObjectList, &mUpWallObjectList, &mDownWallObjectList}) {
        std::erase(*list, gone);
    }
    if (mObjectMoveLiftFlag) std::erase(mObjectMovement->getObjectMoveLiftList(), gone);
    if (mHasNewTouches) mObjectWallCollision->forget(gone);
    if (!mHasRelatives && !mHadParent) return;
    removeConnectObjectDispPriority(gone);
    if (mHadParent && !gone->mRemoveLayerMoveFlag && mPlayObjectData->getParentObjectInstanceId() == goneInstanceId) {
        mPlayObjectData->setParentObjectInstanceId(-1);
    }
    const bool holdsChild = mChildrenObjectList->count() > 0 && !(flags & staysInChildrenLists);
    const bool holdsConnected = mConnectObjectList->count() > 0 && !(flags & staysInConnectLists);
    if (!holdsChild && !holdsConnected) return;
    const bool touchesPortal = GameManager::getInstance()->checkPortalTouched(this);
    if (holdsChild && (!touchesPortal || this != parentOfGone)) mChildrenObjectList->removeObject(gone);
    if (holdsConnected && gone->isConnectObject() && (!touchesPortal || this != baseOfGone)) {
        mConnectObjectList->removeObject(gone);
    }
}

void Object::forgetOthers() {
    mOwnParentObject = nullptr;
    mChildrenObjectList->removeAllObjects();
    mConnectObjectList->removeAllObjects();
}

} // namespace norv
