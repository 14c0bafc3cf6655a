#include "save/MotionState.h"

#include "data/ObjectActionData.h"
#include "data/ObjectData.h"
#include "Lib/action/ObjectAction.h"
#include "Lib/object/Object.h"
#include "Lib/scene/Scene.h"
#include "Lib/scene/SceneGravity.h"
#include "Lib/values/PhysicsScale.h"
#include "manager/GameManager.h"
#include "save/SaveTable.h"

using namespace cocos2d;

namespace norv {

namespace {

struct Momentum {
    Vec2 move, fall;
    bool jumps, falls;
};

// From the velocity of the last frame; a move by others is no momentum of its own.
Momentum guessMomentum(const Object* object) {
    const ObjectAction* action = object->getCurrentObjectAction();
    if (!action) return {};
    // Movements count in steps of 1/60 s, of which a frame may have two; a body takes a share of each.
    const float steps = std::max(GameManager::getInstance()->getFrameProgressScale(), 1.0f);
    const bool hasBody = object->isPhysicsDriven() && !object->isFollowingConnectedPhysics();
    const float share = hasBody ? unitsPerMeter / 60 * steps : 1;
    const Vec2 velocity = Vec2(static_cast<float>(object->getLiveVariable(data::liveVelocityX)),
                               -static_cast<float>(object->getLiveVariable(data::liveVelocityY))) /
                          (steps * share);
    const Vec2 direction = object->getObjectMovement()->getDirectionDirect();
    const bool feelsGravity =
        object->getObjectData()->getGravity() != 0 && !action->getObjectActionData()->getIgnoreGravity();
    const Vec2 down = feelsGravity ? object->getScene()->getGravity()->getDown() : Vec2();
    const float speedDown = velocity.dot(down);
    const Vec2 move = velocity - down * speedDown;
    return {{direction.x == 0 ? 0 : move.x, direction.y == 0 ? 0 : move.y},
            down * speedDown,
            action->getObjectActionData()->getJumpable() && speedDown<0, speedDown> 0};
}

template<class T>
std::optional<T> unlessGuessed(const T& value, const T& guess) {
    return value == guess ? std::nullopt : std::optional<T>(value);
}

// Places are rounded to 1/10000, and velocities are found from them.
std::optional<Vec2> unlessGuessed(Vec2 value, Vec2 guess) {
    return value.distance(guess) < 0.0002f ? std::nullopt : std::optional<Vec2>(value);
}

// Null for one that its present action has begun, or a script.
std::optional<SavedTemplateMove> saveTemplateMove(const Object* object) {
    const ObjectTemplateMove* move = object->getObjectTemplateMove();
    if (!move || !move->isMoving()) return {};
    const int actionId = object->getActionId(move->getObjCommand());
    if (actionId < 0 || actionId == object->getCurrentObjectAction()->getId()) return {};
    return SavedTemplateMove{actionId, static_cast<int>(move->getObjCommand()->getId()), move->getState(),
                             move->getProgress()};
}

void restoreTemplateMove(Object* object, const SavedTemplateMove& saved) {
    const auto& [actionId, commandId, state, progress] = saved;
    data::ObjectCommandData* command = object->getCommandData(actionId, commandId);
    if (!command || command->getCommandType() != data::ObjectCommandData::TemplateMove) return;
    if (state < ObjectTemplateMove::starting || state > ObjectTemplateMove::ending) return;
    auto* move = static_cast<data::ObjectCommandTemplateMoveData*>(command);
    object->startTemplateMove(move);
    object->getObjectTemplateMove()->restore(move, static_cast<ObjectTemplateMove::EnumState>(state), progress);
}

} // namespace

SavedMotion saveMotion(const Object* object) {
    ObjectMovement* movement = object->getObjectMovement();
    const Momentum guess = guessMomentum(object);
    SavedMotion saved;
    saved.move = unlessGuessed(movement->getMoveVelocity(), guess.move);
    saved.fall = unlessGuessed(movement->getVertVelocity(), guess.fall);
    saved.jumps = unlessGuessed(object->getJumping(), guess.jumps);
    saved.falls = unlessGuessed(object->getFalling(), guess.falls);
    if (movement->getWallSlip().current != 0) {
        saved.slip = movement->getSlipVelocity();
        saved.fastestSlip = movement->getSlipVelocityMax();
    }
    saved.standsOnSlope = object->getFloorSlope();
    saved.isAtTop = object->getJumpTop();
    saved.leavesFloor = movement->getJumpStartFloor();
    if (object->getJumpActionFlag()) saved.jumpSeconds = movement->getJumpDuration();
    if (!movement->getMoveVelocityList().empty()) saved.pushes = movement->getMoveVelocityList();
    if (movement->isInputDirectionForceFlag()) saved.forcedInput = movement->getInputDirection();
    if (object->getJumping()) saved.jumpDirection = movement->getFixedJumpDirectionId();
    if (movement->isForced()) saved.forceMove = movement->getForceMove()->getProgress();
    saved.templateMove = saveTemplateMove(object);
    const bool outlivesItsAction =
        saved.forceMove || saved.templateMove || movement->getDirectionForceKeep() || object->isBullet();
    if (outlivesItsAction && movement->getDirectionForceFlag()) saved.forcedWay = movement->getForcedWay();
    return saved;
}

void restoreMotion(Object* object, const SavedMotion& saved) {
    ObjectMovement* movement = object->getObjectMovement();
    const Momentum guess = guessMomentum(object);
    movement->setMoveVelocity(saved.move.value_or(guess.move));
    movement->setVertVelocity(saved.fall.value_or(guess.fall));
    movement->setSlipVelocity(saved.slip);
    movement->setSlipVelocityMax(saved.fastestSlip);
    object->setJumping(saved.jumps.value_or(guess.jumps));
    object->setFalling(saved.falls.value_or(guess.falls));
    object->setFloor(!object->getJumping() && !object->getFalling());
    object->setFloorSlope(saved.standsOnSlope);
    if (saved.standsOnSlope) object->setSlopeBit(getFloorSide(movement->getGravity()));
    object->setJumpTop(saved.isAtTop);
    movement->setJumpStartFloor(saved.leavesFloor);
    object->setJumpActionFlag(saved.jumpSeconds.has_value()); // or it would jump off once more, in the air
    movement->setJumpDuration(saved.jumpSeconds.value_or(0));
    movement->getMoveVelocityList() = saved.pushes.value_or(std::vector<ObjectMovement::MoveElement>());
    movement->setFixedJumpDirectionId(saved.jumpDirection);
    for (auto* speed : {&movement->getMoveSpeed(), &movement->getUpDownMoveSpeed(), &movement->getTurnSpeed()}) {
        speed->setSeconds(0); // it has got to the action's speed
        speed->update(0);
    }
}

void restoreMoves(Object* object, const SavedMotion& saved) {
    ObjectMovement* movement = object->getObjectMovement();
    if (saved.forcedInput) movement->setInputDirectionForce(*saved.forcedInput);
    if (saved.templateMove) restoreTemplateMove(object, *saved.templateMove);
    if (saved.forcedWay) movement->setForcedWay(*saved.forcedWay);
    const bool isForced = saved.forceMove && saved.forceMove->mKind >= ForceMoveProgress::byItself &&
                          saved.forceMove->mKind <= ForceMoveProgress::byPush;
    if (isForced) movement->getForceMove()->setProgress(*saved.forceMove);
}

} // namespace norv
