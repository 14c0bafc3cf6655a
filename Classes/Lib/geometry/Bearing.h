#pragma once

#include "base/Numbers.h"
#include "base/Vec2.h"
#include "data/ObjectActionLinkConditions.h"
#include "Lib/geometry/Direction.h"

// Directions from one object to another, as link conditions judge them.
namespace norv {

// Scene coordinates; up for two equal points.
inline int getDirection(cocos2d::Vec2 from, cocos2d::Vec2 to) {
    return getDirectionFromDegree(getDegreeFromVector({to.x - from.x, from.y - to.y}));
}

// Whether the direction is the one that the owner faces, or one of a set; or just not, as the condition says. It is
// only worked out when it matters.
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
