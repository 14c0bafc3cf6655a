#include "Lib/walls/ObjectCollision.h"

#include "Lib/object/Object.h"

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
    mOwner->getLastWallAreas().clear();
    mObjectList.clear();
    mHitObjectList.clear();
    mWallObjectList.clear();
    for (const Heading heading : allHeadings) getSideWallObjectList(heading.side).clear();
}

ObjectList& ObjectCollision::getSideWallObjectList(int side) {
    switch (side) {
    case side::up:
        return mUpWallObjectList;
    case side::left:
        return mLeftWallObjectList;
    case side::right:
        return mRightWallObjectList;
    default:
        return mDownWallObjectList;
    }
}

void ObjectCollision::lateUpdateWallHitInfoGroup() { mOwner->noteWallAreas(); }
void ObjectCollision::updateMiddleFrameWallHitInfoGroup() { mOwner->noteWallAreasHalfWay(); }

} // namespace norv
