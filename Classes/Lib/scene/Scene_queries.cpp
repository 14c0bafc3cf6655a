#include "data/ObjectData.h"
#include "data/PlayData.h"
#include "data/ProjectData.h"
#include "data/RunningGame.h"
#include "data/SceneData.h"
#include "data/ScenePartData.h"
#include "Lib/object/Object.h"
#include "Lib/scene/OthersCourse.h"
#include "Lib/scene/Scene.h"
#include "Lib/scene/SceneLayer.h"
#include "manager/GameManager.h"

#include <cstring>
#include <limits>

using namespace cocos2d;

namespace norv {

namespace {

int definitionOf(const Object* object) { return static_cast<int>(object->getObjectData()->getId()); }

const data::SceneData* recordOf(const Scene* scene) { // null: of the running scene
    if (!scene) scene = GameManager::getInstance()->getCurrentScene();
    return scene ? scene->getSceneData() : nullptr;
}

float heightOf(const data::SceneData* scene) { return data::project()->getSceneSize(scene).height; }

Vec2 mirrored(Vec2 point, const data::SceneData* scene) {
    if (!scene) scene = recordOf(nullptr);
    return scene ? Vec2(point.x, heightOf(scene) - point.y) : Vec2();
}

} // namespace

// --- objects ---

bool Scene::isFound(const Object* object, int kind, int layerId) {
    const SceneLayer* layer = object->getSceneLayer();
    if (layerId != -1 && layer->getLayerId() != layerId) return false;
    if (kind != allLayers && kind != layer->getType()) return false;
    return layer->getType() == SceneLayer::scene || layer->isDisplayed();
}

// Calls the function for the layers of a kind until it returns true.
template<class Function>
void Scene::searchLayers(int kind, int layerId, Function function) const {
    if (kind != menuLayers) {
        for (SceneLayer* layer : walk<SceneLayer>(mSceneLayerList)) {
            if ((layerId == -1 || layer->getLayerId() == layerId) && function(layer)) return;
        }
    }
    if (kind != sceneLayers) {
        for (SceneLayer* layer : walk<SceneLayer>(mMenuLayerList)) {
            if (!layer->isDisplayed()) continue;
            if ((layerId == -1 || layer->getLayerId() == layerId) && function(layer)) return;
        }
    }
}

template<class Condition>
__Array* Scene::findObjects(int kind, int layerId, Condition condition) const {
    __Array* found = __Array::create();
    searchLayers(kind, layerId, [=](const SceneLayer* layer) {
        for (Object* object : walk<Object>(layer->getObjectList())) {
            if (condition(object)) found->addObject(object);
        }
        return false;
    });
    return found;
}

template<class Condition>
Object* Scene::findObject(int kind, Condition condition) const {
    Object* found = nullptr;
    searchLayers(kind, -1, [&found, condition](const SceneLayer* layer) {
        const __Array* objects = layer->getObjectList();
        for (int i = 0; i < objects->count() && !found; ++i) {
            auto* object = static_cast<Object*>(objects->getObjectAtIndex(i));
            if (condition(object)) found = object;
        }
        return found != nullptr;
    });
    return found;
}

void Scene::visitObjects(int kind, const std::function<void(const Object*)>& function) const {
    findObject(kind, [&function](const Object* object) {
        function(object);
        return false;
    });
}

void Scene::addObjects(int kind, ObjectWalk& objects) const {
    searchLayers(kind, -1, [&objects](const SceneLayer* layer) {
        objects.add(layer->getObjectList());
        return false;
    });
}

void Scene::addInstances(int objectId, int kind, ObjectWalk& objects) const {
    for (Object* object : validObjectIndex().getInstances(objectId)) {
        if (isFound(object, kind)) objects.add(object);
    }
}

void Scene::addConnecting(ObjectWalk& objects) const {
    for (Object* object : validObjectIndex().getGroup(ObjectIndex::connectingGroup)) {
        if (isFound(object, allLayers)) objects.add(object);
    }
}

ObjectIndex& Scene::validObjectIndex() const {
    if (!mObjectIndex.isValid()) {
        ObjectWalk objects;
        addAllObjects(objects);
        mObjectIndex.rebuild(objects);
    }
    return mObjectIndex;
}

const ObjectPlaces& Scene::validObjectPlaces() const {
    const Vec2 size = getSceneSize();
    mObjectPlaces.update(validObjectIndex().getGroup(ObjectIndex::anyGroup), {size.x, size.y});
    return mObjectPlaces;
}

void Scene::forEachLayer(const std::function<void(SceneLayer*)>& function) const {
    for (const __Dictionary* layers : {mSceneLayerList.get(), mMenuLayerList.get()}) {
        for (SceneLayer* layer : walk<SceneLayer>(layers)) function(layer);
    }
}

void Scene::addAllObjects(ObjectWalk& objects) const {
    forEachLayer([&objects](const SceneLayer* layer) { objects.add(layer->getObjectList()); });
}

void Scene::addRunningObjects(float dt, ObjectWalk& objects) const {
    forEachLayer([&objects, dt](const SceneLayer* layer) {
        if (layer->runsObjects(dt)) objects.add(layer->getObjectList());
    });
}

__Array* Scene::getObjectAll(int kind) const {
    return findObjects(kind, -1, [](const Object*) { return true; });
}

__Array* Scene::getObjectAll(int objectId, int kind, int layerId) const {
    __Array* found = __Array::create();
    for (Object* object : validObjectIndex().getInstances(objectId)) {
        if (isFound(object, kind, layerId)) found->addObject(object);
    }
    return found;
}

__Array* Scene::getObjectAll(Rect rect, int kind, int layerId) const {
    return findObjects(kind, layerId, [this, rect](const Object* object) {
        return getRectCocos2dFromScene(object->getRect(), this).intersectsRect(rect);
    });
}

__Array* Scene::getObjectAllObjGroup(int group, bool operatableOnly, int kind) const {
    return findObjects(kind, -1, [=](const Object* object) {
        const data::ObjectData* definition = object->getObjectData();
        return (group == -1 || definition->getGroup() == group) && (!operatableOnly || definition->getOperatable());
    });
}

__Array* Scene::getObjectAllLocked(int instanceId, int kind) const {
    __Array* found = __Array::create();
    anyLocked(kind, [=](Object* object) {
        if (object->getPlayObjectData()->isLocked(instanceId)) found->addObject(object);
        return false;
    });
    return found;
}

Object* Scene::getObjectLocked(int instanceId) const {
    Object* found = nullptr;
    anyLocked(allLayers, [&found, instanceId](Object* object) {
        if (object->getPlayObjectData()->isLocked(instanceId)) found = object;
        return found != nullptr;
    });
    return found;
}

// The objects that may be drawn over an object of that layer. The object itself is among them.
__Array* Scene::getObjectAllFront(int kind, int layerId) const {
    return findObjects(kind, -1, [layerId](const Object* object) { return object->getLayerId() <= layerId; });
}

Object* Scene::getObjectInstance(int objectId, int instanceId, int kind) const {
    if (instanceId < 0) {
        return findObject(kind, [=](const Object* object) { return objectId < 0 || definitionOf(object) == objectId; });
    }
    const auto [first, last] = validObjectIndex().getByInstanceId(instanceId);
    for (const auto* entry = first; entry != last; ++entry) {
        if (isFound(entry->object, kind) && (objectId < 0 || definitionOf(entry->object) == objectId)) {
            return entry->object;
        }
    }
    return nullptr;
}

// On each layer a placed object of that name comes before a created object whose definition has the name.
Object* Scene::getObjectInstanceByName(int objectId, const char* name) const {
    Object* found = nullptr;
    searchLayers(sceneLayers, -1, [&found, objectId, name](const SceneLayer* layer) {
        for (const bool placed : {true, false}) {
            for (Object* object : walk<Object>(layer->getObjectList())) {
                data::ScenePartObjectData* placement = object->getScenePartObjectData();
                if (placed != (placement != nullptr) || (objectId >= 0 && definitionOf(object) != objectId)) continue;
                if (std::strcmp(placed ? placement->getName() : object->getObjectData()->getName(), name) != 0)
                    continue;
                found = object;
                return true;
            }
        }
        return false;
    });
    return found;
}

// --- parts ---

SceneLayer* Scene::getSceneLayer(int id) const { return static_cast<SceneLayer*>(mSceneLayerList->objectForKey(id)); }
SceneLayer* Scene::getMenuLayer(int id) const { return static_cast<SceneLayer*>(mMenuLayerList->objectForKey(id)); }

SceneLayer* Scene::getSceneLayerFront() const {
    SceneLayer* front = nullptr;
    for (SceneLayer* layer : walk<SceneLayer>(mSceneLayerList)) front = layer;
    return front;
}

OthersCourse* Scene::getOthersCourse(int id) const {
    return static_cast<OthersCourse*>(mOthersCourseList->objectForKey(id));
}

Vec2 Scene::getSceneSize() const {
    const Size size = data::project()->getSceneSize(mSceneData);
    return {size.width, size.height};
}

// --- instance ids and counts ---

int Scene::getObjectInstanceId(int objectId, bool menuScene) {
    const int id = menuScene ? ++mMenuInstanceIdCounter : ++mSceneInstanceIdCounter;
    data::PlayVariableData* single = data::play()->getVariableData(objectId, data::ObjectVariableSingleInstanceId);
    if (single && single->getIntValue() == 0) single->forceValue(id);
    return id;
}

int Scene::getObjectInstanceId(Object* object) {
    return getObjectInstanceId(definitionOf(object), object->getSceneData()->isMenuScene());
}

int Scene::orNewId(int id) const { return getObjectInstance(-1, id, allLayers) ? 0 : id; }

int Scene::incrementObjectInstanceCount(int objectId) {
    data::PlayObjectData* record = data::play()->getObjectData(objectId);
    if (!record) return 0;
    const int count = record->getInstanceCount(); // a damaged save may have brought any number
    if (count < std::numeric_limits<int>::max()) record->setInstanceCount(count + 1);
    return record->getInstanceCount();
}

void Scene::setObjectInstanceCount(int objectId, int count) {
    data::PlayObjectData* record = data::play()->getObjectData(objectId);
    if (record) record->setInstanceCount(count);
}

// Bullets go by the dozen. Objects that go in the late updates are therefore counted together after these.
void Scene::noteInstanceGone(const Object* object) {
    const data::PlayVariableData* single =
        data::play()->getVariableData(definitionOf(object), data::ObjectVariableSingleInstanceId);
    const GoneInstances gone{object->getObjectData(), object->getSceneLayer()->getType(),
                             single && single->getIntValue() == object->getInstanceId()};
    if (!mIsUpdatingLate) return passOn(gone);
    for (GoneInstances& other : mGoneInstances) {
        if (other.definition != gone.definition || other.kind != gone.kind) continue;
        other.hadSingle |= gone.hadSingle;
        return;
    }
    mGoneInstances.push_back(gone);
}

// The instances that are left are counted, and the smallest id takes the place of a single instance that has gone.
void Scene::passOn(const GoneInstances& gone) {
    const int objectId = static_cast<int>(gone.definition->getId());
    const size_t count = countInstances(objectId); // with the instances in menus
    if (gone.hadSingle) {
        int smallest = 0;
        for (const auto& [instanceId, object] : validObjectIndex().getIds()) {
            if (count == 0) break;
            if (definitionOf(object) != objectId || !isFound(object, gone.kind)) continue;
            smallest = instanceId;
            break;
        }
        data::play()->getVariableData(objectId, data::ObjectVariableSingleInstanceId)->forceValue(smallest);
    }
    setObjectInstanceCount(objectId, static_cast<int>(count));
    updateObjectInstanceCount(objectId);
}

// --- conversions ---

Vec2 Scene::getPositionCocos2dFromScene(Vec2 point, const Scene* scene) { return mirrored(point, recordOf(scene)); }
Vec2 Scene::getPositionCocos2dFromScene(Vec2 point, const data::SceneData* scene) { return mirrored(point, scene); }
Vec2 Scene::getPositionSceneFromCocos2d(Vec2 point, const Scene* scene) {
    return getPositionCocos2dFromScene(point, scene);
}
Vec2 Scene::getPositionSceneFromCocos2d(Vec2 point, const data::SceneData* scene) { return mirrored(point, scene); }

Rect Scene::getRectCocos2dFromScene(Rect rect, const Scene* scene) {
    const data::SceneData* record = recordOf(scene);
    if (!record) return {{}, rect.size};
    return {{rect.origin.x, heightOf(record) - rect.origin.y - rect.size.height}, rect.size};
}

} // namespace norv
