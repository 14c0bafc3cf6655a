#pragma once

#include "data/ObjectActionLinkConditions.h"
#include "data/ObjectData.h"
#include "Lib/action/ObjectAction.h"
#include "Lib/object/Object.h"
#include "Lib/scene/Scene.h"
#include "Lib/scene/SceneLayer.h"

namespace norv {

// The objects that the conditions of an owner's links mean: those on layers of its kind, chosen by group or by
// definition. Conditions are asked in every frame, so nothing is copied; one object that passes the test is enough.
class Candidates {
public:
    using Selection = data::ObjectActionLinkConditionTargetData;
    enum ObjectType { byGroup = 0, byDefinition = 1 };

    explicit Candidates(Object* owner)
        : mOwner(owner), mScene(owner->getScene()), mKind(owner->getSceneLayer()->getType()) {}

    // In place of a definition the condition may name the owner itself, any other object or nobody.
    template<class Test>
    bool any(int objectId, Test test) const {
        if (objectId == ownerItself) return test(mOwner);
        if (objectId == anyOther) return anyOtherOfGroup(-1, test);
        return mScene->anyInstance(objectId, mKind, test);
    }

    template<class Test>
    bool anyOtherOfGroup(int group, Test test) const {
        return mScene->anyOfGroup(group, mKind, [&](Object* object) { return object != mOwner && test(object); });
    }

    template<class Test>
    bool any(const Selection* selection, Test test) const {
        if (selection->getObjectType() == byGroup) return anyOtherOfGroup(selection->getObjectGroup(), test);
        return selection->getObjectType() == byDefinition && any(selection->getObjectId(), test);
    }

    // The same for conditions that ask for a distance from a place (engine coordinates, past the layers' scroll). Among
    // many only those are tested that may be as near, and none when nobody can be as far.
    template<class Condition, class Test>
    bool any(const Condition* condition, const Box& from, Test test) const {
        enum { anyDistance, atLeast, atMost };
        const int type = condition->getDistanceType();
        if ((type != atLeast && type != atMost) || count(condition) < many) return any(condition, test);
        const auto distance = static_cast<float>(condition->getDistance());
        const int group = condition->getObjectType() == byGroup ? condition->getObjectGroup() : -1;
        if (type == atLeast) {
            const Box reach = from.merged(mScene->getBoundsOfGroup(group));
            return cocos2d::Vec2(reach.width(), reach.height()).length() >= distance && any(condition, test);
        }
        const bool excludesOwner = condition->getObjectType() == byGroup;
        const float margin = distance + 1; // for rounding
        return mScene->anyOfGroupNear(group, mKind, from.grown(margin, margin), [&](Object* object) {
            return isMeant(condition, object) && !(excludesOwner && object == mOwner) && test(object);
        });
    }

    // The same choice, for an object that is known already.
    bool isMeant(int objectType, int group, int objectId, const Object* object) const {
        const data::ObjectData* definition = object->getObjectData();
        if (objectType == byGroup) return group == -1 || definition->getGroup() == group;
        if (objectType != byDefinition) return false;
        if (objectId == ownerItself) return object == mOwner;
        if (objectId == anyOther) return object != mOwner;
        return static_cast<int>(definition->getId()) == objectId;
    }
    bool isMeant(const Selection* selection, const Object* object) const {
        return isMeant(selection->getObjectType(), selection->getObjectGroup(), selection->getObjectId(), object);
    }

    template<class Test>
    bool anyLocked(Test test) const { // by anybody
        return mScene->anyLocked(mKind, test);
    }

private:
    static constexpr size_t many = 16;
    size_t count(const Selection* selection) const { // at most
        if (selection->getObjectType() == byGroup) return mScene->countGroup(selection->getObjectGroup());
        const int objectId = selection->getObjectId();
        return objectId == anyOther ? mScene->countGroup(-1) : mScene->countInstances(objectId);
    }

    Object* mOwner;
    const Scene* mScene;
    int mKind;
};

} // namespace norv
