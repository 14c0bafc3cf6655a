#pragma once

#include "Lib/geometry/Vertex4.h"

#include <memory>
#include <vector>

namespace norv {

class Object;

// One wall area of an object in this frame. Engine coordinates.
struct WallHitInfo {
    void initHit(Object* owner); // no wall found yet: everything 10000 away
    cocos2d::Rect getRect() const { return {min, size}; }

    int id = 0; // the area's place in its group
    cocos2d::Vec2 center;
    cocos2d::Vec2 min;
    cocos2d::Vec2 max;
    cocos2d::Size size;

    // How far the area may reach on each side before it touches a wall.
    float leftLimit = 0;
    float rightLimit = 0;
    float bottomLimit = 0;
    float topLimit = 0;

    Vertex4 area;
    Object* object = nullptr;

    // --- only for plug-ins: no part of the program calls these ---
    void adjustHit(); // no limit may lie beyond the centre
};

// The wall areas of one object and the rectangle round them.
class WallHitInfoGroup {
public:
    static std::unique_ptr<WallHitInfoGroup> create(Object* object);
    bool init(Object* object);

    void addWallHitInfo(const Vertex4& area); // the area's id is its place
    void addWallHitInfo(const std::vector<Vertex4>& areas);
    void addWallHitInfo(const WallHitInfo& info); // adds a copy that keeps its id
    void addWallHitInfo(const std::vector<WallHitInfo>& infos);
    void remove(); // removes all areas; the object stays
    void mergeRect();

    std::vector<WallHitInfo>& getWallHitInfoList() { return mList; }
    const std::vector<WallHitInfo>& getWallHitInfoList() const { return mList; }
    WallHitInfo& getWallHitInfo(int index); // throws std::out_of_range

    Object* getObject() const { return mObject; }
    const cocos2d::Rect& getRect() const { return mRect; }
    void setRect(const cocos2d::Rect& rect) { mRect = rect; }
    cocos2d::Vec2 getCenter() const { return mCenter; } // whole numbers
    void setCenter(cocos2d::Vec2 center) { mCenter = center; }

    // --- only for plug-ins: no part of the program calls these ---
    unsigned int getWallHitInfoListCount() const { return static_cast<unsigned int>(mList.size()); }
    WallHitInfo& findWallHitInfo(int id); // an empty area without object when the id is unknown
    cocos2d::Vec2 getBoundMin() const { return mBoundMin; }
    void setBoundMin(cocos2d::Vec2 bound) { mBoundMin = bound; }
    cocos2d::Vec2 getBoundMax() const { return mBoundMax; } // a hair inside, so that a border belongs to one cell only
    void setBoundMax(cocos2d::Vec2 bound) { mBoundMax = bound; }

private:
    void append(const Vertex4& area);

    std::vector<WallHitInfo> mList;
    cocos2d::Rect mRect;
    cocos2d::Vec2 mCenter;
    cocos2d::Vec2 mBoundMin;
    cocos2d::Vec2 mBoundMax;
    Object* mObject = nullptr;
};

} // namespace norv
