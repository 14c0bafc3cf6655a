#include "Lib/walls/HitSearch.h"

#include "data/ObjectData.h"
#include "data/PlayObjectData.h"
#include "data/TimelineInfoData.h"
#include "Lib/animation/Player.h"
#include "Lib/geometry/OverlapMargin.h"
#include "Lib/object/Object.h"
#include "Lib/object/ObjectWalk.h"
#include "Lib/walls/ObjectCollision.h"

using namespace cocos2d;

namespace norv {

using Timeline = data::TimelineInfoData;

void HitSearch::start(Size layer, int groupCount) {
    mGroups = groupCount < 32 ? (1u << groupCount) - 1 : ~0u;
    mAttacks.clear();
    mHitAreas.clear(layer);
}

void HitSearch::add(Object* object) {
    Player* player = object->getPlayer();
    if (!player) return;
    Rect rect;
    const int group = object->getObjectData()->getGroup();
    // An object that has vanished only waits until the attacks that ended it have seen that. No other attack meets it.
    const bool hasVanished = object->getLateRemove() && object->getReturnFlag();
    if (group >= 0 && !hasVanished && player->getAreaRect(Timeline::Hit, &rect)) {
        const bool isOnlyTouched = player->isAreaRect(Timeline::Hit) && !object->canBeHurt();
        mHitAreas.add(Box(rect), 1u << (group & 31) & mGroups,
                      {object, object->getPresence().getReference(), isOnlyTouched});
    }
    const unsigned int targets = object->getHitObjectGroupBit();
    if (targets && !object->getLateRemove() && player->getAreaRect(Timeline::Attack, &rect)) {
        const float margin = wallDetectionOverlapMargin;
        const Box here = Box(rect).grown(margin, margin);
        mAttacks.push_back({here.merged(here + object->getWayBack()), here, targets,
                            player->isAreaRect(Timeline::Attack), !object->getAttackObjectList().empty(), object,
                            object->getSparedObject()});
    }
}

// Areas that only meet at their edges don't count: there the exact test has its own rules.
inline bool HitSearch::surelyTouches(const Attack& attack, const AreaGrid<Target>::Entry& target) {
    const Vec2 gap = attack.here.gapTo(target.area);
    return attack.isRect && target.item.isOnlyTouched && gap.x < 0 && gap.y < 0;
}

void HitSearch::addTarget(Object* attacker, Object* target, ObjectWalk& attackers) {
    ObjectList& targets = attacker->getObjectCollision()->getHitObjectList();
    if (targets.empty()) attackers.add(attacker);
    targets.push_back(target);
}

void HitSearch::findTouches(ObjectWalk& attackers) {
    mHitAreas.sort();
    for (const Attack& attack : mAttacks) {
        mHitAreas.find(attack.reach, attack.targets, [&](const AreaGrid<Target>::Entry& found) {
            const auto& [target, reference, isOnlyTouched] = found.item;
            if (target == attack.object || target == attack.spared) return;
            if (!surelyTouches(attack, found)) return addTarget(attack.object, target, attackers);
            attack.hasTouches ? attack.object->noteAttacked(reference) : attack.object->noteNewAttacked(reference);
        });
    }
}

} // namespace norv
