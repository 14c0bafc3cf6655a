#include "data/ObjectCommands.h"
#include "data/TimelineInfoData.h"
#include "debug/DebugSwitches.h"
#include "Lib/action/ObjectAction.h"
#include "Lib/display/PrimitiveManager.h"
#include "Lib/geometry/Direction.h"
#include "Lib/geometry/PolygonShape.h"
#include "Lib/geometry/Vertex4.h"
#include "Lib/object/Object.h"
#include "Lib/object/ObjectForceMove.h"
#include "Lib/object/ObjectMovement.h"
#include "Lib/object/ObjectVisible.h"
#include "Lib/scene/Camera.h"
#include "Lib/scene/Scene.h"
#include "Lib/scene/SceneLayer.h"
#include "Lib/values/Ticks.h"

#include <algorithm>
#include <cmath>

// The command that moves objects to a place.

using namespace cocos2d;

namespace norv {

using Command = data::ObjectCommandObjectMoveData;

// --- destinations, in engine coordinates ---

namespace {

Vec2 findPlaceAt(const Object* target, const Object* reference, const Command* command) {
    Vec2 place = reference->getCenterPosition();
    Vertex4 point;
    if (command->getMoveType() == Command::ToObjectPosition) {
        place = reference->getPosition();
    } else if (command->getMoveType() == Command::ToObjectConnectionPoint && command->getConnectId() >= 0 &&
               reference->getTimeline(data::TimelineInfoData::Connection, command->getConnectId(), point)) {
        place = reference->toEngine(point[0]);
    }
    const Vec2 adjust(static_cast<float>(command->getCenterAdjustX()), static_cast<float>(command->getCenterAdjustY()));
    return target->toEngine(place + adjust +
                            Object::getSceneLayerScrollDiff(target->getSceneLayer(), reference->getSceneLayer()));
}

// Menus have places of their own, to which no object of the scene can go.
bool haveSamePlaces(const Object* a, const Object* b) {
    return a->getSceneLayer()->getType() == b->getSceneLayer()->getType();
}

Vec2 findPlace(const Object* target, const Object* reference, const Command* command) {
    const Vec2 start = target->toEngine(target->getPosition());
    const Vec2 point(static_cast<float>(command->getPosX()), static_cast<float>(command->getPosY()));
    switch (command->getMoveType()) {
    case Command::ByAngle:
        return start + getVectorFromDegree(command->getAngle()) * static_cast<float>(command->getMoveDistance());
    case Command::ToPosition:
        return command->getMoveInDisplayCoordinates() ? target->getScene()->getCamera()->getPlaceOfScreenPoint(point)
                                                      : target->toEngine(point);
    case Command::ToObjectCentre:
    case Command::ToObjectPosition:
    case Command::ToObjectConnectionPoint:
        return reference && haveSamePlaces(target, reference) ? findPlaceAt(target, reference, command) : start;
    }
    return start;
}

// Whether the goal goes along with the view. An object that is fixed there would lose sight of its goal otherwise.
bool staysOnScreen(const Object* target, const Object* reference, const Command* command) {
    const bool isScreenPoint = command->getMoveInDisplayCoordinates();
    if (!target->isFixedInCamera()) return isScreenPoint && command->getFollowCameraMoving();
    return reference ? reference->isFixedInCamera() : isScreenPoint;
}

// Returns the duration in seconds.
float startMove(Object* target, const Object* reference, Vec2 place, Vec2 direction, const Command* command) {
    constexpr int frame300 = 5;
    ObjectMovement* movement = target->getObjectMovement();
    ObjectForceMove* move = movement->getForceMove();
    const Vec2 start = target->toEngine(target->getPosition());
    float seconds = 0;
    if (command->getUseObjectParameter()) {
        movement->startForceMoveParam(start, place, static_cast<float>(command->getChangeMoveSpeed()),
                                      command->getFinalGridMagnet(), command->getMoveType() != Command::ByAngle,
                                      direction);
        seconds = move->getDuration();
    } else {
        const int duration300 = std::max(command->getMoveDuration300(), 1); // or the speed would be infinite
        seconds = toSeconds(duration300);
        movement->startForceMoveTime(start, place, start.distance(place) / seconds / 60, command->getFinalGridMagnet());
        move->setHasJumped(duration300 <= frame300);
    }
    if (staysOnScreen(target, reference, command)) {
        move->followCamera({static_cast<float>(command->getPosX()), static_cast<float>(command->getPosY())});
    }
    return std::isfinite(seconds) ? seconds : 0; // or an object might stay hidden and paused for ever
}

void showMove(const Object* target, Vec2 place, float seconds) {
    constexpr Color4F blue(0, 0, 1, 1);
    PrimitiveManager* shapes = PrimitiveManager::getInstance();
    seconds = std::min(seconds, 2.0f);
    shapes->show(target->getSceneLayer(), PolygonShape::createCircle(place, 5, 32), blue, 0.5f, seconds);
    shapes->showLine(target->getSceneLayer(), target->toEngine(target->getPosition()), place, blue, seconds);
}

} // namespace

void ObjectAction::execActionObjectMove(Command* command) {
    const bool goesToObject = command->getMoveType() >= Command::ToObjectCentre;
    ObjectWalk references, targets;
    if (goesToObject) {
        const int objectId = command->getCenterObjectId(), qualifierId = command->getCenterQualifierId();
        if (objectId == noObject) return;
        const bool isOne = objectId == ownerItself || qualifierId != Command::AllInstances; // else targets stay
        if (isOne) addOwnerOrInstances(objectId, qualifierId, references);
    }
    const Object* reference = references.size() > 0 ? references.at(0) : nullptr;
    addMoveTargets(command, targets);
    for (Object* target : targets) {
        target->finishMove();
        const Vec2 place = findPlace(target, reference, command);
        const Vec2 way = command->getMoveType() == Command::ByAngle
                             ? getVectorFromDegree(command->getAngle())
                             : (place - target->toEngine(target->getPosition())).getNormalized();
        const Vec2 direction = target->directionCorrection(way);
        const float seconds = startMove(target, reference, place, direction, command);
        if (debugSwitches.showDebugPrimitive) showMove(target, place, seconds);
        const ObjectAction* action = target->getCurrentObjectAction();
        if (command->getFitDispDirToMoveDir() && action) {
            target->playAction(action->getId(), getDirectionFromDegree(getDegreeFromVector(direction)), -1);
        }
        if (!command->getDispWhileMoving()) target->getObjectVisible()->start(false, seconds);
        if (command->getStopActionWhileMoving()) target->pauseAction(seconds);
        if (command->getStopAnimWhileMoving()) target->pauseAnimation(seconds);
    }
}

} // namespace norv
