#pragma once

#include "data/ObjectActionLinkConditions.h"
#include "data/ObjectData.h"
#include "Lib/action/ObjectAction.h"
#include "Lib/object/Object.h"
#include "Lib/scene/Scene.h"
#include "Lib/scene/SceneLayer.h"

namespace norv {

// Finds objects for the conditions of an owner's links, by group or by definition, on layers of the owner's kind. One
// object that passes the test is enough. Nothing is copied, because conditions are checked in every frame.
class Candidates {
public:
    using Selection = data::ObjectActionLinkConditionTargetData;
    enum ObjectType { byGroup = 0, byDefinition = 1 };

    explicit Candidates(Object* owner)
        : mOwner(owner), mScene(owner->getScene()), mKind(owner->getSceneLayer()->getType()) {}

    // Instead of a definition, the id may stand for the owner itself, any other object or no object.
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

    // The same for conditions with a distance from a place (engine coordinates, without the layers' scroll). Among many
    // objects, it tests only objects that may be near enough, and none if no object can be far enough.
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

    // The same choice for one known object, except that a group may include the owner.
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
    bool anyLocked(Test test) const { // objects that any object has locked
        return mScene->anyLocked(mKind, test);
    }

private:
    static constexpr size_t many = 16;
    size_t count(const Selection* selection) const { // an upper limit
        if (selection->getObjectType() == byGroup) return mScene->countGroup(selection->getObjectGroup());
        const int objectId = selection->getObjectId();
        return objectId == anyOther ? mScene->countGroup(-1) : mScene->countInstances(objectId);
    }

    Object* mOwner;
    const Scene* mScene;
    int mKind;
};

} // namespace norv
