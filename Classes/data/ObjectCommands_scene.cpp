#include "data/ObjectCommands_scene.h"

#include "data/Json.h"
#include "script/JsProperties.h"

namespace norv::data {

FieldTable ObjectCommandObjectFilterEffectData::getFields() { return {}; }

bool ObjectCommandObjectFilterEffectData::readRest(const json::Value& own) {
    setFilterEffect(FilterEffect::create(own));
    return true;
}
bool ObjectCommandObjectFilterEffectData::readRest(void* context, void* object) {
    setFilterEffect(FilterEffect::create(context, object));
    return true;
}

FieldTable ObjectCommandObjectFilterEffectRemoveData::getFields() {
    static constexpr Field fields[] = {
        field<&Self::mRemoveBit>("removeBit", required),
        field<&Self::mDuration300>("duration300", required, 300),
    };
    return fields;
}

FieldTable ObjectCommandSceneEffectData::getFields() {
    static constexpr Field fields[] = {
        field<&Self::mLayerIndex>("layerIndex", required, -1),
    };
    return fields;
}

bool ObjectCommandSceneEffectData::readRest(const json::Value& own) {
    const json::Value& effect = json::member(own, "filterEffect");
    if (effect.IsObject()) setFilterEffect(FilterEffect::create(effect));
    return mFilterEffect;
}
bool ObjectCommandSceneEffectData::readRest(void* context, void* object) {
    useJsObjectProperty(context, object, "filterEffect",
                        [&](void* effect) { setFilterEffect(FilterEffect::create(context, effect)); });
    return mFilterEffect;
}

FieldTable ObjectCommandSceneEffectRemoveData::getFields() {
    static constexpr Field fields[] = {
        field<&Self::mLayerIndex>("layerIndex", required, -1),
        field<&Self::mRemoveBit>("removeBit", required),
        field<&Self::mDuration300>("duration300", required, 300),
    };
    return fields;
}

FieldTable ObjectCommandSceneGravityChangeData::getFields() {
    static constexpr Field fields[] = {
        field<&Self::mGravity>("gravity", required, 100),
        field<&Self::mDirection>("direction", required, 180),
        field<&Self::mDuration300>("duration300", required, 300),
        field<&Self::mDurationUnlimited>("durationUnlimited", required),
    };
    return fields;
}

FieldTable ObjectCommandSceneRotateFlipData::getFields() {
    static constexpr Field fields[] = {
        field<&Self::mType>("type", optional, 1),
        field<&Self::mRotationFlag>("rotationFlag", required),
        field<&Self::mRotation>("rotation", required),
        field<&Self::mAbsoluteRotation>("absoluteRotation", optional),
        field<&Self::mFlipX>("flipX", required),
        field<&Self::mFlipY>("flipY", required),
        field<&Self::mDuration300>("duration300", required, 300),
    };
    return fields;
}

FieldTable ObjectCommandCameraAreaChangeData::getFields() {
    static constexpr Field fields[] = {
        field<&Self::mXRate>("xRate", required, 1),
        field<&Self::mYRate>("yRate", required, 1),
        field<&Self::mDuration300>("duration300", required, 300),
    };
    return fields;
}

FieldTable ObjectCommandGameSpeedChangeData::getFields() {
    static constexpr Field fields[] = {
        field<&Self::mGameSpeed>("gameSpeed", required, 100),
        field<&Self::mDuration300>("duration300", required, 300),
        field<&Self::mDurationUnlimited>("durationUnlimited", required),
        field<&Self::mTargetObject>("targetObject", required),
        field<&Self::mTargetEffect>("targetEffect", required),
        field<&Self::mTargetTile>("targetTile", required),
        field<&Self::mTargetMenu>("targetMenu", required),
    };
    return fields;
}

bool ObjectCommandGameSpeedChangeData::readRest(void* context, void* object) {
    readTargets(context, object, 0, {"excludePlayerObject", "excludeEnemyObject", true});
    return true;
}

FieldTable ObjectCommandSceneTerminateData::getFields() { return {}; }

FieldTable ObjectCommandSceneShakeData::getFields() {
    static constexpr Field fields[] = {
        field<&Self::mDuration300>("duration300", required, 300),
        field<&Self::mFadeIn>("fadeIn", required),
        field<&Self::mFadeOut>("fadeOut", required),
        field<&Self::mInterval300>("interval300", required, 30),
        field<&Self::mHeight>("height", required, 16),
        field<&Self::mHeightDispersion>("heightDispersion", required, 16),
        field<&Self::mWidth>("width", required, 8),
        field<&Self::mWidthDispersion>("widthDispersion", required, 8),
    };
    return fields;
}

namespace {
constexpr Field layerFields[] = {
    field<&ObjectCommandLayerData::mExceptFlag>("exceptFlag", required),
    field<&ObjectCommandLayerData::mLayerIndex>("layerIndex", required, -1),
};
}

FieldTable ObjectCommandLayerData::getFields() { return layerFields; }
bool ObjectCommandLayerData::readRest(const json::Value& own) { return readFields(this, layerFields, own); }
bool ObjectCommandLayerData::readRest(void* context, void* object) {
    return readScriptFields(this, layerFields, context, object);
}

FieldTable ObjectCommandLayerHide::getFields() { return {}; }
FieldTable ObjectCommandLayerShow::getFields() { return {}; }
FieldTable ObjectCommandLayerDisable::getFields() { return {}; }
FieldTable ObjectCommandLayerEnable::getFields() { return {}; }

FieldTable ObjectCommandMenuShowData::getFields() {
    static constexpr Field fields[] = {
        field<&Self::mLayerId>("layerId", required, -1),          field<&Self::mUseEffect>("useEffect", required),
        field<&Self::mEffectType>("effectType", required, -1),    field<&Self::mFadein>("fadein", required),
        field<&Self::mDuration300>("duration300", required, 300),
    };
    return fields;
}

ObjectCommandMenuShowData* ObjectCommandMenuShowData::create(int layerId, bool useEffect, int effectType, bool fadein,
                                                             int duration300) {
    return createRecord<ObjectCommandMenuShowData>(layerId, useEffect, effectType, fadein, duration300);
}

bool ObjectCommandMenuShowData::init(int layerId, bool useEffect, int effectType, bool fadein, int duration300) {
    setLayerId(layerId);
    setUseEffect(useEffect);
    setEffectType(effectType);
    setFadein(fadein);
    setDuration300(duration300);
    return true;
}

FieldTable ObjectCommandMenuHideData::getFields() {
    static constexpr Field fields[] = {
        field<&Self::mHideExceptInitial>("hideExceptInitial", required),
        field<&Self::mUseEffect>("useEffect", required),
        field<&Self::mEffectType>("effectType", required, -1),
        field<&Self::mFadeout>("fadeout", required),
        field<&Self::mDuration300>("duration300", required, 300),
        field<&Self::mDisableObjects>("disableObjects", optional, true),
    };
    return fields;
}

ObjectCommandMenuHideData* ObjectCommandMenuHideData::create(bool hideExceptInitial, bool useEffect, int effectType,
                                                             bool fadeout, int duration300, bool disableObjects) {
    return createRecord<ObjectCommandMenuHideData>(hideExceptInitial, useEffect, effectType, fadeout, duration300,
                                                   disableObjects);
}

bool ObjectCommandMenuHideData::init(bool hideExceptInitial, bool useEffect, int effectType, bool fadeout,
                                     int duration300, bool disableObjects) {
    setHideExceptInitial(hideExceptInitial);
    setUseEffect(useEffect);
    setEffectType(effectType);
    setFadeout(fadeout);
    setDuration300(duration300);
    setDisableObjects(disableObjects);
    return true;
}

} // namespace norv::data
