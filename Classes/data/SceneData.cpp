#include "data/SceneData.h"

#include "data/FilterEffect.h"
#include "data/LayerData.h"
#include "data/RecordLists.h"
#include "data/ScenePartData.h"

#include <algorithm>

namespace norv::data {

using cocos2d::__Array;
using cocos2d::__Dictionary;
using cocos2d::walk;

namespace {

const Field sceneFields[] = {
    field<&SceneData::mHorzScreenCount>("horzScreenCount", required),
    field<&SceneData::mVertScreenCount>("vertScreenCount", required),
    field<&SceneData::mMemo>("memo", required),
    field<&SceneData::mPlayBgmType>("playBgmType", required),
    field<&SceneData::mBgmId>("bgmId", optional),
    field<&SceneData::mLoopBgmFlag>("loopBgmFlag", required),
    field<&SceneData::mSetBgImageFlag>("setBgImageFlag", required),
    field<&SceneData::mBgImageId>("bgImageId", required),
    field<&SceneData::mBgImagePlacement>("bgImagePlacement", required),
    field<&SceneData::mBgImageMoveSpeed>("bgImageMoveSpeed", required),
    field<&SceneData::mBgImageMoveDirection>("bgImageMoveDirection", required),
    field<&SceneData::mBgMoveSpeedX>("bgMoveSpeed", optional),
    field<&SceneData::mAirResistance>("airResistance", required),
    field<&SceneData::mGravityAccel>("gravityAccel", required),
    field<&SceneData::mGravityDirection>("gravityDirection", required),
    field<&SceneData::mScreenAutoScroll>("screenAutoScroll", required),
    field<&SceneData::mScreenAutoScrollSpeed>("screenAutoScrollSpeed", required),
    field<&SceneData::mScreenAutoScrollDirection>("screenAutoScrollDirection", required),
    field<&SceneData::mScreenAutoScrollSwitchObjectId>("screenAutoScrollSwitchObjectId", required),
    field<&SceneData::mScreenAutoScrollSwitchQualifierId>("screenAutoScrollSwitchQualifierId", required),
    field<&SceneData::mScreenAutoScrollSwitchId>("screenAutoScrollSwitchId", required),
    field<&SceneData::mLimitAreaX>("limitAreaX", required),
    field<&SceneData::mLimitAreaY>("limitAreaY", required),
    field<&SceneData::mLimitAreaWidth>("limitAreaWidth", required),
    field<&SceneData::mLimitAreaHeight>("limitAreaHeight", required),
    field<&SceneData::mDisableLimitArea>("disableLimitArea", optional),
    field<&SceneData::mDisableLimitCamera>("disableLimitCamera", optional),
    field<&SceneData::mInitialMenuLayerId>("initialMenuLayerId", optional),
};

// Menus have two layers that no document holds: one is always shown, the other lies above everything else.
struct FixedLayer {
    int id;
    const char* name;
};
constexpr FixedLayer fixedMenuLayers[] = {{9999, "HUD"}, {99999, "TOPMOST"}};

__Array* partsOfLayer(const __Dictionary* parts, int layerIndex) {
    __Array* found = __Array::create();
    for (ScenePartData* part : walk<ScenePartData>(parts)) {
        if (part->getLayerIndex() == layerIndex) found->addObject(part);
    }
    return found;
}

double speedOfLayer(const __Array* speeds, int layerId) {
    const cocos2d::Ref* speed = speeds ? speeds->getObjectAtIndex(layerId - 1) : nullptr;
    return speed ? static_cast<const cocos2d::__Double*>(speed)->getValue() : 0;
}

} // namespace

FieldTable SceneData::getFields() { return sceneFields; }

bool SceneData::init(const json::Value& json, cocos2d::Size tileSize) {
    if (readFolder(this, json, tileSize)) return true;
    readFields(this, sceneFields, json);
    setTileset(readIntegers(json::member(json, "tileset")));
    for (const json::Value& id : json::elements(json, "tileset")) Mistakes::noteNumber(id, "tileset", json);
    readMovement(json);
    setBgColor({json::getInt(json, "bgColorR"), json::getInt(json, "bgColorG"), json::getInt(json, "bgColorB")});
    setLimitCameraRect(cocos2d::Rect(json::getInt(json, "limitCameraX"), json::getInt(json, "limitCameraY"),
                                     json::getInt(json, "limitCameraWidth"), json::getInt(json, "limitCameraHeight")));
    if (json::has(json, "preloadMenuLayerIdList")) {
        setPreloadMenuLayerIdList(__Array::create());
        for (const json::Value& id : json::elements(json, "preloadMenuLayerIdList")) {
            if (json::toInt(id) != 0) mPreloadMenuLayerIdList->addObject(cocos2d::__Integer::create(json::toInt(id)));
        }
    }
    readLayers(json);

    setScenePartObjectList(__Dictionary::create());
    setScenePartPhysicsList(__Dictionary::create());
    setScenePartOthersList(__Dictionary::create());
    setScenePartPortalList(__Dictionary::create());
    readParts(json::member(json, "scenePartList"));

    setObjectSingleIdHash(__Dictionary::create());
    for (const auto& [objectId, singleId] : json::members(json::member(json, "objectSingleIdHash")))
        mObjectSingleIdHash->setObject(cocos2d::__Integer::create(json::toInt(singleId)), toKey(objectId));
    setSceneFilterEffectList(readDictionary<SceneFilterEffectData>(json::member(json, "sceneFilterEffectList")));
    return true;
}

// Older documents know one speed for both directions.
void SceneData::readMovement(const json::Value& json) {
    mBgMoveSpeedY = json::getDouble(json, "bgMoveSpeedY", mBgMoveSpeedX);
    setLayerMoveSpeedX(readDoubles(json::member(json, "layerMoveSpeed")));
    setLayerMoveSpeedY(
        readDoubles(json::member(json, json::has(json, "layerMoveSpeedY") ? "layerMoveSpeedY" : "layerMoveSpeed")));
}

// Layers are numbered without gaps. A layer beyond a gap is no layer of the scene.
void SceneData::readLayers(const json::Value& json) {
    setLayerList(__Dictionary::create());
    for (int id = 1;; ++id) {
        const json::Value& layer = json::member(json, "layer" + std::to_string(id));
        if (layer.IsNull()) break;
        mLayerList->setObject(LayerData::create(layer, id), id);
    }
    if (!isMenuScene()) return;
    for (const auto [id, name] : fixedMenuLayers) {
        LayerData* layer = LayerData::create(json::Value(), id);
        layer->setName(cocos2d::__String::create(name));
        mLayerList->setObject(layer, id);
        Mistakes::know("MenuLayer", id);
    }
}

// Folders only group parts in the editor.
void SceneData::readParts(const json::Value& list) {
    for (const json::Value& part : json::Elements(list)) {
        if (json::getBool(part, "folder"))
            readParts(json::member(part, "children"));
        else
            addScenePart(part, mScenePartObjectList, mScenePartPhysicsList, mScenePartOthersList);
    }
}

LayerData* SceneData::getLayer(int layerId) const {
    return mLayerList ? static_cast<LayerData*>(mLayerList->objectForKey(layerId)) : nullptr;
}

int SceneData::getObjectSingleId(int objectId) const {
    const cocos2d::Ref* id = mObjectSingleIdHash ? mObjectSingleIdHash->objectForKey(objectId) : nullptr;
    return id ? static_cast<const cocos2d::__Integer*>(id)->getValue() : -1;
}

double SceneData::getLayerMoveSpeedX(int layerId) const { return speedOfLayer(mLayerMoveSpeedX, layerId); }
double SceneData::getLayerMoveSpeedY(int layerId) const { return speedOfLayer(mLayerMoveSpeedY, layerId); }

__Array* SceneData::getScenePartObjectList(int layerIndex) const {
    return partsOfLayer(mScenePartObjectList, layerIndex);
}
__Array* SceneData::getScenePartOthersList(int layerIndex) const {
    return partsOfLayer(mScenePartOthersList, layerIndex);
}

ScenePartObjectData* SceneData::getScenePartObjectData(int id) const {
    return mScenePartObjectList ? static_cast<ScenePartObjectData*>(mScenePartObjectList->objectForKey(id)) : nullptr;
}

int SceneData::getScenePartObjectDataMaxId() const {
    int greatest = -1;
    for (const ScenePartObjectData* part : walk<ScenePartObjectData>(mScenePartObjectList))
        greatest = std::max(greatest, static_cast<int>(part->getId()));
    return greatest;
}

bool SceneData::isScenePartObject(const ScenePartObjectData* part) const {
    return part && getScenePartObjectData(static_cast<int>(part->getId())) == part;
}

} // namespace norv::data
