#include "data/AnimationData.h"
#include "data/ObjectData.h"
#include "data/ProjectData.h"
#include "data/RunningGame.h"
#include "data/SceneData.h"
#include "Lib/action/ObjectAction.h"
#include "Lib/animation/AnimationMotion.h"
#include "Lib/animation/BasePlayer.h"
#include "Lib/animation/Player.h"
#include "Lib/geometry/Direction.h"
#include "Lib/object/Object.h"
#include "Lib/object/ObjectMovement.h"

#include <bit>

using namespace cocos2d;

namespace norv {

namespace {

constexpr int bitOf(int direction) { return direction < 0 ? 0 : 1 << direction; }

constexpr int rowsAndColumns[] = {
    bitOf(1) | bitOf(2) | bitOf(3), // bottom
    bitOf(7) | bitOf(8) | bitOf(9), // top
    bitOf(1) | bitOf(4) | bitOf(7), // left
    bitOf(3) | bitOf(6) | bitOf(9), // right
};

bool isSingle(int directions) { return std::has_single_bit(static_cast<unsigned>(directions)); }

// Of several fitting variants, returns the first with a direction in the same row or column as the current one.
data::DirectionData* findSimilar(const data::MotionData* motion, int wanted, int current) {
    int count = 0;
    for (const data::DirectionData* record : walk<data::DirectionData>(motion->getDirectionList())) {
        if (record->getDirectionBit() & wanted) ++count;
    }
    if (count < 2) return nullptr;
    for (const int group : rowsAndColumns) {
        if (!(group & current)) continue;
        for (data::DirectionData* record : walk<data::DirectionData>(motion->getDirectionList())) {
            if ((record->getDirectionBit() & wanted) && (record->getDirectionBit() & group)) return record;
        }
    }
    return nullptr;
}

} // namespace

// --- the variant of a motion that fits ---

data::DirectionData* Object::getDirectionData(int wanted, int display, data::MotionData* motion,
                                              data::DirectionData* current) const {
    if (current) {
        const int shown = current->getDirectionBit();
        data::DirectionData* same = nullptr;
        for (data::DirectionData* record : walk<data::DirectionData>(motion->getDirectionList())) {
            const int directions = record->getDirectionBit();
            if (isSingle(directions) && (directions & wanted)) return record;
            if (!same && directions == shown && (shown & wanted)) same = record;
        }
        if (same) return same;
        if (data::DirectionData* similar = findSimilar(motion, wanted, shown)) return similar;
    }
    return motion->getDirectionDataByDirectionBit(wanted, display);
}

// Chooses the direction record of an action's motion, and turns the object to the direction that this record shows.
int Object::getAnimDirectionId(data::ObjectData* definition, data::ObjectActionData* action, int motionId,
                               bool takeOver) {
    const data::AnimationData* animation = data::project()->getAnimationData(definition->getAnimationId());
    int ownMotionId = action->getAnimMotionId();
    const AnimationMotion* playing = getCurrentMotion();
    if (takeOver && playing) ownMotionId = static_cast<int>(playing->getMotionData()->getId());
    data::MotionData* motion = animation ? animation->getMotionData(motionId >= 0 ? motionId : ownMotionId) : nullptr;
    if (!motion) return -1;

    data::DirectionData* named =
        action->getAnimDirectionId() >= 0 ? motion->getDirectionData(action->getAnimDirectionId()) : nullptr;
    if (named) {
        if (!named->getAutoGeneration()) {
            setDispDirection(calcDispDirection(named));
            const bool stands = mObjectMovement->getDirection() == Vec2();
            if (definition->getOperatable() && definition->isGroupPlayer() && stands && mMoveDirection > 0 &&
                mDispDirection > 0) {
                setMoveDirection(mDispDirection);
            }
        }
        return static_cast<int>(named->getId());
    }

    data::DirectionData* current = getCurrentDirectionData();
    const bool facesByItself = definition->getMoveDispDirectionSettingFlag() &&
                               definition->getMoveDispDirectionSetting() &&
                               definition->getMoveDispDirectionSetting()->checkExistsActionInfo(action->getId());
    if (facesByItself || (mOwnParentObject && definition->getTakeoverDispDirection())) {
        const data::DirectionData* found =
            getDirectionData(getDispDirectionBit(), getDispDirectionBit(), motion, current);
        return found ? static_cast<int>(found->getId()) : -1;
    }

    const data::DirectionData* found = getDirectionData(getMoveDirectionBit(), getDispDirectionBit(), motion, current);
    const auto shows = [](const data::DirectionData* record, int direction) {
        return record->getAutoGeneration() ? direction > 0 : (record->getDirectionBit() & bitOf(direction)) != 0;
    };
    if (found && shows(found, mMoveDirection)) {
        setDispDirection(mMoveDirection);
    } else if (found && current && !found->getAutoGeneration() && !(found->getDirectionBit() & getDispDirectionBit())) {
        setDispDirection(calcDispDirection(found));
        found = getDirectionData(getMoveDirectionBit(), getMoveDirectionBit(), motion, current);
    }
    return found ? static_cast<int>(found->getId()) : -1;
}

// --- the variant that is played ---

data::DirectionData* Object::getCurrentDirectionData() const {
    const AnimationDirection* direction = mPlayer ? mPlayer->getCurrentDirection() : nullptr;
    return direction ? direction->getDirectionData() : nullptr;
}

int Object::getCurrentDirectionBit() const {
    const data::DirectionData* direction = getCurrentDirectionData();
    return direction ? direction->getDirectionBit() : 0;
}

bool Object::isAutoGeneration() const { return mPlayer && mPlayer->isAutoGeneration(); }

// A picture that turns freely is drawn facing right, or down in games seen from above. In games seen from the side, a
// picture for several directions looks straight ahead, or the object's first shot would go into the ground.
int Object::calcDispDirection(const data::DirectionData* direction) const {
    if (!direction) direction = getCurrentDirectionData();
    if (!direction) return 0;
    const int view = data::project()->getGameType();
    if (direction->getAutoGeneration()) {
        if (view == data::SideView) return 6;
        if (view == data::TopView) return 2;
    }
    for (const int straight : {6, 4, 8, 2}) {
        if (view == data::SideView && direction->getDirectionBit() & bitOf(straight)) return straight;
    }
    return getDirectionFromBit(direction->getDirectionBit());
}

int Object::getDispDirectionByCurrentDirectionData() const { return mPlayer ? calcDispDirection(nullptr) : 0; }

// --- facing and moving ---

void Object::setMoveDirection(int direction) {
    if (direction == mMoveDirection) return;
    mPrevMoveDirection = mMoveDirection;
    mMoveDirection = direction;
}

void Object::setDispDirection(int direction) {
    if (direction == mDispDirection) return;
    mDispDirection = direction;
    if (mObjectData->getMoveType() != data::ObjectData::MoveNormal) return;
    const float side = getVectorFromDirection(direction).x; // up and down don't change the side
    if (side != 0) mFacesLeft = side < 0;
}

data::DirectionData* Object::findDirectionThatShows(int direction) const {
    const AnimationMotion* motion = getCurrentMotion();
    data::DirectionData* current = getCurrentDirectionData();
    if (!motion || !current) return nullptr;
    data::DirectionData* found =
        getDirectionData(bitOf(direction), getDispDirectionBit(), motion->getMotionData(), current);
    return found && (found->getAutoGeneration() || (found->getDirectionBit() & bitOf(direction))) ? found : nullptr;
}

void Object::setMoveAnimDispDirection(int direction) {
    if (mObjectData->getMoveType() != data::ObjectData::MoveNormal) {
        mObjectMovement->setDirection(getVectorFromDirection(direction));
        return;
    }
    if (const data::DirectionData* current = getCurrentDirectionData()) {
        data::DirectionData* found = findDirectionThatShows(direction);
        if (!found) return setDispDirection(direction);
        if (found != current) mPlayer->getBasePlayer()->changeDirection(found);
    }
    setMoveDirection(direction);
    setDispDirection(direction);
}

// --- the scene's limits ---

// Moves a player's object back when its wall areas stick out of the scene's limits.
void Object::changePositionInLimitArea(data::SceneData* scene) {
    if (!mObjectData->isGroupPlayer() || scene->getDisableLimitArea()) return;
    Rect walls;
    if (!getCollisionRect(CollisionNode::wallAreas, &walls)) return;
    const Size size(static_cast<float>(scene->getLimitAreaWidth()), static_cast<float>(scene->getLimitAreaHeight()));
    const Vec2 lowerLeft = toEngine(
        {static_cast<float>(scene->getLimitAreaX()), static_cast<float>(scene->getLimitAreaY()) + size.height});
    const Rect limits(lowerLeft, size);
    if (walls.size.width > size.width || walls.size.height > size.height) return;

    const auto wayInside = [](float low, float high, float lowLimit, float highLimit) {
        return low < lowLimit ? lowLimit - low : high > highLimit ? highLimit - high : 0;
    };
    const Vec2 way(wayInside(walls.getMinX(), walls.getMaxX(), limits.getMinX(), limits.getMaxX()),
                   wayInside(walls.getMinY(), walls.getMaxY(), limits.getMinY(), limits.getMaxY()));
    if (way == Vec2()) return;
    addPosition(way);
    mBeforeMove = getPosition();
    noteWallAreas();
}

} // namespace norv
