#pragma once

#include "collision/AreaGrid.h"
#include "collision/CollisionNode.h"
#include "plugins/PluginDetectors.h"

// The part of a scene layer that finds objects and portals that may touch. norv::SceneLayer derives from it.
// norv::HitSearch finds hits in the same way.
class LayerDetectors : public PluginDetectors {
public:
    // --- searches ---
    // Searches compare rectangles. Callers test the areas themselves.

    // Called every frame after all objects have moved: first the refresh, then the searches. These tell the object
    // which portals it touches and which objects' walls are near.
    void refreshTouches();
    void findPortals(CollidingObject* object);
    void findNearWalls(CollidingObject* object);

    // For the wall step: calls callbackDetectionWallCollision for each object whose walls lie near the way of the given
    // one. An object that has moved farther than a small push must have been refreshed since, together with all others
    // or alone.
    void refreshWalls() { mWays.isOutdated = true; }
    void refreshWalls(CollidingObject* object);
    void findWalls(CollidingObject* object);

    void addCollisionDetaction(cocos2d::Node* object); // also to the detectors of plug-ins
    void removeCollisionDetaction(cocos2d::Node* object);

protected:
    virtual void listObjects(std::vector<CollidingObject*>& objects) const = 0; // adds all objects of the layer
    virtual const cocos2d::__Array* getPortals() const = 0;

private:
    // The areas of all objects that have a group. They are collected when the first search of a frame needs them.
    struct Areas {
        AreaGrid<CollidingObject*> grid;
        bool isOutdated = true;
    };
    template<class GetArea>
    const AreaGrid<CollidingObject*>& bringUpToDate(Areas& areas, GetArea getArea);

    bool hasGroup(const CollidingObject* object) const;

    Areas mWallAreas;
    Areas mWays; // the ways that walls took in this frame
    struct MovablePortal {
        cocos2d::Node* node;
        TouchablePortal::Terms terms;
    };
    AreaGrid<MovablePortal> mPortals;
};
