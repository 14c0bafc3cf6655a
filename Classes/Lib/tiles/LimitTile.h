#pragma once

#include "base/Containers.h"
#include "Lib/tiles/Tile.h"

#include <array>
#include <memory>
#include <vector>

namespace norv {

class Camera;
struct Box;
struct TileWall;

namespace data {
class ObjectMoveRestrictionSettingData;
class SceneData;
} // namespace data

// An invisible wall along one side of a rectangle that objects don't leave. It keeps only its owner in; without owner,
// the objects of group 0.
class LimitTile : public Tile {
public:
    enum Side { left, right, up, down };

    static LimitTile* create(int layerId, cocos2d::Size size);
    bool isNeedCheck(const Object* object) const; // whether the wall stops the object; false for null
    void update(float dt) override {}

    const Object* getObject() const { return mObject; } // the owner, not retained
    void setObject(const Object* object) { mObject = object; }
    Side getSide() const { return mSide; } // of the rectangle; the node's name tells it, too
    void setSide(Side side);

    NORV_PROPERTY(cocos2d::Vec2, InitPos, {}) // its place before it follows the camera

private:
    LimitTile();

    const Object* mObject = nullptr;
    Side mSide = left;
};

// The four walls round a rectangle: the scene's limit area, or what an object's move restriction leaves of the view.
class LimitTileSet {
public:
    using List = std::array<cocos2d::RefPtr<LimitTile>, 4>; // in the order of the sides

    // The rectangle is in scene coordinates; the walls stand round it, as thick as a tile.
    static std::unique_ptr<LimitTileSet> create(int layerId, cocos2d::Rect rect, cocos2d::Size tileSize,
                                                const data::SceneData* scene);
    // A move restriction follows the camera, which has to be told before the walls are read.
    static std::unique_ptr<LimitTileSet> create(int layerId, const data::ObjectMoveRestrictionSettingData* setting,
                                                cocos2d::Size tileSize, const data::SceneData* scene,
                                                const Object* owner);
    LimitTileSet(int layerId, cocos2d::Size tileSize, const data::SceneData* scene); // without place

    void UpdatePosByCamera(const Camera* camera);
    bool isSwitchEnable(bool* found) const; // a set without switch is on

    void findWalls(const Box& area, std::vector<TileWall>& walls) const; // adds the walls that meet the area
    const List& getLimitTileList() const { return mLimitTileList; }

    // --- only for plug-ins: no part of the program calls these ---
    const data::ObjectMoveRestrictionSettingData* getSettingData() const { return mSettingData; }

private:
    void layOut(cocos2d::Rect rect);

    List mLimitTileList;
    const data::ObjectMoveRestrictionSettingData* mSettingData = nullptr; // null: the scene's limit area
    bool mIsOnMenu = false;                                               // the view stands still there
    float mSceneHeight = 0;
    cocos2d::Size mScreenSize; // the visible area that the walls were last laid out for
    cocos2d::Size mTileSize;
};

// The move restrictions of an object. Only one holds at a time.
class LimitTileSetList {
public:
    static std::unique_ptr<LimitTileSetList> create() { return std::make_unique<LimitTileSetList>(); }
    void add(std::unique_ptr<LimitTileSet> set) { mSets.push_back(std::move(set)); }
    // The first set whose switch is on, else the first set without switch; null when all are off.
    LimitTileSet* getEnableLimitTileSet() const;

private:
    std::vector<std::unique_ptr<LimitTileSet>> mSets;
};

} // namespace norv
