#pragma once

#include "base/Containers.h"
#include "base/LineMemory.h"
#include "Lib/geometry/Box.h"
#include "Lib/object/ObjectList.h"
#include "Lib/values/Property.h"
#include "Lib/walls/WallHitInfo.h"

#include <vector>

namespace cocos2d {
class Node;
}

namespace norv {

class Object;
class Tile;

// A tile wall that an object touches.
struct HitTileWall {
    int wallBit; // the touched sides of the object
    Tile* tile;  // lives as long as its map
    bool operator==(const HitTileWall&) const = default;
};

// The collision state of an object. Every object has two, and each uses only its own part of this class:
// getObjectCollision() finds the hits of each frame, getObjectWallCollision() serves the wall step. They are one class
// because plug-ins know both by this name.
class ObjectCollision : public cocos2d::Ref, public cocos2d::InLineMemory {
public:
    using HitTileWall = norv::HitTileWall;
    using ObjectWallIntersectTemp = norv::ObjectWallIntersectTemp;

    static ObjectCollision* create(Object* owner);
    ObjectCollision();
    ~ObjectCollision() override;
    virtual bool init(Object* owner);
    void reset();

    // --- getObjectCollision(): attacks and portals (ObjectCollision_hits.cpp) ---
    void update();                           // the owner attacks
    void checkAttackHitWall(int tileGroups); // tells the tiles of these groups that the owner's attacks reach them

    // --- getObjectWallCollision(): walls of other objects (ObjectCollision_walls.cpp) ---
    void addObject(Object* object); // an object that the search has found
    // The objects near the owner whose walls stop it, in the order in which it meets them. The caller empties the list.
    std::vector<Object*>& findNearObjects();
    static bool isLedBy(const Object* object, const Object* leader); // by its parent or base, or by what leads that
    // Whether an object that has come on this way passes the other one because it leads that. But it may stand on it.
    static bool passesPart(Object* object, cocos2d::Vec2 way, Object* other);
    // The sides of an area that a wall touches.
    static int getTouchedSides(const Box& area, const Box& wall);
    // Adds each candidate whose wall areas touch this area once.
    static void collectTouchingWallObjects(const Box& area, const ObjectList& candidates, ObjectList& touching);

    // Makes the owner give way to an object whose wall area has moved between these places, as far as tiles, slopes and
    // other objects let the owner go. When both can be pushed, the owner's own way counts against the pusher's.
    void pushObject(Object* pusher, const Box& from, const Box& to, bool areBothPushed);
    cocos2d::Vec2 limitByWalls(cocos2d::Vec2 way); // how far tiles and slopes let the owner go; engine axes
    cocos2d::Vec2 shoveOthers(cocos2d::Vec2 way);  // how far objects that the push hasn't reached let it go, after that
    cocos2d::Vec2 getWayAhead() const;             // the owner's own way of this frame that its step has yet to check
    // For each push by the owner. One that yields stops at what comes towards it.
    void beginPush(bool yields) {
        mPush = ++push;
        pusherYields = yields;
    }
    void joinPush() { mPush = push; }
    static void beginPass() { ++pass; }
    void lead(cocos2d::Vec2 way); // notes how others lead the owner on or back, and before that its own way

    WallHitInfoGroup& getWallHitInfoGroup() { return mWallHitInfoGroup; } // the areas that slopes are asked about

    ObjectList& getSideWallObjectList(int side);
    void addTouch(int side, Object* object); // adds an object once

    // --- only for plug-ins: no part of the program calls these ---
    // These three don't touch the group: they are Object::noteWallAreas and noteWallAreasHalfWay.
    void initWallHitInfoGroup() { lateUpdateWallHitInfoGroup(); }
    void lateUpdateWallHitInfoGroup();
    void updateMiddleFrameWallHitInfoGroup();
    // Starts a run round the looping that the owner has come to, or puts the owner on or under the looping.
    void updateLoopCourse();

private:
    Object* mOwner = nullptr;
    std::vector<Vertex4> mAreas; // the owner's areas of one kind, while they are at work

    // --- getObjectCollision() ---
    NORV_VALUE(norv::ObjectList, HitObjectList)  // objects that the owner's attacks may hurt, until update()
    NORV_VALUE(norv::ObjectList, WallObjectList) // objects whose walls are near, when plug-ins may ask
    NORV_LIST(cocos2d::Node*, PortalList)        // touched in this frame, until update()

private:
    void leaveArrivalPortal();
    bool attack(Object* target);
    bool hit(Object* target, const Vertex4& attackArea, const Vertex4& hitArea);

    // --- getObjectWallCollision() ---
    NORV_LIST(Object*, ObjectList)                   // objects whose walls are near; filled only during a search
    NORV_VALUE(norv::ObjectList, LeftWallObjectList) // found by the wall step, until the owner takes them over
    NORV_VALUE(norv::ObjectList, RightWallObjectList)
    NORV_VALUE(norv::ObjectList, UpWallObjectList)
    NORV_VALUE(norv::ObjectList, DownWallObjectList)

private:
    cocos2d::Vec2 giveWay(cocos2d::Vec2 way);
    Box& getRange();
    float getResistance(ObjectCollision* pusher, Heading heading);
    float getGap(Object* other, Heading heading, cocos2d::Vec2 offset);
    bool isReached() const { return mPush == push; }

    static unsigned int push; // the number of the push under way
    static bool pusherYields; // whether the pusher stops at what comes towards it
    unsigned int mPush = 0;   // the last push that has reached the owner
    static unsigned int pass; // the number of the wall pass under way
    unsigned int mPass = 0;   // to which the range belongs
    Box mRange;               // how far the owner has been led to each side, all ways there added up
    WallHitInfoGroup mWallHitInfoGroup;
    std::vector<Vertex4> mMovedAreas; // where a push leads the owner's areas
};

} // namespace norv
