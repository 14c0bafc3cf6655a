#include "Lib/action/Candidates.h"
#include "Lib/geometry/Bearing.h"
#include "Lib/scene/Camera.h"
#include "Lib/scene/ViewportLight.h"

using namespace cocos2d;

namespace norv {

namespace {

// The direction in which an object looks. An object that has never turned looks as its picture shows.
int getFacing(const Object* object) {
    const int direction = object->getDispDirection();
    return direction != 0 ? direction : object->getDispDirectionByCurrentDirectionData();
}

bool choosesOwner(const data::ObjectActionLinkConditionTargetData* condition) {
    return condition->getObjectType() == Candidates::byDefinition && condition->getObjectId() == ownerItself;
}

} // namespace

// The distance on the screen counts, because layers may scroll at different rates.
bool ObjectAction::checkLinkConditionObjectNear(const data::ObjectActionLinkConditionObjectNearData* condition) const {
    enum { anyDistance, atLeast, atMost };
    if (choosesOwner(condition)) return false;
    const Vec2 center = mOwner->getCenterPosition();
    const auto distance = static_cast<float>(condition->getDistance());
    const Vec2 seen = ObjectPlaces::getSeenCenter(mOwner);
    return Candidates(mOwner).any(condition, {seen.x, seen.y, seen.x, seen.y}, [&](const Object* object) {
        const Vec2 other =
            object->getCenterPosition() + Object::getSceneLayerScrollDiff(getSceneLayer(), object->getSceneLayer());
        const int type = condition->getDistanceType();
        const bool isNear = type == anyDistance || (type == atLeast && center.distance(other) >= distance) ||
                            (type == atMost && center.distance(other) <= distance);
        return isNear && isWanted(condition, mOwner->getDispDirection(), [&] { return getDirection(center, other); });
    });
}

bool ObjectAction::checkLinkConditionObjectFacingEachOther(
    const data::ObjectActionLinkConditionObjectFacingEachOtherData* condition) const {
    const int facing = getFacing(mOwner);
    const Vec2 position = mOwner->getPosition();
    return Candidates(mOwner).any(condition, [&](const Object* object) {
        if (facing + getFacing(object) != 10) return false;
        const Vec2 other = object->getPosition();
        return getDirection(position, other) == facing && getDirection(other, position) == 10 - facing;
    });
}

bool ObjectAction::checkLinkConditionObjectFacing(
    const data::ObjectActionLinkConditionObjectFacingData* condition) const {
    if (choosesOwner(condition)) return false;
    const Vec2 center = mOwner->getCenterPosition();
    return Candidates(mOwner).any(condition, [&](const Object* object) {
        return getDirection(center, object->getCenterPosition()) == mOwner->getDispDirection();
    });
}

bool ObjectAction::checkLinkConditionObjectFacingDirection(
    const data::ObjectActionLinkConditionObjectFacingDirectionData* condition) const {
    const int facing = getFacing(mOwner);
    return Candidates(mOwner).any(condition, [&](const Object* object) {
        return isWanted(condition, facing, [object] { return getFacing(object); });
    });
}

bool ObjectAction::checkLinkConditionObjectFound(
    const data::ObjectActionLinkConditionObjectFoundData* condition) const {
    const PolygonShape* view = ViewportLight::createView(mOwner, condition->getViewportId());
    return view && Candidates(mOwner).any(
                       condition, [view](const Object* object) { return ViewportLight::reaches(view, object); });
}

// Holds when all objects that the condition means are out of view, and there is at least one. A definition doesn't
// include the owner.
bool ObjectAction::checkLinkConditionCameraOutOfRange(
    const data::ObjectActionLinkConditionCameraOutOfRangeData* condition) const {
    const Camera* camera = getScene()->getCamera();
    const auto distance = static_cast<float>(condition->getDistanceFlag() ? condition->getDistance() : 0);
    bool isFound = false;
    const bool isAnySeen = Candidates(mOwner).any(condition->getObjectId(), [&](const Object* object) {
        if (object == mOwner && condition->getObjectId() != ownerItself) return false;
        isFound = true;
        return camera->isPositionScreenWithinCamera(object->getRect(), {distance, distance});
    });
    return isFound && !isAnySeen;
}

} // namespace norv
