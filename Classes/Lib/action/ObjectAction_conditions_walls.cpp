#include "base/Numbers.h"
#include "data/TilesetData.h"
#include "Lib/action/Candidates.h"
#include "Lib/geometry/Direction.h"
#include "Lib/tiles/Slope.h"
#include "Lib/tiles/Tile.h"
#include "Lib/walls/ObjectCollision.h"

#include <algorithm>

// Sides are bits: 1 up, 2 left, 4 right, 8 down.

using namespace cocos2d;

namespace norv {

namespace {

constexpr int up = 1, left = 2, right = 4, down = 8;
constexpr int upAndDown = up | down, leftAndRight = left | right;

int getSides(const std::vector<HitTileWall>& walls) {
    int sides = 0;
    for (const HitTileWall& wall : walls) sides |= wall.wallBit;
    return sides;
}

// Slopes count as walls above and below only. An object on a slope is still free at its sides.
bool areFree(int sides, int tileSides, int slopeSides) {
    const bool isVerticalFree = (sides & upAndDown) && !(sides & (tileSides | slopeSides));
    return isVerticalFree || ((sides & leftAndRight) && !(sides & tileSides));
}

// A condition without a tile group means all tiles that the owner can't pass.
template<class Condition>
bool isMeant(const Tile* tile, const Condition* condition, const Object* owner) {
    const int group = tile->getGroup();
    if (!condition->getUseTileGroup()) return hasBit(owner->getObjectData()->getCollideWithTileGroupBit(), group);
    const int before = tile->getBeforeChangeGroup();
    return (before >= 0 ? before : group) == condition->getTileGroup();
}

template<class Test>
bool anyTouched(const Object* owner, int sides, Test test) {
    const auto any = [&](int side, const ObjectList& objects) {
        return (sides & side) && std::any_of(objects.begin(), objects.end(), test);
    };
    return any(up, owner->getUpWallObjectList()) || any(left, owner->getLeftWallObjectList()) ||
           any(right, owner->getRightWallObjectList()) || any(down, owner->getDownWallObjectList());
}

} // namespace

// --- tiles and slopes ---

bool ObjectAction::checkLinkConditionWallTouched(
    const data::ObjectActionLinkConditionWallTouchedData* condition) const {
    if (!(mOwner->getLinkConditionTileSides() & condition->getWallBit())) return false;
    const auto& walls = mOwner->getLinkConditionTileWall();
    return std::any_of(walls.begin(), walls.end(), [&](const HitTileWall& wall) {
        return (wall.wallBit & condition->getWallBit() & (upAndDown | leftAndRight)) &&
               isMeant(wall.tile, condition, mOwner);
    });
}

bool ObjectAction::checkLinkConditionNoWall(const data::ObjectActionLinkConditionNoWallData* condition) const {
    return areFree(condition->getWallBit(), mOwner->getLinkConditionTileSides(), mOwner->getSlopeBit());
}

// For an object that a player steers, a wall is ahead only while the player steers towards it.
bool ObjectAction::checkLinkConditionWallAhead(const data::ObjectActionLinkConditionWallAheadData* condition) const {
    const auto& walls = mOwner->getAheadTileWall();
    int sides = condition->getWallBit() & (upAndDown | leftAndRight);
    if (!walls.empty() && getObjectData()->getOperatable()) {
        const Vec2 way = getVectorFromDirection(mOwner->getInputDirectionId());
        sides &= (way.y > 0 ? up : way.y < 0 ? down : 0) | (way.x < 0 ? left : way.x > 0 ? right : 0);
    }
    return std::any_of(walls.begin(), walls.end(), [&](const HitTileWall& wall) {
        return (wall.wallBit & sides) && isMeant(wall.tile, condition, mOwner);
    });
}

bool ObjectAction::checkLinkConditionNoWallAhead(
    const data::ObjectActionLinkConditionNoWallAheadData* condition) const {
    return areFree(condition->getWallBit(), getSides(mOwner->getAheadTileWall()), mOwner->getAheadSlopeBit());
}

bool ObjectAction::checkLinkConditionSlopeTouched(
    const data::ObjectActionLinkConditionSlopeTouchedData* condition) const {
    using Condition = data::ObjectActionLinkConditionSlopeTouchedData;
    const int sides = mOwner->getSlopeBit();
    if (condition->getDirectionType() == Condition::SlopeBelow && !(sides & down)) return false;
    if (condition->getDirectionType() == Condition::SlopeAbove && !(sides & up)) return false;
    if (condition->getDirectionType() == Condition::SlopeOnEitherSide && !(sides & upAndDown)) return false;

    constexpr int anySlope = 2; // the other values are types of slopes
    if (condition->getDownwardType() == anySlope) return true;
    const auto& slopes = mOwner->getSlopeTouchedList();
    return std::any_of(slopes.begin(), slopes.end(), [condition](const Slope* slope) {
        return static_cast<int>(slope->getType()) == static_cast<int>(condition->getDownwardType());
    });
}

// Holds when all objects that the condition means are buried, and there is at least one.
bool ObjectAction::checkLinkConditionBuriedInWallData(
    const data::ObjectActionLinkConditionBuriedInWallData* condition) const {
    bool isFound = false;
    const bool isAnyFree = Candidates(mOwner).any(condition->getObjectId(), [&isFound](const Object* object) {
        isFound = true;
        return !object->isBuriedInWall();
    });
    return isFound && !isAnyFree;
}

// --- walls of other objects ---

bool ObjectAction::checkLinkConditionObjectWallTouched(
    const data::ObjectActionLinkConditionObjectWallTouchedData* condition) const {
    const Candidates candidates(mOwner);
    return anyTouched(mOwner, condition->getWallBit(),
                      [&](const Object* object) { return candidates.isMeant(condition, object); });
}

bool ObjectAction::checkLinkConditionNoObjectWallTouched(
    const data::ObjectActionLinkConditionNoObjectWallTouchedData* condition) const {
    enum { byGroup, byDefinition, anyObject };
    const int group = std::max(condition->getObjectTypeByType(), -1) - 1; // 0: any object, 1: players, 2: enemies
    const Candidates candidates(mOwner);
    return !anyTouched(mOwner, condition->getWallBit(), [&](const Object* object) {
        if (condition->getObjectType() == byGroup && group > 1) return false;
        return condition->getObjectType() == anyObject ||
               candidates.isMeant(condition->getObjectType(), group, condition->getObjectId(), object);
    });
}

} // namespace norv
