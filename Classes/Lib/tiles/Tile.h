#pragma once

#include "Lib/geometry/Vertex4.h"
#include "Lib/object/ObjectRef.h"
#include "Lib/values/Property.h"
#include "render/Sprite.h"

#include <optional>

namespace norv {

class Object;
class ObjectWalk;
class SceneLayer;

namespace data {
class Tile;
class TileData;
class TileSwitchVariableAssignData;
class TileSwitchVariableConditionData;
class TilesetData;
} // namespace data

// One placed tile of a layer: its picture and its walls. It stands in its tileset's batch with its lower left corner at
// its position, so its area in the layer is its position and size. A tile cut by the scene's edge is smaller by the
// part outside.
class Tile : public cocos2d::Sprite {
public:
    enum EnumType { ordinary = 0, limit = 1 };
    static constexpr int gimmickTiles = 1; // the type of tilesets whose tiles react to objects

    // An object that lies over the tile in this frame.
    struct ObjectOverlapped {
        bool flag = false;
        ObjectRef object;
    };

    // The scale is the share of the tile that lies within the scene.
    static Tile* create(data::Tile* record, cocos2d::Texture2D* texture, SceneLayer* layer, cocos2d::Size scale);
    ~Tile() override;
    using cocos2d::Sprite::init;
    virtual bool init(data::Tile* record, cocos2d::Texture2D* texture, SceneLayer* layer, cocos2d::Size scale);
    void update(float dt) override;
    bool isNeedUpdate() const;

    // --- read by every wall query ---
    const cocos2d::Rect& convertToLayerSpaceRect() const { return mArea; }
    void convertToWorldSpaceVertex4(Vertex4& quad) const;
    void convertToLayerSpaceVertex4(Vertex4& quad) const { convertToWorldSpaceVertex4(quad); }
    int getWallBit() const { return mWallBit; }
    int getGroup() const { return mGroup; }
    unsigned int getGroupBit() const { return 1u << mGroup; }
    EnumType getType() const { return mType; }
    cocos2d::Vec2 getAnchoredPosition() const; // the tile's centre

    // Makes the tile show another cell of its tileset, with that cell's settings, walls and look.
    void setCell(int x, int y);
    void turnInto(int x, int y); // like setCell, in the running game: the tile's time begins anew
    void open();                 // reacts until it isn't solid any more, if its reactions lead there
    int getX() const { return mX; }
    int getY() const { return mY; }
    data::TileData* getTileData() const { return mTileData; } // null for a tile that is only a picture and walls

    // --- walls in the physics world (Tile_physics.cpp) ---
    void setupPhysicsBody(int wallBits); // for the rows of walls that begin at these sides of the tile

    // --- switches and variables that a reaction needs and changes (Tile_switches.cpp) ---
    bool checkSwitchVariableCondition(const cocos2d::__Array* conditions) const; // TileSwitchVariableConditionData
    void changeSwitchVariableAssign(const cocos2d::__Array* assignments);        // TileSwitchVariableAssignData

    SceneLayer* getSceneLayer() const { return mSceneLayer; }
    const ObjectOverlapped& getObjectOverlapped() const { return mObjectOverlapped; }
    void setObjectOverlapped(bool flag, Object* object) { mObjectOverlapped = {flag, object}; }

    // --- only for plug-ins: no part of the program calls these ---
    const cocos2d::Rect& convertToWorldSpaceRect() const { return mArea; }

protected:
    Tile();
    void transformChanged() override;

    // Wall queries read these members, so they stand together.
    cocos2d::Rect mArea;
    int mWallBit = 0;
    int mGroup = 0;
    EnumType mType = ordinary;
    NORV_PROPERTY(int, TileX, 0) // column and row in the map, from the top
    NORV_PROPERTY(int, TileY, 0)

    NORV_PROPERTY(int, sceneId, 0)
    NORV_PROPERTY(int, LayerId, 0)
    NORV_PROPERTY(int, TilesetId, -1)
    NORV_PROPERTY(int, TilesetType, 3)
    NORV_PROPERTY(cocos2d::Size, TileSize, {})
    NORV_PROPERTY(cocos2d::Size, TileScale, {})
    NORV_PROPERTY(double, Delta, 0) // seconds since the tile was placed or changed

    // Objects set these on a tile that reacts to them. The tile reads them in its update.
    NORV_PROPERTY(bool, ChangeState, false) // the tile reacts in this frame
    NORV_PROPERTY(bool, Touch, false)
    NORV_PROPERTY(int, TouchCount, 0)    // objects that touch the tile in this frame
    NORV_PROPERTY(int, TouchCountMax, 0) // in the frame before
    NORV_PROPERTY(bool, TouchTrigger, false)
    NORV_PROPERTY(bool, TouchRelease, false)
    NORV_PROPERTY(bool, TouchAttackBox, false)
    NORV_PROPERTY(int, BeforeChangeGroup, -1) // the tile's group before it changed in this frame
    NORV_PROPERTY(bool, RemoveFlag, false)    // the tile has gone from its map

    // --- only for plug-ins: no part of the program reads these fields ---
    // The cell of a tile whose physics body covers a wall of this tile, too; -1: only its own body does.
    NORV_PROPERTY(int, PhysicsMargedTileX, -1)
    NORV_PROPERTY(int, PhysicsMargedTileY, -1)
    NORV_RETAINED(cocos2d::Node, DebugNode)

private:
    void showPicture(int x, int y);
    void createSubtiles(const data::Tile* record, cocos2d::Texture2D* texture);
    void showAnimation();
    // --- reactions (Tile_gimmicks.cpp) ---
    void updateGimmick();
    bool countTouches();
    bool isGimmickDue(bool isNewlyTouched) const;
    void runGimmick();
    void showObject(int objectId, cocos2d::Vec2 place);
    void changeTile(const data::TileData* data);
    // --- Tile_switches.cpp ---
    bool isMet(const data::TileSwitchVariableConditionData* condition) const;
    void addTargets(int objectId, int qualifierId, int layerId, float margin, ObjectWalk& targets) const;
    std::optional<double> getAssignedValue(const data::TileSwitchVariableAssignData* entry, int layerId,
                                           int index) const;
    double runAssignScript(const data::TileSwitchVariableAssignData* entry, int index) const;

    SceneLayer* mSceneLayer = nullptr; // not retained
    cocos2d::RefPtr<data::TilesetData> mTilesetData;
    cocos2d::RefPtr<data::TileData> mTileData;
    int mX = 0;
    int mY = 0;
    int mShownUntil = 0; // tick of the animation at which the next picture comes
    ObjectOverlapped mObjectOverlapped;
};

// A quarter of a tile that is put together from quarters of other tiles.
class Subtile : public cocos2d::Sprite {
public:
    // The place in the tileset is counted in half tiles. The part that isn't shown is cut off at the right and below.
    static Subtile* create(cocos2d::Texture2D* texture, int x, int y, cocos2d::Size size, cocos2d::Size shown);
    void show(int cellsRight, int cellsDown); // shows the quarter that is so many whole tiles away

private:
    Subtile() = default;
    cocos2d::Size mSize, mShown;
    int mX = 0;
    int mY = 0;
};

} // namespace norv
