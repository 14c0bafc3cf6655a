#pragma once

#include "base/Numbers.h"
#include "base/Vec2.h"
#include "data/ObjectActionLinkConditions.h"
#include "Lib/geometry/Direction.h"

// Directions from one object to another, for the conditions of links.
namespace norv {

// Takes scene coordinates. For two equal points, the direction is up.
inline int getDirection(cocos2d::Vec2 from, cocos2d::Vec2 to) {
    return getDirectionFromDegree(getDegreeFromVector({to.x - from.x, from.y - to.y}));
}

// Whether a direction meets the condition: it is the owner's own, or one of a set. The condition may also ask for the
// other directions. The direction is only calculated when it matters.
template<class GetDirection>
bool isWanted(const data::ObjectActionLinkConditionDirectionData* condition, int facing, GetDirection getDirection) {
    bool isMeant = true;
    if (condition->getObjectDirection()) {
        isMeant = getDirection() == facing;
    } else if (condition->getDirectionBit() != condition->allDirections) {
        isMeant = cocos2d::hasBit(condition->getDirectionBit(), getDirection());
    }
    return isMeant != condition->getOtherDirections();
}

} // namespace norv
