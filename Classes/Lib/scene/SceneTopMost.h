#pragma once

#include "graph/Node.h"
#include "Lib/effects/ScreenEffectTarget.h"

namespace norv {

class Scene;

// The parent of the menu layers, and the place of the effects on the whole picture. There are two kinds: effects on the
// background and the scene layers, and effects on these together with the menus. The node itself is never drawn.
class SceneTopMost : public cocos2d::Node, public ScreenEffectTarget {
public:
    static SceneTopMost* create(Scene* scene);
    ~SceneTopMost() override;
    void createShader(cocos2d::Layer* canvas);         // the screen effects that the scene's record gives it
    void createWithMenuShader(cocos2d::Layer* canvas); // the effects of the scene's record and of the project

    RenderTextureCtrl* getWithMenuRenderTexture() const { return mWithMenuRenderTexture; }
    RenderTextureCtrl* createObjectCommandWithMenuRenderTexture();

    // --- only for plug-ins: no part of the program calls these ---
    Shader* setWithMenuShader(Shader::ShaderKind kind, float value, float seconds);
    Shader* getWithMenuShader(Shader::ShaderKind kind) const;

private:
    explicit SceneTopMost(Scene* scene);

    Scene* const mScene;
    cocos2d::RefPtr<RenderTextureCtrl> mWithMenuRenderTexture;
};

} // namespace norv
