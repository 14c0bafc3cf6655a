#pragma once

#include "base/Containers.h"
#include "base/LineMemory.h"
#include "Lib/geometry/Box.h"
#include "Lib/object/ObjectList.h"
#include "Lib/values/Property.h"
#include "Lib/walls/WallHitInfo.h"

#include <vector>

namespace norv {

class Object;
class Tile;

// A tile wall that an object touches. Sides: 1 up, 2 left, 4 right, 8 down.
struct HitTileWall {
    int wallBit;
    Tile* tile; // lives as long as its map
    bool operator==(const HitTileWall&) const = default;
};

// The collision state of an object. Every object has two: one for its hit and attack areas, whose update() finds the
// hits of each frame, and one for its wall areas, used by the wall step.
class ObjectCollision : public cocos2d::Ref, public cocos2d::InLineMemory {
public:
    using HitTileWall = norv::HitTileWall;
    using ObjectWallIntersectTemp = norv::ObjectWallIntersectTemp;

    static ObjectCollision* create(Object* owner);
    ObjectCollision();
    ~ObjectCollision() override;
    virtual bool init(Object* owner);
    void reset();

    // --- attacks (ObjectCollision_hits.cpp) ---
    void update();                           // the owner attacks
    void checkAttackHitWall(int tileGroups); // tells the tiles of these groups that its attacks reach

    // --- walls of others (ObjectCollision_walls.cpp) ---
    void addObject(Object* object); // found by the search
    // Those near the owner whose walls stop it, in the order in which it meets them. Whoever asks empties the list.
    std::vector<Object*>& findNearObjects();
    // The sides of an area that a wall touches.
    static int getTouchedSides(const Box& area, const Box& wall);
    // Candidates whose wall areas touch this one; added once.
    static void collectTouchingWallObjects(const Box& area, const ObjectList& candidates, ObjectList& touching);

    // Makes the owner give way to an object whose wall area has come from there to here, as far as tiles, slopes and
    // others let it. When both can be pushed, the owner's own way counts against the other's.
    void pushObject(Object* pusher, const Box& from, const Box& to, bool areBothPushed);
    cocos2d::Vec2 limitByWalls(cocos2d::Vec2 way); // how far tiles and slopes let the owner go; engine axes

    // The owner's wall areas as the next frame's wall step finds them: after its creation, at the end of a frame and
    // when its animation has changed, half-way in a frame with two wall passes.
    void initWallHitInfoGroup() { lateUpdateWallHitInfoGroup(); }
    void lateUpdateWallHitInfoGroup();
    void updateMiddleFrameWallHitInfoGroup();
    WallHitInfoGroup& getWallHitInfoGroup() { return mWallHitInfoGroup; } // the areas that slopes are asked about

    // Starts a run round the looping that the owner has come to, or puts it on or under that. For plug-ins: the game
    // itself sends nobody there.
    void updateLoopCourse();

    ObjectList& getSideWallObjectList(int side);
    void addTouch(int side, Object* object); // once

private:
    Object* mOwner = nullptr;

    NORV_LIST(Object*, ObjectList)                   // whose walls are near; empty but for one search
    NORV_VALUE(norv::ObjectList, HitObjectList)      // whom its attacks may hurt, until update()
    NORV_VALUE(norv::ObjectList, WallObjectList)     // whose walls are near, when plug-ins may ask
    NORV_LIST(cocos2d::Node*, PortalList)            // touched in this frame, until update()
    NORV_VALUE(norv::ObjectList, LeftWallObjectList) // found by the wall step, until the owner takes them over
    NORV_VALUE(norv::ObjectList, RightWallObjectList)
    NORV_VALUE(norv::ObjectList, UpWallObjectList)
    NORV_VALUE(norv::ObjectList, DownWallObjectList)

private:
    void leaveArrivalPortal();
    bool attack(Object* target);
    bool hit(Object* target, const Vertex4& attackArea, const Vertex4& hitArea);

    cocos2d::Vec2 giveWay(cocos2d::Vec2 way);
    cocos2d::Vec2 shoveOthers(cocos2d::Vec2 way);
    float getGap(Object* other, Heading heading, cocos2d::Vec2 offset);
    bool isReached() const { return mPush == push; }

    static unsigned int push; // the number of the one under way
    unsigned int mPush = 0;   // the last one that has reached the owner
    WallHitInfoGroup mWallHitInfoGroup;
    std::vector<Vertex4> mAreas; // the owner's attack or wall areas, while they are at work
    std::vector<Vertex4> mOtherAreas;
};

} // namespace norv
