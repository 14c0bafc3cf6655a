#include "plugins/OthersLoopCourse.h"

#include "base/Angles.h"
#include "data/ProjectData.h"
#include "data/RunningGame.h"
#include "data/SceneData.h"
#include "Lib/geometry/Incline.h"
#include "Lib/object/Object.h"
#include "Lib/tiles/Slope.h"
#include "plugins/ObjectLoopMove.h"

#include <algorithm>
#include <cmath>

using namespace cocos2d;

namespace norv {

namespace {

constexpr int piecesPerRound = 16;

Vec2 turn(Vec2 v, float degrees) { // clockwise
    const float angle = degrees * radiansPerDegree;
    return {v.x * std::cos(angle) + v.y * std::sin(angle), v.y * std::cos(angle) - v.x * std::sin(angle)};
}

} // namespace

OthersLoopCourse* OthersLoopCourse::create(data::OthersLoopData* record, const data::SceneData* scene) {
    auto* course = new OthersLoopCourse;
    const float height = data::project()->getSceneSize(scene).height;
    const auto place = [height](double x, double y) {
        return Vec2(static_cast<float>(x), height - static_cast<float>(y));
    };
    course->mLoopData = record;
    course->mRadius = static_cast<float>(std::abs(record->getRadius()));
    course->mEnter = place(record->getStartX(), record->getStartY());
    course->mExit = place(record->getEndX(), record->getEndY());
    course->mCenter = place(record->getX(), record->getY());
    course->mFoot = course->mCenter - course->getUpward(0) * course->mRadius;
    course->mEnterRamp = course->mEnter.distance(course->mFoot);
    course->mRound = 2 * static_cast<float>(M_PI) * course->mRadius;
    course->mExitRamp = course->mFoot.distance(course->mExit);
    if (std::isfinite(course->getLength())) course->createPieces(scene);
    return autoreleaseIf(!course->mPieces.empty(), course);
}

OthersLoopCourse::~OthersLoopCourse() = default;

void OthersLoopCourse::createPieces(const data::SceneData* scene) {
    std::vector<Vec2> corners{mEnter};
    for (int i = 0; i <= piecesPerRound; ++i) {
        corners.push_back(mCenter - getUpward(static_cast<float>(i) / piecesPerRound) * mRadius);
    }
    corners.push_back(mExit);
    Box box(mEnter.x, mEnter.y, mEnter.x, mEnter.y);
    const float height = data::project()->getSceneSize(scene).height;
    const auto toScene = [height](Vec2 point) { return Vec2(point.x, height - point.y); };
    for (size_t i = 1; i < corners.size(); ++i) {
        box = box.merged({corners[i].x, corners[i].y, corners[i].x, corners[i].y});
        Slope* piece = Slope::create(toScene(corners[i - 1]), toScene(corners[i]), false, false, scene);
        if (piece) mPieces.emplace_back(piece); // a ramp may have no length
    }
    mRect = box.rect();
}

// --- running the looping ---

// An object that runs to the right goes up on the right, and so is turned to the left.
Vec2 OthersLoopCourse::getUpward(float share) const {
    const float way = getMoveToRightEnter() ? -360.0f : 360.0f;
    return turn({0, 1}, static_cast<float>(mLoopData->getRotation()) + way * share);
}

Vec2 OthersLoopCourse::moveCourse(ObjectLoopMove* runner, float frames, float speed, float& angle,
                                  bool& finished) const {
    const float way = runner->getReverseMove() ? -speed * frames : speed * frames;
    const float distance = std::clamp(runner->getMoveDist() + way, 0.0f, getLength());
    runner->setMoveDist(distance);
    finished = distance == (runner->getReverseMove() ? 0 : getLength());
    angle = 0;
    const Vec2 up(0, runner->getHeightAboveTrack());
    if (distance < mEnterRamp) return mEnter.lerp(mFoot, distance / mEnterRamp) + up;
    const float onRound = distance - mEnterRamp;
    if (onRound < mRound) {
        const float share = onRound / mRound;
        angle = getMoveToRightEnter() ? -360 * share : 360 * share;
        return mCenter - getUpward(share) * (mRadius - up.y);
    }
    return mExitRamp > 0 ? mFoot.lerp(mExit, (onRound - mRound) / mExitRamp) + up : mExit + up;
}

// --- coming to the looping ---

bool OthersLoopCourse::isEntered(const Object* object, Vec2 point, const Box& areas) const {
    const Vec2 speed = ObjectLoopMove::getSpeed(object);
    const bool toRight = point.x < mCenter.x;
    if (!(toRight ? speed.x > 0 : speed.x < 0) || !areas.contains(point)) return false;
    if (toRight ? mLoopData->getDisabledFromLeft() : mLoopData->getDisabledFromRight()) return false;
    return !mLoopData->getNeedMoveFlag() || speed.length() >= static_cast<float>(mLoopData->getNeedMove());
}

bool OthersLoopCourse::checkHitEnter(const Object* object, Vec2 min, Vec2 max) const {
    return isEntered(object, mEnter, {min.x, min.y, max.x, max.y});
}

bool OthersLoopCourse::checkHitExit(const Object* object, Vec2 min, Vec2 max) const {
    return isEntered(object, mExit, {min.x, min.y, max.x, max.y});
}

bool OthersLoopCourse::checkHit(const Object* object, Vec2& position, Vec2 min, Vec2 max, bool& isAbove) const {
    const Box areas(min.x, min.y, max.x, max.y);
    for (const Slope* piece : mPieces) {
        const Incline line(*piece);
        if (line.isVertical() || !piece->checkHitRect(areas.rect())) continue;
        const Box box = line.see(areas.rect());
        isAbove = line.isUpperSide(line.see(object->toEngine(object->getCenterPosition())));
        const float way = isAbove ? line.heightAt(std::min(box.right, line.high.x)) - box.bottom
                                  : line.heightAt(std::max(box.left, line.low.x)) - box.top;
        position = object->toEngine(object->getPosition()) + Vec2(0, way);
        return true;
    }
    return false;
}

} // namespace norv
