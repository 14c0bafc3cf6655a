#pragma once

#include "base/Containers.h"
#include "graph/Node.h"
#include "Lib/object/ObjectRef.h"
#include "Lib/object/ObjectWalk.h"
#include "Lib/scene/ObjectIndex.h"
#include "Lib/scene/ObjectPlaces.h"
#include "Lib/values/Property.h"

#include <algorithm>
#include <cmath>
#include <functional>
#include <memory>
#include <optional>
#include <vector>

namespace cocos2d {
class Layer;
}

namespace norv {

class Camera;
class Object;
class OthersCourse;
class RenderTextureCtrl;
class SceneBackground;
class SceneGameSpeed;
class SceneGravity;
class SceneLayer;
class SceneShake;
class SceneTopMost;
class SceneWater;
class ScreenEffectTarget;
class VariableTimers;
class ViewportLight;

namespace data {
class FilterEffect;
class ObjectData;
class PlayVariableData;
class SceneData;
class ScenePartObjectData;
} // namespace data

// The running scene: its layers with all objects, the camera, and the order of a game frame. A scene is created,
// attached to the canvas, started, updated and ended. The old scene ends before the next one is created. A scene draws
// nothing by itself: the game manager visits its parts with the camera's matrices.
//
// Scene coordinates have y downward, engine coordinates y upward; (x, y) becomes (x, height - y) both ways.
class Scene : public cocos2d::Node {
public:
    enum EnumCreateType { createLoading = 0, createStarted = 1, createByPortal = 2, createLoaded = 3 };
    enum LayerKind { sceneLayers = 0, menuLayers = 1, allLayers = 2 }; // of the queries below

    static constexpr int menuSceneId = 99999999;
    static constexpr int hudLayerId = 9999;      // menu layers that every scene has
    static constexpr int topMostLayerId = 99999; // lies in the scene's space, in front of everything

    static Scene* create(data::SceneData* record, int startPointGroup, EnumCreateType type);
    static bool exists(int id); // whether the scene can be created; a folder can't
    Scene();
    ~Scene() override;
    void start(cocos2d::Layer* canvas, bool immediate);
    void stop();
    void finishDying() const; // what is dying ends here, so this comes before a portal takes families along
    void end(bool carry);
    void setTakeOverMenuObject(cocos2d::__Array* oldObjects);
    bool isStarted() const { return mPlaced; } // objects stand on the layers

    // Shows a layer of the menu scene in front of the others, in place of a layer with the same id.
    SceneLayer* showMenuLayer(int layerId);
    void removeMenuLayer(SceneLayer* layer);
    void chooseSingleInstances(const SceneLayer* menu); // for definitions without instance before
    // The players that have got an object since the start: bit n for player n + 1.
    unsigned int getPlacedPlayers() const { return mPlacedPlayers; }
    int getPlacedStartPointGroup() const;                              // the group whose start points count; -1: none
    const data::ScenePartObjectData* findStartPoint(int player) const; // null: that player has none
    // The player's present character; the first time, the character that the project names first.
    static int chooseCharacter(int player);
    void findMissingPlayers();                       // players without an object to move get one that a command made
    void notePlayer(const Object* object);           // writes a player's instance id and the number of players
    void rename(const Object* object, int idBefore); // tells all that know the object by its id
    void changeSwitch(const std::function<void()>& change) const; // connected objects come and go with it

    void update(float dt) override; // one frame of the game world
    void updateVisit(float dt);     // updates only what goes on while the game stands still
    void takeRequests();            // the system switches that ask for a reset or a file
    void setWaitDuration300(int duration) { mWaitDuration300 = duration; } // negative: until it is set again
    void visit(cocos2d::Renderer*, const cocos2d::Mat4&, uint32_t) override {}

    // --- look-ups (Scene_queries.cpp): new arrays, in the order of the layer list and of each layer's objects ---
    cocos2d::__Array* getObjectAll(int kind) const;
    cocos2d::__Array* getObjectAll(int objectId, int kind, int layerId) const; // layer -1: any layer
    cocos2d::__Array* getObjectAll(cocos2d::Rect rect, int kind, int layerId) const;
    cocos2d::__Array* getObjectAllObjGroup(int group, bool operatableOnly, int kind) const;
    cocos2d::__Array* getObjectAllLocked(int instanceId, int kind) const;
    Object* getObjectLocked(int instanceId) const;
    Object* getObjectInstance(int objectId, int instanceId, int kind) const;
    Object* getObjectInstanceByName(int objectId, const char* name) const;
    SceneLayer* getSceneLayer(int id) const;
    SceneLayer* getMenuLayer(int id) const;
    SceneLayer* getSceneLayerFront() const;
    OthersCourse* getOthersCourse(int id) const;
    cocos2d::Vec2 getSceneSize() const;
    // Calls the function for each object without a new array, for every frame. The function may remove and create
    // objects.
    template<class Function>
    void forEachObject(int kind, Function function) const {
        ObjectWalk objects;
        addObjects(kind, objects);
        for (Object* object : objects) function(object);
    }
    // Copies nothing, for functions that leave the layers as they are.
    void visitObjects(int kind, const std::function<void(const Object*)>& function) const;
    void addObjects(int kind, ObjectWalk& objects) const;
    void addInstances(int objectId, int kind, ObjectWalk& objects) const; // of that definition; costs no search
    void addConnecting(ObjectWalk& objects) const;                        // whose definitions connect others to them
    // Whether the test holds for any instance. The test must leave the layers as they are. Neither copies nor searches.
    template<class Test>
    bool anyInstance(int objectId, int kind, Test test) const {
        return anyOf(validObjectIndex().getInstances(objectId), kind, test);
    }
    template<class Test>
    bool anyOfGroup(int group, int kind, Test test) const { // group -1: all objects
        return anyOf(validObjectIndex().getGroup(group), kind, test);
    }
    template<class Test>
    bool anyLocked(int kind, Test test) const { // objects locked by any other
        return anyOf(validObjectIndex().getLocked(), kind, test);
    }
    // Tests only objects that may lie in a box of engine coordinates. The object's place, its centre as it is seen, or
    // one of its areas counts.
    template<class Test>
    bool anyOfGroupNear(int group, int kind, const Box& box, Test test) const {
        return validObjectPlaces().any(group, box,
                                       [&](Object* object) { return isFound(object, kind) && test(object); });
    }
    const Box& getBoundsOfGroup(int group) const { return validObjectPlaces().getBounds(group); }
    size_t countInstances(int objectId) const { return validObjectIndex().getInstances(objectId).size(); }
    size_t countGroup(int group) const { return validObjectIndex().getGroup(group).size(); } // -1: all objects
    void setHasPhysicsObjects() { mHasPhysicsObjects = true; }       // an object that the physics world moves appeared
    void setHasSeeThroughObjects() { mHasSeeThroughObjects = true; } // an object that is seen behind others appeared
    void objectsChanged() {                                          // an object joined or left a layer
        mObjectIndex.invalidate();
        mObjectPlaces.setOutdated();
    }
    void objectJoined(Object* object, const Object* nextTo) { // null: the object is the last one of its layer
        mObjectIndex.add(object, nextTo);
        mObjectPlaces.setOutdated();
    }
    void objectLeft(const Object* object) {
        mObjectIndex.remove(object);
        mObjectPlaces.setOutdated();
    }
    void placesChanged() { mObjectPlaces.setOutdated(); } // a whole layer has moved

    int getObjectInstanceId(int objectId, bool menuScene); // makes a new id
    int orNewId(int id) const; // 0 when an object has that id already: it gets a new one when it joins its layer
    int getObjectInstanceId(Object* object);
    int incrementObjectInstanceCount(int objectId);
    void setObjectInstanceCount(int objectId, int count);
    void noteInstanceGone(const Object* object);
    void updateObjectInstanceCount(int objectId) {} // live objects share the count of their definition

    static cocos2d::Vec2 getPositionCocos2dFromScene(cocos2d::Vec2 point, const Scene* scene = nullptr);
    static cocos2d::Vec2 getPositionCocos2dFromScene(cocos2d::Vec2 point, const data::SceneData* scene);
    static cocos2d::Vec2 getPositionSceneFromCocos2d(cocos2d::Vec2 point, const Scene* scene = nullptr);
    static cocos2d::Vec2 getPositionSceneFromCocos2d(cocos2d::Vec2 point, const data::SceneData* scene);
    static cocos2d::Rect getRectCocos2dFromScene(cocos2d::Rect rect, const Scene* scene = nullptr);

    // --- screen effects (Scene_effects.cpp) ---
    // A target is one of these numbers or the id of a scene layer. Nothing happens for a target that doesn't exist.
    static constexpr int backgroundTarget = 0;
    static constexpr int wholeSceneTarget = 999998;   // background and scene layers
    static constexpr int wholePictureTarget = 999999; // background, scene layers and menus
    ScreenEffectTarget* getEffectTarget(int target) const;
    RenderTextureCtrl* getEffectChain(int target) const;    // null until an effect needs it
    RenderTextureCtrl* createEffectChain(int target) const; // makes the chain when it is missing
    void setShader(int target, int kind, float value, float seconds);
    // An image may stand round the owner; null: there is none.
    void setFilterEffect(int target, const data::FilterEffect* effect, float seconds, const Object* owner);
    void createFilterEffects(int target);                           // the effects of the scene's record
    void removeFilterEffects(int target, int types, float seconds); // a bit for each type of filter
    std::vector<int> getEffectTargets(int layerIndex) const;        // for a layer index or special number of a record
    // Draws the pictures of everything that has effects anew, every frame before the scene is drawn. Without redrawOnly
    // the effects go on. A layerId of 0 or more draws only that layer.
    void updateSceneRenderTextureList(float dt, bool redrawOnly, int layerId);
    void updateSceneRenderTextureListIgnoreMenu(float dt, bool redrawOnly, int layerId = -1);

    // --- variable timers ---
    void startVariableTimer(data::PlayVariableData* variable, bool countUp, double seconds, Object* object);
    void updateVariableTimer(float dt);
    void endVariableTimer(data::PlayVariableData* variable);
    VariableTimers& getVariableTimers() const { return *mVariableTimers; }
    void removeObjectVariableTimer(Object* object);
    void resumeTimers(const VariableTimers& timers); // takes over the timers of the scene before

    NORV_RETAINED(data::SceneData, SceneData)
    NORV_PROPERTY(int, StartPointGroup, -1)
    NORV_PROPERTY(EnumCreateType, CreateType, createLoading)
    NORV_RETAINED(cocos2d::__Dictionary, SceneLayerList) // by layer id, highest first: back to front
    NORV_RETAINED(cocos2d::__Dictionary, MenuLayerList)  // in the order shown, 99999 last: back to front
    NORV_RETAINED(SceneBackground, SceneBackground)
    NORV_RETAINED(SceneTopMost, SceneTopMost)
    NORV_RETAINED(norv::Camera, Camera)
    NORV_RETAINED(norv::ViewportLight, ViewportLight)
    NORV_RETAINED(cocos2d::__Dictionary, OthersCourseList)
    NORV_RETAINED(SceneGravity, Gravity)
    NORV_RETAINED(SceneWater, Water)
    NORV_RETAINED(SceneGameSpeed, GameSpeed)
    NORV_RETAINED(SceneShake, Shake)
    NORV_PROPERTY(double, ElapsedTime, 0)
    NORV_PROPERTY(std::optional<ObjectRef>, Ender, {}) // of a scene layer; the last object that has ended the scene
    NORV_PROPERTY(bool, SceneCreateSkipFrameFlag, false)
    NORV_PROPERTY(bool, IgnoredUpdateActionFlag, false)
    NORV_PROPERTY(bool, HitsUnknown, false) // after a load, until the first frame with time has found them
    NORV_PROPERTY(bool, RequestSwitchInit, false)
    NORV_PROPERTY(bool, RequestSwitchSaveFile, false)
    NORV_PROPERTY(bool, RequestSwitchLoadFile, false)
    NORV_PROPERTY(bool, RequestSwitchCopyFile, false)
    NORV_PROPERTY(bool, RequestSwitchDeleteFile, false)
    NORV_PROPERTY(int, SceneInstanceIdCounter, 0)
    NORV_PROPERTY(int, MenuInstanceIdCounter, 0)

public:
    // --- only for plug-ins: no part of the program calls these ---
    int getWaitDuration300() const { return static_cast<int>(std::ceil(mWaitDuration300)); }
    cocos2d::__Array* getObjectAllFront(int kind, int layerId) const;
    SceneLayer* getTopPrioritySceneLayer() const { return getSceneLayerFront(); }

private:
    bool init() override;
    static data::SceneData* getMenuScene();
    void createCourses();
    void createSceneLayers();
    void removeAllObjects();
    void becomePlayer(Object* object, int player); // only if that player has no other object to move
    void countInstances();
    void keepObjectStates();
    void takePlaceOfFirstForm(Object* object) const;

    bool isWaiting(float dt);
    void updateForces(float dt);
    void updatePhysics(float dt);
    void updateParts(float dt);
    void updateManagers(float dt);
    void wrapObjects();
    void keepTopMostLayerLast();
    void drawLoadingScene();
    void findHiddenCharacters();
    void setImageEffect(int target, const data::FilterEffect* effect, float seconds, const Object* owner);

    void forEachLayer(const std::function<void(SceneLayer*)>& function) const; // scene layers, then menu layers
    void addAllObjects(ObjectWalk& objects) const;                             // with the objects of hidden menu layers
    void addRunningObjects(float dt, ObjectWalk& objects) const;
    template<class Function>
    void forEachRunningObject(float dt, Function function) const {
        ObjectWalk objects;
        addRunningObjects(dt, objects);
        for (Object* object : objects) function(object);
    }
    template<class Function>
    void searchLayers(int kind, int layerId, Function function) const;
    template<class Condition>
    cocos2d::__Array* findObjects(int kind, int layerId, Condition condition) const;
    template<class Condition>
    Object* findObject(int kind, Condition condition) const;

    void updateLate(float dt);
    struct GoneInstances {
        data::ObjectData* definition;
        int kind; // of the layer
        bool hadSingle;
    };
    void passOn(const GoneInstances& gone);

    ObjectIndex& validObjectIndex() const;
    const ObjectPlaces& validObjectPlaces() const;
    static bool isFound(const Object* object, int kind, int layerId = -1);
    template<class Test>
    static bool anyOf(const std::vector<Object*>& objects, int kind, Test test) {
        return std::any_of(objects.begin(), objects.end(),
                           [&](Object* object) { return isFound(object, kind) && test(object); });
    }

    mutable ObjectIndex mObjectIndex;
    mutable ObjectPlaces mObjectPlaces;
    cocos2d::RefPtr<Scene> mInterruptedScene; // the scene that a loading scene hides
    std::unique_ptr<VariableTimers> mVariableTimers;
    std::vector<GoneInstances> mGoneInstances; // collected during the late updates, in which most objects go
    bool mIsUpdatingLate = false;
    double mWaitDuration300 = 0;
    unsigned int mPlacedPlayers = 0;
    bool mHasPhysicsObjects = false;
    bool mHasSeeThroughObjects = false;
    bool mStopped = false;
    bool mPlaced = false;
    bool mEnded = false;
};

} // namespace norv
