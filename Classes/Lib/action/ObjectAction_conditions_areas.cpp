#include "data/PlayObjectData.h"
#include "data/TimelineInfoData.h"
#include "debug/DebugSwitches.h"
#include "Lib/action/Candidates.h"
#include "Lib/animation/Player.h"
#include "Lib/geometry/Bearing.h"
#include "Lib/geometry/Vertex4.h"
#include "Lib/walls/ObjectCollision.h"

#include <algorithm>
#include <limits>
#include <utility>
#include <vector>

using namespace cocos2d;

namespace norv {

namespace {

using Timeline = data::TimelineInfoData;

// Whether an attack of this object has the attribute that the condition asks for.
template<class Condition>
bool hasAttribute(const Condition* condition, const Object* attacker, bool otherwise) {
    switch (condition->getAttributeType()) {
    case Condition::AnyAttribute:
        return true;
    case Condition::PresetAttribute:
        return attacker->getAttackAttribute() == condition->getAttributePresetId();
    case Condition::AttributeByValue:
        return (attacker->getAttackAttribute() == condition->getAttributeValue()) ==
               static_cast<bool>(condition->getAttributeEqual());
    }
    return otherwise;
}

float getSquaredDistance(Vec2 point, Vec2 start, Vec2 end) {
    const Vec2 way = end - start;
    const float length = way.dot(way);
    const float share = length > 0 ? std::clamp((point - start).dot(way) / length, 0.0f, 1.0f) : 0;
    const Vec2 gap = point - (start + way * share);
    return gap.dot(gap);
}

// The nearest points of two separate quads are a corner of one and a point on an edge of the other.
float getDistance(const Vertex4& a, const Vertex4& b) {
    if (Vertex4::intersectsVertex4(a, b)) return 0;
    float least = std::numeric_limits<float>::max();
    for (int corner = 0; corner < 4; ++corner) {
        for (int edge = 0; edge < 4; ++edge) {
            least = std::min({least, getSquaredDistance(a[corner], b[edge], b[(edge + 1) & 3]),
                              getSquaredDistance(b[corner], a[edge], a[(edge + 1) & 3])});
        }
    }
    return std::sqrt(least);
}

float getDistance(Object* hit, Object* attacker) {
    static std::vector<Vertex4> some, others; // keep their memory
    hit->getTimelineList(Timeline::Hit, some);
    attacker->getTimelineList(Timeline::Attack, others);
    float least = std::numeric_limits<float>::max();
    for (const Vertex4& a : some) {
        for (const Vertex4& b : others) {
            least = std::min(least, getDistance(a, b));
            if (least == 0) return 0;
        }
    }
    return least;
}

// The distances between the nearest and between the farthest points of two rectangles.
std::pair<float, float> getDistanceRange(const Rect& a, const Rect& b) {
    const Vec2 toTheRight(b.getMinX() - a.getMaxX(), b.getMinY() - a.getMaxY());
    const Vec2 toTheLeft(a.getMinX() - b.getMaxX(), a.getMinY() - b.getMaxY());
    const Vec2 gap(std::max({toTheRight.x, toTheLeft.x, 0.0f}), std::max({toTheRight.y, toTheLeft.y, 0.0f}));
    const Vec2 reach(std::min(toTheRight.x, toTheLeft.x), std::min(toTheRight.y, toTheLeft.y)); // negative
    return {gap.length(), reach.length()};
}

bool getAreaRect(const Object* object, int type, Rect* rect) {
    return !object->getDisabled() && object->getPlayer() && object->getPlayer()->getAreaRect(type, rect);
}

} // namespace

// While the hits aren't known, no link is taken for being hit or for not being hit.
bool ObjectAction::checkLinkConditionAttackAreaTouched(
    const data::ObjectActionLinkConditionAttackAreaTouchedData* condition) const {
    if (getScene()->getHitsUnknown()) return condition->getNotFlag();
    const auto& attacks = mOwner->getCollisionHitAttackList();
    if (attacks.empty() || (debugSwitches.invincibleMode && getObjectData()->isGroupPlayer())) return false;
    const Candidates candidates(mOwner);
    return std::any_of(attacks.begin(), attacks.end(), [&](const ObjectWallIntersectTemp& attack) {
        return (attack.wallBit & condition->getWallBit()) &&
               attack.object->getPlayObjectData()->isHitObjectGroup(getObjectData()->getGroup()) &&
               candidates.isMeant(condition, attack.object) && hasAttribute(condition, attack.object, true);
    });
}

// Compares the owner's hit areas with the attack areas of other objects.
bool ObjectAction::checkLinkConditionAttackAreaNear(
    const data::ObjectActionLinkConditionAttackAreaNearData* condition) const {
    using Condition = data::ObjectActionLinkConditionAttackAreaNearData;
    Rect hitRect;
    if (!getAreaRect(mOwner, Timeline::Hit, &hitRect)) return false;

    const int type = condition->getDistanceType();
    const auto distance = static_cast<float>(condition->getDistance());
    const auto isNear = [&](Object* attacker) {
        Rect attackRect;
        if (!getAreaRect(attacker, Timeline::Attack, &attackRect)) return false;
        if (type != Condition::AtLeast && type != Condition::AtMost) return type == Condition::AnyDistance;
        // The rectangles round the areas mostly decide it.
        const auto [least, most] = getDistanceRange(hitRect, attackRect);
        if (least > distance) return type == Condition::AtLeast;
        if (most < distance) return type == Condition::AtMost;
        const float exact = getDistance(mOwner, attacker);
        return type == Condition::AtLeast ? exact >= distance : exact <= distance;
    };
    const Vec2 center = mOwner->getCenterPosition();
    return Candidates(mOwner).any(condition, Box(hitRect), [&](Object* object) {
        return hasAttribute(condition, object, false) && isNear(object) &&
               isWanted(condition, mOwner->getDispDirection(),
                        [&] { return getDirection(center, object->getCenterPosition()); });
    });
}

// A shot brings its hits along from a saved game.
bool ObjectAction::checkLinkConditionObjectHit(const data::ObjectActionLinkConditionObjectHitData* condition) const {
    const auto& hits = mOwner->getCollisionAttackHitList();
    if (hits.empty()) return getScene()->getHitsUnknown() && condition->getNotFlag();
    Rect attackRect;
    if (!getAreaRect(mOwner, Timeline::Attack, &attackRect)) return false; // the hits belong to an earlier picture
    const Candidates candidates(mOwner);
    return std::any_of(hits.begin(), hits.end(), [&](const ObjectWallIntersectTemp& hit) {
        return (hit.wallBit & condition->getWallBit()) && candidates.isMeant(condition, hit.object);
    });
}

} // namespace norv
