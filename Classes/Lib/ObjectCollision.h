#pragma once

#include "base/Containers.h"
#include "base/Rect.h"
#include "Lib/Property.h"
#include "Lib/WallHitInfo.h"

#include <memory>
#include <vector>

namespace norv {

class Object;
class Tile;

// A tile wall that an object touches. Sides: 1 up, 2 left, 4 right, 8 down.
struct HitTileWall {
    int wallBit;
    Tile* tile; // lives as long as its map
};

// An attack area of one object on a hit area of another, as one of the two sees it.
struct ObjectWallIntersectTemp {
    Object* object; // the other one
    int wallBit;    // the sides of the own area that are crossed
};

// The collision state of an object. Every object has two: one for its hit and attack areas, whose update() finds the
// hits of each frame, and one for its wall areas, used by the wall step.
class ObjectCollision : public cocos2d::Ref {
public:
    using HitTileWall = norv::HitTileWall;
    using ObjectWallIntersectTemp = norv::ObjectWallIntersectTemp;

    static ObjectCollision* create(Object* owner);
    ObjectCollision();
    ~ObjectCollision() override;
    virtual bool init(Object* owner);

    void update(); // the owner attacks
    void reset();
    void addObject(Object* object); // a candidate for the wall step
    void removeObject(Object* object);
    void forget(Object* object); // it leaves the scene, and every list here

    // Candidates whose wall areas touch this one.
    static void collectTouchingWallObjects(const WallHitInfo& info, const std::vector<Object*>& candidates,
                                           std::vector<Object*>& touching);

    // The owner's wall areas as the next frame's push-out finds them: after its creation, at the end of a frame and
    // when its animation has changed, half-way in a frame with two wall passes.
    void initWallHitInfoGroup();
    void lateUpdateWallHitInfoGroup();
    void updateMiddleFrameWallHitInfoGroup();

    NORV_LIST(Object*, ObjectList)                 // whose walls are near
    NORV_RETAINED(cocos2d::__Array, HitObjectList) // whose hit areas are near its attacks
    NORV_RETAINED(cocos2d::__Array, WallObjectList)
    NORV_RETAINED(cocos2d::__Array, PortalList) // touched in this frame
    NORV_LIST(Object*, LeftWallObjectList)
    NORV_LIST(Object*, RightWallObjectList)
    NORV_LIST(Object*, UpWallObjectList)
    NORV_LIST(Object*, DownWallObjectList)
    NORV_PROPERTY(cocos2d::Vec2, ReturnedPos, {})
    NORV_PROPERTY(bool, BuriedInWallFlag, false)

public:
    WallHitInfoGroup& getWallHitInfoGroup() { return mWallHitInfoGroup; }
    WallHitInfoGroup& getOldWallHitInfoGroup() { return mOldWallHitInfoGroup; }
    WallHitInfoGroup& getPrevWallHitInfoGroup() { return mPrevWallHitInfoGroup; }

private:
    Object* mOwner = nullptr;
    WallHitInfoGroup mWallHitInfoGroup;
    WallHitInfoGroup mOldWallHitInfoGroup;
    WallHitInfoGroup mPrevWallHitInfoGroup;
};

} // namespace norv
