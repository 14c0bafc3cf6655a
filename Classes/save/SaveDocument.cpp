#include "save/SaveDocument.h"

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
#include "Lib/display/ActionCommandMessageTextUi.h"
#include "Lib/display/ActionCommandScrollMessageTextUi.h"
#include "Lib/display/GuiManager.h"
#include "Lib/effects/RenderTextureCtrl.h"
#include "Lib/object/ConnectObject.h"
#include "Lib/object/Object.h"
#include "Lib/object/ObjectCourseMove.h"
#include "Lib/object/ObjectMovement.h"
#include "Lib/scene/Camera.h"
#include "Lib/scene/Scene.h"
#include "Lib/scene/SceneBackground.h"
#include "Lib/scene/SceneGravity.h"
#include "Lib/scene/SceneLayer.h"
#include "Lib/scene/SceneTopMost.h"
#include "Lib/scene/VariableTimers.h"
#include "manager/GameManager.h"
#include "render/Camera.h"
#include "save/MotionState.h"
#include "save/SaveTable.h"
#include "script/ScriptPlugins.h"

using namespace cocos2d;

namespace norv {

namespace {

using Allocator = rapidjson::Document::AllocatorType;

std::optional<SavedColor> saveColor(const Shader* shader) {
    if (shader->getKind() != Shader::ColorRgba) return {};
    const Color4B color = shader->getShaderRgbaColor();
    return SavedColor{color.r, color.g, color.b, color.a};
}

// --- the scene ---

SavedShaders saveShaders(const RenderTextureCtrl* chain) {
    SavedShaders saved;
    for (const Shader* shader : walk<Shader>(chain ? chain->getShaderList() : nullptr)) {
        const ShaderValue* value = shader->getValue();
        const float strength = value->getIgnored() ? 0 : value->getNextValue(); // where a fade under way will end
        saved.push_back({shader->getKind(), strength, value->getSeconds(), value->getIgnored(), saveColor(shader)});
    }
    return saved;
}

SavedScene saveScene(const Scene* scene) {
    const Camera* camera = scene->getCamera();
    const SceneTopMost* topMost = scene->getSceneTopMost();
    SavedScene saved;
    saved.sceneId = scene->getSceneData()->getId();
    saved.background = saveShaders(scene->getSceneBackground()->getRenderTexture());
    saved.topMost = saveShaders(topMost->getRenderTexture());
    saved.topMostWithMenu = saveShaders(topMost->getWithMenuRenderTexture());
    for (const SceneLayer* layer : walk<SceneLayer>(scene->getSceneLayerList())) {
        const RenderTextureCtrl* chain = layer->getRenderTexture();
        if (chain) saved.layers.emplace_back("layer" + std::to_string(layer->getLayerId()), saveShaders(chain));
    }
    saved.cameraAnchor = camera->getCamera()->getAnchorPoint();
    saved.rotation = camera->getCameraRotationZ()->getValue();
    saved.flipY = camera->getCameraRotationY()->getValue();
    saved.flipX = camera->getCameraRotationX()->getValue();
    saved.gravity = scene->getGravity()->getGravity();
    saved.gravityDuration300 = scene->getGravity()->getDuration300();
    saved.bgm = GameManager::getInstance()->getPlayingBgm();
    saved.viewScale = camera->getCommandScale()->getNextValue();
    saved.ownWay = camera->getOwnWay();
    return saved;
}

// --- an object ---

std::vector<SavedObjectShader> saveObjectShaders(const RenderTextureCtrl* chain, Allocator& allocator) {
    std::vector<SavedObjectShader> saved;
    for (const Shader* shader : walk<Shader>(chain->getShaderList())) {
        SavedObjectShader& entry = saved.emplace_back();
        entry.kind = shader->getKind();
        entry.ignored = shader->getValue()->getIgnored();
        entry.value.written.SetObject();
        shader->getValue()->getJsonData(entry.value.written, allocator);
        entry.color = saveColor(shader);
    }
    return saved;
}

template<class Window>
std::vector<SavedWindow> saveWindows(const Object* owner, const __Array* windows) {
    std::vector<SavedWindow> saved;
    for (const Window* window : walk<Window>(windows)) {
        const Object* locked = window->getLockObject();
        saved.push_back({owner->getActionId(window->getData()), static_cast<int>(window->getData()->getId()),
                         owner->getInstanceId(), locked ? locked->getInstanceId() : -1});
    }
    return saved;
}

void saveRelations(const Object* object, SavedObject& saved) {
    for (const ConnectObject* connected : walk<ConnectObject>(object->getConnectObjectList())) {
        saved.connections.push_back({connected->getInstanceId(), connected->getObjectConnectSettingData()->getId()});
    }
    using Priority = Object::ConnectObjectDispPriority;
    for (const Priority* entry : walk<Priority>(object->getConnectObjectDispPriorityList())) {
        const Object* other = entry->getObject();
        if (other) saved.priorities.push_back({other->getInstanceId(), entry->getLowerPriority()});
    }
    for (const Object* child : walk<Object>(object->getChildrenObjectList())) {
        saved.children.push_back(
            {child->getInstanceId(), child->getParentFollowPosOffset(), child->getParentFollowConnectId(), {}});
        const data::ObjectCommandData* command = child->getCreationCommand();
        if (command && object->getActionId(command) == saved.actionId) {
            saved.children.back().commandId = static_cast<int>(command->getId());
        }
    }
}

// The shooter may have left, or turned into somebody else.
unsigned int findOwner(const data::ObjectFireBulletSettingData* setting) {
    const auto holds = [setting](const data::ObjectData* definition) {
        return definition->getFireBulletSettingData(static_cast<int>(setting->getId())) == setting;
    };
    for (const data::ObjectData* definition :
         walk<data::ObjectData>(GameManager::getInstance()->getProjectData()->getObjectArray())) {
        if (holds(definition)) return definition->getId();
    }
    return 0;
}

BulletFlight saveFlight(const Bullet* bullet) {
    BulletFlight flight = bullet->getFlight();
    flight.shooterObjectId = findOwner(bullet->getObjectFireBulletSettingData());
    return flight;
}

SavedObject saveObject(Object* object, Allocator& allocator) {
    const ObjectAction* action = object->getCurrentObjectAction();
    const data::ObjectReappearData* created = object->getObjectReappearData();
    SavedObject saved;
    saved.objectId = object->getObjectData()->getId();
    saved.instanceId = object->getInstanceId();
    saved.layerId = object->getLayerId();
    saved.position = object->isFixedInCamera() ? object->getObjectPosInCamera() : object->getPosition();
    saved.scale = {object->getScaleX(), object->getScaleY()};
    saved.sceneId = object->getSceneIdOfFirstCreated();
    saved.currentSceneId = object->getSceneLayer()->getSceneData()->getId();
    saved.scenePartsId = object->getScenePartsId();
    const data::ScenePartObjectData* placement = object->getScenePartObjectData();
    if (placement && !SceneLayer::isPlacedPart(object)) saved.originPartId = placement->getId();
    saved.actionId = action ? action->getId() : -1;
    saved.prevActionId = object->getPrevObjectActionId();
    saved.directionNo = object->getMoveDirection();
    saved.way = object->getObjectMovement()->getDirectionDirect();
    saved.courseId = created->getInitialCourseId();
    saved.coursePointId = created->getInitialCoursePointId();
    saved.takeOverAnimMotionId = object->getTakeOverAnimMotionId();
    saved.playData = object->getPlayObjectData()->save();
    const RenderTextureCtrl* chain = object->getPlayer() ? object->getPlayer()->getRenderTexture() : nullptr;
    if (chain) saved.shaders = saveObjectShaders(chain, allocator);
    saveRelations(object, saved);
    if (const ObjectCourseMove* course = object->getObjectCourseMove()) saved.course = *course;
    if (object->getIsPortalWarped()) saved.arrivalPortalId = object->getWarpedTransitionPortalId();

    GuiManager* gui = GuiManager::getInstance();
    __Array* windows = __Array::create();
    if (gui->getActionCommandMessageGui(object, windows)) {
        saved.messages = saveWindows<ActionCommandMessageTextUi>(object, windows);
    }
    if (gui->getActionCommandScrollMessageGui(object, windows)) {
        saved.scrollMessages = saveWindows<ActionCommandScrollMessageTextUi>(object, windows);
    }
    const MiddleFrameStock& frames = object->getMiddleFrameStock();
    saved.middleFrames = {frames.getIndex(), {frames.getFrame(0), frames.getFrame(1)}};
    saved.motion = saveMotion(object);
    saved.changes = LastingChanges::of(object);
    if (object->isBullet()) saved.flight = saveFlight(static_cast<const Bullet*>(object));
    return saved;
}

std::vector<RefPtr<data::ObjectReappearData>> listRecords(const __Array* records) {
    std::vector<RefPtr<data::ObjectReappearData>> list;
    for (auto* record : walk<data::ObjectReappearData>(records)) list.emplace_back(record);
    return list;
}

} // namespace

rapidjson::Document createSaveDocument() {
    const GameManager* game = GameManager::getInstance();
    const Scene* scene = game->getCurrentScene();
    rapidjson::Document document;
    Allocator& allocator = document.GetAllocator();
    SavedGame saved;
    saved.scene = saveScene(scene);
    for (Object* object : walk<Object>(scene->getObjectAllObjGroup(0, false, Scene::sceneLayers))) {
        saved.players.emplace_back("instance" + std::to_string(object->getInstanceId()), saveObject(object, allocator));
    }
    for (const __Dictionary* layers : {scene->getSceneLayerList(), scene->getMenuLayerList()}) {
        for (const SceneLayer* layer : walk<SceneLayer>(layers)) {
            for (Object* object : walk<Object>(layer->getCreateObjectList())) {
                saved.objects.push_back(saveObject(object, allocator));
            }
        }
    }
    for (auto* state : walk<ObjectTakeoverStatesData>(game->getSceneEndTakeoverStatesObjectList())) {
        saved.takeoverStates.emplace_back(state);
    }
    for (const SceneLayer* layer : walk<SceneLayer>(scene->getSceneLayerList())) {
        for (auto* record : walk<data::ObjectReappearData>(layer->getDeleteObjectList())) {
            saved.reappearing.emplace_back(record);
        }
    }
    for (const SceneLayer* layer : walk<SceneLayer>(scene->getSceneLayerList())) {
        const std::vector<unsigned int> gone = layer->getAppearedAndGone();
        saved.appearedParts.insert(saved.appearedParts.end(), gone.begin(), gone.end());
    }
    for (const VariableTimers::Timer& timer : scene->getVariableTimers().getTimers()) {
        saved.timers.push_back({timer.owner ? timer.owner->getInstanceId() : -1,
                                static_cast<int>(timer.variable->getId()), timer.countsUp, timer.limit});
    }
    saved.goneForGood = listRecords(game->getNotReappearObjectList());
    saved.restorable = listRecords(game->getCommandReappearObjectList());
    saved.pluginInternals = getScriptPluginInternals();
    saved.playData = game->getPlayData()->save();
    rapidjson::Value root = data::SaveWriter(allocator).write(saved);
    root.Swap(document);
    return document;
}

} // namespace norv
