#include "Lib/object/Object.h"

#include "data/AnimationData.h"
#include "data/Mistakes.h"
#include "data/ObjectData.h"
#include "data/ObjectReappearData.h"
#include "data/PlayData.h"
#include "data/ProjectData.h"
#include "data/RunningGame.h"
#include "data/SceneData.h"
#include "data/ScenePartData.h"
#include "Lib/action/ObjectAction.h"
#include "Lib/animation/AnimationMotion.h"
#include "Lib/animation/BasePlayer.h"
#include "Lib/animation/Player.h"
#include "Lib/geometry/Direction.h"
#include "Lib/geometry/FollowPath.h"
#include "Lib/object/MiddleFrameStock.h"
#include "Lib/object/ObjectAfterImage.h"
#include "Lib/object/ObjectCourseMove.h"
#include "Lib/object/ObjectDamaged.h"
#include "Lib/object/ObjectEffect.h"
#include "Lib/object/ObjectMovement.h"
#include "Lib/object/ObjectSceneLoop.h"
#include "Lib/object/ObjectTemplateMove.h"
#include "Lib/object/ObjectVisible.h"
#include "Lib/object/PhysicsState.h"
#include "Lib/object/SeeThrough.h"
#include "Lib/scene/Scene.h"
#include "Lib/scene/SceneLayer.h"
#include "Lib/tiles/LimitTile.h"
#include "Lib/values/EventTimer.h"
#include "Lib/walls/ObjectCollision.h"
#include "physics/PhysicsBody.h"

using namespace cocos2d;

namespace norv {

int Object::_objectCount = 0;
Object::Create Object::create = Object::_create;
Object::CreatePlaced Object::createWithSceneDataAndScenePartObjectData =
    Object::_createWithSceneDataAndScenePartObjectData;

// --- the creators ---

Object* Object::_create(SceneLayer* layer, int objectId, int initialActionId, Vec2 position, Vec2 scale, float rotation,
                        int moveDirectionId, int courseScenePartId, int courseStartPointId, int initialMotionId) {
    return createScenePartObjectData(layer, objectId, initialActionId, position, scale, rotation, moveDirectionId,
                                     courseScenePartId, courseStartPointId, initialMotionId, nullptr);
}

Object* Object::createScenePartObjectData(SceneLayer* layer, int objectId, int initialActionId, Vec2 position,
                                          Vec2 scale, float rotation, int moveDirectionId, int courseScenePartId,
                                          int courseStartPointId, int initialMotionId,
                                          data::ScenePartObjectData* placement) {
    auto* object = new Object;
    object->setScenePartObjectData(placement);
    return autoreleaseIf(object->init(layer, objectId, initialActionId, position, scale, rotation, moveDirectionId,
                                      courseScenePartId, courseStartPointId, initialMotionId),
                         object);
}

Object* Object::_createWithSceneDataAndScenePartObjectData(SceneLayer* layer, data::ScenePartObjectData* placement,
                                                           int objectId) {
    auto* object = new Object;
    return autoreleaseIf(object->initWithSceneDataAndScenePartObjectData(layer, placement, objectId), object);
}

Object* Object::createReappearData(SceneLayer* layer, data::ObjectReappearData* reappear) {
    const __Dictionary* placements = layer->getSceneData()->getScenePartObjectList();
    Ref* placement = placements ? placements->objectForKey(static_cast<int>(reappear->getScenePartsId())) : nullptr;
    Object* object = createScenePartObjectData(layer, reappear->getObjectId(), reappear->getInitialActionId(),
                                               reappear->getInitialPosition(), reappear->getInitialScale(),
                                               reappear->getInitialRotation(), reappear->getInitialMoveDirectionId(),
                                               reappear->getInitialCourseId(), reappear->getInitialCoursePointId(), -1,
                                               static_cast<data::ScenePartObjectData*>(placement));
    if (object) object->mSceneIdOfFirstCreated = reappear->getSceneId();
    return object;
}

// --- beginning ---

Object::Object() {
    ++_objectCount;
    setCascadeOpacityEnabled(true); // it fades with its layer
}

bool Object::initWithSceneDataAndScenePartObjectData(SceneLayer* layer, data::ScenePartObjectData* placement,
                                                     int objectId) {
    mScenePartObjectData = placement;
    const Vec2 position(static_cast<float>(placement->getX()), static_cast<float>(placement->getY()));
    const Vec2 scale(static_cast<float>(placement->getScalingX() * 0.01),
                     static_cast<float>(placement->getScalingY() * 0.01));
    if (!init(layer, objectId < 1 ? placement->getObjectId() : objectId, placement->getInitialActionId(), position,
              scale, static_cast<float>(placement->getRotation()), -1, placement->getCourseScenePartId(),
              placement->getCourseStartPointId(), -1)) {
        return false;
    }
    const int sceneId = layer->getSceneData()->getId();
    const int placementId = static_cast<int>(placement->getId());
    mSceneIdOfFirstCreated = sceneId;
    mPlayObjectData->setInstanceId(sceneId == Scene::menuSceneId ? placementId + Scene::menuSceneId : placementId);
    mObjectReappearData->setScenePartsId(placement->getId());
    return true;
}

bool Object::init(SceneLayer* layer, int objectId, int initialActionId, Vec2 position, Vec2 scale, float rotation,
                  int moveDirectionId, int courseScenePartId, int courseStartPointId, int initialMotionId) {
    const data::ProjectData* project = data::project();
    data::ObjectData* definition = project->getObjectData(objectId);
    if (!definition || !Node::init()) return false;
    mSceneLayer = layer;
    mLayerId = layer->getLayerId();
    setSceneData(layer->getSceneData());
    mObjectData = definition;
    mPushedbackByObject = definition->getPushedbackByObject();
    initPlayRecord();

    if (courseScenePartId >= 0) {
        startCourseMove(courseScenePartId, courseStartPointId);
        if (getObjectCourseMove()) position = toEngine(getObjectCourseMove()->getStartPointPos());
    }
    initObjectActionList(definition);
    createParts();
    const int facing = initDirections(moveDirectionId);

    mInitialActionId = initialActionId;
    mInitialMoveDirection = moveDirectionId;
    if (initialActionId < 0 && definition->getInitialActionId() >= 0) {
        initialActionId = definition->getInitialActionId();
    }
    mCurrentObjectAction = getObjectAction(initialActionId);
    mPrevObjectActionId = initialActionId;
    initAnimation(initialMotionId, position, scale, rotation);
    mBeforeMove = mBeforeWalls = getPosition();
    mAtFrameStart = mScenePosition;
    keepCreation(initialActionId, position, scale, rotation, moveDirectionId, courseScenePartId, courseStartPointId);

    initMovement(moveDirectionId);
    // A lift may set out before the object's first frame.
    mObjectMovement->setCanMoveLift(mObjectMovement->gravity(1.0f / 60).y < 0);
    if (facing >= 1 && mDispDirection <= 0) setDispDirection(facing);
    noteWallAreas();
    setLocalZOrder(-1 - mLayerId * 1000 - static_cast<int>(layer->getObjectId()));
    setUpdateOneshot(false);
    setupPhysicsBody(true);
    setUpArroundCharacterView();
    initLimitTiles();
    initVariables();
    mMiddleFrameStock->init(this);
    return true;
}

void Object::startCourseMove(int coursePartId, int startPointId) {
    ownRare().courseMove = ObjectCourseMove::create(this, coursePartId, startPointId, getScene());
}

void Object::initPlayRecord() {
    setPlayObjectData(data::PlayObjectData::create(mObjectData));
    mPlayObjectData->setInitControllerId(mObjectData->getOperatable() ? -2 : -1);
    mPlayObjectData->setObjectId(mObjectData->getId());
    if (!mObjectData->getPhysicsSettingFlag()) mPlayObjectData->lockPhysicsSwitches();
}

void Object::createParts() {
    mChildrenObjectList = __Array::create();
    mConnectObjectList = __Array::create();
    mConnectObjectDispPriorityList = __Array::create();
    mObjectCollision = ObjectCollision::create(this);
    mObjectWallCollision = ObjectCollision::create(this);
    mObjectMovement = ObjectMovement::create(this);
    mObjectVisible = ObjectVisible::create(Node::isVisible(), this);
    if (mObjectData->getAfterimageCount() > 0) ownRare().afterImage = ObjectAfterImage::create(this);
    mMiddleFrameStock = std::make_unique<MiddleFrameStock>();
    mFollowPath = FollowPath::create(mObjectData);

    if (mObjectData->getEffectSettingFlag()) {
        __Array* effects = ownRare().effectList = __Array::create();
        for (auto* setting : walk<data::ObjectEffectSettingData>(mObjectData->getEffectSettingList())) {
            effects->addObject(ObjectEffect::create(setting));
        }
    }
    if (mObjectData->getDamagedSettingFlag()) {
        __Array* damaged = ownRare().damagedList = __Array::create();
        for (auto* setting : walk<data::ObjectDamagedSettingData>(mObjectData->getDamagedSettingList())) {
            damaged->addObject(ObjectDamaged::create(this, setting));
        }
    }
}

// Returns the direction in which the object faces, 0 for none. The placement's direction wins over the definition's.
// The caller's direction wins over both, but only for the movement.
int Object::initDirections(int moveDirectionId) {
    int facing = 0;
    const auto face = [&](const auto* record) {
        if (!record || !record->getInitialDisplayDirectionFlag()) return;
        facing = getDirectionFromDegree(record->getInitialDisplayDirection());
        mMoveDirection = mPrevMoveDirection = facing;
    };
    face(mObjectData.get());
    face(mScenePartObjectData.get());
    if (moveDirectionId >= 1) mMoveDirection = mPrevMoveDirection = moveDirectionId;
    return facing;
}

void Object::initAnimation(int initialMotionId, Vec2 position, Vec2 scale, float rotation) {
    data::AnimationData* animation = data::project()->getAnimationData(mObjectData->getAnimationId());
    int directionId = -1;
    bool plays = false;
    if (animation && mCurrentObjectAction) {
        data::ObjectActionData* action = mCurrentObjectAction->getObjectActionData();
        mCurrentObjectAction->setPreActionID(mPrevObjectActionId);
        mCurrentAnimMotionId = initialMotionId < 0 ? action->getAnimMotionId() : initialMotionId;
        plays = animation->getMotionData(mCurrentAnimMotionId) != nullptr;
        if (!plays && initialMotionId < 0)
            data::Mistakes::tellMissingMotion(mObjectData.get(), action, mCurrentAnimMotionId);
        if (plays) {
            directionId = getAnimDirectionId(mObjectData, action, mCurrentAnimMotionId);
            if (mMoveDirection < 0) {
                setDispDirection(calcDispDirection(animation->getDirectionData(mCurrentAnimMotionId, directionId)));
            }
            createPlayer(animation);
        }
    }
    setPosition(position);
    setScale(scale);
    setRotation(rotation);
    if (plays) mPlayer->play(mCurrentAnimMotionId, directionId, false, false);
}

void Object::keepCreation(int actionId, Vec2 position, Vec2 scale, float rotation, int moveDirectionId, int courseId,
                          int coursePointId) {
    mObjectReappearData = data::ObjectReappearData::create();
    mObjectReappearData->setObjectId(static_cast<int>(mObjectData->getId()));
    mObjectReappearData->setSceneId(mSceneData->getId());
    mObjectReappearData->setSceneLayerId(mLayerId);
    mObjectReappearData->setInitialActionId(actionId);
    mObjectReappearData->setInitialPosition(position);
    mObjectReappearData->setInitialScale(scale);
    mObjectReappearData->setInitialRotation(rotation);
    mObjectReappearData->setInitialMoveDirectionId(moveDirectionId);
    mObjectReappearData->setInitialCourseId(courseId);
    mObjectReappearData->setInitialCoursePointId(coursePointId);
}

void Object::initMovement(int moveDirectionId) {
    int direction = moveDirectionId;
    if (mObjectData->getMoveType() != data::ObjectData::MoveNormal) { // tanks and cars always head somewhere
        if (!mObjectData->isGroupPlayer()) {
            direction = -1;
        } else if (direction < 0) {
            direction = mDispDirection;
        }
    }
    mObjectMovement->setDirection(getVectorFromDirection(direction));
    if (isAutoGeneration()) mPlayer->setCenterRotation(getDegreeFromVector(mObjectMovement->getDirection()));
    if (mCurrentObjectAction) {
        const data::ObjectActionData* action = mCurrentObjectAction->getObjectActionData();
        mObjectMovement->getMoveSpeed().set(static_cast<float>(action->getMoveSpeed()), 0);
        mObjectMovement->getUpDownMoveSpeed().set(static_cast<float>(action->getUpDownMoveSpeed()), 0);
        mObjectMovement->getTurnSpeed().set(static_cast<float>(action->getTurnSpeed()), 0);
        if (action->getJumpable()) setJumpAction(true);
    }
    if (mObjectData->getFixedInCamera() && mSceneLayer->getType() == SceneLayer::menu) {
        mObjectMovement->setIgnoredGravity(true);
        mObjectMovement->setIgnoredJump(true);
    }
}

void Object::initLimitTiles() {
    if (!mObjectData->getMoveRestrictionSettingFlag()) return;
    const data::ProjectData* project = data::project();
    const Size tile(static_cast<float>(project->getTileWidth()), static_cast<float>(project->getTileHeight()));
    auto limits = LimitTileSetList::create();
    for (const auto* setting :
         walk<data::ObjectMoveRestrictionSettingData>(mObjectData->getMoveRestrictionSettingList())) {
        limits->add(LimitTileSet::create(mLayerId, setting, tile, mSceneData, this));
    }
    ownRare().limits = std::move(limits);
}

// The first values of the variables that follow the object.
void Object::initVariables() {
    const Vec2 shown = getDispPosition();
    writeLive(data::liveX, shown.x);
    writeLive(data::liveY, shown.y);
    writeLiveScale();
    updateDisplayDirectionVariable();
}

// Lets an object that was made elsewhere join the scene.
void Object::initialize(Scene* scene, SceneLayer* layer) {
    const int objectId = static_cast<int>(mObjectData->getId());
    const bool inMenu = scene->getSceneData()->getId() == Scene::menuSceneId;
    layer->addCollisionDetaction(this);
    mId = layer->publishObjectId();
    mPlayObjectData->setInstanceId(mScenePartObjectData ? static_cast<int>(mScenePartObjectData->getId())
                                                        : scene->getObjectInstanceId(objectId, inMenu));
    mPlayObjectData->setInstanceCount(scene->incrementObjectInstanceCount(objectId));
    scene->updateObjectInstanceCount(objectId);
    mLayerId = layer->getLayerId();
    setPhysicsBitMask(mLayerId, scene->getSceneData()->getId());
}

} // namespace norv
