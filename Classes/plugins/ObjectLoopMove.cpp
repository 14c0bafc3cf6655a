#include "plugins/ObjectLoopMove.h"

#include "data/ObjectData.h"
#include "data/OthersData.h"
#include "Lib/animation/Player.h"
#include "Lib/object/Object.h"
#include "Lib/object/ObjectMovement.h"
#include "Lib/scene/SceneLayer.h"
#include "Lib/walls/ObjectCollision.h"
#include "plugins/OthersLoopCourse.h"

#include <algorithm>
#include <cmath>

using namespace cocos2d;

namespace norv {

ObjectLoopMove* ObjectLoopMove::create(Object* object) { return autoreleaseIf(true, new ObjectLoopMove(object)); }

ObjectLoopMove::ObjectLoopMove(Object* object) : mObject(object) {}
ObjectLoopMove::~ObjectLoopMove() = default;

// Counts from the start of the frame, because the wall step has already set the old position to the present one.
Vec2 ObjectLoopMove::getSpeed(const Object* object) {
    const float frames = object->getDt() * 60;
    const Vec2 way = object->getPosition() - object->getPremoveObjectPosition();
    return frames > 0 ? Vec2(way.x, -way.y) / frames : Vec2();
}

bool ObjectLoopMove::getMovingAuto() const { return mCourse && mCourse->getLoopData()->getMoveToEnd(); }

void ObjectLoopMove::startMove(OthersLoopCourse* course, bool reverse) {
    mCourse = course;
    mReverseMove = reverse;
    mStartRotation = mObject->getRotation();
    mSpeed = getSpeed(mObject).length();
    mMoveDist = reverse ? course->getLength() : 0;
    mRunsToRight = reverse ? course->getMoveToRightExit() : course->getMoveToRightEnter();
    mMoveVelocity = mObject->getObjectMovement()->getMoveVelocity();
    mHeightAboveTrack = mObject->getFootPosition().y - mObject->getPosition().y;
    if (getMovingAuto() && mObject->getPlayer()) mObject->getPlayer()->setLoopMode(true);
}

void ObjectLoopMove::update(float dt) {
    if (!mCourse) return;
    ObjectMovement* movement = mObject->getObjectMovement();
    const bool accelerates = mObject->getObjectData()->getNormalAccelMove();
    float speed = mSpeed;
    if (!getMovingAuto() && accelerates && mMoveVelocity.x != 0) {
        speed *= std::abs(movement->getMoveVelocity().x / mMoveVelocity.x);
    }
    float angle = 0;
    bool finished = false;
    mCurrentPos = mCourse->moveCourse(this, dt * 60, speed, angle, finished);
    mObject->setRotation(mStartRotation + angle);
    mObject->setPosition(mObject->toEngine(mCurrentPos));
    mObject->setOldPosition(mObject->getPosition()); // or walls would take this way for a move of the next frame
    movement->setVertVelocity({});                   // or the object would leave with the fall of the whole round

    if (getMovingAuto()) {
        movement->setMoveVelocity(mMoveVelocity);
    } else if (!isSteeredAlong()) {
        if (accelerates) movement->setMoveVelocity({});
        finished = true;
    }
    if (finished) finishMove();
}

bool ObjectLoopMove::isSteeredAlong() const {
    const int direction = mObject->getInputDirectionId(); // as on the number pad
    return mRunsToRight ? direction == 3 || direction == 6 || direction == 9
                        : direction == 1 || direction == 4 || direction == 7;
}

void ObjectLoopMove::finishMove() {
    if (!mCourse) return;
    const bool wasAuto = getMovingAuto();
    mCourse = nullptr;
    mObject->setRotation(mStartRotation);
    Player* player = mObject->getPlayer();
    if (!wasAuto || !player) return;
    player->setLoopMode(false);
    const int motion = player->getPendingMotionId(), direction = player->getPendingDirectionId();
    if (motion >= 0 && direction >= 0) player->play(motion, direction, false, false);
}

// --- the beginning ---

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

} // namespace norv
