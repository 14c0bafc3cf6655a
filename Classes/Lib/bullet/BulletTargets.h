#pragma once

#include "data/ObjectData.h"
#include "Lib/object/Object.h"
#include "Lib/scene/Camera.h"
#include "Lib/scene/Scene.h"
#include "Lib/scene/SceneLayer.h"

#include <bit>

namespace norv {

// Finds the target of a bullet: of all objects that are offered, the nearest to a place. Places are scene coordinates
// on the layer of the looking object. Objects on other layers count where they are seen on the screen.
class NearestTarget {
public:
    NearestTarget(const Object* looking, cocos2d::Vec2 place, float reach)
        : mLooking(looking), mPlace(place), mDistance(reach) {}

    static cocos2d::Vec2 getWay(const Object* looking, cocos2d::Vec2 place, const Object* target) { // y upward
        const cocos2d::Vec2 way = target->getCenterPosition() - place +
                                  Object::getSceneLayerScrollDiff(looking->getSceneLayer(), target->getSceneLayer());
        return {way.x, -way.y};
    }

    // Offers all objects in view that belong to one of the groups (bit n for group n), stand on a layer of the same
    // kind and pass the test.
    template<class Test>
    void offerSeen(int groupBits, Test test) {
        const Scene* scene = mLooking->getScene();
        const auto groups = static_cast<unsigned int>(groupBits);
        const int group = std::has_single_bit(groups) ? std::countr_zero(groups) : -1; // -1: all groups
        scene->anyOfGroup(group, mLooking->getSceneLayer()->getType(), [&](Object* object) {
            const int own = object->getObjectData()->getGroup();
            if (own < 0 || own > 31 || !(groups >> own & 1) || !test(object)) return false;
            const cocos2d::Rect place(object->getPosition(), object->getContentSize());
            if (scene->getCamera()->isPositionScreenWithinCamera(place)) offer(object);
            return false;
        });
    }
    void offer(Object* object) {
        if (object->getDisabled()) return; // it can't be seen, and the bullet would fly to an empty place
        const float distance = getWay(mLooking, mPlace, object).length();
        if (distance > mDistance || (distance == mDistance && !mLastWins)) return;
        mDistance = distance;
        mFound = object;
    }
    void letLastWin() { mLastWins = true; } // of several equally near objects, the last one wins instead of the first
    Object* getFound() const { return mFound; }

private:
    const Object* mLooking;
    cocos2d::Vec2 mPlace;
    float mDistance;
    bool mLastWins = false;
    Object* mFound = nullptr;
};

} // namespace norv
