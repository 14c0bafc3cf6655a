#include "base/Director.h"
#include "data/ProjectData.h"
#include "data/RunningGame.h"
#include "data/SceneData.h"
#include "Lib/effects/FilterShaders.h"
#include "Lib/effects/RenderTextureCtrl.h"
#include "Lib/effects/TextureFile.h"
#include "Lib/object/Object.h"
#include "Lib/scene/Camera.h"
#include "Lib/scene/Scene.h"
#include "Lib/scene/SceneBackground.h"
#include "Lib/scene/SceneLayer.h"
#include "Lib/scene/SceneTopMost.h"
#include "manager/GameManager.h"
#include "render/Camera.h"

using namespace cocos2d;

namespace norv {

namespace {

using data::FilterEffect;

constexpr int placedAsSprite = 4; // a placement of images; in the others a shader lays the image over the picture
constexpr int placedRoundOwner = 3;

// Records name a target by the layer's index from 0, or by one of these numbers.
bool isMeant(int layerIndex, int target) {
    switch (layerIndex) {
    case -1:
        return target < Scene::wholeSceneTarget;
    case -2:
        return target == Scene::backgroundTarget;
    case -3:
        return target == Scene::wholeSceneTarget;
    case -4:
        return target == Scene::wholePictureTarget;
    }
    return target - 1 == layerIndex;
}

bool isLayer(int target) { return target != Scene::backgroundTarget && target < Scene::wholeSceneTarget; }

// In a dark layer its lights shine.
Shader::ShaderKind getShaderKind(int target, Shader::ShaderKind kind) {
    return isLayer(target) && kind == Shader::ColorDark ? Shader::ColorDarkLayer : kind;
}

} // namespace

// --- targets ---

ScreenEffectTarget* Scene::getEffectTarget(int target) const {
    if (target == backgroundTarget) return mSceneBackground;
    if (target == wholeSceneTarget || target == wholePictureTarget) return mSceneTopMost;
    return getSceneLayer(target);
}

RenderTextureCtrl* Scene::getEffectChain(int target) const {
    if (target == wholePictureTarget) return mSceneTopMost->getWithMenuRenderTexture();
    const ScreenEffectTarget* node = getEffectTarget(target);
    return node ? node->getRenderTexture() : nullptr;
}

RenderTextureCtrl* Scene::createEffectChain(int target) const {
    if (target == wholePictureTarget) return mSceneTopMost->createObjectCommandWithMenuRenderTexture();
    ScreenEffectTarget* node = getEffectTarget(target);
    return node ? node->createObjectCommandRenderTexture() : nullptr;
}

void Scene::setShader(int target, int kind, float value, float seconds) {
    RenderTextureCtrl* chain = createEffectChain(target);
    if (chain) chain->addShader(static_cast<Shader::ShaderKind>(kind), value, seconds);
}

// --- effects as authors set them ---

void Scene::createFilterEffects(int target) {
    for (const data::SceneFilterEffectData* record :
         walk<data::SceneFilterEffectData>(mSceneData->getSceneFilterEffectList())) {
        if (!record->getDisabled() && isMeant(record->getLayerIndex(), target)) {
            createEffectChain(target);
            setFilterEffect(target, record->getFilterEffect(), 0, nullptr);
        }
    }
}

std::vector<int> Scene::getEffectTargets(int layerIndex) const {
    std::vector<int> targets;
    const auto addIfMeant = [&](int target) {
        if (isMeant(layerIndex, target)) targets.push_back(target);
    };
    addIfMeant(backgroundTarget);
    for (const SceneLayer* layer : walk<SceneLayer>(mSceneLayerList)) addIfMeant(layer->getLayerId());
    addIfMeant(wholeSceneTarget);
    addIfMeant(wholePictureTarget);
    return targets;
}

void Scene::removeFilterEffects(int target, int types, float seconds) {
    RenderTextureCtrl* chain = getEffectChain(target);
    const auto remove = [chain, seconds](int kind) {
        if (chain) chain->removeShader(static_cast<Shader::ShaderKind>(kind), seconds);
    };
    for (const FilterShader& row : filterShaders) {
        if (types & 1 << row.type) remove(getShaderKind(target, row.kind));
    }
    if (types & 1 << FilterEffect::Image) {
        if (ScreenEffectTarget* node = getEffectTarget(target)) node->removeSceneSprite(seconds);
        remove(Shader::Image);
    }
    if (types & 1 << FilterEffect::Fill) remove(Shader::ColorRgba);
}

void Scene::setFilterEffect(int target, const FilterEffect* effect, float seconds, const Object* owner) {
    if (const FilterShader* row = findFilterShader(effect)) {
        setShader(target, getShaderKind(target, row->kind), row->getStrength(effect), seconds);
    }
    if (effect->getEffectType() == FilterEffect::Image) setImageEffect(target, effect, seconds, owner);
    if (effect->getEffectType() != FilterEffect::Fill) return;
    if (RenderTextureCtrl* chain = createEffectChain(target)) {
        chain->addShader(Shader::ColorRgba, 1, seconds)
            ->setShaderRgbaColor({effect->getFillR(), effect->getFillG(), effect->getFillB(), effect->getFillA()});
    }
}

void Scene::setImageEffect(int target, const FilterEffect* effect, float seconds, const Object* owner) {
    const float visible = (100 - static_cast<float>(effect->getImageTransparency())) / 100;
    int placement = effect->getImagePlacement();
    if (placement == placedAsSprite) {
        ScreenEffectTarget* node = getEffectTarget(target);
        if (node) node->createSceneSprite(effect->getImageId(), visible * 255, seconds);
        return;
    }
    Texture2D* texture = getImageTexture(effect->getImageId());
    // An image alone gives a layer no chain: games rely on the image not being seen there.
    RenderTextureCtrl* chain = isLayer(target) ? getEffectChain(target) : createEffectChain(target);
    if (!chain || !texture) return;
    if (placement == placedRoundOwner && !owner) placement = 0; // places the image in the middle
    const Vec2 centre = owner ? owner->toEngine(owner->getCenterPosition()) : Vec2();
    const Size screen = data::project()->getScreenSize();
    chain->addShader(Shader::Image, visible, seconds)
        ->setImage({effect->getImageId(), placement, centre}, texture, screen);
}

// --- the pictures of the targets ---

void Scene::updateSceneRenderTextureList(float dt, bool redrawOnly, int layerId) {
    updateSceneRenderTextureListIgnoreMenu(dt, redrawOnly, layerId);
    RenderTextureCtrl* chain = mSceneTopMost->getWithMenuRenderTexture();
    if (!chain) return;
    if (!redrawOnly) chain->update(dt);
    if (!chain->hasEffect()) return;
    Renderer* renderer = Director::getInstance()->getRenderer();
    chain->render(renderer, mCamera->getCamera()->getViewMatrix(),
                  [=, this] { GameManager::visitSceneWithMenu(renderer, this); });
}

// Each picture holds the pictures made before it.
void Scene::updateSceneRenderTextureListIgnoreMenu(float dt, bool redrawOnly, int layerId) {
    findHiddenCharacters();
    if (!redrawOnly) {
        mSceneBackground->updateEffects(dt);
        for (SceneLayer* layer : walk<SceneLayer>(mSceneLayerList)) layer->updateEffects(dt);
        mSceneTopMost->updateEffects(dt);
    }
    Renderer* renderer = Director::getInstance()->getRenderer();
    const Mat4& view = mCamera->getCamera()->getViewMatrix();
    const auto needsPicture = [](const ScreenEffectTarget* target) {
        return target->getRenderTexture() && target->getRenderTexture()->hasEffect();
    };
    if (needsPicture(mSceneBackground)) {
        mSceneBackground->getRenderTexture()->render(renderer, view,
                                                     [&] { mSceneBackground->visit(renderer, view, 1); });
    }
    for (SceneLayer* layer : walk<SceneLayer>(mSceneLayerList)) {
        const bool isAsked = layerId < 0 || layer->getLayerId() == layerId;
        if (isAsked && needsPicture(layer)) layer->getRenderTexture()->renderLayer(renderer, view, layer);
    }
    if (needsPicture(mSceneTopMost)) {
        mSceneTopMost->getRenderTexture()->render(renderer, view,
                                                  [=, this] { GameManager::visitSceneLayers(renderer, this); });
    }
}

// Most scenes have no hidden characters: then no layer has to look for them.
void Scene::findHiddenCharacters() {
    constexpr int byAnything = 3;
    const auto isHidden = [](const Object* object) { return object->isTransparentMaskSilhouette(byAnything); };
    const bool exists = mHasSeeThroughObjects && anyOfGroup(-1, sceneLayers, isHidden);
    for (SceneLayer* layer : walk<SceneLayer>(mSceneLayerList)) {
        bool tile = false, object = false;
        if (exists) RenderTextureCtrl::checkOverlap(layer, &tile, &object);
        if (!layer->getRenderTexture() && !tile && !object) continue;
        layer->createObjectCommandRenderTexture()->setIsRenderTile(tile);
        layer->getRenderTexture()->setIsRenderObject(object);
    }
}

} // namespace norv
