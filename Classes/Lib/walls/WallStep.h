#pragma once

#include "Lib/walls/NearWalls.h"
#include "Lib/walls/ObjectCollision.h"

#include <vector>

namespace norv {

// How the walls answer the way that an object has gone in this frame. The step takes the object's wall areas out of
// tiles, slopes and the wall areas of other objects, one after the other, and finds out what they touch then.
//
// The object stands where its movement has put it; the caller moves it by the result. Other objects may be pushed and
// carried along at once.
//
// One WallStep serves all objects of a thread: its lists keep their room, and no step takes memory.
class WallStep {
public:
    void run(Object* object, bool hasNewPicture);

    // The results
    cocos2d::Vec2 push;                // engine axes
    cocos2d::Vec2 move;                // the way that the object had gone before
    int tileSides = 0;                 // where tiles stop the object
    int slopeSides = 0;                // down on a slope, up under one
    std::vector<HitTileWall> tileHits; // all touched tiles with walls, also tiles that let this object through
    std::vector<Tile*> ground;         // tiles that stop the object and may do something to it

private:
    struct Other {
        Object* object;
        Box walls; // round all areas of the object
        bool isPassed = false;
        float lifted = 0; // how far this step has pushed it up
        bool findWalls(); // again, when the object has moved; false without any walls
    };

    bool findSurroundings();
    Box getAreaBefore(size_t area) const;
    void findOthers(const Box& areas);

    // --- one area (WallStep.cpp) ---
    void placeArea(size_t area, bool wasBuried);
    bool isInCorner(const Box& start);
    bool isWayOpen() const;
    bool leaveTiles();
    float getWayOutOfBurial() const;
    void goAlongSlopes();
    void stepOffSlope();
    void walk();
    int countSteps() const;
    float findNextContact(const Box& here, bool isFirst) const;
    void pushOutOfTiles(Box& here, cocos2d::Vec2 step);
    void pushOutOfSlopes(Box& here, const Box& last);
    void stopMovement(bool x, bool y, const Box& here);
    void stay(bool x, bool y, const Box& here);
    void loseSpeed(bool x, bool y, const Box& here);
    void snapToTiles();
    bool settles() const;
    void snapToSlope();

    // --- other objects (WallStep_others.cpp) ---
    bool passes(const Other& other) const;
    void meetOthers(Box& here);
    void stopAtOther(const Box& wall, cocos2d::Vec2 coming, Box& here);
    float getDepthInOthers(const Box& area);
    void pushBackFollowers();
    float getGapUnder(const Other& other, float descent) const;
    void carryOthers();
    bool carries(const Other& other) const;
    void carry(Other& other, cocos2d::Vec2 way);

    // --- touches (WallStep_touches.cpp) ---
    void noteTouches();
    void noteTile(const TileWall& tile, size_t area, bool stopsObject);
    bool touchesSide(const TileWall& tile, Heading heading, size_t area) const;
    void noteOthers(const Box& area);

    Object* mObject = nullptr;
    cocos2d::Vec2 mLed; // how it was led or put since the last step, or its top lowered; no wall stops it there
    bool mHasNewPicture = false;
    bool mIsOnCourse = false;
    bool mMeetsTiles = false;
    bool mMeetsSlopes = false;
    bool mKeepsSpeed = false; // on and under slopes
    std::vector<Box> mAreas;  // where the object's movement has put them
    std::vector<Other> mOthers;
    std::vector<Box> mOtherAreas; // of the other object at work
    NearWalls mWalls;

    // The area at work: its place at the end of the last frame, the start of its way in this step, and the farthest
    // place that it may still reach.
    Box mBefore;
    Box mStart;
    Box mEnd;
};

} // namespace norv
