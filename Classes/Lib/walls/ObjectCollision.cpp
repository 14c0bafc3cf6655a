#include "Lib/walls/ObjectCollision.h"

#include "Lib/object/Object.h"
#include "Lib/object/ObjectLoopMove.h"
#include "Lib/scene/OthersLoopCourse.h"
#include "Lib/scene/SceneLayer.h"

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

// --- loopings ---

void ObjectCollision::updateLoopCourse() {
    static std::vector<Box> areas;
    mOwner->getWallBoxes(areas);
    ObjectLoopMove* move = mOwner->getObjectLoopMove();
    if (areas.empty() || (move && move->getMoving())) return;
    Box bounds = areas[0];
    for (const Box& area : areas) bounds = bounds.merged(area);
    const Vec2 min(bounds.left, bounds.bottom), max(bounds.right, bounds.top);
    const __Array* near = mOwner->getSceneLayer()->getCollisionLoopCourseList(mOwner->toEngine({min.x, max.y}),
                                                                              mOwner->toEngine({max.x, min.y}));
    for (OthersLoopCourse* course : walk<OthersLoopCourse>(near)) {
        const bool enters = course->checkHitEnter(mOwner, min, max);
        if (enters || course->checkHitExit(mOwner, min, max)) {
            if (!move) mOwner->setObjectLoopMove(ObjectLoopMove::create(mOwner));
            return mOwner->getObjectLoopMove()->startMove(course, !enters);
        }
        Vec2 position;
        bool isAbove = false;
        if (!course->checkHit(mOwner, position, min, max, isAbove)) continue;
        if (!isAbove) position.y -= 7; // clear of the ceiling
        mOwner->setPosition(mOwner->toEngine(position));
        return mOwner->setSlopeBit(isAbove ? 8 : 1);
    }
}

// --- the areas at the end of a frame ---

void ObjectCollision::lateUpdateWallHitInfoGroup() { mOwner->noteWallAreas(); }

void ObjectCollision::updateMiddleFrameWallHitInfoGroup() {
    static std::vector<Box> areas;
    mOwner->getWallBoxes(areas);
    mOwner->getLastWallAreas().assign(areas);
}

} // namespace norv
