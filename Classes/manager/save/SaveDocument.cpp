#include "manager/save/SaveDocument.h"

#include "data/ObjectReappearData.h"
#include "data/PlayData.h"
#include "data/SceneData.h"
#include "Lib/effects/RenderTextureCtrl.h"
#include "Lib/object/Object.h"
#include "Lib/object/ObjectTakeoverStatesData.h"
#include "Lib/scene/Camera.h"
#include "Lib/scene/Scene.h"
#include "Lib/scene/SceneBackground.h"
#include "Lib/scene/SceneGravity.h"
#include "Lib/scene/SceneLayer.h"
#include "Lib/scene/SceneTopMost.h"
#include "manager/GameManager.h"
#include "manager/Later.h"
#include "manager/save/SaveMembers.h"
#include "render/Camera.h"
#include "render/RenderTexture.h"
#include "script/ScriptPlugins.h"

#include <algorithm>
#include <cmath>

using namespace cocos2d;

namespace norv {

namespace {

using Value = Members::Value;
using Allocator = Members::Allocator;
using BgmInfo = GameManager::BgmInfo;

// --- the scene ---

Value buildShaderList(const RenderTextureCtrl* chain, Allocator& allocator) {
    return buildList<Shader>(chain ? chain->getShaderList() : nullptr, allocator, [&](const Shader* shader) {
        const ShaderValue* value = shader->getValue();
        return Members(allocator)
            .add("kind", static_cast<int>(shader->getKind()))
            .add("value", value->getIgnored() ? 0 : value->getValue())
            .add("seconds", value->getSeconds())
            .add("ignored", value->getIgnored())
            .take();
    });
}

Value buildLayerEffects(const Scene* scene, Allocator& allocator) {
    Members layers(allocator);
    for (const SceneLayer* layer : walk<SceneLayer>(scene->getSceneLayerList())) {
        const RenderTextureCtrl* chain = layer->getRenderTexture();
        if (chain) layers.add("layer" + std::to_string(layer->getLayerId()), buildShaderList(chain, allocator));
    }
    return layers.take();
}

// Volumes are whole percents that went through a fraction. What this left a hair below its number is that number:
// otherwise music would grow quieter with every save that is loaded.
int toPercent(float volume) {
    const float percent = volume * 100;
    const float whole = std::round(percent);
    return static_cast<int>(std::abs(percent - whole) < 0.0001f ? whole : percent);
}

std::vector<BgmInfo> getPlayingBgm(GameManager* game) {
    std::vector<BgmInfo> playing;
    const std::vector<BgmInfo>& stopping = game->getRegisteringStopBgm();
    AudioManager* audio = AudioManager::getInstance();
    for (const __Integer* id : walk<__Integer>(audio->getBgmIdList())) {
        const int bgmId = id->getValue();
        const auto isThisOne = [bgmId](const BgmInfo& bgm) { return bgm.bgmId == bgmId; };
        if (std::any_of(stopping.begin(), stopping.end(), isThisOne)) continue;
        const auto* instances = static_cast<__Dictionary*>(audio->getBgmList()->objectForKey(bgmId));
        for (const AudioManager::AudioInfo* info : walk<AudioManager::AudioInfo>(instances)) {
            playing.push_back(
                {bgmId, info->getLoop(), toPercent(info->getVolume()->getValue()), info->getPan(), info->getPitch()});
        }
    }
    // What is about to play, after a load or in the middle of a scene change.
    for (const auto* list : {&game->getLoadedBgm(), &game->getRegisteringBgm()}) {
        for (const BgmInfo& bgm : *list) {
            if (std::find(playing.begin(), playing.end(), bgm) == playing.end()) playing.push_back(bgm);
        }
    }
    return playing;
}

Value buildBgmList(Allocator& allocator) {
    Value list(rapidjson::kArrayType);
    for (const BgmInfo& bgm : getPlayingBgm(GameManager::getInstance())) {
        list.PushBack(Members(allocator)
                          .add("bgmId", bgm.bgmId)
                          .add("bgmLoop", bgm.loop)
                          .add("bgmVolume", bgm.volume)
                          .add("bgmPan", bgm.pan)
                          .add("bgmPitch", bgm.pitch)
                          .take(),
                      allocator);
    }
    return list;
}

Value buildScene(const Scene* scene, Allocator& allocator) {
    const norv::Camera* camera = scene->getCamera();
    const Vec2 anchor = camera->getCamera()->getAnchorPoint();
    const SceneGravity* gravity = scene->getGravity();
    const SceneTopMost* topMost = scene->getSceneTopMost();
    return Members(allocator)
        .add("sceneId", scene->getSceneData()->getId())
        .add("bgShaderList", buildShaderList(scene->getSceneBackground()->getRenderTexture(), allocator))
        .add("topMostShaderList", buildShaderList(topMost->getRenderTexture(), allocator))
        .add("topMostWithMenuShaderList", buildShaderList(topMost->getWithMenuRenderTexture(), allocator))
        .add("sceneLayerEffectList", buildLayerEffects(scene, allocator))
        .add("camAnchorX", anchor.x)
        .add("camAnchorY", anchor.y)
        .add("rotation", camera->getCameraRotationZ()->getValue())
        .add("flipX", camera->getCameraRotationY()->getValue())
        .add("flipY", camera->getCameraRotationX()->getValue())
        .add("gravityX", gravity->getGravity().x)
        .add("gravityY", gravity->getGravity().y)
        .add("duration300", gravity->getDuration300())
        .add("bgm", buildBgmList(allocator))
        .take();
}

// --- its objects ---

Value buildPlayerList(const Scene* scene, Allocator& allocator) {
    Members players(allocator);
    for (Object* object : walk<Object>(scene->getObjectAllObjGroup(0, false, Scene::sceneLayers))) {
        players.add("instance" + std::to_string(object->getInstanceId()), buildObjectStateJson(object, allocator));
    }
    return players.take();
}

Value buildObjectList(const Scene* scene, Allocator& allocator) {
    Value list(rapidjson::kArrayType);
    for (const __Dictionary* layers : {scene->getSceneLayerList(), scene->getMenuLayerList()}) {
        for (const SceneLayer* layer : walk<SceneLayer>(layers)) {
            for (Object* object : walk<Object>(layer->getCreateObjectList())) {
                list.PushBack(buildObjectStateJson(object, allocator), allocator);
            }
        }
    }
    return list;
}

Value buildTakeoverList(Allocator& allocator) {
    using State = ObjectTakeoverStatesData;
    const __Array* states = GameManager::getInstance()->getSceneEndTakeoverStatesObjectList();
    return buildList<State>(states, allocator, [&](const State* state) {
        return Members(allocator)
            .add("id", state->getObjectId())
            .add("layerId", state->getSceneLayerId())
            .add("px", state->getPosition().x)
            .add("py", state->getPosition().y)
            .add("sx", state->getScale().x)
            .add("sy", state->getScale().y)
            .add("playData", state->getPlayObjectData()->json(allocator))
            .add("sceneId", state->getSceneId())
            .add("scenePartsId", state->getScenePartsId())
            .add("actionNo", state->getActionNo())
            .add("directionNo", state->getDirectionNo())
            .add("dispDirection", state->getDispDirection())
            .add("moveDirection", buildPair(state->getMoveDirection(), allocator))
            .add("takeOverAnimMotionId", state->getTakeOverAnimMotionId())
            .take();
    });
}

Value buildReappearList(const Scene* scene, Allocator& allocator) {
    Value list(rapidjson::kArrayType);
    for (const SceneLayer* layer : walk<SceneLayer>(scene->getSceneLayerList())) {
        for (const auto* record : walk<data::ObjectReappearData>(layer->getDeleteObjectList())) {
            list.PushBack(buildReappearJson(record, allocator), allocator);
        }
    }
    return list;
}

} // namespace

rapidjson::Value buildReappearJson(const data::ObjectReappearData* record, Allocator& allocator) {
    return Members(allocator)
        .add("sceneId", record->getSceneId())
        .add("scenePartsId", record->getScenePartsId())
        .add("sceneLayerId", record->getSceneLayerId())
        .add("objectId", record->getObjectId())
        .add("initialActionId", record->getInitialActionId())
        .add("initialPositionX", record->getInitialPosition().x)
        .add("initialPositionY", record->getInitialPosition().y)
        .add("initialScaleX", record->getInitialScale().x)
        .add("initialScaleY", record->getInitialScale().y)
        .add("initialRotation", record->getInitialRotation())
        .add("initialMoveDirectionId", record->getInitialMoveDirectionId())
        .add("reappearFlag", record->getReappearFlag())
        .add("initialCourseId", record->getInitialCourseId())
        .add("InitialCoursePointId", record->getInitialCoursePointId()) // with a capital letter in every save
        .take();
}

rapidjson::Document createSaveDocument() {
    const GameManager* game = GameManager::getInstance();
    const Scene* scene = game->getCurrentScene();
    rapidjson::Document document;
    Allocator& allocator = document.GetAllocator();
    Value root = Members(allocator)
                     .add("sceneData", buildScene(scene, allocator))
                     .add("playerDataList", buildPlayerList(scene, allocator))
                     .add("initObjDataList", buildObjectList(scene, allocator))
                     .add("initEndTakeoverObjList", buildTakeoverList(allocator))
                     .add("reappearDataList", buildReappearList(scene, allocator))
                     .addText("scriptPluginInternals", getScriptPluginInternals())
                     .add("playData", game->getPlayData()->saveData(allocator))
                     .take();
    root.Swap(document);
    return document;
}

} // namespace norv
