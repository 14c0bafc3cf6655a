#include "manager/save/Restoration.h"

#include "data/ObjectData.h"
#include "data/PlayData.h"
#include "data/ProjectData.h"
#include "data/SceneData.h"
#include "Lib/effects/ScreenEffectTarget.h"
#include "Lib/object/Object.h"
#include "Lib/scene/Camera.h"
#include "Lib/scene/Scene.h"
#include "Lib/scene/SceneBackground.h"
#include "Lib/scene/SceneGravity.h"
#include "Lib/scene/SceneLayer.h"
#include "Lib/scene/SceneTopMost.h"
#include "manager/GameManager.h"
#include "manager/save/ObjectRestoration.h"
#include "manager/save/SaveTable.h"
#include "render/Camera.h"

using namespace cocos2d;

namespace norv {

namespace {

template<class SetShader>
void restoreShaders(const SavedShaders& saved, SetShader setShader) {
    for (const SavedShader& entry : saved) {
        Shader* shader = setShader(static_cast<Shader::ShaderKind>(entry.kind), entry.value, entry.seconds);
        if (!shader || shader->getValue()->getIgnored() == entry.ignored) continue;
        shader->getValue()->setIgnored(entry.ignored);
        shader->updateIntensity();
    }
}

void restoreEffects(const Scene* scene, const SavedScene& saved) {
    const auto on = [](ScreenEffectTarget* target) {
        return [target](Shader::ShaderKind kind, float value, float seconds) {
            return target->setShader(kind, value, seconds);
        };
    };
    SceneTopMost* topMost = scene->getSceneTopMost();
    restoreShaders(saved.background, on(scene->getSceneBackground()));
    restoreShaders(saved.topMost, on(topMost));
    restoreShaders(saved.topMostWithMenu, [topMost](Shader::ShaderKind kind, float value, float seconds) {
        return topMost->setWithMenuShader(kind, value, seconds);
    });
    for (SceneLayer* layer : walk<SceneLayer>(scene->getSceneLayerList())) {
        const std::string name = "layer" + std::to_string(layer->getLayerId());
        for (const auto& [key, shaders] : saved.layers) {
            if (key == name) restoreShaders(shaders, on(layer));
        }
    }
}

void restoreCamera(const Camera* camera, const SavedScene& saved) {
    const auto turn = [](TimerFloat* timer, float degrees) {
        timer->setValue(degrees, 0);
        timer->update(0);
    };
    turn(camera->getCameraRotationZ(), saved.rotation);
    turn(camera->getCameraRotationY(), saved.flipY);
    turn(camera->getCameraRotationX(), saved.flipX);
    camera->getCamera()->setAnchorPoint(saved.cameraAnchor);
}

void restoreScene(const Scene* scene, const SavedScene& saved) {
    GameManager::getInstance()->getLoadedBgm() = saved.bgm; // plays when the scene is seen
    // Gravity that nobody has changed acts on the scene's objects alone, not on the bodies of the physics world.
    if (saved.gravity != scene->getGravity()->getGravity()) scene->getGravity()->setGravity(saved.gravity);
    scene->getGravity()->setDuration300(saved.gravityDuration300);
    restoreCamera(scene->getCamera(), saved);
    restoreEffects(scene, saved);
}

void restoreTakeoverStates(const SavedGame& save) {
    GameManager* game = GameManager::getInstance();
    __Array* states = game->getSceneEndTakeoverStatesObjectList();
    states->removeAllObjects();
    for (const auto& state : save.takeoverStates) {
        data::ObjectData* definition = game->getProjectData()->getObjectData(state->getObjectId());
        if (!definition) continue; // the project no longer has it
        state->getPlayObjectData()->setup(definition);
        state->getPlayObjectData()->setObjectId(definition->getId());
        states->addObject(state.get());
    }
}

} // namespace

void restoreGame(const SavedGame& save, int loadBits) {
    GameManager* game = GameManager::getInstance();
    Scene* scene = game->getCurrentScene();
    if (!scene) return;
    scene->getCamera()->update(0);
    if (loadBits & GameManager::loadScene) restoreScene(scene, save.scene);
    if (loadBits & GameManager::loadObjects) restoreTakeoverStates(save);
    ObjectRestoration(scene, save, loadBits).restore();
    scene->forEachObject(Scene::allLayers, [](Object* object) { object->getPlayObjectData()->adjustData(); });
}

} // namespace norv
