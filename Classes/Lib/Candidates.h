#pragma once

#include "data/ObjectActionLinkConditions.h"
#include "data/ObjectData.h"
#include "Lib/Object.h"
#include "Lib/ObjectAction.h"
#include "Lib/Scene.h"
#include "Lib/SceneLayer.h"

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
        if (objectId == ObjectAction::ownerItself) return test(mOwner);
        if (objectId == ObjectAction::anyOther) return anyOtherOfGroup(-1, test);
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

    // The same choice, for an object that is known already.
    bool isMeant(int objectType, int group, int objectId, const Object* object) const {
        const data::ObjectData* definition = object->getObjectData();
        if (objectType == byGroup) return group == -1 || definition->getGroup() == group;
        if (objectType != byDefinition) return false;
        if (objectId == ObjectAction::ownerItself) return object == mOwner;
        if (objectId == ObjectAction::anyOther) return object != mOwner;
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
    Object* mOwner;
    const Scene* mScene;
    int mKind;
};

} // namespace norv
