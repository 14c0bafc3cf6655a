#include "data/ObjectData.h"
#include "data/PlayObjectData.h"
#include "data/TilesetData.h"
#include "data/TimelineInfoData.h"
#include "Lib/action/ObjectAction.h"
#include "Lib/geometry/OverlapMargin.h"
#include "Lib/object/Object.h"
#include "Lib/object/ObjectDamageInvincible.h"
#include "Lib/object/ObjectVisible.h"
#include "Lib/object/ObjectWalk.h"
#include "Lib/scene/Portal.h"
#include "Lib/scene/SceneLayer.h"
#include "Lib/tiles/Tile.h"
#include "Lib/walls/ObjectCollision.h"
#include "Lib/walls/ObjectWallIntersect.h"
#include "manager/GameManager.h"

#include <algorithm>
#include <cmath>

using namespace cocos2d;

namespace norv {

namespace {

using Timeline = data::TimelineInfoData;

// An attack reaches a little farther than its area: its outermost corners move out.
Vertex4 grown(Vertex4 area) {
    const auto [left, right] = std::minmax({area[0].x, area[1].x, area[2].x, area[3].x});
    const auto [bottom, top] = std::minmax({area[0].y, area[1].y, area[2].y, area[3].y});
    const float margin = wallDetectionOverlapMargin;
    for (int i = 0; i < Vertex4::length(); ++i) {
        Vec2& corner = area[i];
        corner.x += corner.x == left ? -margin : corner.x == right ? margin : 0;
        corner.y += corner.y == bottom ? -margin : corner.y == top ? margin : 0;
    }
    return area;
}

// The attack under way: what its areas reach from the owner's place, and the ways from there to all places where they
// count. In a frame that stands for several, the owner's place after each of these counts, or a fast attack would pass
// through its target. All objects share these lists, since one attack runs at a time.
std::vector<Vertex4> reach, hitAreas;
std::vector<Vec2> places;

void findReach(Object* owner) {
    owner->getTimelineList(Timeline::Attack, reach);
    for (Vertex4& area : reach) area = grown(area);
    places.clear();
    if (const Vec2 back = owner->getWayBack(); back != Vec2()) {
        const int frames = std::max(2, static_cast<int>(std::ceil(owner->getDt() * 60 - 0.01f)));
        for (int i = frames - 1; i > 0; --i) places.push_back(back * (static_cast<float>(i) / frames));
    }
    places.emplace_back();
}

} // namespace

// Damage runs scripts, which may remove objects: the walk passes over removed ones.
void ObjectCollision::update() {
    mOwner->setHitThisFrame(false);
    leaveArrivalPortal();
    if (!mHitObjectList.empty()) {
        findReach(mOwner);
        ObjectWalk targets;
        for (Object* target : mHitObjectList) targets.add(target);
        mHitObjectList.clear();
        for (Object* target : targets) {
            if (!mOwner->getParent()) return;
            if (attack(target)) mOwner->setHitThisFrame(true);
        }
    }
    if (mPortalList.empty()) return;
    const bool isPlayer = mOwner->getObjectData()->isGroupPlayer();
    if (isPlayer && !GameManager::getInstance()->getIsPortalMoving()) {
        mOwner->getTimelineList(Timeline::Wall, mAreas);
        if (!mAreas.empty()) {
            for (Node* portal : mPortalList) mOwner->notePortal(static_cast<Portal*>(portal));
            mOwner->setHitThisFrame(true);
        }
    }
    mPortalList.clear();
}

// The portal that the object has just come out of doesn't count until the object has left it.
void ObjectCollision::leaveArrivalPortal() {
    if (!mOwner->getIsPortalWarped()) return;
    const auto isArrival = [this](const Node* portal) {
        return static_cast<const Portal*>(portal)->getId() == mOwner->getWarpedTransitionPortalId();
    };
    if (std::erase_if(mPortalList, isArrival) == 0) mOwner->endPortalArrival();
}

// True when the attack counts as a hit. A target that was hit on the way is not hit again.
bool ObjectCollision::attack(Object* target) {
    if (!mOwner->getPlayObjectData()->isHitObjectGroup(target->getObjectData()->getGroup())) return false;
    if (!mOwner->checkAttackableObject(target)) return false;
    target->getTimelineList(Timeline::Hit, hitAreas);
    bool isHit = false, touches = false;
    for (const Vec2 place : places) {
        for (Vertex4 attackArea : reach) {
            attackArea += place;
            for (const Vertex4& hitArea : hitAreas) {
                if (!Vertex4::intersectsVertex4(attackArea, hitArea)) continue;
                touches = true;
                isHit |= hit(target, attackArea, hitArea);
                if (!mOwner->getParent() || !target->getParent()) return isHit; // the script has removed one of the two
            }
        }
        if (touches) break;
    }
    if (!touches) return false;
    mOwner->noteAttacked(target);
    return isHit;
}

bool ObjectCollision::hit(Object* target, const Vertex4& attackArea, const Vertex4& hitArea) {
    // While the attacker gets no time, one blow would hit again and again.
    if (mOwner->standsStill() || !target->canBeHurt()) return false;
    const ObjectAction* action = mOwner->getCurrentObjectAction();
    if (action && action->isDueByHit()) return false; // it has to lead on from its last hit first
    int attackSides, hitSides;
    ObjectWallIntersect::getWallBits(attackArea, hitArea, &attackSides, &hitSides);
    if (!attackSides) return false;
    if (target->getObjectVisible()->getObjectDamageInvincible()->start(false)) {
        target->noteHitBy(mOwner, hitSides);
        target->damaged(mOwner, nullptr);
        if (!mOwner->getParent() || !target->getParent()) return true;
        mOwner->noteHit(target, attackSides);
        target->noteAttacker(mOwner->getInstanceId());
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
