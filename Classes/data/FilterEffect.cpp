#include "data/FilterEffect.h"

#include "data/Json.h"

namespace norv::data {

namespace {

const Field effectFields[] = {
    field<&FilterEffect::mEffectType>("effectType", required),
    field<&FilterEffect::mNoise>("noise", required, 100),
    field<&FilterEffect::mMosaic>("mosaic", required, 100),
    field<&FilterEffect::mMonochrome>("monochrome", required, 100),
    field<&FilterEffect::mSepia>("sepia", required, 100),
    field<&FilterEffect::mNegaPosiReverse>("negaPosiReverse", required, 100),
    field<&FilterEffect::mDefocus>("defocus", required, 100),
    field<&FilterEffect::mChromaticAberration>("chromaticAberration", optional, 100),
    field<&FilterEffect::mDarkness>("darkness", required, 100),
    field<&FilterEffect::mTransparency>("transparency", optional, 100),
    field<&FilterEffect::mBlinkInterval300>("blinkInterval300", optional),
    field<&FilterEffect::mImageId>("imageId", required, -1),
    field<&FilterEffect::mImageTransparency>("imageTransparency", required),
    field<&FilterEffect::mImagePlacement>("imagePlacement", required),
    field<&FilterEffect::mFillA>("fillA", required, 255),
    field<&FilterEffect::mFillR>("fillR", required, 255),
    field<&FilterEffect::mFillG>("fillG", required, 255),
    field<&FilterEffect::mFillB>("fillB", required, 255),
    field<&FilterEffect::mDuration300>("duration300", required, 300),
};

const Field sceneEffectFields[] = {
    field<&SceneFilterEffectData::mId>("id", required),
    field<&SceneFilterEffectData::mLayerIndex>("layerIndex", required),
    field<&SceneFilterEffectData::mDisabled>("disabled", required),
};

} // namespace

FieldTable FilterEffect::getFields() { return effectFields; }
bool FilterEffect::init(const json::Value& json) { return readFields(this, effectFields, json); }

bool FilterEffect::init(void* context, void* object) { return readScriptFields(this, effectFields, context, object); }

FieldTable SceneFilterEffectData::getFields() { return sceneEffectFields; }
bool SceneFilterEffectData::init(const json::Value& json) {
    setFilterEffect(FilterEffect::create(json::member(json, "filterEffect")));
    return readFields(this, sceneEffectFields, json);
}

} // namespace norv::data
