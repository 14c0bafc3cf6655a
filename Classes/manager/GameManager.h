#pragma once

#include "base/Containers.h"
#include "base/Values.h"
#include "data/RunningGame.h"
#include "Lib/values/Clock.h"
#include "Lib/values/Property.h"
#include "manager/SceneMusic.h"

#include <rapidjson/fwd.h>

#include <functional>
#include <limits>
#include <map>
#include <memory>
#include <optional>
#include <string>
#include <vector>

class GameScene;
namespace cocos2d {
class Layer;
class Node;
class PhysicsContact;
class PhysicsShapeEdgeSegment;
class PhysicsWorld;
class Renderer;
class RenderTexture;
class Scene;
class Texture2D;
struct Vec2;
} // namespace cocos2d

namespace norv {
class Absentees;
class Object;
class Scene;
class SaveSlots;
class SceneLayer;
class Slope;
class Timer;
struct SaveFile;

namespace data {
class MoveSettingData;
class ObjectData;
class PlayData;
class PlaySwitchData;
class PlayVariableData;
class ProjectData;
class SceneData;
class ScenePartObjectData;
class SwitchVariableAssignData;
class SwitchVariableConditionData;
} // namespace data
} // namespace norv

// The hub of the running game: the project, its switches and variables, the running scene, and the requests that change
// them. The class lives in one file for each topic; the groups below carry their names.
class GameManager : public cocos2d::Ref, public norv::data::RunningGame {
public:
    using BgmInfo = norv::BgmInfo;
    static constexpr int USE_SCENE_SETTING_BGM = norv::SceneMusic::bgmOfScene;

    // A player's object that comes through a portal, so that the next scene doesn't place one.
    class IgnoreCreateObjectData : public cocos2d::Ref {
    public:
        static IgnoreCreateObjectData* create(int playerId, int objectId) {
            auto* data = new IgnoreCreateObjectData;
            data->mPlayerId = playerId;
            data->mObjectId = objectId;
            return cocos2d::autoreleaseIf(true, data);
        }
        NORV_PROPERTY(int, PlayerId, 0)
        NORV_PROPERTY(int, ObjectId, 0)
    };

    enum EnumStateLoading { loadingIdle, loadingHidden, loadingShown }; // while a scene change waits for resources
    enum EnumStateLoadResources { resourcesIdle = 0, resourcesLoading = 1, resourcesLoaded = 2 };
    enum EnumPlaceType { placeCourse = 0, placePortal = 1, placeLink = 2 };
    enum EnumPlayState { playing, paused, stepping }; // the canvas pauses again after one step
    enum SceneRequest { requestNone = 0, requestStart = 1, requestRestart = 2, requestStop = 3, requestLoad = 4 };

    // --- core (GameManager.cpp) ---
    static GameManager* getInstance(); // made by the first call
    static void purge();               // the end of the game: of this and of every other manager
    GameManager();
    ~GameManager() override;
    void update(float dt);
    cocos2d::Scene* createCanvas(int sceneId, bool loading);
    void startCanvas(bool loading);
    void restartCanvas(bool loading);
    GameScene* getCanvas() const; // null on the loading screen
    void createLoadingScene();
    void removeLoadingScene();
    int getPrevSceneId() const { return mPrevSceneId; }
    int getNextSceneId() const { return mNextSceneId; }
    int setNextSceneId(int id);
    bool isSceneChanging() const { return mIsPortalMoving || mIsSceneMoving; }
    norv::Absentees& getAbsentees() const { return *mAbsentees; } // vanished objects, which may come back
    void setCursorVisible(bool visible);
    int getFrameRate() const { return norv::frameRate.perSecond; }
    void setFrameRate(int framesPerSecond) { norv::frameRate.perSecond = framesPerSecond; }
    void setFrameProgressScale(float steps) { norv::frameRate.steps = steps; }
    std::string getUserLocale() const override;
    std::string getUserLanguage() const override;
    std::string translate(const char* text) const override { return tr(text, ""); }
    void visitObjects(int objectId, const ObjectVisitor& visit) const override;
    bool hasObject(int objectId, int instanceId) const override;
    norv::data::PlayObjectData* getObjectByName(const char* name) const override;
    void updateFixedFrame(norv::Object* object, int frame) const override;

    // --- project and scene requests (GameManager_project.cpp) ---
    static std::string getProjectPathFromProjectFile(const std::string& path);
    void loadJsonFile(const std::string& path);
    void loadProjectData(const std::string& path);
    void startProjectData(int sceneId);
    void restartProjectData();
    void stopProjectData();
    void loadAndStartProjectData(const std::string& path, int sceneId);
    void restartScene();
    void stopScene();
    void removeTakeoverStatesObject(int sceneId, int layerId);
    void applyProjectSettings(); // those that other classes read: input, walls, threads
    void warmUp(norv::Scene* scene, bool skipFrame);

    // --- switches and variables (GameManager_upkeep.cpp, GameManager_switches.cpp) ---
    void checkRequestVariableAndSwitch();
    void updateFileExistSwitch();
    void updateObjectVariableAndSwitch();
    void updateObjectVariableAndSwitch(norv::Object* object); // only its own switches have changed
    void updateSystemVariableAndSwitch();
    void commonVariableChanged(int id); // what a command's new value brings about
    void getSwitchVariableDataList(int qualifierId, int objectId, int id, bool isSwitch, cocos2d::__Array* out);
    // Whether a switch or variable meets the condition. When the condition names several instances, one is enough.
    bool isMet(const norv::data::SwitchVariableConditionData* condition);
    bool checkSwitchCondition(int type, bool value, int state) const;
    bool checkVariableCondition(int compareType, double value, int compareOperator, double comparedValue,
                                int comparedQualifierId, int comparedObjectId, int comparedVariableId);
    // What a variable is compared with, by EnumCompareValueType; nothing when that is a variable which isn't there.
    std::optional<double> getComparedValue(int type, double constant, int objectId, int qualifierId, int variableId,
                                           norv::Object* self);
    void calcSwichVariableChange(cocos2d::__Array* assignList, EnumPlaceType place, int a, int b, int c);
    void assignSwitchData(int value, norv::data::PlaySwitchData* data);
    void assignVariableData(int assignOperator, norv::data::PlayVariableData* data, double operand);
    int getSwitchValue(int objectId, int qualifierId, int switchId); // 1 on, 0 off, 2 not found
    bool getVariableValue(int objectId, int qualifierId, int variableId, double& value, norv::Object* self);
    const norv::data::PlayVariableData* findVariable(int qualifierId, int objectId, int id) const;
    norv::Object* getTargetObjectByInstanceId(int instanceId) const;
    cocos2d::__Array* getTargetObjectLocked(norv::Object* object, int layerKind);
    bool checkPortalTouched(norv::Object* object);
    void calcObjectActionProgram(cocos2d::__Array* executions);

    // --- save slots (GameManager_save.cpp; their files: save/SaveSlots.h, what they hold: save/SaveTable.h) ---
    enum LoadBit { loadVariables = 1, loadSwitches = 2, loadScene = 4, loadObjects = 8, loadEverything = 15 };
    static constexpr int noSlot = std::numeric_limits<int>::min(); // has no file
    int getSlot(int variableId) const;                             // that a common variable names
    void saveBehindDoor();                                         // later, in the slot that is chosen now
    bool isSaveDue() const;
    void checkRequestSave();
    void saveBeforeEnd();
    void checkRequestDelete();
    void checkRequestCopy();
    bool checkRequestLoad(); // true: a usable slot is to be loaded
    std::string createAndGetSaveDir() const;
    // These take the slot that the game has chosen, and answer whether they did it.
    bool saveData();
    bool copyData();
    bool deleteData();
    bool isExistsSaveData() const;                                                // one that can be loaded
    bool getSaveDataFile(rapidjson::Document& document, std::string& text) const; // the document stands in the text
    bool save(const rapidjson::Document& document, int slot) const; // false: the slot still holds what it held
    // A load has two halves: first variables, switches and the scene to start, then, in that scene, all the rest. The
    // load bits say what of it.
    bool loadData();
    void attachLoadData();
    std::shared_ptr<const norv::SaveFile> readSaveData() const; // null when it can't be loaded
    bool startsScene(const norv::SaveFile& save) const;         // the load, instead of going on in the running one
    void loadData(const norv::SaveFile& save);
    void attachLoadData(const norv::SaveFile& save);

    // --- the player's own settings (GameManager_config.cpp) ---
    std::string getSaveConfigPath() const;
    bool isExistConfigData() const;
    void loadConfig();
    void saveConfig() const;

    // --- logs (GameManager_log.cpp) ---
    static int mLogNumber;
    static void setLogNumber(int number) { mLogNumber = number; }
    static void actionLog(bool withTimestamp, const char* format, ...) __attribute__((format(printf, 2, 3)));
    static void report(const std::string& line); // to both the developer's and the author's log

    // --- scripts (GameManager_scripts.cpp, script/Expressions.h) ---
    void initPlugins(); // at each start of the project; ends those of the last one
    void finalPlugins();
    void compileProjectScripts();

    // --- drawing (GameManager_visit.cpp) ---
    static void visitScene(cocos2d::Renderer* renderer, norv::Scene* scene, cocos2d::RenderTexture* target);
    static void visitSceneOnlyMenu(cocos2d::Renderer* renderer, norv::Scene* scene, cocos2d::RenderTexture* target);
    // The parts of it, into the target that is begun. The function hears of each scene layer after it was drawn.
    using LayerDrawn = std::function<void(const norv::SceneLayer*)>;
    static void visitSceneLayers(cocos2d::Renderer* renderer, norv::Scene* scene, const LayerDrawn& drawn = nullptr);
    static void visitSceneWithoutMenu(cocos2d::Renderer* renderer, norv::Scene* scene,
                                      const LayerDrawn& drawn = nullptr);
    static void visitSceneWithMenu(cocos2d::Renderer* renderer, norv::Scene* scene);

    // --- the music of scene changes (SceneMusic.h), texts of the user interface (Translations.h) ---
    void calcMoveBgmEffect(float seconds, int changeType, bool fade, const std::vector<BgmInfo>& list, bool remember) {
        mMusic.change(seconds, changeType, fade, list, remember);
    }
    void callOffBgmChange() { mMusic.callOffChange(); }
    void resumeBgm(const cocos2d::RefPtr<cocos2d::__Array>& ids) { mMusic.resume(ids); }
    std::vector<BgmInfo> getPlayingBgm() const { return mMusic.getPlaying(); }
    std::vector<BgmInfo>& getLoadedBgm() { return mMusic.loaded; }
    static const char* tr(const char* text, const char* context);

    // --- physics (GameManager_physics.cpp; which bodies meet: GameManager_contacts.cpp) ---
    void updatePhysics(float dt);
    void setGravity(float gravity, float angle); // units a frame²; degrees, 0 up
    void addContactListener(cocos2d::Node* canvas);
    bool onContactBeginCallback(cocos2d::PhysicsContact& contact);    // false: they pass through each other
    bool onContactPreSolveCallback(cocos2d::PhysicsContact& contact); // notes what objects touch
    void onContactSeparateCallback(cocos2d::PhysicsContact& contact);
    // Whether a body at that place is stopped by a slope or by a tile's edge, which stop from one side only.
    static bool checkPassSlope(norv::Slope* slope, cocos2d::Vec2 position);
    static bool checkPassTile(cocos2d::PhysicsShapeEdgeSegment* edge, cocos2d::Vec2 position);
    cocos2d::PhysicsWorld* getPhysicsWorld() const { return mPhysicsWorld; }

    // --- resources of a scene (GameManager_resources.cpp) ---
    void preloadSceneData(norv::data::SceneData* scene); // its sounds
    void loadResources(norv::data::SceneData* scene);    // begins to load its pictures in the background
    void loadResources(int sceneId);
    void markLoadResources(); // keeps those that are there already until unmarkLoadResources()
    void unmarkLoadResources();
    void clearLoadResources(norv::data::SceneData* scene);
    void clearLoadResources(int sceneId);
    EnumStateLoadResources getStateLoadResouces() const { return mStateLoadResources; }
    bool isWaitingForResources() const; // until all that the last call asked for have come
    void removeOldResources();          // pictures that aren't on show and that the next or running scene doesn't need

    NORV_RETAINED(norv::data::ProjectData, ProjectData)
    NORV_RETAINED(norv::data::PlayData, PlayData)
    NORV_RETAINED(norv::Scene, CurrentScene)
    NORV_RETAINED(norv::Scene, LoadingScene)
    NORV_RETAINED(cocos2d::Layer, CurrentLayer)      // the canvas, or the loading screen before it
    NORV_RETAINED(norv::Timer, Timer)                // lapped every frame
    NORV_RETAINED(norv::Timer, LoadingTimer)         // of the loading screen's wait; lapped every frame
    NORV_PROPERTY(EnumPlayState, PlayState, playing) // the debug tools can hold the game
    NORV_PROPERTY(int, LoadBit, loadEverything)
    NORV_PROPERTY(int, LoadEffectType, -1)
    NORV_PROPERTY(int, LoadEffectDuration300, 300)
    NORV_PROPERTY(EnumStateLoading, StateLoading, loadingIdle)
    NORV_PROPERTY(bool, NeedTerminateScene, false)
    NORV_PROPERTY(bool, NeedPortalMove, false)
    NORV_PROPERTY(bool, NeedSceneChange, false)
    NORV_RETAINED(norv::data::MoveSettingData, PortalData)
    NORV_RETAINED(cocos2d::__Array, PortalTouchedPlayerList)
    NORV_PROPERTY(int, MoveToLayerId, -1)
    NORV_PROPERTY(bool, IsPortalMoving, false)
    NORV_PROPERTY(bool, IsSceneMoving, false)
    NORV_RETAINED(cocos2d::__Array, SceneEndTakeoverStatesObjectList)
    NORV_RETAINED(cocos2d::__Array, IgnoreCreatePlayerList)
    NORV_PROPERTY(int, LoadSceneId, -1)
    NORV_PROPERTY(int, PreMoveBgmId, -1)
    NORV_PROPERTY(double, CurrentTime, 0) // play time in seconds
    NORV_RETAINED(cocos2d::__String, ProjectFilePath)
    NORV_RETAINED(cocos2d::__String, AppName)
    NORV_RETAINED(cocos2d::__String, AppVersion)
    NORV_PROPERTY(std::string, EditorLocale, "en_US")
    NORV_PROPERTY(int, Frame, 0)
    NORV_PROPERTY(bool, EncryptSaveFile, false)
    NORV_PROPERTY(bool, ProjectFolderSave, false)
    NORV_PROPERTY(float, AirResistance, 0)
    NORV_PROPERTY(bool, AlivePhysicsObj, false)

public:
    // --- only for plug-ins: no part of the program calls these ---
    float getFrameProgressScale() const { return norv::frameRate.steps; }
    void changeCanvas(int sceneId, bool loading);
    void changeCanvas();
    void saveWallCollisionPass() { mSavedPass = {mPassIndex, mPassCount, mLastPass}; }
    void restoreWallCollisionPass();
    std::string getFilePath() const;
    void startScene(int sceneId);
    void loadAndStartScene(const std::string& path, int sceneId);
    void updateByChangingVariableAndSwitch();
    cocos2d::__Array* getTargetObjectListByObjectId(int objectId); // null without a scene
    std::string getSaveFilePath(int slot) const;                   // the folder for noSlot
    int getSceneIdFromSaveDataFile() const;
    static void debugLog(const char* format, ...) __attribute__((format(printf, 1, 2)));
    void compileObjectScripts(norv::data::ObjectData* definition);
    void compileSceneObjectScripts(int sceneId, norv::data::ScenePartObjectData* placement);
    bool getIsBgmFadeOut() const { return mMusic.isFadingOut(); }
    std::vector<BgmInfo>& getRegisteringBgm() { return mMusic.starting; }
    std::vector<BgmInfo>& getRegisteringStopBgm() { return mMusic.stopping; }
    void clearLoadedBgm(const BgmInfo& bgm) { mMusic.removeOne(bgm, mMusic.loaded); }
    void clearRegisteringBgm(const BgmInfo& bgm) { mMusic.removeOne(bgm, mMusic.starting); }
    void clearRegisteringStopBgm(const BgmInfo& bgm) { mMusic.removeOne(bgm, mMusic.stopping); }
    cocos2d::__Array* getSceneChangeReappearObjectList() const; // these lists are the absentees'
    cocos2d::__Array* getNotReappearObjectList() const;
    cocos2d::__Array* getCommandReappearObjectList() const;
    void setSceneChangeReappearObjectList(cocos2d::__Array* records);
    void setNotReappearObjectList(cocos2d::__Array* records);
    void setCommandReappearObjectList(cocos2d::__Array* records);
    void removeCommandReappearObjectList(bool onlyUnplaced);
    int getPhysicsIterations() const;
    void setPhysicsIterations(int iterations);
    void clearAllLoadResources();

    // --- only for plug-ins: no part of the program reads these fields ---
    NORV_PROPERTY(int, TransitionPortalId, -1)
    NORV_PROPERTY(int, PreMoveBgmLoopFlag, 0)
    // The wall pass that runs or ran last.
    NORV_PROPERTY(int, PassIndex, 1)
    NORV_PROPERTY(int, PassCount, 1)
    NORV_PROPERTY(bool, LastPass, true)

private:
    void endCurrentScene();
    void clearObjectLists();
    void resetPlay();
    void enterScene(int sceneId, bool immediate);
    void updateSceneState();
    void updateSystemKeys();
    bool saveData(int slot);
    bool restoresObjects() const { return mLoadBit & (loadScene | loadObjects); }
    void requestTexture(const std::string& path);
    bool areResourcesLoaded() const;
    void updateLoadResources();
    template<class Function>
    void forEachPlayRecord(int qualifierId, int objectId, Function function) const;
    std::optional<double> getAssignedValue(norv::data::SwitchVariableAssignData* entry, EnumPlaceType place, int a,
                                           int b, int c, int index);
    void assignSwitch(norv::data::SwitchVariableAssignData* entry);
    void assignVariable(norv::data::SwitchVariableAssignData* entry, double operand);

    static GameManager* _gameManager;
    int mPrevSceneId = -1;
    int mNextSceneId = -1;
    norv::SceneMusic mMusic;
    cocos2d::PhysicsWorld* mPhysicsWorld = nullptr; // the canvas scene's
    EnumStateLoadResources mStateLoadResources = resourcesIdle;
    std::map<std::string, bool> mLoadingTextureList; // requests of the running scene, and whether they were answered
    std::vector<std::string> mLaterTextureList; // what its objects may show; loaded one by one when those are there
    std::vector<cocos2d::RefPtr<cocos2d::Texture2D>> mMarkedTextures;
    SceneRequest mSceneRequest = requestNone;
    std::string mRequestProjectFile;
    int mRequestSceneId = -1;
    std::unique_ptr<norv::Absentees> mAbsentees;
    std::unique_ptr<norv::SaveSlots> mSaveSlots;
    int mLoadedSlot = noSlot; // whose objects the last load has brought; until their first frame is over
    std::optional<int> mSlotBehindDoor;
    int mFileSlot = noSlot; // as last looked at
    bool mFileExists = false;
    double mLastTime = 0; // whole seconds of the wall clock
    struct {
        int index, count;
        bool last;
    } mSavedPass = {1, 1, true};
};
