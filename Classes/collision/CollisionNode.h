#pragma once

#include "base/Containers.h"
#include "base/Rect.h"

namespace cocos2d {
class Node;
}

class CollidingObject;
class TouchablePortal;

// One role of an object or portal in a layer's collision detection.
class CollisionNode {
public:
    // The role decides by which rectangle the node is filed.
    enum Type { wallSweep, wallAreas, hitAreas, attackAreas, portal, position };

    CollisionNode() = default;
    CollisionNode(const CollisionNode&) = delete;
    CollisionNode& operator=(const CollisionNode&) = delete;

    void enter(cocos2d::Node* owner, int type);
    void leave();
    cocos2d::Node* getOwner() const { return mOwner; }
    CollidingObject* getObject() const { return mObject; } // the owner, when it is a game object; else null
    TouchablePortal* getPortal() const { return mPortal; }

    int getType() const { return mType; }
    void setType(int type) { mType = type; }

    // --- only for plug-ins: no part of the program calls these ---
    int getCellIndex() const { return mCellIndex; }
    void setCellIndex(int cell) { mCellIndex = cell; }

private:
    friend class CollisionDetaction;

    // Not retained, because the owner holds the component that holds this node. A ring of owners would never be
    // released.
    cocos2d::Node* mOwner = nullptr;
    CollidingObject* mObject = nullptr;
    TouchablePortal* mPortal = nullptr;
    int mType = wallSweep;
    int mCellIndex = -1; // a plug-in may change it for a query

    // The place in the detector's cells where the node is filed.
    int mFiledCell = -1;
    int mFiledSlot = -1;
};

// What the searches of a layer need to know of a game object, and the functions by which they report their results.
// Rectangles, positions and moves are in engine coordinates of the layer. norv::Object implements this class.
class CollidingObject {
public:
    CollidingObject() = default;
    CollidingObject(const CollidingObject&) = delete;
    CollidingObject& operator=(const CollidingObject&) = delete;
    virtual ~CollidingObject() = default;

    CollisionNode* getCollisionNode() { return &mNode; } // the role that the wall search reports

    // The rectangle round the object's areas of this node type in this frame; false when it has none. The type
    // wallSweep gives the wall areas, too, but those of a half-way frame while there is one.
    virtual bool getCollisionRect(int type, cocos2d::Rect* rect) = 0;
    virtual cocos2d::Vec2 getCollisionPosition() = 0;
    virtual cocos2d::Vec2 getCollisionMove() = 0; // since the frame before
    // The rectangle round the object's walls before and after this frame's move.
    bool getWallWay(cocos2d::Rect* way);

    virtual int getCollisionGroup() const = 0; // -1 for none
    // Groups whose walls stop this object: bit n for group n.
    virtual unsigned int getCollideWithObjectGroupBits() const = 0;

    // Results of this frame's searches.
    virtual void noteNearWalls(CollidingObject* other) = 0;
    virtual std::vector<cocos2d::Node*>& getPortalList() = 0;
    virtual void setPortalTouched() = 0; // turns the object's switch "Portal touched" on, even if it is read-only

    struct PortalArrival {
        int portalId = -1;            // the portal from which the object has just come out
        cocos2d::Vec2 positionBefore; // the object's place before the passage
        int moveDirections = 0;       // directions of this frame's move, as a set; empty at rest
    };
    virtual PortalArrival getPortalArrival() = 0;
    virtual void endPortalArrival() = 0; // the object no longer counts as just arrived

private:
    friend class LayerDetectors;
    CollisionNode mNode;
    cocos2d::Rect mKnownWay; // the way of its walls that the layer's search has stored
};

// The part of a portal that the searches need. norv::Portal implements it.
class TouchablePortal {
public:
    virtual ~TouchablePortal() = default;

    struct Terms {
        int id;
        bool isMovable; // whether objects can touch the portal now
        // An object that has just arrived and moves in one of these directions may go through again at once.
        int rePortalDirections;
    };
    virtual Terms getPortalTerms() const = 0;
};
