#pragma once

#include "base/Containers.h"
#include "base/Rect.h"

namespace cocos2d {
class Node;
}

// How far apart two areas may lie and still touch, in scene units. A project sets it when it starts.
inline float wallDetectionOverlapMargin = 0.6f;

class CollidingObject;
class TouchablePortal;

// One role of an object or portal in a layer's collision detection.
class CollisionNode {
public:
    // What it stands for decides by which rectangle it is filed.
    enum Type { wallSweep, wallAreas, hitAreas, attackAreas, portal, position };

    CollisionNode() = default;
    CollisionNode(const CollisionNode&) = delete;
    CollisionNode& operator=(const CollisionNode&) = delete;

    void enter(cocos2d::Node* owner, int type);
    void leave();
    cocos2d::Node* getOwner() const { return mOwner; }
    CollidingObject* getObject() const { return mObject; } // the owner, when it is one
    TouchablePortal* getPortal() const { return mPortal; }

    int getType() const { return mType; }
    void setType(int type) { mType = type; }
    int getCellIndex() const { return mCellIndex; }
    void setCellIndex(int cell) { mCellIndex = cell; }

private:
    friend class CollisionDetaction;

    // The owner holds the component that holds the node, so it is not retained: a ring would keep all of them.
    cocos2d::Node* mOwner = nullptr;
    CollidingObject* mObject = nullptr;
    TouchablePortal* mPortal = nullptr;
    int mType = wallSweep;
    int mCellIndex = -1; // may be changed for a query

    // Where its detector really holds it.
    int mFiledCell = -1;
    int mFiledSlot = -1;
};

// What the searches of a layer ask of a game object, and where they note what they found. Rectangles, positions and
// moves are in engine coordinates of the layer. norv::Object implements it.
class CollidingObject {
public:
    CollidingObject() = default;
    CollidingObject(const CollidingObject&) = delete;
    CollidingObject& operator=(const CollidingObject&) = delete;
    virtual ~CollidingObject() = default;

    CollisionNode* getCollisionNode() { return &mNode; } // of its walls' way; what the wall search reports

    // The rectangle round its areas of that node type in this frame; false without any. For the wall sweep these are
    // the wall areas too, but those of a half-way frame while there is one.
    virtual bool getCollisionRect(int type, cocos2d::Rect* rect) = 0;
    virtual cocos2d::Vec2 getCollisionPosition() = 0;
    virtual cocos2d::Vec2 getCollisionMove() = 0; // since the frame before
    // Round its walls where they are and where they were before this frame's move.
    bool getWallWay(cocos2d::Rect* way);

    virtual int getCollisionGroup() const = 0;                      // -1: none
    virtual unsigned int getCollideWithObjectGroupBits() const = 0; // whose walls stop it: bit n for group n

    // What was found in this frame.
    virtual void noteNearWalls(CollidingObject* other) = 0;
    virtual std::vector<cocos2d::Node*>& getPortalList() = 0;
    virtual void setPortalTouched() = 0; // turns its switch "Portal touched" on, read-only or not

    struct PortalArrival {
        int portalId = -1;            // the portal that it has just come out of
        cocos2d::Vec2 positionBefore; // where it was before the passage
        int moveDirections = 0;       // the direction of this frame's move, as a set; none at rest
    };
    virtual PortalArrival getPortalArrival() = 0;
    virtual void endPortalArrival() = 0; // it no longer counts as just arrived

private:
    friend class LayerDetectors;
    CollisionNode mNode;
    cocos2d::Rect mKnownWay; // of its walls, as its layer's search has it
};

// norv::Portal implements it.
class TouchablePortal {
public:
    virtual ~TouchablePortal() = default;

    struct Terms {
        int id;
        bool isMovable;         // whether touches count now
        int rePortalDirections; // who has just arrived and moves that way may go through again at once
    };
    virtual Terms getPortalTerms() const = 0;
};
