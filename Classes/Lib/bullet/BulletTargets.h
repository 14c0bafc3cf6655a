#pragma once

#include "data/ObjectData.h"
#include "Lib/object/Object.h"
#include "Lib/scene/Camera.h"
#include "Lib/scene/Scene.h"
#include "Lib/scene/SceneLayer.h"

#include <bit>

namespace norv {

// Finds whom a bullet flies at: the nearest to a place of all that are offered. Places are scene coordinates of the
// layer on which the looking object stands; other layers count as they are seen, past their scroll.
class NearestTarget {
public:
    NearestTarget(const Object* looking, cocos2d::Vec2 place, float reach)
        : mLooking(looking), mPlace(place), mDistance(reach) {}

    static cocos2d::Vec2 getWay(const Object* looking, cocos2d::Vec2 place, const Object* target) { // y upward
        const cocos2d::Vec2 way = target->getCenterPosition() - place +
                                  Object::getSceneLayerScrollDiff(looking->getSceneLayer(), target->getSceneLayer());
        return {way.x, -way.y};
    }

    // Those of some groups (bit n for group n) on layers of the same kind that are seen and that the test lets through.
    template<class Test>
    void offerSeen(int groupBits, Test test) {
        const Scene* scene = mLooking->getScene();
        const auto groups = static_cast<unsigned int>(groupBits);
        const int group = std::has_single_bit(groups) ? std::countr_zero(groups) : -1; // -1: look at everybody
        scene->anyOfGroup(group, mLooking->getSceneLayer()->getType(), [&](Object* object) {
            const int own = object->getObjectData()->getGroup();
            if (own < 0 || own > 31 || !(groups >> own & 1) || !test(object)) return false;
            const cocos2d::Rect place(object->getPosition(), object->getContentSize());
            if (scene->getCamera()->isPositionScreenWithinCamera(place)) offer(object);
            return false;
        });
    }
    void offer(Object* object) {
        const float distance = getWay(mLooking, mPlace, object).length();
        if (distance > mDistance || (distance == mDistance && !mLastWins)) return;
        mDistance = distance;
        mFound = object;
    }
    void letLastWin() { mLastWins = true; } // of several that are equally near; else the first
    Object* getFound() const { return mFound; }

private:
    const Object* mLooking;
    cocos2d::Vec2 mPlace;
    float mDistance;
    bool mLastWins = false;
    Object* mFound = nullptr;
};

} // namespace norv
