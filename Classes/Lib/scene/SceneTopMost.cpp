#include "Lib/scene/SceneTopMost.h"

#include "data/ProjectData.h"
#include "data/RunningGame.h"
#include "Lib/effects/RenderTextureCtrl.h"
#include "Lib/scene/Scene.h"

using namespace cocos2d;

namespace norv {

SceneTopMost* SceneTopMost::create(Scene* scene) { return autoreleaseIf(true, new SceneTopMost(scene)); }
SceneTopMost::SceneTopMost(Scene* scene) : ScreenEffectTarget(this), mScene(scene) {}
SceneTopMost::~SceneTopMost() = default;

void SceneTopMost::createShader(Layer*) { mScene->createFilterEffects(Scene::wholeSceneTarget); }

void SceneTopMost::createWithMenuShader(Layer*) {
    mScene->createFilterEffects(Scene::wholePictureTarget);
    if (data::project()->getScreenEffectCount() == 0) return;
    createObjectCommandWithMenuRenderTexture()->createScreenEffect();
}

RenderTextureCtrl* SceneTopMost::createObjectCommandWithMenuRenderTexture() {
    if (!mWithMenuRenderTexture) mWithMenuRenderTexture = createChain();
    return mWithMenuRenderTexture;
}

Shader* SceneTopMost::setWithMenuShader(Shader::ShaderKind kind, float value, float seconds) {
    return createObjectCommandWithMenuRenderTexture()->addShader(kind, value, seconds);
}

Shader* SceneTopMost::getWithMenuShader(Shader::ShaderKind kind) const {
    return mWithMenuRenderTexture ? mWithMenuRenderTexture->getShader(kind) : nullptr;
}

} // namespace norv
