#include "Lib/scene/OthersCourse.h"

#include "Lib/object/CourseMoveLoadData.h"
#include "manager/GameManager.h"

#include <algorithm>
#include <limits>

using namespace cocos2d;

namespace norv {

namespace {

constexpr float rounding = 0.001f; // scene units; a shorter way counts as none

bool isBackward(const CourseProgress* follower) { return follower->getReverseMove() != follower->getReverseCourse(); }

} // namespace

// --- a frame of a follower ---

Vec2 OthersCourse::moveCourse(CourseProgress* follower, float frames, bool& jumps) {
    if (follower->getIsFirst()) {
        start(follower);
        return getPlaceAt(follower->getMoveDist());
    }
    if (mPlaces.back().distance == 0) return mPlaces.front().position;

    const auto end = static_cast<int>(mPoints.size());
    for (int passed = 0; passed < end && frames > 0 && !isHeld(follower); ++passed) { // each point once at most
        const auto getNext = [&] { return follower->getCurrentPointIdx() + (isBackward(follower) ? -1 : 1); };
        if ((getNext() < 0 || getNext() == end) && (!turnAtEnd(follower, jumps) || jumps)) break;
        const int next = getNext();
        const float speed = static_cast<float>(mPoints[follower->getCurrentPointIdx()].record->getMove());
        if (!(speed > 0)) break;
        const float sign = isBackward(follower) ? -1.0f : 1.0f, reach = speed * frames;
        const float way = std::max((mPoints[next].distance - follower->getMoveDist()) * sign, 0.0f);
        if (reach < way - rounding) {
            follower->setMoveDist(follower->getMoveDist() + reach * sign);
            break;
        }
        arrive(follower, next);
        frames = reach > way + rounding ? frames - way / speed : 0;
    }
    return getPlaceAt(follower->getMoveDist());
}

void OthersCourse::start(CourseProgress* follower) const {
    follower->setIsFirst(false);
    follower->setReverseCourse(mRunsBackward);
    if (mPoints.empty()) return;
    int start = findStart(follower);
    // A follower that leaves a closed course's first point backward has the whole round before it.
    if (start == 0 && mIsClosed && isBackward(follower)) start = static_cast<int>(mPoints.size()) - 1;
    follower->setCurrentPointIdx(start);
    follower->setMoveDist(mPoints[start].distance);
}

// While a point's switch is off, a follower that stands on the point waits.
bool OthersCourse::isHeld(const CourseProgress* follower) const {
    const Point& point = mPoints[follower->getCurrentPointIdx()];
    if (follower->getMoveDist() != point.distance || point.record->getSwitchId() < 0) return false;
    return GameManager::getInstance()->getSwitchValue(point.record->getSwitchObjectId(),
                                                      point.record->getSwitchQualifierId(),
                                                      point.record->getSwitchId()) == 0;
}

// False when the follower stays for good.
bool OthersCourse::turnAtEnd(CourseProgress* follower, bool& jumps) const {
    const bool isEndless = mRecord->getLoopUnlimited();
    const int rounds = isEndless ? std::numeric_limits<int>::max() : std::max(mRecord->getLoopCount(), 1);
    follower->setLoopCount(std::min(follower->getLoopCount(), rounds - 1) + 1);
    if (!isEndless && follower->getLoopCount() == rounds) return false;
    if (mRecord->getEndReverseMove()) {
        follower->setReverseMove(!follower->getReverseMove());
        return true;
    }
    const int start = isBackward(follower) ? static_cast<int>(mPoints.size()) - 1 : 0;
    follower->setCurrentPointIdx(start);
    follower->setMoveDist(mPoints[start].distance);
    jumps = !mIsClosed;
    return true;
}

void OthersCourse::arrive(CourseProgress* follower, int index) {
    const Point& point = mPoints[index];
    follower->setCurrentPointIdx(index);
    follower->setMoveDist(point.distance);
    __Array* assignments = point.record->getSwitchVariableAssignList();
    if (!assignments || assignments->count() == 0) return;
    GameManager* game = GameManager::getInstance();
    game->calcSwichVariableChange(assignments, GameManager::placeCourse, mSceneId, mPartId, point.index);
    game->updateObjectVariableAndSwitch();
}

void OthersCourse::mend(CourseProgress* saved) const {
    const float distance = saved->getMoveDist();
    saved->setMoveDist(distance > 0 ? std::min(distance, mPlaces.back().distance) : 0); // 0 also for NaN
    saved->setCurrentPointIdx(
        std::clamp(saved->getCurrentPointIdx(), 0, std::max(static_cast<int>(mPoints.size()) - 1, 0)));
}

// --- places ---

int OthersCourse::findStart(const CourseProgress* follower) const {
    const auto found = std::find_if(mPoints.begin(), mPoints.end(), [follower](const Point& point) {
        return point.record->getId() == follower->getCurrentPointId();
    });
    return found == mPoints.end() ? 0 : static_cast<int>(found - mPoints.begin());
}

Vec2 OthersCourse::getStartPointPos(const CourseProgress* follower) const {
    return getPlaceAt(mPoints.empty() ? 0 : mPoints[findStart(follower)].distance);
}

std::vector<Vec2> OthersCourse::getLine() const {
    std::vector<Vec2> line;
    for (const Place& place : mPlaces) line.push_back(place.position);
    return line;
}

Vec2 OthersCourse::getPlaceAt(float distance) const {
    const auto next = std::partition_point(mPlaces.begin(), mPlaces.end(),
                                           [distance](const Place& place) { return place.distance < distance; });
    if (next == mPlaces.begin()) return mPlaces.front().position;
    if (next == mPlaces.end()) return mPlaces.back().position;
    const Place& last = *(next - 1);
    return last.position.lerp(next->position, (distance - last.distance) / (next->distance - last.distance));
}

} // namespace norv
