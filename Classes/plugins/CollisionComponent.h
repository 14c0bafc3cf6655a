#pragma once

#include "base/LineMemory.h"
#include "graph/Component.h"
#include "plugins/CollisionDetaction.h"

// Connects one role of an object or portal with a detector while its owner runs in the scene. The layer finds an
// object's node of a type by the component's name.
class CollisionComponent : public cocos2d::Component, public cocos2d::InLineMemory {
public:
    static CollisionComponent* create(CollisionDetaction* detector, int type);
    static const std::string& getComponentName(int type); // "CollisionComponent0" to "CollisionComponent4"
    ~CollisionComponent() override;

    const std::string& getName() const override { return getComponentName(mType); }
    void onEnter() override;
    void onExit() override;
    CollisionNode* getCollisionNode() { return &mNode; }

private:
    bool init(CollisionDetaction* detector, int type);
    void leave();

    cocos2d::RefPtr<CollisionDetaction> mDetector;
    CollisionNode mNode;
    int mType = -1;
};
