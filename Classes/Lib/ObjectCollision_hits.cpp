#include "collision/CollisionNode.h"
#include "data/ObjectData.h"
#include "data/PlayObjectData.h"
#include "data/TilesetData.h"
#include "data/TimelineInfoData.h"
#include "Lib/Object.h"
#include "Lib/ObjectCollision.h"
#include "Lib/ObjectDamageInvincible.h"
#include "Lib/ObjectVisible.h"
#include "Lib/ObjectWalk.h"
#include "Lib/ObjectWallIntersect.h"
#include "Lib/SceneLayer.h"
#include "Lib/Tile.h"
#include "manager/GameManager.h"
#include "manager/Later.h"

#include <algorithm>

using namespace cocos2d;

namespace norv {

namespace {

using Timeline = data::TimelineInfoData;

// An attack reaches a little farther than its area: its outermost corners move out.
Vertex4 grown(Vertex4 area) {
    const Box bounds(area.getRect());
    const float margin = wallDetectionOverlapMargin;
    for (int i = 0; i < Vertex4::length(); ++i) {
        Vec2& corner = area[i];
        corner.x += corner.x == bounds.left ? -margin : corner.x == bounds.right ? margin : 0;
        corner.y += corner.y == bounds.bottom ? -margin : corner.y == bounds.top ? margin : 0;
    }
    return area;
}

} // namespace

// Damage runs scripts, which may remove objects: the walk passes over those that go.
void ObjectCollision::update() {
    mOwner->setHitThisFrame(false);
    leaveArrivalPortal();
    if (mHitObjectList->count() > 0) {
        mOwner->getTimelineList(Timeline::Attack, mAreas);
        for (Object* target : ObjectWalk(mHitObjectList)) {
            if (!mAreas.empty() && attack(target)) mOwner->setHitThisFrame(true);
        }
    }
    if (mPortalList->count() == 0) return;
    const bool isPlayer = mOwner->getObjectData()->isGroupPlayer();
    if (isPlayer && !GameManager::getInstance()->getIsPortalMoving()) {
        mOwner->getTimelineList(Timeline::Wall, mOtherAreas);
        for (Portal* portal : walk<Portal>(mPortalList)) {
            if (!mOtherAreas.empty()) mOwner->getCollisionPortalHitList().push_back(portal);
        }
        if (!mOtherAreas.empty()) mOwner->setHitThisFrame(true);
    }
    mPortalList->removeAllObjects();
}

// The portal that it has just come out of doesn't count until the object has left it.
void ObjectCollision::leaveArrivalPortal() {
    if (!mOwner->getIsPortalWarped()) return;
    for (Portal* portal : walk<Portal>(mPortalList)) {
        if (portal->getId() == mOwner->getWarpedTransitionPortalId()) return mPortalList->removeObject(portal);
    }
    mOwner->endPortalArrival();
}

// True when it counts as a hit. In a frame with two wall passes the attack reaches from both places.
bool ObjectCollision::attack(Object* target) {
    if (!mOwner->getPlayObjectData()->isHitObjectGroup(target->getObjectData()->getGroup())) return false;
    if (!mOwner->checkAttackableObject(target)) return false;
    target->getTimelineList(Timeline::Hit, mOtherAreas);
    const Vec2 toPassed = mOwner->getPassedFramePosition() - mOwner->getPosition();
    const bool hasPassed = mOwner->getPassedFrameCount() == mOwner->getFrameCount();
    bool isHit = false, touches = false;
    for (const Vec2 way : {hasPassed ? Vec2(toPassed.x, -toPassed.y) : Vec2(), Vec2()}) {
        for (Vertex4 attackArea : mAreas) {
            attackArea = grown(attackArea += way);
            for (const Vertex4& hitArea : mOtherAreas) {
                if (!Vertex4::intersectsVertex4(attackArea, hitArea)) continue;
                touches = true;
                isHit |= hit(target, attackArea, hitArea);
            }
        }
        if (touches || !hasPassed) break;
    }
    std::vector<Object*>& touched = mOwner->getAttackObjectList();
    if (touches && std::find(touched.begin(), touched.end(), target) == touched.end()) touched.push_back(target);
    return isHit;
}

bool ObjectCollision::hit(Object* target, const Vertex4& attackArea, const Vertex4& hitArea) {
    ObjectDamageInvincible* invincible = target->getObjectVisible()->getObjectDamageInvincible();
    if (target->isInvincible() && !invincible->isRestartRequested()) return false;
    int attackSides, hitSides;
    ObjectWallIntersect::getWallBits(attackArea, hitArea, &attackSides, &hitSides);
    if (!attackSides) return false;
    if (invincible->start(false)) {
        target->getCollisionHitAttackList().push_back({mOwner, hitSides});
        target->damaged(mOwner, nullptr);
        mOwner->getCollisionAttackHitList().push_back({target, attackSides});
        target->getAttackerObjectInstanceIdList().push_back(mOwner->getInstanceId());
    }
    return true;
}

void ObjectCollision::checkAttackHitWall(int tileGroups) {
    if (!mOwner->getTimelineAreaList(Timeline::Attack, mAreas)) return;
    static std::vector<Tile*> tiles;
    for (const Vertex4& area : mAreas) {
        const Size size = area.getRect().size;
        if (size.width <= 0 || size.height <= 0) continue;
        tiles.clear();
        mOwner->getSceneLayer()->getCollisionTileList(area, tiles);
        for (Tile* tile : tiles) {
            if (tile->getTileData() && tileGroups & static_cast<int>(tile->getGroupBit()))
                tile->setTouchAttackBox(true);
        }
    }
}

} // namespace norv
