#include "save/ObjectRestoration.h"
#include "Lib/display/GuiManager.h"

#include "base/Numbers.h"
#include "data/ObjectActionData.h"
#include "data/ObjectCommands_show.h"
#include "data/ObjectData.h"
#include "data/ObjectSettings.h"
#include "data/PlayData.h"
#include "data/ProjectData.h"
#include "data/SceneData.h"
#include "data/ScenePartData.h"
#include "Lib/action/ObjectAction.h"
#include "Lib/animation/Player.h"
#include "Lib/bullet/Bullet.h"
#include "Lib/effects/Shader.h"
#include "Lib/object/ConnectObject.h"
#include "Lib/object/Object.h"
#include "Lib/object/ObjectMovement.h"
#include "Lib/object/ObjectTemplateMove.h"
#include "Lib/scene/Camera.h"
#include "Lib/scene/Scene.h"
#include "Lib/scene/SceneGravity.h"
#include "Lib/scene/SceneLayer.h"
#include "Lib/scene/VariableTimers.h"
#include "Lib/values/PhysicsScale.h"
#include "Lib/walls/ObjectCollision.h"
#include "manager/GameManager.h"
#include "save/SaveTable.h"

#include <algorithm>
#include <unordered_set>

using namespace cocos2d;

namespace norv {

namespace {

constexpr int playerGroup = 0;

data::ObjectData* definitionOf(const SavedObject& saved) {
    return GameManager::getInstance()->getProjectData()->getObjectData(static_cast<int>(saved.objectId));
}

// Null for others, and for those whose way of being fired the project no longer has: they fly on as plain objects.
Object* createBullet(SceneLayer* layer, const SavedObject& saved) {
    if (!saved.flight) return nullptr;
    const data::ProjectData* project = GameManager::getInstance()->getProjectData();
    const data::ObjectData* shooter = project->getObjectData(static_cast<int>(saved.flight->shooterObjectId));
    data::ObjectFireBulletSettingData* setting =
        shooter ? shooter->getFireBulletSettingData(saved.flight->settingId) : nullptr;
    if (!setting) return nullptr;
    return Bullet::createFlying(layer, static_cast<int>(saved.objectId), saved.actionId, saved.position, saved.scale,
                                saved.directionNo, setting, *saved.flight);
}

void restoreTemplateMove(Object* object, const SavedMotion& saved) {
    if (object->getObjectTemplateMove()) object->getObjectTemplateMove()->end(true);
    if (!saved.templateMove) return;
    const auto& [actionId, commandId, state, progress] = *saved.templateMove;
    data::ObjectCommandData* command = object->getCommandData(actionId, commandId);
    if (!command || command->getCommandType() != data::ObjectCommandData::TemplateMove) return;
    auto* move = static_cast<data::ObjectCommandTemplateMoveData*>(command);
    object->startTemplateMove(move);
    const bool isKnown = state >= ObjectTemplateMove::starting && state <= ObjectTemplateMove::ending;
    if (isKnown) {
        object->getObjectTemplateMove()->goOn(move, static_cast<ObjectTemplateMove::EnumState>(state), progress);
    }
}

bool isKnown(const data::ObjectReappearData* record) {
    return GameManager::getInstance()->getProjectData()->getObjectData(record->getObjectId());
}

bool isOfMenu(const SavedObject& saved) { return saved.currentSceneId == Scene::menuSceneId; }

// The one that a player plays now.
bool isCharacter(int player, unsigned int objectId) {
    if (player < 1 || player > 4) return false;
    const data::PlayVariableData* character =
        GameManager::getInstance()->getPlayData()->getCommonVariableData(data::ProjectVariableCharacter1 + player - 1);
    return character->getIntValue() == static_cast<int>(objectId);
}

int getPlayerId(const SavedObject& saved) {
    for (const auto& variable : saved.playData.variables) {
        if (variable.id == data::ObjectVariablePlayerId) return truncateToInt(variable.value);
    }
    return 0;
}

void restoreShaders(Player* player, const SavedObject& saved) {
    player->removeAllShader();
    if (!saved.shaders) return;
    for (const SavedObjectShader& entry : *saved.shaders) {
        Shader* shader = player->setShader(entry.kind, *entry.value.found);
        if (!shader || !entry.color || entry.kind != Shader::ColorRgba) continue;
        shader->setShaderRgbaColor(entry.color->get());
    }
}

// The record of the scene in which it was placed; null for created objects. A player's object obeys the keys by its
// start point, also in scenes that it has entered by a portal and where it is no placed one.
data::ScenePartObjectData* placementOf(const SavedObject& saved) {
    const auto partsOf = [](int sceneId) -> const __Dictionary* {
        const data::SceneData* scene = GameManager::getInstance()->getProjectData()->getSceneData(sceneId);
        return scene ? scene->getScenePartObjectList() : nullptr;
    };
    if (saved.scenePartsId > 0) {
        const __Dictionary* parts = partsOf(saved.sceneId);
        return parts
                   ? static_cast<data::ScenePartObjectData*>(parts->objectForKey(static_cast<int>(saved.scenePartsId)))
                   : nullptr;
    }
    if (!isCharacter(getPlayerId(saved), saved.objectId)) return nullptr;
    for (const int sceneId : {saved.sceneId, saved.currentSceneId}) {
        for (auto* part : walk<data::ScenePartObjectData>(partsOf(sceneId))) {
            if (part->isStartPointObject()) return part;
        }
    }
    return nullptr;
}

} // namespace

ObjectRestoration::ObjectRestoration(Scene* scene, const SavedGame& save, int loadBits)
    : mScene(scene), mSave(save), mWithObjects(loadBits & GameManager::loadObjects && !save.objects.empty()),
      mWithPlayers(loadBits & GameManager::loadScene && !save.players.empty()) {}

void ObjectRestoration::restore() {
    if (!mWithObjects && !mWithPlayers) return;
    listEntries();
    if (mWithObjects) keepPlaced();
    removeOthers();
    for (Entry& entry : mEntries) {
        if (!entry.isConnected) create(entry);
    }
    // Somebody connected may have others connected to itself.
    for (bool goesOn = true; std::exchange(goesOn, false);) {
        for (Entry& entry : mEntries) goesOn |= entry.isConnected && !entry.object && createConnected(entry);
    }
    for (Entry& entry : mEntries) {
        if (!entry.object) create(entry); // whoever it was connected to is gone
    }
    for (const Entry& entry : mEntries) {
        if (Object* object = entry.object.get()) restoreRelations(object, *entry.saved);
    }
    for (const Entry& entry : mEntries) restoreProgram(entry);
    if (mWithObjects) restoreTimers();
    if (mWithObjects) restoreVanished();
    restoreCounts();
}

// --- who is to be there ---

bool ObjectRestoration::isPlayer(const SavedObject& saved) const {
    const data::ObjectData* definition = definitionOf(saved);
    return definition && definition->getGroup() == playerGroup && !isOfMenu(saved);
}

// The players stand in both lists, and the one of all objects tells their place among the others.
void ObjectRestoration::listEntries() {
    std::vector<const SavedObject*> players;
    for (const auto& [name, saved] : mSave.players) {
        const data::ObjectData* definition = definitionOf(saved);
        if (mWithPlayers && definition && !definition->getTestplayOnly()) players.push_back(&saved);
    }
    std::unordered_set<int> connected;
    for (const SavedObject& saved : mSave.objects) {
        if (!mWithObjects) break;
        for (const SavedConnection& connection : saved.connections) connected.insert(connection.instanceId);
    }
    for (const SavedObject& saved : mSave.objects) {
        const auto player = std::find_if(players.begin(), players.end(), [&saved](const SavedObject* other) {
            return other->instanceId == saved.instanceId;
        });
        if (player != players.end() && isPlayer(saved)) {
            mEntries.push_back({*player, {}, connected.contains(saved.instanceId)});
            players.erase(player);
        } else if (mWithObjects && !(mWithPlayers && isPlayer(saved)) && definitionOf(saved)) {
            mEntries.push_back({&saved, {}, connected.contains(saved.instanceId)});
        }
    }
    for (const SavedObject* player : players) mEntries.push_back({player, {}, false});
}

bool ObjectRestoration::isReplaced(const Object* object) const {
    const bool isPlayer =
        object->getObjectData()->getGroup() == playerGroup && object->getSceneLayer()->getType() == SceneLayer::scene;
    return isPlayer ? mWithPlayers || mWithObjects : mWithObjects;
}

// Objects that the save knows on the same layer, first those with the same instance id. Players are always new: they
// may have come from elsewhere.
void ObjectRestoration::keepPlaced() {
    std::unordered_set<const Object*> taken;
    const auto keep = [&](Entry& entry, bool withSameId) {
        const SavedObject& saved = *entry.saved;
        const SceneLayer* layer = getLayer(saved);
        if (entry.object || entry.isConnected || saved.flight || (mWithPlayers && isPlayer(saved)) || !layer ||
            !layer->getSceneData() || layer->getSceneData()->getId() != saved.currentSceneId) {
            return;
        }
        for (Object* object : walk<Object>(layer->getCreateObjectList())) {
            const unsigned int partId = object->getScenePartsId();
            if (object->getObjectData()->getId() != saved.objectId || object->isConnectObject() ||
                (partId != 0 && partId != saved.scenePartsId) ||
                (withSameId && object->getInstanceId() != saved.instanceId) || !taken.insert(object).second) {
                continue;
            }
            entry.object = object;
            return;
        }
    };
    for (const bool withSameId : {true, false}) {
        for (Entry& entry : mEntries) keep(entry, withSameId);
    }
}

// At once, and without a record that would bring them back.
void ObjectRestoration::removeOthers() {
    std::unordered_set<const Object*> kept;
    for (const Entry& entry : mEntries) kept.insert(entry.object.get());
    mScene->forEachObject(Scene::allLayers, [&](Object* object) {
        if (!kept.contains(object) && isReplaced(object)) object->removeSelf(false, true, 0);
    });
}

// --- one object ---

// A menu that was open then opens again. What stood on a layer that the scene no longer has comes to the front.
SceneLayer* ObjectRestoration::getLayer(const SavedObject& saved) const {
    if (!isOfMenu(saved)) {
        SceneLayer* layer = mScene->getSceneLayer(saved.layerId);
        return layer ? layer : mScene->getSceneLayerFront();
    }
    if (SceneLayer* layer = mScene->getMenuLayer(saved.layerId)) return layer;
    const data::SceneData* menu = GameManager::getInstance()->getProjectData()->getSceneData(Scene::menuSceneId);
    return menu && menu->getLayer(saved.layerId) ? mScene->showMenuLayer(saved.layerId) : nullptr;
}

void ObjectRestoration::create(Entry& entry) {
    const SavedObject& saved = *entry.saved;
    if (Object* kept = entry.object.get()) return setState(kept, saved);
    SceneLayer* layer = getLayer(saved);
    if (!layer) return;
    takeOffWaitingLists(layer, saved);
    data::ScenePartObjectData* placement = placementOf(saved);
    Object* object = createBullet(layer, saved);
    if (!object) {
        object = Object::createScenePartObjectData(
            layer, static_cast<int>(saved.objectId), saved.actionId, saved.position, saved.scale,
            placement ? static_cast<float>(placement->getRotation()) : 0, saved.directionNo, saved.courseId,
            saved.coursePointId, saved.takeOverAnimMotionId, placement);
    }
    if (!object) return;
    entry.object = object;
    object->getPlayObjectData()->load(saved.playData); // which has its instance id
    layer->addNewObject(object);
    object->setScenePartsId(saved.scenePartsId);
    object->setSceneIdOfFirstCreated(saved.sceneId);
    setState(object, saved);
}

// False while nobody who is there names it as connected.
bool ObjectRestoration::createConnected(Entry& entry) {
    const SavedObject& saved = *entry.saved;
    for (const Entry& other : mEntries) {
        Object* base = other.object.get();
        if (!base) continue;
        for (const SavedConnection& connection : other.saved->connections) {
            if (connection.instanceId != saved.instanceId) continue;
            ConnectObject* object = ConnectObject::create2(base, static_cast<int>(connection.settingId), saved.position,
                                                           saved.scale, saved.actionId, saved.directionNo);
            if (!object) continue;
            base->getConnectObjectList()->addObject(object);
            entry.object = object;
            setState(object, saved);
            return true;
        }
    }
    return false;
}

// It is there: nothing may bring it a second time. An object that has changed into another one keeps the instance id of
// its placement, but not the placement.
void ObjectRestoration::takeOffWaitingLists(SceneLayer* layer, const SavedObject& saved) const {
    const unsigned int partId =
        saved.scenePartsId > 0
            ? saved.scenePartsId
            : static_cast<unsigned int>(saved.instanceId - (isOfMenu(saved) ? Scene::menuSceneId : 0));
    const auto remove = [](__Array* list, auto isSame) {
        for (int i = list->count() - 1; i >= 0; --i) {
            if (isSame(list->getObjectAtIndex(i))) list->removeObjectAtIndex(i);
        }
    };
    remove(layer->getUncreateObjectList(), [partId](const Ref* part) {
        return static_cast<const data::ScenePartObjectData*>(part)->getId() == partId;
    });
    const GameManager* game = GameManager::getInstance();
    for (__Array* list : {game->getNotReappearObjectList(), game->getCommandReappearObjectList()}) {
        remove(list, [&saved, partId](const Ref* element) {
            const auto* record = static_cast<const data::ObjectReappearData*>(element);
            return record->getSceneId() == saved.currentSceneId && record->getScenePartsId() == partId;
        });
    }
}

// A run, a jump or a fall goes on.
void ObjectRestoration::setMotion(Object* object, const SavedMotion& saved) const {
    ObjectMovement* movement = object->getObjectMovement();
    movement->setMoveVelocity(saved.move);
    movement->setVertVelocity(saved.fall);
    movement->setSlipVelocity(saved.slip);
    movement->setSlipVelocityMax(saved.fastestSlip);
    object->setFloor(saved.stands);
    object->setFloorTile(saved.standsOnTile);
    object->setFloorObject(saved.standsOnObject);
    object->setFloorSlope(saved.standsOnSlope);
    if (saved.standsOnSlope) object->setSlopeBit(getFloorSide(movement->getGravity()));
    object->setJumping(saved.jumps);
    object->setJumpTop(saved.isAtTop);
    object->setFalling(saved.falls);
    movement->setJumpStartFloor(saved.leavesFloor);
    object->setJumpActionFlag(saved.jumpSeconds.has_value()); // or it would jump off once more, in the air
    movement->setJumpDuration(saved.jumpSeconds.value_or(0));
    movement->getMoveVelocityList() = saved.pushes.value_or(std::vector<ObjectMovement::MoveElement>());
    movement->setInputDirection(saved.input);
    if (saved.forcedInput) movement->setInputDirectionForce(*saved.forcedInput);
    object->setInputDirectionId(saved.inputDirection);
    movement->setFixedJumpDirectionId(saved.jumpDirection);
    restoreTemplateMove(object, saved);
    movement->setForcedWay(saved.forcedWay.value_or(ObjectMovement::ForcedWay()));
    const bool isForced = saved.forceMove && saved.forceMove->mKind >= ForceMoveProgress::byItself &&
                          saved.forceMove->mKind <= ForceMoveProgress::byPush;
    if (isForced) movement->getForceMove()->setProgress(*saved.forceMove);
    const std::pair<ObjectMovement::TimerFloat*, const std::optional<SavedSpeed>*> speeds[] = {
        {&movement->getMoveSpeed(), &saved.moveSpeed},
        {&movement->getUpDownMoveSpeed(), &saved.upDownMoveSpeed},
        {&movement->getTurnSpeed(), &saved.turnSpeed}};
    for (const auto& [speed, way] : speeds) {
        if (*way) {
            speed->goOn((*way)->from, (*way)->to, (*way)->elapsed, (*way)->seconds);
        } else {
            speed->goOn(speed->getTarget(), speed->getTarget(), 0, 0); // it has got to the action's speed
        }
    }
}

// Old saves tell the velocity of the last frame only; a move by others is no momentum of its own.
void ObjectRestoration::guessMotion(Object* object) const {
    const ObjectAction* action = object->getCurrentObjectAction();
    if (!action) return;
    ObjectMovement* movement = object->getObjectMovement();
    // Movements count in steps of 1/60 s, of which a frame may have two; a body takes a share of each.
    const float steps = std::max(GameManager::getInstance()->getFrameProgressScale(), 1.0f);
    const bool hasBody = object->isPhysicsDriven() && !object->isFollowingConnectedPhysics();
    const float share = hasBody ? unitsPerMeter / 60 * steps : 1;
    const Vec2 velocity = Vec2(static_cast<float>(object->getLiveVariable(data::liveVelocityX)),
                               -static_cast<float>(object->getLiveVariable(data::liveVelocityY))) /
                          (steps * share);
    const Vec2 direction = movement->getDirection();
    const bool falls = object->getObjectData()->getGravity() != 0 && !action->getObjectActionData()->getIgnoreGravity();
    const Vec2 down = falls ? mScene->getGravity()->getDown() : Vec2();
    const Vec2 fall = down * velocity.dot(down);
    const Vec2 move = velocity - fall;
    movement->setMoveVelocity({direction.x == 0 ? 0 : move.x, direction.y == 0 ? 0 : move.y});
    movement->setVertVelocity(fall);
    for (auto* speed : {&movement->getMoveSpeed(), &movement->getUpDownMoveSpeed(), &movement->getTurnSpeed()}) {
        speed->setSeconds(0); // it has got to the action's speed
        speed->update(0);
    }
    if (!object->getJumpActionFlag()) return;
    object->setJumpAction(false); // or it would jump off once more, in the air
    object->setJumping(true);
}

void ObjectRestoration::setState(Object* object, const SavedObject& saved) const {
    data::PlayObjectData* record = object->getPlayObjectData();
    record->load(saved.playData);
    object->setPlayObjectData(record); // the object notes anew what it says of parents and switches
    object->setUpdateOneshot(true);    // its connected objects are restored by themselves
    if (saved.course) {
        CourseMoveLoadData* progress = CourseMoveLoadData::create();
        static_cast<CourseProgress&>(*progress) = *saved.course;
        object->setCourseMoveLoadData(progress);
    }

    Vec2 place = saved.position;
    if (object->isFixedInCamera()) {
        object->setObjectPosInCamera(saved.position);
        place = object->toEngine(object->getViewCenter() + saved.position);
    }
    object->setScale(saved.scale);
    object->setPosition(place.x, place.y);

    if (saved.takeOverAnimMotionId >= 0) object->setCurrentAnimMotionId(saved.takeOverAnimMotionId);
    const int actionId = saved.actionId >= 0 ? saved.actionId : object->getObjectData()->getInitialActionId();
    if (object->getCurrentObjectAction()) object->playAction(actionId, saved.directionNo, -1);
    if (saved.way) object->getObjectMovement()->setDirectionDirect(*saved.way);
    object->setPrevObjectActionId(saved.prevActionId.value_or(saved.actionId));
    object->setTakeOverAnimMotionId(saved.takeOverAnimMotionId);
    if (ObjectAction* action = object->getCurrentObjectAction()) {
        action->setPreActionID(object->getPrevObjectActionId());
        action->setDisableChangingFileSaveSwitchNextExecOtherAction(true); // or who has just saved would do it again
    }
    object->getObjectMovement()->feelGravity();
    if (saved.motion) {
        setMotion(object, *saved.motion);
    } else {
        if (object->getObjectTemplateMove()) object->getObjectTemplateMove()->end(false);
        guessMotion(object);
    }
    if (saved.flight && object->isBullet()) static_cast<Bullet*>(object)->setFlight(*saved.flight);
    object->setPosition(place.x, place.y); // the action has looked for walls
    object->setOldPosition(place);
    object->setOldPosition2(place);
    object->setPremoveObjectPosition(place);
    object->putPhysicsBody();
    object->setIsPortalWarped(saved.arrivalPortalId.has_value()); // or the portal would take him back at once
    object->setWarpedTransitionPortalId(saved.arrivalPortalId.value_or(-1));
    object->getObjectCollision()->initWallHitInfoGroup();
    object->getObjectCollision()->lateUpdateWallHitInfoGroup();
    object->obeySwitches();
    if (object->getPlayer()) restoreShaders(object->getPlayer(), saved);
    if (saved.middleFrames)
        object->getMiddleFrameStock().restore(saved.middleFrames->index, saved.middleFrames->frames);
    if (isCharacter(object->getPlayerId(), object->getObjectData()->getId())) mScene->notePlayer(object);
}

// --- relations ---

Object* ObjectRestoration::find(int instanceId) const {
    for (const Entry& entry : mEntries) {
        if (entry.saved->instanceId == instanceId && entry.object) return entry.object.get();
    }
    return GameManager::getInstance()->getTargetObjectByInstanceId(instanceId);
}

void ObjectRestoration::restoreRelations(Object* object, const SavedObject& saved) const {
    if (saved.flight && object->isBullet()) {
        const auto findSaved = [this](int id) { return id >= 0 ? find(id) : nullptr; };
        static_cast<Bullet*>(object)->setRelations(findSaved(saved.flight->shooterId),
                                                   findSaved(saved.flight->targetId));
    }
    for (const SavedChild& entry : saved.children) {
        Object* child = find(entry.instanceId);
        if (!child || child == object) continue;
        child->getPlayObjectData()->setParentObjectInstanceId(object->getInstanceId());
        object->addChildObject(child, entry.offset, entry.connectId);
    }
    for (const SavedPriority& entry : saved.priorities) {
        if (Object* other = find(entry.instanceId)) object->addConnectObjectDispPriority(other, entry.lowerPriority);
    }
    restoreWindows(object, saved);
}

// Or a coin would be paid again with every load, and a lift that turns after some time would go too far.
void ObjectRestoration::restoreProgram(const Entry& entry) const {
    Object* object = entry.object.get();
    const RefPtr<ObjectAction> action = object ? object->getCurrentObjectAction() : nullptr;
    if (!action || !entry.saved->program) return;
    action->setDisableChangingFileSaveSwitchNextExecOtherAction(false); // it has been changed
    action->goOn(entry.saved->program->pending, entry.saved->program->wait300);
    action->setDuration(entry.saved->program->seconds);
}

// An object that is back in the action that has opened a window opens it again by itself.
void ObjectRestoration::restoreWindows(Object* object, const SavedObject& saved) const {
    const auto restore = [&](const std::vector<SavedWindow>& windows, int commandType, auto open) {
        for (const SavedWindow& window : windows) {
            const ObjectAction* action = object->getCurrentObjectAction();
            if (action && action->getId() == window.actionId) continue;
            data::ObjectCommandData* command = object->getCommandData(window.actionId, window.commandId);
            if (!command || command->getCommandType() != commandType) continue;
            open(object, window.lockedId >= 0 ? find(window.lockedId) : nullptr, command);
        }
    };
    GuiManager* gui = GuiManager::getInstance();
    if (saved.messages) {
        restore(*saved.messages, data::ObjectCommandData::MessageShow, [gui](Object* owner, Object* at, auto* command) {
            gui->addActionCommandMessageGui(owner, at, static_cast<data::ObjectCommandMessageShowData*>(command));
        });
    }
    if (saved.scrollMessages) {
        restore(*saved.scrollMessages, data::ObjectCommandData::ScrollMessageShow,
                [gui](Object* owner, Object* at, auto* command) {
                    gui->addActionCommandScrollMessageGui(
                        owner, at, static_cast<data::ObjectCommandScrollMessageShowData*>(command));
                });
    }
}

// They go on from where their variables are.
void ObjectRestoration::restoreTimers() const {
    if (!mSave.timers) return;
    while (!mScene->getVariableTimers().getTimers().empty()) {
        mScene->endVariableTimer(mScene->getVariableTimers().getTimers().back().variable);
    }
    for (const SavedTimer& timer : *mSave.timers) {
        Object* owner = timer.ownerId >= 0 ? find(timer.ownerId) : nullptr;
        if (timer.ownerId >= 0 && !owner) continue;
        data::PlayVariableData* variable =
            owner ? owner->getPlayObjectData()->getVariableData(timer.variableId)
                  : GameManager::getInstance()->getPlayData()->getCommonVariableData(timer.variableId);
        if (!variable) continue;
        const double value = variable->getValue();
        mScene->startVariableTimer(variable, timer.countsUp, timer.limit, owner);
        variable->setValue(value);
    }
}

// --- those that aren't there, and the numbers of all ---

void ObjectRestoration::restoreVanished() const {
    mScene->getCamera()->updateAtOnce(0); // to the players, or somebody would appear where it has been
    for (SceneLayer* layer : walk<SceneLayer>(mScene->getSceneLayerList())) {
        layer->getDeleteObjectList()->removeAllObjects();
        if (mSave.waitingParts) {
            layer->setWaiting(*mSave.waitingParts);
        } else {
            layer->forgetAppeared();
        }
    }
    for (const auto& record : mSave.reappearing) {
        const SceneLayer* layer = mScene->getSceneLayer(record->getSceneLayerId());
        if (layer && isKnown(record)) layer->getDeleteObjectList()->addObject(record.get());
    }
    GameManager* game = GameManager::getInstance();
    if (mSave.goneForGood) setRecords(game->getNotReappearObjectList(), *mSave.goneForGood);
    if (mSave.restorable) setRecords(game->getCommandReappearObjectList(), *mSave.restorable);
}

// Whoever is back leaves all lists, so those of one placed object have to be the same record in each.
void ObjectRestoration::setRecords(__Array* list, const Records& saved) const {
    list->removeAllObjects();
    for (const auto& record : saved) {
        const auto isSame = [&record](const auto& other) {
            return record->getScenePartsId() > 0 && other->getScenePartsId() == record->getScenePartsId() &&
                   other->getSceneId() == record->getSceneId();
        };
        const auto known = std::find_if(mSave.reappearing.begin(), mSave.reappearing.end(), isSame);
        if (isKnown(record)) list->addObject(known == mSave.reappearing.end() ? record.get() : known->get());
    }
}

// New objects get ids that no restored one has.
void ObjectRestoration::restoreCounts() const {
    int highest[] = {mScene->getSceneInstanceIdCounter(), mScene->getMenuInstanceIdCounter()};
    for (const Entry& entry : mEntries) {
        const bool isMenu = isOfMenu(*entry.saved);
        const int end = Scene::menuSceneId * (isMenu ? 2 : 1); // a damaged save may name any number
        if (entry.saved->instanceId < end) highest[isMenu] = std::max(highest[isMenu], entry.saved->instanceId);
    }
    mScene->setSceneInstanceIdCounter(highest[0]);
    mScene->setMenuInstanceIdCounter(highest[1]);
    // How many instances a definition has, and which one is the single one, is known again when all are there.
    if (mWithObjects && mScene->getSceneData()->getId() == mSave.scene.sceneId) {
        GameManager::getInstance()->getPlayData()->load(mSave.playData, false, false, true);
    }
}

} // namespace norv
