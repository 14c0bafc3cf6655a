#pragma once

#include "base/Containers.h"
#include "graph/Node.h"
#include "Lib/geometry/Vertex4.h"
#include "Lib/values/Property.h"

#include <vector>

namespace norv {

class Object;
class Tile;
class TileMap;
class WallHitInfoGroup;

namespace data {
class OthersSlopeData;
class SceneData;
} // namespace data

// A sloped wall: a line that objects stand on, walk along, and are pushed out of. Its upper side is everything above
// the line and the line itself. Slopes that share an end are joined, so that objects go on from one to the next.
//
// Rectangles are the wall areas of objects in engine coordinates. A slope never changes once it is placed, so any
// thread may read it.
class Slope : public cocos2d::Node {
public:
    enum Type { kTypeUp = 0, kTypeDown = 1 }; // rises or falls to the right; a level slope counts as rising

    // What a test wants to know of the moving object. Callers pass the object itself.
    struct Mover {
        Mover() = default;
        Mover(const Object* object); // null: without gravity
        bool hasGravity = false;
    };

    static Slope* create(data::OthersSlopeData* record, int layerId, const data::SceneData* scene);
    // A piece of a loop course; points in scene coordinates.
    static Slope* create(cocos2d::Vec2 start, cocos2d::Vec2 end, bool passableFromUpper, bool passableFromLower,
                         const data::SceneData* scene);
    ~Slope() override;
    void createPhysicsBody(const data::SceneData* scene, const TileMap* map); // when all slopes are connected
    void checkConnect(cocos2d::__Array* slopes); // joins the slope with all in the list that share an end with it

    // --- place; "start" is always the left end ---
    const cocos2d::Rect& getRect() const { return mRect; } // scene coordinates
    cocos2d::Vec2 getStartPoint() const { return mStartPoint; }
    const cocos2d::Rect& getWorldSpaceRect() const { return mWorldSpaceRect; } // engine coordinates
    const cocos2d::Rect& convertToLayerSpaceRect() const { return mWorldSpaceRect; }
    cocos2d::Vec2 getWorldStartPoint() const { return mWorldStartPoint; }
    cocos2d::Vec2 getWorldEndPoint() const { return mWorldEndPoint; }
    float getDegree() const { return mDegree; } // of the rise to the right, -90 to 90
    Type getType() const { return mType; }
    bool isPassable(bool fromUpper) const { return fromUpper ? mPassableFromUpper : mPassableFromLower; }

    // --- hit tests (Slope_hits.cpp) ---
    bool checkHitRect(const cocos2d::Rect& rect) const; // the rectangle's edges cross the slope
    bool isPassedBy(const cocos2d::Rect& area) const;   // the area is half through, and doesn't stand on the slope
    // Whether the slope is met on the way from prevRect to rect, which ends with this move. With reportOnly, or when
    // the object may pass, the result is false and `passing` becomes true. `passing` is never cleared.
    bool simpleCheckHit(const cocos2d::Rect& rect, const cocos2d::Rect& prevRect, cocos2d::Vec2 move, bool reportOnly,
                        bool* passing) const;
    // Like simpleCheckHit, with a correction: true turns the move into the way from rect to its right place.
    bool checkHit(const cocos2d::Rect& rect, const cocos2d::Rect& prevRect, cocos2d::Vec2& move, bool reportOnly,
                  bool skipIfTouching, bool* hitFromBelow, bool* landed, bool* passing, bool slip, float slipFrames,
                  const Mover& object, const std::vector<Tile*>& tiles) const;
    // Like checkHit, for the slope's free ends alone.
    bool checkHitEnd(const cocos2d::Rect& rect, const cocos2d::Rect& prevRect, cocos2d::Vec2& move,
                     const std::vector<Tile*>& tiles) const;
    int getCheckHitWallHitInfoId(const WallHitInfoGroup& group, cocos2d::Vec2 move) const; // -1: no area
    bool calcDistToUpper(float* distance, const cocos2d::Rect& rect) const; // true: the rectangle is above the slope
    // Whether a tile goes on where the slope ends at its top, for an object above. It takes the tile's own area, not a
    // narrowed area: the corner has to lie exactly on the end.
    bool checkConnectTileUp(const cocos2d::Rect& tile, const cocos2d::Rect& rect) const;

    // --- push-back and ways along slopes (Slope_pushback.cpp) ---
    bool checkPushBackX(bool stoppedByLimits, const cocos2d::Rect& rect, const cocos2d::Rect& prevRect,
                        const std::vector<Tile*>& tiles, float moveX, float* pushX, float margin) const;
    bool checkPushBackY(const cocos2d::Rect& rect, const cocos2d::Rect& prevRect, const std::vector<Tile*>& tiles,
                        float moveY, float* pushY, float margin) const;

    Slope* getConnectStartSlope() const { return mConnectStart.slope; }
    Slope* getConnectEndSlope() const { return mConnectEnd.slope; }
    bool getCanMoveStartSlope() const { return mConnectStart.canMove; }
    bool getCanMoveEndSlope() const { return mConnectEnd.canMove; }

    NORV_PROPERTY(int, Id, 0)
    NORV_PROPERTY(int, Place, 0) // in the list of its layer
    NORV_PROPERTY(int, LayerId, -1)
    NORV_PROPERTY(bool, Move, false)                // carries objects along
    NORV_RETAINED(data::OthersSlopeData, SlopeData) // null for a piece of a loop course

public:
    // --- only for plug-ins: no part of the program calls these ---
    cocos2d::Vec2 getEndPoint() const { return mEndPoint; }
    cocos2d::Vec2 calcMovePosition(float distance, cocos2d::Vec2 point) const; // goes on to the next slope, too
    cocos2d::Vec2 calcMovePosition(float dx, float dy, cocos2d::Vec2 point) const;
    bool calcNearestDistancePoint(cocos2d::Vec2 from, cocos2d::Vec2* point, float* distance = nullptr) const;

private:
    struct Connection {
        Slope* slope = nullptr; // lives on the same layer
        bool canMove = false;   // objects go on: one slope ends where the other starts
    };
    struct BodyEnd {
        cocos2d::Vec2 point;  // where the line of the physics body ends
        cocos2d::Vec2 beyond; // where the ground goes on to; the same point when it doesn't
    };

    Slope();
    bool init(cocos2d::Vec2 start, cocos2d::Vec2 end, const data::SceneData* scene);
    BodyEnd getBodyEnd(cocos2d::Vec2 end, const Slope* next, float outward, const TileMap* map) const;

    bool mPassableFromUpper = false;
    bool mPassableFromLower = false;
    Type mType = kTypeUp;
    float mDegree = 0;
    cocos2d::Vec2 mWorldStartPoint;
    cocos2d::Vec2 mWorldEndPoint;
    cocos2d::Rect mWorldSpaceRect;
    Connection mConnectStart;
    Connection mConnectEnd;
    cocos2d::Vec2 mStartPoint;
    cocos2d::Vec2 mEndPoint;
    cocos2d::Rect mRect;
};

} // namespace norv
