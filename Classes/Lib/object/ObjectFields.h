#pragma once

#include "base/Containers.h"
#include "base/LineMemory.h"
#include "collision/CollisionNode.h"
#include "data/LiveValues.h"
#include "data/PlayNotes.h"
#include "graph/Node.h"
#include "Lib/object/ObjectHitStop.h"
#include "Lib/object/ObjectRareParts.h"
#include "Lib/object/ObjectTouches.h"
#include "Lib/object/PastPlaces.h"
#include "Lib/values/Property.h"
#include "Lib/walls/WallPass.h"

#include <memory>
#include <string>

namespace norv {

class CourseMoveLoadData;
class FollowPath;
class MiddleFrameStock;
class ObjectAction;
class ObjectCollision;
class ObjectMovement;
class ObjectSceneLoop;
class ObjectVisible;
class Player;
class SceneLayer;

namespace data {
class ObjectCommandData;
class ObjectData;
class ObjectReappearData;
class PlayObjectData;
class SceneData;
class ScenePartObjectData;
} // namespace data

// The fields of an object, by topic. Object.h declares its functions.
class ObjectFields : public cocos2d::Node,
                     public CollidingObject,
                     public cocos2d::InLineMemory,
                     public PastPlaces,
                     public ObjectTouches,
                     public ObjectRareParts,
                     public ObjectHitStop {
protected:
    ObjectFields();
    ~ObjectFields() override;

    // Layer, scene and definition.
    SceneLayer* mSceneLayer = nullptr;
    cocos2d::RefPtr<data::SceneData> mSceneData;
    NORV_RETAINED(data::ObjectData, ObjectData)
    NORV_RETAINED(data::ScenePartObjectData, ScenePartObjectData)
    NORV_PROPERTY(unsigned int, Id, 0) // serial number on its layer
    NORV_PROPERTY(unsigned int, ScenePartsId, 0)
    NORV_PROPERTY(int, LayerId, -1)
    NORV_PROPERTY(int, UpdatePlace, 0) // index in its layer's list; the layer sets it
    NORV_PROPERTY(int, SceneIdOfFirstCreated, -1)
    NORV_PROPERTY(bool, SeenByCamera, false) // it has been in view since it appeared
    NORV_RETAINED(data::ObjectReappearData, ObjectReappearData)
    NORV_RETAINED(norv::CourseMoveLoadData, CourseMoveLoadData) // a saved course move, until it goes on
    bool mIsBullet = false;

    // Switches and variables.
    cocos2d::RefPtr<data::PlayObjectData> mPlayObjectData;
    data::PlayNotes mNotes; // what mPlayObjectData tells the object
    data::LiveValues mLive; // variables that follow the object; mPlayObjectData reads them here
    bool mExternalValueXy = false;
    bool mHasNoArea = false; // the variable of the area's attribute is -1, and was so before

    // Time.
    NORV_PROPERTY(float, TimeScale, 1)
    NORV_PROPERTY(float, TimeScaleTmp, -1) // the object's own scale while TimeScale holds this frame's; else -1
    NORV_PROPERTY(float, Dt, 0)            // the time that passes for the object in this frame, known from phase 1 on
    NORV_PROPERTY(double, Duration, 0)
    NORV_PROPERTY(int, FrameCount, 0)

    // State of the frame.
    bool mNeedsFirstWalls = true;          // the first phase 1 moves the new object out of walls
    bool mIsStepAhead = false;             // its wall step has run before phase 2
    NORV_PROPERTY(bool, ReturnFlag, false) // phase 1 ended early, so phases 2 and 3 do nothing
    NORV_PROPERTY(bool, ForceDisabled, false)
    NORV_PROPERTY(bool, DisappearFlag, false) // it is dying: it does the rest of its action, then its last commands
    NORV_PROPERTY(bool, IsEnding, false)      // these have begun, and all that they begin is a part of its end

    // Action and animation.
    int mFixedAnimationFrame = -1;
    NORV_RETAINED(norv::Player, Player)
    NORV_RETAINED(ObjectAction, CurrentObjectAction)
    NORV_RETAINED(cocos2d::__Dictionary, ObjectActionList)
    NORV_PROPERTY(bool, ChangeActionFlag, false)
    NORV_PROPERTY(int, PrevObjectActionId, -1) // the last action that was no common action
    NORV_PROPERTY(int, InitialActionId, -1)
    NORV_PROPERTY(int, CurrentAnimMotionId, -1)
    NORV_PROPERTY(int, TakeOverAnimMotionId, -1)
    NORV_PROPERTY(int, ResourceSetId, -1)
    NORV_PROPERTY(double, VariableAttackRate, 100)

    // Place and direction.
    cocos2d::Vec2 mScenePosition;
    cocos2d::Vec2 mScale{1, 1};
    float mRotation = 0;
    float mSceneHeight = 0;
    int mMoveDirection = -1, mPrevMoveDirection = -1;
    int mDispDirection = 0;
    int mInputDirectionId = -1, mPrevInputDirectionId = -1;
    bool mFacesLeft = false;
    NORV_PROPERTY(bool, TurnedByKeys, false) // keys that turn it without moving it have done so
    NORV_PROPERTY(cocos2d::Vec2, ObjectPosInCamera, {})
    NORV_RETAINED(norv::ObjectSceneLoop, ObjectSceneLoop)

    // Movement.
    bool mJumping = false;
    bool mFalling = false;
    NORV_RETAINED(norv::ObjectMovement, ObjectMovement)
    NORV_PROPERTY(bool, PushedbackByObject, true)
    NORV_PROPERTY(bool, JumpActionFlag, false)
    NORV_PROPERTY(bool, FixJumpDirection, false) // the next input direction stays for the whole jump
    NORV_PROPERTY(bool, JumpTop, false)
    NORV_PROPERTY(bool, Floor, false) // it stands on something, in the direction of gravity
    NORV_PROPERTY(bool, PrevFloor, false)
    NORV_PROPERTY(bool, FloorSlope, false)
    NORV_PROPERTY(bool, NeedAbsorbToTileCorners, false)

    // Walls and hits.
    bool mBuriedInWall = false; // found by its wall step
    int mFramesBuried = 0;      // how long it still counts as buried, because another object has pushed it into a wall
    NORV_RETAINED(norv::ObjectCollision, ObjectCollision)     // hit and attack areas
    NORV_RETAINED(norv::ObjectCollision, ObjectWallCollision) // wall areas

    // Portals.
    int mPortalMoveDispBit = -1;  // found on demand, once a frame
    int mPortalTouchedWrites = 0; // how often phase 1 still turns the portal switch off
    NORV_PROPERTY(bool, IsPortalWarped, false)
    NORV_PROPERTY(int, WarpedTransitionPortalId, -1)

    // Visibility.
    int mOverlapFlags = 0;
    signed char mForceVisibleState = -1;
    bool mVisibleFlag = true;
    bool mLateRemove = false;
    bool mVisibleRests = false; // nothing hides or protects the object: ObjectVisible needs no update
    bool mIsProtected = false;  // the object can't be hurt
    NORV_RETAINED(norv::ObjectVisible, ObjectVisible)
    NORV_PROPERTY(bool, PlayerVisible, true)

    // Parent, children and connected objects.
    ObjectRef mOwnParentObject;
    bool mHadParentId = false;               // its variable "Parent Object Instance ID" has named a parent
    std::unique_ptr<FollowPath> mFollowPath; // the parent's way, for a child that follows with a delay
    NORV_PROPERTY(cocos2d::Vec2, ParentFollowPosOffset, {})
    NORV_PROPERTY(int, ParentFollowConnectId, -1)
    NORV_RETAINED(data::ObjectCommandData, CreationCommand) // the parent's command that has made this child
    NORV_RETAINED(cocos2d::__Array, ChildrenObjectList)
    NORV_RETAINED(cocos2d::__Array, ConnectObjectList)
    NORV_RETAINED(cocos2d::__Array, ConnectObjectDispPriorityList)

    // Walls that physics turns in the course of a frame.
    std::unique_ptr<MiddleFrameStock> mMiddleFrameStock;
    WallPass mWallPass;

    // --- only for plug-ins: no part of the program reads these fields ---
    NORV_PROPERTY(std::string, ResourceSetName, {})
    NORV_PROPERTY(int, InitialMoveDirection, -1)
    NORV_PROPERTY(bool, JumpStarted, false)
    NORV_PROPERTY(bool, FloorTile, false)
    NORV_PROPERTY(bool, FloorObject, false)
    NORV_PROPERTY(bool, RemoveLayerMoveFlag, false) // it leaves for another layer
};

} // namespace norv
