#include "data/ObjectData.h"
#include "data/PlayObjectData.h"
#include "Lib/animation/Player.h"
#include "Lib/geometry/Vertex4.h"
#include "Lib/object/Object.h"
#include "Lib/walls/ObjectCollision.h"

using namespace cocos2d;

namespace norv {

bool Object::getCollisionRect(int type, Rect* rect) {
    if (type == CollisionNode::hitAreas && getDisabled()) return false;
    if (type != CollisionNode::wallSweep) return mPlayer && mPlayer->getAreaRect(type - CollisionNode::wallAreas, rect);
    if (!getMiddleFrameFlag()) return mPlayer && !getDisabled() && mPlayer->getAreaRect(0, rect);
    static std::vector<Vertex4> quads;
    quads.clear();
    getWallTimelineList(quads);
    if (quads.empty()) return false;
    *rect = Vertex4::getRectMerge(quads);
    return true;
}

Vec2 Object::getCollisionPosition() { return toEngine(getPosition()); }

Vec2 Object::getCollisionMove() {
    const Vec2 move = getPosition() - mBeforeMove;
    return {move.x, -move.y};
}

int Object::getCollisionGroup() const { return mObjectData->getGroup(); }
unsigned int Object::getCollideWithObjectGroupBits() const { return mObjectData->getCollideWithObjectGroupBit(); }

void Object::noteNearWalls(CollidingObject* other) {
    mObjectCollision->getWallObjectList().push_back(static_cast<Object*>(other));
}

std::vector<Node*>& Object::getPortalList() { return mObjectCollision->getPortalList(); }

void Object::setPortalTouched() {
    mPlayObjectData->setPortalTouched(true);
    mPortalTouchedWrites = 2;
}

CollidingObject::PortalArrival Object::getPortalArrival() {
    if (!mIsPortalWarped) return {};
    return {mWarpedTransitionPortalId, toEngine(mAtFrameStart), getPortalMoveDispBit()};
}

void Object::endPortalArrival() {
    mIsPortalWarped = false;
    mWarpedTransitionPortalId = -1;
}

} // namespace norv
