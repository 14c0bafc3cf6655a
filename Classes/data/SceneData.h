#pragma once

#include "base/Color.h"
#include "base/Rect.h"
#include "data/RecordFields.h"

namespace norv::data {

class LayerData;
class ScenePartObjectData;

// One playable area: its size, background, limits, layers and everything that the author placed on them. A menu screen
// is a layer of a scene with an id of its own.
class SceneData : public cocos2d::Ref {
public:
    static constexpr int MENU_SCENE_ID = 99999999;

    static SceneData* create(const json::Value& json, cocos2d::Size tileSize) {
        return createRecord<SceneData>(json, tileSize);
    }
    virtual bool init(const json::Value& json, cocos2d::Size tileSize);
    static FieldTable getFields();

    bool isMenuScene() const { return getId() == MENU_SCENE_ID; }
    LayerData* getLayer(int layerId) const;
    int getObjectSingleId(int objectId) const; // the only instance of that definition, -1 when there is none

    // Scroll speeds relative to the scene. The getters by layer id give 0 for a layer without speed.
    virtual cocos2d::__Array* getLayerMoveSpeedX() const { return mLayerMoveSpeedX; } // __Double, from layer 1
    virtual cocos2d::__Array* getLayerMoveSpeedY() const { return mLayerMoveSpeedY; }
    virtual void setLayerMoveSpeedX(cocos2d::__Array* speeds) { mLayerMoveSpeedX = speeds; }
    virtual void setLayerMoveSpeedY(cocos2d::__Array* speeds) { mLayerMoveSpeedY = speeds; }
    double getLayerMoveSpeedX(int layerId) const;
    double getLayerMoveSpeedY(int layerId) const;

    // Placed object instances, and placed cameras, courses, slopes and loops, by part id. The getters by layer index,
    // which counts from 0, give a new list of the parts on that layer.
    virtual cocos2d::__Dictionary* getScenePartObjectList() const { return mScenePartObjectList; }
    virtual cocos2d::__Dictionary* getScenePartOthersList() const { return mScenePartOthersList; }
    virtual void setScenePartObjectList(cocos2d::__Dictionary* parts) { mScenePartObjectList = parts; }
    virtual void setScenePartOthersList(cocos2d::__Dictionary* parts) { mScenePartOthersList = parts; }
    cocos2d::__Array* getScenePartObjectList(int layerIndex) const;
    cocos2d::__Array* getScenePartOthersList(int layerIndex) const;
    ScenePartObjectData* getScenePartObjectData(int id) const;
    int getScenePartObjectDataMaxId() const; // -1 when nothing is placed

    NORV_FIELD(int, Id, 0)
    NORV_TEXT(Name)
    NORV_FIELD(bool, Folder, false)
    NORV_REF(cocos2d::__Dictionary, Children)
    NORV_FIELD(int, HorzScreenCount, 0) // the size, in screens
    NORV_FIELD(int, VertScreenCount, 0)
    NORV_REF(cocos2d::__Array, Tileset) // __Integer, the ids of the tilesets in use
    NORV_TEXT(Memo)
    NORV_FIELD(int, PlayBgmType, 0)
    NORV_FIELD(int, BgmId, -1)
    NORV_FIELD(bool, LoopBgmFlag, false)
    NORV_FIELD(cocos2d::Color3B, BgColor, {})
    NORV_FIELD(bool, SetBgImageFlag, false)
    NORV_FIELD(int, BgImageId, 0)
    NORV_FIELD(int, BgImagePlacement, 0)
    NORV_FIELD(double, BgImageMoveSpeed, 0)
    NORV_FIELD(double, BgImageMoveDirection, 0)
    NORV_FIELD(double, BgMoveSpeedX, 0)
    NORV_FIELD(double, BgMoveSpeedY, 0)
    NORV_FIELD(double, GravityAccel, 0)
    NORV_FIELD(double, AirResistance, 0)
    NORV_FIELD(double, GravityDirection, 0)
    NORV_FIELD(bool, ScreenAutoScroll, false)
    NORV_FIELD(double, ScreenAutoScrollSpeed, 0)
    NORV_FIELD(double, ScreenAutoScrollDirection, 0)
    NORV_FIELD(int, ScreenAutoScrollSwitchObjectId, 0)
    NORV_FIELD(int, ScreenAutoScrollSwitchQualifierId, 0)
    NORV_FIELD(int, ScreenAutoScrollSwitchId, 0)
    NORV_FIELD(bool, VerticalLoop, false) // documents never set these two
    NORV_FIELD(bool, HorizontalLoop, false)
    NORV_FIELD(float, LimitAreaX, 0)
    NORV_FIELD(float, LimitAreaY, 0)
    NORV_FIELD(float, LimitAreaWidth, 0)
    NORV_FIELD(float, LimitAreaHeight, 0)
    NORV_FIELD(bool, DisableLimitArea, false)
    NORV_FIELD(cocos2d::Rect, LimitCameraRect, {})
    NORV_FIELD(bool, DisableLimitCamera, false)
    NORV_FIELD(int, InitialMenuLayerId, -1)
    NORV_REF(cocos2d::__Array, PreloadMenuLayerIdList)     // __Integer; null when the document has none
    NORV_REF(cocos2d::__Dictionary, LayerList)             // LayerData by id
    NORV_REF(cocos2d::__Dictionary, ScenePartPhysicsList)  // PhysicsPartData by part id
    NORV_REF(cocos2d::__Dictionary, ScenePartPortalList)   // always empty
    NORV_REF(cocos2d::__Dictionary, SceneFilterEffectList) // SceneFilterEffectData by id
    NORV_REF(cocos2d::__Dictionary, ObjectSingleIdHash)    // __Integer by object id

    // --- only for plug-ins: no part of the program calls these ---
    bool isScenePartObject(const ScenePartObjectData* part) const;

private:
    void readMovement(const json::Value& json);
    void readLayers(const json::Value& json);
    void readParts(const json::Value& list);

    cocos2d::RefPtr<cocos2d::__Array> mLayerMoveSpeedX, mLayerMoveSpeedY;
    cocos2d::RefPtr<cocos2d::__Dictionary> mScenePartObjectList, mScenePartOthersList;
};

} // namespace norv::data
