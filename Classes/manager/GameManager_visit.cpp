#include "debug/DebugShapes.h"
#include "debug/DebugSwitches.h"
#include "graph/Layer.h"
#include "Lib/effects/RenderTextureCtrl.h"
#include "Lib/scene/Camera.h"
#include "Lib/scene/Scene.h"
#include "Lib/scene/SceneBackground.h"
#include "Lib/scene/SceneLayer.h"
#include "Lib/scene/SceneTopMost.h"
#include "manager/GameManager.h"
#include "render/Camera.h"
#include "render/RenderTexture.h"
#include "render/Sprite.h"

// These functions draw a scene part by part, instead of the node tree. A part with screen effects is drawn by its chain
// of render textures, and the last picture of the chain is shown in its place.

using namespace cocos2d;
using norv::RenderTextureCtrl;
using norv::SceneLayer;

namespace {

const Mat4& getView(const norv::Scene* scene) { return scene->getCamera()->getCamera()->getViewMatrix(); }

// False when the chain has no effect and therefore no picture. The caller then draws the part itself.
bool visitPicture(Renderer* renderer, RenderTextureCtrl* chain, const Mat4& view) {
    if (!chain || !chain->hasEffect()) return false;
    chain->getLastRenderTexture()->getSprite()->visit(renderer, view, 0);
    return true;
}

void visitMenus(Renderer* renderer, const norv::Scene* scene) {
    const Mat4& menuView = scene->getCamera()->getMenuCamera()->getViewMatrix();
    for (SceneLayer* layer : walk<SceneLayer>(scene->getMenuLayerList())) {
        const bool liesInScene = layer->getLayerId() == norv::Scene::topMostLayerId;
        const Mat4& view = liesInScene ? getView(scene) : menuView;
        layer->visit(renderer, view, 1);
        if (norv::debugSwitches.drawsOverLayers()) norv::visitDebugShapes(renderer, view, layer);
    }
}

} // namespace

void GameManager::visitScene(Renderer* renderer, norv::Scene* scene, RenderTexture* target) {
    target->beginWithClear(0, 0, 0, 0);
    if (!visitPicture(renderer, scene->getSceneTopMost()->getWithMenuRenderTexture(), getView(scene))) {
        visitSceneWithMenu(renderer, scene);
    }
    target->end();
}

void GameManager::visitSceneOnlyMenu(Renderer* renderer, norv::Scene* scene, RenderTexture* target) {
    target->beginWithClear(0, 0, 0, 0);
    visitMenus(renderer, scene);
    target->end();
}

void GameManager::visitSceneWithMenu(Renderer* renderer, norv::Scene* scene) {
    visitSceneWithoutMenu(renderer, scene);
    visitMenus(renderer, scene);
}

void GameManager::visitSceneWithoutMenu(Renderer* renderer, norv::Scene* scene, const LayerDrawn& drawn) {
    if (!visitPicture(renderer, scene->getSceneTopMost()->getRenderTexture(), getView(scene))) {
        visitSceneLayers(renderer, scene, drawn);
    }
    // Nodes that scripts add to the canvas are shown in the scene, too. The canvas itself is only drawn during scene
    // changes, which the loading scene interrupts.
    const GameManager* game = getInstance();
    Layer* canvas = game->getCurrentLayer();
    if (!canvas || scene == game->getLoadingScene()) return;
    canvas->setVisible(true);
    canvas->visit(renderer, getView(scene), 1);
    canvas->setVisible(false);
}

void GameManager::visitSceneLayers(Renderer* renderer, norv::Scene* scene, const LayerDrawn& drawn) {
    const Mat4& view = getView(scene);
    if (!visitPicture(renderer, scene->getSceneBackground()->getRenderTexture(), view)) {
        scene->getSceneBackground()->visit(renderer, view, 1);
    }
    for (SceneLayer* layer : walk<SceneLayer>(scene->getSceneLayerList())) {
        if (!visitPicture(renderer, layer->getRenderTexture(), view)) layer->visit(renderer, view, 1);
        if (norv::debugSwitches.drawsOverLayers()) norv::visitDebugShapes(renderer, view, layer);
        if (drawn) drawn(layer);
    }
    if (norv::debugSwitches.showGridLines) norv::visitGridLines(renderer, view, scene);
    scene->getSceneTopMost()->visitSceneSprites(renderer);
}
