#pragma once

#include "base/Containers.h"
#include "collision/CollisionNode.h"
#include "graph/Node.h"
#include "Lib/Property.h"

#include <functional>
#include <memory>
#include <string>
#include <vector>

namespace norv {

class AreaData;
class BasePlayer;
class LimitTileSetList;
class MiddleFrameStock;
class ObjectAction;
class ObjectCollision;
class ObjectCourseMove;
class ObjectMovement;
class ObjectVisible;
class EventTimer;
class Player;
class Scene;
class SceneLayer;
class Slope;
struct Vertex4;

namespace data {
class AnimationData;
class DirectionData;
class MotionData;
class ObjectActionData;
class ObjectCommandData;
class ObjectData;
class ObjectReappearData;
class PlayObjectData;
class SceneData;
class ScenePartObjectData;
} // namespace data

// One instance of an object definition on a layer. Its own node stays at the layer's origin; what is seen is its
// animation player. Positions are scene coordinates (y downward), directions numpad numbers (8 up, 6 right, -1 none).
//
// A frame: earlyUpdate, then phase 1 (input, action program, movement, animation), phase 2 (walls), phase 3 (following,
// visibility, timers, variables), and lateUpdate when the camera stands. The class lives in one file for each topic;
// the groups below carry their names.
class Object : public cocos2d::Node, public CollidingObject {
public:
    static constexpr unsigned int DEFAULT_SCENE_PARTS_ID = 99999998; // belongs to no placed part
    static constexpr int OVERLAP_EFFECT_TARGET_TILE = 1;
    static constexpr int OVERLAP_EFFECT_TARGET_OBJ = 2;
    static int _objectCount;

    // --- creation (Object.cpp) ---
    // Everybody makes objects through these pointers, so that plug-ins can install a factory of their own.
    using Create = Object* (*)(SceneLayer* layer, int objectId, int initialActionId, cocos2d::Vec2 position,
                               cocos2d::Vec2 scale, float rotation, int moveDirectionId, int courseScenePartId,
                               int courseStartPointId, int initialMotionId);
    using CreatePlaced = Object* (*)(SceneLayer* layer, data::ScenePartObjectData* placement, int objectId);
    static Create create;
    static CreatePlaced createWithSceneDataAndScenePartObjectData;
    static void setCreate(Create function) { create = function; }
    static void setCreateWithSceneDataAndScenePartObjectData(CreatePlaced function) {
        createWithSceneDataAndScenePartObjectData = function;
    }
    static Object* _create(SceneLayer* layer, int objectId, int initialActionId, cocos2d::Vec2 position,
                           cocos2d::Vec2 scale, float rotation, int moveDirectionId, int courseScenePartId,
                           int courseStartPointId, int initialMotionId);
    static Object* _createWithSceneDataAndScenePartObjectData(SceneLayer* layer, data::ScenePartObjectData* placement,
                                                              int objectId);
    static Object* createScenePartObjectData(SceneLayer* layer, int objectId, int initialActionId,
                                             cocos2d::Vec2 position, cocos2d::Vec2 scale, float rotation,
                                             int moveDirectionId, int courseScenePartId, int courseStartPointId,
                                             int initialMotionId, data::ScenePartObjectData* placement);
    static Object* createReappearData(SceneLayer* layer, data::ObjectReappearData* reappear);

    Object();
    ~Object() override;
    using cocos2d::Node::init;
    virtual bool init(SceneLayer* layer, int objectId, int initialActionId, cocos2d::Vec2 position, cocos2d::Vec2 scale,
                      float rotation, int moveDirectionId, int courseScenePartId, int courseStartPointId,
                      int initialMotionId);
    virtual bool initWithSceneDataAndScenePartObjectData(SceneLayer* layer, data::ScenePartObjectData* placement,
                                                         int objectId);
    void initialize(Scene* scene, SceneLayer* layer);
    void finalize(unsigned int flags); // 1, 2: stay in others' children, connected lists; 4: keep the own parent

    // --- the frame (Object_phases.cpp) ---
    void earlyUpdate(float dt);
    void updateMiddleFrames(); // after the physics step: the middle-frame stock's physics, then its walls
    void enterFrame();         // before phase 1: the middle-frame stock takes note, the middle-frame flag is cleared
    virtual void objectUpdateBefore(float dt);
    // Before each wall pass of a frame with two: half of this frame's way, then the rest from where the walls left it.
    void placeForWallPass(int pass, int passCount);
    virtual void objectUpdateWallCollision(float dt);
    virtual void objectUpdateAfter(float dt);
    void update(float dt) override; // all three phases of one object at once
    void lateUpdate(float dt);
    float updateDuration(float dt);
    void updateExecActionObjectCreate();
    float getGameSpeed() const;
    static cocos2d::Vec2 getSceneLayerScrollDiff(const SceneLayer* a, const SceneLayer* b);
    void loopVertical(bool showCopy);
    void loopHorizontal(bool showCopy);

    // --- actions (Object_actions.cpp) ---
    bool initObjectActionList(data::ObjectData* definition);
    Player* createPlayer(data::AnimationData* animation);
    ObjectAction* setup(int actionId, int moveDirection, int directionId, bool keepSpeed);
    void setupInertia(bool keepSpeed);
    ObjectAction* getObjectAction(int actionId) const; // the first one for an unknown id
    int getActionId(const data::ObjectCommandData* command) const;
    data::ObjectCommandData* getCommandData(int actionId, int commandId) const;
    void playAction(int actionId, int direction, int directionId);
    void playActionTemplateMove(int actionId, int direction);
    void pauseAction(float seconds);
    void pauseAnimation(float seconds);

    // --- directions and areas (Object_directions.cpp, Object_areas.cpp) ---
    int getMoveDirection() const { return mMoveDirection; }
    void setMoveDirection(int direction);
    int getPrevMoveDirection() const { return mPrevMoveDirection; }
    int getMoveDirectionBit() const { return mMoveDirection < 0 ? 0 : 1 << mMoveDirection; }
    int getDispDirection() const { return mDispDirection; }
    void setDispDirection(int direction);
    int getDispDirectionBit() const { return mDispDirection < 0 ? 0 : 1 << mDispDirection; }
    int getCurrentDirectionBit() const;
    int calcDispDirection(const data::DirectionData* direction) const;
    int getDispDirectionByCurrentDirectionData() const;
    void setMoveAnimDispDirection(int direction);
    int getAnimDirectionId(data::ObjectData* definition, data::ObjectActionData* action, int motionId,
                           bool takeOver = false);
    data::DirectionData* getDirectionData(int wantedBits, int displayBits, data::MotionData* motion,
                                          data::DirectionData* current) const;
    bool isAutoGeneration() const;
    void getTimelineList(int type, std::vector<Vertex4>& quads); // 0 wall, 1 hit, 2 attack
    void getWallTimelineList(std::vector<Vertex4>& quads);
    bool getTimelineAreaList(int type, std::vector<Vertex4>& quads);
    bool getTimeline(int type, int id, Vertex4& quad);
    void updateTimelineListCache();
    static void updateTimelineListCache(cocos2d::__Array* objects);
    void updateTimelineListCacheSingle(int type);
    cocos2d::Node* getAreaNodeById(int id);
    cocos2d::Node* getAreaNode(int type);
    cocos2d::__Array* getAreaArray(int type);
    cocos2d::__Array* getAreaArray(cocos2d::Vec2 offset, int type);
    void getAreaTotalRect(int type, cocos2d::Vec2& position, cocos2d::Size& size);
    cocos2d::Rect getAreaRect(int id);
    AreaData* getAreaData(int id);
    bool getAreaBackSide(int id);
    bool existsArea(int id);
    bool getConnectionPoint(int id, cocos2d::Vec2* point);
    void changePositionInLimitArea(data::SceneData* scene);

    // --- position and geometry (Object_geometry.cpp) ---
    using cocos2d::Node::setPosition;
    using cocos2d::Node::setScale;
    void setPosition(float x, float y) override;
    cocos2d::Vec2 getPosition() const override;
    void addPosition(const cocos2d::Vec2& distance); // engine axes
    cocos2d::Vec2 getDispPosition() const;
    cocos2d::Vec2 getCenterDispPosition() const;
    cocos2d::Vec2 getCenterPosition() const;
    cocos2d::Vec2 getFootPosition() const;
    cocos2d::Vec2 getLeftDownPosition() const;
    cocos2d::Rect getRect() const;
    const cocos2d::Size& getContentSize() const override;
    float getScaleX() const override;
    float getScaleY() const override;
    void setScale(float scaleX, float scaleY) override;
    void setScale(cocos2d::Vec2 scale) { setScale(scale.x, scale.y); }
    float getRotation() const override;
    void setRotation(float degrees) override;
    void visit(cocos2d::Renderer* renderer, const cocos2d::Mat4& parentTransform, uint32_t parentFlags) override;
    void updateFixedFrame(int frame);
    cocos2d::Vec2 toEngine(cocos2d::Vec2 scenePoint) const; // and back: the same map
    float getSceneHeight() const { return mSceneHeight; }

    // --- identity and state (Object_state.cpp) ---
    int getInstanceId() const;
    int getPlayerId() const;
    int getAttackAttribute() const;
    double getDispPriority() const; // the higher, the farther in front on its layer
    int getControllerId() const;
    bool getDisabled() const;
    bool setDisabled(bool disabled); // returns the former state
    virtual bool isBullet() const { return false; }
    virtual bool isConnectObject() const { return false; }
    SceneLayer* getSceneLayer() const { return mSceneLayer; }
    void setSceneLayer(SceneLayer* layer) { mSceneLayer = layer; } // not retained
    Scene* getScene() const;
    bool isBuriedInWall() const { return mBuriedInWall || mTimedBuriedInWall; }
    bool getBuriedInWallFlag() const { return mBuriedInWall; }
    void setBuriedInWallFlag(bool buried) { mBuriedInWall = buried; }
    void setBuriedInWallFlag(bool buried, int frames);
    void updateBurieInWall();
    bool isInvincible() const;
    void setJumpAction(bool jump);
    int getInputDirectionId() const { return mInputDirectionId; }
    int getInputDirectionIdOld() const { return mPrevInputDirectionId; }
    void setInputDirectionId(int direction);
    bool getJumping() const { return mJumping; }
    void setJumping(bool jumping) { mJumping = jumping; }
    bool getFalling() const { return mFalling; }
    bool getPrevFalling() const { return mPrevFalling; }
    void setFalling(bool falling) {
        mPrevFalling = mFalling;
        mFalling = falling;
    }
    bool isExternalValueXy() const { return mExternalValueXy; }

    // --- presence (Object_presence.cpp) ---
    void removeSelf(bool disappear, bool keepReappear, unsigned int finalizeFlags);
    void setVisible(bool visible) override;
    bool isVisible() const override { return mVisibleFlag; }
    void updateVisible(float dt);
    int getForceVisibleState() const { return mForceVisibleState; } // -1 none, 0 hidden, else shown
    void setForceVisibleState(int state);
    void setForceVisibleStateAll(int state);
    void setWaitDuration300All(int duration300);
    void removeAfterimage();
    void removeParticles(int targetId);
    void stopEmitteParticles(int targetId, bool flag);

    // --- input (Object_input.cpp) ---
    void updateInputPlayer();
    int updateInputPlayerMoveNormal();
    int updateInputPlayerMoveTankCar();
    void updateInputPlayerDirection();

    // --- parents, children, connected objects (Object_children.cpp) ---
    void addChildObject(Object* child, cocos2d::Vec2 offset, int connectId);
    void removeChildObject(Object* child);
    void changeParentObject(Object* parent, cocos2d::Vec2 offset, int connectId);
    void updateAsChildBefore(float dt);
    void updateAsChild(float dt);
    void getSwitchInfoCreateConnectObject();
    void checkCreateConnectObject(bool force, bool skipUnswitched);
    void unconnectAllConnectObject();
    class ConnectObjectDispPriority : public cocos2d::Ref { // draws another object directly behind or before this one
    public:
        static ConnectObjectDispPriority* create(Object* object, bool lowerPriority) {
            auto* entry = new ConnectObjectDispPriority;
            entry->mObject = object;
            entry->mLowerPriority = lowerPriority;
            return cocos2d::autoreleaseIf(true, entry);
        }
        NORV_PROPERTY(norv::Object*, Object, nullptr) // not retained
        NORV_PROPERTY(bool, LowerPriority, false)
    };
    void addConnectObjectDispPriority(Object* object, bool lowerPriority);
    void removeConnectObjectDispPriority(Object* object);
    void setUpdateOneshot(bool skipConnectCreation);

    // --- what hit detection noted (Object_collision.cpp); the layer calls these after phase 3 ---
    void clearCollision();
    bool isCollision() const;
    void updateCollision();        // its attack areas against the hit areas near them
    void updatePortalActivation(); // offers itself to the portals that it touches

    // --- what the layer's collision detection asks (Object_detection.cpp), in engine coordinates of the layer ---
    bool getCollisionRect(int type, cocos2d::Rect* rect) override;
    cocos2d::Vec2 getCollisionPosition() override;
    cocos2d::Vec2 getCollisionMove() override;
    int getCollisionGroup() const override;
    unsigned int getHitObjectGroupBits() const override;
    unsigned int getCollideWithObjectGroupBits() const override;
    cocos2d::__Array* getHitObjectList() const override;
    cocos2d::__Array* getWallObjectList() const override;
    cocos2d::__Array* getPortalList() const override;
    void setPortalTouched() override;
    PortalArrival getPortalArrival() override;
    void endPortalArrival() override;
    int getPortalMoveDispBit(); // the direction of this frame's move, as a set; 0 at rest

    // Colleagues add their groups below (walls, damage, physics, sounds, state variables), one for each file.

    // --- fields ---
    NORV_PROPERTY(unsigned int, Id, 0) // serial number on its layer
    NORV_PROPERTY(unsigned int, ScenePartsId, 0)
    NORV_PROPERTY(int, LayerId, -1)
    NORV_PROPERTY(int, UpdatePlace, 0)       // in its layer's list, kept by the layer
    NORV_PROPERTY(bool, SeenByCamera, false) // it has been in view since it appeared
    NORV_PROPERTY(int, SceneIdOfFirstCreated, -1)
    NORV_PROPERTY(int, FrameCount, 0)
    NORV_PROPERTY(int, PassedFrameCount, -1)
    NORV_PROPERTY(cocos2d::Vec2, PassedFramePosition, {})
    NORV_RETAINED(data::SceneData, SceneData)
    NORV_RETAINED(data::ScenePartObjectData, ScenePartObjectData)
    NORV_RETAINED(data::ObjectData, ObjectData)
    NORV_RETAINED(data::ObjectReappearData, ObjectReappearData)
    NORV_RETAINED(data::PlayObjectData, PlayObjectData)

    NORV_RETAINED(ObjectAction, CurrentObjectAction)
    NORV_RETAINED(cocos2d::__Dictionary, ObjectActionList)
    NORV_PROPERTY(int, PrevObjectActionId, -1)
    NORV_PROPERTY(int, InitialActionId, -1)
    NORV_PROPERTY(int, InitialMoveDirection, -1)
    NORV_RETAINED(Player, Player)
    NORV_PROPERTY(int, CurrentAnimMotionId, -1)
    NORV_PROPERTY(int, TakeOverAnimMotionId, -1)
    NORV_PROPERTY(int, ResourceSetId, -1)
    NORV_PROPERTY(std::string, ResourceSetName, {})
    NORV_PROPERTY(bool, ChangeActionFlag, false)
    NORV_PROPERTY(bool, JumpActionFlag, false)
    NORV_PROPERTY(int, WaitDuration300, 0)                  // negative: until told
    NORV_RETAINED(norv::ObjectCourseMove, ObjectCourseMove) // null unless it follows a course
    NORV_RETAINED(EventTimer, TimerPauseAction)
    NORV_RETAINED(EventTimer, TimerPauseAnimation)
    NORV_RETAINED(cocos2d::__Array, ExecActionObjectCreateList)

    NORV_PROPERTY(cocos2d::Vec2, PremoveObjectPosition, {})
    NORV_PROPERTY(cocos2d::Vec2, OldPosition, {})
    NORV_PROPERTY(cocos2d::Vec2, OldPosition2, {})
    NORV_PROPERTY(cocos2d::Vec2, OldScale, {})
    NORV_PROPERTY(cocos2d::Size, OldSize, {})
    NORV_PROPERTY(cocos2d::Vec2, OldDispPos, {})
    NORV_PROPERTY(cocos2d::Vec2, ObjectPosInCamera, {})
    NORV_PROPERTY(float, Dt, 0)
    NORV_PROPERTY(double, Duration, 0)
    NORV_PROPERTY(float, TimeScale, 1)
    NORV_PROPERTY(float, TimeScaleTmp, -1)
    NORV_PROPERTY(float, DioGameSpeed, 0)
    NORV_PROPERTY(float, DioFrame, 0)
    NORV_PROPERTY(float, DioEffectDuration, 0)
    NORV_PROPERTY(bool, DioExecuting, false)
    NORV_PROPERTY(bool, DioParent, false)
    NORV_PROPERTY(bool, DioChild, false)
    NORV_PROPERTY(bool, ReturnFlag, false) // phase 1 ended early: phases 2 and 3 rest
    NORV_PROPERTY(cocos2d::Vec2, ReturnedPos, {})
    NORV_PROPERTY(bool, DisappearFlag, false)
    NORV_PROPERTY(bool, ForceDisabled, false)
    NORV_PROPERTY(bool, LateRemove, false)
    NORV_PROPERTY(bool, RemoveLayerMoveFlag, false)
    NORV_PROPERTY(bool, IsPortalWarped, false)
    NORV_PROPERTY(int, WarpedTransitionPortalId, -1)
    NORV_PROPERTY(bool, NeedAbsorbToTileCorners, false)
    NORV_PROPERTY(bool, PlayerVisible, true)
    NORV_PROPERTY(double, VariableAttackRate, 100)
    NORV_PROPERTY(bool, PushedbackByObject, true)

    NORV_RETAINED(Object, OwnParentObject)
    NORV_RETAINED(cocos2d::__Array, ChildrenObjectList)
    NORV_RETAINED(cocos2d::__Array, ConnectObjectList)
    NORV_RETAINED(cocos2d::__Array, ConnectObjectDispPriorityList)
    NORV_PROPERTY(cocos2d::Vec2, ParentFollowPosOffset, {})
    NORV_PROPERTY(int, ParentFollowConnectId, -1)

public:
    BasePlayer* getBasePlayer() const { return mBasePlayer; } // lives with the player
    void setBasePlayer(BasePlayer* player) { mBasePlayer = player; }
    ObjectMovement* getObjectMovement() const { return mObjectMovement.get(); }
    ObjectVisible* getObjectVisible() const { return mObjectVisible.get(); }
    ObjectCollision* getObjectCollision() const { return mObjectCollision.get(); }         // hit and attack areas
    ObjectCollision* getObjectWallCollision() const { return mObjectWallCollision.get(); } // wall areas

protected:
    cocos2d::RefPtr<ObjectMovement> mObjectMovement;
    cocos2d::RefPtr<ObjectVisible> mObjectVisible;
    cocos2d::RefPtr<ObjectCollision> mObjectCollision;
    cocos2d::RefPtr<ObjectCollision> mObjectWallCollision;

private:
    SceneLayer* mSceneLayer = nullptr;
    BasePlayer* mBasePlayer = nullptr;
    float mSceneHeight = 0;
    int mMoveDirection = -1;
    int mPrevMoveDirection = -1;
    int mDispDirection = 0;
    int mPrevDispDirection = -1;
    bool mFacesLeft = false;
    int mInputDirectionId = -1;
    int mPrevInputDirectionId = -1;
    mutable cocos2d::Vec2 mScenePosition;
    cocos2d::Vec2 mOwnScale{1, 1}; // of an object without player
    float mOwnRotation = 0;
    mutable cocos2d::Size mContentSizeCache;
    bool mJumping = false;
    bool mFalling = false;
    bool mPrevFalling = false;
    bool mBuriedInWall = false;
    bool mTimedBuriedInWall = false;
    int mTimedBuriedCounter = 0;
    int mTimedBuriedLimit = 0;
    bool mExternalValueXy = false;
    bool mVisibleFlag = true;
    int mForceVisibleState = -1;
    std::function<void()> mUpdateOneshot;
};

} // namespace norv
