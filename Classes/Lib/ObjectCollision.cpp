#include "Lib/ObjectCollision.h"

#include "data/ObjectData.h"
#include "data/TimelineInfoData.h"
#include "Lib/Object.h"
#include "Lib/Player.h"

using namespace cocos2d;

namespace norv {

ObjectCollision::ObjectCollision() = default;
ObjectCollision::~ObjectCollision() = default;

ObjectCollision* ObjectCollision::create(Object* owner) {
    auto* collision = new ObjectCollision;
    return autoreleaseIf(collision->init(owner), collision);
}

bool ObjectCollision::init(Object* owner) {
    mOwner = owner;
    mWallHitInfoGroup.init(owner);
    return true;
}

void ObjectCollision::reset() {
    mLastWallAreas.clear();
    mObjectList.clear();
    mHitObjectList.clear();
    mWallObjectList.clear();
    for (const Heading heading : allHeadings) getSideWallObjectList(heading.side).clear();
}

void ObjectCollision::forget(Object* object) {
    std::erase(mObjectList, object);
    std::erase(mHitObjectList, object);
    std::erase(mWallObjectList, object);
    for (const Heading heading : allHeadings) std::erase(getSideWallObjectList(heading.side), object);
}

std::vector<Object*>& ObjectCollision::getSideWallObjectList(int side) {
    switch (side) {
    case 1:
        return mUpWallObjectList;
    case 2:
        return mLeftWallObjectList;
    case 4:
        return mRightWallObjectList;
    default:
        return mDownWallObjectList;
    }
}

// --- the areas at the end of a frame ---

void ObjectCollision::lateUpdateWallHitInfoGroup() {
    const data::ObjectData* definition = mOwner->getObjectData();
    mLastWallAreas.clear();
    if (!definition->getCollideWithObjectGroupBit() && !definition->getCollideWithTileGroupBit()) return;
    Player* player = mOwner->getPlayer();
    if (player && !mOwner->getDisabled()) player->addAreaBoxes(data::TimelineInfoData::Wall, mLastWallAreas);
}

void ObjectCollision::updateMiddleFrameWallHitInfoGroup() { mOwner->getWallBoxes(mLastWallAreas); }

} // namespace norv
