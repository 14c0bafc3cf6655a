#include "base/Numbers.h"
#include "data/TilesetData.h"
#include "Lib/action/Candidates.h"
#include "Lib/geometry/Box.h"
#include "Lib/geometry/Direction.h"
#include "Lib/tiles/Slope.h"
#include "Lib/tiles/Tile.h"
#include "Lib/walls/ObjectCollision.h"

#include <algorithm>

using namespace cocos2d;

namespace norv {

namespace {

constexpr int upAndDown = side::up | side::down, leftAndRight = side::left | side::right;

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
    return any(side::up, owner->getUpWallObjectList()) || any(side::left, owner->getLeftWallObjectList()) ||
           any(side::right, owner->getRightWallObjectList()) || any(side::down, owner->getDownWallObjectList());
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
        sides &= side::ahead(getVectorFromDirection(mOwner->getInputDirectionId()));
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
    if (condition->getDirectionType() == Condition::SlopeBelow && !(sides & side::down)) return false;
    if (condition->getDirectionType() == Condition::SlopeAbove && !(sides & side::up)) return false;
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
