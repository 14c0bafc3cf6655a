#include "data/LayerData.h"
#include "data/SceneData.h"
#include "data/ScenePartData.h"
#include "data/Tile.h"
#include "Lib/scene/Camera.h"
#include "Lib/scene/Scene.h"
#include "Lib/scene/SceneLayer.h"
#include "manager/GameManager.h"
#include "script/Norv.h"
#include "script/ScriptCollection.h"
#include "script/ScriptInstance.h"

// Norv.scenes and portals: data of the project; Norv.sceneInstances: the running scene

namespace norv {

using data::ProjectData;
using data::SceneData;

namespace {

// --- scenes ---

bool getLayerIdList(ScriptCall& call);
bool getLayerIdByName(ScriptCall& call);
bool getLayerIndexById(ScriptCall& call);
bool getLayerById(ScriptCall& call);
const JSFunctionSpec sceneFunctions[] = {
    JS_FN("getLayerIdList", native<getLayerIdList>, 0, 0),
    JS_FN("getLayerIdByName", native<getLayerIdByName>, 0, 0),
    JS_FN("getLayerIndexById", native<getLayerIndexById>, 0, 0),
    JS_FN("getLayerById", native<getLayerById>, 0, 0),
    JS_FS_END,
};

constexpr Collection<SceneData> scenes = {
    .name = "scenes",
    .record = "scene",
    .key = "sceneId",
    .list = &ProjectData::getSceneList,
    .find = &ProjectData::getSceneData,
    .findByName = &ProjectData::getSceneDataByName,
    .fields = {"horzScreenCount", "vertScreenCount"},
    .functions = sceneFunctions,
};

bool getLayerIdList(ScriptCall& call) {
    SceneData* scene = nullptr;
    if (!findSelf<scenes>(call, &scene) || !scene) return false;
    std::vector<int> ids;
    for (const auto* layer : cocos2d::walk<data::LayerData>(scene->getLayerList())) ids.push_back(layer->getLayerId());
    return call.giveList(ids);
}

bool getLayerIdByName(ScriptCall& call) {
    std::string name;
    SceneData* scene = nullptr;
    if (!call.getText(0, &name) || !findSelf<scenes>(call, &scene)) return false;
    for (auto* layer : cocos2d::walk<data::LayerData>(scene ? scene->getLayerList() : nullptr)) {
        if (name == layer->getName()) return call.give(layer->getLayerId());
    }
    return call.give(-1);
}

// The ids of layers count from 1, their indices from 0.
bool getLayerIndexById(ScriptCall& call) {
    int id;
    SceneData* scene = nullptr;
    if (!call.getNumber(0, &id)) return false;
    if (id < 0) return call.giveNull();
    if (!findSelf<scenes>(call, &scene)) return false;
    if (!scene) return call.giveNull();
    return call.give(scene->getLayer(id) ? id - 1 : -1);
}

// --- the layers of a scene ---

// The records behind a script's layer object; both are null when the layer is gone.
struct PlacedLayer {
    SceneData* scene = nullptr;
    data::LayerData* layer = nullptr;

    bool find(const ScriptCall& call) {
        int id;
        if (!findSelf<scenes>(call, &scene) || !call.getOwn("layerId", &id)) return false;
        layer = scene ? scene->getLayer(id) : nullptr;
        return true;
    }
    std::vector<data::ScenePartOthersData*> getSlopes() const {
        std::vector<data::ScenePartOthersData*> slopes;
        const cocos2d::__Array* parts = layer ? scene->getScenePartOthersList(layer->getLayerId() - 1) : nullptr;
        for (auto* part : cocos2d::walk<data::ScenePartOthersData>(parts)) {
            if (part->getOthersType() == data::ScenePartOthersData::Slope && part->getPart()) slopes.push_back(part);
        }
        return slopes;
    }
};

int countCells(int screens, int screenSize, int tileSize) {
    return cocos2d::truncateToInt(
        (static_cast<float>(screens) * static_cast<float>(screenSize) + static_cast<float>(tileSize) - 1) /
        static_cast<float>(tileSize));
}

ScriptObjectType tileInfoType("tileInfo"), slopeInfoType("slopeInfo");

// Gives the picture of a cell: column and row in its tileset.
bool getTileInfo(ScriptCall& call) {
    int x, y;
    PlacedLayer placed;
    if (!call.getNumber(0, &x) || !call.getNumber(1, &y) || !placed.find(call)) return false;
    const ProjectData* project = getProject();
    const SceneData* scene = placed.scene;
    if (!placed.layer || x < 0 || y < 0 ||
        x >= countCells(scene->getHorzScreenCount(), project->getScreenWidth(), project->getTileWidth()) ||
        y >= countCells(scene->getVertScreenCount(), project->getScreenHeight(), project->getTileHeight())) {
        return call.giveNull();
    }
    // A binary search, because a layer can have a million tiles. They are sorted by column, then by row.
    const cocos2d::__Array* tiles = placed.layer->getTileList();
    const auto placeOf = [tiles](int place) {
        const cocos2d::Vec2 cell = static_cast<data::Tile*>(tiles->getObjectAtIndex(place))->getPosition();
        return std::pair(cell.x, cell.y);
    };
    const std::pair wanted(static_cast<float>(x), static_cast<float>(y));
    int first = 0;
    for (int last = tiles ? tiles->count() : 0; first < last;) {
        const int middle = first + (last - first) / 2;
        if (placeOf(middle) < wanted) {
            first = middle + 1;
        } else {
            last = middle;
        }
    }
    if (!tiles || first == tiles->count() || placeOf(first) != wanted) return call.giveNull();
    const auto* tile = static_cast<const data::Tile*>(tiles->getObjectAtIndex(first));
    const JS::RootedObject info(call.context, tileInfoType.create(call.context));
    return info && addCopy(call.context, info, "tilesetId", tile->getTilesetId()) &&
           addCopy(call.context, info, "x", tile->getX()) && addCopy(call.context, info, "y", tile->getY()) &&
           call.giveMember("tileInfo", info);
}

bool getSlopeIdList(ScriptCall& call) {
    PlacedLayer placed;
    if (!placed.find(call)) return false;
    if (!placed.scene) return call.giveNull();
    std::vector<int> ids;
    for (const auto* part : placed.getSlopes()) ids.push_back(static_cast<int>(part->getId()));
    return call.giveList(ids);
}

bool getSlopeById(ScriptCall& call) {
    int id;
    PlacedLayer placed;
    if (!call.getNumber(0, &id) || !placed.find(call)) return false;
    if (!placed.scene) return call.giveNull();
    for (auto* part : placed.getSlopes()) {
        if (static_cast<int>(part->getId()) != id) continue;
        constexpr const char* ends[] = {"startX", "startY", "endX", "endY"};
        auto* slope = static_cast<data::OthersSlopeData*>(part->getPart());
        const JS::RootedObject info(call.context, slopeInfoType.create(call.context));
        return info && addFields(call.context, info, slope->getFields(), slope, ends) &&
               addCopy(call.context, info, "name", part->getName()) && call.giveMember("slopeInfo", info);
    }
    return false;
}

const JSFunctionSpec layerFunctions[] = {
    JS_FN("getTileInfo", native<getTileInfo>, 0, 0),
    JS_FN("getSlopeIdList", native<getSlopeIdList>, 0, 0),
    JS_FN("getSlopeById", native<getSlopeById>, 0, 0),
    JS_FS_END,
};
ScriptObjectType layerType("layer", layerFunctions);

bool getLayerById(ScriptCall& call) {
    int id;
    SceneData* scene = nullptr;
    if (!call.getNumber(0, &id)) return false;
    if (id < 0) return call.giveNull();
    if (!findSelf<scenes>(call, &scene)) return false;
    data::LayerData* layer = scene ? scene->getLayer(id) : nullptr;
    if (!layer) return call.giveNull();
    const JS::RootedObject object(call.context, layerType.create(call.context));
    return object && addCopy(call.context, object, "id", id) &&
           addCopy(call.context, object, "name", layer->getName()) &&
           addCopy(call.context, object, scenes.key, scene->getId()) && addKey(call.context, object, "layerId", id) &&
           call.giveMember("layer", object);
}

// --- portals ---

ScriptObjectType portalEndType("portal");

bool addEnds(JSContext* context, JS::HandleObject object, data::TransitionPortalData* portal) {
    constexpr const char* fields[] = {"sceneId", "x", "y", "width", "height"};
    for (const int end : {0, 1}) {
        auto* area = static_cast<data::AreaSettingData*>(portal->getAreaSettingList()->getObjectAtIndex(end));
        const auto* movable = static_cast<cocos2d::__Bool*>(portal->getMovableList()->getObjectAtIndex(end));
        const JS::RootedObject side(context, portalEndType.create(context));
        if (!side || !addFields(context, side, area->getFields(), area, fields) ||
            !addCopy(context, side, "movable", movable->getValue() ? 1 : 0) ||
            !addCopy(context, side, "portalId", portal->getId()) || !addObject(context, object, end ? "b" : "a", side))
            return false;
    }
    return true;
}

constexpr Collection<data::TransitionPortalData, NoCollection, cocos2d::__Array> portals = {
    .name = "portals",
    .record = "portal",
    .key = "portalId",
    .list = &ProjectData::getTransitionPortalList,
    .find = &ProjectData::getTransitionPortalData,
    .findByName = &ProjectData::getTransitionPortalDataByName,
    .listing = Listing::topRecords,
    .isHidden = &data::TransitionPortalData::getFolder, // a folder has no ends
    .addMore = addEnds,
};

// --- the running scene ---

Scene* getScene() { return GameManager::getInstance()->getCurrentScene(); } // null without a running scene

// Layers are given as nodes. After the end of a layer, calls of its node do nothing.
bool getLayerByIndex(ScriptCall& call) {
    int index;
    if (!call.getWhole(0, &index)) return false;
    const Scene* scene = getScene();
    return call.give(static_cast<cocos2d::Node*>(scene ? scene->getSceneLayer(toLayerId(index)) : nullptr));
}

bool getMenuLayerById(ScriptCall& call) {
    int id;
    if (!call.getWhole(0, &id)) return false;
    const Scene* scene = getScene();
    return call.give(static_cast<cocos2d::Node*>(scene ? scene->getMenuLayer(id) : nullptr));
}

ScriptObjectType posInfoType("posInfo"), scaleInfoType("scaleInfo");

bool givePair(const ScriptCall& call, ScriptObjectType& type, cocos2d::Vec2 pair) {
    const JS::RootedObject object(call.context, type.create(call.context));
    return object && addCopy(call.context, object, "x", pair.x) && addCopy(call.context, object, "y", pair.y) &&
           call.giveMember(type.getName(), object);
}

bool getCurrentCameraTargetPos(ScriptCall& call) {
    const Scene* scene = getScene();
    if (!scene || !scene->getCamera()) return call.giveNull();
    return givePair(call, posInfoType, Scene::getPositionSceneFromCocos2d(scene->getCamera()->getPosition(), scene));
}

// Gives the size of the visible area in screens.
bool getCurrentCameraDisplayScale(ScriptCall& call) {
    const Scene* scene = getScene();
    if (!scene || !scene->getCamera() || !getProject()) return call.giveNull();
    const cocos2d::Vec2 zoom = scene->getCamera()->getZoom();
    const cocos2d::Size shown = scene->getCamera()->getDisplaySize(), screen = getProject()->getScreenSize();
    return givePair(call, scaleInfoType, {zoom.x * shown.width / screen.width, zoom.y * shown.height / screen.height});
}

const JSFunctionSpec sceneInstanceFunctions[] = {
    JS_FN("getLayerByIndex", native<getLayerByIndex>, 0, 0),
    JS_FN("getMenuLayerById", native<getMenuLayerById>, 0, 0),
    JS_FN("getCurrentCameraTargetPos", native<getCurrentCameraTargetPos>, 0, 0),
    JS_FN("getCurrentCameraDisplayScale", native<getCurrentCameraDisplayScale>, 0, 0),
    JS_FS_END,
};
ScriptObjectType sceneInstanceType("sceneInstance", sceneInstanceFunctions);

bool getCurrent(ScriptCall& call) {
    const Scene* scene = getScene();
    if (!scene) return call.giveNull();
    const JS::RootedObject object(call.context, sceneInstanceType.create(call.context));
    return object && addCopy(call.context, object, "sceneId", scene->getSceneData()->getId()) &&
           call.giveMember("sceneInstance", object);
}

const JSFunctionSpec sceneInstancesFunctions[] = {JS_FN("getCurrent", native<getCurrent>, 0, 0), JS_FS_END};

} // namespace

bool addSceneObjects(JSContext* context, JS::HandleObject norv) {
    return addCollection<scenes>(context, norv) && addCollection<portals>(context, norv) &&
           addNewObject(context, norv, "sceneInstances", sceneInstancesFunctions);
}

} // namespace norv
