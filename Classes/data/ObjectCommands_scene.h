#pragma once

#include "data/FilterEffect.h"
#include "data/ObjectCommandData.h"

// Commands for the scene and its layers, the camera, the game speed and the menu, and for filter effects.
namespace norv::data {

class ObjectCommandObjectFilterEffectData : public ObjectCommandData {
    NORV_SCRIPT_RECORD(ObjectCommandObjectFilterEffectData)
    NORV_REF(FilterEffect, FilterEffect)

    bool readRest(const json::Value& own) override;
    bool readRest(void* context, void* object) override;
};

class ObjectCommandObjectFilterEffectRemoveData : public ObjectCommandData {
    NORV_SCRIPT_RECORD(ObjectCommandObjectFilterEffectRemoveData)
    NORV_FIELD(int, RemoveBit, 0)
    NORV_FIELD(int, Duration300, 0)
};

class ObjectCommandSceneEffectData : public ObjectCommandData {
    NORV_SCRIPT_RECORD(ObjectCommandSceneEffectData)
    NORV_FIELD(int, LayerIndex, 0)
    NORV_REF(FilterEffect, FilterEffect)

    bool readRest(const json::Value& own) override;
    bool readRest(void* context, void* object) override;
};

class ObjectCommandSceneEffectRemoveData : public ObjectCommandData {
    NORV_SCRIPT_RECORD(ObjectCommandSceneEffectRemoveData)
    NORV_FIELD(int, LayerIndex, 0)
    NORV_FIELD(int, RemoveBit, 0)
    NORV_FIELD(int, Duration300, 0)
};

class ObjectCommandSceneGravityChangeData : public ObjectCommandData {
    NORV_SCRIPT_RECORD(ObjectCommandSceneGravityChangeData)
    NORV_FIELD(double, Gravity, 0)
    NORV_FIELD(double, Direction, 0)
    NORV_FIELD(int, Duration300, 0)
    NORV_FIELD(bool, DurationUnlimited, false)
};

class ObjectCommandSceneRotateFlipData : public ObjectCommandData {
    NORV_SCRIPT_RECORD(ObjectCommandSceneRotateFlipData)
    NORV_FIELD(int, Type, 1)
    NORV_FIELD(bool, RotationFlag, false)
    NORV_FIELD(double, Rotation, 0)
    NORV_FIELD(bool, AbsoluteRotation, false)
    NORV_FIELD(bool, FlipX, false)
    NORV_FIELD(bool, FlipY, false)
    NORV_FIELD(int, Duration300, 0)
};

class ObjectCommandCameraAreaChangeData : public ObjectCommandData {
    NORV_SCRIPT_RECORD(ObjectCommandCameraAreaChangeData)
    NORV_FIELD(double, XRate, 0)
    NORV_FIELD(double, YRate, 0)
    NORV_FIELD(int, Duration300, 0)
    NORV_FIELD(EnumPosition, PositionType, {})
};

class ObjectCommandGameSpeedChangeData : public ObjectCommandTargetData {
    NORV_SCRIPT_RECORD(ObjectCommandGameSpeedChangeData)
    NORV_FIELD(double, GameSpeed, 0)
    NORV_FIELD(int, Duration300, 0)
    NORV_FIELD(bool, DurationUnlimited, false)
    NORV_FIELD(bool, TargetObject, false)
    NORV_FIELD(bool, TargetEffect, false)
    NORV_FIELD(bool, TargetTile, false)
    NORV_FIELD(bool, TargetMenu, false)

    bool readRest(void* context, void* object) override;
};

class ObjectCommandSceneTerminateData : public ObjectCommandData {
    NORV_SCRIPT_RECORD(ObjectCommandSceneTerminateData)
};

class ObjectCommandSceneShakeData : public ObjectCommandData {
    NORV_SCRIPT_RECORD(ObjectCommandSceneShakeData)
    NORV_FIELD(int, Duration300, 0)
    NORV_FIELD(bool, FadeIn, false)
    NORV_FIELD(bool, FadeOut, false)
    NORV_FIELD(int, Interval300, 0)
    NORV_FIELD(int, Height, 0)
    NORV_FIELD(int, HeightDispersion, 0)
    NORV_FIELD(int, Width, 0)
    NORV_FIELD(int, WidthDispersion, 0)
};

// The fields of the four commands that hide, show, disable and enable layers.
class ObjectCommandLayerData : public ObjectCommandData {
public:
    static FieldTable getFields();
    NORV_FIELD(bool, ExceptFlag, false) // all layers but the given one
    NORV_FIELD(int, LayerIndex, 0)

    bool readRest(const json::Value& own) override;
    bool readRest(void* context, void* object) override;
};

class ObjectCommandLayerHide : public ObjectCommandLayerData {
    NORV_SCRIPT_RECORD(ObjectCommandLayerHide)
};

class ObjectCommandLayerShow : public ObjectCommandLayerData {
    NORV_SCRIPT_RECORD(ObjectCommandLayerShow)
};

class ObjectCommandLayerDisable : public ObjectCommandLayerData {
    NORV_SCRIPT_RECORD(ObjectCommandLayerDisable)
};

class ObjectCommandLayerEnable : public ObjectCommandLayerData {
    NORV_SCRIPT_RECORD(ObjectCommandLayerEnable)
};

class ObjectCommandMenuShowData : public ObjectCommandData {
    NORV_SCRIPT_RECORD(ObjectCommandMenuShowData)
    static ObjectCommandMenuShowData* create(int layerId, bool useEffect, int effectType, bool fadein, int duration300);
    using ObjectCommandData::init;
    virtual bool init(int layerId, bool useEffect, int effectType, bool fadein, int duration300);

    NORV_FIELD(int, LayerId, 0)
    NORV_FIELD(bool, UseEffect, false)
    NORV_FIELD(int, EffectType, 0)
    NORV_FIELD(bool, Fadein, false)
    NORV_FIELD(int, Duration300, 0)
};

class ObjectCommandMenuHideData : public ObjectCommandData {
    NORV_SCRIPT_RECORD(ObjectCommandMenuHideData)
    static ObjectCommandMenuHideData* create(bool hideExceptInitial, bool useEffect, int effectType, bool fadeout,
                                             int duration300, bool disableObjects);
    using ObjectCommandData::init;
    virtual bool init(bool hideExceptInitial, bool useEffect, int effectType, bool fadeout, int duration300,
                      bool disableObjects);

    NORV_FIELD(bool, HideExceptInitial, false)
    NORV_FIELD(bool, UseEffect, false)
    NORV_FIELD(int, EffectType, 0)
    NORV_FIELD(bool, Fadeout, false)
    NORV_FIELD(int, Duration300, 0)
    NORV_FIELD(bool, DisableObjects, true)
};

} // namespace norv::data
