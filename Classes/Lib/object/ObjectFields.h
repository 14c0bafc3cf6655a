#pragma once

#include "base/Containers.h"
#include "base/LineMemory.h"
#include "collision/CollisionNode.h"
#include "data/PlayNotes.h"
#include "graph/Node.h"
#include "Lib/object/ObjectRareParts.h"
#include "Lib/object/ObjectTouches.h"
#include "Lib/object/PastPlaces.h"
#include "Lib/values/Property.h"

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

// What an object holds, by topic. Object.h has what it does.
class ObjectFields : public cocos2d::Node,
                     public CollidingObject,
                     public cocos2d::InLineMemory,
                     public PastPlaces,
                     public ObjectTouches,
                     public ObjectRareParts {
protected:
    ObjectFields();
    ~ObjectFields() override;

    // Where it belongs.
    SceneLayer* mSceneLayer = nullptr;
    cocos2d::RefPtr<data::SceneData> mSceneData;
    NORV_RETAINED(data::ObjectData, ObjectData)
    NORV_RETAINED(data::ScenePartObjectData, ScenePartObjectData)
    NORV_PROPERTY(unsigned int, Id, 0) // serial number on its layer
    NORV_PROPERTY(unsigned int, ScenePartsId, 0)
    NORV_PROPERTY(int, LayerId, -1)
    NORV_PROPERTY(int, UpdatePlace, 0) // in its layer's list, kept by the layer
    NORV_PROPERTY(int, SceneIdOfFirstCreated, -1)
    NORV_PROPERTY(bool, SeenByCamera, false) // it has been in view since it appeared
    NORV_RETAINED(data::ObjectReappearData, ObjectReappearData)
    NORV_RETAINED(norv::CourseMoveLoadData, CourseMoveLoadData) // from a save, until the course move starts
    bool mIsBullet = false;

    // Its switches and variables.
    cocos2d::RefPtr<data::PlayObjectData> mPlayObjectData;
    data::PlayNotes mNotes; // of that record, as the live values
    data::LiveValues mLive;
    bool mExternalValueXy = false;
    bool mHasNoArea = false; // its variable of the area's attribute says so, and did before

    // Its time.
    NORV_PROPERTY(float, TimeScale, 1)
    NORV_PROPERTY(float, TimeScaleTmp, -1) // its own time scale while TimeScale holds this frame's; else -1
    NORV_PROPERTY(float, Dt, 0)
    NORV_PROPERTY(double, Duration, 0)
    NORV_PROPERTY(int, FrameCount, 0)
    // A hit stop.
    NORV_PROPERTY(bool, DioExecuting, false)
    NORV_PROPERTY(float, DioGameSpeed, 0)
    NORV_PROPERTY(float, DioFrame, 0)
    NORV_PROPERTY(float, DioEffectDuration, 0)
    NORV_PROPERTY(bool, DioParent, false)
    NORV_PROPERTY(bool, DioChild, false)

    // Its frame.
    bool mNeedsFirstWalls = true;          // phase 1 puts a new object out of walls before anything else
    bool mIsStepAhead = false;             // of its turn in phase 2
    NORV_PROPERTY(bool, ReturnFlag, false) // phase 1 ended early: phases 2 and 3 rest
    NORV_PROPERTY(bool, ForceDisabled, false)
    NORV_PROPERTY(bool, DisappearFlag, false)

    // Its action and animation.
    int mFixedAnimationFrame = -1;
    NORV_RETAINED(norv::Player, Player)
    NORV_RETAINED(ObjectAction, CurrentObjectAction)
    NORV_RETAINED(cocos2d::__Dictionary, ObjectActionList)
    NORV_PROPERTY(bool, ChangeActionFlag, false)
    NORV_PROPERTY(int, PrevObjectActionId, -1) // the last one entered that is no common action
    NORV_PROPERTY(int, InitialActionId, -1)
    NORV_PROPERTY(int, CurrentAnimMotionId, -1)
    NORV_PROPERTY(int, TakeOverAnimMotionId, -1)
    NORV_PROPERTY(int, ResourceSetId, -1)
    NORV_PROPERTY(std::string, ResourceSetName, {})
    NORV_PROPERTY(double, VariableAttackRate, 100)

    // Where it stands and looks.
    cocos2d::Vec2 mScenePosition;
    cocos2d::Vec2 mScale{1, 1};
    float mRotation = 0;
    float mSceneHeight = 0;
    int mMoveDirection = -1, mPrevMoveDirection = -1;
    int mDispDirection = 0, mPrevDispDirection = -1;
    int mInputDirectionId = -1, mPrevInputDirectionId = -1;
    bool mFacesLeft = false;
    NORV_PROPERTY(int, InitialMoveDirection, -1)
    NORV_PROPERTY(cocos2d::Vec2, ObjectPosInCamera, {})
    NORV_RETAINED(norv::ObjectSceneLoop, ObjectSceneLoop)

    // How it moves. What the movement finds holds for one frame.
    bool mJumping = false;
    bool mFalling = false;
    bool mPrevFalling = false;
    NORV_RETAINED(norv::ObjectMovement, ObjectMovement)
    NORV_PROPERTY(bool, PushedbackByObject, true)
    NORV_PROPERTY(bool, JumpActionFlag, false)
    NORV_PROPERTY(bool, FixJumpDirection, false) // the next input direction stays for the whole jump
    NORV_PROPERTY(bool, JumpTop, false)
    NORV_PROPERTY(bool, JumpStarted, false)
    NORV_PROPERTY(bool, Floor, false) // stands on something, along gravity
    NORV_PROPERTY(bool, PrevFloor, false)
    NORV_PROPERTY(bool, FloorTile, false)
    NORV_PROPERTY(bool, FloorObject, false)
    NORV_PROPERTY(bool, FloorSlope, false)
    NORV_PROPERTY(bool, NeedAbsorbToTileCorners, false)

    // Walls and hits.
    bool mBuriedInWall = false;
    bool mTimedBuriedInWall = false;
    int mTimedBuriedCounter = 0;
    int mTimedBuriedLimit = 0;
    NORV_RETAINED(norv::ObjectCollision, ObjectCollision)     // hit and attack areas
    NORV_RETAINED(norv::ObjectCollision, ObjectWallCollision) // wall areas
    NORV_PROPERTY(bool, GimmickTouched, false)                // in this frame

    // Portals.
    int mPortalMoveDispBit = -1;  // of this frame once it has been asked for
    int mPortalTouchedWrites = 0; // of the switch, until it is off and was so before
    NORV_PROPERTY(bool, IsPortalWarped, false)
    NORV_PROPERTY(int, WarpedTransitionPortalId, -1)
    NORV_PROPERTY(bool, RemoveLayerMoveFlag, false) // it is on its way to another layer: for plug-ins that see it leave

    // Whether it is seen.
    int mOverlapFlags = 0;
    signed char mForceVisibleState = -1;
    bool mVisibleFlag = true;
    bool mLateRemove = false;
    // What the part of visibility has found, so that it is asked only once it has been woken.
    bool mVisibleRests = false; // nothing hides or protects the object
    bool mIsProtected = false;  // it can't be hurt
    NORV_RETAINED(norv::ObjectVisible, ObjectVisible)
    NORV_PROPERTY(bool, PlayerVisible, true)

    // Its family.
    ObjectRef mOwnParentObject;
    bool mHadParentId = false;               // its variable may name a parent
    std::unique_ptr<FollowPath> mFollowPath; // of a child that follows with a delay
    NORV_PROPERTY(cocos2d::Vec2, ParentFollowPosOffset, {})
    NORV_PROPERTY(int, ParentFollowConnectId, -1)
    NORV_RETAINED(data::ObjectCommandData, CreationCommand) // of its parent, that has made it as a child
    NORV_RETAINED(cocos2d::__Array, ChildrenObjectList)
    NORV_RETAINED(cocos2d::__Array, ConnectObjectList)
    NORV_RETAINED(cocos2d::__Array, ConnectObjectDispPriorityList)

    // Its body.
    std::unique_ptr<MiddleFrameStock> mMiddleFrameStock;
    bool mMiddleFrameFlag = false;
};

} // namespace norv
