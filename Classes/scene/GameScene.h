#pragma once

#include "base/Containers.h"
#include "scene/BaseLayer.h"

#include <memory>

namespace cocos2d {
class FiniteTimeAction;
class RenderTexture;
} // namespace cocos2d

namespace norv {
class PortalCarryOver;
class Timer;
struct SaveFile;

namespace data {
class BaseSceneChangeEffectData;
class FlowLinkData;
} // namespace data
} // namespace norv

// The canvas: exists while a project runs. Every frame it steps the running scene, draws it into a render texture,
// serves what the scene asked for, and looks whether a link of the transition flow leads to another scene.
//
// A scene change has two halves. The first hides the old scene; at its end the new one takes its place, and the second
// half shows it. Pictures stand for the scenes meanwhile, and no game time passes.
class GameScene : public norv::BaseLayer {
public:
    enum SceneChangeState { notChanging = 0, leavingScene = 1, enteringScene = 2, loadingData = 3 };

    static constexpr int sceneZOrder = 1000; // also the scene's tag; nodes that scene changes lay over it are higher

    static GameScene* create(int sceneId);

    void update(float dt) override;
    norv::Scene* getScene() const;
    void close();       // ends the game
    void makeDueSave(); // when the director has ended already

    // --- links that leave the current scene (GameScene_links.cpp) ---
    void updateCurSceneLinkDataList();
    bool checkSceneLinkCondition(); // whether a link holds; its scene is then the next one

    // --- scene changes (GameScene_change.cpp) ---
    // Begins one half. A portal may lead to another place of the same scene; then no scene changes.
    void calcMoveEffect(bool leaving, bool byPortal, bool sceneChanges);
    void initCurSceneLinkDataList(int sceneId); // calls off a scene change that is under way
    // Draws the part of the scene that the effect with that number moves or hides. Everything in front of the layer
    // goes into the upper picture. Without layer (-1) or upper picture (null) everything goes into the lower one.
    void RenderSceneToFadeSprite(cocos2d::RenderTexture* lower, cocos2d::RenderTexture* upper, int layerId,
                                 norv::Scene* scene, int effectNumber);

    // --- loading a save slot (GameScene_load.cpp) ---
    void calcLoadDataEffect();

    SceneChangeState getSceneChangeState() const { return mSceneChangeState; }

    NORV_PROPERTY(bool, IsRestartCanvas, false)                  // while a plug-in sets it, nothing goes on
    NORV_RETAINED(cocos2d::RenderTexture, RenderTexture)         // shows the running scene; not a child of the canvas
    NORV_RETAINED(norv::Timer, Timer)                            // measures the work of each frame
    NORV_RETAINED(cocos2d::__Array, CurSceneLinkDataList)        // FlowLinkData, highest priority first
    NORV_PROPERTY(int, TargetSceneLinkDataIdx, -1)               // the link that held; -1: none did
    NORV_PROPERTY(int, StartPointGroupIdx, 0)                    // where players appear in the next scene
    NORV_RETAINED(cocos2d::LayerColor, LayerColor)               // fades in and out over everything
    NORV_RETAINED(cocos2d::RenderTexture, FadeSpriteBefore)      // the scene that is left, up to the carried objects
    NORV_RETAINED(cocos2d::RenderTexture, FadeFrontSpriteBefore) // everything in front of the carried objects
    NORV_RETAINED(cocos2d::RenderTexture, FadeSpriteAfter)       // the scene that is entered
    NORV_RETAINED(cocos2d::RenderTexture, FadeFrontSpriteAfter)
    NORV_RETAINED(cocos2d::Node, MoveObjectParent)      // holds objects that slide from one scene into the next
    NORV_PROPERTY(cocos2d::Vec2, PreSceneCameraPos, {}) // the camera's place in the scene that was left
    NORV_PROPERTY(bool, InitialCalcMoveEffect, true)    // no scene has been left yet

private:
    struct Half;
    static constexpr float cameraSettleTime = 0.1f; // seconds for the camera to reach its goal

    GameScene();
    ~GameScene() override;
    bool init() override;
    cocos2d::RenderTexture* addPicture(int localZOrder);
    bool isPaused();
    void showPausedScene(float dt);
    bool runScene(float step);
    void drawScene(norv::Scene* scene);
    bool isSaveDue() const;

    // --- scene changes ---
    void startSceneChange();
    Half getHalf(bool leaving, bool byPortal, bool sceneChanges) const;
    void takePictures(bool leaving, int layerId, int effectNumber);
    void hidePictures();
    void drawSlide(float step);
    cocos2d::FiniteTimeAction* createEffect(bool leaving, int effectNumber, float seconds);
    void preloadNextScene();
    bool isNextSceneLoaded();
    void endHalf(const Half& half);
    void enterNextScene(const Half& half);
    void replaceScene(const Half& half);
    void endSceneChange(const Half& half);

    // --- loading ---
    void enterSavedScene(const norv::SaveFile& save);
    void endLoad(float seconds);

    const std::unique_ptr<norv::PortalCarryOver> mCarryOver;
    int mCurFlowSceneId = -1; // the scene whose links count; -1: the start of the flow
    SceneChangeState mSceneChangeState = notChanging;
};
